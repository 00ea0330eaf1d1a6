-- The fight at the bandits' camp. The rules decide it and tell what happens; this shows it, and passes on what the player orders.

local absence = require "absence"
local guide = require "guide"
local json = require "json"
local player = require "player"
local publisher = require "publisher"
local screens = require "screens"
local signs = require "signs"
local skills = require "fight_skills"
local sounds = require "sounds"
local texts = require "texts"

texts.add {
    fight_title = { "The bandits' camp", "强盗营地", "ค่ายโจร" },
    fight_about = { "Three heroes against a band of robbers.", "三位英雄对抗一伙强盗。", "วีรบุรุษสามคนสู้กับกลุ่มโจร" },
    fight_hint = { "Touch a skill, or drag it to a target.", "轻触技能，或将其拖到目标上。", "แตะทักษะ หรือลากไปยังเป้าหมาย" },
    fight_1 = { "Rowan", "罗恩", "โรวัน" }, fight_2 = { "Linnet", "琳妮特", "ลินเน็ต" }, fight_3 = { "Ember", "安柏", "เอ็มเบอร์" },
    fight_11 = { "Robber", "强盗", "โจร" }, fight_12 = { "Poacher", "偷猎者", "พรานเถื่อน" }, fight_13 = { "Grim Hask", "冷面哈斯克", "แฮสก์จอมโหด" },
    fight_won = { "The camp is yours!", "营地归您了！", "ค่ายเป็นของคุณแล้ว!" },
    fight_won_about = { "The bandits are beaten.", "强盗被打败了。", "โจรพ่ายแพ้แล้ว" },
    fight_lost = { "There were too many of them", "寡不敌众", "พวกมันมากเกินไป" },
    fight_lost_about = { "Use your skills as soon as they are ready.", "技能就绪后，马上使出来。", "ใช้ทักษะทันทีที่พร้อม" },
    fight_on = { "March on", "继续行军", "เดินทัพต่อ" },
    fight_again = { "Fight again", "再战一次", "สู้อีกครั้ง" },
    fight_leave = { "Leave the fight?", "离开战斗？", "ออกจากการต่อสู้หรือ" },
    fight_leave_about = { "The First Guard will withdraw without loot.", "第一卫队会撤退，也得不到战利品。", "กองทหารยามที่หนึ่งจะถอยทัพโดยไม่ได้รางวัล" },
    fight_leave_yes = { "Withdraw", "撤退", "ถอยทัพ" }, fight_leave_no = { "Stay", "留下", "อยู่ต่อ" },
}

local Battle, Rules = cs.BattleUtility, cs.BattlePlugin_PInvoke
local PLAYER, FIELD = 1, 1
local GRID, ROW = 6.928203, 6
local COLUMNS, ROWS = 5, 8
local SLOW, RUN = 0.3, 1.5
local READING = 0.8 -- seconds from one number over somebody to the next
local STRIKING = 1 -- second after the end in which the enter key may still mean a blow, and would send the card away unread
local PATIENCE = 10 -- seconds, for models that may never come
local SKILL, GREAT_SKILL = 211, 212 -- the buttons at which the steward points

-- What a hero looks like, by his number in the rules.
local KINDS = {
    [1] = { model = "FightKnightRole", size = 4.2, face = "FightFaceKnight", skills = { 12, 13, 14 } },
    [2] = { model = "FightArcherRole", size = 3.9, face = "FightFaceArcher", skills = { 22, 23, 24 } },
    [3] = { model = "FightMageRole", size = 3.9, face = "FightFaceMage", skills = { 32, 33, 34 } },
    [11] = { model = "FightBanditRole", size = 3.8 },
    [12] = { model = "FightPoacherRole", size = 3.7 },
    [13] = { model = "FightChiefRole", size = 5, isBoss = true },
}
-- Column and row of each.
local OWN = { { 1, 2, 2 }, { 2, 1, 0 }, { 3, 3, 0 } }
local FOES = { { 11, 1, 5 }, { 11, 3, 5 }, { 11, 2, 6 }, { 12, 0, 7 }, { 12, 4, 7 }, { 13, 2, 7 } }

