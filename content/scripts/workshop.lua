-- Behind the scenes: the developers' panel with the commands for game masters.

local workshop = {}
local isLoaded = false

function workshop.open()
    if not isLoaded then
        cs.IoCRepository.Instance:Get(cs.ConsoleModule):LoadConsole()
        cs.PresetPage.Register()
    end
    isLoaded = true
    cs.DebugConsoleHost.Instance.HasOpener = false -- players have the menu for that
    cs.DebugConsoleHost.Instance:Show()
    require "home".show()
end

-- Says whether the panel was open.
function workshop.close()
    local panel = isLoaded and cs.DebugConsoleHost.Instance
    if not panel or not panel.IsShown then return false end
    panel:Hide()
    return true
end

return workshop
