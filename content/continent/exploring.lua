-- Fog over provinces that nobody has explored. Those beside known land can be: their clouds part, the fog lifts, and they stay open.

local player = require "player"
local sounds = require "sounds"

local THICK, THIN, GONE = 1, 2, 3
local THINNING = 0.5 -- seconds; fog takes a third of one for each step
local PARTING = 4 -- seconds
local CLOUDS = 170 -- their height over the ground
local TILE = 10

local exploring = {}
local unexplored, hidden, loader, parting

local function squaresOf(province)
    local squares = {}
    for i = 1, #province.squares, 2 do
        for square = province.squares[i], province.squares[i] + province.squares[i + 1] - 1 do squares[#squares + 1] = square end
    end
    return squares
end

function exploring.begin()
    unexplored = require "unexplored"
    hidden, parting, loader = {}, {}, cs.ResourceLoader.Create()
    local squares, states = {}, {}
    for number, province in pairs(unexplored.provinces) do
        if not player.hasExplored(number) then
            hidden[number], squares[number], states[number] = province, squaresOf(province), THICK
        end
    end
    cs.ExploreFogGridRender.Instance:Init(squares, states, unexplored.square * TILE, unexplored.side, unexplored.side)
end

function exploring.finish()
    if not loader then return end
    for clouds in pairs(parting) do cs.EngineObject.Destroy(clouds) end
    cs.ExploreFogGridRender.Instance:Clear()
    cs.ResourceLoader.Destroy(loader)
    loader, hidden = nil, nil
end

-- The province whose fog lies on a cell.
function exploring.hiddenAt(cell)
    if not hidden then return end
    local x, y = cell.x // unexplored.square, cell.y // unexplored.square
    if x < 0 or y < 0 or x >= unexplored.side or y >= unexplored.side then return end
    local square = math.floor(y * unexplored.side + x)
    for number, province in pairs(hidden) do
        for i = 1, #province.squares, 2 do
            if square >= province.squares[i] and square < province.squares[i] + province.squares[i + 1] then return number end
        end
    end
end

function exploring.isHidden(number) return hidden ~= nil and hidden[number] ~= nil end

function exploring.isInReach(number)
    for _, other in ipairs(hidden[number].beside) do
        if not hidden[other] then return true end
    end
    return #hidden[number].beside == 0 -- an island
end

-- The unexplored province in reach that is nearest to a cell.
function exploring.nearest(cell, seatOf)
    local found, nearest
    for number in pairs(hidden) do
        local seat = seatOf(number)
        local away = seat and (seat.x - cell.x) ^ 2 + (seat.y - cell.y) ^ 2
        if away and (not nearest or away < nearest) and exploring.isInReach(number) then found, nearest = number, away end
    end
    return found
end

-- A bank of clouds gathers over the province and parts, the nearest first, while the fog below it lifts.
function exploring.explore(number, place)
    hidden[number] = nil
    sounds.play "SmallBell"
    loader:LoadGameObject("PartingClouds", function(clouds)
        clouds.Transform.Position = place + cs.Vector3(0, CLOUDS, 0)
        parting[clouds] = true
        local group = clouds:GetComponent(cs.ClusterCloudEffect)
        group:GenerateCloudMatrices()
        group:SetDissloveParam(0.09, 1.3, place + cs.Vector3(0, CLOUDS, -1000), cs.Vector3(0, 0, 1), nil, true)
        group:EnableDisslove(true)
        cs.TimerManager.Instance:AddTimer(PARTING, function()
            if not parting or not parting[clouds] then return end
            parting[clouds] = nil
            cs.EngineObject.Destroy(clouds)
        end)
    end, cs.ResourceLoadMethod.Sync)
    -- Only now, as the clouds take a moment to come.
    cs.ExploreFogGridRender.Instance:ChangeFogState(number, place, THIN)
    cs.TimerManager.Instance:AddTimer(THINNING, function() cs.ExploreFogGridRender.Instance:ChangeFogState(number, place, GONE) end)
end

return exploring
