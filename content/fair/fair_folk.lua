-- The people of the realm, each on a podium that the player can turn, with a chart of what they are good at.

local screens = require "screens"
local texts = require "texts"

local GIFTS = { "strength", "craft", "wit", "song", "luck" } -- against the clock, the first one up
local FOLK = {
    { name = "herald", model = "Herald", gifts = { 0.45, 0.3, 0.8, 1, 0.6 } },
    { name = "miller", model = "Miller", gifts = { 0.9, 0.75, 0.5, 0.35, 0.95 } },
    { name = "weaver", model = "Weaver", gifts = { 0.35, 1, 0.85, 0.7, 0.5 } },
    { name = "farmer", model = "Farmer", gifts = { 0.8, 0.6, 0.55, 0.5, 0.7 } },
    { name = "forester", model = "Forester", gifts = { 1, 0.55, 0.7, 0.25, 0.4 } },
}
local RADIUS = 150
local DEGREES = -0.4 -- for each pixel of a drag

local folk = {}

-- Where a chart's value lies.
local function spoke(index)
    local angle = math.pi / 2 + (index - 1) * 2 * math.pi / #GIFTS
    return math.cos(angle) * RADIUS, math.sin(angle) * RADIUS
end

local function drawChart(page)
    local names = page:part "Gifts/Names"
    names:GetComponent(cs.UIArcAdaption):Adaption()
    for i, gift in ipairs(GIFTS) do
        local x, y = spoke(i)
        page:part("Gifts/Lines/Line" .. i - 1, cs.ImageLineDraw):DrawLineCrossByPos(0, 0, x, y, 2, 1)
        -- The names lie with the clock, the middle one up.
        local name = names:GetChild((2 + i - 1) % #GIFTS)
        name:Find("Label"):GetComponent(cs.Text).text = texts.get("fair_" .. gift)
        name:GetComponent(cs.UITips):SetTipsContext(texts.get("fair_" .. gift .. "_about"), texts.get("fair_" .. gift), "FairHero")
    end
end

function folk.open(place)
    local page = screens.open("FairFolkPage", place)
    local loader, view = page.loader, page:part("Stage/View", cs.RawImage)
    local stage, model, animator
    local shown = 1

    loader:LoadGameObject("FairStage", function(object) stage = object.Transform end, cs.ResourceLoadMethod.Sync)
    cs.LayoutRebuilder.RebuildNow(page.root)
    local size, scale = view.RectTransform.Rect, cs.UIRoot.Instance.Canvas.ScaleFactor
    local picture = cs.RenderTarget(math.ceil(size.width * scale), math.ceil(size.height * scale))
    stage:Find("Sway/Camera"):GetComponent(cs.Camera).TargetTexture = picture
    view.Texture = picture
    local turn = stage:Find "Turn"

    local function writePerson()
        page:write("Stage/Name/Label", texts.get("fair_" .. FOLK[shown].name))
        page:write("About", texts.get("fair_" .. FOLK[shown].name .. "_about"))
    end

    local function show(step)
        shown = (shown + step - 1) % #FOLK + 1
        local person = FOLK[shown]
        if model then cs.EngineObject.DestroyNow(model) end
        loader:LoadGameObject(person.model, function(object) model = object end, cs.ResourceLoadMethod.Sync)
        model.Transform:SetParent(turn, false)
        cs.UnityExtension.SetLayerRecursively(model, cs.Layers.UI3D)
        turn.LocalEulerAngles = cs.Vector3(0, 180, 0)
        animator = model:GetComponent(cs.Animator) or model:AddComponent(cs.Animator)
        loader:LoadAsset("FairFolkMoves", function(moves) animator.Controller = moves end, cs.ResourceLoadMethod.Sync)
        turn:GetComponent(cs.UIEquipmentPreview):UnBind()
        turn:GetComponent(cs.UIEquipmentPreview):PlayHorseIdle()
        writePerson()
        page:part("Gifts/Chart", cs.UIRadarImage):RefeshRadarGraph(person.gifts)
    end

    drawChart(page)
    page:onClick("Stage/Earlier", function() show(-1) end)
    page:onClick("Stage/Later", function() show(1) end)
    page:onClick("Wave", function() animator:SetTrigger "Wave" end)
    cs.DragListenerHelper.AddDrag(view, function(_, touch) turn:Rotate(cs.Vector3(0, touch.Delta.x * DEGREES, 0)) end)
    show(0)

    function page:writeAll()
        drawChart(page)
        writePerson()
    end

    function page:setShown(isShown) stage.GameObject:SetActive(isShown) end

    local close = page.close
    function page:close()
        cs.EngineObject.Destroy(stage.GameObject)
        cs.EngineObject.Destroy(picture)
        close(self)
    end
    return page
end

return folk
