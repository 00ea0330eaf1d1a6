-- The developers' console with the commands for game masters. F12 opens it and takes it away.

local KEY = cs.KeyCode.F12

local workshop = {}
local isLoaded = false

function workshop.open()
    if not isLoaded then
        cs.IoCRepository.Instance:Get(cs.ConsoleModule):LoadConsole()
        cs.PresetPage.Register()
    end
    isLoaded = true
    cs.DebugConsoleHost.Instance.HasOpener = false -- players see nothing of it
    cs.DebugConsoleHost.Instance:Show()
end

-- Says whether the panel was open.
function workshop.close()
    local panel = isLoaded and cs.DebugConsoleHost.Instance
    if not panel or not panel.IsShown then return false end
    panel:Hide()
    return true
end

function workshop.update()
    if cs.Input.KeyPressed(KEY) and not workshop.close() then workshop.open() end
end

return workshop
