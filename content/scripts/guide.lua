-- The steward, who leads a new player through the first evening. Every place has its lessons, and what the player has by now says which of them
-- he still needs. So he may leave at any time or do things on his own, and the guide goes on wherever he is.

local errand = require "errand"
local player = require "player"
local screens = require "screens"
local server = require "server"
local texts = require "texts"

texts.add {
    guide_steward = { "The steward", "管家", "พ่อบ้าน" },
    guide_alone = { "Would you rather look around alone? Touch the button above once more, and I won't come again.", "您想自己四处看看吗？再点一次上方按钮，我就不再来打扰了。", "อยากเดินดูเองหรือ แตะปุ่มด้านบนอีกครั้ง แล้วข้าจะไม่มารบกวนอีก" },
    guide_house = { "Welcome home, {1}! Your people need one more roof. Let us build.", "欢迎回家，{1}！您的子民还缺房子，我们来建吧。", "ยินดีต้อนรับกลับบ้าน {1}! ชาวเมืองต้องการบ้านอีกหลัง มาสร้างกันเถอะ" },
    guide_cards = { "A cottage will do to begin with.", "第一栋，小屋就很好。", "หลังแรกเอากระท่อมก็พอ" },
    guide_plot = { "A good place! Drag the house if you like another one better.", "好地方！若想换个位置，拖动房子即可。", "ที่ตรงนี้ดีเลย! ถ้าชอบที่อื่นก็ลากบ้านไปได้" },
    guide_taken = { "Not there, something is in the way. Drag the house until the ground below it glows green.", "那里不行，有东西挡着。拖动房子，直到底下亮起绿光。", "ตรงนั้นไม่ได้ มีของขวางอยู่ ลากบ้านไปจนพื้นใต้บ้านเรืองแสงสีเขียว" },
    guide_builders = { "Here they come, with hammers and wood.", "他们带着锤子和木料来了。", "มากันแล้ว พร้อมค้อนกับไม้" },
    guide_built = { "How fine! Somebody is already lighting the fire.", "真漂亮！已经有人在生火了。", "สวยจริง! มีคนจุดเตาไฟแล้วด้วย" },
    guide_gate = { "Bandits are blocking our road. Come, out to the land!", "强盗占了我们的路。走，出城去！", "โจรยึดถนนของเราไว้ ไปกันเถอะ ออกไปนอกเมือง!" },
    guide_march = { "Their camp is near. Send out the First Guard!", "他们的营地就在附近。派出第一卫队！", "ค่ายของมันอยู่ใกล้ๆ ส่งกองทหารยามที่หนึ่งไป!" },
    guide_again = { "The First Guard had to withdraw. Send them out once more!", "第一卫队撤退了，再派他们出发吧！", "กองทหารยามที่หนึ่งต้องถอยทัพ ส่งพวกเขาออกไปอีกครั้งเถอะ!" },
    guide_follow = { "They know the way. Drag the land and look around.", "他们认得路。拖动画面，四处看看吧。", "พวกเขารู้ทาง ลากแผ่นดินดูรอบๆ ได้เลย" },
    guide_lead = { "The bandits are coming out! Lead the fight yourself, for more loot.", "强盗出来了！亲自指挥，战利品更多。", "โจรออกมาแล้ว! นำการต่อสู้ด้วยตัวเองเลย แล้วจะได้รางวัลมากขึ้น" },
    guide_skill = { "Every hero has three skills. Touch this one.", "每位英雄有三个技能。点这个试试。", "วีรบุรุษแต่ละคนมีสามทักษะ แตะอันนี้ดู" },
    guide_great = { "And now the great blow!", "现在，使出重击！", "ทีนี้ก็ฟาดครั้งใหญ่!" },
    guide_above = { "The road is free! Now see your land as the birds do.", "道路畅通了！像鸟儿一样俯瞰领地吧。", "ถนนโล่งแล้ว! มาดูแผ่นดินจากมุมของนกกัน" },
    guide_clouds = { "Clouds lie over what nobody knows yet. Where do they begin?", "无人知晓的地方都被云雾笼罩。它们从哪里开始？", "เมฆคลุมที่ที่ยังไม่มีใครรู้จัก มันเริ่มตรงไหนนะ" },
    guide_part = { "Here. Touch the clouds, and they part for {2} food.", "就在这里。轻触云雾，{2} 粮食即可拨开。", "ตรงนี้ แตะเมฆแล้วมันจะเปิดออก ใช้เสบียง {2}" },
    guide_home = { "What a day! They are waiting for you at home.", "多么精彩的一天！家里人在等您。", "ช่างเป็นวันที่ดี! ที่บ้านรอท่านอยู่" },
    guide_gift = { "Your people have put something together for you, {1}.", "{1}，您的子民凑了一份礼物，是他们的一点心意。", "ชาวเมืองรวบรวมของมาให้ท่าน {1}" },
    guide_realm = { "The realm is yours", "王国归您了", "อาณาจักรเป็นของคุณ" },
    guide_loop = { "There are more camps out there, and each one pays for another house.", "城外还有别的强盗营地，每攻下一座，就够再建一栋房子。", "ข้างนอกยังมีค่ายโจรอีก ยึดได้หนึ่งค่ายก็พอสร้างบ้านอีกหลัง" },
    guide_yours = { "Where to next? Try your luck at the fair, go down into the cellar, or see the night of lanterns.", "接下来去哪儿？到仲夏庆典试试手气，下地窖探险，或去看天灯之夜。", "ไปไหนต่อดี ลองเสี่ยงโชคที่งานกลางฤดูร้อน ลงไปสำรวจห้องใต้ดิน หรือไปชมคืนโคมลอย" },
    guide_left = { "Good luck, {1}! A gift waits in your stores.", "祝您好运，{1}！仓库里有一份礼物。", "โชคดี {1}! มีของขวัญรออยู่ในคลัง" },
}

