-- The first troop: thirteen of the guard go out to the nearest bandits' camp, and whoever touches another camp sends them on to it.

local LuaHelper = cs.LuaHelper
local camps = require "camps"
local errand = require "errand"
local guide = require "guide"
local marker = require "march_marker"
local player = require "player"
local server = require "server"
local signs = require "signs"
local sounds = require "sounds"
local texts = require "texts"

texts.add {
    march_guard = { "First Guard", "第一卫队", "กองทหารยามที่หนึ่ง" }, march_bandits = { "Bandits", "强盗", "โจร" },
    march_sent = { "The First Guard sets out", "第一卫队出发了", "กองทหารยามที่หนึ่งออกเดินทาง" }, march_sent_about = { "To the bandits' camp!", "向强盗营地进发！", "ไปยังค่ายโจร!" },
    march_won = { "The camp is taken", "营地已攻下", "ยึดค่ายได้แล้ว" }, march_won_about = { "The roads are safer tonight.", "今夜的道路更安全了。", "คืนนี้ถนนปลอดภัยขึ้น" },
    march_meet = { "The bandits come out", "强盗出来迎战了", "โจรออกมาสู้แล้ว" }, march_meet_about = { "Touch the sword and lead them, for more loot.", "轻触宝剑亲自指挥，战利品更多。", "แตะดาบแล้วนำทัพเอง จะได้รางวัลมากขึ้น" },
    march_none = { "No way leads there", "无路可达", "ไม่มีทางไปถึง" },
    march_cry = { "For Brimhold! [5#HudSword]", "为了布林堡！[5#HudSword]", "เพื่อบริมโฮลด์! [5#HudSword]" },
}

local SIZE = 1.15
local HASTE = 1.7               -- how much faster they step than on parade
local PACE = 1.84 * SIZE * HASTE -- at which feet stay where they touch the ground
local APART, DEEP = 1.15, 1.3
local REACH = 4.6               -- between two troops that fight
local FIGHT, REST = 15, 4       -- seconds
local FIRST_FIGHT = 25          -- the same for somebody who has never led one
local LEAST = 3                 -- that are left of a fight for whoever comes back to it
local SWORD = 201               -- the button at which the steward points

local map = cs.WorldMapManager
local GUARD, BANDITS = 1, 2
local AROUND = { { 1, 0 }, { 0, 1 }, { -1, 1 }, { -1, 0 }, { 0, -1 }, { 1, -1 } }

-- What a step over a kind of cell costs; others can't be walked on. A road is worth a detour.
local COSTS = { [0] = 3, [3] = 1, [4] = 1 }
local CAMP = 4
local PASSABLE = { [13] = true, [20] = true } -- flowers and grass
local FARTHEST, SHORTEST = 200, 9 -- of all costs, and in cells
local CAMP_SIDE = 5 -- beyond it one stands before a camp

local march = {}
local id = camps.number -- of any cell
local visit, view, troop, foes, lines, steps, wait, blow
local isAsking -- whether the realm decides on a march

local function thingOn(cell) return cell.protoList and cell.protoList.Count > 0 and cell.protoList[0] or nil end

local function costOf(cell, thing)
    if thing == CAMP then return 1 end
    return (not thing or PASSABLE[thing]) and COSTS[cell.tileType] or nil
end

local function trace(before, at)
    local way = {}
    while at do
        table.insert(way, 1, at)
        at = before[id(at[1], at[2])]
    end
    return way
end

