-- What the publisher does for players: it translates what others say, takes complaints, honours gift codes and asks how they like the game.

local cache = require "cache"
local texts = require "texts"

local Event, Platform = cs.LuaEventDefine, cs.PlateformInterface
local TARGETS = { cn = "zh" } -- languages that the interpreter calls by other names
local MOST_REQUESTS = 30000 -- their numbers have 16 bits
local ABUSE = 1 -- the kind of a complaint
local VERDICTS = { granted = true, used = true, unknown = true } -- on gift codes
local COMPLETED = 1 -- how a survey can end
local SENT, IN_STORE = 3, 4 -- what a player does who has said what he thinks of the game
local FIRST_VICTORY, VICTORIES_BETWEEN = 3, 10 -- after which he is asked

texts.add {
    chat_translated = { "{1} · translated", "{1} · 译文", "{1} · แปลแล้ว" },
    chat_untranslated = { "The interpreter finds nothing to translate there.", "翻译官说没有什么可译的。", "ล่ามไม่พบอะไรที่จะแปล" },
    chat_complain = { "Report these words?", "要举报这句话吗？", "รายงานคำพูดนี้ไหม" },
    chat_complain_about = { "The gatekeepers will read them.", "守门人会读到它。", "คนเฝ้าประตูจะอ่านคำพูดนี้" },
    chat_complain_yes = { "Report", "举报", "รายงาน" },
    chat_complain_no = { "Let it be", "算了", "ช่างเถอะ" },
    chat_reported = { "The gatekeepers will look into it. Thank you.", "守门人会去查看的，谢谢您。", "คนเฝ้าประตูจะไปดูให้ ขอบคุณ" },
    gift_title = { "Gift code", "礼包码", "โค้ดของขวัญ" },
    gift_hint = { "Such as FIRSTLIGHT", "例如 FIRSTLIGHT", "เช่น FIRSTLIGHT" },
    gift_redeem = { "Redeem", "兑换", "แลกรับ" },
    gift_sending = { "Sending a messenger…", "正在派出信使……", "กำลังส่งผู้ส่งสาร…" },
    gift_granted = { "The gift is in your stores.", "礼物已送入您的仓库。", "ของขวัญอยู่ในคลังของคุณแล้ว" },
    gift_used = { "You have had this gift already.", "您已经领过这份礼物了。", "คุณได้รับของขวัญนี้แล้ว" },
    gift_unknown = { "Nobody knows this code.", "没有这个礼包码，请检查后重试。", "ไม่มีใครรู้จักโค้ดนี้" },
    gift_lost = { "The messenger didn't come back. Try again in a moment.", "信使没有回来，请稍后再试。", "ผู้ส่งสารยังไม่กลับมา โปรดลองอีกครั้ง" },
    survey_thanks = { "Thank you for your answers!", "谢谢您的意见！", "ขอบคุณสำหรับความเห็น!" },
    survey_open = { "Tell us how you like the hold", "说说您对城堡的看法", "บอกเราว่าคุณชอบปราสาทไหม" },
}

local publisher = {}
local latest = 0
local waiting = {} -- by the numbers of requests: who waits for the text
local offers = setmetatable({}, { __mode = "k" }) -- of translations, by the rows of the chat
local redeemed -- who waits for the word about a code
local isAsking -- whether the player has a survey before him

-- The publisher asks for whom it does something: the character, his land and his name.
cs.LuaHelper.RegisterFunc(Event.LUA_GetUserIdAndServerId, function()
    local name = require "player".name()
    return name, cache.get "server" or 0, name
end)

cs.LuaHelper.RegisterFunc(Event.LUA_HttpDownLoad, function(number, text, hasFailed)
    local done = waiting[number]
    waiting[number] = nil
    if done then done(not hasFailed and text or nil) end
end)

cs.LuaHelper.RegisterFunc(Event.LUA_CDKEY, function(_, word)
    local done = redeemed
    redeemed = nil
    if done then done("gift_" .. (VERDICTS[word] and word or "lost"), not VERDICTS[word]) end
end)

cs.LuaHelper.RegisterFunc(Event.LUA_Survey, function(result)
    isAsking = false
    if result == COMPLETED then cs.ViewUtil.ShowToast(texts.get "survey_thanks") end
end)

cs.LuaHelper.RegisterFunc(Event.LUA_TivAppRate, function(answer)
    if answer == SENT or answer == IN_STORE then cache.set("hasRated", 1) end
end)

-- The player comes from a fight that he has won: now and then he is asked what he thinks of the game, until he has said it.
function publisher.celebrate()
    local victories = (cache.get "victories" or 0) + 1
    cache.set("victories", victories)
    if victories % VICTORIES_BETWEEN == FIRST_VICTORY and not cache.get "hasRated" then Platform.ShowAppRateUI() end
end

-- Calls done(text) in the player's language, or done() when nobody can translate it.
local function translate(text, done)
    latest = latest % MOST_REQUESTS + 1
    waiting[latest] = done
    local language = texts.language()
    Platform.TranslatorText(latest, text, TARGETS[language] or language)
end

-- Calls done() with the key of the sentence that tells what has become of the code, and with whether it was lost. Gives false while another one is on its way.
function publisher.redeem(code, done)
    if redeemed then return false end
    redeemed = done
    Platform.ChangeCdKey(code)
    return true
end

function publisher.ask()
    if isAsking then return end
    isAsking = true
    Platform.ShowSurvey("hold", false, false)
end

-- The language that a text's letters tell; nothing for letters that the interpreter can't read.
local function languageOf(text)
    for _, letter in utf8.codes(text) do
        if letter >= 0x4E00 and letter <= 0x9FFF then return "cn" end
        if letter >= 0x0E00 and letter <= 0x0E7F then return "th" end
    end
    return text:find "%a" and "en" or nil
end

local function offerAnew()
    for row, offer in pairs(offers) do
        if cs.alive(row) then offer() end
    end
end

-- Lets the player turn a line of the chat into his language and back, and complain about what somebody else has said.
function publisher.attend(row, line)
    local player = require "player"
    local who, what = row:Find("Column/Who"):GetComponent(cs.Text), row:Find("Column/What"):GetComponent(cs.Text)
    local isTranslated, isAsked = false, false
    local function show(speaker, text)
        who.text, what.text = speaker, text
        isTranslated = text ~= line.text
    end
    local button = row:Find "Translate"
    if line.speaker ~= player.name() then
        local language = languageOf(line.text)
        offers[row] = function()
            show(line.speaker, line.text)
            button.GameObject:SetActive(language ~= nil and language ~= texts.language())
        end
        offers[row]()
        player.onLanguage.publisher = offerAnew
    else
        button.GameObject:SetActive(false)
    end
    button:GetComponent(cs.Button).Clicked:Add(function()
        if isTranslated then return show(line.speaker, line.text) end
        if isAsked then return end
        isAsked = true
        translate(line.text, function(text)
            if not cs.alive(row) then return end
            isAsked = false
            if not text or text == line.text then return player.tell(texts.get "chat_untranslated") end
            show(texts.get("chat_translated", line.speaker), text)
        end)
    end)
    local complain = row:Find "Complain"
    complain.GameObject:SetActive(line.speaker ~= player.name())
    complain:GetComponent(cs.Button).Clicked:Add(function()
        require "place".visit:ask("chat_complain", function()
            if cs.alive(complain) then complain.GameObject:SetActive(false) end
            Platform.SubmitReport(ABUSE, line.speaker, line.speaker, line.text, tostring(cache.get "server"), "", function() player.tell(texts.get "chat_reported") end)
        end)
    end)
end

return publisher
