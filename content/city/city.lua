-- The player's own city. People live and build in it, houses can be moved, the inn can be looked into, and its landmarks lead to other places.

local LuaHelper = cs.LuaHelper
local showcase = require "showcase"
local signs = require "signs"
local sounds = require "sounds"
local texts = require "texts"

texts.add {
    city_title = { "Your city", "你的城市", "เมืองของคุณ" },
    city_about = { "Home. Build, move houses, visit your people.", "家园：建造、搬迁房屋、探望居民。", "บ้านของคุณ สร้าง ย้ายบ้าน และเยี่ยมผู้คน" },
    city_hint = { "Touch a house to move it, and landmarks to go there.", "轻触房屋可搬迁，轻触地标可前往。", "แตะบ้านเพื่อย้าย แตะสถานที่เพื่อไปเยือน" },
    city_map = { "The keep", "主堡", "ป้อมหลัก" }, city_play = { "Theatre", "剧场", "โรงละคร" }, city_market = { "Market", "集市", "ตลาด" },
    city_camp = { "Campfire", "篝火", "กองไฟ" }, city_organ = { "Barrel organ", "手摇风琴", "หีบเพลง" }, city_gate = { "To the valley", "前往山谷", "สู่หุบเขา" },
    city_inn = { "The Golden Jug", "金壶客栈", "โรงเตี๊ยมเหยือกทอง" },
    city_move = { "Where shall it stand?", "放在哪里？", "จะให้ตั้งที่ไหน" },
    city_move_about = { "Drag it. Touch it again when it stands well.", "拖动它，放好后再轻触一次。", "ลากไปวาง แล้วแตะอีกครั้งเมื่อพอใจ" },
    city_blocked = { "There is no room", "这里没有空位", "ที่นี่ไม่มีที่ว่าง" },
    city_built = { "A new house!", "新房落成！", "บ้านใหม่เสร็จแล้ว!" },
}

-- Cells are two units wide, and the middle of the grid is that of the world.
local COLUMNS, ROWS, CELL = 16, 24, 2
local EMPTY, ROAD, BUILDING = 0, 5, 10
local WALK = 1
local GROUND = 1 -- the one area of the building grid
local LIFTED = 0.5 -- a house that is being moved floats a little
local LOADS = 5 -- that a new house takes

-- Middles in the world, and sizes in cells. The numbers of landmarks are those of the objects in the scene.
local LANDMARKS = {
    { x = 0, z = 20, width = 6, depth = 4, name = "city_map", sign = "Tower", plate = "PlateOwn", height = 11, goal = function() return require "continent" end },
    { x = -10, z = 10, width = 4, depth = 4, name = "city_play", height = 7, goal = function() return showcase.play end },
    { x = 10, z = 10, width = 4, depth = 4, name = "city_market", sign = "Wheat", height = 5, goal = function() return showcase.market end },
    { x = -10, z = -16, width = 4, depth = 4, name = "city_camp", height = 4, goal = function() return showcase.camp end },
    { x = 4, z = -4, width = 2, depth = 2, name = "city_organ", height = 4, goal = function() return showcase.organ end },
    { x = 0, z = -25, width = 0, depth = 0, name = "city_gate", height = 6.5, goal = function() return require "valley" end },
    { x = 0, z = 0, width = 2, depth = 2 }, -- the well
    { x = -13, z = 2, width = 3, depth = 2 }, -- the logs
}
local TREES = { { -15, 19 }, { -13, 21 }, { 15, 19 }, { 11, 21 }, { -15, -21 }, { 15, -21 }, { -5, 15 }, { 5, 15 }, { -15, -9 } }
local LOGS = LANDMARKS[8]
local HOUSES = {
    { id = 101, template = "CityHouseRed", x = -7, z = -5, width = 3, depth = 3 },
    { id = 102, template = "CityHouseBlue", x = 9, z = -7, width = 3, depth = 3 },
    { id = 103, template = "CityHouseOchre", x = 7, z = -15, width = 3, depth = 3 },
    { id = 110, template = "CityInn", x = 11, z = 2, width = 5, depth = 4, isInn = true },
}
local PLOTS = { { x = 13, z = -15 }, { x = 9, z = -21 }, { x = -13, z = -5 } }
local NEW_HOUSES = { "CityHouseRed", "CityHouseOchre", "CityHouseBlue" }
local FOLK = { "CityFarmer", "CityWeaver", "CityMiller", "CityForester", "CityHerald", "CityWeaver", "CityFarmer", "CityMiller", "CityForester" }
local JUGS = 50 -- the number before that of the inn's first jug
local BUILDERS, CARRIERS, WALKERS = 1, 11, 21 -- the first numbers of the people
local GUEST = 40 -- of the inn

