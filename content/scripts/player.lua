-- The bar with the player's name and goods. It stays while the player is in the realm, and tells when the connection is lost.

local screens = require "screens"
local settings = require "settings"
local texts = require "texts"

local player = {}
local bar
local shown -- who

-- What else must be written anew in another language adds itself here.
player.onLanguage = {}

local function changeLanguage()
    player.show(shown)
    for _, write in ipairs(player.onLanguage) do write() end
end

function player.show(who)
    shown = who
    if not bar then
        bar = screens.open("PlayerBar", screens.BAR)
        bar:onClick("Bar/Portrait", function() settings.open(shown, changeLanguage) end)
    end
    bar:write("Bar/Name", who.name)
    bar:write("Bar/Rank", texts.get("player_level", who.level))
    bar:write("Bar/Goods/Coin/Count", texts.count(who.gold))
    bar:write("Bar/Goods/Wood/Count", texts.count(who.wood))
    bar:write("Bar/Goods/Food/Count", texts.count(who.food))
end

-- Cutscenes have the screen to themselves.
function player.setVisible(visible)
    if bar then bar:show("Bar", visible) end
end

function player.setLost(isLost)
    bar:show("Lost", isLost)
end

return player
