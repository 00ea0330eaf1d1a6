-- What floats over people and houses: plates with a sign and a name, bars, numbers, words and the lines of marches.

local player = require "player"
local texts = require "texts"

local HUD = cs.HUDUtility

-- Kinds of items and of floating texts, as the templates in hudsetting describe them.
local NAME, SIGN, BAR, RANK, SMALL_BAR, PLATE = 1, 2, 3, 4, 5, 10
local BLOW, GREAT_BLOW, HEALING, WORD = 1, 2, 3, 4
-- From a kind of number to those that are read from twice and from five times as far away.
local REACHES = { field = 8, fight = 4 }
local WIDE_FIGHT = 12 -- the same for a fight in a wide window, where all who fight are smaller

local CHECK = 0.2 -- seconds from one look at covered plates to the next
local LINE, WIDE = 42, 90 -- pixels of the reference screen: a line's height, and a plate's width without its name

local signs = {}
local layers = {} -- of each title
local words = {} -- of each title, by the kind of item that shows them
local bars = {} -- the kind of each title's bar
local areas = {} -- of each title with a plate: about how wide and high it is, in pixels of the reference screen
local reach, waited

local function picture(name) return cs.CAtlasMng.instance:SpriteNameToID("Hud" .. name) end

-- Chinese characters are twice as wide as others.
local function widthOf(text)
    local width = WIDE
    for _, letter in utf8.codes(text) do width = width + (letter < 0x2E80 and 15 or 30) end
    return width
end

-- What floats over heads is drawn from left to right, so names in Arabic or Hebrew are turned before.
local function write(title, kind, text)
    words[title] = words[title] or {}
    words[title][kind] = text
    local written = type(text) == "table" and text[texts.language()] or texts.get(text)
    if areas[title] and kind == NAME then areas[title].width = widthOf(written) end
    HUD.SetTitleItemInfo(title, kind, cs.BidiText.ToVisual(written), 0, 0, 0)
end

local function writeAll()
    for title, kinds in pairs(words) do
        for kind, text in pairs(kinds) do write(title, kind, text) end
    end
end

-- How much of the lesser plate another one covers, from 0 to 1.
local function cover(one, other)
    local width = (one.width + other.width) / 2 - math.abs(one.x - other.x)
    local height = math.min(one.y + one.height, other.y + other.height) - math.max(one.y, other.y)
    if width <= 0 or height <= 0 then return 0 end
    return math.min(1, width / math.min(one.width, other.width)) * height / math.min(one.height, other.height)
end

