-- What the scripts remember between two games: the last choices, and the latest lines of chat, which show before the server has answered.

local LINES_KEPT = 60

local cache = {}
local database

local function open()
    if database then return database end
    database = require "lsqlite3".open("sample.db")
    database:exec [[
        create table if not exists choices (name text primary key, value);
        create table if not exists chat (server integer, time integer, speaker text, text text);
        create index if not exists chat_order on chat (server, time);
    ]]
    return database
end

function cache.get(name)
    for row in open():rows("select value from choices where name = ?", name) do return row.value end
end

function cache.set(name, value)
    open():exec("insert or replace into choices values (?, ?)", name, value)
end

-- The lines that were said on a server, oldest first.
function cache.chat(server)
    local lines = {}
    for row in open():rows("select time, speaker, text from chat where server = ? order by time, rowid", server) do
        lines[#lines + 1] = { time = row.time, speaker = row.speaker, text = row.text }
    end
    return lines
end

function cache.setChat(server, lines)
    local chat = open()
    chat:exec "begin"
    chat:exec("delete from chat where server = ?", server)
    for i = math.max(1, #lines - LINES_KEPT + 1), #lines do
        local line = lines[i]
        chat:exec("insert into chat values (?, ?, ?, ?)", server, line.time, line.speaker, line.text)
    end
    chat:exec "commit"
end

function cache.close()
    if database then database:close() end
    database = nil
end

return cache