-- The cells from a place to a camp: to the one that is asked for, else to the nearest that isn't at the door.
local function findWay(from, goal)
    local best, before, waves = { [id(from.x, from.y)] = 0 }, {}, { [0] = { { from.x, from.y } } }
    local wanted = goal and id(goal.x, goal.y)
    for cost = 0, FARTHEST do
        for _, at in ipairs(waves[cost] or {}) do
            local here = id(at[1], at[2])
            if best[here] == cost then
                if at.isCamp and not player.hasTaken(here) and (not wanted or here == wanted) then
                    local way = trace(before, at)
                    if wanted or #way > SHORTEST then return way end
                end
                for _, step in ipairs(at.isCamp and {} or AROUND) do
                    local q, r = at[1] + step[1], at[2] + step[2]
                    local cell = map.Instance:GetFieldInfoByHex(q, r)
                    local thing = cell and thingOn(cell)
                    local more = cell and costOf(cell, thing)
                    if more and cost + more < (best[id(q, r)] or math.huge) then
                        best[id(q, r)], before[id(q, r)] = cost + more, at
                        waves[cost + more] = waves[cost + more] or {}
                        table.insert(waves[cost + more], { q, r, isCamp = thing == CAMP })
                    end
                end
            end
        end
    end
end

local function placeOf(cell) return map.Instance:HexPositionToWorldPosition(cell[1], cell[2]) end

