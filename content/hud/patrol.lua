-- Four of the castle's guard walk down to the river and back, as long as somebody looks.

local signs = require "signs"
local texts = require "texts"
pcall(require, "yard") -- the same people drill there, and have their names from it

-- From the gate over the meadow, on the ground.
local WAY = { { -5.60, 3.91, 9.90 }, { -4.78, 3.84, 9.93 }, { -3.89, 3.59, 9.91 }, { -3.09, 3.20, 9.80 }, { -2.20, 2.74, 9.62 }, { -1.41, 2.27, 9.45 },
    { -0.57, 1.91, 9.24 }, { 0.27, 1.62, 9.02 }, { 1.03, 1.40, 8.77 }, { 1.84, 1.11, 8.43 }, { 2.57, 0.74, 8.02 } }
local PACE, APART, HEAD = 1.5, 2.6, 1.95 -- points of the way in a second, and between two of them

local patrol = {}
local walkers, loader, walked

local function point(index) return cs.Vector3(WAY[index][1], WAY[index][2], WAY[index][3]) end

-- A place between two points; beyond the ends the way leads back.
local function at(along)
    local last = #WAY - 1
    along = along % (2 * last)
    if along > last then along = 2 * last - along end
    local index = math.min(last, math.floor(along) + 1)
    return cs.Vector3.Lerp(point(index), point(index + 1), along - index + 1)
end

local function update(seconds)
    walked = walked + seconds * PACE
    for i, walker in ipairs(walkers) do
        local along = walked - i * APART
        local place = at(along)
        local ahead = at(along + 0.1) - place
        ahead.y = 0
        walker.Position = place
        walker.Rotation = cs.Quaternion.LookRotation(ahead)
    end
end

function patrol.start()
    loader, walkers, walked = cs.ResourceLoader.Create(), {}, 0
    local moves
    loader:LoadAsset("FolkMoves", function(asset) moves = asset end, cs.ResourceLoadMethod.Sync)
    for i = 1, 4 do
        loader:LoadGameObject("Herald", function(figure)
            local animator = figure:AddComponent(cs.Animator)
            animator.Controller = moves
            animator:SetFloat("Speed", PACE)
            walkers[i] = figure.Transform
            signs.name(walkers[i], HEAD, "yard_guard_" .. i, { sign = i == 1 and "Crown" or "Shield", plate = "PlateOwn",
                onClick = function() signs.say(figure, texts.get "yard_cheered", walkers[i].Position.y + HEAD + 1, 3) end })
        end, cs.ResourceLoadMethod.Sync)
    end
    cs.FrameUpdateManager.AddUpdate(nil, 0, update)
end

function patrol.stop()
    cs.FrameUpdateManager.DelUpdate(update)
    for _, walker in ipairs(walkers) do cs.EngineObject.Destroy(walker.GameObject) end
    cs.ResourceLoader.Destroy(loader)
    walkers, loader = nil, nil
end

return patrol
