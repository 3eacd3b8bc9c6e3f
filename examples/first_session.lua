-- Logs in, finds an item by its id, lists its revisions with their datasets, and logs out.
--
-- usage: ./run examples/first_session.lua [ITEM_ID]     the stand-in server has 000100, 000200 and 000300
local itemId = arg[1] or "000100"

-- User, password, group, role, discriminator and host. An empty group and role are the user's usual ones.
local tc = create "iface.teamcenter"
tc:connect("alice", "wonderland", "", "", "", "http://teamcenter.example/tc")

local item = tc.Stubs.DatamanagementService:getItemById(itemId)
if item:isValid() then
    print(itemId .. " " .. item:getProperty "object_name" .. ", owned by " .. item:getOwningUser():getProperty "user_id")
    for _, revision in ipairs(item:getRevisions()) do
        print("  revision " .. revision:getProperty "item_revision_id")
        for _, dataset in ipairs(revision:getPropertyByType("IMAN_specification", "ModelObjectVector")) do
            print("    " .. dataset:getProperty "object_name" .. " (" .. dataset:getTypeName() .. ")")
        end
    end
else
    print("There is no item " .. itemId)
end

tc:logout()
