-- Places that each show one side of the realm, with what can be done there.

local folk = require "market_signs"
local settings = require "settings"

local showcase = {}

local function find(path, class) return cs.GameObject.Find(path):GetComponent(class) end

local function onSwitch(panel, path, handler) panel:part(path, cs.Toggle).ValueChanged:Add(handler) end

showcase.vista = { name = "vista", sign = "SignHours", scene = "Vista", isQuiet = true }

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
    onSwitch(panel, "Panel/Looks/Frost", function(on) panel:part("Panel/Shape/Glass", cs.FrostedGlass).enabled = on end)
end

showcase.border = { name = "border", sign = "SignCompass", scene = "Border", isQuiet = true }

showcase.market = { name = "market", sign = "SignStall", scene = "Market", arrive = folk.arrive, leave = folk.leave }

showcase.story = { name = "story", sign = "SignBook", scene = "Story" }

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

function showcase.play.arrive(visit)
    local film = find("Screen", cs.VideoPlayer)
    film.Volume = settings.sound() / 100
    local sign
    local control = visit:addControl("SignPause", function()
        if film.IsPlaying then film:Pause() else film:Play() end
        sign.CurrentSprite = film.IsPlaying and "SignPause" or "SignPlay"
    end)
    sign = control:Find("Sign"):GetComponent(cs.UIDynamicImage)
end

return showcase
