-- Opens screens from their templates.
--
-- A template is drawn for 1080 x 1920 units. In a taller window it gets more height; in a wider one it keeps to the middle. In a low window,
-- where that would make its words too small to read, it grows and gets less height.

local LuaHelper = cs.LuaHelper
local sounds = require "sounds"

local screens = {}
local Screen = {}
Screen.__index = Screen

local COLUMN = 1080
local SMALLEST, LEGIBLE = 24, 12 -- units that small words have, and pixels that they need

-- How high screens must at least be, in units, that don't do with three quarters of the usual height.
local TALL = { PlayerPanel = 1500, ShopPanel = 1230 }

-- Functions that are called when the window has got another shape, by names of their own.
screens.onShape = {}

local REST = 0.4 -- seconds
local BEYOND = 6000 -- a wide window shows more than the column of screens

local mayGrow = false
local resting = {} -- what keeps touches off, and until when
local pixels -- that a unit had when all was fitted
local opened = {} -- the latest one last
local layers = {}

-- Screens lie on one of these layers. The steward speaks above all but questions.
screens.SCREEN, screens.BAR, screens.SHEET, screens.ALERT, screens.QUESTION = 100, 1000, 1020, 27000, 28500

local function layer(order)
    if not layers[order] then layers[order] = LuaHelper.CreateUILayerRoot("Layer" .. order, order) end
    return layers[order].Transform
end

-- How many times its usual size something should have, so that one can read it and it isn't wider than the window.
function screens.growth()
    if not mayGrow then return 1 end
    local root = cs.UIRoot.Instance
    return math.max(1, math.min(LEGIBLE / SMALLEST / root.Canvas.ScaleFactor, root.Transform.Rect.width / COLUMN))
end

-- Screens that keep to the column grow around its middle, and always reach from the upper to the lower edge.
function Screen:fit()
    if not self.isColumn then return end
    local height = cs.UIRoot.Instance.Transform.Rect.height
    self.growth = math.min(screens.growth(), math.max(1, height / (TALL[self.template] or 0)))
    self.root.LocalScale = cs.Vector3(self.growth, self.growth, 1)
    self.root.SizeDelta = cs.Vector2(0, height / self.growth - height)
    for _, place in ipairs(self.places) do place() end
end

