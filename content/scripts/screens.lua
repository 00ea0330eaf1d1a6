-- Opens screens from their templates.
--
-- A template is drawn for 1080 x 1920 units. In a taller window it gets more height; in a wider one it keeps to the middle.

local LuaHelper = cs.LuaHelper
local sounds = require "sounds"

local screens = {}
local Screen = {}
Screen.__index = Screen

local opened = {} -- the latest one last
local layers = {}

-- Screens lie on one of these layers.
screens.SCREEN, screens.BAR, screens.SHEET, screens.ALERT = 100, 1000, 1020, 27000

local function layer(order)
    if not layers[order] then layers[order] = LuaHelper.CreateUILayerRoot("Layer" .. order, order) end
    return layers[order].Transform
end

-- Opens a template on a layer, or as a part of another screen, and gives its screen.
function screens.open(template, place)
    local screen = setmetatable({ template = template, loader = cs.ResourceLoader.Create() }, Screen)
    screen.loader:LoadGameObject(template, function(object) screen.object = object end, cs.ResourceLoadMethod.Sync)
    if not screen.object then error("the screen " .. template .. " is missing") end
    screen.root = screen.object.Transform
    screen.root:SetParent(type(place) == "userdata" and place or layer(place or screens.SCREEN), false)
    opened[#opened + 1] = screen
    screen.order = type(place) == "number" and place or screens.SCREEN
    screen.isPanel = screen.order > screens.BAR
    if screen.isPanel then sounds.play "PanelOpens" end
    LuaHelper.OnOpenUI(0, template)
    return screen
end

local function forget(screen)
    for i, other in ipairs(opened) do
        if other == screen then return table.remove(opened, i) end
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

function Screen:close()
    forget(self)
    if self.isPanel then sounds.play "PanelCloses" end
    cs.EngineObject.Destroy(self.object)
    cs.ResourceLoader.Destroy(self.loader)
    LuaHelper.OnCloseUI(0, self.template)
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
