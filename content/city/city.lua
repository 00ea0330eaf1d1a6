-- The player's own city, which is his home. People live and build in it, houses can be moved, the inn can be looked into, and its landmarks lead
-- to other places. The realm keeps the houses.

local LuaHelper = cs.LuaHelper
local cityScreen = require "city_screen"
local player = require "player"
local server = require "server"
local showcase = require "showcase"
local signs = require "signs"
local sounds = require "sounds"
local texts = require "texts"

texts.add {
    city_title = { "Your city", "你的城市", "เมืองของคุณ" },
    city_about = { "Home. Build, move houses, visit your people.", "家园：建造、搬迁房屋、探望居民。", "บ้านของคุณ สร้าง ย้ายบ้าน และเยี่ยมผู้คน" },
    city_hint = { "Touch a house to move it, and landmarks to go there.", "轻触房屋可搬迁，轻触地标可前往。", "แตะบ้านเพื่อย้าย แตะสถานที่เพื่อไปเยือน" },
    city_map = { "The keep", "主堡", "ป้อมหลัก" }, city_play = { "Theatre", "剧场", "โรงละคร" }, city_market = { "Market", "集市", "ตลาด" },
    city_camp = { "Campfire", "篝火", "กองไฟ" }, city_organ = { "Barrel organ", "手摇风琴", "หีบเพลง" }, city_gate = { "The gate", "城门", "ประตูเมือง" },
    city_inn = { "The Golden Jug", "金壶客栈", "โรงเตี๊ยมเหยือกทอง" },
    city_move = { "Where shall it stand?", "放在哪里？", "จะให้ตั้งที่ไหน" },
    city_move_about = { "Drag it. Touch it again when it stands well.", "拖动它，放好后再轻触一次。", "ลากไปวาง แล้วแตะอีกครั้งเมื่อพอใจ" },
    city_new = { "Where shall it be built?", "建在哪里？", "จะสร้างที่ไหน" },
    city_new_about = { "Touch the ground, or drag the house there.", "轻触地面，或把房子拖过去。", "แตะพื้น หรือลากบ้านไปวาง" },
    city_begun = { "The builders are coming", "工匠们来了", "ช่างกำลังมา" },
    city_built = { "A new house!", "新房落成！", "บ้านใหม่เสร็จแล้ว!" },
    city_leave = { "Leave the realm?", "离开王国？", "ออกจากอาณาจักรหรือ" },
    city_leave_about = { "Your city waits for you behind the gates.", "您的城市会在城门后等您归来。", "เมืองของคุณจะรออยู่หลังประตู" },
    city_leave_yes = { "To the gates", "前往城门", "ไปที่ประตู" }, city_leave_no = { "Stay", "留下", "อยู่ต่อ" },
}

-- Cells are two units wide, and the middle of the grid is that of the world.
local COLUMNS, ROWS, CELL = 16, 24, 2
local EMPTY, ROAD, BUILDING = 0, 5, 10
local WALK, RUN = 1, 2
local GROUND = 1 -- the one area of the building grid
local LIFTED = 0.5 -- a house that is being moved floats a little

-- Middles in the world, and sizes in cells. A plate stands elsewhere where an upright window would cut it. The numbers of landmarks are those of
-- the objects in the scene.
local LANDMARKS = {
    { x = 0, z = 20, width = 6, depth = 4, name = "city_map", sign = "Tower", plate = "PlateOwn", height = 4, goal = function() return require "continent" end },
    { x = -10, z = 10, width = 4, depth = 4, name = "city_play", height = 7, goal = function() return showcase.play end },
    { x = 10, z = 10, width = 4, depth = 4, name = "city_market", sign = "Wheat", height = 5, goal = function() return showcase.market end },
    { x = -10, z = -16, width = 4, depth = 4, name = "city_camp", plateX = -7.5, height = 4, goal = function() return showcase.camp end },
    { x = 4, z = -4, width = 2, depth = 2, name = "city_organ", height = 4, goal = function() return showcase.organ end },
    { x = 0, z = -25, width = 0, depth = 0, name = "city_gate", height = 6.5, goal = function() return require "wilds" end },
    { x = 0, z = 0, width = 2, depth = 2 }, -- the well
    { x = -13, z = 2, width = 3, depth = 2 }, -- the logs
}
local TREES = { { -15, 19 }, { -13, 21 }, { 15, 19 }, { 11, 21 }, { -15, -21 }, { 15, -21 }, { -5, 15 }, { 5, 15 }, { -15, -9 } }
local LOGS = LANDMARKS[8]
-- What the realm calls them, and sizes in cells.
local KINDS = {
    cottage = { template = "CityHouseRed", width = 3, depth = 3 },
    weavers = { template = "CityHouseBlue", width = 3, depth = 3 },
    farmhouse = { template = "CityHouseOchre", width = 3, depth = 3 },
    inn = { template = "CityInn", width = 5, depth = 4 },
}
local GOOD_PLACES = { { -7, 3 }, { 13, -15 }, { -13, -5 }, { 9, -21 } } -- for new houses
local NEW, HOUSES = 100, 100 -- the number of the house that is to be built, and the one before the first other
local FOLK = { "CityFarmer", "CityWeaver", "CityMiller", "CityForester", "CityHerald", "CityWeaver", "CityFarmer", "CityMiller", "CityForester" }
local JUGS = 50 -- the number before that of the inn's first jug
local BUILDERS, CARRIERS, WALKERS = 1, 11, 21 -- the first numbers of the people
local GUEST = 40 -- of the inn

