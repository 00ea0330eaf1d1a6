-- The troop's errand, of which the realm knows. Where nobody looks on, the troop marches and fights by itself, and word of the end reaches the
-- player wherever he is.

local cache = require "cache"
local player = require "player"
local server = require "server"
local texts = require "texts"

texts.add {
    errand_won = { "Word from the First Guard: the camp is taken!", "第一卫队来报：营地已攻下！", "ข่าวจากกองทหารยามที่หนึ่ง: ยึดค่ายได้แล้ว!" },
    errand_left = { "Word from the First Guard: without you they had to withdraw.", "第一卫队来报：您不在，他们只好撤退了。", "ข่าวจากกองทหารยามที่หนึ่ง: เมื่อไม่มีท่าน พวกเขาต้องถอยทัพ" },
}

local USUAL = 24 -- seconds from the arrival to the end, if another game has sent the troop
local PAUSE, PATIENCE = 1, 8 -- seconds between two looks, and two attempts to tell the realm

local errand = {}
local pause = PAUSE
local known -- what this game knows of the errand: its camp, the cell and the time at which it began, and when it ends
-- The arrival of the troop that has fought before the player's eyes, whether it came home without a victory, and whether he led it. A fight that he led
-- when the game ended is lost, too.
local seen = cache.get "led"
local hasLost, hasLed = seen ~= nil, false
local isOld = hasLost -- and may be another player's
local isClaiming

-- Whether somebody shows the end of the errand himself.
function errand.isSeen() return false end

function errand.set(camp, from, ends) known = { camp = camp, from = from, began = server.time(), ends = ends } end

-- The troop's camp while it is out, and if this game knows it, from where and when it has set out. Nothing once its fight must be over.
function errand.get()
    local out = player.get().troop
    if not out or out.arrival == seen then return end
    local own = known and known.camp == out.camp and known or { ends = out.arrival + USUAL }
    if server.time() < math.max(own.ends, out.arrival + 1) then return out, own.from, own.began end
end

-- Whether the last fight that the player has seen was lost.
function errand.hasLost() return hasLost and not isOld end

local function isLost(out) return out.arrival == seen and hasLost end

-- The camp that the troop has taken, as long as the realm hasn't heard of it.
function errand.won()
    local out = player.get().troop
    return out and not errand.get() and not isLost(out) and out.camp or nil
end

-- Tells the realm that the fight is over.
local function report(out, done)
    if isClaiming then return end
    isClaiming, pause = true, PATIENCE
    isOld = isOld and out.arrival ~= seen
    player.claim(isLost(out), out.arrival == seen and hasLed, function(isGranted)
        isClaiming = false
        if isGranted then cache.set("led", nil) end
        if isGranted and done then done() end
    end)
end

-- The player begins to lead the fight himself.
function errand.lead() cache.set("led", player.get().troop and player.get().troop.arrival) end

-- The player has seen the end of the fight, which he may have led himself. Without a connection the realm hears of it later.
function errand.finish(hasWon, isLed)
    local out = player.get().troop
    if not out then return end
    seen, hasLost, hasLed = out.arrival, not hasWon, isLed == true
    if hasWon then cache.set("led", nil) end
    report(out)
end

-- Before the troop sets out anew: the realm knows only its latest errand, and would forget what it has won.
function errand.settle()
    local out = player.get().troop
    if out and not errand.get() then report(out) end
end

function errand.update(seconds)
    pause = pause - seconds
    if pause > 0 then return end
    pause = PAUSE
    local out = server.isThere() and player.get().troop
    if not out or errand.get() or errand.isSeen() then return end
    local word = out.arrival ~= seen and "errand_won" or isOld and "errand_left"
    report(out, word and function() player.tell(texts.get(word)) end)
end

return errand
