-- The player as the realm knows him, what he may wish from it, and the bar with his name and goods. The bar stays while he is in the realm, and
-- tells when the connection is lost.

local letters = require "letters"
local portrait = require "portrait"
local screens = require "screens"
local server = require "server"
local settings = require "settings"
local sounds = require "sounds"
local texts = require "texts"

texts.add {
    refused_lost = { "No messenger gets through. Try again in a moment.", "信使无法通行，请稍后再试。", "ผู้ส่งสารไปไม่ถึง โปรดลองอีกครั้ง" },
    refused_poor = { "Your stores don't hold enough for that.", "您的库存不足。", "ในคลังมีไม่พอ" },
    refused_room = { "There is no room.", "这里没有空位。", "ที่นี่ไม่มีที่ว่าง" },
    refused_busy = { "The builders have another house to finish first.", "工匠们得先建完另一栋房子。", "ช่างต้องสร้างบ้านอีกหลังให้เสร็จก่อน" },
    refused_early = { "The troop is still on its way.", "部队还在路上。", "กองทหารยังเดินทางอยู่" },
    refused_known = { "That has been done already.", "这件事已经做过了。", "ทำไปแล้ว" },
    refused_impossible = { "That can't be done.", "无法做到。", "ทำไม่ได้" },
}

-- By the realm's numbers of refusals.
local REFUSALS = { "refused_poor", "refused_room", "refused_busy", "refused_early", "refused_known", "refused_impossible" }
local COUNTING, PROMPT = 0.7, 1 -- seconds: for which numbers count, and after which an answer is late
local BELOW_NOTICE, BELOW_LOST = -333, -444 -- where what the player is told begins

local player = {}
local bar
local shown -- who
local goods = {} -- by the parts that show them: from which number to which one they count, and for how long already
local unsent = {} -- what is to be remembered once the realm hears it
local isAway = false
local undecided, waited = {}, 0 -- the wishes that the realm hasn't answered yet, and for how long the player has been waiting

-- Functions that write their words anew in another language, by names of their own.
player.onLanguage = {}

-- Functions that hear of every change, by names of their own. What has changed is in player.get().
player.onChange = {}

-- What the publisher writes to the player comes in the language of the game.
local function speak()
    if server.isThere() then server.send("Speak", { language = texts.language() }) end
end

local function changeLanguage()
    speak()
    player.show(shown)
    for _, write in pairs(player.onLanguage) do write() end
end

local function writeCount(part, count) bar:write("Bar/Goods/" .. part .. "/Count", texts.count(count)) end

-- Numbers count to what they have become.
local function count(part, number)
    local good = goods[part]
    if not good then
        goods[part] = { from = number, to = number, shown = number }
    elseif good.to ~= number then
        good.from, good.to, good.time = good.shown, number, 0
    end
    writeCount(part, goods[part].shown)
end

-- Who waits for an answer reads that a messenger is on his way.
local function watchMessengers(seconds)
    local wasLate = waited > PROMPT
    waited = next(undecided) and waited + seconds or 0
    if wasLate ~= (waited > PROMPT) then bar:show("Messenger", not wasLate) end
end

function player.update(seconds)
    watchMessengers(seconds)
    for part, good in pairs(goods) do
        if good.time then
            good.time = good.time + seconds
            local left = math.max(0, 1 - good.time / COUNTING)
            good.shown = math.floor(good.to + (good.from - good.to) * left * left + 0.5)
            if left == 0 then good.time = nil end
            writeCount(part, good.shown)
        end
    end
end

function player.show(who)
    shown = who
    if not bar then
        bar = screens.open("PlayerBar", screens.BAR)
        bar:onClick("Bar/Portrait", function() settings.open(shown, changeLanguage, player.paint) end)
        letters.mark(bar:part "Bar/Portrait/Letters")
    end
    portrait.show(bar:part "Bar/Portrait", who.portrait)
    settings.show(who)
    bar:write("Bar/Name", who.name)
    count("Coin", who.gold)
    count("Wood", who.wood)
    count("Food", who.food)
    for _, hear in pairs(player.onChange) do hear() end
end

-- The player as the realm has told him last: a Player of the protocol.
function player.get() return shown end

function player.name() return shown and shown.name or "" end

-- The name for a sentence. Those are drawn from left to right, so a name in Arabic or Hebrew is turned before.
function player.toldName() return cs.BidiText.ToVisual(player.name()) end

