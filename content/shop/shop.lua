-- The merchant in the player's city. He sells for real money: the platform's store asks the player and takes it, the realm brings the goods.

local Event, Platform = cs.LuaEventDefine, cs.PlateformInterface
local cache = require "cache"
local player = require "player"
local server = require "server"
local texts = require "texts"

texts.add {
    shop_title = { "The merchant", "商人", "พ่อค้า" },
    shop_empty = { "The merchant is still unpacking. Look in again in a moment.", "商人还在摆货，请稍后再来看看。", "พ่อค้ายังจัดของอยู่ โปรดแวะมาใหม่อีกครู่" },
    shop_come = { "The merchant's cart is here: {1}", "商人的货车到了：{1}", "เกวียนของพ่อค้ามาถึงแล้ว: {1}" },
    shop_1001 = { "A pouch of gold", "一袋金币", "ถุงทอง" }, shop_1001_about = { "500 gold", "500 金币", "ทอง 500" },
    shop_1002 = { "A chest of gold", "一箱金币", "หีบทอง" }, shop_1002_about = { "3,000 gold", "3,000 金币", "ทอง 3,000" },
    shop_1003 = { "Beams and boards", "梁木与木板", "คานและไม้กระดาน" }, shop_1003_about = { "2,000 wood", "2,000 木材", "ไม้ 2,000" },
    shop_1004 = { "A full granary", "满仓粮食", "ยุ้งฉางเต็ม" }, shop_1004_about = { "2,000 food", "2,000 粮食", "เสบียง 2,000" },
    shop_1005 = { "A month's wages", "一个月的薪俸", "ค่าจ้างหนึ่งเดือน" }, shop_1005_about = { "1,500 gold, once", "1,500 金币，仅此一次", "ทอง 1,500 ครั้งเดียว" },
    shop_2001 = { "Treasurer's favour", "司库的恩惠", "ไมตรีของขุนคลัง" }, shop_2001_about = { "1,500 gold, one month", "1,500 金币，仅一个月", "ทอง 1,500 หนึ่งเดือน" },
    shop_closed = { "The merchant can't sell anything just now. ", "商人现在无法出售。", "ตอนนี้พ่อค้ายังขายไม่ได้ " },
    shop_gone = { "The merchant no longer has this.", "商人已经没有这件货了。", "พ่อค้าไม่มีของนี้แล้ว" },
    shop_enough = { "That's enough for now. Come back another day.", "今天买得够多了，请改日再来。", "วันนี้พอแล้ว โปรดกลับมาวันอื่น" },
    shop_paid = { "Thank you!", "谢谢惠顾！", "ขอบคุณ!" },
    -- For a purchase that has failed, and for one that takes a while: the scripts hear the same of both.
    shop_failed = {
        "The store hasn't confirmed this. If you have paid, your goods will still arrive; please don't pay again.",
        "商店尚未确认。如果您已付款，货物会自动送到，请勿重复付款。",
        "ร้านค้ายังไม่ยืนยัน หากคุณจ่ายเงินแล้ว ของจะมาเอง อย่าจ่ายซ้ำ",
    },
    shop_subscribed = { "The treasurer favours you already.", "您已经享有司库的恩惠。", "คุณได้รับไมตรีของขุนคลังอยู่แล้ว" },
    shop_yours = { "You have it already.", "您已经拥有了。", "คุณมีอยู่แล้ว" },
    shop_instead = { "Comes with the favour", "恩惠中已包含", "รวมอยู่ในไมตรีแล้ว" },
    shop_cancelled = { "As you wish. Perhaps another time.", "悉听尊便，下次再来。", "ตามใจคุณ ไว้โอกาสหน้า" },
    shop_silent = { "The store doesn't answer. What you have paid for will still reach you.", "商店没有回应。已付款的货物仍会送到。", "ร้านค้าไม่ตอบ ของที่จ่ายเงินแล้วจะยังมาถึงคุณ" },
    shop_banned = {
        "This account is banned. If you think this is a mistake, please write to our support.", "此账号已被封禁。如有疑问，请联系客服。",
        "บัญชีนี้ถูกระงับ หากคิดว่าเป็นความผิดพลาด โปรดติดต่อฝ่ายสนับสนุน",
    },
    shop_nobody = { "The merchant must know your name first. ", "商人得先知道您的名字。", "พ่อค้าต้องรู้ชื่อคุณก่อน " },
}

local PICTURES = {
    ["1001"] = "GoodsPouch", ["1002"] = "GoodsChest", ["1003"] = "GoodsBeams", ["1004"] = "GoodsGranary", ["1005"] = "GoodsWages", ["2001"] = "GoodsFavour",
}
-- What the platform wants to tell the player, by its numbers. It may add a code for the support.
local SENTENCES = {
    [1] = "shop_closed", [2] = "shop_gone", [3] = "shop_enough", [4] = "shop_enough", [5] = "shop_enough", [6] = "shop_enough",
    [8] = "shop_paid", [9] = "shop_failed", [14] = "shop_banned", [15] = "shop_subscribed", [16] = "shop_cancelled", [71] = "shop_nobody",
}

