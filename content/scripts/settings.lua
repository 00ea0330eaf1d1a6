-- The player's own page, behind the portrait: what was won at the fair, how the game sounds, looks and speaks, and gifts for those who know a code.

local cache = require "cache"
local letters = require "letters"
local portrait = require "portrait"
local publisher = require "publisher"
local screens = require "screens"
local server = require "server"
local texts = require "texts"

local QUALITIES = { Low = 1, Middle = 2, High = 3 }
local SIGNS = { star = "FairStar", sword = "SignSword", scroll = "SignScroll", crest = "FairHero", key = "FairLock", crown = "FairCrown" }

local settings = {}
local screen
local chosen = {} -- volumes that aren't remembered yet
local answer -- the key of what is to be said about a gift code
local failed -- a code that nobody knows, or whose messenger didn't come back
local unheard -- the same in capitals, until it is sent again: the gift may have come without him
local followers = {} -- films, which the sounds' volume doesn't reach

-- From 0 to 100.
function settings.sound() return chosen.sound or cache.get "sound" or 100 end

-- It follows the other sounds until the player moves it, so that a muted game stays silent.
function settings.music() return chosen.music or cache.get "music" or settings.sound() end

-- The player may leave the game without closing the page.
function settings.keep()
    for name, volume in pairs(chosen) do cache.set(name, volume) end
    chosen = {}
end

function settings.apply()
    cs.SoundEngine.SetParameter("SoundVolume", settings.sound())
    cs.SoundEngine.SetParameter("MusicVolume", settings.music())
    for _, set in pairs(followers) do set(settings.sound() / 100) end
end

-- Calls set() with the volume from 0 to 1, now and with each change; without it, no more.
function settings.followSound(name, set)
    followers[name] = set
    if set then set(settings.sound() / 100) end
end

-- Lights the present choice, and calls the handler with each other one.
local function offer(path, choices, present, handler)
    for part, value in pairs(choices) do
        local toggle = screen:part(path .. "/" .. part, cs.Toggle)
        toggle.IsOn = value == present
        toggle.ValueChanged:Add(function(on)
            if on then handler(value) end
        end)
    end
end

-- The realm has told something new of the player.
function settings.show(who)
    if not screen then return end
    portrait.show(screen:part "Panel/Portrait", who.portrait)
    screen:write("Panel/Name", who.name)
end

function settings.close()
    if not screen then return end
    settings.keep()
    letters.unmark(screen:part "Panel/Desk/Letters")
    portrait.forget(screen:part "Panel/Portrait")
    screen:close()
    screen = nil
    if answer ~= "gift_sending" then answer = nil end
end

-- What comes while the page is closed waits for the player to open it again.
local function writeAnswer()
    if not (screen and answer) then return end
    screen:write("Panel/Answer", texts.get(answer))
    local field = screen:part("Panel/Gift", cs.InputField)
    if failed and field.text == "" then field.text = failed end -- to be mended, or sent again
    failed = nil
end

local function redeem()
    local field = screen:part("Panel/Gift", cs.InputField)
    if field.text == "" then return field:BeginEditing() end
    local code = field.text
    local isSent = publisher.redeem(code, function(sentence, isLost)
        if sentence == "gift_used" and code:upper() == unheard then sentence = "gift_granted" end
        answer, failed = sentence, (isLost or sentence == "gift_unknown") and code or nil
        unheard = isLost and code:upper() or nil
        writeAnswer()
    end)
    if not isSent then return end
    field.text = ""
    answer = "gift_sending"
    writeAnswer()
end

-- Tells with changed() that the player has chosen another language, and with paint() that he wants another portrait.
function settings.open(who, changed, paint)
    if screen then return end
    screen = screens.open("PlayerPanel", screens.BAR + 50)
    screen.onBack = settings.close
    screen:blurBehind "Panel"
    screen:onClick("Behind/Shade", settings.close)
    screen:onClick("Panel/Close", settings.close)
    screen:onClick("Panel/Account", cs.PlateformInterface.ShowMemberUI)
    screen:onClick("Panel/Agreements", cs.PlateformInterface.ShowAgreementList)
    screen:show("Panel/Agreements", cs.PlateformInterface.GetAgreementBtnText() ~= "")
    screen:onClick("Panel/Redeem", redeem)
    screen:part("Panel/Gift", cs.InputField).Submitted:Add(redeem)
    writeAnswer()
    screen:onClick("Panel/Survey", publisher.ask)
    screen:onClick("Panel/Portrait", paint)
    screen:onClick("Panel/Desk", letters.read)
    letters.mark(screen:part "Panel/Desk/Letters")
    settings.show(who)
    screen:show("Panel/None", #who.keepsakes == 0)
    for _, keepsake in ipairs(who.keepsakes) do
        local sign = server.find(SIGNS, keepsake.name)
        if sign then
            local row = screen:addRow "Panel/Keepsakes"
            row:Find("Sign"):GetComponent(cs.UIDynamicImage).CurrentSprite = sign
            row:Find("Count"):GetComponent(cs.Text).text = texts.count(keepsake.count)
        end
    end
    local music = screen:part("Panel/Music", cs.Slider)
    local function onVolume(slider, name)
        slider:SetSilently(settings[name]())
        slider.ValueChanged:Add(function(value)
            chosen[name] = math.floor(value)
            settings.apply()
            music:SetSilently(settings.music())
        end)
    end
    onVolume(screen:part("Panel/Sound", cs.Slider), "sound")
    onVolume(music, "music")
    offer("Panel/Quality", QUALITIES, math.max(1, cs.GraphicQualitySetting.QualityLevel), function(level)
        cs.GraphicQualitySetting.SetGraphicQuality(level)
        cs.GraphicQualitySetting.Start()
    end)
    offer("Panel/Language", texts.buttons, cs.Global.DeviceLangType, function(language)
        texts.choose(language)
        writeAnswer()
        changed()
    end)
end

return settings