-- Shows a sentence below the bar for a while.
function player.tell(text)
    bar:show("Word", false) -- showing it again starts its movement anew
    bar:write("Word/Label", text)
    bar:show("Word", true)
    sounds.play "SmallBell"
end

-- Sends a wish to the realm. Calls done(isGranted) once, whatever happens; the player is told why he doesn't get it. When the connection was lost
-- before the answer came, isFulfilled() says whether he has got it all the same.
local function wish(message, content, isFulfilled, done)
    local own = {}
    undecided[own] = true
    server.ask(message, content, function(decision)
        undecided[own] = nil
        local refusal = decision and decision.refusal or not decision and isFulfilled() and 0
        if refusal ~= 0 then player.tell(texts.get(REFUSALS[refusal] or "refused_lost")) end
        if done then done(refusal == 0) end
    end)
end

-- Whether the realm still decides on a wish.
function player.isWaiting() return next(undecided) ~= nil end

-- Tells one errand of the troop from another; nothing while it is at home.
local function arrival() return shown.troop and shown.troop.arrival end

local function hasBuilding(wanted)
    for _, building in ipairs(shown.buildings) do
        if building.x == wanted.x and building.z == wanted.z and (building.id == wanted.id or building.kind == wanted.kind) then return true end
    end
    return false
end

-- What can be built, with its kind and what it costs in gold and wood.
player.plans = {}

-- What the clouds over a province cost in food.
player.exploring = 0

-- Building begins at once: the house is in player.get().buildings, and done when server.time() reaches its ready.
function player.build(kind, x, z, done)
    local house = { kind = kind, x = x, z = z }
    wish("Build", house, function() return hasBuilding(house) end, done)
end

function player.moveBuilding(id, x, z, done)
    local house = { id = id, x = x, z = z }
    wish("MoveBuilding", house, function() return hasBuilding(house) end, done)
end

-- Sends the troop to a camp, which any whole number may stand for. It is there at player.get().troop.arrival.
function player.march(camp, steps, done)
    local former = arrival()
    wish("March", { camp = camp, steps = steps }, function() return arrival() and arrival() ~= former end, done)
end

-- The fight of the troop that is out has ended. Unless it is lost, the loot of the camp comes, and more if the player has led it. He hasn't wished for
-- that himself, so he needn't know when it fails.
function player.claim(isLost, isLed, done)
    local former = arrival()
    server.ask("Claim", { lost = isLost, led = isLed }, function(decision)
        if decision then done(decision.refusal == 0) else done(arrival() ~= former) end
    end)
end

-- Lets the player choose another portrait.
function player.paint()
    portrait.choose(bar:part "Bar/Portrait", function(look, refusal)
        if not look then return player.tell(texts.get(refusal)) end
        wish("Wear", { portrait = look }, function() return shown.portrait ~= nil and shown.portrait.id == look.id end)
    end)
end

function player.explore(province, done)
    wish("Explore", { province = province }, function() return player.hasExplored(province) end, done)
end

local function contains(list, value)
    for _, other in ipairs(list) do
        if other == value then return true end
    end
    return false
end

function player.hasTaken(camp) return contains(shown.taken, camp) end

function player.hasExplored(province) return contains(shown.explored, province) end

-- Whether the player has seen something that is shown once. The realm keeps it.
function player.hasSeen(what) return unsent[what] ~= nil or shown ~= nil and contains(shown.seen, what) end

local function sendSeen(what)
    server.ask("Remember", { what = what }, function(decision)
        if decision then unsent[what] = nil end
    end)
end

-- The name "gift" brings one. Without a connection the realm hears of it later.
function player.remember(what)
    if player.hasSeen(what) then return end
    unsent[what] = true
    sendSeen(what)
end

-- The realm has let the player in, for the first time or again.
function player.enter(entered)
    player.plans, player.exploring = entered.plans, entered.exploring
    player.show(entered.player)
    player.setLost(false)
    speak()
    for what in pairs(unsent) do sendSeen(what) end
end

-- Cutscenes have the screen to themselves.
function player.setVisible(visible)
    if bar then bar:show("Bar", visible) end
end

-- What stands still until the player is back says so, for its window may be in sight.
function player.setAway(isNow)
    if isNow == isAway then return end
    isAway = isNow
    bar:show("Away", isNow)
end

-- What a place tells stands above that, and what the player is told below it.
function player.setLost(isLost)
    bar:show("Lost", isLost)
    for _, part in ipairs { "Messenger", "Word" } do
        bar:part(part).AnchoredPosition = cs.Vector2(0, isLost and BELOW_LOST or BELOW_NOTICE)
    end
end

return player
