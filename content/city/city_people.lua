-- Who lives in the city: people who take a walk, builders who wait by the well for something to do, and carriers who bring them wood.

local ground = require "city_ground"

local WALK, RUN = 1, 2
local FOLK = { "CityFarmer", "CityWeaver", "CityMiller", "CityForester", "CityHerald", "CityWeaver", "CityFarmer", "CityMiller", "CityForester" }
local BUILDERS, CARRIERS, WALKERS = 1, 11, 21 -- the first numbers of each
local CREW = 4 -- carriers
local DOWN = 0.6 -- seconds until a hammer strikes

-- Builders stand round the plot, each with his own wall before him, and otherwise by the well.
local STANDS = { { 1.5, -2.5, 0, 1 }, { -2.9, 0.3, 1, 0 }, { -0.4, 2.5, 0, -1 } }
local RESTS = { { -3.4, -1.2 }, { -3.1, 1.6 }, { 3, 2.6 } }

local folk = {}
local people, visit
local plot, logs -- what is being built, and where its wood lies

-- Sends somebody to a cell, from where he stands.
local function send(id, column, row, way)
    local place = people:GetWorkerPosition(id)
    local q, r = ground.cellAt(place.x, place.z)
    people:MoveTo(id, q, r, column, row, way or WALK, -1, -1, -1, nil)
end

function folk.turnTo(id, x, z)
    local place = people:GetWorkerPosition(id)
    people:SetDir(id, cs.Vector3(x - place.x, 0, z - place.z), true)
end

-- Something is put on the ground, and whoever is there steps aside.
function folk.occupy(what)
    ground.block(what, true)
    local steps = ground.doorsteps(what)
    for id = BUILDERS, WALKERS + #FOLK - 1 do
        local place = people:GetWorkerPosition(id)
        if #steps > 0 and ground.covers(what, place.x, place.z, 0.3) then
            local step = steps[id % #steps + 1]
            people:Stop(id)
            people:SetWorkerOriginalPosition(id, people:TransformGridToPosition(step[1], step[2]), true)
            send(id, step[1], step[2]) -- he has arrived, and goes on from there
        end
    end
end

local function stroll(id) send(id, ground.anyCell()) end

-- Those who were on their way may have to go round something new.
function folk.goRound()
    for id = WALKERS, WALKERS + #FOLK - 1 do stroll(id) end
end

local function addWalker(id, template)
    people:AddHero(id, template, function() visit:after(math.random() * 4 + 0.5, function() stroll(id) end) end, function() stroll(id) end, "", 0, 1.5 + id % 4 * 0.12, false, 1)
    people:SetWorkerOriginalPosition(id, people:TransformGridToPosition(ground.anyCell()), true)
end

local function addWorker(id, x, z, arrived, seen)
    people:AddWorker(id, 1, arrived, function(body)
        body.Transform.LocalScale = cs.Vector3(1, 1, 1)
        if seen then seen(body) end
    end, 0, "", false)
    people:SetSpeed(id, 1.6, 2.4)
    people:SetWorkerOriginalPosition(id, cs.Vector3(x, 0, z), true)
end

local function work(id)
    local stand = STANDS[id - BUILDERS + 1]
    people:SetWorkerOriginalPosition(id, cs.Vector3(plot.x + stand[1], 0, plot.z + stand[2]), true)
    people:SetDir(id, cs.Vector3(stand[3], 0, stand[4]), true)
    people:DoAction(id, true)
end

-- A hammer is heard when it comes down. The movement belongs to all builders, so that is noted in it only once.
local function hearHammer(body)
    local moves = body:GetComponentInChildren(cs.Animator)
    if not moves.GameObject:GetComponent(cs.AudioPlayCall) then moves.GameObject:AddComponent(cs.AudioPlayCall) end
    local clips = moves.Controller.Clips
    for i = 0, clips.Length - 1 do
        if clips[i].Name == "Hammer" and clips[i].Events.Length == 0 then clips[i]:AddEvent(cs.ClipEvent(DOWN, "PlayAudio", "Hammer")) end
    end
end

local function addBuilder(id)
    addWorker(id, RESTS[id][1], RESTS[id][2], function()
        if plot then work(id) else folk.turnTo(id, 0, 0) end
    end, function(body)
        hearHammer(body)
        if plot then work(id) end
    end)
    people:SetSpeed(id, 1.6, 6)
end

-- Sends the builders to a plot.
function folk.build(house)
    plot = house
    local steps = ground.doorsteps(house)
    for id = BUILDERS, BUILDERS + #STANDS - 1 do
        if people:GetTransform(id) and #steps > 0 then
            local step = steps[id * 4 % #steps + 1]
            send(id, step[1], step[2], RUN)
        end
    end
end

-- The house is done, and the builders go back to the well.
function folk.restFromBuilding()
    plot = nil
    for id = BUILDERS, BUILDERS + #STANDS - 1 do
        people:Stop(id)
        send(id, ground.cellAt(table.unpack(RESTS[id])))
    end
end

-- Carriers go to and fro between the logs and the plot.
local function addCarrier(id, number)
    local figure, goal
    local isLoaded = false
    local function go()
        goal = isLoaded and plot or not isLoaded and logs
        local steps = goal and ground.doorsteps(goal)
        if not steps or #steps == 0 then return visit:after(2, go) end
        send(id, table.unpack(steps[number * 3 % #steps + 1]))
    end
    local function arrived()
        -- The plot may be done by now, or the way blocked.
        local place = people:GetWorkerPosition(id)
        if not goal or goal ~= logs and goal ~= plot or math.abs(place.x - goal.x) > 6 or math.abs(place.z - goal.z) > 6 then return visit:after(1, go) end
        folk.turnTo(id, goal.x, goal.z)
        visit:after(0.9, function()
            isLoaded = not isLoaded
            figure.IsLoaded = isLoaded
            visit:after(0.5, go)
        end)
    end
    addWorker(id, -15 + number * 2.2, -1, arrived, function(body)
        figure = body:GetComponentInChildren(cs.Figure)
        visit:after(number * 1.7 + 0.1, go)
    end)
end

function folk.open(arrived, theLogs)
    visit, people, plot, logs = arrived, cs.NpcAIManager.Instance, nil, theLogs
    for id = BUILDERS, BUILDERS + #STANDS - 1 do addBuilder(id) end
    for i = 0, CREW - 1 do addCarrier(CARRIERS + i, i) end
    for i, template in ipairs(FOLK) do addWalker(WALKERS + i - 1, template) end
end

return folk
