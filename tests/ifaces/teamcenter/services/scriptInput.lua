-- The one rule for what a script hands over: nothing is lost, and nothing sound is refused.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local tc, stubs, dm, parts, bolt, revision, notes, invalid
local function login()
    tc, stubs = site.login()
    dm = stubs.DatamanagementService
    parts, notes = site.proxy(stubs, site.named("Folder", "Parts")), site.proxy(stubs, site.named("Text", "Bolt notes"))
    bolt, invalid = dm:getItemById "000100", dm:getItemById "none"
    revision = bolt:getRevision "B"
end

local function with(record, changes)
    for key, value in pairs(changes) do record[key] = value end
    return dictionary(record)
end

-- A dictionary with the keys 0, 1, ...
local function numbered(elements)
    local list = dictionary {}
    for i, element in ipairs(elements) do list:Add(i - 1, element) end
    return list
end

-- Each of these makes a call with those changes to a sound input, and gives what was sent.
local function sent(operation) return teamcenter.request(operation).inputs[1] end

local function tickets(file, request)
    local files = array { with({ FileName = "a", NamedReferenceName = "Text" }, file) }
    stubs.FilemanagementService:getDatasetWriteTickets(with({ Dataset = notes, DatasetFileInfos = files }, request or {}))
    return sent "getDatasetWriteTickets"
end

local function commit(file)
    local files = array { with({ FileName = "a", NamedReferenceName = "Text", Ticket = "t" }, file) }
    stubs.FilemanagementService:commitDatasetFiles(dictionary { Dataset = notes, DatasetFileTicketInfos = files })
end

local function revise(copy, revising)
    local copies = array { with({ Action = 1, CopyRelations = false, IsRequired = false, IsTargetPrimary = true,
        OtherSideObject = notes, RelationTypeName = "IMAN_specification" }, copy) }
    dm:revise(with({ ItemRevision = revision, DeepCopyInfo = copies }, revising or {}))
    return sent "revise"
end

local function translate(changes)
    dm:setLocalizedProperties(bolt, array { with({ name = "object_name", locale = "de_DE", values = { "x" } }, changes) })
end

local function search(changes)
    dm:getItemAndRelatedObjects(array { with({ ItemFilters = dictionary { item_id = "000100" } }, changes) })
    return sent "itemAndRelated"
end

local function structure(parent, children)
    stubs.CadStructuremanagementService:createOrUpdateRelativeStructure(with({ parent = revision }, parent),
        children or array {}, dictionary {})
    return sent "createOrUpdateRelativeStructure"
end

local function dataset(changes)
    dm:createDataset(with({ type = "Text", name = "New" }, changes))
    return sent "createDatasets"
end

local function part(changes)
    stubs.CadDatamanagementService:createOrUpdatePart(dictionary {}, dictionary {},
        numbered { with({ type = "Text", name = "New" }, changes) }, false)
    return sent("createOrUpdateParts").datasets[1]
end

local function process(types, attachments, resources, events)
    stubs.WorkflowService:createProcessInstance(true, "", "Check", "", "", "Review", "", types, attachments, "", "", "",
        "", resources or {}, "", false, events or {}, "", "", "")
end

