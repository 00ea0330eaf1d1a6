-- The houses of the city, as the realm keeps them, and the one that is being built.

local folk = require "city_people"
local ground = require "city_ground"
local inn = require "city_inn"
local player = require "player"
local server = require "server"
local signs = require "signs"
local sounds = require "sounds"
local texts = require "texts"

texts.add { city_built = { "A new house!", "新房落成！", "บ้านใหม่เสร็จแล้ว!" } }

-- What the realm calls them, and sizes in cells.
local KINDS = {
    cottage = { template = "CityHouseRed", width = 3, depth = 3 },
    weavers = { template = "CityHouseBlue", width = 3, depth = 3 },
    farmhouse = { template = "CityHouseOchre", width = 3, depth = 3 },
    inn = { template = "CityInn", width = 5, depth = 4 },
}
local FIRST = 100 -- the number before that of the first house
local GIVEN = 4 -- houses with which the realm lets everybody begin
local SOON, USUAL = 8, 30 -- seconds for the first house that a player builds, and for any other: the realm tells only the end
local ABOVE = 4.9 -- of the bar over the site

local houses = {}
local visit, plot
local known -- by their numbers in the scene

function houses.dust(where, height)
    cs.EffectHelper.PlayStaticPosEffect("BuildersDust", true, 2.2, cs.Vector3(where.x, height, where.z), function() end)
end

-- A house of some kind, which stands nowhere yet.
function houses.make(id, kind)
    local look = KINDS[kind]
    return { id = id, kind = kind, template = look.template, width = look.width, depth = look.depth }
end

-- Puts the model of a house where the house is.
function houses.show(house)
    house.object = ground.lend(house.template, house.x, house.z)
    house.building = house.object:GetComponent(cs.CityBuildingEntity)
    house.building:Init(house.id)
end

local function add(house)
    houses.show(house)
    folk.occupy(house)
    if house.kind == "inn" then inn.settle(house) end
end

local function finishPlot()
    local done = plot
    plot = nil
    signs.remove(done.bar)
    houses.dust(done, 1.5)
    sounds.play "Blow"
    ground.giveBack(done.site)
    add(done)
    done.object.Transform.LocalScale = cs.Vector3(0.7, 0.1, 0.7)
    cs.Tweens.Scale(done.object.Transform, cs.Vector3(1, 1, 1), 0.7):SetEase(cs.Ease.OutBack)
    visit:notice(texts.get "city_built", nil, true)
    folk.restFromBuilding()
end

-- How much of the house that is being built is done, from 0 to 1.
local function progress()
    local seconds = #player.get().buildings > GIVEN + 1 and USUAL or SOON
    return math.max(0, math.min(1, 1 - (plot.ready - server.time()) / seconds))
end

local function watchPlot()
    if server.time() >= plot.ready then return finishPlot() end
    signs.life(plot.bar, progress())
    visit:after(0.1, watchPlot)
end

local function beginPlot(house)
    plot = house
    folk.occupy(house)
    house.site = ground.lend("CityPlot", house.x, house.z)
    house.bar = signs.name(house.site.Transform, ABOVE, nil, { life = progress(), bar = "BarGold", isWork = true })
    folk.build(house)
    watchPlot()
end

function houses.isBuilding() return plot ~= nil end

function houses.get(id) return known[id] end

-- Takes over what the realm has told: new houses, and such as stand elsewhere. A house that `isFloating` or `isMoving` is in the player's hands.
function houses.refresh()
    for _, building in ipairs(player.get().buildings) do
        local id = FIRST + building.id
        local house = known[id]
        if not house and server.find(KINDS, building.kind) then
            house = houses.make(id, building.kind)
            house.number, house.x, house.z, house.ready = building.id, building.x, building.z, building.ready
            known[id] = house
            if building.ready > server.time() then beginPlot(house) else add(house) end
        elseif house and house.object and not house.isFloating and not house.isMoving and (house.x ~= building.x or house.z ~= building.z) then
            ground.block(house, false)
            house.x, house.z = building.x, building.z
            cs.Tweens.Kill(house.object.Transform)
            house.object.Transform.Position = cs.Vector3(house.x, 0, house.z)
            folk.occupy(house)
        end
    end
end

function houses.open(arrived)
    visit, known, plot = arrived, {}, nil
    houses.refresh()
    player.onChange.city = houses.refresh
end

function houses.close() player.onChange.city = nil end

return houses
