-- The cellar under the ruin. The player leads a party with a torch through three rooms, whose gates close behind it.

local LuaHelper = cs.LuaHelper
local player = require "player"
local sounds = require "sounds"
local texts = require "texts"

texts.add {
    cellar_title = { "The cellar", "地窖", "ห้องใต้ดิน" },
    cellar_about = { "Three dark rooms under the ruin.", "废墟下的三间暗室。", "สามห้องมืดใต้ซากปรักหักพัง" },
    cellar_hint = { "Touch the ground, and your party walks there.", "轻触地面，队伍就会走到那里。", "แตะพื้น แล้วคณะของคุณจะเดินไปที่นั่น" },
    cellar_shut = { "The gate is shut!", "大门关上了！", "ประตูปิดแล้ว!" },
    cellar_shut_about = { "Two bowls of oil stand in the dark.", "黑暗中立着两个火盆。", "มีอ่างน้ำมันสองใบอยู่ในความมืด" },
    cellar_lit = { "It burns", "点燃了", "ไฟลุกแล้ว" },
    cellar_lit_about = { "Where is the other one?", "另一个在哪里？", "อีกใบอยู่ที่ไหน" },
    cellar_open = { "A gate opens", "一扇门打开了", "ประตูบานหนึ่งเปิดออก" },
    cellar_found = { "The lost crown!", "失落的王冠！", "มงกุฎที่หายไป!" },
    cellar_found_about = { "It is yours now, with 200 gold. The gates are open again.", "它归您了，还有 200 金币。大门重新打开了。", "มันเป็นของคุณแล้ว พร้อมทอง 200 ประตูเปิดอีกครั้งแล้ว" },
    cellar_empty = { "The chest is empty", "箱子是空的", "หีบว่างเปล่า" },
    cellar_empty_about = { "You have the crown already. The gates are open again.", "王冠已经归您了。大门重新打开了。", "คุณมีมงกุฎแล้ว ประตูเปิดอีกครั้งแล้ว" },
}

local Dungeon = cs.DungeonUtility
local ARRIVED = 1 -- what the dungeon tells
local TOP, RIGHT = 1, 2 -- sides of a room
local OPEN, SHUT = 1, -1

local LEADER = 1
local HEROES = { "CellarScoutRole", "CellarGuardRole", "CellarHealerRole", "CellarPorterRole" }
local SIZE, SPEED, BEHIND, CLOSE = 2.2, 7, 2.5, 1.6
local START = { x = -5.5, z = -1.2 } -- at the foot of the stairs
local TORCH = cs.Vector3(0, -0.29, 0.62) -- in the hand that holds it

local RAT = 100001
local HOLES = { { -6.4, 11.4 }, { 0.4, 11 }, { 6.5, 23.8 }, { -2, 24 }, { 6.4, 14 }, { -6.4, 18.5 } }
local RATS, FRIGHT = 3, 5

-- The gate through which one leaves a room, and where the next room begins behind it.
local GATES = {
    { room = "Room1", side = TOP, isBehind = function(place) return place.z > 10.2 end },
    { room = "Room2", side = RIGHT, isBehind = function(place) return place.x > 10.2 end },
}
local BOWLS = { { x = -5.9, z = 22.6, fire = "Bowl1" }, { x = 5.9, z = 11.9, fire = "Bowl2" } }
local CHEST = { x = 18.1, z = 18.6 }
local CHEER = 3.5 -- seconds
local READING = 2.5 -- seconds, in which the player learns of the bowls before one can burn

local LOOK = cs.Vector3(0, 36, -27) -- from what the camera looks at
local FARTHEST = 16.5 -- where it looks at most: notices leave those at the last wall free, and behind it there is little to see but rock
local ASIDE, ASIDE_WIDE = 0.85, 0.3 -- how far it follows to the sides; a wide window shows a whole room anyway
local LAST, LAST_LOOK = 9.5, cs.Vector3(17.8, 26.8, -2.4) -- where the last room begins, and how its middle is seen: from nearer by, for nothing lies before it
local BESIDE, WIDE = 1, 6 -- how far ground may be from a point that is meant for it, and from the middle of things
local MIDDLE = 1.2 -- how high that is

