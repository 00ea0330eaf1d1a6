-- A valley to look around in: its places answer to a click, the land to drags and pinches.

local LuaHelper = cs.LuaHelper
local chat = require "chat"
local screens = require "screens"
local texts = require "texts"

-- The numbers of the objects in the scene.
local PLACES = {
    [1] = { name = "valley_castle", position = cs.Vector3(-6, 6, 14) },
    [2] = { name = "valley_village", position = cs.Vector3(14, 1, -5) },
}

local valley = {}
local screen

local function goTo(number)
    local place = PLACES[number]
    if not place then return end
    cs.GameObject.FindFirst(cs.ValleyCamera):GoTo(place.position)
    screen:show("Sign", false) -- showing it again starts its movement anew
    screen:show("Sign", true)
    screen:write("Sign/Name", texts.get(place.name))
end

local function onClick(picked) goTo(picked.objId) end

local function leave()
    LuaHelper.RemoveListenSceneClick(onClick)
    screen:close()
    LuaHelper.UnLoadScene "Valley"
    require "home".show()
end

function valley.open()
    chat.setVisible(false)
    screen = screens.open "ValleyScreen"
    screen.onBack = leave
    screen:onClick("Places/Back", leave)
    screen:onClick("Places/Castle", function() goTo(1) end)
    screen:onClick("Places/Village", function() goTo(2) end)
    screen:onClick("Places/Chat", chat.toggle)
    LuaHelper.LoadScene("Valley")
    LuaHelper.AddListenSceneClick(onClick)
end

return valley
