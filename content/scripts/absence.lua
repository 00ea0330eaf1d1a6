-- Whether the player is away, with the window minimised. The realm goes on without him; what he alone plays and watches waits for him.

local absence = { isNow = false }

cs.LuaHelper.RegisterFunc(cs.LuaEventDefine.APPLICATION_PAUSE, function(isPaused) absence.isNow = isPaused end)

return absence
