-- The player's own city, which is his home. People live and build in it, houses can be moved, the inn can be looked into, and its landmarks lead
-- to other places. Each of these has a script of its own beside this one.

local LuaHelper = cs.LuaHelper
local cityScreen = require "city_screen"
local folk = require "city_people"
local ground = require "city_ground"
local guide = require "guide"
local houses = require "city_houses"
local inn = require "city_inn"
local placing = require "city_placing"
local player = require "player"
local showcase = require "showcase"
local signs = require "signs"
local texts = require "texts"

texts.add {
    city_title = { "Your city", "您的城市", "เมืองของคุณ" },
    city_about = { "Home. Build, move houses, visit your people.", "家园：建造、搬迁房屋、探望居民。", "บ้านของคุณ สร้าง ย้ายบ้าน และเยี่ยมผู้คน" },
    city_hint = { "Touch a house to move it, or a landmark to go there.", "轻触房屋可搬迁，轻触地标可前往。", "แตะบ้านเพื่อย้าย แตะสถานที่เพื่อไปเยือน" },
    city_map = { "The keep", "主堡", "ป้อมหลัก" }, city_play = { "Theatre", "剧场", "โรงละคร" }, city_market = { "Market", "集市", "ตลาด" },
    city_camp = { "Campfire", "篝火", "กองไฟ" }, city_organ = { "Barrel organ", "手摇风琴", "ออร์แกนมือหมุน" }, city_gate = { "The gate", "城门", "ประตูเมือง" },
    city_leave = { "Leave the realm?", "离开王国？", "ออกจากอาณาจักรหรือ" },
    city_leave_about = { "Your city waits for you behind the gates.", "您的城市会在城门后等您归来。", "เมืองของคุณจะรออยู่หลังประตู" },
    city_leave_yes = { "To the gates", "前往城门", "ไปที่ประตู" }, city_leave_no = { "Stay", "留下", "อยู่ต่อ" },
}

-- Middles in the world, and sizes in cells. A plate stands elsewhere where an upright window would cut it. The numbers of landmarks are those of
-- the objects in the scene.
local LANDMARKS = {
    { x = 0, z = 20, width = 6, depth = 4, name = "city_map", sign = "Tower", plate = "PlateOwn", height = 4, goal = function() return require "continent" end },
    { x = -10, z = 10, width = 4, depth = 4, name = "city_play", height = 7, goal = function() return showcase.play end },
    { x = 10, z = 10, width = 4, depth = 4, name = "city_market", sign = "Wheat", height = 5, goal = function() return showcase.market end },
    { x = -10, z = -16, width = 4, depth = 4, name = "city_camp", plateX = -7.5, height = 4, goal = function() return showcase.camp end },
    { x = 4, z = -4, width = 2, depth = 2, name = "city_organ", height = 4, goal = function() return showcase.organ end },
    { x = 0, z = -25, width = 0, depth = 0, name = "city_gate", height = 6.5, goal = function() return require "wilds" end },
    { x = 0, z = 0, width = 2, depth = 2 }, -- the well
    { x = -13, z = 2, width = 3, depth = 2 }, -- the logs
}
local LOGS = LANDMARKS[8]
local JUGS = 50 -- the number before that of the inn's first jug

local city = { name = "city", sign = "SignCastle", backSign = "SignGate", scene = "City", isQuiet = true }
local visit
local isKnown = false -- whether the player has been here since the start

local function onClick(picked)
    if guide.takesTouch() then return end
    local house, landmark = houses.get(picked.objId), LANDMARKS[picked.objId]
    if placing.isOn() then
        placing.onClick(picked, house ~= nil or landmark ~= nil)
    elseif house and house.kind == "inn" then
        inn.touch(house)
    elseif house then
        placing.move(house)
    elseif picked.objId > JUGS and picked.objId <= JUGS + 2 then
        inn.breakJug(picked.objId - JUGS)
    elseif landmark then
        visit:leave(landmark.goal(), true)
    end
end

local function showNames()
    for number, landmark in ipairs(LANDMARKS) do
        if landmark.name then
            signs.place(cs.Vector3(landmark.plateX or landmark.x, landmark.height, landmark.z), landmark.name, {
                sign = landmark.sign, plate = landmark.plate, onClick = function() onClick { objId = number } end })
        end
    end
end

function city.arrive(arrived)
    visit = arrived
    signs.open()
    ground.open(LANDMARKS)
    showNames()
    placing.open(visit, cs.GameObject.FindFirst(cs.TouchCamera))
    inn.open(visit)
    folk.open(visit, LOGS)
    houses.open(visit)
    cityScreen.open(visit, {
        build = function()
            if houses.isBuilding() then player.tell(texts.get "refused_busy") else cityScreen.offer(visit, placing.plan) end
        end,
        done = placing.settle, cancel = placing.cancel,
        land = function() visit:leave(require "wilds") end,
        realm = function() require "home".choose(visit) end,
    })
    visit:addControl("SignCoin", function() require "shop".open(visit) end)
    visit:addControl("SignBook", function() visit:leave(require "opening") end)
    LuaHelper.AddListenSceneClickDown(placing.onDown)
    LuaHelper.AddListenSceneDrag(placing.onDrag)
    LuaHelper.AddListenSceneClick(onClick)
    if not isKnown then return end -- the place tells its name
    visit:raiseCurtain()
    return true
end

function city.back()
    if placing.isOn() then return placing.cancel() end
    visit:ask("city_leave", function() visit:leave(LuaHelper.ReturnLoginScene) end)
end

function city.leave()
    houses.close()
    placing.close()
    cityScreen.close()
    LuaHelper.RemoveListenSceneClickDown(placing.onDown)
    LuaHelper.RemoveListenSceneDrag(placing.onDrag)
    LuaHelper.RemoveListenSceneClick(onClick)
    ground.close()
    cs.EffectHelper.Clear()
    signs.close()
    visit, isKnown = nil, true
end

return city
