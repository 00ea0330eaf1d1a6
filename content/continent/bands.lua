-- Bandits without a home: their camps come and go in the land that is seen. Whoever touches one drives them away.

local AROUND = 45 -- cells from the middle of the view
local MOST = 5
local PAUSE = 1.5 -- seconds from one change to the next

local bands = {}
local places, spots, shown, waited, middle
local left -- where a band was driven away: the next one comes elsewhere

-- Places are listed by squares of the land, or each look around would go through all of them.
local function square(x, y) return y // AROUND * 1000 + x // AROUND end

local function isNear(spot) return math.max(math.abs(spot.x - middle.x), math.abs(spot.y - middle.y)) < AROUND end

local function come()
    local free = {}
    for y = middle.y - AROUND, middle.y + AROUND, AROUND do
        for x = middle.x - AROUND, middle.x + AROUND, AROUND do
            for _, spot in ipairs(spots[square(x, y)] or {}) do
                if not shown[spot] and spot ~= left and isNear(spot) then free[#free + 1] = spot end
            end
        end
    end
    if #free == 0 then return end
    local spot = free[math.random(#free)]
    shown[spot] = true
    places:ShowNode(spot.id, nil, 0)
end

local function go(spot)
    shown[spot] = nil
    places:RemoveNode(spot.id)
end

local function update(seconds)
    waited = waited + seconds
    if waited < PAUSE then return end
    waited = 0
    middle = cs.LuaHelper.GetCameraLookAt()
    local near = {}
    for spot in pairs(shown) do
        if isNear(spot) then near[#near + 1] = spot else go(spot) end
    end
    if #near < MOST then come() elseif math.random() < 0.3 then go(near[math.random(#near)]) end
end

function bands.begin()
    places = cs.LODMapBusinessMgr.GetInstance()
    spots, shown, waited = {}, {}, 0
    for id, place in pairs(places:GetNodeList()) do
        local at = square(place.CellX, place.CellY)
        spots[at] = spots[at] or {}
        table.insert(spots[at], { id = id, x = place.CellX, y = place.CellY })
    end
    cs.FrameUpdateManager.AddUpdate(nil, 0, update)
end

function bands.finish()
    if not places then return end
    cs.FrameUpdateManager.DelUpdate(update)
    places:RemoveAllNode()
    places = nil
end

-- Drives away the band whose camp is touched, if there is one. Of neighbours it is the nearest.
function bands.driveAway(cell, reach)
    local touched
    for spot in pairs(shown or {}) do
        local far = math.max(math.abs(spot.x - cell.x), math.abs(spot.y - cell.y))
        if far <= reach then touched, reach = spot, far end
    end
    if not touched then return false end
    go(touched)
    left = touched
    return true
end

return bands
