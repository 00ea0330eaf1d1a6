-- The whole land on one map: from the sky down to single houses. Cities and villages answer to a click with their names, and a flag leads
-- to the one that was touched last.

local LuaHelper = cs.LuaHelper
local ashes = require "ashes"
local bands = require "bands"
local exploring = require "exploring"
local guide = require "guide"
local ownCity = require "own_city"
local player = require "player"
local pointer = require "pointer"
local texts = require "texts"
local whole = require "whole"

texts.add {
    continent_explored = { "The land of {1}", "{1}领地", "แดน{1}" },
    continent_discovered = { "The clouds part: you are the first to see it.", "云开雾散，您是第一个见到它的人。", "เมฆเปิดออก คุณคือคนแรกที่ได้เห็น" },
    continent_hidden = { "Unexplored land", "未探索之地", "แผ่นดินที่ยังไม่มีใครสำรวจ" },
    continent_far = { "Too far. Begin beside land that is known.", "太远了，请从已知之地的边缘开始。", "ไกลเกินไป เริ่มจากข้างแผ่นดินที่รู้จัก" },
    continent_press = { "Press Enter: the clouds part for {1} food.", "按回车键，花 {1} 粮食拨云见日。", "กด Enter เพื่อเปิดเมฆ ใช้เสบียง {1}" },
    continent_touch = { "Touch the clouds: they part for {1} food.", "轻触云雾，花 {1} 粮食拨云见日。", "แตะเมฆเพื่อเปิดทาง ใช้เสบียง {1}" },
    continent_band = { "Bandits", "流寇", "โจรเร่ร่อน" },
    continent_fled = { "They strike their tents and flee.", "他们拔营而逃。", "พวกมันเก็บเต็นท์แล้วหนีไป" },
    continent_armies = { "Who holds the land", "领地归属", "ใครครองแผ่นดิน" },
    continent_shares = { "Three alliances share it; the rest is free.", "三大同盟分据其间，其余为自由之地。", "สามพันธมิตรแบ่งกันครอง ที่เหลือเป็นอิสระ" },
}

local MAP = 1
local EDGE = 24 -- from the window's edge to the legend
local NEAR, FAR = 500, 4000
local FRONTIER = 2600 -- from where one sees a province and those around it
local LEAP = 2 -- times as near or as far: then other models of the land have to come first
local TENTS = 2 -- the first level of detail on which camps can't be seen any more

local continent = { name = "continent", sign = "SignScroll", scene = "Continent", tune = "WideLand" }
local scenes = cs.SceneMgr.GetInstance()

-- Where the view begins, if another place has set it: at a place with its x and y, or as continent.view() has given it.
continent.start = nil

local land, visit, camera, chosen, showsArmies, legend
local frontier -- the button that leads there, until it has been pointed at
local shown -- where the clouds lie to which it has led
local faced -- their province, as long as the view is as it has led there
local isAsking -- whether the realm decides on a province

-- What a click means: the named place that is nearest to it. From far away a finger covers more land, and hides small places.
local function placeAt(cell, zoom)
    local found, nearest = nil, math.max(3, zoom / 250)
    for _, place in pairs(land.places) do
        local away = math.sqrt((place.x - cell.x) ^ 2 + (place.y - cell.y) ^ 2) - place.level
        if away < nearest and (zoom < FAR or place.kind == "city") then found, nearest = place, away end
    end
    return found
end

local function nameOf(what) return texts.pick(what.name) end

local function seatOf(province)
    local found = land.provinces[province]
    return found and land.places[found.city]
end

local function explore(province)
    local seat = seatOf(province)
    if not exploring.isInReach(province) then
        visit:notice(texts.get "continent_hidden", texts.get "continent_far")
        -- Not while the steward points himself, nor for those who want to find all by themselves.
        if frontier and player.hasSeen "gift" and not player.hasSeen "alone" then pointer.showAt(frontier) end
        frontier = nil
        return
    end
    if isAsking then return end
    local middle = scenes:GetLODMapMgr():CellPointToWorldPoint(seat.x, seat.y)
    isAsking = true
    player.explore(province, function(isGranted)
        isAsking = false
        -- He may have left, or have come back meanwhile.
        if not isGranted or visit.hasLeft or not exploring.isHidden(province) then return end
        exploring.explore(province, middle)
        visit:notice(texts.get("continent_explored", nameOf(seat)), texts.get "continent_discovered")
    end)
end

local function choose(place)
    chosen = place
    local alliance = land.alliances[land.provinces[place.province].alliance]
    local holder = alliance and nameOf(alliance):gsub("^The ", "the ") or texts.get "continent_free" -- within a sentence
    visit:notice(nameOf(place), texts.get("continent_" .. place.kind, holder))
end

local function onClick(picked)
    local map = scenes:GetLODMapMgr()
    local cell = map:WorldPointToCell(picked.pos.x, picked.pos.z)
    local hidden = exploring.hiddenAt(cell)
    if hidden then return explore(hidden) end
    if map:GetCurLevelID() < TENTS and bands.driveAway(cell, math.max(2, map:GetZoom() / 400)) then
        return visit:notice(texts.get "continent_band", texts.get "continent_fled")
    end
    local place = placeAt(cell, map:GetZoom())
    if place then choose(place) end
end

local function look(place, zoom, point)
    faced = nil
    local map = scenes:GetLODMapMgr()
    map:StopDrag()
    map:SetZoom(zoom)
    whole.setBorder(zoom) -- that of a farther view would hold this one back
    map:CameraTranslationTo(point or map:CellPointToWorldPoint(place.x, place.y))
end

