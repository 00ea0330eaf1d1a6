-- What the scripts remember between two games: the last choices, and the latest lines of chat, which show before the server has answered.
-- The game must go on without it, so no failure of the database reaches whoever asks.

local sqlite = require "lsqlite3"

local FILE = "sample.db"
local LINES_KEPT = 60

local cache = {}
local database
local told -- the last failure; one line in the log says enough

function cache.close()
    if database then database:close() end
    database = nil
end

local function attempt(task)
    if not database then
        database = sqlite.open(FILE)
        database:exec [[
            create table if not exists choices (name text primary key, value);
            create table if not exists chat (server integer, time integer, speaker text, text text);
            create index if not exists chat_order on chat (server, time);
        ]]
    end
    return task(database)
end

-- Gives what the task gives, or nothing when the database fails. A damaged one makes way for a new one: the servers know what counts.
local function use(task)
    for _ = 1, 2 do
        local done, result = pcall(attempt, task)
        if done then return result end
        local failure = tostring(result)
        if failure ~= told then cs.Log.Warn("The file {0} can't be used: {1}", FILE, failure) end
        told = failure
        cache.close() -- also ends what was half written
        if not failure:find "malformed" and not failure:find "not a database" then return end
        os.remove(FILE)
    end
end

function cache.get(name)
    return use(function(choices)
        for row in choices:rows("select value from choices where name = ?", name) do return row.value end
    end)
end

function cache.set(name, value)
    use(function(choices) choices:exec("insert or replace into choices values (?, ?)", name, value) end)
end

-- The lines that were said on a server, oldest first.
function cache.chat(server)
    return use(function(chat)
        local lines = {}
        for row in chat:rows("select time, speaker, text from chat where server = ? order by time, rowid", server) do
            lines[#lines + 1] = { time = row.time, speaker = row.speaker, text = row.text }
        end
        return lines
    end) or {}
end

function cache.setChat(server, lines)
    use(function(chat)
        chat:exec "begin"
        chat:exec("delete from chat where server = ?", server)
        for i = math.max(1, #lines - LINES_KEPT + 1), #lines do
            local line = lines[i]
            chat:exec("insert into chat values (?, ?, ?, ?)", server, line.time, line.speaker, line.text)
        end
        chat:exec "commit"
    end)
end

return cache
