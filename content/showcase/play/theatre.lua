-- The travelling players: their film comes from the realm once, and stays with the player.

local screens = require "screens"
local settings = require "settings"
local texts = require "texts"

texts.add {
    theatre_title = { "A day in the valley", "山谷的一天", "หนึ่งวันในหุบเขา" },
    theatre_coming = { "The travelling players are on their way…", "巡演剧团正在路上……", "คณะละครเร่กำลังเดินทางมา…" },
    theatre_late = { "They were held up. Ask again later.", "他们被耽搁了，请稍后再来。", "พวกเขามาช้า ลองใหม่ภายหลัง" },
}

local ADDRESS = "https://files.brimhold.example/plays/"
local FOLDER, FILM = "plays", "ValleyDay.webm"
local DONE = 100

local theatre = {}
local panel
local request -- goes on when the player leaves

local files = cs.FileDownMgr.Instance

local function tell(text)
    panel:show("Panel/Coming", true)
    panel:show("Panel/Coming/Bar", false)
    panel:write("Panel/Coming/Text", texts.get(text))
end

local function play()
    local film = panel:part("Panel/Film", cs.UIVideo)
    film:Play(FOLDER .. "/" .. FILM, true, true, 0, function(event)
        if event ~= cs.MediaPlayerEvent.EventType.Error then return end
        request = nil
        cs.FileDownMgr.DeleteFile(FOLDER .. "/" .. FILM) -- a sound one may come the next time
        if panel then tell "theatre_late" end
    end)
    -- Before its first picture, or a muted game would be heard for a moment.
    settings.followSound("players", function(volume)
        local player = film:GetVideoPlayer()
        if player then player:SetVolume(volume) end
    end)
end

local function stopWaiting()
    cs.FrameUpdateManager.DelUpdate(theatre.update)
    files:UnBindFileComplete()
end

function theatre.update()
    local state = files:GetDownState(request)
    panel:part("Panel/Coming/Bar/Fill", cs.Image).FillAmount = math.max(0, math.min(state, 1))
    if state < DONE then return end
    stopWaiting()
    panel:show("Panel/Coming", false)
    play()
end

local function fetch()
    if not request or files:GetDownState(request) < 0 then request = files:RequestFileDown(ADDRESS .. FILM, FOLDER, FILM) end
    if request == 0 then
        panel:show("Panel/Coming", false)
        return play()
    end
    panel:write("Panel/Coming/Text", texts.get "theatre_coming")
    files:BindFileComplete(function(number, result)
        if number ~= request or result == 1 then return end
        stopWaiting()
        tell "theatre_late"
    end)
    cs.FrameUpdateManager.AddUpdate(nil, 0, theatre.update)
end

function theatre.open()
    panel = screens.open "TheatrePanel"
    panel:write("Panel/Title", texts.get "theatre_title")
    fetch()
end

function theatre.isOpen() return panel ~= nil end

function theatre.close()
    if not panel then return end
    stopWaiting()
    settings.followSound "players"
    panel:close()
    panel = nil
end

return theatre