-- The corners of a way, without the cells between them.
local function cornersOf(way)
    local corners = {}
    for i = 2, #way do
        local last, at, next = way[i - 1], way[i], way[i + 1]
        if not next or next[1] - at[1] ~= at[1] - last[1] or next[2] - at[2] ~= at[2] - last[2] then corners[#corners + 1] = placeOf(at) end
    end
    return corners
end

local function each(band, work)
    for _, soldier in ipairs(band.soldiers) do work(band.entity, soldier) end
end

local function play(band, movement, speed, once)
    each(band, function(entity, soldier) entity:PlayAnimator(soldier, movement, once and 0 or math.random(), speed or 1, once or false) end)
end

local function addSoldier(band, model, x, z)
    local soldier = band.entity:CreateSoldier()
    band.entity:SetSoldierShowInfo(soldier, model, x, 0, z, 0, 0, 0, SIZE, true)
    band.entity:SetSoldierFloatParam(soldier, 1) -- less is the white of a blow
    band.soldiers[#band.soldiers + 1] = soldier
end

-- A band with its banner in the middle. It looks at a place.
local function muster(number, place, toward, models, look)
    local object = cs.OpenTroopEntity.CreateTroopObject(look.name, nil)
    local band = { object = object, entity = object:GetComponent(cs.OpenTroopEntity), soldiers = {}, loader = cs.ResourceLoader.Create() }
    band.entity:Init(number, 1, false, number - 1, false)
    band.entity:SetTroopIsForward(true)
    band.entity:SetTroopDir(place, toward)
    band.entity:SetCurrent(place, 0, false)
    for row, model in ipairs(models) do
        for column = 1, 4 do addSoldier(band, model, (column - 2.5) * APART, (2 - row) * DEEP) end
    end
    addSoldier(band, "Swordsman", 0, DEEP / 2)
    band.loader:LoadGameObject(look.banner, function(banner)
        banner.Transform:SetParent(object.Transform, false)
        banner.Transform.LocalPosition = cs.Vector3(0.32, 0, DEEP / 2 + 0.2)
    end, cs.ResourceLoadMethod.Sync)
    band.title = signs.name(object.Transform, 5.6, "march_" .. look.name, look)
    play(band, "idle")
    return band
end

local function dismiss(band)
    if not band then return end
    signs.remove(band.title)
    cs.OpenTroopEntity.DestroyTroopObject(band.entity)
    cs.ResourceLoader.Destroy(band.loader)
end

local function clearLines()
    for _, line in ipairs(lines) do line:Clear() end
    lines = {}
end

-- The dashes begin at the troop and lead round all corners.
local function drawWay()
    local from = troop.object.Transform.Position
    local picture = cs.CAtlasMng.instance:SpriteNameToID "HudMarch"
    for i, corner in ipairs(steps) do
        -- Only the first gets shorter.
        if i == 1 or not lines[i] then
            lines[i] = lines[i] or cs.LineEntity()
            lines[i]:BeginMarchLine(from, corner, picture, picture)
            lines[i]:ShowTroopLine(true)
        end
        from = corner
    end
end

local function goOn()
    local from, to = troop.object.Transform.Position, steps[1]
    troop.entity:StartMove(to, (to - from).Length / PACE)
end

local function rest()
    marker.rest()
    play(troop, "idle")
    dismiss(foes)
    foes = nil
end

local function win()
    blow = nil
    errand.finish(true)
    play(foes, "fall", 1, true)
    play(troop, "cheer")
    visit:notice(texts.get "march_won", texts.get "march_won_about", true)
    wait = { REST, rest }
end

-- The player leads the fight himself, in a scene of its own, and comes back here after it.
local fight
local function lead()
    fight = require "fight"
    fight.onEnd = function(hasWon) errand.finish(hasWon, true) end
    errand.lead()
    visit:leave(fight, true)
end

-- Word of the end is for those who don't see it. While the realm decides on the next march, it would take that for over.
function errand.isSeen() return isAsking or visit ~= nil and (steps[1] ~= nil or blow ~= nil) or fight ~= nil and fight.onEnd ~= nil end

local function fightTime() return player.hasSeen "fight" and FIGHT or FIRST_FIGHT end

local function arrive(seconds)
    troop.object:GetComponent(cs.AudioTroop):Stop(true)
    marker.meet()
    visit:notice(texts.get "march_meet", texts.get "march_meet_about")
    play(troop, "fight")
    play(foes, "fight")
    signs.say(troop.object, texts.get "march_cry", 7, 2.5)
    wait, blow = { seconds or fightTime(), win }, 0
    if #player.get().taken == 0 then view:Follow(troop.object.Transform) end -- the steward has told him to look around meanwhile
end

local function onStep(_, number, isDone)
    if number ~= GUARD or not isDone then return end
    table.remove(steps, 1)
    table.remove(lines, 1):Clear()
    if steps[1] then goOn() else arrive() end
end

local function update(seconds)
    if steps[1] then drawWay() end
    marker.update()
    if not wait then return end
    if blow then
        blow = blow - seconds
        if blow <= 0 then
            sounds.play("Blow", troop.object)
            blow = 0.3 + math.random() * 0.5
        end
        -- Nobody wins while the steward calls the player to lead them.
        if guide.pointsAt(SWORD) then return end
    end
    wait[1] = wait[1] - seconds
    if wait[1] > 0 then return end
    local after = wait[2]
    wait = nil
    after()
end

local function lengthOf(from, corners)
    local length = 0
    for _, corner in ipairs(corners) do
        length = length + (corner - from).Length
        from = corner
    end
    return length
end

-- The troop is as far on its way as it gets in some time. What lies behind it is no step any more.
local function skip(seconds)
    local from, left = troop.object.Transform.Position, seconds * PACE
    while steps[1] and (steps[1] - from).Length <= left do
        left = left - (steps[1] - from).Length
        from = table.remove(steps, 1)
    end
    if steps[1] then from = cs.Vector3.MoveTowards(from, steps[1], left) end
    troop.entity:SetCurrent(from, 0, false)
end

-- The bandits come out to meet the troop.
local function plan(way)
    way[#way] = nil
    local gate, before = placeOf(way[#way]), placeOf(way[#way - 1])
    foes = muster(BANDITS, gate, before, { "Swordsman", "Spearman" }, { name = "bandits", banner = "BanditBanner", sign = "Sword", plate = "PlateFoe" })
    steps = cornersOf(way)
    steps[#steps] = gate + (before - gate).Normalized * REACH
end

local function setOut()
    play(troop, "march", HASTE)
    troop.object:GetComponent(cs.AudioTroop):Play "Hooves"
    goOn()
end

-- The player comes back while the troop is out.
local function catchUp()
    local out, from, began = errand.get()
    if not out then return end
    local q, r = camps.cell(out.camp)
    local way = findWay(from or map.Instance:WorldPositionToHexPosition(troop.object.Transform.Position), { x = q, y = r })
    if not way or #way < 3 then return end
    local passed = server.time() - (began or out.arrival - #way)
    if from then troop.entity:SetCurrent(placeOf { from.x, from.y }, 0, false) end
    plan(way)
    local march = lengthOf(troop.object.Transform.Position, steps) / PACE
    skip(passed)
    marker.follow(troop.object.Transform, foes.object.Transform)
    if steps[1] then setOut() else arrive(math.max(LEAST, march + fightTime() - passed)) end
end

-- Sends the troop to a camp, or to the nearest.
function march.send(goal)
    if isAsking or wait or steps[1] then return end
    local from = map.Instance:WorldPositionToHexPosition(troop.object.Transform.Position)
    local way = findWay(from, goal)
    if not way or #way < 3 then return visit:notice(texts.get "march_none") end
    local here, camp = visit, id(way[#way][1], way[#way][2])
    isAsking = true
    errand.settle()
    player.march(camp, #way, function(isGranted)
        isAsking = false
        if isGranted and visit and here ~= visit then return catchUp() end -- he has left and come back meanwhile
        if not isGranted or here ~= visit then return end
        plan(way)
        errand.set(camp, from, server.time() + lengthOf(troop.object.Transform.Position, steps) / PACE + fightTime())
        marker.follow(troop.object.Transform, foes.object.Transform)
        setOut()
        view:Follow(troop.object.Transform)
        visit:notice(texts.get "march_sent", texts.get "march_sent_about")
    end)
end

-- The steward comforts whoever has lost.
function guide.words.march() return errand.hasLost() and "again" or "march" end

function guide.waits.marching() return steps[1] ~= nil or blow ~= nil end

function guide.waits.meeting() return blow ~= nil end

local function onClick(picked)
    local at = map.Instance:WorldPositionToHexPosition(picked.pos)
    local cell = map.Instance:GetFieldInfoByHex(at.x, at.y)
    if cell and thingOn(cell) == CAMP and not camps.isTaken(at.x, at.y) then march.send(at) end
end

-- Where its way begins, so far from a place that it stands outside.
local function postAt(from, wall)
    local post = { from = from, place = from, ahead = from + cs.Vector3(0, 0, -1) }
    local way = findWay(map.Instance:WorldPositionToHexPosition(from))
    for _, cell in ipairs(way or {}) do
        post.ahead = placeOf(cell)
        if (post.place - from).Length > wall then break end
        post.place = post.ahead
    end
    return post, way ~= nil
end

-- Where the troop stands: before the camp that it has taken last, or outside of its town if no way leads on from there.
function march.findPost(town, wall)
    local taken = player.get().taken
    local camp = errand.won() or taken[#taken]
    local post, leadsOn
    if camp then post, leadsOn = postAt(placeOf { camps.cell(camp) }, CAMP_SIDE) end
    return leadsOn and post or postAt(town, wall)
end

-- The troop stands at its post, and the visit has a button to send it out. The visit sees to the signs.
function march.arrive(arrived, camera, post)
    visit, view, lines, steps, wait, blow = arrived, camera, {}, {}, nil, nil
    camps.arrive()
    troop = muster(GUARD, post.place, post.ahead, { "Swordsman", "Spearman", "Archer" }, { name = "guard", banner = "GuardBanner", sign = "Shield", plate = "PlateOwn" })
    LuaHelper.BindTroopMarchStepComplete(onStep)
    marker.open(visit, function() view:Follow(troop.object.Transform) end)
    cs.FrameUpdateManager.AddUpdate(nil, 0, update)
    LuaHelper.AddListenSceneClick(onClick)
    guide.mark(visit:addControl("SignSword", function() if blow then lead() else march.send() end end), SWORD)
    catchUp()
    if post.isInView and guide.waits.marching() then view:Follow(troop.object.Transform) end -- it has left
end

function march.leave()
    if not troop then return end
    LuaHelper.RemoveListenSceneClick(onClick)
    cs.FrameUpdateManager.DelUpdate(update)
    LuaHelper.UnBindTroopMarchStepComplete()
    camps.leave()
    clearLines()
    dismiss(troop)
    dismiss(foes)
    marker.close()
    troop, foes, visit, view = nil, nil, nil, nil
end

return march
