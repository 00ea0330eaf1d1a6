-- The wheel of fortune. What it gives is for the eye; the realm keeps the player's goods.

local screens = require "screens"
local texts = require "texts"

-- As the wheel shows them, against the clock. At first the fourth lies under the pointer.
local PRIZES = {
    { name = "coin", sign = "SignCoin", count = 1250 },
    { name = "wood", sign = "SignWood", count = 800 },
    { name = "star", sign = "FairStar", count = 7 },
    { name = "sword", sign = "SignSword", count = 1 },
    { name = "food", sign = "SignFood", count = 640 },
    { name = "scroll", sign = "SignScroll", count = 12 },
    { name = "crest", sign = "FairHero", count = 1 },
    { name = "key", sign = "FairLock", count = 3 },
}
local FIRST, SLICE, TURNS = 4, 45, 4
local WAIT = 12

local wheel = {}

-- Shows a prize until the player touches something else.
local function award(prize)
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
        alert:part("Panel/Count", cs.OpenUIWrapper):TweenCounter_Text(0, prize.count, 1.2, true, nil)
    end
    still:CaptureScreen()
end

function wheel.open(place)
    local page = screens.open("FairWheelPage", place)
    local turning = page:part("Place/Wheel", cs.TurntableRotationAnimation)
    local clock = page:part("Wait/Time", cs.UIClock)
    local at = FIRST

    local function rest(waits)
        page:show("Spin", not waits)
        page:show("Wait", waits)
    end

    page:part("Place/Wheel/Prizes", cs.UIArcAdaption):Adaption()
    clock:SetCustomTimeText(texts.get("fair_wait", "{0}"))
    clock:SetTickInterval(1)
    clock.OnTimeUp = function() rest(false) end
    page:onClick("Spin", function()
        local goal = math.random(#PRIZES)
        page:part("Spin", cs.Button).Interactable = false
        turning.RotateFinishedCallback = function()
            at = goal
            page:part("Spin", cs.Button).Interactable = true
            rest(true)
            clock:SetTotalTime(WAIT)
            clock:SetLessTime(WAIT, "")
            award(PRIZES[goal])
        end
        turning:StartRotate((goal - at) % #PRIZES * SLICE + TURNS * 360)
    end)
    return page
end

return wheel
