-- What floats over people and houses: plates with a sign and a name, bars, numbers, words and the lines of marches.

local player = require "player"
local texts = require "texts"

local HUD = cs.HUDUtility

-- Kinds of items and of floating texts, as the templates in hudsetting describe them.
local NAME, SIGN, BAR, RANK, PLATE = 1, 2, 3, 4, 10
local BLOW, GREAT_BLOW, HEALING, WORD = 1, 2, 3, 4

local signs = {}
local layers = {} -- of each title
local words = {} -- of each title, by the kind of item that shows them

local function picture(name) return cs.CAtlasMng.instance:SpriteNameToID("Hud" .. name) end

local function write(title, kind, text)
    words[title] = words[title] or {}
    words[title][kind] = text
    HUD.SetTitleItemInfo(title, kind, type(text) == "table" and text[texts.language()] or texts.get(text), 0, 0, 0)
end

local function writeAll()
    for title, kinds in pairs(words) do
        for kind, text in pairs(kinds) do write(title, kind, text) end
    end
end

-- A scene with people begins; close() must follow before it goes.
function signs.open()
    player.onLanguage.signs = writeAll
    HUD.HudInit()
    HUD.SetTroopLineAtlas(cs.CAtlasMng.instance:AtlasNameToID "HudLines")
end

-- Takes all plates away.
function signs.close()
    for title in pairs(layers) do HUD.ReleaseTitle(title) end
    layers, words, player.onLanguage.signs = {}, {}, nil
    HUD.HudDestroy()
end

-- A line with a sign and a name on a plate.
local function plate(title, line, name, look)
    HUD.AddTitleLine(title, line, 6, 0, PLATE, picture(look.plate or "Plate"))
    HUD.AddTitleLineItem(title, line, SIGN)
    HUD.AddTitleLineItem(title, line, NAME)
    if look.sign then HUD.SetTitleItemInfo(title, SIGN, "", picture(look.sign), 0, 0) end
    write(title, NAME, name)
    if look.onClick then HUD.RegisterTitleClick(title, PLATE, look.onClick) end
end

-- Puts a plate over somebody, as high as told, and gives its number; without a name only his bar. A name is the key of a text, or has its words by
-- their languages. Of `look` all may be missing: `sign` and `plate` name pictures, `rank` is another name above the name, `life` from 0 to 1 has a bar
-- below it, and `onClick` is called when a finger touches the plate.
function signs.name(target, height, name, look)
    look = look or {}
    local title = HUD.RegisterTitle(target, height, false, look.plate == "PlateOwn")
    if look.life then
        HUD.AddTitleLine(title, 1, 0, 0, 0, 0)
        HUD.AddTitleLineItem(title, 1, BAR)
        HUD.AddTitleBlood(title, BAR, picture(look.bar or "BarGreen"), picture "BarBack", look.life)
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
    plate(title, 1, name, look)
    layers[title] = 0
    return title
end

function signs.life(title, life) HUD.UpdateTitleBlood(title, BAR, 0, life) end

function signs.remove(title)
    cs.HUDTitleRender.Instance:ReleaseTitleLayer(0, layers[title])
    layers[title], words[title] = nil, nil
    HUD.ReleaseTitle(title)
end

-- The two colours run from the digits' top to their foot.
local function number(target, kind, colours, text, toLeft) HUD.HudNumberFloatText(target, kind, colours .. text, false, false, 0, 0, 0, toLeft) end

function signs.blow(target, points, toLeft) number(target, BLOW, "[2#255240110][2#255092030]", "-" .. points, toLeft) end

function signs.greatBlow(target, points) number(target, GREAT_BLOW, "[2#255250150][2#255040020]", "-" .. points .. "!", false) end

function signs.healing(target, points) number(target, HEALING, "[2#220255150][2#060200070]", "+" .. points, false) end

function signs.word(target, text) HUD.HudFloatText(target, WORD, text, false, false, 0, 0, 0, false) end

-- `height` is measured from the ground of the world.
function signs.say(object, text, height, seconds) HUD.ShowHudTalk(object, text, seconds or 0, height or 0) end

-- The way that is left for somebody on the march. Gives the line's number; its pieces have a length of their own.
local PIECE = 6.928203
function signs.way(from, to, foe)
    return cs.HUDLineRender.Instance:AddLine(from, to, math.max(1, math.floor((to - from).Length / PIECE)), picture(foe and "MarchFoe" or "March"), 1, true, false)
end

function signs.arrow(from, to) return cs.HUDLineRender.Instance:AddSlicedLine(from, to, picture "Arrow") end

function signs.moveArrow(line, from, to) cs.HUDLineRender.Instance:UpdateSlicedLine(line, from, to) end

function signs.removeLine(line) cs.HUDLineRender.Instance:RemoveLine(line) end

return signs
