-- createOrUpdatePart: item, revision, datasets and files in one call, and what is left when it fails.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local class = "prx_Teamcenter_Services_Cad_DatamanagementService"

local tc, stubs
local function login() tc, stubs = site.login() end

local function with(record, changes)
    for key, value in pairs(changes or {}) do record[key] = value end
    return dictionary(record)
end

local function file(name, content, changes)
    return with({ clientId = name, fileName = name, namedReferencedName = "Model", allowReplace = "TRUE",
        filePath = content and site.write(name, content) }, changes)
end

local function model(files, changes)
    return with({ name = "Flange model", type = "CADModel", itemRevRelationName = "IMAN_specification",
        datasetFileInfos = array(files) }, changes)
end

local function store(datasets, item, revision, overwrite)
    return stubs.CadDatamanagementService:createOrUpdatePart(with({ itemId = "000815", name = "Flange" }, item),
        with({ revisionId = "A" }, revision), array(datasets), overwrite or false)
end

local function sent() return teamcenter.request("createOrUpdateParts").inputs[1] end
local function uidOf(type) return teamcenter.find({ type = type })[1] end
local function proxyOf(type) return site.proxy(stubs, uidOf(type)) end

-- The contents of the files of all datasets of that type, by file name.
local function filesOf(type)
    local contents = {}
    for _, dataset in ipairs(teamcenter.find { type = type }) do
        for _, uid in ipairs(teamcenter.object(dataset).ref_list or {}) do
            local stored = teamcenter.object(uid)
            contents[stored.original_file_name] = stored.content
        end
    end
    return contents
end

local function date(text)
    local made = create "korahost.date"
    made.AsIsoString = text
    return made
end

