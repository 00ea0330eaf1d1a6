-- How the skills of a fight look and sound. What they do stands in the rules, under the same numbers.

local sounds = require "sounds"

local Skills = cs.SkillUtility
local NONE, GRID = cs.Vector3(0, 0, 0), 6.928203

-- action: the movement. shot: what flies to the aim, or to the one who is meant. strike: goes with the blow itself. blast: what is seen
-- where it lands. shape: what the player sees while he aims, in thousandths of a cell.
local looks = {
    [11] = { action = "Strike" },
    [12] = { action = "Bash", sign = "SkillShieldBlow", blast = "FightQuake" },
    [13] = { action = "Strike", sign = "SkillWideBlow", strike = "FightSweep", wide = 0.62, shape = "sector", reach = 1300, angle = 240 },
    [14] = { action = "Great", sign = "SkillGreatBlow", strike = "FightSweep", wide = 1, shape = "sector", reach = 2300, angle = 110, isGreat = true },
    [21] = { action = "Shoot", shot = "FightArrow" },
    [22] = { action = "Shoot", sign = "SkillFireArrow", shot = "FightFireArrow" },
    [23] = { action = "Shoot", sign = "SkillLongShot", shot = "FightFireArrow", flies = 8, shape = "ray", reach = 8000, width = 900 },
    [24] = { action = "Shoot", sign = "SkillArrowRain", rain = "FightRain", shape = "circle", reach = 1500 },
    [31] = { action = "Cast", shot = "FightBolt" },
    [32] = { action = "Cast", sign = "SkillHeal", shape = "circle", reach = 1500, isKind = true },
    [33] = { action = "Cast", sign = "SkillFire", shot = "FightFireball", blast = "FightBlast", shape = "circle", reach = 1500 },
    [34] = { action = "Cast", sign = "SkillStorm", blast = "FightBlast", blasts = 7, shape = "circle", reach = 2500, isGreat = true },
    [41] = { action = "Strike" },
    [42] = { action = "Shoot", shot = "FightArrow" },
    [43] = { action = "Strike" },
    [44] = { action = "Great", blast = "FightQuake", shape = "circle", reach = 1500 },
}

local skills = { looks = looks }
local last = 0

local function number()
    last = last + 1
    return last
end

-- An effect on the ground, which goes by itself.
function skills.show(effect, place, seconds)
    Skills.CreatePosArea(number(), effect, "", place, NONE, seconds or 2, 0, nil, nil, false, 1)
end

-- An effect that stays with somebody; gives its number.
function skills.follow(effect, target, seconds)
    local id = number()
    Skills.CreateTrackArea(id, effect, "", target, NONE, seconds, 0, nil, nil, false, true, 0, 1, 1)
    return id
end

-- Lets a shot go, to arrive after so many seconds.
local function shoot(look, from, aim, target, seconds)
    local way = aim - from
    if look.flies then
        local speed = way.Length / GRID / math.max(seconds, 0.1)
        Skills.CreateLineBullet(number(), look.shot, "", from, aim, NONE, 600, look.flies, 0, speed, 0, nil, nil, 1)
    elseif target then
        local speed = (target.Position - from).Length / GRID / math.max(seconds, 0.1)
        Skills.CreateTrackBullet(number(), look.shot, "", target, nil, from, NONE, 0, 0, speed, 1, nil, nil, 1)
    else
        Skills.CreatePosBullet(number(), look.shot, "", from, aim, NONE, 0, 0, way.Length / GRID / math.max(seconds, 0.1), 1, nil, nil, 1)
    end
end

-- The moment of the blow or the shot. `hand` is where shots start, `target` whom it is aimed at, if it is at somebody.
function skills.strike(look, by, hand, aim, target, seconds)
    sounds.play(look.shot and "BowString" or look.action == "Cast" and "FireRush" or "Blade", by.GameObject)
    if look.shot then shoot(look, hand, aim, target, seconds) end
    if look.rain then skills.show(look.rain, aim, 2.4) end
    if look.strike then
        Skills.CreateLineSelf(number(), look.strike, "", by.Position, (aim - by.Position).Normalized, NONE, 1.4, 0, function(effect)
            effect.Transform.LocalScale = cs.Vector3(look.wide, 1, look.wide)
        end, nil, 1)
    end
end

-- The moment in which it lands.
function skills.land(look, aim)
    if not look.blast then return end
    sounds.play(look.blast == "FightBlast" and "FireRush" or "Blow")
    skills.show(look.blast, aim)
    for i = 2, look.blasts or 1 do
        local angle = i * math.pi / 3
        skills.show(look.blast, aim + cs.Vector3(math.cos(angle), 0, math.sin(angle)) * (GRID * 1.4))
    end
end

-- What a skill would meet, as it is seen on the ground.
function skills.preview(look, from, aim)
    local Battle = cs.BattleUtility
    if look.shape == "sector" then Battle.SkillShapeShowSector(look.reach, look.angle, from, aim)
    elseif look.shape == "ray" then Battle.SkillShapeShowRay(look.reach, look.width, from, aim, 0)
    else Battle.SkillShapeShowCircle(look.shape and look.reach or 500, aim) end
end

return skills
