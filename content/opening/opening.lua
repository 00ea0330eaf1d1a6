-- Riders at dusk: the film of a minute with which the evening begins.

local cutscenes = require "cutscenes"
local place = require "place"
local player = require "player"
local texts = require "texts"

texts.add {
    opening_title = { "Riders at dusk", "暮色中的骑手", "ผู้ขี่ม้ายามสนธยา" },
    opening_about = { "How it begins: a beacon, a bridge, a gate.", "夜晚的序幕：烽火、石桥与城门。", "ค่ำคืนเริ่มต้นอย่างไร: ไฟสัญญาณ สะพาน และประตู" },
    opening_watchman = { "The watchman", "守望者", "ยามเฝ้าหอ" }, opening_keeper = { "The gatekeeper", "守门人", "คนเฝ้าประตู" }, opening_captain = { "The captain", "队长", "หัวหน้ากอง" },
    opening_1 = { "A whole year without a lord. And still I climb up here each evening.", "整整一年没有领主了，可我每晚依旧登上塔来。", "ทั้งปีไม่มีเจ้าเมือง แต่ข้าก็ยังขึ้นมาที่นี่ทุกเย็น" },
    opening_2 = { "Dust on the road! Light the beacon!", "大路上尘土飞扬！快燃起烽火！", "ฝุ่นบนถนน! จุดไฟสัญญาณ!" },
    opening_3 = { "Look, the hills answer. One fire after the other.", "看，群山在回应，一处接一处的火光。", "ดูสิ ขุนเขาตอบรับ ไฟติดทีละกองๆ" },
    opening_4 = { "Who comes so late?", "这么晚了，来者何人？", "ใครมาดึกดื่นป่านนี้" },
    opening_5 = { "{1}, your new lord! Open the gate, and warm the soup!", "是{1}，你们的新领主！快开门，把汤热上！", "{1} เจ้าเมืองคนใหม่! เปิดประตูแล้วอุ่นซุปเถิด!" },
    opening_6 = { "Then welcome home, {1}!", "原来是您！欢迎回家，{1}！", "ถ้าเช่นนั้น ยินดีต้อนรับกลับบ้าน {1}!" },
}

-- What is said, by the numbers in the film.
local LINES = { "watchman", "watchman", "watchman", "keeper", "captain", "keeper" }

local SAYS, NIGHT = 1, 2 -- the film's own kinds of clips

local opening = { name = "opening", sign = "SignDusk", scene = "Opening" }
local loader
local screen
local follows

-- It goes on while somebody talks, so nobody needs to touch anything.
cutscenes.custom[SAYS] = function(film, seconds, number)
    screen:write("Box/Who", texts.get("opening_" .. LINES[number]))
    screen:write("Box/Words", texts.get("opening_" .. number, player.toldName()))
    screen:show("Box", false) -- showing it again starts its movement anew
    screen:show("Box", true)
    cutscenes.after(film, seconds, function() screen:show("Box", false) end)
end

cutscenes.custom[NIGHT] = function() screen:part("Night", cs.AuthoredTween):Restart() end

function opening.arrive(visit)
    -- Read in the background until the first sound is heard, which would hold the picture otherwise.
    loader = cs.ResourceLoader.Create()
    loader:LoadAsset("OpeningSounds", nil, cs.ResourceLoadMethod.ASync)
    screen = visit:addPanel "OpeningScreen"
    visit.screen:show("Back", false)
    visit.screen.onBack = nil
    visit:raiseCurtain()
    cutscenes.play("RidersAtDusk", function()
        screen:part("Night", cs.CanvasGroup).Alpha = 1
        screen = nil
        player.remember "opening"
        local goOn = follows
        follows = nil -- from the menu it leads home
        visit:leave(goOn)
    end)
    return true
end

function opening.leave()
    cutscenes.stop()
    cs.ResourceLoader.Destroy(loader)
end

-- Shows the film, and calls done() when it has ended or the player has skipped the rest; without it he then comes home.
function opening.play(done)
    follows = done
    place.open(opening)
end

return opening
