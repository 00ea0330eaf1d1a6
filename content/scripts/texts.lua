-- The texts of all screens in the player's language. A label whose content begins with "@" names its text.

local words = require "words"

local texts = {}

-- The client's numbers of languages, and where each stands in a row of words. All others read English.
local columns = { [cs.LangType.EN] = 1, [cs.LangType.CN] = 2, [cs.LangType.ZN] = 2, [cs.LangType.TH] = 3 }

-- The text with {1}, {2} … filled in.
function texts.get(key, ...)
    local row = words[key]
    if not row then return key end
    local text = row[columns[cs.Global.DeviceLangType] or 1]
    local values = { ... }
    return (text:gsub("{(%d)}", function(place) return tostring(values[tonumber(place)]) end))
end

function texts.fill(object)
    for _, label in pairs(object:GetComponentsInChildren(cs.Text, true)) do
        if label.text:sub(1, 1) == "@" then label.text = texts.get(label.text:sub(2)) end
    end
end

-- The launch screen speaks that language, too, from the next start on.
function texts.choose(language)
    local pack = cs.Global.LuaLangCodeDict[language]
    cs.Global.DeviceLangType = language
    cs.UserDataManager.SetString("DefaultLangCode", pack)
    cs.LuaHelper.ChangeResPackByName(pack, true)
end

return texts