local PAUSE = 1.2 -- seconds before a lesson, in which the player sees where he is
local LETTER = 0.03 -- seconds
local LONELY, READING = 7, 1 -- seconds for the second touch that skips all, and the first of them, in which it may be a mistake
local ABOVE = 6 -- between what he says and the button on it
local INK = cs.Color(0.227, 0.165, 0.11, 1)
local BLINK, PATIENCE = 0.5, 3 -- seconds for a button that was there to come back: until he falls silent, and until he begins anew
local USUAL, HIGHEST = 420, 340 -- how far the middle of a tip is above the lower edge, and at least below the upper one
local COVERED, ABOVE_IT = 0.45, 0.635 -- parts of the screen's height: what is lower would lie behind a tip, which then stands there

-- Kinds of entries: three of our own, and two of the client's.
local SAY, REMEMBER, WAIT = 4001, 4002, 3001
local CLICK, TOUCH = 100, 105

-- What has to be so before a step goes on, by the names in the guides. Each place adds its own.
local guide = { waits = {} }

-- Words for how things are now, by the names of texts in the guides: functions that give the name of the text to say instead, or nothing to be silent.
-- They may also tell how high on the screen, from 0 to 1, something is of which it tells, and where in the world his hand points at it instead of at
-- the button. Without a button it is an arrow.
guide.words = {}

local visit, here -- where the player is, and what is taught there
local lesson, since -- what runs, and for how long its step has lasted
local leave, unanswered, tipOf -- the button that sends the steward away, what is there instead of it at first, and while he says something
local button, missing -- to which a step points, and for how long it has been away
local told -- what his words and their place depend on
local aim -- where in the world he points now, if not at the button
local leadsOn, hasLedOn -- whether a touch is all that he waits for, and was at the step before
local hadKeys -- whether the player has steered with keys until now
local said, isNew -- what the steward says at this step, and whether the step is still to come
local pause, asked -- seconds until the next lesson, and in which the player may still say that he wants none
local frame = 0 -- seconds that one takes

-- The realm may not have heard of it yet.
local function hasFought() return #player.get().taken > 0 or not errand.isSeen() and errand.won() ~= nil end

local function hasExplored() return #player.get().explored > 0 end
local function hasGift() return player.hasSeen "gift" end

-- By place, with the numbers of their guides. One that is urgent ends as soon as it isn't needed any more.
local LESSONS = {
    city = {
        { number = 1, isDone = function() return player.get().has_built end },
        { number = 2, isDone = function() return hasFought() and hasExplored() end },
        { number = 8, isDone = hasGift },
    },
    wilds = {
        { number = 3, isDone = hasFought, isUrgent = true },
        { number = 5, isDone = hasExplored },
        { number = 7, isDone = hasGift },
    },
    fight = { { number = 4, isDone = function() return player.hasSeen "fight" end } },
    continent = {
        { number = 6, isDone = hasExplored },
        { number = 7, isDone = hasGift },
    },
}

function guide.waits.building() return player.get().has_built end

function guide.waits.built()
    for _, building in ipairs(player.get().buildings) do
        if building.ready > server.time() then return false end
    end
    return true
end

guide.waits.exploring = hasExplored

