-- A ruin on the land, not far from the town. Whoever touches it goes down into its cellar.

local LuaHelper = cs.LuaHelper
local signs = require "signs"
local texts = require "texts"

texts.add { ruin_name = { "The old tower", "古塔废墟", "หอคอยเก่า" } }

local FROM_TOWN = cs.Vector3(-4.8, 0, -32) -- before its gate
local RADIUS, HEIGHT = 5, 6.5

local ruin = {}
local visit, loader, object, place

local function enter() visit:leave(require "cellar", true) end

local function onClick(touched)
    if (touched.pos - place).Length < RADIUS then enter() end
end

-- The land is there. The visit sees to the signs.
function ruin.arrive(arrived, town)
    visit, place, loader = arrived, town + FROM_TOWN, cs.ResourceLoader.Create()
    loader:LoadGameObject("CellarRuin", function(loaded) object = loaded end, cs.ResourceLoadMethod.Sync)
    object.Transform.Position = place
    signs.place(place + cs.Vector3(0, HEIGHT, 0), "ruin_name", { sign = "Flag", onClick = enter })
    LuaHelper.AddListenSceneClick(onClick)
end

function ruin.leave()
    if not loader then return end
    LuaHelper.RemoveListenSceneClick(onClick)
    cs.EngineObject.Destroy(object)
    cs.ResourceLoader.Destroy(loader)
    visit, loader, object = nil, nil, nil
end

return ruin
