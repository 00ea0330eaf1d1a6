-- A visit to a place: a scene of its own, a way back, and buttons for what can be done there.

local LuaHelper = cs.LuaHelper
local chat = require "chat"
local guide = require "guide"
local player = require "player"
local screens = require "screens"
local signs = require "signs"
local sounds = require "sounds"
local texts = require "texts"

local Visit = {}
Visit.__index = Visit

local place = {}

local EDGE = 24 -- from the window's edges to the buttons at its sides
local BLINK = 0.4 -- seconds

-- Places are seen in all of a wide window, and their buttons stand at its edges, where one finds them at once.
local function placeButtons(screen)
    local aside = screen:aside()
    local back, controls = screen:part "Back", screen:part "Controls"
    back.AnchoredPosition = cs.Vector2(EDGE - aside, back.AnchoredPosition.y)
    controls.AnchoredPosition = cs.Vector2(aside - EDGE, controls.AnchoredPosition.y)
end

-- What the curtain tells of the place behind it; nothing if that isn't known.
local function paintCurtain(screen, what)
    for _, part in ipairs { "Medal", "Sign", "Title" } do screen:show("Curtain/" .. part, what ~= nil) end
    if not what then return end
    screen:write("Curtain/Title", texts.get(what.name .. "_title"))
    screen:part("Curtain/Sign", cs.UIDynamicImage).CurrentSprite = what.sign
end

-- A place has a name for the texts "…_title" and "…_hint", a sign and a scene. Its function arrive(visit) is called once the scene
-- is there, and leave(), if it has one, before the scene goes. When arrive gives true, it calls visit:openCurtain() itself, once all is
-- there. A quiet place keeps the tune of the evening, one with a tune has that, and others sound by themselves. The way back leads to
-- the place that one came from, if it is told, else home; a place with a function back() decides that itself, and its backSign shows it. What
-- a function view() has given as the player left stands in the place's start when the way back leads there again. What a place has changed for
-- the whole program it puts back in a function restore(), which comes after leave() and also when the game ends there.
function place.open(what, from, view)
    player.remember("at " .. what.name)
    local visit = setmetatable({ place = what, from = from, view = view, panels = {}, timers = {} }, Visit)
    local screen = screens.open "PlaceScreen"
    visit.screen = screen
    place.visit = visit -- the latest one
    screens.setGrowing(true)
    screen:whenFitted(function() placeButtons(screen) end)
    chat.setVisible(false)
    sounds.setTune(what.tune or what.isQuiet and sounds.EVENING or nil)
    paintCurtain(screen, what)
    if what.backSign then screen:part("Back/Sign", cs.UIDynamicImage).CurrentSprite = what.backSign end
    cs.CameraMgr.Instance:LockCameraStack(false)
    cs.CameraMgr.Instance:SwitchCameraStack(cs.E_Camera_Type.TYPE_CAMERA_MAIN, false)
    LuaHelper.LoadScene(what.scene, function() visit:begin() end)
end

-- For a function's last words, also when it fails on the way. The log tells of that all the same.
local function finally(act) return setmetatable({}, { __close = function(_, failure) act(failure) end }) end

function Visit:begin()
    self.hasBegun = true
    local screen = self.screen
    screen.onBack = self.place.back or function() self:goBack() end
    screen:onClick("Back", function()
        if screen.onBack then screen.onBack() end -- it stays for a moment after the player has left
    end)
    guide.mark(screen:part "Back", 200)
    local isLater = false
    -- Behind the curtain of a place that fails there would be no way back.
    local _ <close> = finally(function(failure)
        if failure or not isLater then self:openCurtain() end
    end)
    isLater = self.place.arrive and self.place.arrive(self)
end

-- Shows how much of the place has come, from 0 to 1. It never goes back.
function Visit:tellProgress(progress)
    self.progress = math.max(self.progress or 0, progress)
    self.screen:show("Curtain/Progress", true)
    self.screen:part("Curtain/Progress/Bar", cs.Image).FillAmount = self.progress
end

local function raise(screen)
    local rise = screen:part("Curtain", cs.AuthoredTween)
    rise:Restart()
    rise.Tween:OnComplete(function() screen:show("Curtain", false) end)
end

function Visit:raiseCurtain()
    guide.arrive(self)
    raise(self.screen)
end

function Visit:openCurtain()
    self:raiseCurtain()
    self:notice(texts.get(self.place.name .. "_title"), texts.get(self.place.name .. "_hint"))
end

local function drop(screen, what, takesTouches)
    paintCurtain(screen, what)
    screen:show("Curtain/Progress", false)
    screen:part("Curtain", cs.AuthoredTween):Pause()
    local look = screen:part("Curtain", cs.CanvasGroup)
    look.Alpha, look.BlocksRaycasts = 1, takesTouches
    screen:show("Curtain", true)
end

-- Hides the place while it is taken apart, and what lies over it.
function Visit:dropCurtain(there)
    self.screen.root:SetAsLastSibling()
    drop(self.screen, there, true)
end