local cellar = { name = "cellar", sign = "SignTorch", scene = "Cellar" }
local visit, camera, watched, finger, leader, hand, torch, stone, fires, room, shining, rats, hasFound, cheering, rested
local homes = {} -- the holes of the rats
local target -- to where the leader finds his way
local detour -- where the finger is meanwhile, if something stands between them
local last, held -- where he was, and for how long he has been there
local unread -- seconds until the bowls can burn, once the gate before them is shut

local function distance(place, x, z) return math.sqrt((place.x - x) ^ 2 + (place.z - z) ^ 2) end

local function setGate(number, state)
    cs.GameObject.Find(GATES[number].room):GetComponent(cs.DungeonDoorControl):SetDoorStatus { [GATES[number].side] = state }
    cs.GameObject.FindFirst(cs.LocalNavMeshBuilder):Rebuild()
    sounds.play "Blow"
end

-- The finger leads: the torch goes where it points, or walks to what it has touched.

-- Chests, bowls and walls stand before the ground that the finger points at: he goes as near to their middle as he can.
local function walkTo(goal)
    local way = cs.NavPath()
    local function isInReach(reach) return cs.Navigation.FindPath(leader.Position, goal, way, reach) end
    if not isInReach(BESIDE) then
        goal = cs.Vector3(goal.x, 0, goal.z) + LOOK * (MIDDLE / LOOK.y)
        if isInReach(WIDE) then goal = way.Corners[way.Corners.Count - 1] end
    end
    target = goal
end

local function stepTo(goal)
    local place = leader.Position
    cs.InputDispatcher.Instance:RunKeyInputStep(cs.Vector3(goal.x - place.x, 0, goal.z - place.z).Normalized)
end

-- The others make way for a leader who is steered. If he walked as they do, they would stand before each other for ever where it is narrow.
local function walk(seconds)
    local place, way = leader.Position, cs.NavPath()
    local isThere = cs.Navigation.FindPath(place, target, way, WIDE)
    local corners = way.Corners
    local last = isThere and corners[corners.Count - 1] or place
    if distance(place, last.x, last.z) < SPEED * seconds then
        target = nil
        return
    end
    stepTo(corners[corners.Count > 2 and distance(place, corners[1].x, corners[1].z) < 0.01 and 2 or 1])
end

local function onDrag(phase, _, point)
    finger = phase < 3 and (point - camera.Position) / camera.Position.y or nil
    if phase == 1 then target, detour, last = nil, nil, nil end
end

local function onClick(touched)
    if cheering == 0 then walkTo(touched.pos) end
end

-- Straight ahead, and round what stands in between.
local function steer(seconds)
    if not finger then return end
    local place, goal = leader.Position, camera.Position + finger * camera.Position.y
    if distance(place, goal.x, goal.z) < 0.7 then return end
    if detour and distance(detour, goal.x, goal.z) < 1.2 then return end
    target, detour = nil, nil
    local isHeld = last and distance(last, place.x, place.z) < SPEED * seconds * 0.3
    last, held = place, isHeld and held + seconds or 0
    if held > 0.15 then
        detour, last = goal, nil
        return walkTo(goal)
    end
    stepTo(goal)
end

-- What happens in the rooms.

local function light(number)
    local bowl = BOWLS[number]
    bowl.isLit = true
    fires:Find(bowl.fire).GameObject:SetActive(true)
    shining[number].goal = 1
    if BOWLS[1].isLit and BOWLS[2].isLit then
        setGate(2, OPEN)
        visit:notice(texts.get "cellar_open")
    else
        visit:notice(texts.get "cellar_lit", texts.get "cellar_lit_about")
    end
