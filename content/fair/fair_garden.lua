-- A window into the garden, lanterns to light, and a lock that nobody has opened for years.

local player = require "player"
local screens = require "screens"
local texts = require "texts"

local LAMPS = 7
local LIT, DARK, ROPE, ROPE_LIT = "#FFFFFF", "#58627E", "#4A5F8A", "#E8B95A"
-- What lies over the picture at each time of the day.
local TIMES = { { "evening", "#00000000" }, { "night", "#0B1240A0" }, { "dawn", "#FFD9A050" } }

local garden = {}

local function colour(text)
    local _, value = cs.Color.TryParse(text)
    return value
end

-- Calls opened() when it springs open. What lies behind it can be taken once.
local function openLock(opened)
    local panel = screens.open("FairLockPanel", screens.BAR + 100)
    if player.hasSeen "lock" then
        panel:write("Panel/About", texts.get "fair_lock_empty")
        panel:write("Panel/Close/Label", texts.get "fair_enough")
    end
    local fades, view = panel:part("Panel", cs.UIFadeInOut), panel:part("Panel/View", cs.RawImage)
    local puzzle
    panel.loader:LoadGameObject("FairRings", function(object) puzzle = object:GetComponent(cs.MiniGameTurnTable) end, cs.ResourceLoadMethod.Sync)
    puzzle.Transform:SetParent(cs.UI3DRoot.Instance:Get3DScene(), false)

    -- A picture with one pixel for each of the screen, so that touches need no other measure.
    local size = math.ceil(view.RectTransform.Rect.width * cs.UIRoot.Instance.Canvas.ScaleFactor)
    local picture, camera = cs.RenderTarget(size, size), cs.UI3DRoot.Instance:GetSpineCamera()
    camera.TargetTexture = picture
    camera.enabled = true
    view.Texture = picture
    puzzle:InitTurn(0, 0, size, true, cs.Screen.Width, cs.Screen.Height)

    local held = -1
    local function close()
        panel.onBack = nil
        fades:PlayFadeOut(function()
            camera.enabled = false
            camera.TargetTexture = nil
            cs.EngineObject.Destroy(puzzle.GameObject)
            cs.EngineObject.Destroy(picture)
            panel:close()
        end)
    end
    cs.ClickListenerHelper.AddPointerDown(view, function(_, touch) held = puzzle:PointerDown(touch) end, false, false)
    cs.DragListenerHelper.AddDrag(view, function(_, touch) puzzle:Drag(held, touch) end)
    cs.ClickListenerHelper.AddPointerUp(view, function()
        if held < 0 then return end
        if puzzle:EndDrag(held) == 2 and not player.hasSeen "lock" then
            panel:write("Panel/About", texts.get "fair_lock_open")
            panel:write("Panel/Close/Label", texts.get "fair_take")
            player.remember "lock"
            opened()
        end
        held = -1
    end)
    panel.onBack = close
    panel:onClick("Panel/Close", close)
    fades:PlayFadeIn(nil, false)
end

function garden.open(place)
    local page = screens.open("FairGardenPage", place)
    local lamps, lit = page:part "Lanterns/Lamps", {}

    local function drawRopes()
        for i = 0, LAMPS - 2 do
            page:part("Lanterns/Ropes/Rope" .. i, cs.Image).Color = colour(lit[i] and lit[i + 1] and ROPE_LIT or ROPE)
        end
    end

    lamps:GetComponent(cs.UIArcAdaption):Adaption()
    for i = 0, LAMPS - 1 do
        local lamp = lamps:GetChild(i)
        if i > 0 then
            local from, to = lamps:GetChild(i - 1).LocalPosition, lamp.LocalPosition
            page:part("Lanterns/Ropes/Rope" .. i - 1, cs.ImageLineDraw):DrawLineCrossByPos(from.x, from.y + 62, to.x, to.y + 62, 5, 1)
        end
        lamp:GetComponent(cs.Button).Clicked:Add(function()
            lit[i] = not lit[i]
            cs.Tweens.Color(lamp:Find("Paper"):GetComponent(cs.Image), colour(lit[i] and LIT or DARK), 0.4)
            cs.Tweens.Fade(lamp:Find("Glow"):GetComponent(cs.Image), lit[i] and 1 or 0, 0.4)
            drawRopes()
        end)
    end

    -- The string leads from the kite to somebody below the window.
    local kite = page:part("Window/Kite", cs.UIDrag)
    local function drawString()
        page:part("Window/String", cs.ImageLineDraw):DrawLineCross(page:part "Window/Hand", kite.Transform, 3, 1)
    end
    kite.onDrag = drawString
    drawString()

    local times = page:part("Tools/Light", cs.DropDownEx)
    function page:writeAll()
        local chosen = times.Value
        times:ClearOptions()
        for _, time in ipairs(TIMES) do times:AddOptions { texts.get("fair_" .. time[1]) } end
        times:SetSilently(chosen)
    end
    page:writeAll()
    times.ValueChanged:Add(function(index) cs.Tweens.Color(page:part("Window/Shape/Day", cs.Image), colour(TIMES[index + 1][2]), 0.8) end)

    local isNear, isLeft = false, true
    page:onClick("Tools/Near", function()
        isNear = not isNear
        page:part("Window/Pull/Way", cs.Image3DSimulate):Zoom(isNear)
        page:write("Tools/Near/Label", isNear and "－" or "＋")
    end)
    page:part("Tools", cs.UIMirrorGroup):Mirror(false)
    page:onClick("Tools/Swap", function()
        isLeft = not isLeft
        page:part("Tools", cs.UIMirrorGroup):Mirror(not isLeft)
    end)
    local function showLock()
        page:show("Lock/Sign", not player.hasSeen "lock")
        page:show("Lock/OpenSign", player.hasSeen "lock")
    end
    showLock()
    page:onClick("Lock", function() openLock(showLock) end)
    return page
end

return garden
