-- What floats over people and houses: plates with a sign and a name, bars, numbers, words and the lines of marches.

local player = require "player"
local screens = require "screens"
local texts = require "texts"

local HUD = cs.HUDUtility

-- Kinds of items and their font, as the templates in hudsetting describe them, and about how large plates are, in pixels of the reference screen: a
-- line's height, a letter's width and the rest's. A wide window shows all from farther away, so what floats over it is smaller there.
local UPRIGHT = { name = 1, sign = 2, bar = 3, rank = 4, plate = 10, work = 9, frame = 13, font = 0, line = 42, letter = 15, rest = 90 }
local WIDE = { name = 6, sign = 7, bar = 5, rank = 8, plate = 11, work = 12, frame = 14, font = 2, line = 30, letter = 11, rest = 64 }
-- Kinds of floating texts.
local BLOW, GREAT_BLOW, HEALING, WORD = 1, 2, 3, 4
-- From a kind of number to those that are read from twice and from five times as far away.
local REACHES = { field = 8, fight = 4 }

-- Of numbers: how much each digit takes, what they take together, and how high they are, in pixels as the client draws them from the distance told.
local DIGIT, USUAL_DISTANCE = { step = 180, rest = 60, height = 260 }, 95 / 5.6
local BEGINNING = 1.25 -- how many times as wide as later a great one soon is
local BELOW_BAR, NARROW = 0.9, 0.25 -- parts of the window: its height without the bar above, and at each side where numbers fly inwards

local CHECK = 0.2 -- seconds from one look at covered plates to the next

local signs = {}
local titles = {} -- what floats, by the numbers that its owners know
local latest = 0 -- of these numbers
local great = {} -- the large numbers that are seen: where they come to rest, how wide half of each is, and since when
local reach, waited

local function isWide() return cs.Screen.Width > cs.Screen.Height end

local function scaled(curve, by)
    local result = cs.Curve()
    for i = 0, curve.KeyCount - 1 do
        local key = curve[i]
        result:AddKey(cs.CurveKey(key.time, key.value * by, key.inTangent * by, key.outTangent * by))
    end
    return result
end

-- In a wide window people are smaller, but the client draws numbers larger. Here they get the measure back that they have beside people in an
-- upright one.
local function fitNumbers()
    local setting = cs.HudSetting.Instance
    setting:Init() -- as they are written
    if not isWide() then return end
    local by = math.max(cs.Screen.Height / cs.Screen.Width, 9 / 16)
    for kind, look in pairs(setting.numberAttibuteDict) do
        look.OffsetY = look.OffsetY * by
        look.ScaleCurve, look.MoveCurveX, look.MoveCurveY = scaled(look.ScaleCurve, by), scaled(look.MoveCurveX, by), scaled(look.MoveCurveY, by)
        setting.numberAttibuteDict[kind] = look
    end
end

local function picture(name) return cs.CAtlasMng.instance:SpriteNameToID("Hud" .. name) end