function guide.words.gate() return hasFought() and "above" or "gate" end

function guide.waits.nothing() return false end

local function panel() return cs.GuideSystem.getInstance():GetGuidePanel() end

-- A touch anywhere does that. Whoever has only keys finds a button around the words.
local function leadOn() cs.GuideSystem.getInstance():OnUIWidgetTrigger(0, -1, "", cs.EUIWidgetTriggerType.Click, nil) end

-- The button that sends him away stands on the corner of what he says.
local function placeLeave(box, growth)
    if not tipOf then box:Find("On"):GetComponent(cs.Button).Clicked:Add(leadOn) end
    tipOf = box.Parent
    leave, unanswered = tipOf.Parent:Find "Leave", tipOf.Parent:Find "Unanswered"
    for _, button in ipairs { leave, unanswered } do
        button.LocalScale = box.LocalScale
        button.LocalPosition = box.LocalPosition + cs.Vector3(box.Rect.width / 2 * growth, (box.Rect.height / 2 + ABOVE) * growth, 0)
    end
end

local function lookAt(words)
    if not guide.words[words] then return words, false end
    local now, place, target = guide.words[words]()
    return now, place ~= nil and place < COVERED, target
end

local function write(words, percent)
    local tip, growth = panel(), screens.growth()
    tip:Open()
    local room = tip:GetReallyResolution().y
    local isCovered
    words, isCovered, aim = lookAt(words)
    told = { words, isCovered }
    if not words then return tip:ClearTipDock() end
    local part = isCovered and ABOVE_IT or percent and percent / 100
    local height = math.min(part and room * part or USUAL * growth, room - HIGHEST * growth)
    tip:AddTipDock(cs.EDescBGType.Box, texts.get "guide_steward", texts.get("guide_" .. words, player.toldName(), player.exploring), INK, LETTER / math.max(frame, 0.001), 0,
        cs.Vector3(0, height - room / 2, 0), false, 0, "", 0, "", false)
    tip:SetAvatarEnable(true, "GuideSteward")
    tip.m_bDoing = true
    local box = tip:GetDescBG(cs.EDescBGType.Box)
    box.LocalScale = cs.Vector3(growth, growth, 1)
    tip:ListenTipDockWidget()
    placeLeave(box, growth)
end

local function say(words, percent)
    asked = nil
    if not words then return panel():ClearData() end
    said, isNew = { words, percent }, true
    write(table.unpack(said))
end

cs.LuaHelper.RegisterFunc(cs.LuaEventDefine.LUA_GuideExecuteNode, function(number, _, kind, _, _, first, second)
    if kind == SAY then return say(first, second) end
    if kind == REMEMBER then
        if first == "gift" and not hasGift() then visit:notice(texts.get "guide_realm", nil, true) end
        return player.remember(first)
    end
    if not isNew then said = nil end
    hasLedOn = leadsOn
    since, isNew, button, missing, leadsOn = 0, false, kind == CLICK and first or nil, 0, kind == TOUCH
    if kind == WAIT and second == 0 then return end -- it only asks
    print(("The guide %d waits for %s"):format(number, (kind == CLICK or kind == WAIT) and first or "a touch"))
end)

local function isSeen(number)
    local widget = cs.GuideGuidUtil.GetWidget(number, "")
    return cs.alive(widget) and widget.GameObject.ActiveInHierarchy
end

-- A step of the guide's own goes on when it is so, or when a button with that number is there, or after some seconds; its third value says which.
-- As long as the realm decides on a wish, nobody can say that it isn't so.
cs.LuaHelper.RegisterFunc(cs.LuaEventDefine.LUA_GuideCheckSign, function(_, _, kind, _, _, name, patience)
    if kind ~= WAIT then return false end
    local isSo = (guide.waits[name] or isSeen)(name) == true
    if not isSo and (since < patience or player.isWaiting()) then return false end
    cs.GuideWrapper.SetPortInt(2, isSo and 1 or 0)
    return true
end)

local function stop()
    lesson, said, asked = nil, nil, nil
    cs.GuideSystem.getInstance():OverGuide(false)
end

local function ask() write("alone", said and said[2]) end

local function sayAgain()
    if not lesson then return end
    if asked then ask() elseif said then write(table.unpack(said)) end
end

-- In a window of another shape he stands elsewhere.
screens.onShape.guide, player.onLanguage.guide = sayAgain, sayAgain

-- The panel's button calls it. One touch may be a mistake.
function SkipCurGuideStep()
    if not asked then
        asked = LONELY
        return ask()
    end
    stop()
    player.remember "alone"
    player.remember "gift"
    player.tell(texts.get("guide_left", player.toldName()))
