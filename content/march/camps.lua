-- The bandits' camps. Where the guard has taken one, cold ashes lie instead of the tents, and its banner flies over them.

local player = require "player"

local COVERED = 2 -- the mark of a cell on which the map shows nothing of its own

local camps = {}
local map = cs.WorldMapManager
local loader
local ashes -- by the camps' numbers

-- The realm knows a camp by a number that stands for its cell.
function camps.number(q, r) return q * 65536 + r end

function camps.cell(number) return number // 65536, number % 65536 end

function camps.isTaken(q, r) return player.hasTaken(camps.number(q, r)) end

local function cover(number, isCovered)
    local q, r = camps.cell(number)
    map.Instance:SetTileStatus(q, r, 0, COVERED, isCovered)
    return q, r
end

local function refresh()
    local taken = {}
    for _, number in ipairs(player.get().taken) do
        taken[number] = true
        if not ashes[number] then
            local place = map.Instance:HexPositionToWorldPosition(cover(number, true))
            loader:LoadGameObject("TakenCamp", function(loaded) ashes[number] = loaded end, cs.ResourceLoadMethod.Sync)
            ashes[number].Transform.Position = place
        end
    end
    for number, left in pairs(ashes) do
        if not taken[number] then -- the bandits are back
            cs.EngineObject.Destroy(left)
            cover(number, false)
            ashes[number] = nil
        end
    end
end

-- The land is there.
function camps.arrive()
    loader, ashes = cs.ResourceLoader.Create(), {}
    refresh()
    player.onChange.camps = refresh
end

function camps.leave()
    if not loader then return end
    player.onChange.camps = nil
    for _, left in pairs(ashes) do cs.EngineObject.Destroy(left) end
    cs.ResourceLoader.Destroy(loader)
    loader = nil
end

return camps
