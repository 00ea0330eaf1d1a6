-- The first screen: a name, then a land to play in.

local cache = require "cache"
local closed = require "closed"
local screens = require "screens"
local server = require "server"
local texts = require "texts"
local words = require "words"

local NAME, BESIDE = 750, 240 -- how high the panel is while it asks for a name, and how much higher than the lands that it offers

local login = {}
local screen
local account -- whom the platform has logged in; each plays under a name of his own
local wanted -- the name under which he is logging in; empty while the realm looks up the account's
local offered -- the name of whoever types none, unless he is a new guest
local written = "" -- what the field holds without his doing
local isFull = false -- the field
local isSought -- whether the realm may know the account by a name that this device doesn't know
local chosen -- the land to which the player is on the way; a second tap would break the first connection

local function note(key)
    screen:write("Panel/Note", key and texts.get(key) or "")
end

local function setHeight(height)
    local panel = screen:part "Panel"
    panel.SizeDelta = cs.Vector2(panel.SizeDelta.x, height)
end

-- What whoever types no name is called; a new guest in the language that he chooses. Nothing before the platform knows him.
local function usualName() return offered or account and texts.get "login_guest" .. " " .. account end

local function isMadeUp(name)
    for _, guest in ipairs(words.login_guest) do
        if name:find("^" .. guest .. " %d+$") then return true end
    end
    return false
end

-- The player's own name stands in the field. One that is only made up for him is its hint: he needn't delete it to write another.
local function offer(own)
    offered = own
    local field, name = screen:part("Panel/Name/Field", cs.InputField), usualName()
    screen:write("Panel/Name/Field/Hint", name)
    if field.text ~= written then return end -- he is writing one
    written = isMadeUp(name) and "" or name
    field:SetSilently(written)
    field.CursorPlace = #written
end

local function beginWriting() closed.beginWriting(screen:part("Panel/Name/Field", cs.InputField)) end

local function showName()
    setHeight(NAME)
    screen.onBack = beginWriting -- there is no other way
    screen:show("Panel/Servers", false)
    screen:appear "Panel/Name"
    screen:write("Panel/Title", texts.get "login_title")
    screen:part("Panel/Name/Enter", cs.Button).Interactable = true
    beginWriting()
end

local function logIn(name)
    wanted = name
    server.logIn(name)
end

-- Whether the player waits to get in.
local function isEntering() return not screen:part("Panel/Name/Enter", cs.Button).Interactable end

local function enter()
    if isEntering() then return end
    local name = screen:part("Panel/Name/Field", cs.InputField).text:match("^%s*(.-)%s*$")
    if name == "" then name = isSought and "" or usualName() end
    if not name then return note "login_refused" end
    screen:part("Panel/Name/Enter", cs.Button).Interactable = false
    note "login_connecting"
    logIn(name)
end

-- The realm has said under which name the account came last; empty for one that is new there.
local function find(name)
    isSought = false
    if name ~= "" then offer(name) end
    if not isEntering() then return end
    screen:part("Panel/Name/Enter", cs.Button).Interactable = true
    enter()
end

-- Says how long a name may be as soon as nothing more can be written.
local function watchLength(text)
    local field = screen:part("Panel/Name/Field", cs.InputField)
    local length = utf8.len(text) + select(2, text:gsub("[\xF0-\xF4]", "")) -- rare signs count twice
    if (length >= field.CharacterLimit) == isFull then return end
    isFull = not isFull
    note(isFull and "login_refused" or nil)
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
    if wanted == usualName() then offered = wanted end
    cache.set("name", wanted)
    if account then cache.set("name of " .. account, wanted) end
    cache.set("account", account)
    cache.set("wish", nil)
end

local function showServers(answer)
    -- The server soon ends a connection on which nobody has logged in, which would take the place of its reason.
    if answer.outcome ~= server.Outcome.OK then server.leave() end
    if wanted == "" and answer.outcome == server.Outcome.NAME_REFUSED then return find(answer.name) end
    if answer.outcome == server.Outcome.TOKEN_REFUSED then
        -- He logs in anew, and another realm knows him by another number. The name is still the one that he wants.
        cache.set("wish", not isMadeUp(wanted) and wanted or nil)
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
    for i, land in ipairs(sorted(answer.servers)) do
        local row = screen:addRow "Panel/Servers/Rows"
        row:Find("Name"):GetComponent(cs.Text).text = texts.get(land.name)
        row:Find("Players"):GetComponent(cs.Text).text = texts.get("login_players", land.players)
        row:Find("City").GameObject:SetActive(land.has_city == true)
        row:GetComponent(cs.Button).Clicked:Add(function() choose(land) end)
        if i == 1 and land.has_city then row:GetComponent(cs.Button):Select() end -- the enter key leads back there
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
    local isSomebodyElse = (cache.get "account" or account) ~= account
    local name = cache.get("name of " .. account) or not isSomebodyElse and cache.get "name"
    offer(name or cache.get "wish")
    isSought = not name
    if isSought and not isEntering() then logIn "" end
end)

-- The key of a text tells why the player is back here.
function login.open(reason)
    screen = screens.open "LoginScreen"
    local field, latest = screen:part("Panel/Name/Field", cs.InputField), cache.get "name"
    if latest then offer(latest) end
    field.Submitted:Add(enter)
    field.ValueChanged:Add(watchLength)
    screen:onClick("Panel/Name/Enter", enter)
    screen:onClick("Panel/Servers/Back", function() screen.onBack() end)
    local languages = screen:part "Languages"
    local place = languages.AnchoredPosition
    screen:whenFitted(function() languages.AnchoredPosition = cs.Vector2(place.x + screen:aside(), place.y) end) -- to the window's corner
    for part, language in pairs(texts.buttons) do
        screen:onClick("Languages/" .. part, function()
            texts.choose(language)
            server.leave()
            showName()
            note()
            if usualName() then offer(offered) end
            if isSought then logIn "" end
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
        closed.ask() -- the news also tell where the servers are
        if not isEntering() then return end
        showName()
        note "login_unreachable"
    end)
end

return login
