-- Who holds the land around the cities: its cells have the alliance's colour, and the outermost ones close it off. The player's own city
-- belongs to none; the fields below its walls are marked, too.

local OWN = 349 -- the number of the picture for the player's land; those of the alliances follow
local WATER = { [2] = true, [6] = true, [8] = true } -- sea, lakes and rivers

local holdings = {}
local map, grid = cs.WorldMapManager, cs.MapHudGridMgr
local root, index, shown, hasChanged

local function radiusOf(place) return 6 + place.level end

-- Calls the task with each dry cell from one distance to another, and its distance.
local function each(middle, from, to, task)
    for q = -to, to do
        for r = math.max(-to, -q - to), math.min(to, to - q) do
            local away = math.max(math.abs(q), math.abs(r), math.abs(q + r))
            if away >= from then
                local cell = map.Instance:GetFieldInfoByHex(middle.x + q, middle.y + r)
                if cell and not WATER[cell.tileType] then task(middle.x + q, middle.y + r, away) end
            end
        end
    end
end

function holdings.begin()
    root, shown = cs.GameObject "Holdings", {}
    index = grid.Init(root)
end

function holdings.finish()
    if not root then return end
    grid.ClearData(index)
    cs.EngineObject.Destroy(root)
    root = nil
end

function holdings.show(place, land, position)
    local alliance, isOwn = land.provinces[place.province].alliance, place == land.places[0]
    if alliance == 0 and not isOwn then return end
    local radius, cells, middle = radiusOf(place), {}, map.Instance:WorldPositionToHexPosition(position)
    each(middle, place.level < 4 and 2 or 3, radius, function(q, r, away)
        cells[#cells + 1] = { q, r }
        grid.AddTileGrid(index, q, r, OWN + alliance, away == radius and 1 or 0.3)
    end)
    shown[place] = cells
    if isOwn then each(middle, 4, 4, function(q, r) grid.AddFieldGrid(q, r) end) end
    hasChanged = true
end

function holdings.hide(place)
    for _, cell in ipairs(shown[place] or {}) do grid.RemoveTileGrid(index, cell[1], cell[2]) end
    shown[place], hasChanged = nil, true
end

function holdings.refresh()
    if hasChanged then grid.RebuildMesh(index) end
    hasChanged = false
end

return holdings