site.run {
    ["an object in the place of a text, number, flag or list is a type mismatch"] = function()
        login()
        local form, project = dm:createForm(dictionary { name = "Data", type = "SampleForm" }),
            site.proxy(stubs, teamcenter.find { type = "TC_Project" }[1])
        for _, case in ipairs {
            { 2, parts.setMultiValuedProperty, "contents", bolt },
            { 2, parts.setMultiValuedProperty, "contents", ref(bolt) },
            { 2, form.setProperty, "objectValue", bolt },
            { 4, stubs.WorkflowService.setReleaseStatus, "Released", "Append", "", revision },
            { 1, dm.bindToFolder, revision, parts },
            { 2, stubs.ProjectlevelsecurityService.assignOrRemoveObjects, { project }, bolt, {} },
            { 2, dm.generateItemIdsAndInitialRevisionIds, "Item", bolt },
            { 1, parts.getAllItemUIDs, dictionary {} },
        } do
            check.contains(site.failsWithoutChange(table.unpack(case, 2)), "type mismatch on parameter " .. case[1])
        end
        check.equal(parts:setProperty("object_desc", nil), true)
        check.equal(parts:setMultiValuedProperty("contents", ref(nil)), true)
        check.equal(parts:getAllItems(), {})
    end,

    ["what would be dropped or sent blank is refused before the request, and named"] = function()
        login()
        local list, uid = { "a" }, revision:getUID()
        local file, copy = "DatasetFileInfos[0].", "DeepCopyInfo[0]."
        local object = "a valid Teamcenter object"
        for _, case in ipairs {
            { file .. "FileName", "a text", tickets, { FileName = list } },
            { file .. "NamedReferenceName", "a text", tickets, { NamedReferenceName = bolt } },
            { file .. "IsText", "a flag", tickets, { IsText = list } },
            { "CreateNewVersion", "a flag", tickets, {}, { CreateNewVersion = bolt } },
            { "DatasetFileTicketInfos[0].FileName", "a text", commit, { FileName = list } },
            { "DatasetFileTicketInfos[0].Ticket", "a text", commit, { Ticket = array(list) } },
            { "ticketPathMap.t", "a text", stubs.FilemanagementService.uploadFilesToTeamcenter, dictionary { t = list } },
            { copy .. "RelationTypeName", "a text", revise, { RelationTypeName = list } },
            { copy .. "CopyRelations", "a flag", revise, { CopyRelations = { true } } },
            { "MasterFormData.Properties.a", "a list", revise, {},
                { MasterFormData = dictionary { Properties = dictionary { a = "" } } } },
            { "data[0].ItemFilters.item_id", "a text", search, { ItemFilters = dictionary { item_id = list } } },
            { "localizedPropsData[0].name", "a text", translate, { name = list } },
            { "localizedPropsData[0].sequence_number", "a text", translate, { sequence_number = { 1 } } },
            { "localizedPropsData[0].sequence_number", "an integer", translate, { sequence_number = "two" } },
            { "localizedPropsData[0].values", "a list", translate, { values = "" } },
            { "localizedPropsData[0].values", "a list", translate, { values = 0 } },
            { "fileInfos[0].isText", "a flag", dataset, { fileInfos = { dictionary { isText = { "TRUE" } } } } },
            { "attachments[0]", "a text", process, { 1 }, { revision } },
            { "attachmentTypes[0]", "an integer", process, { "target" }, { uid } },
            { "processResources[0]", "a text", process, {}, {}, { bolt } },
            { "subscriptionEventList[0]", "a text", process, {}, {}, {}, { list } },
            { "searchIds[1]", "a text", dm.getItemsByIds, { "000100", bolt } },
            { "searchAttrs[1]", "a text", dm.getItemsByAttributes, { "item_id", list } },
            { "uids[0]", "a text", dm.getObjectsByUID, { bolt } },
            { "propertyNames[0]", "a text", dm.getPropertiesByObject, bolt, { list } },
            { "datasetTypeNames[0]", "a text", revision.getDatasets, { notes } },
            { "objects[1]", object, stubs.WorkflowService.setReleaseStatus, "Released", "Append", "", { revision, invalid } },
            { "childInfo[1].child", object, structure, {},
                array { dictionary { child = bolt }, dictionary { child = invalid } } },
            { "childInfo", "a list", structure, { complete = true }, dictionary { child = bolt } },
            { "childInfo", "a list", structure, { complete = true }, ref(ref "") },
            { "childInfo", "a list", structure, { complete = true }, ref(ref(nil)) },
        } do
            local text = ("The parameter <%s> is not %s !"):format(case[1], case[2])
            local requests = teamcenter.count() - teamcenter.count "getLanguages"
            check.equal(check.fails(table.unpack(case, 3)).description, text)
            check.equal({ tc:getLastErrorText(), teamcenter.count() - teamcenter.count "getLanguages" }, { text, requests })
        end
    end,

    ["a call that answers false over an element sets its own last error text"] = function()
        login()
        local home, objects = stubs.FinderService:getHomeFolderByUser "", { bolt, invalid }
        for _, case in ipairs {
            { dm.setProperties, objects, dictionary {} },
            { dm.bindToFolder, objects, home },
            { dm.removeFromFolder, objects, parts },
            { dm.moveToNewFolder, parts, home, objects },
            { dm.createRelation, objects, revision, "IMAN_reference" },
        } do
            check.fails(dm.createItem, dictionary { itemId = {} })
            check.equal(case[1](table.unpack(case, 2)), false)
            check.equal(tc:getLastErrorText(), "The parameter <objects[1]> is not a valid Teamcenter object !")
        end
    end,

    ["a blank in the place of an optional list or record is no entries"] = function()
        login()
        for _, blank in ipairs { "", 0, 0.0, false, {}, array {}, dictionary {}, ref "" } do
            local made = dataset { attributes = blank, namedReferences = blank, fileInfos = blank }
            check.equal({ made.attributes, made.namedReferences, made.files }, { {}, {}, {} })
            made = part { attributes = blank, extraObjects = blank }
            check.equal({ made.attributes, made.extraObjects }, { {}, {} })
            check.equal(search { bvrTypeNames = blank, DatasetFilters = blank, ItemRevisionFilter = blank }, search {})
        end
    end,

    ["a dictionary with the keys from 0 on is a list"] = function()
        login()
        check.equal(search { bvrTypeNames = numbered { "view", "cad" } }.bvrTypeNames, { "view", "cad" })
        local child = dictionary { child = dm:getItemById "000200", occTransform = numbered { 1, 2.5 } }
        check.equal(structure({}, numbered { child }).children[1].occurrence.occTransform, { 1.0, 2.5 })
        local found = stubs.SavedqueryService:executeSavedQueries(
            dictionary { s = numbered { "__TVX_GET_ITEM", dictionary { ItemId_EQUAL = "000100" } } })
        check.equal(found:Item("s"):Item(0), bolt:getUID())

        local withGap = numbered { "view" }
        withGap:Add(2, "cad")
        check.contains(check.fails(search, { bvrTypeNames = withGap }), "<data[0].bvrTypeNames> is not a list")
    end,

    ["a dictionary without entries is the empty list, also where that clears"] = function()
        login()
        check.equal(dm:setProperties({ parts }, dictionary { contents = dictionary {} }), true)
        check.equal(parts:getAllItems(), {})
        check.equal(structure({ complete = true }, dictionary {}).children, {})
    end,

    ["an absent key is the empty text whatever the engine makes of the empty value"] = function()
        login()
        engine.play("empty as text", 1)
        local _ <close> = setmetatable({}, { __close = function() engine.play("empty as text", 0) end })
        check.fails(dm.getItemById, nil)
        check.equal(dm:createItem(dictionary { itemId = "4711" }):getItemId(), "4711")
    end,

    ["each flag is set by true and by its own spelling"] = function()
        login()
        for _, case in ipairs {
            --        only true, "TRUE", not 0
            { true, { true, true, true } },
            { 1, { false, false, true } },
            { "True", { false, true, false } },
            { "yes", { false, false, false } },
            { 0, { false, false, false } },
        } do
            local value = case[1]
            check.equal({ value, {
                structure { complete = value }.parent.complete,
                part { createNewVersion = value }.createNewVersion,
                tickets { IsText = value }.files[1].isText,
            } }, case)
            check.equal(revise { IsRequired = value }.deepCopies[1].isRequired, case[2][1])
        end
    end,

    ["an empty path is no file and needs no client id"] = function()
        login()
        -- The answer would have a ticket for the file.
        teamcenter.fault { operation = "createOrUpdateParts", kind = "none", field = "commits" }
        local file = { fileName = "a", namedReferenceName = "Text", namedReferencedName = "Text", filePath = "" }
        check.equal(dataset { fileInfos = { dictionary(file) } }.files[1].fileName, "a")
        check.equal(part { datasetFileInfos = { dictionary(file) } }.files[1].fileName, "a")
    end,

    ["a proxy of another class is left to the server, and another side has no objects"] = function()
        login()
        local user = tc:getLoggedInUser()
        check.equal(dm:changeOwnership(parts, user:getDefaultGroup(), { bolt }), false)
        check.equal(select(2, site.logOf(5000, dm.changeOwnership, parts, user, { bolt })), false)
        check.equal(teamcenter.count "changeOwnership", 2)
        check.equal(dm:getAllDirectSubObjects(invalid, "both"), {})
    end,
}
