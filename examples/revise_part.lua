-- Revises a part and replaces a file in the new revision. The old revision keeps its own.
local tc = create "iface.teamcenter"
tc:connect("alice", "wonderland", "", "", "", "http://teamcenter.example/tc")
local datamanagement, files = tc.Stubs.DatamanagementService, tc.Stubs.FilemanagementService

local function notesOf(itemId, revisionId)
    local found = datamanagement:getItemAndRelatedObjects(array {
        dictionary {
            ItemFilters = dictionary { item_id = itemId },
            ItemRevisionFilter = dictionary { itemRevisonId = revisionId }, -- spelt so
            DatasetFilters = array { dictionary { relationTypeName = "IMAN_specification", datasetTypeName = "Text" } },
        },
    })
    return found[1]:Item("ItemRevisions"):Item(0):Item("Datasets"):Item(0):Item "Dataset"
end

local item = datamanagement:getItemById "000100"
local oldId = item:getLatestRevisionId()

-- Action 0 gives the new revision a copy of the dataset. With 1 both would share it, and both would change.
local revised = datamanagement:revise(dictionary {
    ItemRevision = item:getRevision(oldId),
    Description = "5 mm longer",
    DeepCopyInfo = array {
        dictionary {
            OtherSideObject = notesOf("000100", oldId),
            RelationTypeName = "IMAN_specification",
            Action = 0,
            CopyRelations = false,
            IsRequired = false,
            IsTargetPrimary = true,
        },
    },
})
local newId = revised:Item("NewItemRevision"):getItemRevisionId()
local notes = notesOf("000100", newId)

local path = os.tmpname()
if path:sub(1, 1) == "\\" then path = os.getenv "TEMP" .. path end -- Windows names it without a folder
local folder, name = path:match "(.*)[/\\](.*)"

local function download(dataset)
    local ticket = files:getFileReadTicket(dataset:getNamedReferencesByType("ImanFile")[1])
    files:downloadFileToDisk(ticket, folder, name)
    local file <close> = assert(io.open(path, "rb"))
    return file:read "a"
end

local longer = download(notes):gsub("x (%d+)", function(length) return "x " .. length + 5 end)
assert(assert(io.open(path, "wb")):write(longer)):close()

-- An upload takes three steps. The dataset changes only with the last, which takes the answer of the first.
local tickets = files:getDatasetWriteTickets(dictionary {
    Dataset = notes,
    DatasetFileInfos = array {
        dictionary { FileName = "notes.txt", NamedReferenceName = "Text", IsText = true, AllowReplace = true },
    },
})
files:uploadFilesToTeamcenter(dictionary { [tickets:Item("DatasetFileTicketInfos"):Item(0):Item "Ticket"] = path })
files:commitDatasetFiles(tickets)

for _, id in ipairs { oldId, newId } do io.write("000100/", id, ": ", download(notesOf("000100", id))) end
os.remove(path)
tc:logout()
