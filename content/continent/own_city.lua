-- A sign over the player's own city, which one wouldn't find from far away.

local ROOFS = 36 -- how high they are above the city's middle, in units of the screen

local ownCity = {}
local sign, place, from

local function update()
    local camera, map = cs.LuaHelper.GetMainCamera(), cs.SceneMgr.GetInstance():GetLODMapMgr()
    local at = camera:WorldToViewport(place)
    sign:show("Pin", map:GetZoom() >= from and at.z > 0)
    local width, height = sign.root.Rect.width + 2 * sign:aside(), sign.root.Rect.height
    sign:part("Pin").AnchoredPosition = cs.Vector2((at.x - 0.5) * width, (at.y - 0.5) * height + ROOFS)
end

-- Shows it from that distance on.
function ownCity.begin(visit, position, distance, onTouch)
    sign, place, from = visit:addPanel "OwnCitySign", position, distance
    sign.root:SetAsFirstSibling()
    sign:onClick("Pin/Medal", onTouch)
    cs.FrameUpdateManager.AddUpdate(nil, 0, update)
end

function ownCity.finish() cs.FrameUpdateManager.DelUpdate(update) end

return ownCity
