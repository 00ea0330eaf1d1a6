-- The camps that the player has taken: cold ashes and the guard's banner instead of the tents, as on the land.

local camps = require "camps"
local player = require "player"

local SIZES = { [0] = 1.8, 2.6 } -- as large as tents are on the levels of detail that have some
local PLACES = 30000 -- the map's places have its first numbers, and there are fewer

local ashes = {}
local scenes = cs.SceneMgr.GetInstance()
local groups = {} -- the map's numbers for camps, or false where it has none
local stands = {} -- where it shows them: some stand a little aside from their cell, on a river's bank
local loader, left, level

-- Cells are counted along the rows here.
local function cellOf(camp)
    local q, r = camps.cell(camp)
    return q + r // 2, r
end

-- Looks only once for each: the map knows a place by its number alone.
local function findGroups(taken)
    local wanted, missing = {}, 0
    for _, camp in ipairs(taken) do
        if groups[camp] == nil then
            local x, y = cellOf(camp)
            wanted[x + y * 65536], missing, groups[camp] = camp, missing + 1, false
        end
    end
    local map, view, group = scenes:GetLODMapDataBridge(), scenes:GetLODMapMgr(), 1
    while missing > 0 and group < PLACES do
        local at = map:GetNodePos(group, 0)
        local camp = wanted[at.x + at.y * 65536]
        if camp and not groups[camp] then
            groups[camp], missing = group, missing - 1
            stands[camp] = view:CellPointToWorldPoint(at.x, at.y) + view:GetGroupNodeInfo(1, 0, group).Children[0].Pos
        end
        group = group + 1
    end
end

local function fit(object)
    object:SetActive(SIZES[level] ~= nil)
    local size = SIZES[level] or 1
    object.Transform.LocalScale = cs.Vector3(size, size, size)
end

local function refresh()
    local taken = player.get().taken
    findGroups(taken)
    for _, camp in ipairs(taken) do
        if not left[camp] and groups[camp] then
            scenes:GetLODMapDataBridge():RemoveNode(groups[camp], 0, true)
            loader:LoadGameObject("AshesOnMap", function(loaded) left[camp] = loaded end, cs.ResourceLoadMethod.Sync)
            left[camp].Transform.Position = stands[camp]
            fit(left[camp])
        end
    end
end

function ashes.onLevel(now)
    level = now
    for _, object in pairs(left or {}) do fit(object) end
end

-- The map is there.
function ashes.begin()
    loader, left, level = cs.ResourceLoader.Create(), {}, scenes:GetLODMapMgr():GetCurLevelID()
    refresh()
    player.onChange.ashes = refresh
end

function ashes.finish()
    if not loader then return end
    player.onChange.ashes = nil
    for _, object in pairs(left) do cs.EngineObject.Destroy(object) end
    cs.ResourceLoader.Destroy(loader)
    loader, left = nil, nil
end

return ashes
