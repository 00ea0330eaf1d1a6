-- The first screen: a name, then a land to play in.

local cache = require "cache"
local closed = require "closed"
local screens = require "screens"
local server = require "server"
local texts = require "texts"

local LANGUAGES = { English = cs.LangType.EN, Chinese = cs.LangType.CN, Thai = cs.LangType.TH }

local NAME, BESIDE = 750, 240 -- how high the panel is while it asks for a name, and how much higher than the lands that it offers

local login = {}
local screen
local account -- whom the platform has logged in; each plays under a name of his own
local wanted -- the name under which he is logging in
local chosen -- the land to which the player is on the way; a second tap would break the first connection

local function note(key)
    screen:write("Panel/Note", key and texts.get(key) or "")
end

local function setHeight(height)
    local panel = screen:part "Panel"
    panel.SizeDelta = cs.Vector2(panel.SizeDelta.x, height)
end

local function showName()
    setHeight(NAME)
    screen.onBack = nil
    screen:show("Panel/Servers", false)
    screen:appear "Panel/Name"
    screen:write("Panel/Title", texts.get "login_title")
    screen:part("Panel/Name/Enter", cs.Button).Interactable = true
end

local function enter()
    if not screen:part("Panel/Name/Enter", cs.Button).Interactable then return end
    local name = screen:part("Panel/Name/Field", cs.InputField).text:match("^%s*(.-)%s*$")
    if name == "" then return note "login_refused" end
    wanted = name
    screen:part("Panel/Name/Enter", cs.Button).Interactable = false
    note "login_connecting"
    server.logIn(name)
end

local function choose(land)
    if chosen then return end
    chosen = land.id
    note "login_connecting"
    server.choose(land.id)
end

-- The land where the player was last comes first, then those where he has a city, too.
local function sorted(lands)
    local last, places = cache.get "server", {}
    for i, land in ipairs(lands) do places[land] = i + (land.has_city and (land.id == last and -200 or -100) or 0) end
    table.sort(lands, function(one, other) return places[one] < places[other] end)
    return lands
end

-- For the next time. Only now is it clear that the name is his: one that belongs to somebody else must not push away his own.
local function keepName()
    cache.set("name", wanted)
    if account then cache.set("name of " .. account, wanted) end
    cache.set("account", account)
end

local function showServers(answer)
    -- The server soon ends a connection on which nobody has logged in, which would take the place of its reason.
    if answer.outcome ~= server.Outcome.OK then server.leave() end
    if answer.outcome == server.Outcome.TOKEN_REFUSED then
        -- He logs in anew, and another realm knows him by another number. The name is still the one that he wants.
        cache.set("name", wanted)
        cache.set("account", nil)
        return cs.PlateformInterface.GameServerNotifySessionExpired()
    end
    if answer.outcome == server.Outcome.CLOSED then
        showName()
        note()
        return closed.ask()
    end
    if answer.outcome ~= server.Outcome.OK then
        showName()
        return note(answer.outcome == server.Outcome.NAME_TAKEN and "login_taken" or "login_refused")
    end
    keepName()
    note()
    chosen = nil
    screen.onBack = function()
        server.leave()
        showName()
        note()
    end
    screen:show("Panel/Name", false)
    screen:appear "Panel/Servers"
    screen:write("Panel/Title", texts.get "login_servers")
    screen:clearRows "Panel/Servers/Rows"
    for _, land in ipairs(sorted(answer.servers)) do
        local row = screen:addRow "Panel/Servers/Rows"
        row:Find("Name"):GetComponent(cs.Text).text = land.name
        row:Find("Players"):GetComponent(cs.Text).text = texts.get("login_players", land.players)
        row:Find("City").GameObject:SetActive(land.has_city == true)
        row:GetComponent(cs.Button).Clicked:Add(function() choose(land) end)
    end
    local rows = screen:part "Panel/Servers/Rows"
    cs.LayoutRebuilder.RebuildNow(rows)
    setHeight(rows.Rect.height + BESIDE)
end

local function turnAway()
    server.leave()
    showName()
    note "login_again"
end

local function enterGame(answer)
    if answer.outcome ~= server.Outcome.OK then return turnAway() end
    cache.set("server", chosen)
    screen:close()
    require "home".open(answer)
end

-- The platform knows who plays, and has made an account for a new player. He can go in at once, under the name that it gives him.
cs.LuaHelper.RegisterFunc(cs.LuaEventDefine.LUA_AutoLoginSucc, function(id)
    account = tostring(id)
    local field, latest = screen:part("Panel/Name/Field", cs.InputField), cache.get "name"
    if field.text ~= (latest or "") then return end -- he is writing one
    local isSomebodyElse = (cache.get "account" or account) ~= account
    field.text = cache.get("name of " .. account) or not isSomebodyElse and latest or "Guest " .. account
end)

-- The key of a text tells why the player is back here.
function login.open(reason)
    screen = screens.open "LoginScreen"
    screen:part("Panel/Name/Field", cs.InputField).text = cache.get "name" or ""
    screen:part("Panel/Name/Field", cs.InputField).Submitted:Add(enter)
    screen:onClick("Panel/Name/Enter", enter)
    screen:onClick("Panel/Servers/Back", function() screen.onBack() end)
    for part, language in pairs(LANGUAGES) do
        screen:onClick("Languages/" .. part, function()
            texts.choose(language)
            server.leave()
            showName()
            note()
        end)
    end
    showName()
    note(reason)
    cs.PlateformInterface.EnterGame()
    server.on("Servers", showServers)
    server.on("Handover", function(answer)
        if answer.outcome ~= server.Outcome.OK then turnAway() end
    end)
    server.on("Entered", enterGame)
    server.on("Unreachable", function()
        showName()
        note "login_unreachable"
    end)
end

return login
