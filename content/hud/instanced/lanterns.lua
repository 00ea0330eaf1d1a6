-- The night of lanterns: everybody in the valley lets one fly, with a name and a wish on it. The nearer one comes, the more can be read.

local player = require "player"
local texts = require "texts"

texts.add {
    lanterns_title = { "The night of lanterns", "天灯之夜", "คืนโคมลอย" },
    lanterns_about = { "Names and wishes, high over the valley.", "每个人的名字与心愿，高悬山谷之上。", "ชื่อและคำอธิษฐานของทุกคน ลอยเหนือหุบเขา" },
    lanterns_hint = { "Come closer to read, or light your own.", "靠近看看大家的心愿，或点亮自己的天灯。", "เข้าไปใกล้เพื่ออ่านคำอธิษฐาน หรือจุดโคมของคุณเอง" },
    lanterns_own = { "Yours", "您的天灯", "โคมของคุณ" },
}

local NAMES = {
    { "Runa", "鲁娜", "รูนา" }, { "Sten", "斯滕", "สเตน" }, { "Mira", "米拉", "มีรา" }, { "Tam", "塔姆", "แทม" }, { "Olka", "奥尔卡", "โอลคา" },
    { "Ada", "艾达", "เอดา" }, { "Bram", "布拉姆", "บราม" }, { "Cora", "科拉", "โครา" }, { "Dorn", "多恩", "ดอร์น" }, { "Elva", "埃尔瓦", "เอลวา" },
    { "Finn", "芬恩", "ฟินน์" }, { "Greta", "格蕾塔", "เกรตา" }, { "Hale", "黑尔", "เฮล" }, { "Ida", "伊达", "อีดา" }, { "Jory", "乔里", "จอรี" },
    { "Kara", "卡拉", "คารา" }, { "Lorenz", "洛伦茨", "ลอเรนซ์" }, { "Nell", "内尔", "เนล" }, { "Odo", "奥多", "โอโด" }, { "Pia", "皮娅", "เพีย" },
    { "Rolf", "罗尔夫", "รอล์ฟ" }, { "Siri", "西丽", "ซีรี" }, { "Tove", "托薇", "โทเว" }, { "Ulf", "乌尔夫", "อูล์ฟ" }, { "Vera", "薇拉", "เวรา" },
}
local WISHES = {
    { "a mild winter", "冬天暖一点", "ฤดูหนาวที่อ่อนโยน" }, { "a good harvest", "好收成", "เก็บเกี่ยวได้ดี" }, { "a safe way home", "平安回家", "กลับบ้านปลอดภัย" },
    { "warm bread", "热面包", "ขนมปังอุ่นๆ" }, { "new boots", "一双新靴子", "รองเท้าบูตคู่ใหม่" }, { "a letter from the sea", "来自海边的信", "จดหมายจากทะเล" },
    { "fat sheep", "肥肥的羊", "แกะอ้วนๆ" }, { "one more dance", "再跳一支舞", "ขอเต้นอีกสักเพลง" }, { "peace at the bridge", "桥边太平", "ความสงบที่สะพาน" },
    { "a cradle by spring", "春天添个摇篮", "เปลเด็กก่อนฤดูใบไม้ผลิ" }, { "no more fences", "不再有围栏", "ไม่มีรั้วอีกต่อไป" }, { "a cat that hunts", "会抓老鼠的猫", "แมวที่จับหนูเก่ง" },
}
for i, row in ipairs(NAMES) do texts.add { ["lantern_name_" .. i] = row } end
for i, row in ipairs(WISHES) do texts.add { ["lantern_wish_" .. i] = row } end

local LAYERS, EACH, ROW = 24, 70, 10 -- lanterns that fly at one height, and move together
local TOP, PACE = 44, 0.42           -- they rise so high, by so much in a second
local LIT = 0.06                     -- the part of the way on which they grow at first, and vanish at last
local NAME_FAR, WISH_FAR = 46, 30
-- Half the width and height of a lantern, and of its name and both texts, whose middle is so far below the lantern's.
local PAPER, TEXTS = { width = 0.6, height = 0.8, below = 0 }, { { width = 1, height = 0.35, below = 1.2 }, { width = 1.9, height = 0.6, below = 1.45 } }
local LOOK, FADE = 0.3, 0.3          -- seconds between two looks at what can be read, and in which a text comes or goes
local VILLAGE = cs.Vector3(12, 4, -6)
local OWN_SIZE = 1.3
local PAPERS = { "LanternGold", "LanternRose", "LanternStraw" }