-- Calls a function now, and again whenever the screen has got another size.
function Screen:whenFitted(place)
    self.places[#self.places + 1] = place
    place()
end

-- How high a view is that ends in the middle of a row, so that one sees that there are more.
local function cut(height, rows)
    local best = 0
    for i = 1, rows.ChildCount - 1 do
        local middle = -rows:GetChild(i).LocalPosition.y
        if middle <= height then best = math.max(best, middle) end
    end
    return best > 0 and best or height
end

-- A panel that reaches as high as the window lets it gets only as high as its scrolled rows need.
function Screen:wrap(panel, view)
    panel, view = self:part(panel), self:part(view)
    local size, place = panel.SizeDelta, panel.AnchoredPosition
    self:whenFitted(function()
        panel.SizeDelta = size
        local rows = view:Find "Rows"
        cs.LayoutRebuilder.RebuildNow(rows)
        local room = view.Rect.height
        local spare = room - (rows.Rect.height <= room and rows.Rect.height or cut(room, rows))
        panel.SizeDelta = cs.Vector2(size.x, size.y - spare)
        panel.AnchoredPosition = cs.Vector2(place.x, place.y - spare * panel.Pivot.y)
    end)
end

-- How far it is from the column's edge to the window's, in units of the screen.
function Screen:aside()
    return (cs.UIRoot.Instance.Transform.Rect.width / self.growth - COLUMN) / 2
end

local function fitAll()
    pixels = cs.UIRoot.Instance.Canvas.ScaleFactor
    for _, screen in ipairs(opened) do screen:fit() end
    for _, fit in pairs(screens.onShape) do fit() end
end

cs.UIRoot.Instance:AddScreenSizeChangedCallback(fitAll)

-- What has just appeared takes no touch for a moment: the second one of a quick finger was meant for what was there before.
local function rest(part, margin)
    local cover = cs.GameObject "TouchRest"
    local rect = cover:AddComponent(cs.RectTransform)
    rect:SetParent(part, false)
    rect.AnchorMin, rect.AnchorMax, rect.SizeDelta = cs.Vector2(0, 0), cs.Vector2(1, 1), cs.Vector2(margin, 0)
    cover:AddComponent(cs.LayoutElement).IgnoreLayout = true
    cover:AddComponent(cs.Image).Color = cs.Color(0, 0, 0, 0)
    cover:AddComponent(cs.Button) -- else whatever holds the part would be clicked
    resting[cover] = false
end

local function wake()
    local now = cs.Time.UnscaledTime
    for cover, ends in pairs(resting) do
        if not ends then
            resting[cover] = now + REST -- from when it is first seen, however long it took to make
        elseif now >= ends or not cs.alive(cover) then
            resting[cover] = nil
            cs.EngineObject.Destroy(cover)
        end
    end
end

-- A window that only becomes larger keeps its size in units, and nobody hears of it.
function screens.update()
    if cs.UIRoot.Instance.Canvas.ScaleFactor ~= pixels then fitAll() end
    wake()
end

-- Over a place screens may grow. Those that bring a ground of their own, as the login does, need the whole height for what stands on it.
function screens.setGrowing(may)
    mayGrow = may
    fitAll()
end

-- The scripts end.
function screens.dispose() cs.UIRoot.Instance:RemoveScreenSizeChangedCallback(fitAll) end

-- Opens a template on a layer, or as a part of another screen, and gives its screen.
function screens.open(template, place)
    local screen = setmetatable({ template = template, loader = cs.ResourceLoader.Create(), places = {} }, Screen)
    screen.loader:LoadGameObject(template, function(object) screen.object = object end, cs.ResourceLoadMethod.Sync)
    if not screen.object then error("the screen " .. template .. " is missing") end
    screen.root = screen.object.Transform
    screen.root:SetParent(type(place) == "userdata" and place or layer(place or screens.SCREEN), false)
    opened[#opened + 1] = screen
    screen.order = type(place) == "number" and place or screens.SCREEN
    screen.isPanel = screen.order > screens.BAR
    screen.isColumn = type(place) ~= "userdata" and cs.alive(screen.root:GetComponent(cs.OpenSafeAreaPanel))
    screen:fit()
    rest(screen.root, BEYOND)
    if screen.isPanel then sounds.play "PanelOpens" end
    LuaHelper.OnOpenUI(0, template)
    return screen
end

local function forget(screen)
    for i, other in ipairs(opened) do
        if other == screen then return table.remove(opened, i) end
    end
end

-- The panel that lies over the place, if one is open.
function screens.panel()
    for i = #opened, 1, -1 do
        if opened[i].isPanel then return opened[i] end
    end
end

-- The back key goes to the screen that lies over all others with a way back.
function screens.back()
    local top
    for _, screen in ipairs(opened) do
        if screen.onBack and (not top or screen.order >= top.order) then top = screen end
    end
    if top then top.onBack() end
end

-- Whoever wants to hear of it has set onClosed.
function Screen:close()
    forget(self)
    if self.isPanel then
        sounds.play "PanelCloses"
        rest(self.root.Parent, BEYOND) -- for what it has covered
    end
    cs.EngineObject.Destroy(self.object)
    cs.ResourceLoader.Destroy(self.loader)
    LuaHelper.OnCloseUI(0, self.template)
    if self.onClosed then self.onClosed() end
end

-- Lets a screen that was there before be the latest one.
function Screen:raise()
    table.insert(opened, forget(self))
end

-- A part by its path: the component of a class, or its transform.
function Screen:part(path, class)
    local part = self.root:Find(path) or error("there is no part " .. path)
    return class and part:GetComponent(class) or part
end

function Screen:write(path, text)
    self:part(path, cs.Text).text = text
end

function Screen:show(path, visible)
    self:part(path).GameObject:SetActive(visible)
end

-- Shows a part where something else was.
function Screen:appear(path)
    self:show(path, true)
    rest(self:part(path), 0)
end

function Screen:onClick(path, handler)
    self:part(path, cs.Button).Clicked:Add(handler)
end

-- Shows a part as soon as what lies behind the screen is blurred, which the screen's part "Behind" does.
function Screen:blurBehind(path)
    self:show(path, false)
    cs.UIBlurMgr.Instance:BlurUIMask(self:part("Behind", cs.OpenUIBlurMask), function()
        if cs.alive(self.object) then self:show(path, true) end
    end)
end

-- Makes one more row like the hidden first one, above the others if wanted.
function Screen:addRow(path)
    local rows = self:part(path)
    return LuaHelper.Instantiate(rows:GetChild(0).GameObject, rows).Transform
end

-- Removes all rows but the hidden first one.
function Screen:clearRows(path)
    local rows = self:part(path)
    for i = rows.ChildCount - 1, 1, -1 do cs.EngineObject.DestroyNow(rows:GetChild(i).GameObject) end
end

return screens