-- Names that lie on each other can't be read: the nearest one stays, and people's before places'. Who is shown keeps his plate a little longer
-- than he would get it back, or it would flicker.
local function makeRoom(seconds)
    waited = waited + seconds
    if waited < CHECK then return end
    waited = 0
    local camera, setting = cs.LuaHelper.GetMainCamera(), cs.HudSetting.Instance
    if not cs.alive(camera) then return end
    local scale = math.min(setting.m_fScreenScaleX, setting.m_fScreenScaleY)
    local seen, shown = {}, {}
    for title, area in pairs(areas) do
        local info = cs.HUDTitleRender.Instance:GetTitle(title)
        local at = info and camera:WorldToScreen(info.m_vPos)
        if at and at.z > 0 then
            area.x, area.y, area.away = at.x / scale, at.y / scale, at.z + (area.isPlace and 1e6 or 0)
            seen[#seen + 1] = area
        end
    end
    table.sort(seen, function(one, other) return one.away < other.away end)
    for _, area in ipairs(seen) do
        local isCovered = false
        for _, nearer in ipairs(shown) do isCovered = isCovered or cover(area, nearer) > (area.isHidden and 0.05 or 0.2) end
        if isCovered ~= area.isHidden then HUD.ShowTitle(area.title, not isCovered) end
        area.isHidden = isCovered
        if not isCovered then shown[#shown + 1] = area end
    end
end

-- A scene with people begins; close() must follow before it goes. Above a "fight" or a "field", which are seen from afar, numbers are larger.
function signs.open(from)
    reach, waited = REACHES[from] or 0, 0
    cs.FrameUpdateManager.AddUpdate(nil, 0, makeRoom)
    player.onLanguage.signs = writeAll
    HUD.HudInit()
    HUD.SetTroopLineAtlas(cs.CAtlasMng.instance:AtlasNameToID "HudLines")
end

-- Takes all plates away.
function signs.close()
    cs.FrameUpdateManager.DelUpdate(makeRoom)
    for title in pairs(layers) do HUD.ReleaseTitle(title) end
    layers, words, bars, areas, player.onLanguage.signs = {}, {}, {}, {}, nil
    HUD.HudDestroy()
end

-- A line with a sign and a name on a plate.
local function plate(title, line, name, look, isPlace)
    areas[title] = { title = title, width = 0, height = LINE * (look.rank and 2 or 1), isPlace = isPlace, isHidden = false }
    HUD.AddTitleLine(title, line, 6, 0, PLATE, picture(look.plate or "Plate"))
    HUD.AddTitleLineItem(title, line, SIGN)
    HUD.AddTitleLineItem(title, line, NAME)
    if look.sign then HUD.SetTitleItemInfo(title, SIGN, "", picture(look.sign), 0, 0) end
    write(title, NAME, name)
    if look.onClick then HUD.RegisterTitleClick(title, PLATE, look.onClick) end
end

-- Puts a plate over somebody, as high as told, and gives its number; without a name only his bar. A name is the key of a text, or has its words by
-- their languages. Of `look` all may be missing: `sign` and `plate` name pictures, `rank` is another name above the name, `life` from 0 to 1 has a bar
-- below it, which is small with `isSmall`, and `onClick` is called when a finger touches the plate.
function signs.name(target, height, name, look)
    look = look or {}
    local title = HUD.RegisterTitle(target, height, false, look.plate == "PlateOwn")
    if look.life then
        bars[title] = look.isSmall and SMALL_BAR or BAR
        HUD.AddTitleLine(title, 1, 0, 0, 0, 0)
        HUD.AddTitleLineItem(title, 1, bars[title])
        HUD.AddTitleBlood(title, bars[title], picture(look.bar or "BarGreen"), picture "BarBack", look.life)
    end
    if name then plate(title, 2, name, look) end
    if look.rank then
        HUD.AddTitleLine(title, 3, 4, 0, 0, 0)
        HUD.AddTitleLineItem(title, 3, RANK)
        write(title, RANK, look.rank)
    end
    -- Plates on different layers cover each other; on one layer their names would mix.
    layers[title] = cs.HUDTitleRender.Instance:GetEmptyTitleLayer(0, 0, 0)
    cs.HUDTitleRender.Instance:RefreshTitleLayer(title, layers[title])
    return title
end

-- Puts a plate over a place of the world. People's plates cover it.
function signs.place(position, name, look)
    local title = HUD.RegisterTitlePos(nil, position, 0, true, look.plate == "PlateOwn")
    plate(title, 1, name, look, true)
    layers[title] = 0
    return title
end

function signs.life(title, life) HUD.UpdateTitleBlood(title, bars[title], 0, life) end

function signs.remove(title)
    cs.HUDTitleRender.Instance:ReleaseTitleLayer(0, layers[title])
    layers[title], words[title], bars[title], areas[title] = nil, nil, nil, nil
    HUD.ReleaseTitle(title)
end

-- The two colours run from the digits' top to their foot.
local function number(target, kind, colours, text, toLeft)
    local isWideFight = reach == REACHES.fight and cs.Screen.Width > cs.Screen.Height
    HUD.HudNumberFloatText(target, kind + (isWideFight and WIDE_FIGHT or reach), colours .. text, false, false, 0, 0, 0, toLeft)
end

function signs.blow(target, points, toLeft) number(target, BLOW, "[2#255240110][2#255092030]", "-" .. points, toLeft) end

function signs.greatBlow(target, points) number(target, GREAT_BLOW, "[2#255250150][2#255040020]", "-" .. points .. "!", false) end

function signs.healing(target, points) number(target, HEALING, "[2#220255150][2#060200070]", "+" .. points, false) end

function signs.word(target, text) HUD.HudFloatText(target, WORD, text, false, false, 0, 0, 0, false) end

-- `height` is measured from the ground of the world.
function signs.say(object, text, height, seconds) HUD.ShowHudTalk(object, cs.BidiText.ToVisual(text), seconds or 0, height or 0) end

-- The way that is left for somebody on the march. Gives the line's number; its pieces have a length of their own.
local PIECE = 6.928203
function signs.way(from, to, foe)
    return cs.HUDLineRender.Instance:AddLine(from, to, math.max(1, math.floor((to - from).Length / PIECE)), picture(foe and "MarchFoe" or "March"), 1, true, false)
end

function signs.arrow(from, to) return cs.HUDLineRender.Instance:AddSlicedLine(from, to, picture "Arrow") end

function signs.moveArrow(line, from, to) cs.HUDLineRender.Instance:UpdateSlicedLine(line, from, to) end

function signs.removeLine(line) cs.HUDLineRender.Instance:RemoveLine(line) end

return signs
