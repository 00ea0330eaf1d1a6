-- The texts of all screens in the player's language. Labels of templates ask for theirs by themselves.

local words = require "words"

local texts = {}

-- The languages in the order of a row of words: the name of the buttons that choose each, the client's number for it, and what the realm and content
-- that brings its own words call it. All others read English.
local LANGUAGES = { { "English", cs.LangType.EN, "en" }, { "Chinese", cs.LangType.CN, "cn" }, { "Thai", cs.LangType.TH, "th" } }

texts.buttons = {} -- the client's numbers by the names of the buttons
local columns = { [cs.LangType.ZN] = 2 }
for column, language in ipairs(LANGUAGES) do
    texts.buttons[language[1]], columns[language[2]] = language[2], column
end

-- The player's language, for whoever has words of his own: "en", "cn" or "th".
function texts.language() return LANGUAGES[columns[cs.Global.DeviceLangType] or 1][3] end

-- Of such words, by their languages, those in the player's; in English where they are missing.
function texts.pick(own) return own[texts.language()] or own.en end

-- The text with {1}, {2} … filled in; in English where words in the player's language are missing.
function texts.get(key, ...)
    local row = words[key]
    if not row then return key end
    local text = row[columns[cs.Global.DeviceLangType]] or row[1]
    local values = { ... }
    return (text:gsub("{(%d)}", function(place) return tostring(values[tonumber(place)]) end))
end

-- 1250 reads 1,250, and 125400 reads 125k: every number fits its place. Nobody has less than it says.
function texts.count(number)
    if number < 10000 then return (tostring(number):gsub("^(%d)(%d%d%d)$", "%1,%2")) end
    local unit, sign = 1000, "k"
    if number >= 1000000 then unit, sign = 1000000, "M" end
    local tenths = number < 100 * unit and number * 10 // unit % 10 or 0
    return number // unit .. (tenths > 0 and "." .. tenths or "") .. sign
end

-- Words of a part of the game that not every player comes to.
function texts.add(more)
    for key, row in pairs(more) do words[key] = row end
end

cs.LuaHelper.RegisterFunc(cs.LuaEventDefine.LUA_GetLanguageStr, function(key) return words[key] and texts.get(key) or "n-i-l" end)

-- The launch screen speaks the language of this pack from the next start on.
local function speak(pack)
    cs.UserDataManager.SetString("DefaultLangCode", pack)
    cs.LuaHelper.ChangeResPackByName(pack, true)
end

-- All labels change at once, and so do the platform's panels.
function texts.choose(language)
    local pack = cs.Global.LuaLangCodeDict[language]
    cs.Global.ResetGameId(pack)
    speak(pack)
    cs.LocalizationTable.ReloadLocalizationTab()
end

speak(cs.Global.LuaLangCodeDict[cs.Global.DeviceLangType]) -- a new client has forgotten it

return texts
