-- Tips that stand beside what they explain. The client calls the global functions when the player touches an element with a tip.

local screens = require "screens"
local texts = require "texts"

-- By the numbers that templates give: the texts "…" and "…_about", and a sign.
local TIPS = {
    { name = "coin", sign = "SignCoin" },
    { name = "wood", sign = "SignWood" },
    { name = "food", sign = "SignFood" },
}

local screen

function CloseTips()
    if screen then screen:close() end
    screen = nil
end

function OpenTipsStr(text, element, alignment, mirror, offset, title, sign)
    CloseTips()
    screen = screens.open("TipPanel", screens.ALERT)
    screen.root:GetComponent(cs.Button).Clicked:Add(CloseTips)
    screen:write("Panel/Head/Title", title)
    screen:write("Panel/About", text)
    screen:part("Panel/Head/Sign", cs.UIDynamicImage).CurrentSprite = sign
    local panel, growth = screen:part "Panel", screens.growth()
    panel.LocalScale = cs.Vector3(growth, growth, 1)
    cs.LayoutRebuilder.RebuildNow(panel)
    cs.UIAnchorHelper.AnchorToCorrect(panel, element, cs.UIRoot.Instance.Transform, alignment, mirror, offset, false)
end

function OpenTips(number, element, alignment, mirror, offset)
    local tip = TIPS[number]
    OpenTipsStr(texts.get(tip.name .. "_about"), element, alignment, mirror, offset, texts.get(tip.name), tip.sign)
end
