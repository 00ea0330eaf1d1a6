-- A valley to look around in: its places answer to a click, the land to drags and pinches.

local LuaHelper = cs.LuaHelper
local chat = require "chat"
local texts = require "texts"

-- The numbers of the objects in the scene.
local PLACES = {
    [1] = { name = "valley_castle", sign = "SignCastle", position = cs.Vector3(-6, 6, 14) },
    [2] = { name = "valley_village", sign = "SignFlag", position = cs.Vector3(14, 1, -5) },
}

local valley = { name = "valley", sign = "SignCastle", scene = "Valley", isQuiet = true }
local visit

local function goTo(number)
    local place = PLACES[number]
    if not place then return end
    cs.GameObject.FindFirst(cs.ValleyCamera):GoTo(place.position)
    visit:notice(texts.get(place.name), texts.get(place.name .. "_about"))
end

local function onClick(picked) goTo(picked.objId) end

function valley.arrive(arrived)
    visit = arrived
    for number, place in ipairs(PLACES) do
        visit:addControl(place.sign, function() goTo(number) end)
    end
    visit:addControl("SignScroll", chat.toggle)
    LuaHelper.AddListenSceneClick(onClick)
end

function valley.leave() LuaHelper.RemoveListenSceneClick(onClick) end

return valley
