-- The screen from which the player goes to all others.

local cache = require "cache"
local chat = require "chat"
local player = require "player"
local screens = require "screens"
local server = require "server"
local texts = require "texts"

local home = {}
local screen

-- Where one can go: the texts "…_title" and "…_about", a sign, and what opens it.
local PLACES = {
    { name = "valley", sign = "SignCastle", open = function() require "valley".open() end },
    { name = "leave", sign = "SignFlag", open = function() cs.LuaHelper.ReturnLoginScene() end },
}

local function addPlace(place)
    local row = screen:addRow "Menu/Places/Rows"
    row:Find("Title"):GetComponent(cs.Text).text = texts.get(place.name .. "_title")
    row:Find("About"):GetComponent(cs.Text).text = texts.get(place.name .. "_about")
    row:Find("Sign"):GetComponent(cs.UIDynamicImage).CurrentSprite = place.sign
    row:GetComponent(cs.Button).Clicked:Add(function()
        if place.name ~= "leave" then
            screen:close()
            screen = nil
        end
        place.open()
    end)
end

-- Comes back from another place.
function home.show()
    chat.setVisible(true)
    screen = screens.open "HomeScreen"
    for _, place in ipairs(PLACES) do addPlace(place) end
end

-- The game server has let the player in: at first, and again after a lost connection.
local function welcome(answer)
    if answer.outcome ~= server.Outcome.OK then
        cs.LuaHelper.ReturnLoginScene()
        return
    end
    player.show(answer.player)
    chat.show(cache.get "server", answer.chat)
end

function home.open(answer)
    server.on("Entered", welcome)
    server.on("Lost", player.showLost)
    welcome(answer)
    home.show()
end

return home
