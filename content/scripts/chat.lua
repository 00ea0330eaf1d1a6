-- What the players of a land say to each other.

local cache = require "cache"
local player = require "player"
local portrait = require "portrait"
local publisher = require "publisher"
local screens = require "screens"
local server = require "server"

local MOST_ROWS = 60
local PAUSE = 1 -- seconds between two times at which the lines are stored, however many are said

local chat = {}

-- Set by whoever wants to hear that there is a new latest line.
chat.hear = nil

local panel
local lines
local said, unheard = 0, {} -- how many lines the player has said, and those of them that the realm hasn't brought yet
local isStored, untilStored = true, 0

local function addRow(line)
    local row = panel:addRow "Panel/Messages/Rows"
    row:Find("Column/Who"):GetComponent(cs.Text).text = line.speaker
    row:Find("Column/What"):GetComponent(cs.Text).text = line.text
    row:Find("Column/Time"):GetComponent(cs.Text).text = os.date("%H:%M", line.time)
    portrait.show(row:Find "Sign", line.portrait)
    publisher.attend(row, line)
end

local function scrollDown()
    panel:show("Panel/Messages/Empty", #lines == 0)
    cs.LayoutRebuilder.RebuildNow(panel:part "Panel/Messages/Rows")
    panel:part("Panel/Messages", cs.ScrollView).VerticalPosition = 0
end

-- Whether the player has scrolled back to what was said before.
local function isReading()
    local rows, view = panel:part "Panel/Messages/Rows", panel:part "Panel/Messages"
    return panel:part("Panel").GameObject.ActiveSelf and rows.Rect.height - rows.AnchoredPosition.y - view.Rect.height > 60
end

-- Stores what has been said since the last time.
function chat.store()
    if isStored then return end
    isStored, untilStored = true, PAUSE
    cache.setChat(chat.server, lines)
end

function chat.update(seconds)
    untilStored = untilStored - seconds
    if untilStored <= 0 then chat.store() end
end

local function add(line)
    if line.speaker == player.name() then table.remove(unheard, 1) end
    lines[#lines + 1] = line
    if #lines > MOST_ROWS then table.remove(lines, 1) end
    isStored = false
    local staysThere = isReading()
    addRow(line)
    if not staysThere then
        local rows = panel:part "Panel/Messages/Rows"
        while rows.ChildCount > MOST_ROWS + 1 do cs.EngineObject.DestroyNow(rows:GetChild(1).GameObject) end
        scrollDown()
    end
    if chat.hear then chat.hear() end
end

local function say(text)
    said = said + 1
    local number = said
    unheard[#unheard + 1] = { number = number, text = text }
    server.send("Say", { text = text })
    -- The realm brings no line that is blank to it. What it answers next shows that it has heard it.
    server.ask("Heartbeat", {}, function(beat)
        while beat and unheard[1] and unheard[1].number <= number do table.remove(unheard, 1) end
    end)
end

-- How many of some lines the player has said, from a time on.
local function countOwn(some, time)
    local count = 0
    for _, line in ipairs(some) do
        if line.speaker == player.name() and line.time >= time then count = count + 1 end
    end
    return count
end

-- The player has found the way back. What he had said into a dead connection is said again. Order and time tell which of his lines the realm
-- has, since it trims their text.
local function sayAgain(latest)
    local last = latest[1] and latest[1].time or 0 -- older lines the realm doesn't tell again
    for _, line in ipairs(lines) do
        if line.speaker == player.name() then last = math.max(last, line.time) end
    end
    local came, lost = countOwn(latest, last) - countOwn(lines, last), unheard
    unheard = {}
    for i = math.max(0, came) + 1, #lost do
        say(lost[i].text)
    end
end

local function send()
    local field = panel:part("Panel/Words", cs.InputField)
    local text = field.text:match("^%s*(.-)%s*$")
    if text == "" or not server.isThere() then return field:BeginEditing() end
    field.text = ""
    scrollDown()
    say(text)
    field:BeginEditing()
end

-- Shows these lines, or before the server has told them those that were said last time.
function chat.show(land, latest)
    if not panel then
        panel = screens.open("ChatPanel", screens.BAR)
        panel:onClick("Panel/Send", send)
        panel:onClick("Panel/Fold", chat.toggle)
        panel:part("Panel/Words", cs.InputField).Submitted:Add(send)
        server.on("ChatLine", add)
        screens.onShape.chat = scrollDown
    end
    chat.store()
    if lines and latest then sayAgain(latest) end
    chat.server = land
    lines = latest or cache.chat(land)
    if latest then cache.setChat(land, latest) end
    panel:clearRows "Panel/Messages/Rows"
    for i = math.max(1, #lines - MOST_ROWS + 1), #lines do addRow(lines[i]) end
    scrollDown()
    if chat.hear then chat.hear() end
end

-- The line that was said last, if there is one.
function chat.latest() return lines[#lines] end

function chat.setVisible(visible)
    panel.onBack = nil
    panel:show("Panel", visible)
end

-- Lays it over a place, or takes it away again. The back key does that, too.
function chat.toggle()
    local visible = not panel:part("Panel").GameObject.ActiveSelf
    if not visible then return chat.setVisible(false) end
    panel:appear "Panel"
    panel:raise()
    panel.onBack = chat.toggle
    panel:part("Panel/Words", cs.InputField):BeginEditing()
    scrollDown() -- to what was said while it was hidden
end

return chat
