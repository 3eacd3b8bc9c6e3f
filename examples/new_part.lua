-- Files a new part with its model and drawing in a folder, releases it and puts it into a project.
--
-- usage: ./run examples/new_part.lua [MODEL DRAWING]     without files: temporary ones
local function sampleFile(content)
    local path = os.tmpname()
    if path:sub(1, 1) == "\\" then path = os.getenv "TEMP" .. path end -- Windows names it without a folder
    local file <close> = assert(io.open(path, "wb"))
    file:write(content)
    return path
end
local modelPath, drawingPath = arg[1] or sampleFile "solid flange", arg[2] or sampleFile "sheet 1"

local tc = create "iface.teamcenter"
tc:connect("alice", "wonderland", "", "", "", "http://teamcenter.example/tc")
local stubs = tc.Stubs
local data = stubs.DatamanagementService

-- A file's clientId is any text that no other file of the call has.
local function dataset(type, reference, fileName, path)
    return dictionary {
        name = fileName, type = type, itemRevRelationName = "IMAN_specification",
        datasetFileInfos = array {
            dictionary { clientId = fileName, fileName = fileName, namedReferencedName = reference, filePath = path },
        },
    }
end

-- Makes only the folders that are missing.
local folder = data:createFolder("alice", "", "Home/Parts/Flanges", "", "")
local itemId, revisionId = table.unpack(data:generateItemIdsAndInitialRevisionIds("Item", 1))

-- If a file does not arrive, the call fails and deletes what it has created.
local result = stubs.CadDatamanagementService:createOrUpdatePart(
    dictionary { itemId = itemId, itemType = "Item", name = "Flange", folder = folder },
    dictionary { revisionId = revisionId },
    array {
        dataset("CADModel", "Model", "flange.prt", modelPath),
        dataset("CADDrawing", "Drawing", "flange.drw", drawingPath),
    },
    false)
local item = result:Item "Item"
local revision = item:getRevision(revisionId)

stubs.WorkflowService:setReleaseStatus("Released", "Append", "", { revision })

-- Projects are found through a saved query of the site.
local projectUids = stubs.SavedqueryService:executeSavedQuery("Projects", dictionary { Name = "Apollo" })
stubs.ProjectlevelsecurityService:assignOrRemoveObjects(data:getObjectsByUID(projectUids), { item, revision }, {})

print(("Filed %s/%s in %s"):format(itemId, revisionId, folder:getProperty "object_name"))

tc:logout()
if not arg[1] then os.remove(modelPath) end
if not arg[2] then os.remove(drawingPath) end
