-- The client requires this script first and calls main() once. After that it calls UpdateFunc in every frame, and Dispose at the end.

local LuaHelper = cs.LuaHelper
require "absence" -- hears it also before anybody asks
local cache = require "cache"
local chat = require "chat"
local closed = require "closed"
local errand = require "errand"
local guide = require "guide"
local login = require "login"
local place = require "place"
local player = require "player"
local screens = require "screens"
local server = require "server"
local settings = require "settings"
require "shop" -- speaks for the platform, from the login on
local sounds = require "sounds"
require "tips"
local workshop = require "workshop"

function main()
    LuaHelper.RegisterFunc(cs.LuaEventDefine.LUA_ExitGameForAndroid, function()
        if cs.ViewUtil.IsLoading then return end -- the sign to wait lies over all
        if not workshop.close() then screens.back() end
    end)
    settings.apply()
    sounds.open()
    login.open(cache.get "reason")
    cache.set("reason", nil)
    closed.show()
    LuaHelper.CloseLaunchLoadingPanel()
end

function UpdateFunc(seconds)
    server.update(seconds)
    screens.update()
    player.update(seconds)
    chat.update(seconds)
    guide.update(seconds)
    errand.update(seconds)
    workshop.update()
end

function LateUpdateFunc() guide.point() end

function Dispose()
    screens.dispose()
    settings.keep()
    chat.store()
    cache.close()
    place.dispose()
end
