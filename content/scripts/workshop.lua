-- Behind the scenes: the developers' panel with the commands for game masters.

local workshop = {}
local isLoaded = false

function workshop.open()
    if not isLoaded then cs.IoCRepository.Instance:Get(cs.ConsoleModule):LoadConsole() end
    isLoaded = true
    cs.DebugConsoleHost.Instance:Show()
    require "home".show()
end

return workshop