end

-- Gives a button the number by which guides point at it.
function guide.mark(button, number)
    local mark = button.GameObject:AddComponent(cs["GameApp.Guide.GuideGuid"])
    mark.guid = number
    cs.GuideGuidUtil.AddGuid(mark)
end

-- Whether he waits for a touch on one of the buttons with these numbers.
function guide.pointsAt(...)
    for _, number in ipairs { ... } do
        if lesson and button == number then return true end
    end
    return false
end

-- Whether a touch anywhere is meant for him, or was when it began.
function guide.takesTouch() return lesson ~= nil and (leadsOn or hasLedOn and since < BLINK) end

function guide.arrive(arrived)
    visit, here, pause = arrived, LESSONS[arrived.place.name], PAUSE
end

function guide.leave()
    visit, here = nil, nil
    if lesson then stop() end
end

-- An open panel lies over all that he speaks of, unless he points at something on it.
local function isBehindPanel()
    local open = screens.panel()
    if not open then return false end
    local widget = button and cs.GuideGuidUtil.GetWidget(button, "")
    return not (cs.alive(widget) and widget.Transform:IsChildOf(open.root))
end

-- He is silent behind a panel, and when what he points at has gone. What stands on the corner of his words comes and goes with them.
local function showWords()
    local isSilent = isBehindPanel() or button ~= nil and missing > BLINK
    tipOf.LocalScale = isSilent and cs.Vector3.Zero or cs.Vector3.One
    local isThere, isEarly = tipOf.GameObject.ActiveSelf and not isSilent, asked ~= nil and asked > LONELY - READING
    leave.GameObject:SetActive(isThere and not isEarly)
    unanswered.GameObject:SetActive(isThere and isEarly)
    local on, events = tipOf:Find "Box/On", cs.EventSystem.Current
    on.GameObject:SetActive(leadsOn and not asked)
    -- It is there for keys alone: a pointer drags the land through his words. The first key begins with it, and his next words are another button.
    local hasKeys = events.SteersWithKeys
    on:GetComponent(cs.Image).RaycastTarget = hasKeys
    local isFree = not cs.alive(events.Selected) or not hadKeys and not cs.Input.TextArea -- nobody loses his cursor
    if hasKeys and isFree and not isSilent and on.GameObject.ActiveInHierarchy then events:Select(on.GameObject) end
    hadKeys = hasKeys
end

-- The guide's panel keeps the hand at the button; this comes after it. While he asks whether to go, the hand would be at the wrong one.
function guide.point()
    if not lesson then return end
    local target = said and aim
    local isHidden = asked or isBehindPanel()
    local finger = panel():GetFinger(cs.EFingerType[isHidden and "None" or button and "Click" or target and "Arrow" or "None"])
    if not finger or not target then return end
    local _, place = panel():WorldPosToUIPos(target, true, finger.LocalPosition)
    finger.LocalPosition = place
end

local function begin()
    for _, next in ipairs(here) do
        if not next.isDone() then
            lesson, since, button, pause = next, 0, nil, PAUSE
            cs.GuideWrapper.DoGuide(next.number, 0, nil, true)
            return
        end
    end
end

-- What he speaks of may have changed, or moved behind his words.
local function keepTrue()
    local words, isCovered
    words, isCovered, aim = lookAt(said[1])
    if words ~= told[1] or isCovered ~= told[2] then write(table.unpack(said)) end
end

-- The player may have closed what the button stood on, or have moved away from what he was shown. The lesson then begins anew.
local function isLost(seconds)
    local isThere = not button and (not said or told[1]) or button and isSeen(button)
    missing = isThere and 0 or missing + seconds
    return missing > PATIENCE
end

function guide.update(seconds)
    frame = seconds
    if not here then return end
    if not lesson then
        if hasGift() then
            here = nil -- nothing is left to teach
            return
        end
        if not screens.panel() then pause = pause - seconds end
        if pause < 0 then begin() end
        return
    end
    since = since + seconds
    if leave then showWords() end
    if not cs.GuideWrapper.bDoing then
        lesson, said, asked = nil, nil, nil
        if hasGift() then print "The guide has nothing more to show" end
    elseif lesson.isUrgent and lesson.isDone() or isLost(seconds) then
        stop()
    elseif asked then
        asked = asked - seconds
        if asked > 0 then return end
        asked = nil
        if said then write(table.unpack(said)) else panel():ClearTipDock() end
    elseif said then
        keepTrue()
    end
end

return guide