local city = { name = "city", sign = "SignCastle", backSign = "SignGate", scene = "City", isQuiet = true }
local people, grid, visit, camera
local houses, owners, objects, roads -- owners by cell
local chosen, isHeld, isAsking
local plot
local isKnown = false -- whether the player has been here since the start
local brokenJugs
local timers

local function after(seconds, handler)
    local timer
    timer = cs.TimerManager.Instance:AddTimer(seconds, function()
        timers[timer] = nil
        handler()
    end, 1)
    timers[timer] = true
end

local function lend(template, x, z)
    local object
    LuaHelper.RequestGameObject(template, false, function(lent) object = lent end, 0)
    object.Transform.Position = cs.Vector3(x, 0, z)
    object.Transform.LocalScale = cs.Vector3(1, 1, 1)
    objects[object] = true
    return object
end

local function giveBack(object)
    objects[object] = nil
    local building = object:GetComponent(cs.CityBuildingEntity)
    if building then building:Destroy() end
    LuaHelper.RecyleGameObject(object)
end

-- Cells and who stands on them.

local function cellAt(x, z) return math.floor(x / CELL + COLUMNS / 2), math.floor(z / CELL + ROWS / 2) end

local function eachCell(what, handler)
    local column, row = cellAt(what.x - what.width * CELL / 2 + 0.5, what.z - what.depth * CELL / 2 + 0.5)
    for q = column, column + what.width - 1 do
        for r = row, row + what.depth - 1 do handler(q, r, q + r * COLUMNS) end
    end
end

local function block(what, isBlocked)
    eachCell(what, function(q, r, index)
        owners[index] = isBlocked and what or nil
        local isRoad = not isBlocked and roads[index]
        people:RefreshTileData(q, r, isBlocked and BUILDING or isRoad and ROAD or EMPTY, isBlocked and 0 or isRoad and 7 or 10)
    end)
end

local function isFree(what)
    local free = true
    eachCell(what, function(q, r, index)
        free = free and people:CheckPosValid(q, r) and not owners[index] and not roads[index]
    end)
    return free
end

-- Sends somebody to a cell, from where he stands.
local function send(id, column, row, way)
    local place = people:GetWorkerPosition(id)
    local q, r = cellAt(place.x, place.z)
    people:MoveTo(id, q, r, column, row, way or WALK, -1, -1, -1, nil)
end

