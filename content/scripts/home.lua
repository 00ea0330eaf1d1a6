-- The player's city is home. From its compass one gets to all other places, and from each of them back into the city.

local cache = require "cache"
local chat = require "chat"
local city = require "city"
local place = require "place"
local player = require "player"
local server = require "server"
local showcase = require "showcase"
local texts = require "texts"

local home = {}

-- Where one can go, each with the texts "…_title" and "…_about" and a sign: places with a scene, and others that open by themselves.
-- Those with a script of their own stand here by its name. After the two to which the steward leads come those that he recommends at last.
local PLACES = {
    "wilds",
    "continent",
    "fair",
    "cellar",
    "lanterns",
    "valley",
    "fight",
    showcase.market,
    showcase.play,
    showcase.organ,
    showcase.camp,
    "muster",
    "yard",
    "tower",
    "mist",
    showcase.vista,
    showcase.border,
    showcase.story,
    "opening",
}

-- A script that fails costs the player its own place and no other.
local function placeOf(script)
    local isDone, there = xpcall(require, debug.traceback, script)
    if isDone and type(there) == "table" and there.name then return there end
    cs.Log.Error("The place \"{0}\" is left out: {1}", script, isDone and "its script returns no place with a name" or there)
end

-- Those that are there, in their order and by their names.
local places = {}
for _, there in ipairs(PLACES) do
    if type(there) == "string" then there = placeOf(there) end
    if there then places[#places + 1], places[there.name] = there, there end
end

-- Why a game server doesn't let somebody in any more. The scripts begin anew at the gates, so the note for them is kept.
local REASONS = { [server.Outcome.REPLACED] = "login_replaced" }

-- Comes back from another place.
function home.show() place.open(city) end

-- Shows all places to a visitor of the city. The first one where he hasn't been yet glitters.
function home.choose(visit)
    local sheet, hasNext = visit:openSheet "RealmPanel", false
    for _, there in ipairs(places) do
        local row = sheet:addRow "Panel/Places/Rows"
        row:Find("Words/Title"):GetComponent(cs.Text).text = texts.get(there.name .. "_title")
        row:Find("Words/About"):GetComponent(cs.Text).text = texts.get(there.name .. "_about")
        row:Find("Sign"):GetComponent(cs.UIDynamicImage).CurrentSprite = there.sign
        row:GetComponent(cs.Button).Clicked:Add(function()
            if there.scene then return visit:leave(there) end
            player.remember("at " .. there.name)
            visit:leave(there.open)
        end)
        if not hasNext and not player.hasSeen("at " .. there.name) then
            hasNext = true
            row:Find("Next").GameObject:SetActive(true)
        end
    end
    sheet:wrap("Panel", "Panel/Places")
end

-- The game server has let the player in: at first, and again after a lost connection.
local function welcome(answer)
    if answer.outcome ~= server.Outcome.OK then
        cache.set("reason", REASONS[answer.outcome] or "login_again")
        cs.LuaHelper.ReturnLoginScene()
        return
    end
    player.enter(answer)
    chat.show(cache.get "server", answer.chat)
end

function home.open(answer)
    server.on("Entered", welcome)
    server.on("Lost", function() player.setLost(true) end)
    server.on("Delivery", require "shop".receive)
    server.on("Decision", function(decision) player.show(decision.player) end)
    welcome(answer)
    if places.opening and not player.hasSeen "opening" then places.opening.play() else home.show() end
end

return home
