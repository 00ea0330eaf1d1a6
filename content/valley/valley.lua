-- A valley to look around in: its places answer to a click, the land to drags and pinches.

local LuaHelper = cs.LuaHelper
local chat = require "chat"
local patrol = require "patrol"
local signs = require "signs"
local texts = require "texts"
local tour = require "tour"

-- The numbers of the objects in the scene.
local PLACES = {
    [1] = { name = "valley_castle", sign = "SignCastle", position = cs.Vector3(-6, 6, 14), plate = { sign = "Tower", plate = "PlateOwn", position = cs.Vector3(-6, 10, 9) } },
    [2] = { name = "valley_village", sign = "SignFood", position = cs.Vector3(14, 1, -5), plate = { sign = "Wheat", position = cs.Vector3(10.5, 6, -7) } },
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
    signs.open()
    for number, place in ipairs(PLACES) do
        visit:addControl(place.sign, function() goTo(number) end)
        place.plate.onClick = function() goTo(number) end
        signs.place(place.plate.position, place.name, place.plate)
    end
    patrol.start()
    visit:addControl("SignCompass", function() tour.start(visit) end)
    visit:addControl("SignFlag", function() visit:leave(require "wilds") end)
    visit:addControl("SignScroll", chat.toggle)
    LuaHelper.AddListenSceneClick(onClick)
end

function valley.leave()
    LuaHelper.RemoveListenSceneClick(onClick)
    tour.stop()
    patrol.stop()
    signs.close()
end

return valley
