-- The inn, which can be looked into. A guest goes in and out, and the jugs before it burst under the player's finger.

local folk = require "city_people"
local sounds = require "sounds"
local texts = require "texts"

texts.add { city_inn = { "The Golden Jug", "金壶客栈", "โรงเตี๊ยมเหยือกทอง" } }

local GUEST = 40
local WALK = 1

local inn = {}
local visit
local brokenJugs

function inn.open(arrived) visit, brokenJugs = arrived, {} end

-- Opens the house. It may have been left open the last time.
function inn.settle(house)
    local people = cs.NpcAIManager.Instance
    house.isOpen, house.hasGuest = false, false
    house.building:ShowRoof(true)
    house.object.Transform:Find("Door").LocalEulerAngles = cs.Vector3(0, 0, 0)
    people:AddHero(GUEST, "CityHerald", function() folk.turnTo(GUEST, house.x - 1.7, house.z - 0.5) end, nil, "", 0, 1.7, false, 1)
    people:SetWorkerOriginalPosition(GUEST, cs.Vector3(house.x, 0, house.z - 5), true)
end

-- The guest goes in or out each time. He keeps to the right, so the way out lies a little beside the way in.
local function walkThroughDoor(house)
    local people = cs.NpcAIManager.Instance
    house.hasGuest = not house.hasGuest
    local outside, inside = house.z - 5, house.z + 1.2
    if house.hasGuest then
        people:FreeMoveTo(GUEST, house.x - 0.4, 0, outside, house.x - 0.3, 0, inside, WALK, nil)
    else
        people:FreeMoveTo(GUEST, house.x + 0.4, 0, inside, house.x + 0.4, 0, outside, WALK, nil)
    end
end

-- Takes the roof off, or puts it back.
function inn.touch(house)
    house.isOpen = not house.isOpen
    house.building:ShowRoof(not house.isOpen)
    cs.Tweens.LocalRotate(house.object.Transform:Find "Door", cs.Vector3(0, house.isOpen and 105 or 0, 0), 0.5):SetEase(cs.Ease.OutBack)
    sounds.play(house.isOpen and "PanelOpens" or "PanelCloses")
    if not house.isOpen then return end
    visit:notice(texts.get "city_inn")
    visit:after(0.4, function() walkThroughDoor(house) end)
end

-- The innkeeper puts another jug there.
function inn.breakJug(number)
    if brokenJugs[number] then return end
    brokenJugs[number] = true
    local jug = cs.GameObject.Find("Jug" .. number).Transform
    local clay = jug:GetComponentInChildren(cs.MeshFlagmentExplode)
    clay:ExplodeFragments(jug.Position + cs.Vector3(0, 0.8, 0), 100)
    sounds.play "Blow"
    visit:after(5, function()
        clay:ResetFragments()
        clay.Transform.LocalScale = cs.Vector3(0.6, 0.1, 0.6)
        cs.Tweens.Scale(clay.Transform, cs.Vector3(1, 1, 1), 0.5):SetEase(cs.Ease.OutBack)
        brokenJugs[number] = nil
    end)
end

return inn
