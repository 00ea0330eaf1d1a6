-- The drill yard: the guard practises against its own foresters, dressed up as bandits. Whoever is beaten gets up again at his banner.

local signs = require "signs"
local sounds = require "sounds"
local texts = require "texts"

texts.add {
    yard_title = { "The drill yard", "练兵场", "ลานฝึก" },
    yard_about = { "The guard and bandits try their strength.", "卫队与强盗一较高下。", "ทหารยามกับโจรประลองกำลัง" },
    yard_hint = { "Touch a fighter's plate to cheer him on.", "轻触战士的名牌，为他加油。", "แตะป้ายชื่อนักสู้เพื่อให้กำลังใจ" },
    yard_guard_1 = { "Captain Runa", "鲁娜队长", "หัวหน้ารูนา" }, yard_guard_2 = { "Sten", "斯滕", "สเตน" },
    yard_guard_3 = { "Mira", "米拉", "มีรา" }, yard_guard_4 = { "Old Tam", "老塔姆", "ลุงแทม" },
    yard_bandit_1 = { "Red Olka", "红发奥尔卡", "โอลคาแดง" }, yard_bandit_2 = { "Grimm", "格里姆", "กริมม์" },
    yard_bandit_3 = { "Whisper", "低语者", "เสียงกระซิบ" }, yard_bandit_4 = { "Knuckles", "铁拳", "หมัดเหล็ก" },
    yard_rank = { "Guard of Brimhold", "布林堡卫队", "ทหารยามบริมโฮลด์" },
    yard_cheered = { "For Brimhold! [5#HudSword]", "为了布林堡！[5#HudSword]", "เพื่อบริมโฮลด์! [5#HudSword]" },
    yard_dared = { "Your purse or your beard!", "要钱包还是要胡子！", "เอากระเป๋าเงินหรือเคราของเจ้ามา!" },
    yard_parried = { "Parried", "格挡", "ปัดได้" },
    yard_beaten = { "Enough, enough! I yield!", "够了够了！我认输！", "พอแล้ว พอแล้ว! ข้ายอมแพ้!" },
}

local STRENGTH, PACE, REACH, HEAD, REST = 1000, 2.8, 2.4, 2, 2.5
local STRIKE, GREAT = { move = "Strike", lands = 0.4 }, { move = "Great", lands = 0.66 } -- seconds from the start of a movement to its blow
local SQUADS = {
    { name = "guard", banner = "Guard", leader = "FightKnight", model = "FightKnight", plate = "PlateOwn", bar = "BarGreen", sign = "Shield", cry = "yard_cheered" },
    { name = "bandit", banner = "Bandits", leader = "FightChief", model = "FightBandit", plate = "PlateFoe", bar = "BarRed", sign = "Sword", cry = "yard_dared", foe = true },
}

local yard = { name = "yard", sign = "SignDummy", scene = "Yard" }
local fighters, loader

local function flat(x, z) return cs.Vector3(x, 0, z) end

-- He walks from his banner to his place in the yard, where his opponent of the other squad waits.
local function muster(fighter)
    fighter.life, fighter.down, fighter.next = STRENGTH, 0, 1 + math.random()
    fighter.moves:Play "Ready"
    fighter.body.Position = fighter.home
    fighter.body.Rotation = cs.Quaternion.Euler(0, 0, 0)
    signs.life(fighter.title, 1)
    fighter.way = signs.way(fighter.home, fighter.place, fighter.squad.foe)
end

