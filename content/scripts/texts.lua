-- The texts of all screens in the player's language. Labels of templates ask for theirs by themselves.

local words = require "words"

local texts = {}

-- The client's numbers of languages, and where each stands in a row of words. All others read English.
local columns = { [cs.LangType.EN] = 1, [cs.LangType.CN] = 2, [cs.LangType.ZN] = 2, [cs.LangType.TH] = 3 }

-- The player's language, for content that brings its own words: "en", "cn" or "th".
function texts.language() return ({ "en", "cn", "th" })[columns[cs.Global.DeviceLangType] or 1] end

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