end

local function find()
    hasFound, cheering, target = true, CHEER, nil
    local isNew = not player.hasSeen "crown"
    player.remember "crown" -- the realm gives it once
    local chest = cs.GameObject.Find("Chest").Transform
    chest:Find("Lid"):GetComponent(cs.AuthoredTween):Restart()
    chest:Find("Crown").GameObject:SetActive(isNew)
    shining[3].goal = 1
    for id in ipairs(HEROES) do
        Dungeon.StopNavMove(id)
        local hero = Dungeon.GetRoleObj(id):GetComponent(cs.OpenDungeonRoleEntity)
        hero:PlayMoveAction(false)
        hero:Play "Cheer"
        local place = hero.Transform.Position
        Dungeon.SetRoleDir(id, math.deg(math.atan(CHEST.x - place.x, CHEST.z - place.z)))
    end
    setGate(1, OPEN)
    setGate(2, OPEN)
    local key = isNew and "cellar_found" or "cellar_empty"
    visit:notice(texts.get(key), texts.get(key .. "_about"), isNew)
end

-- A gate closes once everybody has come through it, until the crown is found. Those who were left outside come when their leader rests.
local function shutBehind(seconds)
    local gate = GATES[room - 1]
    if not gate or gate.isShut or hasFound then return end
    rested = (finger or target) and 0 or rested + seconds
    for id in ipairs(HEROES) do
        if not gate.isBehind(Dungeon.GetRoleTransform(id).Position) then
            if rested > 0.3 then
                rested = -math.huge -- once: who finds no room behind it would run on the spot
                Dungeon.GatherTeam(CLOSE)
            end
            return
        end
    end
    gate.isShut = true
    setGate(room - 1, SHUT)
    if room > 2 then return end
    unread = READING
    visit:notice(texts.get "cellar_shut", texts.get "cellar_shut_about")
end

local function isTaken(hole)
    for _, other in pairs(homes) do
        if other == hole then return true end
    end
end

-- Rats run from the light to the farthest hole that is free.
local function scare()
    local place = leader.Position
    for id, isRunning in pairs(rats) do
        local rat = Dungeon.GetRoleTransform(id).Position
        if not isRunning and distance(place, rat.x, rat.z) < FRIGHT then
            local best, most = nil, 0
            for _, hole in ipairs(HOLES) do
                local far = distance(place, hole[1], hole[2]) + math.random() * 4
                if far > most and not isTaken(hole) then best, most = hole, far end
            end
            rats[id], homes[id] = true, best
            Dungeon.RoleNavMove(id, best[1], 0, best[2])
        end
    end
end

local function onArrive(id)
    if rats[id] then rats[id] = false end
end

local function explore(seconds)
    local place, ahead = leader.Position, GATES[room]
    -- Rooms tell of everybody who comes in; the party is where its leader stands.
    if ahead and ahead.isBehind(place) then room = room + 1 end
    shutBehind(seconds)
    scare()
    unread = unread and unread - seconds
    for number, bowl in ipairs(BOWLS) do
        if not bowl.isLit and unread and unread < 0 and distance(place, bowl.x, bowl.z) < 2.9 then light(number) end
    end
    if not hasFound and distance(place, CHEST.x, CHEST.z) < 4.3 then find() end
end

-- What burns, and who looks on.

local function shine(seconds)
    if not hand then
        local figure = leader:GetComponentInChildren(cs.Animator)
        hand = figure and figure.Transform:Find "Hips/Chest/ArmR/HandR"
    end
    local place = hand and hand:TransformPoint(TORCH) or leader.Position + cs.Vector3(0, 4, 0)
    torch.Position = place
    stone:SetVector("_Torch", cs.Vector4(place.x, place.y + 0.4, place.z, 1))
    for _, fire in ipairs(shining) do fire.now = fire.now + (fire.goal - fire.now) * math.min(1, seconds * 2.5) end
    stone:SetVector("_Lit", cs.Vector4(shining[1].now, shining[2].now, shining[3].now, 0))
