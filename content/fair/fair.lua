-- The midsummer fair: a frame with tabs, a page for each of its stalls.

local chat = require "chat"
local player = require "player"
local screens = require "screens"
local texts = require "texts"
texts.add(require "fair_words")

-- In the order of the tabs. A page is built when it is shown for the first time; one with a stage of its own learns when it is hidden.
local PAGES = { "wheel", "folk", "roll", "garden" }
local HOURS = 3
local RIBBON = 168 -- from the column's edge, beside the way back

local fair = { name = "fair", sign = "FairStar" }
local screen
local pages

-- The fair closes at the next full three hours.
local function secondsLeft()
    local length = HOURS * 3600
    return length - os.time() % length
end

local function showPage(index)
    local name = PAGES[index + 1]
    if not name then return end
    for other, page in pairs(pages) do
        if page.setShown then page:setShown(other == index) end
    end
    if not pages[index] then pages[index] = require("fair_" .. name).open(screen:part("Pages"):GetChild(index)) end
end

-- Pages write what their templates don't write by themselves.
local function write()
    screen:part("Head/Clock", cs.UITips):SetTipsContext(texts.get "fair_clock", texts.get "fair_title", "FairStar")
    for _, page in pairs(pages) do
        if page.writeAll then page:writeAll() end
    end
end

-- The way back stands at the edge of a wide window, as in all places, and the ribbon takes its room.
local function placeBack()
    local aside, ribbon = screen:aside(), screen:part "Head/Ribbon"
    screen:part "Head/Back".AnchoredPosition = cs.Vector2(-aside, 0)
    ribbon.OffsetMin = cs.Vector2(math.max(0, RIBBON - aside), ribbon.OffsetMin.y)
end

local function leave()
    player.onLanguage.fair = nil
    for _, page in pairs(pages) do page:close() end
    screen:close()
    require "home".show()
end

function fair.open()
    -- Nothing of a scene is seen behind it, and touches beside its panels must not wake the scene's camera.
    cs.CameraMgr.Instance:SwitchCameraStack(cs.E_Camera_Type.TYPE_CAMERA_UI, false)
    cs.CameraMgr.Instance:LockCameraStack(true)
    chat.setVisible(false)
    pages = {}
    screen = screens.open "FairScreen"
    screen.onBack = leave
    screen:onClick("Head/Back", leave)
    screen:whenFitted(placeBack)
    local clock = screen:part("Head/Clock/Time", cs.UIClock)
    clock.OnTimeUp = function() clock:SetLessTime(secondsLeft(), "") end
    clock:SetLessTime(secondsLeft(), "")
    write()
    player.onLanguage.fair = write
    local tabs = screen:part("Tabs", cs.UISelectGroup)
    tabs:Show()
    tabs.OnSelected:AddListener(showPage)
end

return fair
