-- What lies over the player's city: the buttons for building and for the ways out, the latest word of the chat, and cards of new houses.

local chat = require "chat"
local player = require "player"
local server = require "server"
local texts = require "texts"

texts.add {
    city_build = { "Build", "建造", "สร้าง" }, city_land = { "The land", "城外", "นอกเมือง" }, city_realm = { "The realm", "王国", "อาณาจักร" },
    city_chat = { "Chat", "聊天", "แชต" },
    city_here = { "Here", "就在这里", "ตรงนี้" }, city_cancel = { "Not now", "以后再说", "ไว้ก่อน" },
    city_build_title = { "What shall we build?", "要建造什么？", "จะสร้างอะไรดี" },
    city_build_about = { "Each house makes your city larger.", "每栋房屋都会让您的城市更大。", "บ้านแต่ละหลังทำให้เมืองของคุณใหญ่ขึ้น" },
    city_cottage = { "Cottage", "小屋", "กระท่อม" }, city_farmhouse = { "Farmhouse", "农舍", "บ้านไร่" }, city_weavers = { "Weavers' house", "织工之家", "บ้านช่างทอ" },
}

local CARDS = { cottage = "CardCottage", farmhouse = "CardFarmhouse", weavers = "CardWeavers" }
local ENOUGH, MISSING = "#F5EDDB", "#FF9A8A"

local cityScreen = {}
local screen

local function writeLine()
    local line = chat.latest()
    screen:write("Actions/Chat/Who", line and line.speaker or texts.get "city_chat")
    cs.UnityExtension.SetTextWithEllipsis(screen:part("Actions/Chat/What", cs.Text), line and line.text or texts.get "chat_hint")
end

-- Its buttons call on.build(), on.land() and on.realm(), and while a house is placed on.done() and on.cancel().
function cityScreen.open(visit, on)
    screen = visit:addPanel "CityScreen"
    screen.root.SiblingIndex = visit.screen.root.SiblingIndex -- under the curtain
    screen:onClick("Actions/Build", on.build)
    screen:onClick("Actions/Land", on.land)
    screen:onClick("Actions/Realm", on.realm)
    screen:onClick("Actions/Chat", chat.toggle)
    screen:onClick("Placing/Done", on.done)
    screen:onClick("Placing/Cancel", on.cancel)
    chat.hear, player.onLanguage.cityScreen = writeLine, writeLine
    writeLine()
end

function cityScreen.close() chat.hear, player.onLanguage.cityScreen, screen = nil, nil, nil end

-- Whether the player is just placing a house, which has buttons of its own.
function cityScreen.setPlacing(isPlacing)
    screen:show(isPlacing and "Actions" or "Placing", false)
    screen:appear(isPlacing and "Placing" or "Actions")
end

local function writeCost(card, good, cost, stock)
    local count = card:Find(good .. "/Count"):GetComponent(cs.Text)
    count.text = texts.count(cost)
    local _, colour = cs.Color.TryParse(stock < cost and MISSING or ENOUGH)
    count.Color = colour
end

-- Shows what can be built, and calls choose(kind) for what the player wants.
function cityScreen.offer(visit, choose)
    local sheet, who = visit:openSheet "BuildPanel", player.get()
    for _, plan in ipairs(player.plans) do
        local picture = server.find(CARDS, plan.kind)
        if picture then
            local card = sheet:addRow "Panel/Cards"
            card:Find("Picture"):GetComponent(cs.UIDynamicImage).CurrentSprite = picture
            card:Find("Title"):GetComponent(cs.Text).text = texts.get("city_" .. plan.kind)
            writeCost(card, "Gold", plan.gold, who.gold)
            writeCost(card, "Wood", plan.wood, who.wood)
            card:GetComponent(cs.Button).Clicked:Add(function()
                if who.gold < plan.gold or who.wood < plan.wood then return player.tell(texts.get "refused_poor") end
                visit:closeSheet()
                choose(plan.kind)
            end)
        end
    end
end

return cityScreen
