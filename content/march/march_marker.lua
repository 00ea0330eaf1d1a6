-- What leads to the troop on its way: a sign beside it, and one at the edge of the screen when it is out of view. A touch of either calls back.

-- From the window's edges to the sign's middle, in units. Above are bars, and at the right stand buttons.
local EDGE = { left = 110, right = 265, top = 420, bottom = 130 }

local marker = {}
local beside, beyond
local camera, troop, goal, turned

local function showBeside(isShown, foes)
    local tracker = beside.object:GetComponent(cs.UnitTrackerUI)
    beside.object:GetComponent(cs.CanvasGroup).BlocksRaycasts = isShown
    if isShown then tracker:SetTrackerModel(troop, foes) else tracker:SetCanvasGroupAlpha(0, false) end
end

function marker.open(visit, onTouch)
    beside, beyond = visit:addPanel "MarchMarker", visit:addPanel "MarchPointer"
    camera = cs.CameraMgr.Instance:GetCameraByType(cs.E_Camera_Def.SceneCamera)
    for _, screen in ipairs { beside, beyond } do
        screen.root:SetAsFirstSibling()
        screen:onClick("Icon", onTouch)
    end
end

-- The sign stands behind the troop. On a way down the screen that would be over its name, so there it stands at the troop's side.
local function clearName()
    if not cs.alive(goal) then return end
    local way = goal.Position - troop.Position
    local side = way.z >= 0 and 0 or way.x > 0 and -170 or 170 -- degrees, of which the tracker turns by half
    if side == turned then return end
    turned = side
    local tracker = beside.object:GetComponent(cs.UnitTrackerUI)
    tracker:SetRotation(side)
    tracker:ChangeTarget(goal) -- it glides there
end

-- Both are the transforms of troops.
function marker.follow(own, foes)
    troop, goal, turned = own, foes, nil
    showBeside(true, foes)
end

-- They have met: all that matters is to find them.
function marker.meet()
    if troop then showBeside(false) end
end

function marker.rest()
    beyond:show("Icon", false)
    troop = nil
end

function marker.update()
    if not troop then return end
    clearName()
    local at = camera:WorldToViewport(troop.Position)
    if at.z < 0 then at = cs.Vector3(1 - at.x, -1, 0) end -- behind the camera is below the window
    local isBeyond = at.x < 0 or at.x > 1 or at.y < 0 or at.y > 1
    beyond:show("Icon", isBeyond)
    if not isBeyond then return end
    -- From the middle of the window, in units of the screen.
    local width, height = beyond.root.Rect.width + 2 * beyond:aside(), beyond.root.Rect.height
    local x, y = (at.x - 0.5) * width, (at.y - 0.5) * height
    local icon = beyond:part "Icon"
    icon.AnchoredPosition = cs.Vector2(
        math.max(EDGE.left - width / 2, math.min(width / 2 - EDGE.right, x)), math.max(EDGE.bottom - height / 2, math.min(height / 2 - EDGE.top, y)))
    local way = cs.Vector2(x, y) - icon.AnchoredPosition
    icon:Find("Way").LocalEulerAngles = cs.Vector3(0, 0, math.deg(math.atan(way.y, way.x)))
end

function marker.close() beside, beyond, camera, troop, goal = nil, nil, nil, nil, nil end

return marker
