-- Places that each show one side of the realm.

local showcase = {}

showcase.border = { name = "border", sign = "SignCompass", scene = "Border" }
showcase.market = { name = "market", sign = "SignStall", scene = "Market" }
showcase.story = { name = "story", sign = "SignBook", scene = "Story" }
showcase.camp = { name = "camp", sign = "SignFire", scene = "Camp" }
showcase.organ = { name = "organ", sign = "SignTune", scene = "Organ" }
showcase.play = { name = "play", sign = "SignStage", scene = "Play" }

return showcase
