-- The great muster: twice a year the guard fights a battle for practice. Fifteen hundred march and strike, and whoever is beaten gets up again.

local signs = require "signs"
local sounds = require "sounds"
local texts = require "texts"

texts.add {
    muster_title = { "The great muster", "大阅兵", "การสวนสนามใหญ่" },
    muster_about = { "Fifteen hundred in step, and a battle for practice.", "一千五百人齐步前进，演习一场大战。", "ทหารหนึ่งพันห้าร้อยนายเดินพร้อมกัน และซ้อมรบ" },
    muster_hint = { "Touch a banner to cheer its regiment on.", "轻触旗帜，为那支队伍加油。", "แตะธงเพื่อให้กำลังใจกองทหาร" },
    muster_Swordsman = { "Swords", "剑士", "ดาบ" }, muster_Spearman = { "Spears", "枪兵", "หอก" }, muster_Archer = { "Bows", "弓手", "ธนู" },
    muster_cheer = { "Forward! [5#HudSword]", "冲啊！[5#HudSword]", "บุก! [5#HudSword]" },
    muster_won = { "The field is ours!", "阵地是我们的了！", "สนามรบเป็นของเรา!" },
}

local COLUMNS, ROWS = 13, 10
local APART, DEEP = 0.92, 1.02
local PACE = 1.84 -- at which feet stay where they touch the ground
local FAR = 46    -- from here on simpler figures do
local STRENGTH = 9000
-- From the front line backwards.
local TRADES = { { model = "Swordsman", sign = "Shield" }, { model = "Spearman", sign = "Sword" }, { model = "Archer", sign = "Leaf" } }
local SIDES = { { toward = 1, plate = "PlateOwn", bar = "BarGreen" }, { toward = -1, plate = "PlateFoe", bar = "BarRed", look = 1 } }

local muster = { name = "muster", sign = "SignHelmet", scene = "Muster" }
local crowds, regiments, camera, phase, left, everybody

local function each(work)
    for _, regiment in ipairs(regiments) do
        for index, soldier in ipairs(regiment.soldiers) do work(soldier, regiment, index) end
    end
end

-- `gap` is the distance of the first row from the middle of the field.
local function place(regiment, index, gap)
    local column, row = (index - 1) % COLUMNS, (index - 1) // COLUMNS
    local depth = gap + (regiment.line - 1) * (ROWS * DEEP + 0.7) + row * DEEP
    return cs.Vector3(regiment.half * (0.9 + column * APART), 0, -regiment.side.toward * depth)
end

local function play(soldier, movement, start, once) soldier:PlayAnimator(movement, start or 0, 1, once or false) end

-- What they do together is heard once for all of them, until they do something else.
local function sound(event)
    everybody.enabled = false
    everybody.EventName = event
    everybody.enabled = true
end

local function face(regiment) return cs.Quaternion.Euler(0, regiment.side.toward > 0 and 0 or 180, 0) end

local function model(regiment) return regiment.trade.model .. (regiment.isFar and "Far" or "") end

