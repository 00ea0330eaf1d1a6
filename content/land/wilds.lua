-- The land on which the game is played: woods, rivers and fields under one's feet. A touch names what lies there. Places are where they are
-- on the continent.

local LuaHelper = cs.LuaHelper
local camps = require "camps"
local guide = require "guide"
local holdings = require "holdings"
local march = require "march"
local player = require "player"
local ruin = require "ruin"
local signs = require "signs"
local texts = require "texts"

texts.add {
    wilds_title = { "The land", "城外", "นอกเมือง" },
    wilds_about = { "Woods, rivers, fields and mines, step by step.", "走遍森林、河流、田野与矿山。", "ป่า แม่น้ำ ทุ่งนา และเหมือง ทีละก้าว" },
    wilds_hint = { "Drag and zoom. Touch whatever you like.", "拖动、缩放，随意轻触。", "ลาก ย่อขยาย แล้วแตะอะไรก็ได้" },
    wilds_missing = { "Its map can't be read.", "无法读取地图。", "อ่านแผนที่ไม่ได้" },
    wilds_province = { "Land of {1}", "{1}领地", "แดน{1}" },
    wilds_sea = { "Water", "水域", "ผืนน้ำ" }, wilds_river = { "A river", "河流", "แม่น้ำ" }, wilds_road = { "A road", "道路", "ถนน" },
    wilds_mountain = { "Mountains", "群山", "ภูเขา" }, wilds_hill = { "A hill", "山丘", "เนินเขา" },
    wilds_green = { "Green land", "绿野", "ทุ่งเขียว" }, wilds_snow = { "Snow", "雪原", "หิมะ" }, wilds_sand = { "Sand", "沙地", "ทราย" },
    wilds_farm = { "A farm", "农场", "ไร่นา" }, wilds_mine = { "A mine", "矿山", "เหมือง" }, wilds_sawmill = { "A sawmill", "锯木厂", "โรงเลื่อย" }, wilds_camp = { "A bandits' camp", "强盗营地", "ค่ายโจร" },
    wilds_taken = { "You have taken this camp", "此营地已攻下", "ยึดค่ายนี้ไว้แล้ว" },
}

local MAP, ALL_LAYERS = "brimhold", 63
local NEAR = 130
local SHADOWS = 420 -- as far as one sees from above
local CHOSEN = 1 -- the highlight that pulses
local CELL_WIDTH, ROW_HEIGHT = 6.9282, 6
local WALLS = 22 -- beyond them nobody stands in a town
local SETTLING = 15 -- frames before the curtain rises, in which what is nearest finds its place

-- What stands on a cell, by the first numbers of the map's list; the look of its ground; and what else a cell may be.
local THINGS = { "farm", "mine", "sawmill", "camp" }
local LOOKS = { [0] = "green", "snow", "sand" }
local KINDS = { [1] = "mountain", [2] = "sea", [4] = "road", [5] = "hill", [6] = "sea", [8] = "river" }

-- Names float over cities that are so many cells away, and over villages that are nearer. Places are kept in squares of that size.
local CITIES_FROM, VILLAGES_FROM = 40, 20

local wilds = { name = "wilds", sign = "SignFlag", scene = "Wilds", tune = "WideLand" }
local map, drawing = cs.WorldMapManager, cs.RenderPipelineMgr
local land, visit, view, squares, plates, waited, settling, shadows
local post -- where the troop stands

-- Where the view begins, if another place has set it: at a place with its x and y, or as wilds.view() has given it.
wilds.start = nil

local function nameOf(what) return texts.pick(what.name) end

local function positionOf(place, height) return cs.Vector3((place.x + place.y % 2 / 2) * CELL_WIDTH, height or 0, place.y * ROW_HEIGHT) end

local function square(x, y) return y // CITIES_FROM * 100 + x // CITIES_FROM end

local function sortPlaces()
    local sorted = {}
    for _, place in pairs(land.places) do
        local at = square(place.x, place.y)
        sorted[at] = sorted[at] or {}
        table.insert(sorted[at], place)
    end
    return sorted
end

function wilds.view() return { target = view.Target, distance = view.Distance } end

local function cellInView()
    local cell = map.Instance:WorldPositionToHexPosition(view.Target)
    return map.Instance:GetOffsetPos(cell.x, cell.y)
end

-- Cells in a ring light up around a town, whose walls would hide its own.
local function addRing(shape, radius)
    for q = -radius, radius do
        for r = math.max(-radius, -q - radius), math.min(radius, radius - q) do
            if math.max(math.abs(q), math.abs(r), math.abs(q + r)) == radius then map.Instance:SetCityShapeCfg(shape, q, r) end
        end
    end
end

local function choose(q, r, shape, name, province)
    map.Instance:SetTileSelect(CHOSEN, q, r, shape, true)
    province = land.provinces[province]
    visit:notice(name, province and texts.get("wilds_province", nameOf(land.places[province.city])))
end

local function choosePlace(place)
    local cell = map.Instance:WorldPositionToHexPosition(positionOf(place))
    choose(cell.x, cell.y, place.kind ~= "city" and 0 or place.level < 4 and 2 or 3, nameOf(place), place.province)