site.run {
    ["a new part arrives with all its files, in one upload and one commit"] = function()
        login()
        local result = store {
            model { file("flange.prt", "solid\0\255\r\n"), file("flange.jt", "") },
            model({}, { name = "Empty" }),
            model({ file("flange.drw", "sheet", { namedReferencedName = "Drawing" }) }, { type = "CADDrawing" }),
        }
        check.equal(filesOf "CADModel", { ["flange.prt"] = "solid\0\255\r\n", ["flange.jt"] = "" })
        check.equal(filesOf "CADDrawing", { ["flange.drw"] = "sheet" })
        check.equal({ teamcenter.count "uploadFiles", teamcenter.count "commitDatasetFiles" }, { 1, 1 })
        check.equal(#teamcenter.request("commitDatasetFiles").inputs, 2)

        local item, created = result:Item "ITEM", {}
        check.equal(item:getItemId(), "000815")
        check.equal(#teamcenter.object(item:getRevision("A"):getUID()).IMAN_specification, 3)
        for _, object in pairs(result:Item "createdObjects") do created[object:getUID()] = object:getProxyTypeName() end
        check.equal(created[item:getUID()], "prx_TcModelObject")
        check.equal(created[uidOf "CADDrawing"], "prx_TcModelObject")
    end,

    ["an update replaces the file and creates nothing"] = function()
        login()
        local item = store({ model { file("flange.prt", "first") } }):Item "Item"
        for _, datasets in ipairs { { model { file("flange.prt", "second") } }, {} } do
            local result = store(datasets)
            check.equal(#result:Item "CreatedObjects", 0)
            check.equal(result:Item("Item"):getUID(), item:getUID())
            check.equal(filesOf "CADModel", { ["flange.prt"] = "second" })
        end
    end,

    ["every key reaches its field"] = function()
        login()
        local item, revision, dataset = proxyOf "Item", proxyOf "ItemRevision", proxyOf "Dataset"
        local function attributes(name) return dictionary { [name] = array { "ä", 2 } } end
        local function sentAttributes(name) return { { name = name, values = { "ä", "2" } } } end
        local function extras(id)
            return array { dictionary { object = item, clientId = id, relationTypeName = "relation", typeName = "type",
                attributes = attributes "extra" } }
        end
        local function sentExtras(id)
            return { { object = uidOf "Item", clientId = id, relationTypeName = "relation", typeName = "type",
                attributes = sentAttributes "extra" } }
        end
        local box = { xMin = -1.5, yMin = -2.5, zMin = -3.5, xMax = 1.5, yMax = 2.5, zMax = 3.5 }

        -- No real part has all of this at once.
        teamcenter.fault { operation = "createOrUpdateParts", kind = "partial" }
        check.fails(store, { dictionary {
            clientId = "d", datasetObject = dataset, name = "name", basisName = "basis", description = "text",
            type = "Text", lastModifiedofDataset = date "2024-02-29T13:05:07", id = "id", datasetRev = 4,
            itemRevRelationName = "specification", createNewVersion = "true", mapAttributesWithoutDataset = "TRUE",
            namedReferencePreference = "preference", attributes = attributes "own",
            mappingAttributes = attributes "mapped", extraObjects = extras "d1", datasetTool = "tool",
            datasetFileInfos = array { file("a.prt", "", { clientId = "f", isText = "TRUE",
                boundingBoxesAvailable = "TRUE", destinationVolume = proxyOf "ImanVolume",
                boundingBoxes = array { dictionary(box) } }) },
            namedReferenceObjectInfos = array { dictionary { clientId = "n", object = revision,
                namedReferenceName = "reference", namedReferenceType = "kind", typeName = "Form",
                attributes = attributes "named" } },
        } }, {
            itemObject = item, itemType = "Part", description = "Größe", attributes = attributes "item",
            extraObjects = extras "i1", folder = proxyOf "Folder",
        }, { itemRevisionObject = revision, attributes = attributes "revision", extraObjects = extras "r1" }, true)

        check.equal(teamcenter.request("createOrUpdateParts").overwriteForLastModDate, true)
        check.equal(sent().clientId, "TVX_CreateOrUpdatePart")
        check.equal(sent().item, { item = uidOf "Item", itemId = "000815", itemType = "Part", name = "Flange",
            description = "Größe", attributes = sentAttributes "item", extraObjects = sentExtras "i1",
            folder = uidOf "Folder" })
        check.equal(sent().revision, { itemRevision = uidOf "ItemRevision", revisionId = "A",
            attributes = sentAttributes "revision", extraObjects = sentExtras "r1" })
        check.equal(sent().datasets, { {
            clientId = "d", dataset = uidOf "Dataset", name = "name", basisName = "basis", description = "text",
            type = "Text", lastModifiedDate = "2024-02-29T13:05:07Z", id = "id", datasetRev = "4",
            itemRevRelationName = "specification", createNewVersion = true, mapAttributesWithoutDataset = true,
            namedReferencePreference = "preference", attributes = sentAttributes "own",
            mappingAttributes = sentAttributes "mapped", extraObjects = sentExtras "d1", datasetTool = "tool",
            files = { { clientId = "f", fileName = "a.prt", namedReferencedName = "Model", isText = true,
                allowReplace = true, boundingBoxesAvailable = true, destinationVolume = uidOf "ImanVolume",
                boundingBoxes = { box } } },
            namedReferences = { { clientId = "n", object = uidOf "ItemRevision", namedReferenceName = "reference",
                namedReferenceType = "kind", typeName = "Form", attributes = sentAttributes "named" } },
        } })
    end,

    ["what is left out or does not fit is false, 0.0 or empty"] = function()
        login()
        local dataset = create "scripting.dictionary"
        dataset:Add("NAME", "not read, since these keys are exact")
        dataset:Add("createNewVersion", "yes")
        dataset:Add("datasetFileInfos", array { dictionary { allowReplace = "FALSE",
            destinationVolume = proxyOf "Folder", boundingBoxes = array { dictionary { xMax = 2 } } } })
        teamcenter.fault { operation = "createOrUpdateParts", kind = "partial" }
        check.fails(store, { dataset }, { itemObject = proxyOf "ItemRevision" },
            { itemRevisionObject = stubs.DatamanagementService:getItemById "no such item" })

        check.equal({ sent().item.item, sent().revision.itemRevision }, {})
        local input = sent().datasets[1]
        check.equal({ input.name, input.createNewVersion, input.lastModifiedDate }, { "", false, "" })
        check.equal(input.files, { { clientId = "", fileName = "", namedReferencedName = "", isText = false,
            allowReplace = false, boundingBoxesAvailable = false,
            boundingBoxes = { { xMin = 0.0, yMin = 0.0, zMin = 0.0, xMax = 2.0, yMax = 0.0, zMax = 0.0 } } } })
    end,

    ["a date is sent in the configured form, or refused"] = function()
        login()
        site.settings { TEAMCENTER_FORMAT_DEFINITIONS = { DateTimeFormat = "yyyy-MM-dd hh:00:00" } }
        store { model({}, { lastModifiedofDataset = date "2024-02-29T13:05:07" }) }
        check.equal(sent().datasets[1].lastModifiedDate, "2024-02-29T13:00:00Z")

        local problem = check.fails(store, { model({}, { lastModifiedofDataset = date "2023-02-29T13:05:07" }) })
        check.equal(problem.source, "prx_TcAPI::tvxDateTimeToTcDateTime")
        check.equal(problem.description,
            "Failed to convert Talvero DateTime object (2023-02-29T13:05:07) to Teamcenter::Soa::Common::DateTime!")
        check.equal(tc:getLastErrorText(), problem.description)
    end,

    ["item and revision must ignore the case of their keys"] = function()
        login()
        local service, exact = stubs.CadDatamanagementService, create "scripting.dictionary"
        for _, case in ipairs { { exact, dictionary {} }, { dictionary {}, exact } } do
            local problem = check.fails(service.createOrUpdatePart, service, case[1], case[2], array {}, false)
            check.equal(problem.source, class .. "::createOrUpdateParts")
            check.equal(problem.description, "The CompareMode of the provided dictionaries must be set to 1 !")
            check.equal(tc:getAndClearLastErrorText(), problem.description)
        end
        check.equal(teamcenter.count "createOrUpdateParts", 0)
    end,

    ["a value of the wrong shape is refused before the request"] = function()
        login()
        local badBox = file("a.prt", "", { boundingBoxes = array { dictionary { yMax = "high" } } })
        local sameId = file("b.prt", "", { clientId = "a.prt" })
        for named, arguments in pairs {
            ["<itemId>"] = { {}, { itemId = array { "000815" } } },
            ["<folder>"] = { {}, { folder = "Home/Parts" } },
            ["<attributes>"] = { {}, {}, { attributes = array { "a" } } },
            ["<extraObjects[0]>"] = { {}, { extraObjects = array { "a" } } },
            ["<datasetData[1]>"] = { { model {}, "drawing" } },
            ["<datasetData[0].datasetFileInfos>"] = { { model({}, { datasetFileInfos = file("a.prt", "") }) } },
            ["<datasetData[0].lastModifiedofDataset>"] = { { model({}, { lastModifiedofDataset = "2024-02-29" }) } },
            ["[0].filePath>"] = { { model { file("a.prt", nil, { filePath = array { "a.prt" } }) } } },
            [".boundingBoxes[0].yMax>"] = { { model { badBox } } },
            ["clientId <a.prt>"] = { { model { file("a.prt", "") }, model { sameId } } },
        } do
            check.contains(check.fails(store, table.unpack(arguments)).description, named)
        end
        check.equal(teamcenter.count "createOrUpdateParts", 0)
    end,

    ["a failure after the request leaves the server as it was"] = function()
        login()
        engine.play("sleep", 1)
        local function failsCleanly()
            for _, case in ipairs {
                { "Got no FileWriteTicket for clientId <b.prt> !", file = file "b.prt" },
                { "ErrorCode", file = file("b.prt", nil, { filePath = site.folder .. "/missing" }) },
                { "(empty response)", fault = { operation = "createOrUpdateParts", kind = "none" } },
                { "Cache down", fault = { operation = "uploadFiles", kind = "fcc", text = "Cache down" } },
                { "Volume full", fault = { operation = "commitDatasetFiles", kind = "partial", text = "Volume full" } },
                { "", fault = { operation = "commitDatasetFiles", kind = "foreign" } },
                { "RETRY_COUNTER_MAX", fault = { operation = "commitDatasetFiles", kind = "connection", times = 11 } },
            } do
                if case.fault then teamcenter.fault(case.fault) end
                local datasets = { model { file("a.prt", "new") }, model({ case.file }, { name = "Other" }) }
                local problem = site.failsWithoutChange(store, datasets, { folder = proxyOf "Folder" })
                check.contains(problem.description, case[1])
            end
        end
        failsCleanly()
        store({ model { file("a.prt", "old") } }, { folder = proxyOf "Folder" })
        failsCleanly()
    end,

    ["the rollback spares what the new objects were tied to"] = function()
        login()
        local notes, broken = proxyOf "Dataset", file("a.prt", nil, { filePath = site.folder .. "/missing" })
        local extras = array { dictionary { object = proxyOf "Item" }, dictionary { object = notes } }
        local new = array { dictionary { typeName = "SampleForm", namedReferenceName = "Model" } }
        for _, itemId in ipairs { "000815", "000200" } do
            local problem = site.failsWithoutChange(store,
                { dictionary { datasetObject = notes }, model({ broken }, { namedReferenceObjectInfos = new }) },
                { itemId = itemId, name = "", folder = proxyOf "Folder", extraObjects = extras },
                { revisionId = "C", extraObjects = extras })
            check.contains(problem.description, "ErrorCode")
        end
    end,

    ["no failure costs a file that existed before: the part stays, and is logged"] = function()
        login()
        for operation, kind in pairs { uploadFiles = "fcc", commitDatasetFiles = "partial" } do
            local uid = teamcenter.addObject { type = "ImanFile", content = "design" }
            local references = array { dictionary { object = site.proxy(stubs, uid), namedReferenceName = "Model" } }
            teamcenter.fault { operation = operation, kind = kind }
            local log = site.logOfFailure(40000, store,
                { model({ file("a.prt", "a") }, { name = operation, namedReferenceObjectInfos = references }) })
            check.equal(teamcenter.object(uid).content, "design")
            check.contains(log, "Failed to delete {" .. site.named("CADModel", operation) .. "}.")
        end
    end,

    ["a file without a ticket is passed over and logged"] = function()
        login()
        teamcenter.fault { operation = "createOrUpdateParts", kind = "fewer", field = "tickets" }
        local log = site.logOf(40000, store, { model { file("a.prt", "a"), file("b.prt", "b") } })
        check.equal(filesOf "CADModel", { ["a.prt"] = "a" })
        check.contains(log, class .. "::createOrUpdatePart : Got no FileWriteTicket for clientId <b.prt> !")
    end,

    ["a partial error of the request deletes nothing"] = function()
        login()
        teamcenter.fault { operation = "createOrUpdateParts", kind = "partial", text = "Half done", carriedOut = true }
        local problem = check.fails(store, { model { file("a.prt", "a") } })
        check.equal(problem.source, class .. "::createOrUpdatePart")
        check.contains(problem.description, "<message=Half done>")
        check.equal(stubs.DatamanagementService:getItemById("000815"):isValid(), true)
        check.equal(teamcenter.count "uploadFiles", 0)
    end,
}