-- The cells around something from which one can reach it.
local function doorsteps(what)
    local found = {}
    eachCell({ x = what.x, z = what.z, width = what.width + 2, depth = what.depth + 2 }, function(q, r, index)
        if people:CheckPosValid(q, r) and not owners[index] then found[#found + 1] = { q, r } end
    end)
    return found
end

-- Something is put on the ground, and whoever is there steps aside.
local function occupy(what)
    block(what, true)
    local steps = doorsteps(what)
    local wide, deep = what.width * CELL / 2 + 0.3, what.depth * CELL / 2 + 0.3
    for id = BUILDERS, WALKERS + #FOLK - 1 do
        local place = people:GetWorkerPosition(id)
        if #steps > 0 and math.abs(place.x - what.x) < wide and math.abs(place.z - what.z) < deep then
            local step = steps[id % #steps + 1]
            people:Stop(id)
            people:SetWorkerOriginalPosition(id, people:TransformGridToPosition(step[1], step[2]), true)
            send(id, step[1], step[2]) -- he has arrived, and goes on from there
        end
    end
end

local function turnTo(id, x, z)
    local place = people:GetWorkerPosition(id)
    people:SetDir(id, cs.Vector3(x - place.x, 0, z - place.z), true)
end

-- People.

local function stroll(id)
    local q, r
    repeat
        q, r = math.random(0, COLUMNS - 1), math.random(2, ROWS - 5)
    until not owners[q + r * COLUMNS]
    send(id, q, r)
end

local function addWalker(id, template)
    people:AddHero(id, template, function() after(math.random() * 4 + 0.5, function() stroll(id) end) end, function() stroll(id) end, "", 0, 1.5 + id % 4 * 0.12, false, 1)
    local q, r
    repeat
        q, r = math.random(0, COLUMNS - 1), math.random(2, ROWS - 5)
    until not owners[q + r * COLUMNS]
    people:SetWorkerOriginalPosition(id, people:TransformGridToPosition(q, r), true)
end

local function addWorker(id, x, z, arrived, seen)
    people:AddWorker(id, 1, arrived, function(body)
        body.Transform.LocalScale = cs.Vector3(1, 1, 1)
        if seen then seen(body) end
    end, 0, "", false)
    people:SetSpeed(id, 1.6, 2.4)
    people:SetWorkerOriginalPosition(id, cs.Vector3(x, 0, z), true)
end

-- Builders stand round the plot, each with his own wall before him, and otherwise by the well.
local STANDS = { { 1.5, -2.5, 0, 1 }, { -2.9, 0.3, 1, 0 }, { -0.4, 2.5, 0, -1 } }
local RESTS = { { -3.4, -1.2 }, { -3.1, 1.6 }, { 3, 2.6 } }

local function work(id)
    local stand = STANDS[id - BUILDERS + 1]
    people:SetWorkerOriginalPosition(id, cs.Vector3(plot.x + stand[1], 0, plot.z + stand[2]), true)
    people:SetDir(id, cs.Vector3(stand[3], 0, stand[4]), true)
    people:DoAction(id, true)
end

local function addBuilder(id)
    addWorker(id, RESTS[id][1], RESTS[id][2], function()
        if plot then work(id) else turnTo(id, 0, 0) end
    end, function()
        if plot then work(id) end
    end)
    people:SetSpeed(id, 1.6, 6)
end

local function dust(where, height)
    cs.EffectHelper.PlayStaticPosEffect("BuildersDust", true, 2.2, cs.Vector3(where.x, height, where.z), function() end)
end

local addHouse

local function finishPlot()
    local done = plot
    plot = nil
    dust(done, 1.5)
    sounds.play "Blow"
    giveBack(done.site)
    addHouse(done)
    done.object.Transform.LocalScale = cs.Vector3(0.7, 0.1, 0.7)
    cs.Tweens.Scale(done.object.Transform, cs.Vector3(1, 1, 1), 0.7):SetEase(cs.Ease.OutBack)
    visit:notice(texts.get "city_built", nil, true)
    for id = BUILDERS, BUILDERS + #STANDS - 1 do
        people:Stop(id)
        send(id, cellAt(table.unpack(RESTS[id])))
    end
end

local function watchPlot()
    if server.time() >= plot.ready then finishPlot() else after(0.2, watchPlot) end
end

local function beginPlot(house)
    plot = house
    occupy(house)
    house.site = lend("CityPlot", house.x, house.z)
    local steps = doorsteps(house)
    for id = BUILDERS, BUILDERS + #STANDS - 1 do
        if people:GetTransform(id) and #steps > 0 then
            local step = steps[id * 4 % #steps + 1]
            send(id, step[1], step[2], RUN)
        end
    end
    watchPlot()
end

-- Carriers go to and fro between the logs and the plot.
local function addCarrier(id, number)
    local figure, goal
    local isLoaded = false
    local function go()
        goal = isLoaded and plot or not isLoaded and LOGS
        local steps = goal and doorsteps(goal)
        if not steps or #steps == 0 then return after(2, go) end
        send(id, table.unpack(steps[number * 3 % #steps + 1]))
    end
    local function arrived()
        -- The plot may be done by now, or the way blocked.
        local place = people:GetWorkerPosition(id)
        if not goal or goal ~= LOGS and goal ~= plot or math.abs(place.x - goal.x) > 6 or math.abs(place.z - goal.z) > 6 then return after(1, go) end
        turnTo(id, goal.x, goal.z)
        after(0.9, function()
            isLoaded = not isLoaded
            figure.IsLoaded = isLoaded
            after(0.5, go)
        end)
    end
    addWorker(id, -15 + number * 2.2, -1, arrived, function(body)
        figure = body:GetComponentInChildren(cs.Figure)
        after(number * 1.7 + 0.1, go)
    end)
end

-- Houses.

local function addGuest(inn)
    -- The house may have been left open the last time.
    inn.isOpen, inn.hasGuest = false, false
    inn.building:ShowRoof(true)
    inn.object.Transform:Find("Door").LocalEulerAngles = cs.Vector3(0, 0, 0)
    people:AddHero(GUEST, "CityHerald", function() turnTo(GUEST, inn.x - 1.7, inn.z - 0.5) end, nil, "", 0, 1.7, false, 1)
    people:SetWorkerOriginalPosition(GUEST, cs.Vector3(inn.x, 0, inn.z - 5), true)
end

function addHouse(house)
    house.object = lend(house.template, house.x, house.z)
    house.building = house.object:GetComponent(cs.CityBuildingEntity)
    house.building:Init(house.id)
    occupy(house)
    if house.isInn then addGuest(house) end
end

-- What the realm has told: new houses, and such as stand elsewhere.
local function onChange()
    for _, building in ipairs(player.get().buildings) do
        local id = HOUSES + building.id
        local house = houses[id]
        if not house then
            local kind = KINDS[building.kind]
            house = {
                id = id, number = building.id, template = kind.template, x = building.x, z = building.z, width = kind.width, depth = kind.depth,
                isInn = building.kind == "inn", ready = building.ready }
            houses[id] = house
            if building.ready > server.time() then beginPlot(house) else addHouse(house) end
        elseif house.object and house ~= chosen and not house.isMoving and (house.x ~= building.x or house.z ~= building.z) then
            block(house, false)
            house.x, house.z = building.x, building.z
            cs.Tweens.Kill(house.object.Transform)
            house.object.Transform.Position = cs.Vector3(house.x, 0, house.z)
            occupy(house)
        end
    end
end

local function showGround()
    grid:UpdateGridColor(GROUND, cs.Vector3(chosen.x, 0, chosen.z), math.max(chosen.width, chosen.depth), not isFree(chosen))
end

-- Middles of houses with an odd number of cells lie in cells, others between them.
local function snap(value, size, cells)
    local half = size * CELL / 2
    local middle = math.floor((value - half) / CELL + 0.5) * CELL + half
    return math.max(half - cells * CELL / 2, math.min(cells * CELL / 2 - half, middle))
end

local function moveTo(point)
    local x, z = snap(point.x, chosen.width, COLUMNS), snap(point.z, chosen.depth, ROWS)
    if x == chosen.x and z == chosen.z then return end
    chosen.x, chosen.z = x, z
    cs.Tweens.Move(chosen.object.Transform, cs.Vector3(x, LIFTED, z), 0.12)
    sounds.play "Touch"
    showGround()
end

local function begin(house, text)
    chosen = house
    cs.Tweens.Move(house.object.Transform, cs.Vector3(house.x, LIFTED, house.z), 0.2):SetEase(cs.Ease.OutBack)
    grid:SetAllVisible(true)
    showGround()
    cityScreen.setPlacing(true)
    visit:notice(texts.get(text), texts.get(text .. "_about"))
end

local function finish()
    chosen = nil
    grid:SetAllVisible(false)
    cityScreen.setPlacing(false)
end

local function choose(house)
    house.before = { house.x, house.z }
    block(house, false)
    begin(house, "city_move")
end

-- Lets the house down where it floats.
local function letDown()
    local house = chosen
    finish()
    occupy(house)
    cs.Tweens.Kill(house.object.Transform)
    cs.Tweens.Move(house.object.Transform, cs.Vector3(house.x, 0, house.z), 0.15):SetEase(cs.Ease.InQuad)
    dust(house, 0.3)
    sounds.play "Blow"
    -- Those who were on their way may have to go round it now.
    for id = WALKERS, WALKERS + #FOLK - 1 do stroll(id) end
end

-- The place for a new house that is nearest to the middle of the view; a good one, if there is one left.
local function findPlace(house)
    for _, place in ipairs(GOOD_PLACES) do
        house.x, house.z = table.unpack(place)
        if isFree(house) then return true end
    end
    local middle, best, nearest = camera:GroundPoint(cs.Vector2(cs.Screen.Width / 2, cs.Screen.Height / 2)), nil, math.huge
    for q = 1, COLUMNS - 2 do
        for r = 1, ROWS - 2 do
            house.x, house.z = (q + 0.5 - COLUMNS / 2) * CELL, (r + 0.5 - ROWS / 2) * CELL
            local away = (house.x - middle.x) ^ 2 + (house.z - middle.z) ^ 2
            if away < nearest and isFree(house) then best, nearest = { house.x, house.z }, away end
        end
    end
    if best then house.x, house.z = table.unpack(best) end
    return best ~= nil
end

-- A new house floats over the ground until the player says where it shall be.
local function plan(kind)
    local house = { id = NEW, kind = kind, width = KINDS[kind].width, depth = KINDS[kind].depth }
    if not findPlace(house) then return player.tell(texts.get "refused_room") end
    house.object = lend(KINDS[kind].template, house.x, house.z)
    house.object:GetComponent(cs.CityBuildingEntity):Init(NEW)
    local low, high = camera.BoundaryMin, camera.BoundaryMax
    local middle = cs.Vector3(math.max(low.x, math.min(high.x, house.x)), 0, math.max(low.y, math.min(high.y, house.z)))
    cs.Tweens.Move(camera.Transform, camera:PositionLookingAt(middle), 0.35):SetEase(cs.Ease.InOutSine)
    begin(house, "city_new")
end

local function dropPlan()
    cs.Tweens.Kill(chosen.object.Transform)
    giveBack(chosen.object)
    finish()
end

local function settle()
    if isAsking then return end
    if not isFree(chosen) then return player.tell(texts.get "refused_room") end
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
        if here == visit then onChange() end
    end)
end

-- The player has thought better of it.
local function putBack()
    if isAsking then return end
    if chosen.id == NEW then return dropPlan() end
    chosen.x, chosen.z = table.unpack(chosen.before)
    letDown()
end

-- The guest goes in or out each time. He keeps to the right, so the way out lies a little beside the way in.
local function walkThroughDoor(inn)
    inn.hasGuest = not inn.hasGuest
    local outside, inside = inn.z - 5, inn.z + 1.2
    if inn.hasGuest then
        people:FreeMoveTo(GUEST, inn.x - 0.4, 0, outside, inn.x - 0.3, 0, inside, WALK, nil)
    else
        people:FreeMoveTo(GUEST, inn.x + 0.4, 0, inside, inn.x + 0.4, 0, outside, WALK, nil)
    end
end

local function openInn(inn, isOpen)
    inn.isOpen = isOpen
    inn.building:ShowRoof(not isOpen)
    cs.Tweens.LocalRotate(inn.object.Transform:Find "Door", cs.Vector3(0, isOpen and 105 or 0, 0), 0.5):SetEase(cs.Ease.OutBack)
    sounds.play(isOpen and "PanelOpens" or "PanelCloses")
    if not isOpen then return end
    visit:notice(texts.get "city_inn")
    after(0.4, function() walkThroughDoor(inn) end)
end

-- A jug of the inn bursts under the player's finger. The innkeeper puts another there.
local function breakJug(number)
    if brokenJugs[number] then return end
    brokenJugs[number] = true
    local jug = cs.GameObject.Find("Jug" .. number).Transform
    local clay = jug:GetComponentInChildren(cs.MeshFlagmentExplode)
    clay:ExplodeFragments(jug.Position + cs.Vector3(0, 0.8, 0), 100)
    sounds.play "Blow"
    after(5, function()
        clay:ResetFragments()
        clay.Transform.LocalScale = cs.Vector3(0.6, 0.1, 0.6)
        cs.Tweens.Scale(clay.Transform, cs.Vector3(1, 1, 1), 0.5):SetEase(cs.Ease.OutBack)
        brokenJugs[number] = nil
    end)
end

-- Touches.

local function onDown(picked)
    isHeld = chosen ~= nil and picked.objId == chosen.id
    camera.CanDrag = not isHeld
end

local function onDrag(phase, way, point)
    if isHeld and phase == 2 then moveTo(point) end
    if phase == 3 then
        isHeld = false
        camera.CanDrag = true
    end
end

local function onClick(picked)
    isHeld = false
    camera.CanDrag = true
    local house = houses[picked.objId]
    if chosen then
        if picked.objId == chosen.id then
            settle()
        elseif house or LANDMARKS[picked.objId] then
            if chosen.id ~= NEW then putBack() end
        else
            moveTo(picked.pos)
        end
    elseif house and house.isInn then
        openInn(house, not house.isOpen)
    elseif house then
        choose(house)
    elseif picked.objId > JUGS and picked.objId <= JUGS + 2 then
        breakJug(picked.objId - JUGS)
    elseif LANDMARKS[picked.objId] then
        visit:leave(LANDMARKS[picked.objId].goal(), true)
    end
end

local function layGround()
    local cells = {}
    for index = 0, COLUMNS * ROWS - 1 do cells[index] = GROUND end
    people:Init(cs.GameObject("People").Transform, { [GROUND] = cells }, COLUMNS, ROWS)
    people:InitMapData(cells, CELL, cs.Vector3(-COLUMNS * CELL / 2, 0, -ROWS * CELL / 2))
    for row = 0, ROWS - 5 do
        for column = COLUMNS / 2 - 1, COLUMNS / 2 do roads[column + row * COLUMNS] = true end
    end
    for _, landmark in ipairs(LANDMARKS) do block(landmark, true) end
    for _, tree in ipairs(TREES) do block({ x = tree[1], z = tree[2], width = 1, depth = 1 }, true) end
    for index in pairs(roads) do
        if not owners[index] then
            local q, r = index % COLUMNS, index // COLUMNS
            people:RefreshTileData(q, r, ROAD, 7)
            local place = people:TransformGridToPosition(q, r)
            lend("CityRoadPiece", place.x, place.z):GetComponent(cs.CityBuildingEntity):Init(1000 + index)
        end
    end
    for index in pairs(cells) do
        if owners[index] or roads[index] then cells[index] = nil end
    end
    grid:Init(CELL, COLUMNS, cells)
    grid:RebuildAllMesh()
end

local function showNames()
    for number, landmark in ipairs(LANDMARKS) do
        if landmark.name then
            signs.place(cs.Vector3(landmark.plateX or landmark.x, landmark.height, landmark.z), landmark.name, {
                sign = landmark.sign, plate = landmark.plate, onClick = function() onClick { objId = number } end })
        end
    end
end

function city.arrive(arrived)
    visit, people, grid = arrived, cs.NpcAIManager.Instance, cs.InnerCityGridRender.Instance
    houses, owners, objects, roads, timers, brokenJugs, chosen, isHeld, isAsking = {}, {}, {}, {}, {}, {}, nil, false, false
    camera = cs.GameObject.FindFirst(cs.TouchCamera)
    signs.open()
    layGround()
    showNames()
    for id = BUILDERS, BUILDERS + #STANDS - 1 do addBuilder(id) end
    for i = 0, 3 do addCarrier(CARRIERS + i, i) end
    for i, template in ipairs(FOLK) do addWalker(WALKERS + i - 1, template) end
    onChange()
    player.onChange.city = onChange
    cityScreen.open(visit, {
        build = function()
            if plot then player.tell(texts.get "refused_busy") else cityScreen.offer(visit, plan) end
        end,
        done = settle, cancel = putBack,
        land = function() visit:leave(require "wilds") end,
        realm = function() require "home".choose(visit) end,
    })
    visit:addControl("SignCoin", function() require "shop".open(visit) end)
    visit:addControl("SignBook", function() visit:leave(require "opening") end)
    LuaHelper.AddListenSceneClickDown(onDown)
    LuaHelper.AddListenSceneDrag(onDrag)
    LuaHelper.AddListenSceneClick(onClick)
    if not isKnown then return end -- the place tells its name
    visit:raiseCurtain()
    return true
end

function city.back()
    if chosen then return putBack() end
    visit:ask("city_leave", function() visit:leave(LuaHelper.ReturnLoginScene) end)
end

function city.leave()
    player.onChange.city = nil
    cityScreen.close()
    LuaHelper.RemoveListenSceneClickDown(onDown)
    LuaHelper.RemoveListenSceneDrag(onDrag)
    LuaHelper.RemoveListenSceneClick(onClick)
    for timer in pairs(timers) do cs.TimerManager.Instance:RemoveTimer(timer) end
    people:Clear()
    grid:Clear()
    for object in pairs(objects) do giveBack(object) end
    cs.EffectHelper.Clear()
    signs.close()
    plot, visit, isKnown = nil, nil, true
end

return city