-- Chinese characters are twice as wide as others.
local function widthOf(text, kinds)
    local width = kinds.rest
    for _, letter in utf8.codes(text) do width = width + kinds.letter * (letter < 0x2E80 and 1 or 2) end
    return width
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
    for _, title in pairs(titles) do
        local info = title.name and cs.HUDTitleRender.Instance:GetTitle(title.id)
        local at = info and camera:WorldToScreen(info.m_vPos)
        if at and at.z > 0 then
            title.x, title.y, title.away = at.x / scale, at.y / scale, at.z + (title.place and 1e6 or 0)
            seen[#seen + 1] = title
        end
    end
    table.sort(seen, function(one, other) return one.away < other.away end)
    for _, title in ipairs(seen) do
        local isCovered = false
        for _, nearer in ipairs(shown) do isCovered = isCovered or cover(title, nearer) > (title.isHidden and 0.05 or 0.2) end
        if isCovered ~= title.isHidden then HUD.ShowTitle(title.id, not isCovered) end
        title.isHidden = isCovered
        if not isCovered then shown[#shown + 1] = title end
    end
end

-- What floats over heads is drawn from left to right, so names in Arabic or Hebrew are turned before.
local function write(title, kind, words)
    local text = type(words) == "table" and texts.pick(words) or texts.get(words)
    HUD.SetTitleItemInfo(title.id, title.kinds[kind], cs.BidiText.ToVisual(text), 0, 0, title.kinds.font)
    return text
end

-- A line with a sign and a name on a plate.
local function addPlate(title, line)
    local id, kinds, look = title.id, title.kinds, title.look
    HUD.AddTitleLine(id, line, 6, 0, kinds.plate, picture(look.plate or "Plate"))
    HUD.AddTitleLineItem(id, line, kinds.sign)
    HUD.AddTitleLineItem(id, line, kinds.name)
    if look.sign then HUD.SetTitleItemInfo(id, kinds.sign, "", picture(look.sign), 0, 0) end
    title.width = widthOf(write(title, "name", title.name), kinds)
    title.height = kinds.line * (look.rank and 2 or 1)
    if look.onClick then HUD.RegisterTitleClick(id, kinds.plate, look.onClick) end
end

-- What grows over a building is seen from farther away than people's bars.
local function barOf(title) return title.kinds[title.look.isWork and "work" or "bar"] end

local function show(title)
    local look = title.look
    local isOwn = look.plate == "PlateOwn"
    title.kinds, title.isHidden = isWide() and WIDE or UPRIGHT, false
    if title.place then
        title.id = HUD.RegisterTitlePos(nil, title.place, 0, true, isOwn)
        return addPlate(title, 1)
    end
    local id = HUD.RegisterTitle(title.target, title.above, false, isOwn)
    title.id = id
    if title.life then
        HUD.AddTitleLine(id, 1, 0, 0, look.isWork and title.kinds.frame or 0, look.isWork and picture "BarBack" or 0)
        HUD.AddTitleLineItem(id, 1, barOf(title))
        HUD.AddTitleBlood(id, barOf(title), picture(look.bar or "BarGreen"), picture "BarBack", title.life)
    end
    if title.name then addPlate(title, 2) end
    if look.rank then
        HUD.AddTitleLine(id, 3, 4, 0, 0, 0)
        HUD.AddTitleLineItem(id, 3, title.kinds.rank)
        write(title, "rank", look.rank)
    end
    -- Plates on different layers cover each other; on one layer their names would mix.
    title.layer = title.layer or cs.HUDTitleRender.Instance:GetEmptyTitleLayer(0, 0, 0)
    cs.HUDTitleRender.Instance:RefreshTitleLayer(id, title.layer)
end

local function add(title)
    latest = latest + 1
    titles[latest] = title
    show(title)
    return latest
end

-- In another language, or a window of another shape.
local function showAnew()
    fitNumbers()
    for _, title in pairs(titles) do
        HUD.ReleaseTitle(title.id)
        show(title)
    end
    waited = CHECK
end

-- A scene with people begins; close() must follow before it goes. Above a "fight" or a "field", which are seen from afar, numbers are larger.
function signs.open(from)
    reach, waited = REACHES[from] or 0, 0
    cs.FrameUpdateManager.AddUpdate(nil, 0, makeRoom)
    player.onLanguage.signs, screens.onShape.signs = showAnew, showAnew
    HUD.HudInit()
    fitNumbers()
    HUD.SetTroopLineAtlas(cs.CAtlasMng.instance:AtlasNameToID "HudLines")
end

-- Takes all plates away.
function signs.close()
    cs.FrameUpdateManager.DelUpdate(makeRoom)
    for _, title in pairs(titles) do HUD.ReleaseTitle(title.id) end
    titles, great, player.onLanguage.signs, screens.onShape.signs = {}, {}, nil, nil
    HUD.HudDestroy()
end

-- Puts a plate over somebody, as high as told, and gives its number; without a name only his bar. A name is the key of a text, or has its words by
-- their languages. Of `look` all may be missing: `sign` and `plate` name pictures, `rank` is another name above the name, `life` from 0 to 1 has a bar
-- below it, a large one in a frame if that `isWork`, and `onClick` is called when a finger touches the plate.
function signs.name(target, height, name, look)
    look = look or {}
    return add { target = target, above = height, name = name, look = look, life = look.life }
end

-- Puts a plate over a place of the world. People's plates cover it.
function signs.place(position, name, look) return add { place = position, name = name, look = look } end

function signs.life(number, life)
    local title = titles[number]
    if not title then return end
    title.life = life
    HUD.UpdateTitleBlood(title.id, barOf(title), 0, life)
end

function signs.remove(number)
    local title = titles[number]
    if not title then return end
    titles[number] = nil
    if title.layer then cs.HUDTitleRender.Instance:ReleaseTitleLayer(0, title.layer) end
    HUD.ReleaseTitle(title.id)
end

-- The two colours run from the digits' top to their foot.
local function number(target, kind, colours, text, toLeft)
    HUD.HudNumberFloatText(target, kind + reach, colours .. text, false, false, 0, 0, 0, toLeft)
end

-- Where a number that rises from there can be read: inside the window, and not on another great one. Those are above each other while there is room.
-- Who isn't in view has none: it would hang over somebody else.
local function findRoom(from, kind, length)
    local camera, setting, now = cs.LuaHelper.GetMainCamera(), cs.HudSetting.Instance, cs.Time.GameTime
    local at = camera:WorldToScreen(from)
    if at.z <= 0 or at.x < 0 or at.x > cs.Screen.Width or at.y < 0 or at.y > cs.Screen.Height then return end
    local look = setting.numberAttibuteDict[kind]
    local near = USUAL_DISTANCE / (from - camera.Transform.Position).Length
    local size = near * math.min(setting.m_fScreenScaleX, setting.m_fScreenScaleY) * look.ScaleCurve:Evaluate(look.m_fDurationTime / 2)
    local function risen(time) return (look.OffsetY + look.MoveCurveY:Evaluate(time)) * setting.m_fScreenScaleY * near end
    local rise = risen(look.m_fDurationTime)
    local half, height = (length * DIGIT.step + DIGIT.rest) / 2 * size, DIGIT.height * size
    local edge = half * BEGINNING
    local x = math.max(edge, math.min(cs.Screen.Width - edge, at.x))
    local highest = cs.Screen.Height * BELOW_BAR - height * 1.5 -- a number stands above its place
    local lowest = math.min(at.y + rise, highest)

    local function evade(upwards)
        local y, other = lowest, nil
        repeat
            other = nil
            for one in pairs(great) do
                -- The older one has risen already, and the new one follows it.
                local ahead = risen(now - one.since) - risen(0)
                if math.abs(one.x - x) < one.half + half and y > one.y - height and y < one.y + ahead + height then
                    other, y = one, upwards and one.y + ahead + height or one.y - height
                end
            end
        until not other
        return y
    end

    for one in pairs(great) do
        if now - one.since > look.m_fDurationTime then great[one] = nil end
    end
    local y = evade(true)
    if y > highest then y = evade(false) end
    great[{ x = x, y = y, half = half, since = now }] = true
    return camera:ScreenToWorld(cs.Vector3(x, y - rise, at.z))
end

-- It flies to one side, but not out of the window.
function signs.blow(target, points, toLeft)
    local place = cs.LuaHelper.GetMainCamera():WorldToViewport(target.Position).x
    if place < NARROW then toLeft = false elseif place > 1 - NARROW then toLeft = true end
    number(target, BLOW, "[2#255240110][2#255092030]", "-" .. points, toLeft)
end

function signs.greatBlow(target, points)
    local kind, text = GREAT_BLOW + reach, "-" .. points .. "!"
    local place = findRoom(target.Position, kind, #text)
    if not place then return end
    cs.HudNumberRender.Instance:AddNumberFloatText(nil, place, kind, "[2#255250150][2#255040020]" .. text, false, false, 0, 0, 0, false)
end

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
