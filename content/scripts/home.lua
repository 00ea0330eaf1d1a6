-- The screen from which the player goes to all others.

local cache = require "cache"
local chat = require "chat"
local place = require "place"
local player = require "player"
local screens = require "screens"
local server = require "server"
local showcase = require "showcase"
local texts = require "texts"

local home = {}
local screen
local scrolledTo = 1 -- the list's top

-- Where one can go, each with the texts "…_title" and "…_about" and a sign: places with a scene, and others that open by themselves.
local PLACES = {
    require "city",
    require "valley",
    require "wilds",
    require "continent",
    require "mist",
    showcase.vista,
    showcase.border,
    showcase.market,
    require "yard",
    require "lanterns",
    require "fight",
    require "cellar",
    require "muster",
    require "tower",
    showcase.story,
    showcase.camp,
    showcase.organ,
    showcase.play,
    { name = "fair", sign = "FairStar", open = function() require "fair".open() end },
    { name = "workshop", sign = "SignWood", open = function() require "workshop".open() end },
    { name = "leave", sign = "SignGate", open = function() cs.LuaHelper.ReturnLoginScene() end },
}

-- Why a game server doesn't let somebody in any more. The scripts begin anew at the gates, so the note for them is kept.
local REASONS = { [server.Outcome.REPLACED] = "login_replaced" }

local function close()
    scrolledTo = screen:part("Menu/Places", cs.ScrollView).VerticalPosition
    screen:close()
    screen = nil
end

-- The first place where the player hasn't been yet glitters.
local function showNext(rows)
    for i, there in ipairs(PLACES) do
        if there.name ~= "leave" and not cache.get("seen " .. there.name) then return rows[i]:Find("Next").GameObject:SetActive(true) end
    end
end

local function addPlace(there)
    local row = screen:addRow "Menu/Places/Rows"
    row:Find("Title"):GetComponent(cs.Text).text = texts.get(there.name .. "_title")
    row:Find("About"):GetComponent(cs.Text).text = texts.get(there.name .. "_about")
    row:Find("Sign"):GetComponent(cs.UIDynamicImage).CurrentSprite = there.sign
    row:GetComponent(cs.Button).Clicked:Add(function()
        if there.name ~= "leave" then close() end
        cache.set("seen " .. there.name, 1)
        if there.scene then place.open(there) else there.open() end
    end)
    return row
end

-- Comes back from another place.
function home.show()
    -- Nothing of a scene is seen behind it, and touches beside its panels must not wake the scene's camera.
    cs.CameraMgr.Instance:SwitchCameraStack(cs.E_Camera_Type.TYPE_CAMERA_UI, false)
    cs.CameraMgr.Instance:LockCameraStack(true)
    chat.setVisible(true)
    screen = screens.open "HomeScreen"
    local rows = {}
    for i, there in ipairs(PLACES) do rows[i] = addPlace(there) end
    cs.LayoutRebuilder.RebuildNow(screen:part "Menu/Places/Rows")
    screen:part("Menu/Places", cs.ScrollView).VerticalPosition = scrolledTo
    showNext(rows)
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
    server.on("Delivery", function(delivery) player.show(delivery.player) end)
    server.on("Decision", function(decision) player.show(decision.player) end)
    player.onLanguage[1] = function()
        if not screen then return end
        close()
        home.show()
    end
    welcome(answer)
    home.show()
end

return home