local lanterns = { name = "lanterns", sign = "SignLantern", scene = "LanternNight", isQuiet = true }
local loader, layers, papers, camera, time, waited, own, fading

local function sprite(name)
    if not papers[name] then loader:LoadAsset(name, function(found) papers[name] = found end, cs.ResourceLoadMethod.Sync) end
    return papers[name]
end

local function write(lantern)
    lantern.ui:SetText("Name", texts.get(lantern.nameKey))
    lantern.ui:SetText("Wish", texts.get(lantern.wishKey))
end

local function writeAll()
    for _, layer in ipairs(layers) do
        for _, lantern in ipairs(layer.lanterns) do write(lantern) end
    end
    if own then write(own) end
end

-- Name and wish are keys of texts.
local function light(paper, name, wish)
    local lantern = { nameKey = name, wishKey = wish, texts = 0, seen = 0 } -- how many of the two can be read, and are seen already
    loader:LoadGameObject("SkyLantern", function(object) lantern.object = object end, cs.ResourceLoadMethod.Sync)
    lantern.ui = lantern.object:GetComponent(cs.HudUI)
    local canvas = lantern.object:GetComponent(cs.HudCanvasRenderer)
    lantern.name, lantern.wish = canvas:GetHudComponent(cs.HudText, "Name"), canvas:GetHudComponent(cs.HudText, "Wish")
    lantern.ui:SetSprite("Paper", sprite(paper))
    write(lantern)
    return lantern
end

-- What lies behind the castle begins over its roofs: lanterns are drawn over all of the land.
local function floorAt(z) return z < 4 and 3 or 21 end

