-- The way to the realm's servers: the login server shows the lands, the game server of the chosen one carries the game.
-- Who wants to know of a message says so with server.on(name, function). A lost game server is looked for until it answers.

local LuaHelper, Event = cs.LuaHelper, cs.LuaEventDefine
local protocol = require "protocol"

local HEARTBEAT = 10 -- seconds between two signs of life
local PATIENCE = 25 -- seconds without any answer after which a connection counts as lost
local LOGIN_PATIENCE = 10 -- the same while the player waits for one: for the way in, from the first attempt to connect on, or for what he has sent
local PROMPT = 1 -- seconds after which a sign of life follows what he has sent, since not all of that is answered
local LONGEST_WAIT = 8 -- seconds between two attempts
local ANSWER_PATIENCE = 25 -- seconds after which a question ends that the realm has passed over

local server = { Outcome = protocol.Outcome }

local handlers = {}
local name, token -- who plays, nil after they have left, and what lets them in
local key -- by which the realm knows whose name it is
local playing -- whether the game server has let the player in
local hasPlayed -- whether it has done so since the login
local isAwaited -- whether a server owes an answer without which nothing goes on
local silence, untilHeartbeat = 0, HEARTBEAT
local owed -- for how long the realm has said nothing since the player has sent something
local wait, untilRetry
local unknown = {} -- names about which the log has a line
local questions = {} -- by the numbers of their messages: who waits for the answer, and how much longer
local began = os.time() - cs.Time.RealTime -- the server's time when the program's own clock, which knows parts of seconds, stood at 0

-- Replaces the handler of a message, or of "Lost" (a connection has broken) and "Unreachable" (no login server answers).
function server.on(message, handler)
    handlers[message] = handler
end

-- Begins to wait for an answer.
local function await()
    isAwaited, silence = true, 0
end

function server.send(message, content)
    if playing and message ~= "Heartbeat" then
        owed, untilHeartbeat = owed or 0, math.min(untilHeartbeat, PROMPT)
    end
    return LuaHelper.RemoteSend(protocol.encode(message, content))
end

-- Calls done(answer) once: with the message that answers this one, or with nothing when none comes. Where the connection is lost before that,
-- the realm may have heard the question or not. So it ends only when the realm has let the player in again and has told how he is now.
function server.ask(message, content, done)
    if not playing then return done() end
    questions[server.send(message, content)] = { done = done, patience = ANSWER_PATIENCE }
end

local function answer(number, content)
    local question = questions[number]
    questions[number] = nil
    if question then question.done(content) end
end

-- What a name of the realm stands for here. A newer realm has things that older scripts don't know: whoever gets nothing leaves them out.
function server.find(meanings, name)
    if not meanings[name] and not unknown[name] then
        unknown[name] = true
        cs.Log.Warn("The realm tells of something that isn't known here: {0}", name)
    end
    return meanings[name]
end

-- The server's time, in seconds since 1970.
function server.time()
    return began + cs.Time.RealTime
end

-- Asks for the list of lands, or with an empty name for the account's; the answer comes as Servers.
function server.logIn(player)
    server.leave() -- what the last connection still brings would be taken for this one's
    name, hasPlayed = player, false
    await()
    cs.PlateformInterface.StartConnectLoginServer()
end

-- Goes to one of the lands; when the player is there, it comes as Entered.
function server.choose(id)
    await()
    server.send("ChooseServer", { id = id })
end

-- Whether the game server would hear what is sent now.
function server.isThere()
    return playing
end

function server.leave()
    name, token, playing, untilRetry, isAwaited, questions = nil, nil, false, nil, false, {}
    LuaHelper.CloseConnect()
end

local function tell(message, content)
    local handler = handlers[message]
    if handler then handler(content) end
end

local function lose()
    if not name then return end
    if not hasPlayed then
        server.leave()
        tell "Unreachable"
        return
    end
    if playing then tell "Lost" end
    playing, isAwaited, owed = false, false, nil
    wait = math.min(LONGEST_WAIT, (wait or 0.5) * 2)
    untilRetry = wait
end

local function receive(command, number, body)
    if not name then return end -- a connection that ends still brings its last messages
    silence, isAwaited, owed = 0, false, nil
    local message, content = protocol.decode(command, body)
    if message == "Handover" and content.outcome == server.Outcome.OK then
        token = content.token
        await()
        LuaHelper.ConnectGS(content.host, content.port, 0)
    elseif message == "Entered" then
        playing, wait, untilHeartbeat, untilRetry = content.outcome == server.Outcome.OK, nil, 0, nil -- it may answer an attempt that was given up
        hasPlayed = playing
    elseif message == "Heartbeat" then
        began = content.time / 1000 - cs.Time.RealTime
    end
    if not message then return end
    local lost = {}
    if message == "Entered" then lost, questions = questions, lost end
    tell(message, content)
    answer(number, content)
    for _, question in pairs(playing and lost or {}) do question.done() end
end

function server.update(seconds)
    if untilRetry then
        untilRetry = untilRetry - seconds
        if untilRetry <= 0 then
            untilRetry = nil
            await()
            LuaHelper.ReConnectGS()
        end
    end
    if not playing and not isAwaited then return end
    silence, owed = silence + seconds, owed and owed + seconds
    if silence > (playing and PATIENCE or LOGIN_PATIENCE) or (owed or 0) > LOGIN_PATIENCE then
        silence = 0
        lose()
    end
    if not playing then return end
    for number, question in pairs(questions) do
        question.patience = question.patience - seconds
        if question.patience < 0 then
            answer(number) -- which may have asked for more
            break
        end
    end
    untilHeartbeat = untilHeartbeat - seconds
    if untilHeartbeat <= 0 then
        untilHeartbeat = HEARTBEAT
        server.send("Heartbeat", {})
    end
end

-- The first message of a connection. The player may have left while it was on its way.
local function greet(message, content)
    if name then server.send(message, content) else LuaHelper.CloseConnect() end
end

local function register(event, handler)
    LuaHelper.RegisterFunc(event, handler)
end

register(Event.LUA_GetTivLoginInfo, function(_, _, address, port, session)
    key = session
    LuaHelper.ConnectLogin(address, port)
end)
register(Event.LUA_LoginConnectedDone, function() greet("Login", { name = name, key = key }) end)
register(Event.LUA_GSConnectedDone, function() greet("Enter", { token = token }) end)
register(Event.LUA_OnLSTIMEOUT, lose)
register(Event.LUA_GSConnectedFail, lose)
register(Event.LUA_LSReceiverProcess, receive)
register(Event.LUA_GSReceiverProcess, receive)

return server