-- Everybody begins the step at the same moment.
local function march(gap)
    each(function(soldier, regiment, index)
        soldier:SetEntityMoveInfo(place(regiment, index, gap), PACE)
        play(soldier, "march")
    end)
    sound "ManyFeet"
    for _, regiment in ipairs(regiments) do regiment.goal = place(regiment, COLUMNS * ROWS // 2 + 4, gap) end
end

-- Mostly somebody of the front falls. The first in the list lie, the others stand.
local function fell(regiment)
    local soldiers = regiment.soldiers
    local first = #soldiers - regiment.standing + 1
    local one = math.min(#soldiers, first + math.floor(math.random() ^ 2 * 3 * COLUMNS))
    soldiers[first], soldiers[one] = soldiers[one], soldiers[first]
    soldiers[first].Rotation = cs.Quaternion.Euler(0, (regiment.side.toward > 0 and 0 or 180) + math.random(-60, 60), 0)
    play(soldiers[first], "fall", 0, true)
    regiment.standing = regiment.standing - 1
end

local function strike(regiment)
    local foes = {}
    for _, other in ipairs(regiments) do
        if other.side ~= regiment.side and other.life > 0 then foes[#foes + 1] = other end
    end
    if #foes == 0 then return end
    local foe = foes[math.random(#foes)]
    local great = regiment.cheered or math.random() > 0.9
    local points = math.random(180, 460) * (great and 3 or 1)
    regiment.cheered = false
    if great then sounds.play("Blow", foe.banner.GameObject) end -- the others are heard together
    foe.life = math.max(0, foe.life - points)
    signs.life(foe.title, foe.life / STRENGTH)
    if great then signs.greatBlow(foe.banner, points) else signs.blow(foe.banner, points, foe.side.toward > 0) end
    local standing = math.ceil(foe.life / STRENGTH * #foe.soldiers)
    while foe.standing > standing do fell(foe) end
end

local phases = {}

function phases.ready()
    each(function(soldier, regiment)
        soldier.Rotation = face(regiment)
        play(soldier, "idle", math.random() * 3)
    end)
    sound ""
    return 2.5, "advance"
end

function phases.advance()
    march(0.95)
    return 11.2 / PACE, "fight"
end

function phases.fight()
    each(function(soldier) play(soldier, "fight", math.random() * 1.2) end)
    sound "ManyFight"
    for _, regiment in ipairs(regiments) do
        regiment.life, regiment.standing, regiment.next = STRENGTH, #regiment.soldiers, math.random()
    end
    return math.huge, "cheer"
end

function phases.cheer()
    sound "ManyCheer"
    for _, regiment in ipairs(regiments) do
        for index = #regiment.soldiers - regiment.standing + 1, #regiment.soldiers do play(regiment.soldiers[index], "cheer", math.random()) end
        if regiment.life > 0 and regiment.line == 1 then signs.say(regiment.banner.GameObject, texts.get "muster_won", 4, 3) end
    end
    return 4, "rise"
end

function phases.rise()
    for _, regiment in ipairs(regiments) do
        for index = 1, #regiment.soldiers - regiment.standing do play(regiment.soldiers[index], "rise", 0, true) end
        signs.life(regiment.title, 1)
    end
    return 0.9, "back"
end

function phases.back()
    march(12)
    return 11.2 / PACE, "ready"
end

local function enter(name)
    phase = name
    left, muster.after = phases[name]()
end

local function fight(seconds)
    local alive = {}
    for _, regiment in ipairs(regiments) do
        regiment.next = regiment.next - seconds
        if regiment.life > 0 then
            alive[regiment.side] = true
            if regiment.next <= 0 then
                regiment.next = 0.5 + math.random() * 0.9
                strike(regiment)
            end
        end
    end
    if not (alive[SIDES[1]] and alive[SIDES[2]]) then left = 0 end
end

local function look(regiment)
    local distance = (regiment.banner.Position - camera.Position).Length
    if regiment.isFar == (distance > (regiment.isFar and FAR - 4 or FAR)) then return end
    regiment.isFar = not regiment.isFar
    for _, soldier in ipairs(regiment.soldiers) do soldier:ShowModel(model(regiment), nil) end
end

local function update(seconds)
    for _, regiment in ipairs(regiments) do
        look(regiment)
        regiment.banner.Position = cs.Vector3.MoveTowards(regiment.banner.Position, regiment.goal, PACE * seconds)
    end
    if phase == "fight" then fight(seconds) end
    left = left - seconds
    if left <= 0 then enter(muster.after) end
end

local function raise(side, line, half)
    local regiment = { side = side, line = line, half = half, trade = TRADES[line], soldiers = {}, life = STRENGTH, isFar = false }
    for index = 1, COLUMNS * ROWS do
        local soldier = crowds:CreateModelEntity()
        soldier.IsCheckHeight = false
        soldier.MatType = side.look or 0
        soldier:ShowModel(model(regiment), nil)
        soldier.Position = place(regiment, index, 12)
        regiment.soldiers[index] = soldier
    end
    regiment.goal = place(regiment, COLUMNS * ROWS // 2 + 4, 12)
    regiment.banner = cs.GameObject("Regiment").Transform
    regiment.banner.Position = regiment.goal
    regiment.title = signs.name(regiment.banner, 3.4, "muster_" .. regiment.trade.model, {
        sign = regiment.trade.sign, plate = side.plate, bar = side.bar, life = 1,
        onClick = function()
            regiment.cheered = true
            signs.say(regiment.banner.GameObject, texts.get "muster_cheer", 5, 2)
        end })
    regiments[#regiments + 1] = regiment
end

function muster.arrive()
    signs.open "field"
    crowds, regiments = cs.LuaHelper.GetGPUSkinningManager(), {}
    camera = cs.GameObject.Find("Camera").Transform
    everybody = cs.GameObject.Find("Everybody"):GetComponent(cs.AmbientSound)
    for _, side in ipairs(SIDES) do
        for line = 1, #TRADES do
            raise(side, line, -1)
            raise(side, line, 1)
        end
    end
    enter "ready"
    cs.FrameUpdateManager.AddUpdate(nil, 0, update)
end

function muster.leave()
    cs.FrameUpdateManager.DelUpdate(update)
    signs.close()
    each(function(soldier) crowds:RemoveModelEntity(soldier:GetHashCode()) end)
    crowds:CleanMemory()
    regiments, crowds, camera, everybody = nil, nil, nil, nil
end

return muster
