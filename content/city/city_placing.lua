-- A house floats over the ground until the player has said where it shall stand: a new one, or one that he moves.

local cityScreen = require "city_screen"
local folk = require "city_people"
local ground = require "city_ground"
local guide = require "guide"
local houses = require "city_houses"
local player = require "player"
local sounds = require "sounds"
local texts = require "texts"

texts.add {
    city_move = { "Where shall it stand?", "放在哪里？", "จะให้ตั้งที่ไหน" },
    city_move_about = { "Drag it. Touch it again when it stands well.", "拖动它，放好后再轻触一次。", "ลากไปวาง แล้วแตะอีกครั้งเมื่อพอใจ" },
    city_new = { "Where shall it be built?", "建在哪里？", "จะสร้างที่ไหน" },
    city_new_about = { "Touch the ground, or drag the house there.", "轻触地面，或把房子拖过去。", "แตะพื้น หรือลากบ้านไปวาง" },
    city_begun = { "The builders are coming", "工匠们来了", "ช่างกำลังมา" },
}

local LIFTED = 0.5
local NEW = 100 -- the number of the house that is to be built

local placing = {}
local visit, camera
local chosen, isHeld, isAsking
local question -- what the player is asked meanwhile
local grip -- from the house to the finger that holds it, perhaps by its roof

function placing.open(arrived, theCamera) visit, camera, chosen, isHeld, isAsking = arrived, theCamera, nil, false, false end

function placing.isOn() return chosen ~= nil end

local function moveTo(point)
    local x, z = ground.snap(chosen, point)
    if x == chosen.x and z == chosen.z then return end
    chosen.x, chosen.z = x, z
    cs.Tweens.Kill(chosen.object.Transform) -- it may still be rising
    cs.Tweens.Move(chosen.object.Transform, cs.Vector3(x, LIFTED, z), 0.12)
    sounds.play "Touch"
    ground.show(chosen)
end

-- On the screen, from 0 to 1.
local function heightOf(place) return cs.CameraMgr.Instance:GetCameraByType(cs.E_Camera_Def.SceneCamera):WorldToViewport(place).y end

-- What the steward says of the house while it floats, and how high on the screen it is. Where it can't stand, he points at it.
function guide.words.plot()
    if not chosen then return nil end
    local house = chosen.object.Transform.Position
    if ground.isFree(chosen) then return "plot", heightOf(house) end
    return "taken", heightOf(house), house
end

-- Of the latest house he speaks while it is built, wherever the player has moved the view.
for _, words in ipairs { "builders", "built" } do
    guide.words[words] = function()
        local all = player.get().buildings
        local house = all[#all]
        return words, house and heightOf(cs.Vector3(house.x, 0, house.z))
    end
end

local function begin(house, text)
    chosen = house
    house.isFloating = true
    cs.Tweens.Move(house.object.Transform, cs.Vector3(house.x, LIFTED, house.z), 0.2):SetEase(cs.Ease.OutBack)
    ground.show(house)
    cityScreen.setPlacing(true)
    question = texts.get(text)
    visit:notice(question, texts.get(text .. "_about"))
end

function placing.letGo()
    isHeld = false
    camera.CanDrag = true
end

local function finish()
    placing.letGo() -- the finger may be down yet
    chosen.isFloating = false
    chosen = nil
    ground.hide()
    cityScreen.setPlacing(false)
    visit:withdraw(question)
end

-- Lifts a house that stands, unless the realm still decides on its last move.
function placing.move(house)
    if house.isMoving then return end
    house.before = { house.x, house.z }
    ground.block(house, false)
    begin(house, "city_move")
end

-- Shows a new house where there is room for it.
function placing.plan(kind)
    local house = houses.make(NEW, kind)
    if not ground.findRoom(house, camera:GroundPoint(cs.Vector2(cs.Screen.Width / 2, cs.Screen.Height / 2))) then return player.tell(texts.get "refused_room") end
    houses.show(house)
    local low, high = camera.BoundaryMin, camera.BoundaryMax
    local middle = cs.Vector3(math.max(low.x, math.min(high.x, house.x)), 0, math.max(low.y, math.min(high.y, house.z)))
    cs.Tweens.Move(camera.Transform, camera:PositionLookingAt(middle), 0.35):SetEase(cs.Ease.InOutSine)
    begin(house, "city_new")
end

local function dropPlan()
    cs.Tweens.Kill(chosen.object.Transform)
    ground.giveBack(chosen.object)
    finish()
end

-- Lets the house down where it floats.
local function letDown()
    local house = chosen
    finish()
    folk.occupy(house)
    cs.Tweens.Kill(house.object.Transform)
    cs.Tweens.Move(house.object.Transform, cs.Vector3(house.x, 0, house.z), 0.15):SetEase(cs.Ease.InQuad)
    houses.dust(house, 0.3)
    sounds.play "Blow"
    folk.goRound()
end

-- The house shall stand where it is.
function placing.settle()
    if isAsking then return end
    if not ground.isFree(chosen) then return player.tell(texts.get "refused_room") end
    local here, house = visit, chosen
    if house.id == NEW then
        isAsking = true
        return player.build(house.kind, house.x, house.z, function(isGranted)
            if here ~= visit then return end
            isAsking = false
            if not isGranted or chosen ~= house then return end
            dropPlan()
            visit:notice(texts.get "city_begun")
        end)
    end
    letDown()
    house.isMoving = true
    player.moveBuilding(house.number, house.x, house.z, function()
        house.isMoving = false
        if here == visit then houses.refresh() end
    end)
end

-- The player has thought better of it.
function placing.cancel()
    if isAsking then return end
    if chosen.id == NEW then return dropPlan() end
    chosen.x, chosen.z = table.unpack(chosen.before)
    letDown()
end

-- Whether a finger is on the floating house, whatever else stands in the same place.
local function isOnHouse(picked)
    if picked.objId == chosen.id then return true end
    local eye, hits = camera.Transform.Position, cs.List(cs.RayHit)()
    cs.PhysicsWorld.RaycastAll(cs.Ray(eye, picked.pos - eye), hits)
    for i = 0, hits.Count - 1 do
        if hits[i].Transform == chosen.object.Transform then return true end
    end
    return false
end

function placing.onDown(picked)
    isHeld = chosen ~= nil and isOnHouse(picked)
    camera.CanDrag = not isHeld
end

function placing.onDrag(phase, way, point)
    if isHeld and phase == 1 then grip = point - cs.Vector3(chosen.x, 0, chosen.z) end
    if isHeld and phase == 2 then moveTo(point - grip) end
    if phase == 3 then placing.letGo() end
end

-- A touch on the floating house lets it down, one on the ground calls it there, and one on something else is for something else.
function placing.onClick(picked, isThing)
    local isOnIt = isHeld or picked.objId == chosen.id
    placing.letGo()
    if isOnIt then return placing.settle() end
    if not isThing then return moveTo(picked.pos) end
    if chosen.id ~= NEW then placing.cancel() end
end

function placing.close() visit = nil end

return placing
