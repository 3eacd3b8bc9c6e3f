-- The lists and keyed records that the module's members take and give, and what to do when a call fails.

-- Keys match in any case.
local part = dictionary { itemId = "000815", name = "Flange", files = array { "flange.prt", "flange.pdf" } }
part:Add("revision", "A")
print(("%s/%s %s"):format(part:Item "ITEMID", part:Item "revision", part:Item "name"))

-- Positions start at 0.
local files = part:Item "files"
files:Add "flange.step"
print(#files .. " files:")
for position, file in pairs(files) do print(position, file) end

-- A failed call raises a table with `source`, `description`, `code` and, for the next error of the chain, `inner`.
local added, problem = pcall(function() part:Add("Name", "Cover") end)
if not added then
    print("Not added: " .. problem.description)
    print("The whole chain:\n" .. tostring(problem))
end
