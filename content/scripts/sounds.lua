-- What the game sounds like. The names are those of the events in audio/.

local RESIDENT = cs.AudioDefine.EBankType.Resident
local MUSIC, SOUND = cs.AudioDefine.EAudioType.Music, cs.AudioDefine.EAudioType.Sound
local TUNE, FADE = "Evening", 1200

local sounds = {}
local isPlaying = true

-- Plays a sound once: where an object is, or everywhere alike.
function sounds.play(name, object)
    cs.AudioSingle.Instance:PostEventByName(name, SOUND, nil, object)
end

-- The tune rests where there is something else to hear.
function sounds.setMusic(on)
    if on == isPlaying then return end
    isPlaying = on
    local change = on and cs.AudioHelper.ResumeEvent or cs.AudioHelper.PauseEvent
    change(TUNE, cs.AudioHelper.GetEmitterGameObject(MUSIC), FADE)
end

local function onTouch(element)
    if element.Tag == "MuteClickSound" then return end
    local widget = element:GetComponent(cs.Selectable)
    if widget and not widget:IsInteractable() then return end
    sounds.play(element:GetComponent(cs.Toggle) and "Choose" or "Touch")
end

function sounds.open()
    local audio = cs.AudioSingle.Instance
    cs.AudioHelper.LuaAudioTableInit { TouchSounds = RESIDENT, FigureSounds = RESIDENT }
    local events = cs.EventSystem.Current
    if events then events.Clicked:Add(onTouch) end
    audio:PostEventByName(TUNE, MUSIC)
end

return sounds
