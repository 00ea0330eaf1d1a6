-- The bar with the player's name and goods. It stays while the player is in the realm, and tells when the connection is lost.

local screens = require "screens"
local texts = require "texts"

local player = {}
local bar

-- 12480 reads 12,480.
local function count(number)
    local text = tostring(number):reverse():gsub("(%d%d%d)", "%1,"):reverse()
    return (text:gsub("^,", ""))
end

function player.show(who)
    bar = bar or screens.open("PlayerBar", screens.BAR)
    bar:write("Bar/Name", who.name)
    bar:write("Bar/Rank", texts.get("player_level", who.level))
    bar:write("Bar/Goods/Coin/Count", count(who.gold))
    bar:write("Bar/Goods/Wood/Count", count(who.wood))
    bar:write("Bar/Goods/Food/Count", count(who.food))
    bar:show("Lost", false)
end

function player.showLost()
    bar:show("Lost", true)
end

return player
