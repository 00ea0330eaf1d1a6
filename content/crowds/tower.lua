-- A watchtower that grows: its builders put it together from parts, and each step up has a look of its own.

local sounds = require "sounds"
local texts = require "texts"

texts.add {
    tower_title = { "The watchtower", "瞭望塔", "หอสังเกตการณ์" },
    tower_about = { "Build it up until the beacon burns.", "建造，直到烽火燃起。", "สร้างขึ้นทีละขั้นจนไฟสัญญาณลุกโชน" },
    tower_hint = { "Touch the wood to build on.", "轻触木材继续建造。", "แตะไม้เพื่อสร้างต่อ" },
}

local STEPS = 3
local BUILDERS = { "Spearman", "Archer", "Swordsman", "Archer", "Spearman", "Swordsman", "Spearman", "Archer" }
local HALF = #BUILDERS // 2
local ROWS, STEP = { 6.6, 8.3 }, 0.75 -- how far from the tower's middle, and from each other, they stand in two rows: a narrow window shows them all
local LuaHelper, EffectHelper = cs.LuaHelper, cs.EffectHelper

local tower = { name = "tower", sign = "SignHammer", scene = "Tower", isQuiet = true }
local crowds, builders, house, floating, step, isBusy

local function cheer()
    for _, builder in ipairs(builders) do builder:PlayAnimator("cheer", math.random(), 1) end
end

local function work()
    for _, builder in ipairs(builders) do builder:PlayAnimator("idle", math.random() * 3, 1) end
end

local function shoot()
    for i = -1, 1 do
        EffectHelper.PlayMoveEffect("SignalStar", true, cs.Vector3(i, 6.5, -2), cs.Vector3(i * 3.8, 11.5 - math.abs(i) * 2.5, -3), 1.6, cs.Ease.OutQuad)
    end
end

local function build()
    if isBusy then return end
    isBusy = true
    step = step % STEPS + 1
    work()
    sounds.play "Blow"
    EffectHelper.PlayStaticPosEffect("BuildersDust", true, 2.2, cs.Vector3(0, 2.2, -0.5), function()
        house:SetFinishCB(function()
            isBusy = false
            cheer()
            if step == STEPS then shoot() end
        end)
        house:ChangeUnionKey(step)
    end)
end

function tower.arrive(visit)
    crowds, builders, floating, step, isBusy = LuaHelper.GetGPUSkinningManager(), {}, {}, 1, false
    for i, trade in ipairs(BUILDERS) do
        local aside = i > HALF and i - HALF or i - HALF - 1 -- in the middle they leave the way to the door free
        local x, away = aside * STEP, ROWS[aside % 2 + 1]
        local builder = crowds:CreateModelEntity()
        builder:ShowModel(trade, nil)
        builder.IsCheckHeight = false
        builder.Position = cs.Vector3(x, 0, -math.sqrt(away ^ 2 - x ^ 2))
        builder.Rotation = cs.Quaternion.LookRotation(-builder.Position)
        builders[i] = builder
    end
    work()
    cs.AssetPoolModule.assetPoolModule:RequestAsset("Watchtower", false, function(object) house = object:GetComponent(cs.UnionPrefab) end)
    house.Transform.Position = cs.Vector3(0, 0, 0)
    house:RunUnion(step, nil)
    for i = 1, 2 do
        local balloon = cs.GameObject.Find("Balloon" .. i)
        floating[i] = LuaHelper.AddFloatingByGameObject(balloon, i * 2, balloon.Transform.Position.y, 0.7, 0.8)
    end
    visit:addControl("SignWood", build)
end

function tower.leave()
    for _, place in ipairs(floating) do LuaHelper.RemoveFloating(place) end
    for _, builder in ipairs(builders) do crowds:RemoveModelEntity(builder:GetHashCode()) end
    EffectHelper.Clear()
    house:Clear()
    cs.AssetPoolModule.assetPoolModule:RecyleAsset(house.GameObject)
    house = nil
end

return tower