local city = { name = "city", sign = "SignCastle", scene = "City", isQuiet = true }
local people, grid, visit, camera
local houses, owners, objects, roads -- owners by cell
local chosen, isHeld
local plot, site, loads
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
    if not free then return false end
    local wide, deep = what.width * CELL / 2 + 0.3, what.depth * CELL / 2 + 0.3
    for id = CARRIERS, WALKERS + #FOLK do
        local place = people:GetWorkerPosition(id)
        if people:GetTransform(id) and math.abs(place.x - what.x) < wide and math.abs(place.z - what.z) < deep then return false end
    end
    return true
end

-- Sends somebody to a cell, from where he stands.
local function send(id, column, row)
    local place = people:GetWorkerPosition(id)
    local q, r = cellAt(place.x, place.z)
    people:MoveTo(id, q, r, column, row, WALK, -1, -1, -1, nil)
end

-- The cells around something from which one can reach it.
local function doorsteps(what)
    local found = {}
    eachCell({ x = what.x, z = what.z, width = what.width + 2, depth = what.depth + 2 }, function(q, r, index)
        if people:CheckPosValid(q, r) and not owners[index] then found[#found + 1] = { q, r } end
    end)
    return found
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

-- Builders stand round the plot, each with his own wall before him.
local STANDS = { { 1.5, -2.5, 0, 1 }, { -2.9, 0.3, 1, 0 }, { -0.4, 2.5, 0, -1 } }

local function work()
    for i, stand in ipairs(STANDS) do
        local id = BUILDERS + i - 1
        people:SetWorkerOriginalPosition(id, cs.Vector3(plot.x + stand[1], 0, plot.z + stand[2]), true)
        people:SetDir(id, cs.Vector3(stand[3], 0, stand[4]), true)
        people:DoAction(id, true)
    end
end

local function beginPlot(number)
    plot = PLOTS[number]
    if not plot then return end
    plot.number, plot.width, plot.depth, loads = number, 3, 3, 0
    if not isFree(plot) then return beginPlot(number + 1) end
    block(plot, true)
    site = lend("CityPlot", plot.x, plot.z)
    work()
end

local function dust(where, height)
    cs.EffectHelper.PlayStaticPosEffect("BuildersDust", true, 2.2, cs.Vector3(where.x, height, where.z), function() end)
end

local addHouse

local function finishPlot()
    local done = plot
    dust(done, 1.5)
    sounds.play "Blow"
    giveBack(site)
    site = nil
    local house = addHouse { id = 200 + #HOUSES, template = NEW_HOUSES[done.number], x = done.x, z = done.z, width = 3, depth = 3 }
    HOUSES[#HOUSES + 1] = house -- it is still there when the player comes back
    house.object.Transform.LocalScale = cs.Vector3(0.7, 0.1, 0.7)
    cs.Tweens.Scale(house.object.Transform, cs.Vector3(1, 1, 1), 0.7):SetEase(cs.Ease.OutBack)
    visit:notice(texts.get "city_built", nil, true)
    for i = 1, #STANDS do people:Stop(BUILDERS + i - 1) end
    plot = nil
    after(5, function() beginPlot(done.number + 1) end)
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
        if goal ~= LOGS and goal ~= plot or math.abs(place.x - goal.x) > 6 or math.abs(place.z - goal.z) > 6 then return after(1, go) end
        turnTo(id, goal.x, goal.z)
        after(0.9, function()
            if goal == plot then loads = loads + 1 end
            isLoaded = not isLoaded
            figure.IsLoaded = isLoaded
            if plot and loads >= LOADS then finishPlot() end
            after(0.5, go)
        end)
    end
    addWorker(id, -15 + number * 2.2, -1, arrived, function(body)
        figure = body:GetComponentInChildren(cs.Figure)
        after(number * 1.7 + 0.1, go)
    end)
end

-- Houses.

function addHouse(house)
    house.object = lend(house.template, house.x, house.z)
    house.building = house.object:GetComponent(cs.CityBuildingEntity)
    house.building:Init(house.id)
    houses[house.id] = house
    block(house, true)
    return house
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

local function choose(house)
    chosen = house
    house.before = { house.x, house.z }
    block(house, false)
    cs.Tweens.Move(house.object.Transform, cs.Vector3(house.x, LIFTED, house.z), 0.2):SetEase(cs.Ease.OutBack)
    grid:SetAllVisible(true)
    showGround()
    visit:notice(texts.get "city_move", texts.get "city_move_about")
end

-- Lets the house down where it floats.
local function letDown()
    local house = chosen
    chosen = nil
    block(house, true)
    cs.Tweens.Kill(house.object.Transform)
    cs.Tweens.Move(house.object.Transform, cs.Vector3(house.x, 0, house.z), 0.15):SetEase(cs.Ease.InQuad)
    dust(house, 0.3)
    sounds.play "Blow"
    grid:SetAllVisible(false)
    -- Those who were on their way may have to go round it now.
    for id = WALKERS, WALKERS + #FOLK - 1 do stroll(id) end
end

local function settle()
    if isFree(chosen) then letDown() else visit:notice(texts.get "city_blocked") end
end

-- The player has thought better of it.
local function putBack()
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

local function addGuest(inn)
    -- The house may have been left open the last time.
    inn.isOpen, inn.hasGuest = false, false
    inn.building:ShowRoof(true)
    inn.object.Transform:Find("Door").LocalEulerAngles = cs.Vector3(0, 0, 0)
    people:AddHero(GUEST, "CityHerald", function() turnTo(GUEST, inn.x - 1.7, inn.z - 0.5) end, nil, "", 0, 1.7, false, 1)
    people:SetWorkerOriginalPosition(GUEST, cs.Vector3(inn.x, 0, inn.z - 5), true)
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
        if house == chosen then
            settle()
        elseif house or LANDMARKS[picked.objId] then
            putBack()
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

function city.arrive(arrived)
    visit, people, grid = arrived, cs.NpcAIManager.Instance, cs.InnerCityGridRender.Instance
    houses, owners, objects, roads, timers, brokenJugs, chosen, isHeld = {}, {}, {}, {}, {}, {}, nil, false
    camera = cs.GameObject.FindFirst(cs.TouchCamera)
    signs.open()
    layGround()
    for _, house in ipairs(HOUSES) do
        addHouse(house)
        if house.isInn then addGuest(house) end
    end
    for number, landmark in ipairs(LANDMARKS) do
        if landmark.name then
            signs.place(cs.Vector3(landmark.x, landmark.height, landmark.z), texts.get(landmark.name), {
                sign = landmark.sign, plate = landmark.plate, onClick = function() onClick { objId = number } end })
        end
    end
    for i = 1, #STANDS do addWorker(BUILDERS + i - 1, 13, -11, nil, function() if plot then work() end end) end
    beginPlot(1)
    for i = 0, 3 do addCarrier(CARRIERS + i, i) end
    for i, template in ipairs(FOLK) do addWalker(WALKERS + i - 1, template) end
    LuaHelper.AddListenSceneClickDown(onDown)
    LuaHelper.AddListenSceneDrag(onDrag)
    LuaHelper.AddListenSceneClick(onClick)
end

function city.leave()
    LuaHelper.RemoveListenSceneClickDown(onDown)
    LuaHelper.RemoveListenSceneDrag(onDrag)
    LuaHelper.RemoveListenSceneClick(onClick)
    for timer in pairs(timers) do cs.TimerManager.Instance:RemoveTimer(timer) end
    if chosen then chosen.x, chosen.z = table.unpack(chosen.before) end
    people:Clear()
    grid:Clear()
    for object in pairs(objects) do giveBack(object) end
    cs.EffectHelper.Clear()
    signs.close()
    plot, site = nil, nil
end

return city