function continent.view()
    local map = scenes:GetLODMapMgr()
    return { place = chosen, zoom = map:GetZoom(), point = map:ScreenPointToMapPoint(cs.Screen.Width / 2, cs.Screen.Height / 2) }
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
local function onLevel(level)
    scenes:GetWorldScene():SetCloudLayerVisible(level < 3)
    ashes.onLevel(level)
end

local function begin()
    LuaHelper.AddListenSceneLODChanged(onLevel)
    local start = continent.start or {}
    continent.start = nil
    chosen = start.place or land.places[0]
    whole.begin(land)
    look(chosen, start.zoom or NEAR, start.point)
    showTerritories()
    exploring.begin()
    ashes.begin()
    bands.begin()
    local home = land.places[0]
    ownCity.begin(visit, scenes:GetLODMapMgr():CellPointToWorldPoint(home.x, home.y), FAR, function() choose(home) end)
end

-- Covers what is seen for a moment if the view is to change by much.
local function leap(zoom)
    local now = scenes:GetLODMapMgr():GetZoom()
    if math.max(zoom, now) > math.min(zoom, now) * LEAP then visit:blink() end
end

-- To the nearest land that can be explored. Whoever has only keys can't touch its clouds, and presses the button once more.
local function lookAtFrontier()
    local hasKeys = cs.EventSystem.Current.SteersWithKeys
    if hasKeys and faced and exploring.isHidden(faced) then return explore(faced) end
    local province = exploring.nearest(LuaHelper.GetCameraLookAt(), seatOf)
    if not province then return end
    local seat = seatOf(province)
    leap(FRONTIER)
    look(seat, FRONTIER)
    faced = province
    shown = scenes:GetLODMapMgr():CellPointToWorldPoint(seat.x, seat.y)
    visit:notice(texts.get "continent_hidden", texts.get(hasKeys and "continent_press" or "continent_touch", player.exploring))
end

-- The steward's arrow stays over the clouds while the player moves the land, and his words beside it. He is silent when they are out of sight.
function guide.words.part()
    if not shown then return "part" end
    local at = camera:WorldToViewport(shown)
    return math.max(math.abs(at.x - 0.5), math.abs(at.y - 0.5)) < 0.5 and "part" or nil, at.y, shown
end

-- Where the window has room for it beside the column of screens, it stands at the left edge and covers nothing of the land.
local function placeLegend()
    local panel, aside = legend:part "Panel", legend:aside()
    local width = panel.Rect.width
    panel.AnchoredPosition = cs.Vector2(aside > width and EDGE + (width - legend.root.Rect.width) / 2 - aside or 0, panel.AnchoredPosition.y)
end

local function addLegend()
    legend = visit:addPanel "AllianceLegend"
    legend:whenFitted(placeLegend)
    for _, alliance in ipairs(land.alliances) do
        local row = legend:addRow "Panel"
        local _, colour = cs.Color.TryParse(alliance.color)
        row:Find("Colour"):GetComponent(cs.Image).Color = colour
        row:Find("Name"):GetComponent(cs.Text).text = nameOf(alliance)
    end
end

-- Stripes in the owners' colours, and whose they are, until the button is pressed again.
local function switchArmies()
    local territories = cs.MiniAreaMgr.GetInstance()
    showsArmies = not showsArmies
    if not legend then addLegend() end
    legend:show("Panel", showsArmies)
    if not showsArmies then return territories:HideMiniAreaOccupy() end
    territories:ShowMiniAreaOccupy()
    visit:notice(texts.get "continent_armies", texts.get "continent_shares")
end

local function addControls()
    visit:addControl("SignCastle", function()
        leap(NEAR)
        look(land.places[0], NEAR)
    end)
    visit:addControl("SignCompass", function()
        leap(scenes:GetLODMapMgr():GetMaxZoom())
        faced = nil
        whole.show()
    end)
    frontier = visit:addControl("SignSun", lookAtFrontier)
    guide.mark(frontier, 221)
    visit:addControl("SignSword", switchArmies)
    visit:addControl("SignFlag", function()
        local wilds = require "wilds"
        wilds.start = { place = chosen }
        visit:leave(wilds, player.hasSeen "gift") -- before that the steward shows the way home
    end)
end

-- The curtain rises when all that is in view has come.
function continent.arrive(arrived)
    visit, showsArmies, legend = arrived, false, nil
    land = require "land"
    camera = LuaHelper.GetMainCamera()
    local near, far, view, clear = camera.Near, camera.Far, camera.FieldOfView, camera.ClearMode
    continent.restore = function() camera.Near, camera.Far, camera.FieldOfView, camera.ClearMode = near, far, view, clear end
    LuaHelper.SetLODSceneMode(true)
    LuaHelper.AddListenSceneClick(onClick)
    scenes:EnterScene(MAP, camera.GameObject, begin, function(succeeded)
        if succeeded then addControls() end
        visit:raiseCurtain()
        visit:notice(texts.get "continent_title", succeeded and texts.get("continent_hint", player.exploring) or texts.get "continent_missing")
    end, function(progress) visit:tellProgress(progress) end, true)
    return true
end

function continent.leave()
    LuaHelper.RemoveListenSceneClick(onClick)
    pointer.finish()
    ashes.finish()
    bands.finish()
    whole.finish()
    ownCity.finish()
    exploring.finish()
    cs.MiniAreaMgr.GetInstance():Clear()
    cs.MiniAreaMgr.GetInstance():ClearMap() -- its pictures of the whole land take much memory
    scenes:ExitScene(true)
    LuaHelper.SetLODSceneMode(false)
end

return continent
