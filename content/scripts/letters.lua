-- Letters from the people behind the game: a mark tells that some wait, until the player has read them at their desk.

local Platform = cs.PlateformInterface

require "texts".add {
    letters_read = { "Letters from the steward", "管家的来信", "จดหมายจากพ่อบ้าน" },
}

local letters = {}
local marks = {}
local isListening

local function show(mark) mark.GameObject:SetActive(Platform.GetTshRedCount() > 0) end

cs.LuaHelper.RegisterFunc(cs.LuaEventDefine.LUA_TivRefreshTshRes, function()
    for mark in pairs(marks) do
        if cs.alive(mark) then show(mark) else marks[mark] = nil end
    end
end)

function letters.mark(mark)
    marks[mark] = true
    show(mark)
    if not isListening then Platform.SetTshRedListen(true) end
    isListening = true
end

-- For a mark that goes.
function letters.unmark(mark) marks[mark] = nil end

letters.read = Platform.ShowTSH

return letters
