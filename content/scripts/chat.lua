-- What the players of a land say to each other.

local cache = require "cache"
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

local function send()
    local field = panel:part("Panel/Words", cs.InputField)
    local text = field.text:match("^%s*(.-)%s*$")
    if text == "" or not server.isThere() then return field:BeginEditing() end
    field.text = ""
    scrollDown()
    server.send("Say", { text = text })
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
    scrollDown() -- to what was said while it was hidden
end

return chat
