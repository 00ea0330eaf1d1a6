-- What the player looks like. He cuts his portrait out of a picture, the publisher keeps it, and the realm remembers which one it is.

local texts = require "texts"

local Event, Storage = cs.LuaEventDefine, cs.OpsStorageHelper
local AS_UPLOADED = 0 -- the size to show

texts.add {
    portrait_refused = { "The painter couldn't use this picture.", "画师用不了这张图片。", "ช่างวาดใช้รูปนี้ไม่ได้" },
    portrait_limited = { "The painter needs a rest first.", "画师得先歇一歇。", "ช่างวาดขอพักก่อน" },
}

local portrait = {}
local latest = 0
local waiting = {} -- by the numbers of uploads: who waits for the portrait, and the item that hears of it
local places = {} -- those that still wait for their portraits, and for which
local pictures = {} -- those that have come, by the numbers of the portraits
local loading = {} -- by the same numbers: the place that loads the picture for all others, too

local function finish(number, ...)
    local one = waiting[number]
    waiting[number] = nil
    if not one then return end
    Storage.Instance:RemoveTaskId(one.item:GetTaskId())
    Storage.ReleaseUploadItem(one.item)
    one.done(...)
end

cs.LuaHelper.RegisterFunc(Event.LUA_OpsStorageUpload, function(number, hasFailed, id, key)
    if hasFailed then finish(number, nil, "portrait_refused") else finish(number, { id = id, key = key }) end
end)

cs.LuaHelper.RegisterFunc(Event.LUA_OpsStorageLimit, function(number) finish(number, nil, "portrait_limited") end)

local function paint(round, picture)
    places[round] = nil
    round:Find("Picture"):GetComponent(cs.Image).Sprite = picture
    round.GameObject:SetActive(true)
end

local function load(round, look)
    if cs.alive(loading[look.id]) then return end
    loading[look.id] = round
    round:Find("Picture"):GetComponent(cs.OpsDownloadItem):Init(look.id, look.key, AS_UPLOADED)
end

cs.LuaHelper.RegisterFunc(Event.LUA_OpsStorageDown, function(id, hasFailed)
    local first = loading[id]
    loading[id] = nil
    if hasFailed then return end -- whoever shows it next tries again
    local hasStayed = cs.alive(first) and places[first] and places[first].id == id
    if hasStayed then pictures[id] = first:Find("Picture"):GetComponent(cs.Image).Sprite end
    local left
    for round, look in pairs(places) do
        if not cs.alive(round) then
            places[round] = nil
        elseif look.id == id then
            if pictures[id] then paint(round, pictures[id]) else left = round end
        end
    end
    if left and not hasStayed then load(left, places[left]) end
end)

-- Shows a portrait in the part "Round" of a frame as soon as it has come. Until then the frame's own picture is seen.
function portrait.show(frame, look)
    if not look or look.id == "" then return end
    local round = frame:Find "Round"
    if cs.alive(pictures[look.id]) then return paint(round, pictures[look.id]) end
    places[round] = look
    load(round, look)
end

-- For a frame that goes.
function portrait.forget(frame) places[frame:Find "Round"] = nil end

-- Lets the player choose. Calls done(portrait) or done(nil, the name of a sentence); nothing when he changes his mind.
function portrait.choose(frame, done)
    latest = latest + 1
    local choice, item = frame:GetComponent(cs.OpenOpsUploadSetting), Storage.GetUploadItem()
    item:SetSeqID(latest)
    waiting[latest] = { item = item, done = done }
    choice.opsUploadItemList:Clear()
    choice:AddItem(item)
    choice:StartUpload()
end

return portrait
