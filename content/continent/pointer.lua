-- Points at a button: all else grows dark, and a hole closes around it. The first touch ends it, wherever it lands, and still counts there.

local screens = require "screens"

local pointer = {}
local screen, hole

local function update() hole:DriveMaterialSlider() end

function pointer.finish()
    if not screen then return end
    cs.FrameUpdateManager.DelUpdate(update)
    screens.onShape.pointer = nil
    screen:close()
    screen = nil
end

function pointer.showAt(button)
    pointer.finish()
    screen = screens.open("FocusHole", screens.BAR + 1)
    screen.isPanel = false
    local canvas = cs.UIRoot.Instance.Canvas
    hole = cs.UIFocusMaterialCircular()
    hole:Init(canvas, screen:part("Dark", cs.Image).Material)
    hole:ResetMaterial()
    hole:SetOffetset(12)
    hole:SetSmoothTime(0.3)
    local area = button.Rect
    local function corner(x, y) return button:TransformPoint(cs.Vector3(x, y, 0)) end
    hole:InitCorners { corner(area.XMin, area.YMin), corner(area.XMin, area.YMax), corner(area.XMax, area.YMax), corner(area.XMax, area.YMin) }
    hole:CalculateDistance()
    hole:InitMaterialCenter()
    hole:InitMaterialSlider()
    cs.FrameUpdateManager.AddUpdate(nil, 0, update)
    screens.onShape.pointer = pointer.finish -- the button goes elsewhere
    screen:onClick("Dark", pointer.finish)
end

return pointer
