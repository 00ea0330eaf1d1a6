-- Land under clouds. Whoever presses them beside open land parts them, block by block.

local LuaHelper = cs.LuaHelper
local texts = require "texts"

texts.add {
    mist_title = { "The misty land", "迷雾之地", "ดินแดนแห่งหมอก" },
    mist_about = { "Clouds hide what nobody has explored.", "无人探索之处，云雾深锁。", "เมฆบดบังที่ที่ยังไม่มีใครสำรวจ" },
    mist_hint = { "Touch the clouds at the edge of open land.", "轻触空地边缘的云雾。", "แตะเมฆที่ขอบของแผ่นดินที่เปิดแล้ว" },
    mist_far = { "Too far. Begin at the edge of open land.", "太远了，请从空地的边缘开始。", "ไกลเกินไป เริ่มจากขอบแผ่นดินที่เปิดแล้ว" },
}

local MIDDLE, BLOCK = 200, 5

local mist = { name = "mist", sign = "SignSun", scene = "Mist", isQuiet = true }
local clouds = cs.WarFogMgr.Instance
local visit, waiting

-- The land around the camp is known from the beginning.
local function begin()
    local fog = clouds.WarFog
    fog:GetComponent(cs.MeshRenderer).Material:SetTexture("_MaskTexAlpha", fog.FogMaskAlphaTex)
    for x = MIDDLE, MIDDLE + BLOCK - 1 do
        for y = MIDDLE, MIDDLE + BLOCK - 1 do fog:OpenFog(x, y) end
    end
    visit:openCurtain()
end

local function wait()
    waiting = cs.TimerManager.Instance:AddTimer(0.05, function() if clouds.WarFog then begin() else wait() end end)
end

-- Comes after the press has parted what it could.
local function onClick(picked)
    local tile = clouds:Pos2Tile(picked.pos.x, picked.pos.z)
    if clouds.WarFog and clouds.WarFog:HasFogAt(tile.x, tile.y) then visit:notice(texts.get "mist_title", texts.get "mist_far") end
end

function mist.arrive(arrived)
    visit = arrived
    clouds = cs.WarFogMgr.Instance
    clouds:InitWarFogSystem()
    LuaHelper.AddListenSceneClick(onClick)
    wait()
    return true
end

function mist.leave()
    cs.TimerManager.Instance:RemoveTimer(waiting)
    LuaHelper.RemoveListenSceneClick(onClick)
    clouds:Dispose()
end

return mist