end

local function placeAt(x, y)
    for _, place in ipairs(squares[square(x, y)] or {}) do
        if place.x == x and place.y == y then return place end
    end
end

-- Towers hide the ground behind them: a touch of them means the town, not what lies there.
local function townAt(point)
    local cell = map.Instance:WorldPositionToHexPosition(point)
    local at = map.Instance:GetOffsetPos(cell.x, cell.y)
    for _, place in ipairs(squares[square(at.x, at.y)] or {}) do
        local from = point - positionOf(place)
        local radius = place.level < 4 and 10 or 16
        if place.kind == "city" and math.abs(from.x) < radius and from.z > -radius and from.z < radius + 3 * place.level then return place end
    end
end

local function onClick(picked)
    local town = townAt(picked.pos)
    if town then return choosePlace(town) end
    local at = map.Instance:WorldPositionToHexPosition(picked.pos)
    local cell = map.Instance:GetFieldInfoByHex(at.x, at.y) -- of a city the middle
    if not cell then return end
    local place = placeAt(cell.Position.X, cell.Position.Z)
    if place then return choosePlace(place) end
    local thing = cell.protoList and cell.protoList.Count > 0 and THINGS[cell.protoList[0]]
    if thing == "camp" and camps.isTaken(cell.Position.Q, cell.Position.R) then thing = "taken" end
    choose(cell.Position.Q, cell.Position.R, 0, texts.get("wilds_" .. (thing or KINDS[cell.tileType] or LOOKS[cell.surfaceMap] or "green")), cell.idProvince)
end

local function showName(place)
    local isCity = place.kind == "city"
    if isCity then holdings.show(place, land, positionOf(place)) end
    local height = isCity and 9 + place.level * 3.5 or 4
    plates[place] = signs.place(positionOf(place, height), place.name, { sign = isCity and "Tower" or "Wheat", plate = isCity and "PlateOwn" or nil, onClick = function() choosePlace(place) end })
end

local function showNames()
    local middle = cellInView()
    local function isNear(place)
        return math.max(math.abs(place.x - middle.x), math.abs(place.y - middle.y)) < (place.kind == "city" and CITIES_FROM or VILLAGES_FROM)
    end
    for place, plate in pairs(plates) do
        if not isNear(place) then
            signs.remove(plate)
            holdings.hide(place)
            plates[place] = nil
        end
    end
    for y = middle.y - CITIES_FROM, middle.y + CITIES_FROM, CITIES_FROM do
        for x = middle.x - CITIES_FROM, middle.x + CITIES_FROM, CITIES_FROM do
            for _, place in ipairs(squares[square(x, y)] or {}) do
                if not plates[place] and isNear(place) then showName(place) end
            end
        end
    end
    holdings.refresh()
end

local function update(seconds)
    if settling > 0 then
        settling = settling - 1
        if settling == 0 then visit:openCurtain() end
    end
    waited = waited + seconds
    if waited < 0.4 then return end
    waited = 0
    showNames()
end

local function begin()
    holdings.begin()
    march.arrive(visit, view, post)
    ruin.arrive(visit, positionOf(land.places[0]))
    local hours = cs.GameObject.FindFirst(cs.DayTimes)
    visit:addControl("SignHours", function() hours:GoTo(1 - hours.Current) end)
    guide.mark(visit:addControl("SignScroll", function()
        local continent = require "continent"
        continent.start = { place = cellInView() }
        visit:leave(continent, player.hasSeen "gift") -- before that the steward shows the way home
    end), 202)
    showNames()
    cs.FrameUpdateManager.AddUpdate(nil, 0, update)
end

-- The curtain rises when all that is in view has come.
function wilds.arrive(arrived)
    visit, plates, waited, settling = arrived, {}, 0, SETTLING
    land = require "land"
    squares = sortPlaces()
    view = cs.GameObject.FindFirst(cs.ValleyCamera)
    shadows = drawing.Instance:GetShadowDistance()
    drawing.Instance:SetShadowDistance(SHADOWS)
    signs.open()
    LuaHelper.SetLODSceneMode(false)
    LuaHelper.AddListenSceneClick(onClick)
    map.Instance:OnEnter(MAP, function()
        post = march.findPost(positionOf(land.places[0]), WALLS)
        local start = wilds.start or {}
        wilds.start = nil
        if start.target then
            view:StandAt(start.target, start.distance, false)
        else
            view:StandAt(start.place and positionOf(start.place) or post.from, NEAR)
            post.isInView = not start.place
        end
        map.Instance:SetLocation()
    end, function(succeeded)
        if succeeded then return begin() end
        visit:raiseCurtain()
        visit:notice(texts.get "wilds_title", texts.get "wilds_missing")
    end, ALL_LAYERS)
    addRing(2, 2)
    addRing(3, 3)
    return true
end

function wilds.leave()
    cs.FrameUpdateManager.DelUpdate(update)
    LuaHelper.RemoveListenSceneClick(onClick)
    march.leave()
    ruin.leave()
    holdings.finish()
    signs.close()
    map.Instance:OnExit()
end

function wilds.restore() drawing.Instance:SetShadowDistance(shadows) end

return wilds
