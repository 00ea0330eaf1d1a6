-- Plays cutscenes, with the talks in them and the way to skip them.

local CutsceneModule, Event = cs.CutsceneModule, cs.LuaEventDefine
local absence = require "absence"
local player = require "player"
local screens = require "screens"
local texts = require "texts"

local MOST_FRAMES = 0x7FFFFFFF
local PLAYS = 3 -- a status

local cutscenes = {
    talks = {}, -- by the number that a cutscene names: lines of { who, what }, both keys of texts
    custom = {}, -- by custom type: functions for a cutscene's custom clips and events, which get its number and their arguments
    interfaces = {}, -- what the client calls by name
}
local running = {} -- by their numbers
local isGoing = {} -- by the same numbers, whether one plays and waits for nothing
local open = {} -- screens, by the client's names
local talk
local skippedAt

local function finish(id)
    local cutscene = running[id]
    running[id] = nil
    cs.TimerManager.Instance:RemoveTimer(cutscene.timer)
    for _, screen in pairs(open) do screen:show("Skip", false) end -- the client closes them a little later
    player.setVisible(next(running) == nil)
    player.setAway(false)
    cutscene.done()
end

cs.LuaHelper.RegisterFunc(Event.LUA_CutSceneStateChange, function(id, status) isGoing[id] = status == PLAYS or nil end)

-- A cutscene stands still while the player is away. One that waits for something, such as a talk, is left as it is.
local function hold(id, cutscene)
    if absence.isNow() and isGoing[id] then
        cutscene.isHeld = true
        CutsceneModule.PauseCutscene(id)
        player.setAway(true)
    elseif cutscene.isHeld and not absence.isNow() then
        cutscene.isHeld = false
        CutsceneModule.ResumeCutscene(id)
        player.setAway(false)
    end
end

-- Calls a function in some seconds of a cutscene, unless that has ended by then.
function cutscenes.after(id, seconds, work)
    local ends = CutsceneModule.GetCutscenePlayTime(id) + seconds
    table.insert(running[id].tasks, { time = ends, work = work })
end

local function update(id, cutscene)
    hold(id, cutscene)
    local time, tasks = CutsceneModule.GetCutscenePlayTime(id), cutscene.tasks
    for i = #tasks, 1, -1 do
        if tasks[i].time <= time then table.remove(tasks, i).work() end
    end
end

-- Calls done() when the cutscene has ended, however it ended: with all of its parts, and with a talk in its last moment.
function cutscenes.play(name, done)
    local id = CutsceneModule.CreateCutscene(name, false)
    player.setVisible(false)
    CutsceneModule.PlayCutscene(id)
    local function look()
        if CutsceneModule.HasCutscenePlaying(id) then update(id, running[id]) elseif not talk then finish(id) end
    end
    running[id] = { done = done or function() end, tasks = {}, timer = cs.TimerManager.Instance:AddTimer(0, look, MOST_FRAMES) }
    return id
end

-- For places that are left: all that plays ends before this returns.
function cutscenes.stop()
    if talk then talk.finish() end
    CutsceneModule.StopAllCutscenes()
    while next(running) do finish((next(running))) end
end

-- Shows one line after the other; each touch leads to the next.
function cutscenes.interfaces.PlotTalk(number, done)
    -- What lies between here and where the player skips to happens all at once.
    if skippedAt and cs.Time.FrameCount <= skippedAt + 1 then return done() end
    local lines = cutscenes.talks[number] or error("there is no talk " .. number)
    local screen = screens.open "TalkPanel"
    local at = 0
    talk = { finish = function()
        talk = nil
        screen:close()
        done()
    end }
    local function goOn()
        at = at + 1
        local line = lines[at]
        if not line then return talk.finish() end
        screen:write("Box/Who", texts.get(line[1]))
        screen:write("Box/Words", texts.get(line[2]))
    end
    screen:onClick("Touch", goOn)
    goOn()
end

-- A cutscene that waits for something unknown goes on when this fails.
cs.LuaHelper.RegisterFunc(Event.LUA_CallLuaInterface, function(name, ...)
    local call = cutscenes.interfaces[name] or error("the scripts have no interface " .. name)
    return call(...)
end)

cs.LuaHelper.RegisterFunc(Event.LUA_CallLuaCustomTypeInterface, function(type, ...)
    local call = cutscenes.custom[type] or error("the scripts have no custom type " .. type)
    return call(...)
end)

cs.LuaHelper.RegisterFunc(Event.LUA_OpenView, function(name, skip)
    local screen = screens.open(name, screens.BAR)
    open[name] = screen
    screen.onBack = function()
        skippedAt = cs.Time.FrameCount
        skip()
        if talk then talk.finish() end
    end
    screen:onClick("Skip", screen.onBack)
    -- In the window's corner, also where screens keep to the middle.
    local button = screen:part "Skip"
    local corner = button.AnchoredPosition
    screen:whenFitted(function() button.AnchoredPosition = corner + cs.Vector2(screen:aside(), 0) end)
end)

cs.LuaHelper.RegisterFunc(Event.LUA_CloseView, function(name)
    if open[name] then open[name]:close() end
    open[name] = nil
end)

return cutscenes
