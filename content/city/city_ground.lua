-- The city's ground: its cells, what stands on them, and the grid that is seen while a house is placed.

local LuaHelper = cs.LuaHelper

-- Cells are two units wide, and the middle of the grid is that of the world.
local COLUMNS, ROWS, CELL = 16, 24, 2
local EMPTY, ROAD, BUILDING = 0, 5, 10
local GROUND = 1 -- the one area of the building grid
local GOOD_PLACES = { { -7, 3 }, { 13, -15 }, { -13, -5 }, { 9, -21 } } -- for new houses
local TREES = { { -15, 19 }, { -13, 21 }, { 15, 19 }, { 11, 21 }, { -15, -21 }, { 15, -21 }, { -5, 15 }, { 5, 15 }, { -15, -9 } }

local ground = {}
local people, grid
local owners, roads -- by cell
local objects

-- Puts something on the ground that goes with the visit, or earlier.
function ground.lend(template, x, z)
    local object
    LuaHelper.RequestGameObject(template, false, function(lent) object = lent end, 0)
    object.Transform.Position = cs.Vector3(x, 0, z)
    object.Transform.LocalScale = cs.Vector3(1, 1, 1)
    objects[object] = true
    return object
end

function ground.giveBack(object)
    objects[object] = nil
    local building = object:GetComponent(cs.CityBuildingEntity)
    if building then building:Destroy() end
    LuaHelper.RecyleGameObject(object)
end

function ground.cellAt(x, z) return math.floor(x / CELL + COLUMNS / 2), math.floor(z / CELL + ROWS / 2) end

local function eachCell(what, handler)
    local column, row = ground.cellAt(what.x - what.width * CELL / 2 + 0.5, what.z - what.depth * CELL / 2 + 0.5)
    for q = column, column + what.width - 1 do
        for r = row, row + what.depth - 1 do handler(q, r, q + r * COLUMNS) end
    end
end

-- Things have their middle at x and z, and are `width` and `depth` cells large. Nobody walks over what is blocked.
function ground.block(what, isBlocked)
    eachCell(what, function(q, r, index)
        owners[index] = isBlocked and what or nil
        local isRoad = not isBlocked and roads[index]
        people:RefreshTileData(q, r, isBlocked and BUILDING or isRoad and ROAD or EMPTY, isBlocked and 0 or isRoad and 7 or 10)
    end)
end

function ground.isFree(what)
    local free = true
    eachCell(what, function(q, r, index)
        free = free and people:CheckPosValid(q, r) and not owners[index] and not roads[index]
    end)
    return free
end

-- Whether something would stand on the ground at a place, in units from its middle.
function ground.covers(what, x, z, margin)
    return math.abs(x - what.x) < what.width * CELL / 2 + margin and math.abs(z - what.z) < what.depth * CELL / 2 + margin
end

-- The cells around something from which one can reach it.
function ground.doorsteps(what)
    local found = {}
    eachCell({ x = what.x, z = what.z, width = what.width + 2, depth = what.depth + 2 }, function(q, r, index)
        if people:CheckPosValid(q, r) and not owners[index] then found[#found + 1] = { q, r } end
    end)
    return found
end

-- A cell somewhere among the houses on which somebody can stand.
function ground.anyCell()
    local q, r
    repeat
        q, r = math.random(0, COLUMNS - 1), math.random(2, ROWS - 5)
    until not owners[q + r * COLUMNS]
    return q, r
end

-- Middles of things with an odd number of cells lie in cells, others between them.
local function snap(value, size, cells)
    local half = size * CELL / 2
    local middle = math.floor((value - half) / CELL + 0.5) * CELL + half
    return math.max(half - cells * CELL / 2, math.min(cells * CELL / 2 - half, middle))
end

-- Where something stands on whole cells that is wanted at a point.
function ground.snap(what, point) return snap(point.x, what.width, COLUMNS), snap(point.z, what.depth, ROWS) end

-- Puts something where it has room: at a good place, if there is one left, else as near to a point as it can be.
function ground.findRoom(what, point)
    for _, place in ipairs(GOOD_PLACES) do
        what.x, what.z = table.unpack(place)
        if ground.isFree(what) then return true end
    end
    local best, nearest = nil, math.huge
    for q = 1, COLUMNS - 2 do
        for r = 1, ROWS - 2 do
            what.x, what.z = (q + 0.5 - COLUMNS / 2) * CELL, (r + 0.5 - ROWS / 2) * CELL
            local away = (what.x - point.x) ^ 2 + (what.z - point.z) ^ 2
            if away < nearest and ground.isFree(what) then best, nearest = { what.x, what.z }, away end
        end
    end
    if best then what.x, what.z = table.unpack(best) end
    return best ~= nil
end

-- Shows the grid, and under something whether it may stand there.
function ground.show(what)
    grid:SetAllVisible(true)
    grid:UpdateGridColor(GROUND, cs.Vector3(what.x, 0, what.z), math.max(what.width, what.depth), not ground.isFree(what))
end

function ground.hide() grid:SetAllVisible(false) end

-- Lays the road from the keep's square to the gate, with landmarks and trees at its sides.
function ground.open(landmarks)
    people, grid = cs.NpcAIManager.Instance, cs.InnerCityGridRender.Instance
    owners, roads, objects = {}, {}, {}
    local cells = {}
    for index = 0, COLUMNS * ROWS - 1 do cells[index] = GROUND end
    people:Init(cs.GameObject("People").Transform, { [GROUND] = cells }, COLUMNS, ROWS)
    people:InitMapData(cells, CELL, cs.Vector3(-COLUMNS * CELL / 2, 0, -ROWS * CELL / 2))
    for row = 0, ROWS - 5 do
        for column = COLUMNS / 2 - 1, COLUMNS / 2 do roads[column + row * COLUMNS] = true end
    end
    for _, landmark in ipairs(landmarks) do ground.block(landmark, true) end
    for _, tree in ipairs(TREES) do ground.block({ x = tree[1], z = tree[2], width = 1, depth = 1 }, true) end
    for index in pairs(roads) do
        if not owners[index] then
            local q, r = index % COLUMNS, index // COLUMNS
            people:RefreshTileData(q, r, ROAD, 7)
            local place = people:TransformGridToPosition(q, r)
            ground.lend("CityRoadPiece", place.x, place.z):GetComponent(cs.CityBuildingEntity):Init(1000 + index)
        end
    end
    for index in pairs(cells) do
        if owners[index] or roads[index] then cells[index] = nil end
    end
    grid:Init(CELL, COLUMNS, cells)
    grid:RebuildAllMesh()
end

function ground.close()
    people:Clear()
    grid:Clear()
    for object in pairs(objects) do ground.giveBack(object) end
end

return ground