local SUBSCRIPTION = "2" -- among the types of items
local FAINT = 0.4 -- for what can't be had

local PATIENCE = 60 -- seconds that the player waits for the store, which may never answer

local shop = {}
local sheet
local arrived = {} -- names of goods of which the player hears when he closes the sheet
local asked = 0 -- how often the store was asked, and has answered

-- The platform's list has one line for each item, in which members follow each other without commas: "pc_id":"7""pc_point":60
local function items()
    local all = {}
    for line in Platform.GetShopItemJsonStr():gmatch "[^\r\n]+" do
        local item = {}
        for name, value in line:gmatch '"([%w_]+)":"?([^"}]*)' do item[name] = value end
        if item.pc_id then all[#all + 1] = item end
    end
    table.sort(all, function(one, other) return one.pc_id < other.pc_id end)
    return all
end

local function titleOf(id, name)
    local key = "shop_" .. id
    local title = texts.get(key)
    return title == key and name or title
end

local function buy(id)
    asked = asked + 1
    local before = asked
    cs.TimerManager.Instance:AddTimer(PATIENCE, function()
        if asked ~= before then return end
        cs.ViewUtil.HideLoading()
        player.tell(texts.get "shop_silent")
    end)
    Platform.BuyGameItem(tonumber(id), cache.get "server" or 0, 0)
end

-- Why a subscriber can't have an item: it is his subscription, or what is sold in its stead.
local function refusal(item)
    if (player.get().favoured or 0) <= server.time() then return end
    local isOther = item.sc_id and item.sc_id ~= "" and item.sc_id ~= "0"
    return isOther and "shop_instead" or item.pc_type == SUBSCRIPTION and "shop_yours" or nil
end

local function fill()
    sheet:clearRows "Panel/Goods"
    local all = items()
    sheet:show("Panel/Empty", #all == 0)
    for _, item in ipairs(all) do
        local card = sheet:addRow "Panel/Goods"
        card:Find("Picture"):GetComponent(cs.UIDynamicImage).CurrentSprite = PICTURES[item.pc_id] or "GoodsChest"
        card:Find("Title"):GetComponent(cs.Text).text = titleOf(item.pc_id, item.pc_name)
        card:Find("About"):GetComponent(cs.Text).text = PICTURES[item.pc_id] and texts.get("shop_" .. item.pc_id .. "_about") or ""
        card:Find("Price/Label"):GetComponent(cs.Text).text = item.priceText
        local why = refusal(item)
        if why then
            card:Find("About"):GetComponent(cs.Text).text = texts.get(why)
            for _, part in ipairs { "Picture", "Price" } do card:Find(part).GameObject:AddComponent(cs.CanvasGroup).Alpha = FAINT end
        end
        card:GetComponent(cs.Button).Clicked:Add(function()
            if why then player.tell(texts.get(why)) else buy(item.pc_id) end
        end)
    end
end

local function refresh()
    if sheet then fill() end
end

local function tellArrived()
    if #arrived == 0 then return end
    local names, counts = {}, {}
    for _, name in ipairs(arrived) do
        if not counts[name] then names[#names + 1] = name end
        counts[name] = (counts[name] or 0) + 1
    end
    for i, name in ipairs(names) do
        if counts[name] > 1 then names[i] = ("%s ×%d"):format(name, counts[name]) end
    end
    player.tell(texts.get("shop_come", table.concat(names, ", ")))
    arrived = {}
end

-- Opens over a place that the player visits.
function shop.open(visit)
    sheet = visit:openSheet "ShopPanel"
    sheet.onClosed = function()
        sheet = nil
        tellArrived()
    end
    fill()
end

-- Goods have come, for which the player has paid now or earlier.
function shop.receive(delivery)
    player.show(delivery.player)
    for _, id in ipairs(delivery.items) do arrived[#arrived + 1] = titleOf(id, id) end
    if sheet then fill() else tellArrived() end
end

cs.LuaHelper.RegisterFunc(Event.LUA_TivUpdateGameItems, refresh)

cs.LuaHelper.RegisterFunc(Event.LUA_GetTivPurchseMessage, function(number)
    asked = asked + 1
    return SENTENCES[number] and texts.get(SENTENCES[number]) or ""
end)

-- The store grants a subscription no more. Something else gives the same once, and the store asks before it sells that.
cs.LuaHelper.RegisterFunc(Event.LUA_PurchaseInsteadOfSubscription, function(id)
    for _, item in ipairs(items()) do
        if item.sc_id == id then return buy(item.pc_id) end
    end
end)

return shop