local function addLayer(number)
    local layer = { place = (number - 1) / LAYERS, object = cs.GameObject("Layer"), lanterns = {} }
    for i = 1, EACH do
        local lantern = light(PAPERS[math.random(#PAPERS)], "lantern_name_" .. math.random(#NAMES), "lantern_wish_" .. math.random(#WISHES))
        -- Each has a field of its own, so that few cover each other.
        lantern.x = ((i - 1) % ROW + math.random()) / ROW * 110 - 55
        lantern.z = ((i - 1) // ROW + math.random()) / (EACH // ROW) * 100 - 26
        if lantern.z < 2 and math.abs(lantern.x - VILLAGE.x) < 5 then lantern.z = lantern.z + 50 end -- the player's own flies there
        lantern.y = floorAt(lantern.z) + math.random() * 3
        lantern.object.Transform:SetParent(layer.object.Transform, false)
        lantern.object.Transform.LocalPosition = cs.Vector3(lantern.x, lantern.y, lantern.z)
        layer.lanterns[i] = lantern
    end
    layers[number] = layer
end

local function size(place) return math.min(1, place / LIT, (1 - place) / LIT) end

-- Whether nearer lanterns hide so many texts, or have their own there. Those that are seen stay a little longer than they would come back, or they
-- would flicker.
local function isCovered(lantern, count, nearer)
    local texts, room = TEXTS[count], (lantern.seen < count and 1.25 or 0.75) / lantern.far
    local width, height, v = texts.width * room, texts.height * room, lantern.v - texts.below / lantern.far
    local function meets(other, part)
        return math.abs(lantern.u - other.u) < width + part.width / other.far
            and math.abs(v - other.v + part.below / other.far) < height + part.height / other.far
    end
    for _, other in ipairs(nearer) do
        if meets(other, PAPER) or other.texts > 0 and meets(other, TEXTS[other.texts]) then return true end
    end
end

-- Texts that lie on each other can't be read, nor can those right before one's eyes. The nearest ones are written first, the player's own before all.
local function showTexts()
    local eye, width, height, near, nearer = camera.Transform.Position, cs.Screen.Width, cs.Screen.Height, {}, {}
    local pixel = 2 * math.tan(math.rad(camera.FieldOfView / 2)) / height -- of the world, from one unit away
    local widest = pixel * math.min(width, height) / 2
    local function isSeen(lantern, x, y, z, scale)
        local at = camera:WorldToScreen(cs.Vector3(x, y, z))
        lantern.u, lantern.v, lantern.far = at.x * pixel, at.y * pixel, at.z / scale
        return at.z > 0 and math.abs(at.x / width - 0.5) < 0.6 and math.abs(at.y / height - 0.5) < 0.75
    end
    if own and isSeen(own, own.x, own.y, VILLAGE.z, OWN_SIZE) then nearer[1] = own end
    for _, layer in ipairs(layers) do
        local scale = size(layer.place)
        for _, lantern in ipairs(layer.lanterns) do
            local x, y, z = lantern.x + layer.x, lantern.y + layer.y, lantern.z
            lantern.texts = 0
            if (x - eye.x) ^ 2 + (y - eye.y) ^ 2 + (z - eye.z) ^ 2 < (NAME_FAR * scale) ^ 2 and isSeen(lantern, x, y, z, scale) then
                near[#near + 1] = lantern
            elseif lantern.seen > 0 then
                fading[lantern] = true
            end
        end
    end
    table.sort(near, function(one, other) return one.far < other.far end)
    for _, lantern in ipairs(near) do
        local texts = lantern.far < WISH_FAR and 2 or 1
        while texts > 0 and (TEXTS[texts].width / lantern.far > widest or isCovered(lantern, texts, nearer)) do texts = texts - 1 end
        lantern.texts, nearer[#nearer + 1] = texts, lantern
        if texts ~= lantern.seen then fading[lantern] = true end
    end
end

local function paint(text, strength)
    local color = text.color
    color.a = math.max(0, math.min(1, strength))
    text.color = color
    text:SetShow(strength > 0)
end

-- The name comes before the wish, and goes after it.
local function fade(seconds)
    for lantern in pairs(fading) do
        local change = lantern.texts - lantern.seen
        lantern.seen = lantern.seen + math.max(-seconds / FADE, math.min(seconds / FADE, change))
        paint(lantern.name, lantern.seen)
        paint(lantern.wish, lantern.seen - 1)
        if lantern.seen == lantern.texts then fading[lantern] = nil end
    end
end

local function update(seconds)
    time = time + seconds
    for number, layer in ipairs(layers) do
        local wasSmall = size(layer.place) < 1
        layer.place = (layer.place + seconds * PACE / TOP) % 1
        layer.x, layer.y = math.sin(time * 0.13 + number) * 1.6, layer.place * TOP
        layer.object.Transform.Position = cs.Vector3(layer.x, layer.y, 0)
        local now = size(layer.place)
        if now < 1 or wasSmall then
            for _, lantern in ipairs(layer.lanterns) do lantern.ui:SetScale(now) end
        end
    end
    if own then
        own.y = own.y + seconds * 1.3
        own.x = VILLAGE.x + math.sin(own.y * 0.3)
        own.ui:SetPos(own.x, own.y, VILLAGE.z)
    end
    waited = waited + seconds
    if waited > LOOK then
        waited = 0
        showTexts()
    end
    fade(seconds)
end

local function lightOwn()
    if own then
        fading[own] = nil
        cs.EngineObject.Destroy(own.object)
    end
    own = light("LanternOwn", "lanterns_own", "lantern_wish_" .. math.random(#WISHES))
    own.y = VILLAGE.y
    own.ui:SetScale(OWN_SIZE)
    own.texts, fading[own] = 2, true
    cs.GameObject.FindFirst(cs.ValleyCamera):GoTo(VILLAGE + cs.Vector3(0, 6, 0))
end

function lanterns.arrive(visit)
    loader, layers, papers, fading, time, waited = cs.ResourceLoader.Create(), {}, {}, {}, 0, LOOK
    camera = cs.Camera.Main
    for number = 1, LAYERS do addLayer(number) end
    player.onLanguage.lanterns = writeAll
    cs.FrameUpdateManager.AddUpdate(nil, 0, update)
    visit:addControl("SignLantern", lightOwn)
end

function lanterns.leave()
    cs.FrameUpdateManager.DelUpdate(update)
    player.onLanguage.lanterns = nil
    for _, layer in ipairs(layers) do cs.EngineObject.Destroy(layer.object) end
    cs.ResourceLoader.Destroy(loader)
    loader, layers, papers, camera, own, fading = nil, nil, nil, nil, nil, nil
end

return lanterns
