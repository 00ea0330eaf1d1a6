-- Ten thousand guests. A guest that is drawn sideways out of the list can be seated at the player's table.

local screens = require "screens"
local texts = require "texts"

local COUNT, SEATS = 10000, 6
local ROW, ROW_WITH_WISH = 136, 226
local GOLD, SOFT = "#FFE2A0", "#C9D3E6"
local COLOURS = { "#5877AE", "#B9423C", "#3F7A55", "#7A4A86", "#B98534", "#3E7F8C" }

-- Thai writes some vowels before the letter that they belong to.
local VOWELS_BEFORE = { ["เ"] = true, ["แ"] = true, ["โ"] = true, ["ใ"] = true, ["ไ"] = true }

local roll = {}

local function initial(name)
    local first, second = name:match("^(" .. utf8.charpattern .. ")(" .. utf8.charpattern .. ")")
    return VOWELS_BEFORE[first] and second or first
end

-- The words of a text that are separated by bars.
local function words(key)
    local list = {}
    for word in texts.get(key):gmatch "[^|]+" do list[#list + 1] = word end
    return list
end

local function colour(text)
    local _, value = cs.Color.TryParse(text)
    return value
end

function roll.open(place)
    local page = screens.open("FairRollPage", place)
    local list, scroll = page:part("List", cs.UIWarpList), page:part("List", cs.ScrollView)
    local jump = page:part("Jump", cs.MySlide)
    local names, homes, trades, wishes
    local function read() names, homes, trades, wishes = words "fair_names", words "fair_homes", words "fair_trades", words "fair_wishes" end
    read()
    local seated = {}
    local trade = 0 -- the one that is shown; 0 are all

    -- Which guest stands in a row, and how many rows there are. A trade comes again after as many guests as there are trades.
    local function inRow(row)
        return trade == 0 and row or row * #trades + trade - 1
    end

    local function countRows()
        return trade == 0 and COUNT or (COUNT - trade) // #trades + 1
    end

    -- Everybody is somebody else, and stays so.
    local function guest(index)
        local name = names[index * 31 % #names + 1]
        return {
            initial = initial(name),
            name = texts.get("fair_guest", name, homes[index // #names % #homes + 1]),
            trade = trades[index % #trades + 1],
            wish = index % 5 == 2 and wishes[index // 5 % #wishes + 1] or nil,
        }
    end

    local function drawFace(face, index)
        face:GetComponent(cs.Image).Color = colour(COLOURS[index * 7 % #COLOURS + 1])
        face:Find("Letter"):GetComponent(cs.Text).text = guest(index).initial
    end

    local function drawSeats()
        for i = 1, SEATS do
            local seat = page:part("Table/Seats/Seat" .. i - 1 .. "/Guest")
            seat.GameObject:SetActive(seated[i] ~= nil)
            if seated[i] then drawFace(seat, seated[i]) end
        end
    end

    local function seat(index)
        for i = 1, SEATS do
            if seated[i] == index then return end
        end
        for i = 1, SEATS do
            if not seated[i] then
                seated[i] = index
                drawSeats()
                local face = page:part("Table/Seats/Seat" .. i - 1 .. "/Guest")
                face.LocalScale = cs.Vector3(0.3, 0.3, 1)
                cs.TweenHelper.TweenScale(face, cs.Vector3(1, 1, 1), 0.3, nil, cs.Ease.OutBack)
                return
            end
        end
    end

    list:BindOnGetCount(countRows)
    list:BindOnGetViewSize(function(place) return guest(inRow(place)).wish and ROW_WITH_WISH or ROW end)
    list:BindOnRefresh(function(row, place)
        local index = inRow(place)
        local who, parts = guest(index), row.Transform
        parts:Find("Name"):GetComponent(cs.Text).text = who.name
        parts:Find("Trade"):GetComponent(cs.Text).text = who.trade
        parts:Find("Number"):GetComponent(cs.Text).text = tostring(index + 1)
        parts:Find("Wish").GameObject:SetActive(who.wish ~= nil)
        if who.wish then parts:Find("Wish"):GetComponent(cs.Text).text = who.wish end
        drawFace(parts:Find "Face", index)
        local drag = row:GetComponent(cs.UIItemDrag)
        drag.Index = index
        drag.onBeginDrag = function() drawFace(page:part "Guest", index) end
        drag.onEndDrag = function()
            local isHeld = page.root:Find "Guest(Clone)" -- the copy that follows the finger
            -- Whoever is called to another window in the middle of it seats nobody.
            if isHeld and cs.Input.ButtonReleased(0) and cs.LuaHelper.IsRectContainsByScreenPoint(page:part "Table", cs.Input.Pointer) then seat(index) end
        end
    end)
    list:Init(COUNT, nil)

    local chips = page:part("Trades/Chips", cs.InfiniteScrollView3)
    local function choose(index)
        trade = index
        chips:SetSelectedItem(index)
        list:ReloadData(nil)
        page:write("Count", (tostring(countRows()):gsub("^(%d+)(%d%d%d)$", "%1,%2")))
    end
    chips.SetSelectedCallback = function(chip, isChosen)
        chip.Transform:Find("Label"):GetComponent(cs.Text).Color = colour(isChosen and GOLD or SOFT)
    end
    chips:add_OnItemShow(function(chip, index)
        chip.Transform:Find("Label"):GetComponent(cs.Text).text = trades[index] or texts.get "fair_everybody"
        chip:GetComponent(cs.Button).Clicked:Clear()
        chip:GetComponent(cs.Button).Clicked:Add(function() choose(index) end)
    end)
    local function showChips(stays) chips:Init(#trades + 1, page:part("Trades/Chip").GameObject, stays, false) end
    showChips(false)
    choose(0)

    jump.ValueChanged:Add(function(value) list:SetPosByIndex(math.floor(value * (countRows() - 1))) end)
    scroll.PositionChanged:Add(function(position) jump:SetSilently(1 - position.y) end)
    for i = 1, SEATS do
        page:onClick("Table/Seats/Seat" .. i - 1, function()
            seated[i] = nil
            drawSeats()
        end)
    end

    function page:writeAll()
        read()
        showChips(true)
        list:ReloadData(nil)
        drawSeats()
    end
    return page
end

return roll
