-- Land under clouds. Whoever presses them beside open land parts them, block by block. On the villages below lie banks of mist, which the
-- fire in the middle draws in when they are touched.

local LuaHelper = cs.LuaHelper
local cache = require "cache"
local json = require "json"
local player = require "player"
local screens = require "screens"
local texts = require "texts"

texts.add {
    mist_title = { "The misty land", "迷雾之地", "ดินแดนแห่งหมอก" },
    mist_about = { "Clouds hide what nobody has explored.", "未探索处，云雾深锁。", "เมฆบดบังที่ที่ยังไม่มีใครสำรวจ" },
    mist_hint = { "Touch the clouds at the edge of open land.", "轻触已知之地边缘的云雾。", "แตะเมฆที่ขอบของแผ่นดินที่เปิดแล้ว" },
    mist_far = { "Too far. Begin at the edge of open land.", "太远了，请从已知之地的边缘开始。", "ไกลเกินไป เริ่มจากขอบแผ่นดินที่เปิดแล้ว" },
    mist_bank = { "A bank of mist", "雾霭", "ม่านหมอก" },
    mist_drawn = { "The fire draws it in.", "篝火将它吸走了。", "กองไฟดูดมันไป" },
}

local MIDDLE, BLOCK = 200, 5
local AROUND = 60 -- tiles from the first block that anybody can see
local REACH = 42 -- from the middle of a bank of mist
local LOOK = cs.Vector3(3645, 0, 3660) -- the middle of the view
local NEAREST = 462 -- from where the camera looks
local SIDE, FRONT = 140, 75 -- how far towns reach from the middle, to both sides and towards the camera

local mist = { name = "mist", sign = "SignSun", scene = "Mist", isQuiet = true }
local KNOWN = { { MIDDLE, MIDDLE }, { MIDDLE, MIDDLE + BLOCK }, { MIDDLE + BLOCK, MIDDLE + BLOCK } } -- blocks around the camp, by their first tiles
local explored -- the blocks that the player has parted, and the numbers of the banks that he has had drawn in
local visit, clouds, waiting, banks, port, loader, renderers, camera, usual, wasHidden

-- Each player has explored his own land, on each of the servers.
local function note() return ("mist of %s on %s"):format(player.name(), cache.get "server") end

local function begin()
    local fog = clouds.WarFog
    fog:GetComponent(cs.MeshRenderer).Material:SetTexture("_MaskTexAlpha", fog.FogMaskAlphaTex)
    for _, block in ipairs(explored.parted) do
        for x = block[1], block[1] + BLOCK - 1 do
            for y = block[2], block[2] + BLOCK - 1 do fog:OpenFog(x, y) end
        end
    end
    for _, number in ipairs(explored.drawn) do
        local bank = banks.FogAreaStatuses[number]
        if bank then -- else an update has taken it away since
            bank.duration = 0
            port:TriggerUnlock(number)
        end
    end
    visit:openCurtain()
end

local function keep()
    if not clouds.WarFog or clouds.WarFog:HasFogAt(MIDDLE, MIDDLE) then return end -- he has left before it began
    local parted = {}
    for x = MIDDLE - AROUND, MIDDLE + AROUND, BLOCK do
        for y = MIDDLE - AROUND, MIDDLE + AROUND, BLOCK do
            if not clouds.WarFog:HasFogAt(x, y) then parted[#parted + 1] = { x, y } end
        end
    end
    explored.parted = parted
    cache.set(note(), json.write(explored))
end

-- All towns are in view, also in an upright window.
local function fit()
    local eye = cs.GameObject.Find "Camera"
    local across = math.tan(math.rad(eye:GetComponent(cs.Camera).FieldOfView / 2)) * cs.Screen.Width / cs.Screen.Height
    eye.Transform.Position = LOOK - eye.Transform.Forward * math.max(NEAREST, FRONT + SIDE / across)
end

local function wait()
    waiting = cs.TimerManager.Instance:AddTimer(0.05, function() if clouds.WarFog then begin() else wait() end end)
end

-- The bank of mist that lies there and can be seen.
local function bankAt(place)
    for number, bank in pairs(banks.FogAreaStatuses) do
        local middle = bank.Transform.Position
        if bank.currentValue == 0 and math.sqrt((middle.x - place.x) ^ 2 + (middle.z - place.z) ^ 2) < REACH then return number, middle end
    end
end

local function isHidden(place)
    local tile = clouds:Pos2Tile(place.x, place.z)
    return clouds.WarFog and clouds.WarFog:HasFogAt(tile.x, tile.y)
end

-- A touch that parts the clouds is not meant for what lies below them.
local function onPress(picked)
    wasHidden = isHidden(picked.pos)
    if wasHidden then visit:after(0, keep) end -- he may leave the game from here
end

-- Comes after the press has parted what it could.
local function onClick(picked)
    if isHidden(picked.pos) then return visit:notice(texts.get "mist_title", texts.get "mist_far") end
    if wasHidden then return end
    local number, middle = bankAt(picked.pos)
    if not number then return end
    table.insert(explored.drawn, number)
    keep()
    port:TriggerUnlock(number)
    banks:UnlockBlockState(number, middle.x, middle.y, middle.z)
    visit:notice(texts.get "mist_bank", texts.get "mist_drawn")
end

-- The ground is darker below the mist, which only this place's way of drawing knows.
local function useOwnRenderer()
    renderers, camera = cs.PipelineAsset.Current.Renderers, LuaHelper.GetMainCamera()
    usual = camera.RendererIndex
    loader:LoadAsset("MistRenderer", function(renderer)
        renderers:Add(renderer)
        camera.RendererIndex = renderers.Count - 1
    end, cs.ResourceLoadMethod.Sync)
end

function mist.arrive(arrived)
    visit = arrived
    local isKept, kept = pcall(json.read, cache.get(note())) -- a damaged note is none
    explored = isKept and kept or { parted = KNOWN, drawn = {} }
    clouds = cs.WarFogMgr.Instance
    clouds:InitWarFogSystem()
    loader = cs.ResourceLoader.Create()
    banks, port = cs.GameObject.FindFirst(cs.FLFogAreaStatusMgr), cs.GameObject.FindFirst(cs.FLFogAreaUnlocker)
    loader:LoadGameObject("MistFire", function(fire) fire.Transform.Position = port.Transform.Position end, cs.ResourceLoadMethod.Sync)
    loader:LoadAsset("打开迷雾的特效", nil, cs.ResourceLoadMethod.ASync) -- or the first clouds would be gone before their puffs come
    useOwnRenderer()
    fit()
    screens.onShape.mist = fit
    LuaHelper.AddListenSceneClickDown(onPress)
    LuaHelper.AddListenSceneClick(onClick)
    wait()
    return true
end

function mist.leave()
    keep()
    screens.onShape.mist = nil
    cs.TimerManager.Instance:RemoveTimer(waiting)
    LuaHelper.RemoveListenSceneClickDown(onPress)
    LuaHelper.RemoveListenSceneClick(onClick)
    clouds:Dispose()
    cs.ResourceLoader.Destroy(loader)
end

function mist.restore()
    camera.RendererIndex = usual
    renderers:RemoveAt(renderers.Count - 1)
end

return mist