local function enlist(squad, index)
    local fighter = { squad = squad }
    local banner = cs.GameObject.Find(squad.banner).Transform
    local side = squad.foe and 1 or -1
    fighter.place = flat(side * REACH / 2 + (index % 2 - 0.5) * 1.1, 6.4 - index * 3.6)
    fighter.home = banner.Position + flat((index - 2.5) * 1.5, 0)
    loader:LoadGameObject(index == 1 and squad.leader or squad.model, function(object) fighter.object = object end, cs.ResourceLoadMethod.Sync)
    fighter.body = fighter.object.Transform
    fighter.body:SetParent(banner, true)
    fighter.moves = fighter.object:AddComponent(cs.Animator)
    fighter.object:AddComponent(cs.Footsteps).Ground = "Grass"
    loader:LoadAsset("FightMoves", function(moves) fighter.moves.Controller = moves end, cs.ResourceLoadMethod.Sync)
    fighter.title = signs.name(fighter.body, HEAD, "yard_" .. squad.name .. "_" .. index, {
        sign = index == 1 and "Crown" or squad.sign, plate = squad.plate, bar = squad.bar, life = 1, rank = index == 1 and not squad.foe and "yard_rank" or nil,
        onClick = function()
            signs.say(fighter.object, texts.get(squad.cry), HEAD + 1.6, 2.5)
            fighter.cheered = true
        end })
    muster(fighter)
    return fighter
end

local function walk(fighter, seconds)
    local way = fighter.place - fighter.body.Position
    local step = PACE * seconds
    fighter.moves:SetBool("Runs", way.Length > step)
    if way.Length > step then
        fighter.body.Rotation = cs.Quaternion.LookRotation(way)
        fighter.body.Position = fighter.body.Position + way.Normalized * step
        return
    end
    fighter.body.Position = fighter.place
    if fighter.way then signs.removeLine(fighter.way) end
    fighter.way = nil
end

-- Lifts his weapon. Whoever has been cheered on strikes a great blow.
local function strike(fighter)
    fighter.blow = (fighter.cheered or math.random() > 0.88) and GREAT or STRIKE
    fighter.next = fighter.blow.lands
    fighter.moves:CrossFadeSeconds(fighter.blow.move, 0.08)
end

local function fall(fighter)
    fighter.down, fighter.blow = REST, nil
    fighter.moves:CrossFadeSeconds("Fall", 0.1)
    signs.say(fighter.object, texts.get "yard_beaten", HEAD, REST)
end

-- His weapon has come down on the other one.
local function land(fighter, other)
    local great = fighter.blow == GREAT
    fighter.blow, fighter.next = nil, 0.9 + math.random()
    sounds.play("Blow", other.object)
    if not great and math.random() < 0.14 then return signs.word(other.body, texts.get "yard_parried") end
    local points = math.random(60, 170) * (great and 3 or 1)
    if great then fighter.cheered = false end
    other.life = math.max(0, other.life - points)
    signs.life(other.title, other.life / STRENGTH)
    if great then signs.greatBlow(other.body, points) else signs.blow(other.body, points, not other.squad.foe) end
    if other.life > 0 then return end
    fall(other)
    fighter.life = math.min(STRENGTH, fighter.life + 250)
    signs.life(fighter.title, fighter.life / STRENGTH)
    signs.healing(fighter.body, 250)
end

local function update(seconds)
    for i, fighter in ipairs(fighters) do
        local other = fighters[(i + #fighters // 2 - 1) % #fighters + 1]
        if fighter.down > 0 then
            fighter.down = fighter.down - seconds
            if fighter.down <= 0 then muster(fighter) end
        elseif fighter.way then
            walk(fighter, seconds)
        else
            fighter.body.Rotation = cs.Quaternion.LookRotation(other.place - fighter.place)
            fighter.next = fighter.next - seconds
            if fighter.next <= 0 and other.down <= 0 and not other.way then
                if fighter.blow then land(fighter, other) else strike(fighter) end
            end
        end
    end
end

function yard.arrive()
    signs.open()
    loader = cs.ResourceLoader.Create()
    fighters = {}
    for _, squad in ipairs(SQUADS) do
        for index = 1, 4 do fighters[#fighters + 1] = enlist(squad, index) end
    end
    cs.FrameUpdateManager.AddUpdate(nil, 0, update)
end

function yard.leave()
    cs.FrameUpdateManager.DelUpdate(update)
    signs.close()
    cs.ResourceLoader.Destroy(loader)
    fighters, loader = nil, nil
end

return yard
