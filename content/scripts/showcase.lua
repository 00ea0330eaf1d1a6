-- Places that each show one side of the realm, with what can be done there.

local cutscenes = require "cutscenes"
local folk = require "market_signs"
local screens = require "screens"
local settings = require "settings"
local texts = require "texts"
local theatre = require "theatre"

texts.add {
    vista_watchman = { "The old watchman", "老守望者", "ยามเฒ่า" },
    vista_tale_1 = { "There stands the hold, as old as the hills. No foe has ever come through its gate.", "那就是城堡，和群山一样古老。从未有敌人踏进它的大门。", "นั่นคือปราสาท เก่าแก่เท่าขุนเขา ไม่เคยมีศัตรูผ่านประตูเข้าไปได้" },
    vista_tale_2 = { "And below live those for whom I keep watch.", "山下住着我守护的人们。", "และเบื้องล่างคือผู้คนที่ข้าเฝ้าดูแล" },
    vista_tale_3 = { "When their lamps are lit, the day's work is done. Mine begins.", "当他们点亮灯火，一天的活儿就做完了，而我的才刚开始。", "เมื่อโคมไฟของพวกเขาสว่าง งานของวันก็เสร็จสิ้น ส่วนงานของข้าเพิ่งเริ่ม" },
}
cutscenes.talks[1] = { { "vista_watchman", "vista_tale_1" } }
cutscenes.talks[2] = { { "vista_watchman", "vista_tale_2" }, { "vista_watchman", "vista_tale_3" } }

local showcase = {}

local function find(path, class) return cs.GameObject.Find(path):GetComponent(class) end

local function onSwitch(panel, path, handler) panel:part(path, cs.Toggle).ValueChanged:Add(handler) end

showcase.vista = { name = "vista", sign = "SignHours", scene = "Vista", isQuiet = true, leave = cutscenes.stop }

function showcase.vista.arrive(visit)
    local panel = visit:addPanel "VistaPanel"
    local hours = find("Hours", cs.DayTimes)
    for i, hour in ipairs { "Day", "Dusk", "Night" } do
        onSwitch(panel, "Panel/Hours/" .. hour, function(on)
            if on then hours:GoTo(i - 1) end
        end)
    end
    for _, look in ipairs { "Glow", "Edges", "Focus" } do
        local fade = find("Looks/" .. look, cs.VolumeFade)
        onSwitch(panel, "Panel/Looks/" .. look, function(on) fade.IsOn = on end)
    end
    -- The watchman tells of the valley, and nothing lies over it meanwhile.
    visit:addControl("SignBook", function()
        local view = find("View", cs.ValleyCamera)
        local function setVisible(visible)
            view.enabled = visible
            panel.object:SetActive(visible)
            visit.screen.object:SetActive(visible)
        end
        visit.screen:show("Notice", false) -- it would begin anew after the tale
        setVisible(false)
        cutscenes.play("ValleyTale", function() setVisible(true) end)
    end)
    onSwitch(panel, "Panel/Looks/Frost", function(on) panel:part("Panel/Shape/Glass", cs.FrostedGlass).enabled = on end)
end

showcase.border = { name = "border", sign = "SignCompass", scene = "Border", isQuiet = true }

showcase.market = { name = "market", sign = "SignStall", scene = "Market", arrive = folk.arrive, leave = folk.leave }

showcase.story = { name = "story", sign = "SignBook", scene = "Story", isQuiet = true }

function showcase.story.arrive(visit) visit:addPanel "StoryPanel" end

showcase.camp = { name = "camp", sign = "SignFire", scene = "Camp" }

function showcase.camp.arrive(visit)
    local blaze = find("Fire/Blaze", cs.ParticleSystem)
    visit:addControl("SignWood", function()
        blaze:Stop()
        blaze:Play()
    end)
end

showcase.organ = { name = "organ", sign = "SignTune", scene = "Organ" }

function showcase.organ.arrive(visit)
    local panel = visit:addPanel "OrganPanel"
    local organ = find("Way/BarrelOrgan", cs.BarrelOrgan)
    for _, voice in ipairs { "Lute", "Pipe" } do
        onSwitch(panel, "Panel/Voices/" .. voice, function(on)
            if on then organ.Voice = voice end
        end)
    end
    panel:part("Panel/Pace", cs.Slider).ValueChanged:Add(function(pace) organ.Pace = pace end)
end

showcase.play = { name = "play", sign = "SignStage", scene = "Play" }

-- Closer in a wide window, which would show more wall than film.
local function lookAtFilm()
    local isWide, camera = cs.Screen.Width > cs.Screen.Height, find("Camera", cs.Camera)
    camera.FieldOfView = isWide and 30 or 46
    camera.Transform.LocalRotation = cs.Quaternion.Euler(isWide and 8 or 6, 0, 0)
end

function showcase.play.arrive(visit)
    lookAtFilm()
    screens.onShape.play = lookAtFilm
    local film = find("Screen", cs.VideoPlayer)
    local loudness = film.Volume
    settings.followSound("wall", function(volume) film.Volume = loudness * volume end)
    local sign
    -- Either the wall shows its film or the travelling players show theirs.
    local function play(on)
        if on then
            theatre.close()
            film:Play()
        else
            film:Pause()
        end
        sign.CurrentSprite = on and "SignPause" or "SignPlay"
    end
    local control = visit:addControl("SignPause", function() play(not film.IsPlaying) end)
    sign = control:Find("Sign"):GetComponent(cs.UIDynamicImage)
    visit:addControl("SignStage", function()
        if theatre.isOpen() then return play(true) end
        play(false)
        theatre.open()
    end)
end

function showcase.play.leave()
    screens.onShape.play = nil
    settings.followSound "wall"
    theatre.close()
end

return showcase
