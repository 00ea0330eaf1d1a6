-- The wheel of fortune. The realm decides and books what it gives; the wheel only shows it.

local player = require "player"
local screens = require "screens"
local server = require "server"
local sounds = require "sounds"
local texts = require "texts"

-- As the wheel shows them, against the clock. At first the fourth lies under the pointer.
local PRIZES = {
    { name = "coin", sign = "SignCoin" },
    { name = "wood", sign = "SignWood" },
    { name = "star", sign = "FairStar" },
    { name = "sword", sign = "SignSword" },
    { name = "food", sign = "SignFood" },
    { name = "scroll", sign = "SignScroll" },
    { name = "crest", sign = "FairHero" },
    { name = "key", sign = "FairLock" },
}
local FIRST, SLICE, TURNS = 4, 45, 4

local wheel = {}

-- Shows a prize until the player touches something else.
local function award(prize, count)
    local alert = screens.open("FairPrize", screens.BAR + 100)
    local panel = alert:part("Panel", cs.UIFadeInOut)
    local function close()
        alert.onBack = nil
        alert:part("Panel", cs.UIClickOutside).enabled = false
        panel:PlayFadeOut(function() alert:close() end)
    end
    alert.onBack = close
    alert:part("Panel/Sign", cs.UIDynamicImage).CurrentSprite = prize.sign
    alert:write("Panel/About", texts.get("fair_prize_" .. prize.name))
    panel:ReloadChild(alert:part("Panel/Sign").GameObject)
    panel:ReloadChild(alert:part("Panel/Count").GameObject)
    alert:part("Panel", cs.UIClickOutside):Init(alert:part "Panel", close, close)
    -- The fair stands still behind the prize.
    local still = alert:part("Still", cs.ScreenGrab)
    still.captureCompleteFun = function()
        still.ScreenTex.enabled = true
        panel:PlayFadeIn(nil, false)
        alert:show("Panel/Burst", true)
        sounds.play "Coin"
        alert:part("Panel/Count", cs.OpenUIWrapper):TweenCounter_Text(0, count, 1.2, true, nil)
    end
    still:CaptureScreen()
end

function wheel.open(place)
    local page = screens.open("FairWheelPage", place)
    local turning = page:part("Place/Wheel", cs.TurntableRotationAnimation)
    local clock = page:part("Wait/Time", cs.UIClock)
    local at = FIRST
    local won -- what the wheel hasn't shown yet
    local edge

    -- The pointer strikes each edge between two prizes.
    local function tick()
        local now = math.floor(turning.Transform.EulerAngles.z / SLICE + 0.5) % #PRIZES
        if edge and now ~= edge then sounds.play "Tick" end
        edge = now
    end

    -- Shows the button, or how many seconds are left until then.
    local function rest(seconds)
        page:show("Spin", seconds == 0)
        page:show("Wait", seconds > 0)
        if seconds == 0 then return end
        clock:SetTotalTime(seconds)
        clock:SetLessTime(seconds, "")
    end

    local function take()
        if won then player.show(won.player) end
        won = nil
    end

    local function turn(answer)
        if won then return end -- a second touch was on its way
        if answer.name == "" then return rest(answer.rest) end
        won = answer
        local places = {}
        for i, prize in ipairs(PRIZES) do places[prize.name] = i end
        local goal = server.find(places, answer.name)
        if not goal then
            take()
            return rest(answer.rest)
        end
        page:part("Spin", cs.Button).Interactable = false
        turning.RotateFinishedCallback = function()
            cs.FrameUpdateManager.DelUpdate(tick)
            at = goal
            page:part("Spin", cs.Button).Interactable = true
            rest(answer.rest)
            take()
            award(PRIZES[goal], answer.count)
        end
        cs.FrameUpdateManager.AddUpdate(nil, 0, tick)
        turning:StartRotate((goal - at) % #PRIZES * SLICE + TURNS * 360)
    end

    page:part("Place/Wheel/Prizes", cs.UIArcAdaption):Adaption()
    function page:writeAll() clock:SetCustomTimeText(texts.get("fair_wait", "{0}")) end
    page:writeAll()
    clock:SetTickInterval(1)
    clock.OnTimeUp = function() rest(0) end
    page:onClick("Spin", function()
        if server.isThere() then server.send("Spin", {}) end
    end)
    server.on("Prize", turn)

    local close = page.close
    function page:close()
        server.on("Prize", nil)
        cs.FrameUpdateManager.DelUpdate(tick)
        take() -- who leaves early has won all the same
        close(self)
    end
    return page
end

return wheel
