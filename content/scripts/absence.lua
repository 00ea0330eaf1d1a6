-- Whether the player is away, with the window minimised or at another one. The realm goes on without him; what he alone plays and watches
-- waits for him.

local absence = {}
local isMinimised = false

cs.LuaHelper.RegisterFunc(cs.LuaEventDefine.APPLICATION_PAUSE, function(isPaused) isMinimised = isPaused end)

function absence.isNow() return isMinimised or cs.Screen.HasLostFocus end

return absence
