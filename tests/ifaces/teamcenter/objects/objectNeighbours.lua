-- The ways from an item to its revisions, datasets, files and structure, and back.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local function itemWithId(id)
    local _, stubs = site.login()
    return stubs.DatamanagementService:getItemById(id)
end

local function add(type, name) return teamcenter.addObject { type = type, properties = { object_name = name } } end

local function hidden(type) return teamcenter.addObject { type = type, inaccessible = true } end

local function objectWith(type, properties)
    local _, stubs = site.login()
    return site.proxy(stubs, teamcenter.addObject { type = type, properties = properties })
end

local function namesOf(proxies) return site.each(proxies, "getProperty", "object_name") end

local function datasetRelations(names)
    site.settings { TEAMCENTER_REFERENCE_NAMES = { ITEM_REVISION_TO_DATASET_REFERENCE_TYPE_NAMES = names } }
end

local function revisionWithDatasets()
    local notes = add("Text", "notes")
    return objectWith("ItemRevision", {
        IMAN_specification = { notes, add("SampleForm", "form"), add("PDF", "sheet") },
        IMAN_reference = { notes },
    })
end

site.run {
    ["an item knows its revisions"] = function()
        local bolt = itemWithId "000100"
        check.equal({ bolt:getItemId(), bolt:getRevisionIds(), bolt:getLatestRevisionId() },
            { "000100", { "A", "B" }, "B" })
        check.equal(site.each(bolt:getRevisions(), "getItemRevisionId"), { "A", "B" })
        check.equal({ bolt:hasRevision "B", bolt:hasRevision "b", bolt:hasRevision "C" }, { true, false, false })
        check.equal(bolt:getRevision("b"):getItemRevisionId(), "B")
        check.equal(bolt:getRevision("C"):isValid(), false)
    end,

    ["an item without revisions has no latest one"] = function()
        local item = objectWith("Item", {})
        check.equal({ item:getRevisions(), item:getLatestRevisionId(), item:hasRevision "" }, { {}, "", false })
    end,

    ["an inaccessible revision is left out, and what is no revision is an error"] = function()
        local revision = teamcenter.addObject { type = "ItemRevision", properties = { item_revision_id = "B" } }
        local item = objectWith("Item", { revision_list = { hidden "ItemRevision", revision } })
        check.equal(item:getRevisionIds(), { "B" })
        check.contains(check.fails(objectWith("Item", { revision_list = { add("Folder", "f") } }).getRevisions),
            "These types are not compatible !")
    end,

    ["a single reference gives a proxy of its class, which is not valid when there is none"] = function()
        for _, case in ipairs {
            { "Item", "getItemMaster", "item_master_tag", "SampleForm", "prx_TcWorkspaceObject" },
            { "Item", "getOwningUser", "owning_user", "User", "prx_TcUser" },
            { "Item", "getOwningGroup", "owning_group", "Group", "prx_TcGroup" },
            { "ItemRevision", "getItemRevisionMaster", "item_master_tag", "SampleForm", "prx_TcWorkspaceObject" },
            { "ItemRevision", "getItem", "items_tag", "Item", "prx_TcItem" },
            { "User", "getDefaultGroup", "default_group", "Group", "prx_TcGroup" },
            { "PSBOMViewRevision", "getPsBomView", "bom_view", "PSBOMView", "prx_TcPSBOMView" },
        } do
            local type, member, property, targetType, class = table.unpack(case)
            local uid = teamcenter.addObject { type = targetType }
            local target = objectWith(type, { [property] = uid })[member]()
            check.equal({ member, target:getProxyTypeName(), target:getUID() }, { member, class, uid })
            check.equal({ member, objectWith(type, {})[member]():isValid() }, { member, false })
        end
    end,

    ["a revision finds its item without a request, or else by the item's id"] = function()
        local _, stubs = site.login()
        local revision = stubs.DatamanagementService:getItemById("000100"):getRevision "A"
        local requests = teamcenter.count()
        check.equal(revision:getItem():getItemId(), "000100")
        check.equal(teamcenter.count(), requests)

        stubs.DatamanagementService:unloadObjects { revision }
        local searches = teamcenter.count "executeSavedQueries"
        check.equal(revision:getItem():getItemId(), "000100")
        check.equal(teamcenter.count "executeSavedQueries", searches + 1)
    end,

    ["the settings name the relations of a revision's datasets"] = function()
        local revision = revisionWithDatasets()
        for relations, names in pairs {
            [""] = {},
            ["IMAN_reference,IMAN_specification"] = { "notes", "notes", "sheet" },
            ["IMAN_reference,,IMAN_specification"] = { "notes" },
            [",IMAN_reference"] = {},
            ["object_name,IMAN_reference"] = { "notes" },
        } do
            datasetRelations(relations)
            check.equal({ relations, namesOf(revision:getDatasets()) }, { relations, names })
        end
        datasetRelations "IMAN_reference, IMAN_specification"
        check.contains(check.fails(revision.getDatasets).description, " IMAN_specification")
    end,

    ["datasets are chosen by type"] = function()
        local revision = revisionWithDatasets()
        datasetRelations "IMAN_specification"
        check.equal(namesOf(revision:getDatasets { "Dataset", "pdf" }), { "notes", "sheet", "sheet" })
        check.equal(namesOf { revision:getDataset "PDF", revision:getDataset "Dataset" }, { "sheet", "notes" })
        check.equal(revision:getDataset("CADModel"):isValid(), false)
    end,

    ["a dataset leads back to its revision, and to nothing else"] = function()
        datasetRelations "IMAN_specification"
        local notes = itemWithId("000100"):getRevision("B"):getDataset "Text"
        check.equal(notes:getItemRevision():getItemRevisionId(), "B")
        check.equal(objectWith("Text", {}):getItemRevision(), nil)
        check.equal(objectWith("Text", { item_revision = add("Folder", "f") }):getItemRevision(), nil)
    end,

    ["named references are found by type and by name"] = function()
        local file = teamcenter.addObject { type = "ImanFile", properties = { original_file_name = "a.txt" } }
        local form, other = add("SampleForm", "a.txt"), add("SampleForm", "A.TXT")
        local nameless = teamcenter.addObject { type = "PSOccurrence" }
        local dataset = objectWith("Text", { ref_list = { file, nameless, form, other } })
        check.equal(site.each(dataset:getNamedReferencesByType "ImanFile", "getProxyTypeName"), { "prx_TcImanFile" })
        check.equal(site.each(dataset:getNamedReferencesByType "Form", "getUID"), { form, other })
        check.equal(site.each(dataset:getNamedReferencesByName "a.txt", "getUID"), { file, form })
        check.contains(site.logOf(30000, dataset.getNamedReferencesByName, "a.txt"), "Dropped named references")
    end,

    ["an inaccessible named reference is left out, unless the settings forbid it"] = function()
        local dataset = objectWith("Text", { ref_list = { add("Folder", "f"), hidden "Folder", add("Folder", "f") } })
        check.equal({ #dataset:getNamedReferencesByType "Folder", #dataset:getNamedReferencesByName "f" }, { 2, 2 })
        site.settings { DLLSETTINGS = { ignore_inaccessible_model_object_errors = "0" } }
        local problem = check.fails(dataset.getNamedReferencesByType, "Folder")
        check.equal({ problem.source, problem.description }, { "prx_TcClassProxyBase::getNamedReferencesByType",
            "Cought (...). Element #1 of the ref_list is inaccessible!" })
        check.equal(check.fails(dataset.getNamedReferencesByName, "f").description, "unhandled exception")
    end,

    ["a structure gives its children with and without repeats"] = function()
        local revision = itemWithId("000300"):getRevision "A"
        local views = revision:getPSBomViewRevisions()
        check.equal(#views, 1)
        check.equal(site.each(views[1]:getChildItems(true), "getItemId"), { "000100", "000200", "000200" })
        check.equal(site.each(views[1]:getChildItems(false), "getItemId"), { "000100", "000200" })
        check.equal(namesOf(revision:getPSChildren())[1], "Bolt")
    end,

    ["a structure with an inaccessible child is not given in part"] = function()
        local view = itemWithId("000300"):getRevision("A"):getPSBomViewRevisions()[1]
        teamcenter.changeObject { uid = itemWithId("000200"):getUID(), inaccessible = true }
        check.contains(check.fails(view.getChildItems, true), "The child item of occurrence #1 is inaccessible!")
    end,
}
