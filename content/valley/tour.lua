-- A flight around the castle and over the village. On the way the hill trembles.

local cinema = cs.CinematicCameraMgr
local chat = require "chat"
local player = require "player"
local sounds = require "sounds"
local texts = require "texts"

texts.add {
    valley_quake = { "The hill trembles", "山丘在颤动", "เนินเขาสั่นสะเทือน" },
    valley_quake_about = { "Deep below, the old dragon turns over in its sleep.", "地底深处，老龙在睡梦中翻了个身。", "ลึกลงไป มังกรเฒ่าพลิกตัวในยามหลับ" },
}

local ROOT = "CinematicRoot/ValleyTour(Clone)"
local CART, EYE = ROOT .. "/Cart", ROOT .. "/Cart/Eye"
local TREMBLES, CALM, TO_VILLAGE = 34, 49, 58 -- how far along the way

local tour = {}
local visit, passed

-- Does something once, when the cart has come that far.
local function pass(cart, place, action)
    if passed >= place or cart.Position < place then return end
    passed = place
    action()
end

-- While it trembles, the picture is blurred and darkened from the rim.
local function setTremor(visible)
    cs.GameObject.Find(ROOT).Transform:Find("Tremor").GameObject:SetActive(visible)
end

local function tremble()
    setTremor(true)
    cs.GameObject.Find(EYE):GetComponent(cs.OpenShakeCamera):Restart()
    sounds.play "Blow"
    visit:notice(texts.get "valley_quake", texts.get "valley_quake_about")
end

local function setOthersVisible(visible)
    cs.GameObject.FindFirst(cs.ValleyCamera).enabled = visible
    visit.screen:show("Controls", visible)
    player.setVisible(visible)
end

local function begin()
    passed = 0
    setOthersVisible(false)
    chat.setVisible(false)
end

local function update()
    local cart = cinema.Instance:GetDollyCart(CART)
    if not cart then return end -- it is still being loaded, and may never come
    if not passed then begin() end
    pass(cart, TREMBLES, tremble)
    pass(cart, CALM, function() setTremor(false) end)
    pass(cart, TO_VILLAGE, function() cinema.Instance:SetVirtualCameraPriority(ROOT .. "/VillageView", 30) end)
    if cinema.Instance:IsDollyCartFinish(CART) then tour.stop() end
end

function tour.start(there)
    if visit then return end
    visit, passed = there, nil
    cinema.Instance:AddCameraBrain()
    cinema.Instance:LoadCinematicAsset "ValleyTour"
    cs.FrameUpdateManager.AddUpdate(nil, 0, update)
end

function tour.stop()
    if not visit then return end
    cs.FrameUpdateManager.DelUpdate(update)
    cinema.Instance:RemoveCameraBrain()
    cinema.Instance:Destroy()
    setOthersVisible(true)
    visit = nil
end

return tour
