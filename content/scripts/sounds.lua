-- What the game sounds like. The names are those of the events in audio/.

local RESIDENT = cs.AudioDefine.EBankType.Resident
local MUSIC = cs.AudioDefine.EAudioType.Music
local FADE = 1200

local sounds = { EVENING = "Evening" }
local tune -- the one that is heard
local begun = {} -- tunes that rest go on where they were

-- Plays a sound once: where an object is, or everywhere alike.
function sounds.play(name, object) cs.AudioHelper.PostEventEx(name, object) end

-- One tune gives way to another, or to nothing where there is something else to hear.
function sounds.setTune(name)
    if name == tune then return end
    local music = cs.AudioSingle.Instance:GetEmitterGameObject(MUSIC)
    if tune then cs.AudioHelper.PauseEvent(tune, music, FADE) end
    tune = name
    if not name then return end
    if begun[name] then cs.AudioHelper.ResumeEvent(name, music, FADE) else cs.AudioHelper.PostEvent(name, music) end
    begun[name] = true
end

local function onTouch(element)
    if element.Tag == "MuteClickSound" then return end
    local widget = element:GetComponent(cs.Selectable)
    if widget and not widget:IsInteractable() then return end
    sounds.play(element:GetComponent(cs.Toggle) and "Choose" or "Touch")
end

function sounds.open()
    cs.AudioHelper.LuaAudioTableInit { TouchSounds = RESIDENT, FigureSounds = RESIDENT }
    local events = cs.EventSystem.Current
    if events then events.Clicked:Add(onTouch) end
    sounds.setTune(sounds.EVENING)
end

return sounds