-- Hides the place for a moment in which much of it comes and goes, as when it is seen from elsewhere. It can be touched all the same.
function Visit:blink()
    drop(self.screen, nil, false)
    self:after(BLINK, function() raise(self.screen) end)
end

-- Shows a sign with a name and perhaps a line below it for a while. What is worth a celebration glitters.
function Visit:notice(title, about, isFestive)
    local screen = self.screen
    screen:show("Notice", false) -- showing it again starts its movement anew
    screen:write("Notice/Title", title)
    screen:write("Notice/About", about or "")
    screen:show("Notice/About", about ~= nil) -- a name alone stands in the middle
    screen:show("Notice/Glitter", isFestive == true)
    screen:show("Notice", true)
    sounds.play "SmallBell"
end

-- Takes a notice away that no longer holds, unless another one has come since.
function Visit:withdraw(title)
    if self.screen:part("Notice/Title", cs.Text).text == title then self.screen:show("Notice", false) end
end

-- Calls a function in some seconds, unless the player has left by then.
function Visit:after(seconds, handler)
    if self.hasLeft then return end
    local timer
    timer = cs.TimerManager.Instance:AddTimer(seconds, function()
        self.timers[timer] = nil
        handler()
    end, 1)
    self.timers[timer] = true
end

-- Adds a button at the side, and gives it.
function Visit:addControl(sign, handler)
    local control = self.screen:addRow "Controls"
    control:Find("Sign"):GetComponent(cs.UIDynamicImage).CurrentSprite = sign
    control:GetComponent(cs.Button).Clicked:Add(handler)
    return control
end

-- Opens a panel that goes with the visit.
function Visit:addPanel(template)
    local panel = screens.open(template)
    self.panels[#self.panels + 1] = panel
    return panel
end

-- Opens a panel with a shade over the place. It is there until the player closes it, or another is opened.
function Visit:openSheet(template, layer)
    self:closeSheet()
    local sheet = screens.open(template, layer or screens.SHEET)
    local function close() self:closeSheet() end
    sheet.onBack = close
    sheet:onClick("Shade", close)
    if sheet.root:Find "Panel/Close" then sheet:onClick("Panel/Close", close) end
    self.sheet = sheet
    return sheet
end

function Visit:closeSheet()
    if self.sheet then self.sheet:close() end
    self.sheet = nil
end

-- Asks for a decision, with the texts "…", "…_about", "…_yes" and "…_no". Calls yes() if the player agrees, which the enter key does, too.
function Visit:ask(question, yes)
    local sheet = self:openSheet("AskPanel", screens.QUESTION)
    sheet:write("Panel/Title", texts.get(question))
    sheet:write("Panel/About", texts.get(question .. "_about"))
    sheet:write("Panel/Yes/Label", texts.get(question .. "_yes"))
    sheet:write("Panel/No/Label", texts.get(question .. "_no"))
    sheet:onClick("Panel/No", sheet.onBack)
    sheet:onClick("Panel/Yes", function()
        self:closeSheet()
        yes()
    end)
    sheet:part("Panel/Yes", cs.Button):Select()
    return sheet
end

-- The empty scene at home takes the place of this one, which lets go of all that it has needed. Goes home, on to another place, whose
-- way back may lead here again, or calls a function that knows what comes.
function Visit:leave(there, leadsBack)
    if self.hasLeft then return end
    self.hasLeft = true
    self.screen.onBack = nil
    self:closeSheet()
    self.screen:show("Controls", false)
    self.screen:show("Notice", false) -- it would glitter through the curtain
    guide.leave()
    for timer in pairs(self.timers) do cs.TimerManager.Instance:RemoveTimer(timer) end
    self:dropCurtain(not there and require "city" or type(there) == "table" and there or nil)
    if not self.hasBegun then
        -- The scene comes all the same, but nobody arrives there.
        self.begin = function() self:goOn(there, leadsBack) end
        return
    end
    local view = leadsBack and self.place.view and self.place.view() or nil
    local _ <close> = finally(function(failure)
        self:goOn(there, leadsBack, view)
        if failure then signs.close() end -- they would hang over the next place
    end)
    if self.place.leave then self.place.leave() end
    if self.place.restore then self.place.restore() end
end

-- The game ends wherever the player is.
function place.dispose()
    local visit = place.visit
    if visit and visit.hasBegun and not visit.hasLeft and visit.place.restore then visit.place.restore() end
end

function Visit:goBack()
    if self.from then self.from.start = self.view end
    self:leave(self.from)
end

function Visit:goOn(there, leadsBack, view)
    LuaHelper.LoadScene("Home", function()
        for _, panel in ipairs(self.panels) do panel:close() end
        self.screen:close()
        screens.setGrowing(false)
        LuaHelper.CleanUnuseAssets()
        if type(there) == "table" then return place.open(there, leadsBack and self.place, view) end
        sounds.setTune(sounds.EVENING)
        local goHome = require "home".show
        local goOn = there or goHome
        local _ <close> = finally(function(failure)
            if failure and there then goHome() end -- there is nothing here
        end)
        goOn()
    end)
end

return place