-- Who leads a troop into a fight sets onEnd(hasWon). It is called once: when the fight is won, or when the player leaves it without that. He goes
-- back to the place from which he has come.
local fight = { name = "fight", sign = "SignSword", scene = "Fight" }
local visit, screen, units, heroes, tasks, camera, home, isOpen
local clock, pace, isHeld, hasOrdered, shaking, darks, isOver, isReady, hasBegun, hasWon, walks, waited
local before -- the player as the realm told him last, while the loot of the camp is still to come

local function position(q, r) return cs.Vector3((q + r / 2 - (COLUMNS - 0.5) / 2) * GRID, 0, (r - (ROWS - 1) / 2) * ROW) end

local function cell(point)
    local r = math.floor(point.z / ROW + (ROWS - 1) / 2 + 0.5)
    return math.floor(point.x / GRID + (COLUMNS - 0.5) / 2 - r / 2 + 0.5), r
end

-- On the fight's own clock, which a great blow slows down.
local function after(seconds, work) tasks[#tasks + 1] = { time = clock + seconds, work = work } end

local function setPace(value)
    pace = value
    local speed = isHeld and 0 or pace
    Battle.SetWorldSpeed(speed)
    cs.SkillUtility.SetWorldSpeed(speed)
end

-- While the steward explains a skill, the player can do nothing else, so nobody strikes until he has used it. Nor does anybody while he is away, or
-- is asked something.
local function hold()
    local isLesson = hasBegun and guide.pointsAt(SKILL, GREAT_SKILL)
    hasOrdered = hasOrdered and isLesson
    local isAway = absence.isNow() and not isOver
    player.setAway(isAway)
    local holds = isAway or not isOver and (visit.sheet ~= nil or isLesson and not hasOrdered)
    if holds == isHeld then return end
    isHeld = holds
    setPace(pace)
end

-- A great blow: the world holds its breath and goes dark, but for those whom it is about.
local function darken(unit, aim, seconds)
    for _, other in pairs(units) do
        if other == unit or (other.place - aim).Length < GRID * 2.4 then Battle.SetRoleRenderQueue(other.id, false) end
    end
    darks = darks + 1
    Battle.SetSkillDarkActive(true)
    setPace(SLOW)
    after(seconds, function()
        shaking = 0.45
        darks = darks - 1
        if darks > 0 then return end
        setPace(1)
        Battle.SetSkillDarkActive(false)
        for id in pairs(units) do Battle.SetRoleRenderQueue(id, true) end
    end)
end

local function add(id, side, kind, column, row)
    local q = column - row // 2
    local look = KINDS[kind]
    local unit = { id = id, hero = kind, side = side, kind = look, place = position(q, row), life = 1, goal = position(q, row) }
    units[id] = unit
    Battle.AddRole(id, look.model, 0, look.size, false, true, 0, nil, 1.2, look.isBoss == true)
    local start = unit.place + cs.Vector3(0, 0, side == PLAYER and -26 or 20)
    Battle.SetRolePos(id, start.x, 0, start.z)
    Battle.SetRoleDir(id, side == PLAYER and 0 or 180)
    unit.transform = Battle.GetRoleTransform(id)
    return { unit = id, hero = kind, q = q, r = row }
end

local function walk(unit, goal, speed)
    unit.place, unit.isWalking, unit.arrived = goal, true, nil
    walks = walks + 1
    Battle.RoleStartMove(unit.id, walks, goal.x, 0, goal.z, speed)
    cs.BattleMgr.Instance:SetActionBoolParam(unit.id, "Runs", true)
end

local function order(content)
    hasOrdered = true
    return Rules.PushBattleInput_Json(FIELD, PLAYER, json.write(content))
end

-- What the rules tell.

local tells = {}

-- Robbers are many; only those who matter have a name. In a wide window all are small, and the heroes' names stand on their cards alone.
local function showTitle(unit)
    local isWide, isOwn = cs.Screen.Width > cs.Screen.Height, unit.side == PLAYER
    local isNamed = unit.kind.isBoss or isOwn and not isWide
    if unit.title then signs.remove(unit.title) end
    unit.title = signs.name(unit.transform, unit.kind.size * 2.1, isNamed and "fight_" .. unit.hero or nil, {
        plate = isOwn and "PlateOwn" or "PlateFoe", bar = isOwn and "BarGreen" or "BarRed", life = unit.life })
end

function tells.began(news)
    for _, one in ipairs(news.units) do
        local unit = units[one.unit]
        unit.most = one.health
        showTitle(unit)
    end
end

function tells.walks(news)
    local unit = units[news.unit]
    walk(unit, position(news.q, news.r), 1000 / news.time)
end

function tells.acts(news)
    local unit, target, look = units[news.unit], units[news.target], skills.looks[news.skill]
    local aim = target and target.place or position(news.q, news.r)
    unit.isWalking = false
    Battle.RoleStopMove(unit.id)
    cs.BattleMgr.Instance:SetActionBoolParam(unit.id, "Runs", false)
    if (aim - unit.place).Length > 0.1 then Battle.SetRoleDirForwardPos(unit.id, aim.x, 0, aim.z) end
    Battle.PlayRoleAction(unit.id, look.action, false)
    if look.isGreat then darken(unit, aim, news.windup / 1000) end
    local card = heroes[news.unit]
    if card then card:use(news.skill, news.cooldown / 1000) end
    after(news.windup / 1000, function()
        if unit.life <= 0 then return end
        local hand = Battle.GetRoleModelPoint(unit.id, look.action == "Shoot" and 6 or 5) or unit.transform
        skills.strike(look, unit.transform, hand.Position, aim + cs.Vector3(0, 3, 0), target and Battle.GetRoleModelPoint(target.id, 13), (news.lands - news.windup) / 1000)
    end)
    after(news.lands / 1000, function() skills.land(look, aim) end)
end

-- Whether somebody stands left of those around him.
local function isLeft(unit)
    local away = 0
    for _, other in pairs(units) do
        if other.life > 0 and (other.place - unit.place).Length < GRID * 2.5 then away = away + other.place.x - unit.place.x end
    end
    return away > 0
end

-- Many strike at once. Their numbers fly apart, and blows that follow closely are told as one, or nobody could read them.
local function tellBlow(unit, amount)
    if unit.untold then
        unit.untold = unit.untold + amount
        return
    end
    unit.untold = amount
    after(math.max(0, (unit.told or 0) + READING - clock), function()
        signs.blow(Battle.GetRoleModelPoint(unit.id, 13) or unit.transform, unit.untold, isLeft(unit))
        unit.untold, unit.told = nil, clock
    end)
end

function tells.hurt(news)
    local unit, look = units[news.unit], skills.looks[news.by]
    unit.life = news.health / unit.most
    signs.life(unit.title, unit.life)
    if heroes[unit.id] then heroes[unit.id]:setLife(unit.life) end
    local chest = Battle.GetRoleModelPoint(unit.id, 13) or unit.transform
    if news.amount < 0 then
        signs.healing(chest, -news.amount)
        skills.follow("FightHealing", Battle.GetRoleModelPoint(unit.id, 1), 1.2)
        return
    end
    if look and (look.isGreat or news.amount > 120) then
        signs.greatBlow(chest, news.amount)
    else
        tellBlow(unit, news.amount)
    end
    if not look then return end
    Battle.SetRoleHurtEffect(unit.id, true)
    sounds.play("Blow", unit.transform.GameObject)
    skills.show("FightHit", unit.transform.Position + cs.Vector3(0, unit.kind.size, 0), 0.8)
    if news.stun == 0 or unit.life <= 0 then return end
    Battle.PlayRoleAction(unit.id, "Dizzy", false)
    skills.follow("FightStars", Battle.GetRoleTransform(unit.id), news.stun / 1000)
    after(news.stun / 1000, function() if unit.life > 0 then Battle.PlayRoleAction(unit.id, "Ready", false) end end)
end

function tells.burns(news)
    local unit = units[news.unit]
    if unit.flames then cs.SkillUtility.BreakSkill(unit.flames) end
    unit.flames = news.time > 0 and skills.follow("FightBurning", unit.transform, news.time / 1000) or nil
end

function tells.fell(news)
    local unit = units[news.unit]
    unit.life, unit.isWalking = 0, false
    signs.remove(unit.title)
    unit.title = nil
    tells.burns { unit = unit.id, time = 0 }
    Battle.RoleStopMove(unit.id)
    Battle.PlayRoleAction(unit.id, "Fall", false)
    if heroes[unit.id] then heroes[unit.id]:fall() end
    after(3.5, function() if unit.side ~= PLAYER then Battle.SetRoleActive(unit.id, false) end end)
end

local KINDS_OF_NEWS = { "began", "walks", "acts", "hurt", "burns", "fell" }

function MsgToPlayerCallback_Lua(_, kind, text) tells[KINDS_OF_NEWS[kind]](json.read(text)) end

-- What the camp has brought. The realm decides on it, so it may come late, and something else before it; the loot is of all three goods.
local function showLoot()
    if not before then return end
    local last, now = before, player.get()
    before = now
    for part, good in pairs { Coin = "gold", Wood = "wood", Food = "food" } do
        local gain = now[good] - last[good]
        if gain <= 0 then return end
        screen:write("Result/Loot/" .. part .. "/Count", "+" .. texts.count(gain))
    end
    before = nil
    screen:show("Result/Loot", true)
end

local function writeResult()
    local key = hasWon and "fight_won" or "fight_lost"
    screen:write("Result/Title", texts.get(key))
    screen:write("Result/About", texts.get(key .. "_about"))
    screen:write("Result/Again/Label", texts.get(hasWon and visit.from and "fight_on" or "fight_again"))
end

function NotifyBattleResultCallback_Lua(text)
    hasWon, isOver = json.read(text).winner == PLAYER, true
    before = hasWon and fight.onEnd and player.get() or nil -- nothing comes to who only practises
    player.remember "fight"
    if hasWon and fight.onEnd then fight.onEnd(true) end
    for _, card in pairs(heroes) do card:retire() end
    for _, unit in pairs(units) do
        if unit.life > 0 then after(0.9, function() Battle.PlayRoleAction(unit.id, "Cheer", false) end) end
    end
    after(2.2, function()
        writeResult()
        screen:show("Result/Glitter", hasWon)
        screen:show("Result", true)
        visit:after(STRIKING, function()
            if isOver and not screens.panel() then screen:part("Result/Again", cs.Button):Select() end -- else he may be writing there
        end)
        sounds.play(hasWon and "SmallBell" or "PanelCloses")
    end)
end

-- What the player orders.

local Card = {}
Card.__index = Card

-- The nearest foe, or the friend who needs help most.
local function choose(unit, look)
    local best, least
    for _, other in pairs(units) do
        if other.life > 0 and (other.side == unit.side) == (look.isKind == true) then
            local worth = look.isKind and other.life or (other.place - unit.place).Length
            if not least or worth < least then best, least = other, worth end
        end
    end
    return best
end

local function ground(touch)
    local ray = cs.CameraMgr.Instance:GetCameraByType(cs.E_Camera_Def.SceneCamera):ScreenPointToRay(cs.Vector3(touch.Position.x, touch.Position.y, 0))
    return ray.Origin + ray.Direction * (-ray.Origin.y / ray.Direction.y)
end

function Card:addSkill(index, skill)
    local unit, look = self.unit, skills.looks[skill]
    local button = self.row:Find("Skill" .. index)
    button:Find("Sign"):GetComponent(cs.UIDynamicImage).CurrentSprite = look.sign
    self.skills[skill] = { rest = button:Find("Rest"):GetComponent(cs.Image), left = 0, length = 1 }
    local function isReady() return not isOver and isReady and unit.life > 0 and self.skills[skill].left <= 0 end
    local aimed
    button:GetComponent(cs.Button).Clicked:Add(function()
        local target = not aimed and isReady() and choose(unit, look)
        if not target then return end
        order { unit = unit.id, skill = skill, target = target.id }
        skills.preview(look, unit.place, target.place)
        after(0.45, Battle.SkillShapeHide)
    end)
    cs.DragListenerHelper.AddBeginDrag(button, function() aimed = isReady() end)
    cs.DragListenerHelper.AddDrag(button, function(_, touch) if aimed then skills.preview(look, unit.place, ground(touch)) end end)
    cs.DragListenerHelper.AddEndDrag(button, function(_, touch)
        if not aimed then return end
        aimed = false
        Battle.SkillShapeHide()
        -- Whoever is called to another window in the middle of it doesn't strike.
        if not touch.MayClick then return end
        local aim = ground(touch)
        local q, r = cell(aim)
        local met = { unit = unit.id, skill = skill, q = q, r = r }
        if not look.shape then
            -- It needs somebody: the one nearest to the finger.
            local target = choose({ side = unit.side, place = aim }, look)
            met.target = target and target.id
        end
        if r >= 0 then order(met) end
    end)
end

function Card:use(skill, seconds)
    local known = self.skills[skill]
    if known then known.left, known.length = seconds, seconds end
end

function Card:writeName() self.row:Find("Name"):GetComponent(cs.Text).text = texts.get("fight_" .. self.unit.hero) end

function Card:setLife(life) self.life.FillAmount = life end

-- Arrow keys pass over skills that are of no use any more.
function Card:retire() self.row:GetComponent(cs.CanvasGroup).Interactable = false end

function Card:fall()
    self.row:GetComponent(cs.CanvasGroup).Alpha = 0.45
    self:retire()
end

function Card:update(seconds)
    for _, known in pairs(self.skills) do
        if known.left > 0 then
            known.left = known.left - seconds
            known.rest.FillAmount = math.max(0, known.left / known.length)
        end
    end
end

local function addCard(unit)
    local row = screen:addRow "Heroes"
    local card = setmetatable({ unit = unit, row = row, skills = {}, life = row:Find("Life/Bar"):GetComponent(cs.Image) }, Card)
    row:Find("Face"):GetComponent(cs.UIDynamicImage).CurrentSprite = unit.kind.face
    card:writeName()
    for index, skill in ipairs(unit.kind.skills) do card:addSkill(index, skill) end
    heroes[unit.id] = card
    if unit.id > 1 then return end
    guide.mark(row:Find "Skill1", SKILL)
    guide.mark(row:Find "Skill3", GREAT_SKILL)
end

-- The fight itself.

local function clear()
    Rules.TerminateRoleBattleFields(PLAYER)
    cs.SkillUtility.Clear()
    for id, unit in pairs(units or {}) do
        if unit.title then signs.remove(unit.title) end
        Battle.RemoveRole(id)
    end
end

local function begin()
    clear()
    screen:clearRows "Heroes"
    screen:show("Result", false)
    units, heroes, tasks, clock, shaking, darks, walks, waited, isOver, isReady, hasBegun = {}, {}, {}, 0, 0, 0, 0, 0, false, false, false
    isHeld, hasOrdered = false, false
    Battle.SetSkillDarkActive(false)
    setPace(1)
    local enemies, own = {}, {}
    for i, foe in ipairs(FOES) do enemies[i] = add(10 + i, 0, foe[1], foe[2], foe[3]) end
    for i, hero in ipairs(OWN) do
        own[i] = add(i, PLAYER, hero[1], hero[2], hero[3])
        addCard(units[i])
    end
    Rules.CreateBattleField_Json(FIELD, json.write { width = COLUMNS, height = ROWS, seconds = 180, seed = math.random(1, 99999), enemies = enemies })
    Rules.PlaceInitialHero_Json(FIELD, PLAYER, json.write { heroes = own })
end

-- Everybody steps up once all are there.
local function stepUp(seconds)
    waited = waited + seconds
    for id in pairs(units) do
        if waited < PATIENCE and not Battle.CheckRoleObjReady(id) then return end
    end
    isReady = true
    if not isOpen then visit:openCurtain() end
    isOpen = true
    for _, unit in pairs(units) do walk(unit, unit.goal, RUN) end
    after(2.9, function()
        hasBegun = true
        order { begin = true }
    end)
end

local function update(seconds)
    if not isReady then return stepUp(seconds) end
    hold()
    local passed = isHeld and 0 or seconds * pace
    clock = clock + passed
    for i = #tasks, 1, -1 do
        if tasks[i].time <= clock then table.remove(tasks, i).work() end
    end
    Rules.Update(math.floor(clock * 1000))
    for _, card in pairs(heroes) do card:update(passed) end
    for _, unit in pairs(units) do
        -- Whoever goes on to the next cell doesn't stop between them.
        if unit.isWalking and unit.arrived and clock - unit.arrived > 0.1 then
            unit.isWalking = false
            cs.BattleMgr.Instance:SetActionBoolParam(unit.id, "Runs", false)
        end
    end
    shaking = math.max(0, shaking - seconds)
    Battle.SetVolumeRadialBlur(shaking * 0.5)
    local reach = shaking * shaking * 7
    camera.Position = home + cs.Vector3(math.sin(shaking * 90) * reach, math.cos(shaking * 70) * reach, 0)
end

function guide.waits.fighting() return hasBegun end

function guide.waits.fought() return isOver end

function fight.arrive(arrived)
    visit, isOpen = arrived, false
    signs.open "fight"
    screen = arrived:addPanel "FightScreen"
    camera = cs.GameObject.Find("Camera").Transform
    home = camera.Position
    cs.LuaHelper.BattleEngineConfigInit()
    cs.LuaHelper.SetBattleLogCallback()
    cs.LuaHelper.InitBattlePlugin(cs.LuaHelper.GetPersistentDataPath() .. "/config/rules", false)
    cs.LuaHelper.SetupSendMsgToPlayer()
    cs.LuaHelper.SetupNotifyBattleResult()
    Battle.BattleStart(false)
    Battle.SkillShapeInit()
    Battle.BindRoleMoveComplete(function(id) units[id].arrived = clock end)
    screen:onClick("Result/Again", function()
        if hasWon and visit.from then visit:leave(visit.from) else begin() end
    end)
    guide.mark(screen:part "Result/Again", 213)
    begin()
    screens.onShape.fight = function()
        for _, unit in pairs(units) do
            if unit.title then showTitle(unit) end
        end
    end
    player.onLanguage.fight = function()
        for _, card in pairs(heroes) do card:writeName() end
        if isOver then writeResult() end
    end
    player.onChange.fight = showLoot
    cs.FrameUpdateManager.AddUpdate(nil, 0, update)
    return true
end

-- Whoever leaves his troop in the middle of it has lost.
function fight.back()
    if isOver or not fight.onEnd then return visit:goBack() end
    local sheet = visit:ask("fight_leave", function() visit:goBack() end)
    sheet:part("Panel/No", cs.Button):Select() -- the enter key may still mean a blow
end

function fight.leave()
    screen:show("Result/Glitter", false) -- it would shine through the curtain
    if isOver and hasWon then publisher.celebrate() elseif fight.onEnd then fight.onEnd(false) end
    cs.FrameUpdateManager.DelUpdate(update)
    clear()
    cs.LuaHelper.ReleaseBattlePlugin()
    isHeld, before = false, nil
    setPace(1)
    player.setAway(false)
    Battle.UnBindRoleMoveComplete()
    Battle.SkillShapeHide()
    Battle.BattleEnd()
    signs.close()
    screens.onShape.fight, player.onLanguage.fight, player.onChange.fight = nil, nil, nil
    units, heroes, tasks, screen, camera, visit = nil, nil, nil, nil, nil, nil
    fight.onEnd = nil
end

return fight