end

local function watch(seconds)
    local place, aside = leader.Position, cs.Screen.Width > cs.Screen.Height and ASIDE_WIDE or ASIDE
    local wanted = place.x > LAST and LAST_LOOK + cs.Vector3((place.x - LAST_LOOK.x) * aside, 0, 0)
        or LOOK + cs.Vector3(place.x * aside, 0, math.min(place.z + 1, FARTHEST))
    watched = watched and cs.Vector3.Lerp(watched, wanted, 1 - math.exp(-3 * seconds)) or wanted
    camera.Position = watched
end

local function update(seconds)
    cheering = math.max(0, cheering - seconds)
    if cheering > 0 then return end
    steer(seconds)
    if target then walk(seconds) end
    explore(seconds)
end

local function lateUpdate(seconds)
    shine(seconds)
    watch(seconds)
end

local function addHeroes()
    local party = cs.DungeonPlayerMovement.Instance
    party.speed, party.rotationSpeed, party.followDistance = SPEED, 540, BEHIND
    for id, model in ipairs(HEROES) do
        Dungeon.AddRole(id, model, SIZE, 0, 0, "Step", 2.6)
        Dungeon.SetRolePos(id, START.x - (id - 1) % 2 * 1.2, 0, START.z - (id - 1) * 1.7 + 2.4)
        Dungeon.SetRoleDir(id, 90)
    end
    Dungeon.SetRoleAsLeader(LEADER)
    Dungeon.EnablePlayerMovement(true)
end

local function addRats()
    for i = 1, RATS do
        Dungeon.AddRole(RAT + i, "CellarRatRole", 1.7, 0, 0, "", 1.2)
        Dungeon.SetRolePos(RAT + i, HOLES[i][1], 0, HOLES[i][2])
        Dungeon.SetRoleDir(RAT + i, math.random(360))
        rats[RAT + i], homes[RAT + i] = false, HOLES[i]
    end
end

function cellar.arrive(arrived)
    visit, room, rats, hasFound, cheering, rested, finger, watched, hand, target, detour, last, unread = arrived, 1, {}, false, 0, 0
    shining = { { now = 0, goal = 0 }, { now = 0, goal = 0 }, { now = 0, goal = 0 } }
    for _, gate in ipairs(GATES) do gate.isShut = nil end
    for _, bowl in ipairs(BOWLS) do bowl.isLit = nil end
    camera = cs.GameObject.Find("Camera").Transform
    fires = cs.GameObject.Find("Fires").Transform
    torch = fires:Find "Torch"
    stone = cs.GameObject.Find("Rooms"):GetComponent(cs.MeshRenderer).SharedMaterial
    addHeroes()
    addRats()
    leader = Dungeon.GetRoleTransform(LEADER)
    Dungeon.RegisterFunc(ARRIVED, onArrive)
    Dungeon.NeedNavigateFinishEvent(true)
    LuaHelper.AddListenSceneDrag(onDrag)
    LuaHelper.AddListenSceneClick(onClick)
    cs.FrameUpdateManager.AddUpdate(nil, 0, update)
    cs.FrameUpdateManager.AddLateUpdate(nil, 0, lateUpdate)
end

function cellar.leave()
    cs.FrameUpdateManager.DelUpdate(update)
    cs.FrameUpdateManager.DelLateUpdate(lateUpdate)
    LuaHelper.RemoveListenSceneDrag(onDrag)
    LuaHelper.RemoveListenSceneClick(onClick)
    Dungeon.UnRegisterFunc(ARRIVED)
    Dungeon.ExitWorld()
    visit, camera, fires, torch, stone, leader, hand, finger, rats = nil, nil, nil, nil, nil, nil, nil, nil, nil
end

return cellar
