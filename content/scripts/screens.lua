-- Opens screens from their templates and keeps them in shape.
--
-- A template covers the window and is drawn for one whose shorter side has 1080 units. Where a part goes in a window that is wider than
-- high, an empty part beside it tells that is called like it with ".wide".

local LuaHelper = cs.LuaHelper
local texts = require "texts"

local screens = {}
local Screen = {}
Screen.__index = Screen

local opened = {} -- the latest one last
local layers = {}
local wide -- whether the window is wider than high
local width, height -- of the root canvas

-- Screens lie on one of these layers.
screens.SCREEN, screens.BAR = 100, 1000

local function placeOf(part)
    return { part.AnchorMin, part.AnchorMax, part.Pivot, part.AnchoredPosition, part.SizeDelta }
end

local function place(part, where)
    part.AnchorMin, part.AnchorMax, part.Pivot, part.AnchoredPosition, part.SizeDelta = table.unpack(where)
end

-- Finds the parts that go elsewhere in a wide window.
local function findPlaces(root)
    local places = {}
    for i = root.ChildCount - 1, 0, -1 do
        local other = root:GetChild(i)
        local name = other.Name:match("^(.+)%.wide$")
        local part = name and root:Find(name)
        if part then
            places[#places + 1] = { part = part, tall = placeOf(part), wide = placeOf(other) }
            cs.EngineObject.Destroy(other.GameObject)
        end
    end
    return places
end

local function layer(order)
    if not layers[order] then layers[order] = LuaHelper.CreateUILayerRoot("Layer" .. order, order) end
    return layers[order].Transform
end

-- Opens a template on a layer and gives its screen.
function screens.open(template, order)
    local screen = setmetatable({ loader = cs.ResourceLoader.Create() }, Screen)
    screen.loader:LoadGameObject(template, function(object) screen.object = object end, cs.ResourceLoadMethod.Sync)
    if not screen.object then error("the screen " .. template .. " is missing") end
    screen.root = screen.object.Transform
    screen.root:SetParent(layer(order or screens.SCREEN), false)
    screen.places = findPlaces(screen.root)
    texts.fill(screen.object)
    screen:fit()
    opened[#opened + 1] = screen
    return screen
end

-- The back key goes to the latest screen that has a way back.
function screens.back()
    for i = #opened, 1, -1 do
        if opened[i].onBack then return opened[i].onBack() end
    end
end

-- The player may change the window at any time.
function screens.update()
    local root = cs.UIRoot.Instance
    if wide ~= (cs.Screen.Width > cs.Screen.Height) then
        wide = not wide
        root:GetComponent(cs.CanvasScaler).ReferenceSize = wide and cs.Vector2(1920, 1080) or cs.Vector2(1080, 1920)
    end
    local size = root.Transform.Rect
    if size.width == width and size.height == height then return end
    width, height = size.width, size.height
    for _, screen in ipairs(opened) do screen:fit() end
end

function Screen:fit()
    for _, it in ipairs(self.places) do place(it.part, wide and it.wide or it.tall) end
    local background = self.root:Find "Background"
    if background then LuaHelper.UpdateBackgroundSize(background:GetComponent(cs.RawImage)) end
end

function Screen:close()
    for i, screen in ipairs(opened) do
        if screen == self then table.remove(opened, i) end
    end
    cs.EngineObject.Destroy(self.object)
    cs.ResourceLoader.Destroy(self.loader)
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

function Screen:onClick(path, handler)
    self:part(path, cs.Button).Clicked:Add(handler)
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
