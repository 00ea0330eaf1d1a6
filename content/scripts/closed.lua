-- The sign at the gates while the realm is closed. It looks by itself whether they are open again, and says when.

local Event, LuaHelper = cs.LuaEventDefine, cs.LuaHelper
local screens = require "screens"

local closed = {}
local screen
local covered -- what keys and letters went to before

-- Shows the sign if the latest news say that the realm is closed.
function closed.show()
    if screen or not cs.PlateformInterface.CheckIsAllMaintin() then return end
    screen = screens.open("ClosedPanel", screens.ALERT)
    screen.onBack = function() end -- nothing behind it can be used
    covered = cs.EventSystem.Current.Selected
    screen:part("Panel/Again", cs.Button):Select()
    screen:onClick("Panel/Quit", LuaHelper.ExitGame)
end

-- The same after a server has said so: the news may be older than that.
function closed.ask()
    if screen then return end -- which looks by itself
    cs.GameMaintenanceHelper.OnLoadAppConf = closed.show
    cs.GameMaintenanceHelper.ReloadAppConfig()
end

-- Gives a field the cursor, if need be only when the gates are open again.
function closed.beginWriting(field)
    if screen then covered = field.GameObject else field:BeginEditing() end
end

LuaHelper.RegisterFunc(Event.LUA_CloseMaintinUI, function()
    if not screen then return end
    screen:close()
    screen = nil
    if cs.alive(covered) then cs.EventSystem.Current:Select(covered) end
end)

return closed
