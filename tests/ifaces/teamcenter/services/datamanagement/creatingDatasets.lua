-- createDataset, and the rollback that guards its three requests.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local function file(id, fields)
    fields = fields or {}
    fields.clientId, fields.fileName, fields.namedReferenceName = id, id .. ".txt", "Text"
    if fields.filePath == nil then fields.filePath = site.write("dataset-" .. id, "content of " .. id) end
    fields.filePath = fields.filePath or nil
    return dictionary(fields)
end

-- Unless the fields say otherwise: a dataset of two files in the nut's revision.
local function dataset(fields)
    local all = {
        type = "Text", name = "Notes", ItemId = "000200", ItemRevisionId = "A", relation = "IMAN_specification",
    }
    all.fileInfos = array { file "a", file "b" }
    for key, value in pairs(fields or {}) do all[key] = value end
    return dictionary(all)
end

local function filesOf(uid)
    local contents = {}
    for _, reference in ipairs(teamcenter.object(uid).ref_list or {}) do
        local stored = teamcenter.object(reference)
        if stored.type == "ImanFile" then contents[stored.original_file_name] = stored.content end
    end
    return contents
end

site.run {
    ["a dataset is created in its revision with its files"] = function()
        local service = site.datamanagement()
        local created = service:createDataset(dataset())
        check.equal(created:getProxyTypeName(), "prx_TcDataset")
        check.equal(filesOf(created:getUID()), { ["a.txt"] = "content of a", ["b.txt"] = "content of b" })
        local revision = service:getItemById("000200"):getRevision "A"
        check.equal(teamcenter.object(revision:getUID()).IMAN_specification, { created:getUID() })
        check.equal(teamcenter.count "deleteObjects", 0)
    end,

    ["every key reaches the request"] = function()
        local service = site.datamanagement()
        local form = service:createForm(dictionary { name = "Data", type = "SampleForm" })
        service:createDataset(dictionary {
            type = "Text", name = "Notes", description = "d", tool = "editor", datasetId = 17, datasetRevision = "r",
            attributes = dictionary { object_desc = { "plain list" } },
            namedReferences = dictionary { Data = form },
            fileInfos = { file("a", { isText = "true", allowReplace = "yes" }), file("b", { allowReplace = "TRUE" }) },
        })
        check.equal(teamcenter.request("createDatasets").inputs, { {
            clientId = "CreatedByTalvero", type = "Text", name = "Notes", description = "d", tool = "editor",
            datasetId = "17", datasetRevision = "r", relationName = "",
            attributes = { { name = "object_desc", values = { "plain list" } } },
            namedReferences = { { clientId = "", object = form:getUID(), name = "Data", type = "AE_PART_OF" } },
            files = {
                {
                    clientId = "a", fileName = "a.txt", namedReferenceName = "Text", isText = true,
                    allowReplace = false,
                },
                {
                    clientId = "b", fileName = "b.txt", namedReferenceName = "Text", isText = false,
                    allowReplace = true,
                },
            },
        } })
    end,

    ["without a path nothing is uploaded, and without a relation nothing is looked up"] = function()
        local created = site.datamanagement():createDataset(dataset {
            fileInfos = array { file("a", { filePath = false }) }, ItemId = "none", relation = "",
        })
        check.equal(filesOf(created:getUID()), {})
        check.equal({ teamcenter.count "uploadFiles", teamcenter.count "commitDatasetFiles" }, { 0, 0 })
    end,

    ["a file without a client id is not silently left out"] = function()
        local nameless = dictionary { fileName = "a.txt", namedReferenceName = "Text", filePath = "a.txt" }
        site.refuses("createDatasets", site.datamanagement().createDataset, {
            { dataset { fileInfos = array { nameless } }, "Got no clientId for the file <a.txt> !" },
        })
    end,

    ["wrong input is refused before the request"] = function()
        local service, tc = site.datamanagement()
        local mandatory = "The parameters <type> and <name> are mandatory !"
        local twice = "Got more than one file for clientId <a> !"
        for _, case in ipairs {
            { dictionary { type = "Text" }, mandatory },
            { dataset { ItemId = "none" }, "Failed to retrieve the Teamcenter Item <none> !" },
            { dictionary { name = "Notes" }, mandatory },
            { dataset { fileInfos = array { file "a", file "a" } }, twice },
            { dataset { ItemRevisionId = "Z" }, "Failed to retrieve the Teamcenter ItemRevision <000200><Z> !" },
            { dataset { fileInfos = array { file("a", { filePath = false }), file "a" } }, twice },
        } do
            site.refuses("createDatasets", service.createDataset, { case })
            check.equal(tc:getLastErrorText(), case[2])
        end
        site.refuses("createDatasets", service.createDataset, {
            { dataset { fileInfos = file "a" }, "The parameter <fileInfos> is not a list !" },
            { dataset { fileInfos = array { file "a", "b" } }, "The parameter <fileInfos[1]> is not a dictionary !" },
            { dataset { namedReferences = dictionary { Data = "uid" } },
                "The parameter <namedReferences.Data> is not a valid Teamcenter object !" },
        })
    end,

    ["a failure at any step leaves nothing behind"] = function()
        local service = site.datamanagement()
        local missing = "Got no FileWriteTicket for clientId <%s> !"
        for _, case in ipairs {
            { "createDataset failed. (partial", fault = { operation = "createDatasets", kind = "partial" } },
            {
                "createDataset failed. (partial",
                fault = { operation = "createDatasets", kind = "partial", carriedOut = true },
            },
            { "createDataset failed. (empty response) !", fault = { operation = "createDatasets", kind = "none" } },
            { "(empty response) !", fault = { operation = "createDatasets", kind = "none", field = "dataset" } },
            { missing:format "b", fault = { operation = "createDatasets", kind = "fewer", field = "tickets" } },
            { missing:format "a", fault = { operation = "createDatasets", kind = "none", field = "commits" } },
            {
                missing:format "foreign",
                fault = { operation = "createDatasets", kind = "foreignId", field = "tickets" },
            },
            { missing:format "b", files = { file "a", file("b", { filePath = false }) } },
            {
                "uploadFilesToTeamcenter failed: {",
                files = { file "a", file("b", { filePath = site.folder .. "/gone" }) },
            },
            { "failed: Disk full.", fault = { operation = "uploadFiles", kind = "fcc", text = "Disk full" } },
            {
                "commitDatasetFiles2006 failed. (partial",
                fault = { operation = "commitDatasetFiles", kind = "partial" },
            },
            { "Stopped", fault = { operation = "commitDatasetFiles", kind = "cancel", text = "Stopped" } },
        } do
            if case.fault then teamcenter.fault(case.fault) end
            check.contains(site.failsWithoutChange(service.createDataset, dataset { fileInfos = case.files }), case[1])
        end
    end,

    ["the rollback outlasts a dropped connection"] = function()
        local service = site.datamanagement()
        engine.play("sleep", 1)
        -- A request is given up after eleven attempts. The rollback tries all objects, then one by one.
        for lostDeletions = 0, 2 do
            teamcenter.fault { operation = "commitDatasetFiles", kind = "connection", times = 11 }
            if lostDeletions > 0 then
                teamcenter.fault { operation = "deleteObjects", kind = "connection", times = 11 * lostDeletions }
            end
            check.contains(site.failsWithoutChange(service.createDataset, dataset()), "RETRY_COUNTER_MAX")
        end
    end,

    ["however much was created, the rollback waits for a dead connection three times"] = function()
        local _, stubs = site.login()
        local datasets = array {}
        for i = 1, 20 do datasets:Add(dictionary { type = "Text", name = "Sheet " .. i }) end
        engine.play("sleep", 1)
        for _, operation in ipairs { "commitDatasetFiles", "getProperties", "deleteObjects" } do
            teamcenter.fault { operation = operation, kind = "connection", times = 0 }
        end
        local reads = teamcenter.count "getProperties"
        local log = site.logOfFailure(40000, stubs.CadDatamanagementService.createOrUpdatePart, dictionary {}, dictionary {},
            datasets, false)
        check.equal({ teamcenter.count "deleteObjects", teamcenter.count "getProperties" - reads }, { 3 * 11, 11 })
        check.contains(log, "Failed to delete {" .. site.named("Text", "Sheet 20") .. "}.")
    end,

    ["the rollback goes on with the next object after any other failure"] = function()
        local _, stubs = site.login()
        local datasets = array {}
        for i = 1, 5 do datasets:Add(dictionary { type = "Text", name = "Sheet " .. i }) end
        teamcenter.fault { operation = "uploadFiles", kind = "fcc" }
        teamcenter.fault { operation = "deleteObjects", kind = "service", times = 6 }
        site.failsWithoutChange(stubs.CadDatamanagementService.createOrUpdatePart, dictionary {}, dictionary {},
            datasets, false)
    end,

    ["the rollback sends again only what was refused"] = function()
        local service = site.datamanagement()
        teamcenter.fault { operation = "uploadFiles", kind = "fcc", times = 2 }
        site.failsWithoutChange(service.createDataset, dataset())
        check.equal(teamcenter.count "deleteObjects", 2)

        teamcenter.fault { operation = "deleteObjects", kind = "partial", call = 2 }
        site.failsWithoutChange(service.createDataset, dataset())
    end,

    ["a rollback that fails does not hide the cause"] = function()
        local service, tc = site.datamanagement()
        for _, kind in ipairs { "partial", "foreign" } do
            teamcenter.mend()
            teamcenter.fault { operation = "uploadFiles", kind = "fcc", text = "Disk full", times = 0 }
            teamcenter.fault { operation = "deleteObjects", kind = kind, times = 0 }
            check.contains(check.fails(service.createDataset, dataset()), "Disk full")
            check.equal(tc:getLastErrorText(), "Uploading files to Teamcenter failed: Disk full")
        end

        local log = site.logOfFailure(40000, service.createDataset, dataset())
        check.contains(log, "~KoraTeamcenterRollback: 2 Teamcenter objects have to be deleted...")
        local left = teamcenter.find { type = "Dataset" }
        check.contains(log, "~KoraTeamcenterRollback: Failed to delete {" .. left[#left] .. "}.")
    end,

    ["what the server refuses to delete is logged, a relation too"] = function()
        local service = site.datamanagement()
        teamcenter.fault { operation = "uploadFiles", kind = "fcc", times = 2 }
        check.equal(site.logOfFailure(40000, service.createDataset, dataset()):find "Failed to delete", nil)

        teamcenter.fault { operation = "deleteObjects", kind = "partial", times = 0 }
        local log = site.logOfFailure(40000, service.createDataset, dataset())
        for _, type in ipairs { "Dataset", "ImanRelation" } do
            local left = teamcenter.find { type = type }
            check.contains(log, "Failed to delete {" .. left[#left] .. "}.")
        end
    end,

    ["no failure costs a file that existed before: the dataset stays, and is logged"] = function()
        local service = site.datamanagement()
        for _, fault in ipairs {
            { operation = "createDatasets", kind = "partial", carriedOut = true },
            { operation = "createDatasets", kind = "none" },
            { operation = "uploadFiles", kind = "fcc" },
            { operation = "commitDatasetFiles", kind = "partial" },
            { operation = "commitDatasetFiles", kind = "partial", carriedOut = true },
        } do
            local uid = teamcenter.addObject { type = "ImanFile", content = "design" }
            teamcenter.fault(fault)
            local log = site.logOfFailure(40000, service.createDataset,
                dataset { namedReferences = dictionary { Text = service:getObjectsByUID({ uid })[1] } })
            check.equal(teamcenter.object(uid).content, "design")
            local left = teamcenter.find { type = "Dataset" }
            check.contains(log, "Failed to delete {" .. left[#left] .. "}.")
        end
    end,
}
