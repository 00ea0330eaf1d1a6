-- Turns tables into the messages of the servers and back. A message's command bears its name: ChatLine travels as CHAT_LINE.

local pb = require "pb"

local MESSAGES = {
    "Login", "Servers", "ChooseServer", "Handover", "Enter", "Entered", "Say", "ChatLine", "Heartbeat", "Spin", "Prize", "Delivery",
    "Remember", "Build", "MoveBuilding", "March", "Claim", "Explore", "Decision", "Wear", "Speak",
}

local protocol = { Outcome = {} }
local numbers, names = {}, {}

local function load()
    local loader = cs.ResourceLoader.Create()
    loader:LoadAsset("ProtocolSet", function(definitions) pb.load(definitions.Bytes) end, cs.ResourceLoadMethod.Sync)
    cs.ResourceLoader.Destroy(loader)
    for _, name in ipairs(MESSAGES) do
        local number = pb.enum("Command", name:gsub("(%l)(%u)", "%1_%2"):upper())
        numbers[name], names[number] = number, name
    end
    for _, name in ipairs { "OK", "NAME_REFUSED", "TOKEN_REFUSED", "REPLACED", "CLOSED", "NAME_TAKEN" } do protocol.Outcome[name] = pb.enum("Outcome", name) end
end

-- The command and the bytes of a message.
function protocol.encode(name, message)
    return numbers[name], pb.encode(name, message)
end

-- The name and the table of a message; nothing for a command that these scripts don't know.
function protocol.decode(command, bytes)
    local name = names[command]
    if name then return name, pb.decode(name, bytes) end
end

load()
return protocol
