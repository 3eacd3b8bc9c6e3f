-- Builds an assembly of a bolt and two nuts and reads its structure back. An assembly of that id is updated.
local tc = create "iface.teamcenter"
tc:connect("alice", "wonderland", "", "", "", "http://teamcenter.example/tc")
local data, structures = tc.Stubs.DatamanagementService, tc.Stubs.CadStructuremanagementService

local result = tc.Stubs.CadDatamanagementService:createOrUpdatePart(
    dictionary { itemId = "000900", itemType = "Item", name = "Locked joint" }, dictionary { revisionId = "A" },
    array {}, false)
local assembly = result:Item("Item"):getRevision "A"

-- The cadOccId is how a later run finds the occurrence again.
local function occurrence(id, itemId, revisionId, z)
    return dictionary {
        clientId = id, cadOccId = id, child = data:getItemById(itemId):getRevision(revisionId),
        occTransform = array { 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, z, 1 },
    }
end

-- A complete structure loses the occurrences that are not listed; a precise one keeps to these revisions.
structures:createOrUpdateRelativeStructure(
    dictionary { parent = assembly, complete = true, precise = true },
    array {
        occurrence("bolt", "000100", "B", 0),
        occurrence("nut", "000200", "A", 0.020),
        occurrence("lock nut", "000200", "A", 0.027),
    },
    dictionary {})

print(assembly:getProperty "object_name" .. ":")
for _, part in ipairs(structures:getReferencedParts(assembly, true)) do
    print(("  %s/%s %s"):format(part:getProperty "item_id", part:getItemRevisionId(), part:getProperty "object_name"))
end

tc:logout()
