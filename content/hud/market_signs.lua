-- The people of the market have names and trades, and something to say.

local signs = require "signs"
local texts = require "texts"

texts.add {
    folk_herald = { "The herald", "传令官", "ผู้ป่าวประกาศ" },
    folk_1 = { "Anna Miller", "安娜", "อันนา" }, folk_2 = { "Bero", "贝罗", "เบโร" }, folk_3 = { "Cilla", "西拉", "ซิลลา" },
    folk_4 = { "Dorn", "多恩", "ดอร์น" }, folk_5 = { "Edda", "艾达", "เอดดา" }, folk_6 = { "Falk", "法尔克", "ฟัลค์" },
    folk_7 = { "Greta", "格蕾塔", "เกรตา" }, folk_8 = { "Henk", "亨克", "เฮงก์" }, folk_9 = { "Ilse", "伊尔莎", "อิลเซอ" },
    folk_10 = { "Jorin", "约林", "โยริน" }, folk_11 = { "Katla", "卡特拉", "คัตลา" }, folk_12 = { "Lorenz", "洛伦茨", "ลอเรนซ์" },
    folk_says_1 = { "Fresh apples, just down from the hill!", "新鲜苹果，刚从山上摘下来的！", "แอปเปิลสด เพิ่งเก็บจากเนินเขา!" },
    folk_says_2 = { "Have you heard? Riders at the bridge!", "听说了吗？桥边来了骑手！", "ได้ยินไหม มีคนขี่ม้าอยู่ที่สะพาน!" },
    folk_says_3 = { "Two coins for that? [5#HudHeart] Never!", "这个要两枚金币？[5#HudHeart]不行！", "ของแค่นี้สองเหรียญหรือ [5#HudHeart] ไม่มีทาง!" },
    folk_says_4 = { "My feet hurt. One more round, then.", "脚好疼。再逛一圈吧。", "เมื่อยเท้าแล้ว ขออีกรอบเดียว" },
}

local SIGNS = { Farmer = "Wheat", Weaver = "Heart", Forester = "Leaf", Miller = "Crown", Herald = "Flag" }
local HEAD = 1.95
local NAMES, SAYINGS = 12, 4

local folk = {}

local function trade(object) return (object.Name:gsub("%(Clone%)", "")) end

function folk.arrive()
    signs.open()
    local crowd = cs.GameObject.Find("Crowd").Transform
    -- More names than these would lie on top of each other.
    for i = 0, math.min(crowd.ChildCount, NAMES) - 1 do
        local person = crowd:GetChild(i)
        signs.name(person, HEAD, "folk_" .. i + 1, { sign = SIGNS[trade(person.GameObject)],
            onClick = function() signs.say(person.GameObject, texts.get("folk_says_" .. i % SAYINGS + 1), HEAD + 1) end })
    end
    local herald = cs.GameObject.Find("Herald").Transform:GetChild(0)
    signs.name(herald, HEAD, "folk_herald", { sign = "Flag", plate = "PlateOwn" })
end

folk.leave = signs.close

return folk
