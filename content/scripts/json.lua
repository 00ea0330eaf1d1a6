-- Reads and writes JSON, in which the rules of fights are spoken to.

local json = {}

local ESCAPES = { ['"'] = '\\"', ["\\"] = "\\\\", ["\n"] = "\\n", ["\r"] = "\\r", ["\t"] = "\\t" }
local PLAIN = { b = "\b", f = "\f", n = "\n", r = "\r", t = "\t" }
local WORDS = { ["true"] = true, ["false"] = false }

-- A table with a first element is a list, and so is an empty one.
function json.write(value)
    if type(value) == "string" then return '"' .. value:gsub('[%c"\\]', function(c) return ESCAPES[c] or ("\\u%04x"):format(c:byte()) end) .. '"' end
    if type(value) ~= "table" then return value == nil and "null" or tostring(value) end
    local parts = {}
    if value[1] ~= nil or next(value) == nil then
        for i, element in ipairs(value) do parts[i] = json.write(element) end
        return "[" .. table.concat(parts, ",") .. "]"
    end
    for key, element in pairs(value) do parts[#parts + 1] = json.write(tostring(key)) .. ":" .. json.write(element) end
    return "{" .. table.concat(parts, ",") .. "}"
end

local read

local function text(source, at)
    local parts = {}
    while true do
        local stop = source:find('["\\]', at) or error("a text has no end")
        parts[#parts + 1] = source:sub(at, stop - 1)
        if source:sub(stop, stop) == '"' then return table.concat(parts), stop + 1 end
        local mark = source:sub(stop + 1, stop + 1)
        if mark == "u" then
            parts[#parts + 1] = utf8.char(tonumber(source:sub(stop + 2, stop + 5), 16))
            at = stop + 6
        else
            parts[#parts + 1] = PLAIN[mark] or mark
            at = stop + 2
        end
    end
end

local function many(source, at, close, one)
    at = source:find("%S", at)
    if source:sub(at, at) == close then return at + 1 end
    while true do
        at = source:find("%S", one(at))
        local mark = source:sub(at, at)
        at = at + 1
        if mark == close then return at end
        if mark ~= "," then error("a comma is missing at " .. at) end
    end
end

function read(source, at)
    at = source:find("%S", at) or error("there is nothing to read")
    local mark, result = source:sub(at, at), {}
    if mark == '"' then return text(source, at + 1) end
    if mark == "[" then
        return result, many(source, at + 1, "]", function(from)
            local element, after = read(source, from)
            result[#result + 1] = element
            return after
        end)
    end
    if mark == "{" then
        return result, many(source, at + 1, "}", function(from)
            local key, colon = read(source, from)
            local element, after = read(source, (source:match("^%s*:()", colon)))
            result[key] = element
            return after
        end)
    end
    local word, after = source:match("^([%w%.%+%-]+)()", at)
    return math.tointeger(word) or tonumber(word) or WORDS[word], after
end

function json.read(source) return (read(source, 1)) end

return json
