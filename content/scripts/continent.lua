-- The whole land on one map: from the sky down to single houses. Cities and villages answer to a click with their names, and a flag leads
-- to the one that was touched last.

local LuaHelper = cs.LuaHelper
local texts = require "texts"

local MAP = 1
local NEAR, FAR = 500, 4000

local continent = { name = "continent", sign = "SignScroll", scene = "Continent", isQuiet = true }
local scenes = cs.SceneMgr.GetInstance()

-- The cell where the view begins, which another place may set.
continent.start = nil

local land, visit, camera, chosen

-- What a click means: the named place that is nearest to it. From far away a finger covers more land, and hides small places.
local function placeAt(cell, zoom)
    local found, nearest = nil, math.max(3, zoom / 250)
    for _, place in pairs(land.places) do
        local away = math.sqrt((place.x - cell.x) ^ 2 + (place.y - cell.y) ^ 2) - place.level
        if away < nearest and (zoom < FAR or place.kind == "city") then found, nearest = place, away end
    end
    return found
end

local function nameOf(what) return what.name[texts.language()] end

local function onClick(picked)
    local map = scenes:GetLODMapMgr()
    local place = placeAt(map:WorldPointToCell(picked.pos.x, picked.pos.z), map:GetZoom())
    if not place then return end
    chosen = place
    local alliance = land.alliances[land.provinces[place.province].alliance]
    visit:notice(nameOf(place), texts.get("continent_" .. place.kind, alliance and nameOf(alliance) or texts.get "continent_free"))
end

local function look(place, zoom)
    local map = scenes:GetLODMapMgr()
    map:StopDrag()
    map:SetZoom(zoom)
    map:CameraTranslationTo(map:CellPointToWorldPoint(place.x, place.y))
end

-- Each alliance's land in its colour, with one border around all of it.
local function colourLand()
    local territories = cs.MiniAreaMgr.GetInstance()
    for number, province in pairs(land.provinces) do
        local alliance = land.alliances[province.alliance]
        if alliance then
            local _, colour = cs.Color.TryParse(alliance.color)
            territories:SetAreaType(number, province.alliance, colour, true, false)
        end
    end
    territories:ApplyColorMap()
    territories:ApplyLineMap()
end

local function showTerritories()
    local territories = cs.MiniAreaMgr.GetInstance()
    territories:HideDefaultColor(1)
    territories:SetMapInitCallback(colourLand)
    territories:InitMap(MAP)
end

-- Seen with the whole land, clouds would be nothing but specks.
local function onLevel(level) scenes:GetWorldScene():SetCloudLayerVisible(level < 3) end

local function begin()
    LuaHelper.AddListenSceneLODChanged(onLevel)
    chosen = continent.start or land.places[0]
    continent.start = nil
    look(chosen, NEAR)
    showTerritories()
end

local function addControls()
    visit:addControl("SignCastle", function() look(land.places[0], NEAR) end)
    visit:addControl("SignCompass", function() look(land.places[0], scenes:GetLODMapMgr():GetMaxZoom()) end)
    visit:addControl("SignFlag", function()
        local wilds = require "wilds"
        wilds.start = chosen
        visit:leave(wilds)
    end)
end

-- The curtain rises when all that is in view has come.
function continent.arrive(arrived)
    visit = arrived
    land = require "land"
    camera = LuaHelper.GetMainCamera()
    local near, far, view, clear = camera.Near, camera.Far, camera.FieldOfView, camera.ClearMode
    continent.restore = function() camera.Near, camera.Far, camera.FieldOfView, camera.ClearMode = near, far, view, clear end
    LuaHelper.SetLODSceneMode(true)
    LuaHelper.AddListenSceneClick(onClick)
    scenes:EnterScene(MAP, camera.GameObject, begin, function(succeeded)
        if succeeded then
            addControls()
        else
            visit:notice(texts.get "continent_title", texts.get "continent_missing")
        end
        visit:openCurtain()
    end, function(progress) visit:tellProgress(progress) end, false)
    return true
end

function continent.leave()
    LuaHelper.RemoveListenSceneClick(onClick)
    cs.MiniAreaMgr.GetInstance():Clear()
    scenes:ExitScene(true)
    LuaHelper.SetLODSceneMode(false)
    continent.restore()
end

return continent
