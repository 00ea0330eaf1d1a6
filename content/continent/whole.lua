-- The whole continent in the window, whatever its shape: how far away the camera must be for that, and where it then looks.

local screens = require "screens"

local MARGIN, UNDER_BAR = 0.05, 0.14 -- shares of the window that stay free around the land, and above it
local MIDDLE_FROM = 0.35 -- of the greatest distance: from there on the view is led to the middle of the map

local whole = {}
local map, land
local side -- of the map, in tiles

-- The half of what is seen at a distance of 1, sideways and upwards.
local function sight(camera)
    local up = math.tan(math.rad(camera.FieldOfView / 2))
    return up * camera.Aspect, up
end

-- Places lie some tiles from the coast.
local function bounds()
    local west, east, south, north = side, 0, side, 0
    for _, place in pairs(land.places) do
        west, east = math.min(west, place.x), math.max(east, place.x)
        south, north = math.min(south, place.y), math.max(north, place.y)
    end
    local coast = side * 0.01
    return west - coast, east + coast, south - coast, north + coast
end

-- How far the camera must be from the map's middle to see all of the land, the near shore too, which looks broadest.
local function distance(camera)
    local slope = math.rad(camera.Transform.EulerAngles.x)
    local sin, cos = math.sin(slope), math.cos(slope)
    local across, up = sight(camera)
    local west, east, south, north = bounds()
    local aside = math.max(side / 2 - west, east - side / 2)
    south, north = side / 2 - south, north - side / 2
    local needed = aside / (across * (1 - 2 * MARGIN)) + south * cos
    needed = math.max(needed, south * (sin / (up * (1 - 2 * MARGIN)) + cos))
    needed = math.max(needed, north * (sin / (up * (1 - 2 * UNDER_BAR)) - cos))
    return needed * 10 -- a tile's width
end

local function fit() map:SetMaxZoom(distance(cs.LuaHelper.GetMainCamera())) end

-- The farther the view, the less it can leave the middle, so that the land never stands at the window's edge.
function whole.setBorder(zoom)
    local share = math.min(1, zoom / map:GetMaxZoom())
    local led = math.max(0, (share - MIDDLE_FROM) / (1 - MIDDLE_FROM))
    map:SetBoundaryCacheWidth(-led * side * 5)
end

local function update() whole.setBorder(map:GetZoom()) end

function whole.begin(continent)
    land, map = continent, cs.SceneMgr.GetInstance():GetLODMapMgr()
    local unexplored = require "unexplored" -- comes with the land, not with the scripts
    side = unexplored.side * unexplored.square
    fit()
    screens.onShape.continent = fit
    cs.FrameUpdateManager.AddUpdate(nil, 0, update)
end

function whole.finish()
    cs.FrameUpdateManager.DelUpdate(update)
    screens.onShape.continent = nil
end

function whole.show()
    map:StopDrag()
    map:SetZoom(map:GetMaxZoom())
    map:CameraTranslationToCenter()
end

return whole
