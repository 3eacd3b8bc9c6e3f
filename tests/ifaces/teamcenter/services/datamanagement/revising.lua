-- revise and getItemAndRelatedObjects.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local service, bolt, notes

local function login()
    service = site.datamanagement()
    bolt = service:getItemById("000100"):getRevision "B"
    notes = service:getObjectsByUID(teamcenter.find { type = "Text" })[1]
end

-- A field that is "absent" is left out.
local function deepCopy(fields)
    local all = {
        Action = 0, CopyRelations = false, IsRequired = false, IsTargetPrimary = true, OtherSideObject = notes,
        RelationTypeName = "IMAN_specification",
    }
    for key, value in pairs(fields or {}) do all[key] = value end
    for key, value in pairs(all) do
        if value == "absent" then all[key] = nil end
    end
    return dictionary(all)
end

local function filter(itemId, fields)
    fields = fields or {}
    fields.ItemFilters = dictionary { item_id = itemId }
    return dictionary(fields)
end

site.run {
    ["a new revision gets its texts, master form and copies"] = function()
        login()
        local master = bolt:getItemRevisionMaster()
        local result = service:revise(dictionary {
            ItemRevision = bolt:convertTo "prx_TcModelObject", RevisionId = "X", Name = "Long bolt",
            Description = "longer",
            DeepCopyInfo = array { deepCopy { NewName = "Long notes", IsRequired = true } },
            MasterFormData = dictionary {
                FormReference = master, Properties = dictionary { object_desc = array { "m" } },
            },
        })
        check.equal(teamcenter.request("revise").inputs, { {
            clientId = "prx_Teamcenter_Services_Core_DatamanagementService::revise", baseRevision = bolt:getUID(),
            revisionId = "X", name = "Long bolt", description = "longer",
            deepCopies = { {
                otherSideObject = notes:getUID(), relationTypeName = "IMAN_specification", newName = "Long notes",
                action = 0, isTargetPrimary = true, isRequired = true, copyRelations = false,
            } },
            masterForm = { form = master:getUID(), properties = { { name = "object_desc", values = { "m" } } } },
        } })
        check.equal(result:Item("NewItemRevision"):getItemRevisionId(), "X")

        check.equal(#result:Item "RelatedObjects", 1)
        local related = result:Item("RelatedObjects"):Item(0)
        check.equal({ related:Item "Action", related:Item "IsSecondary", related.CompareMode }, { 0, 1, 0 })
        check.equal(related:Item("RelatedObject"):getProxyTypeName(), "prx_TcModelObject")
        check.equal(related:Item("RelatedObject"):getProperty "object_name", "Long notes")
    end,

    ["the base revision alone is enough"] = function()
        login()
        local result = service:revise(dictionary { ItemRevision = bolt })
        check.equal(result:Item("NewItemRevision"):getItemRevisionId(), "C")
        check.equal(#result:Item "RelatedObjects", 0)
    end,

    ["what is no form is sent as no master form"] = function()
        login()
        for _, form in ipairs { notes, service:getItemById "none" } do
            service:revise(dictionary { ItemRevision = bolt, MasterFormData = dictionary { FormReference = form } })
            check.equal(teamcenter.request("revise").inputs[1].masterForm, { properties = {} })
        end
    end,

    ["wrong input is refused before revising"] = function()
        login()
        local function with(key, value) return dictionary { ItemRevision = bolt, [key] = value } end
        local noObject = "The parameter <%s> is not a valid Teamcenter object !"
        local cases = {
            { dictionary {}, "Missing mandatory parameter <ItemRevision>!" },
            { dictionary { ItemRevision = "B" }, noObject:format "ItemRevision" },
            { with("DeepCopyInfo", deepCopy()), "The parameter <DeepCopyInfo> is not a list !" },
            {
                with("DeepCopyInfo", { deepCopy { Action = "share" } }),
                "The parameter <DeepCopyInfo[0].Action> is not an integer !",
            },
            {
                with("DeepCopyInfo", { deepCopy { OtherSideObject = 1 } }),
                noObject:format "DeepCopyInfo[0].OtherSideObject",
            },
            {
                with("MasterFormData", dictionary { FormReference = array {} }),
                noObject:format "MasterFormData.FormReference",
            },
            {
                with("MasterFormData", dictionary { Properties = "x" }),
                "The parameter <MasterFormData.Properties> is not a dictionary !",
            },
        }
        -- Of several that are missing the first is named.
        local missing = {}
        for _, key in ipairs {
            "RelationTypeName", "OtherSideObject", "IsTargetPrimary", "IsRequired", "CopyRelations", "Action",
        } do
            missing[key] = "absent"
            cases[#cases + 1] = {
                with("DeepCopyInfo", { deepCopy(missing) }),
                "Missing mandatory parameter <DeepCopyInfo." .. key .. ">!",
            }
        end
        site.refuses("revise", service.revise, cases)
    end,

    ["a partial error takes the new revision back, unless it is the harmless one"] = function()
        login()
        local input = dictionary { ItemRevision = bolt, DeepCopyInfo = array { deepCopy() } }
        teamcenter.fault { operation = "revise", kind = "partial", code = 214123, carriedOut = true }
        check.contains(site.failsWithoutChange(service.revise, input), "revise failed. (partial error(s) occured). ")

        teamcenter.fault { operation = "revise", kind = "partial", code = 214124, carriedOut = true }
        check.equal(service:revise(input):Item("NewItemRevision"):getItemRevisionId(), "C")
    end,

    ["an answer without our revision fails"] = function()
        login()
        for _, case in ipairs { { "none" }, { "more" }, { "foreignId" }, { "none", "newRevision" } } do
            teamcenter.fault { operation = "revise", kind = case[1], field = case[2] }
            check.equal(check.fails(service.revise, dictionary { ItemRevision = bolt }).description,
                "Teamcenter did not return a valid revise response!")
        end
    end,

    ["an item comes with its revisions, views, datasets and references"] = function()
        login()
        local items = service:getItemAndRelatedObjects(array { filter "000100", filter "000300" })
        check.equal({ #items, items[1]:Item("ITEM"):getItemId(), #items[1]:Item "itemrevisions" }, { 2, "000100", 2 })

        local revision = items[1]:Item("ItemRevisions"):Item(1)
        check.equal({ revision:Item("itemRevision"):getItemRevisionId(), #revision:Item "BVRS" }, { "B", 0 })
        local dataset = revision:Item("Datasets"):Item(0)
        check.equal(dataset:Item("dataset"):getProxyTypeName(), "prx_TcDataset")
        check.equal({ dataset:Item("Dataset"):getUID(), dataset:Item "relationTypeName" },
            { notes:getUID(), "IMAN_specification" })
        local reference = dataset:Item("NamedReferences"):Item(0)
        check.equal({ reference:Item("namedreference"):getTypeName(), reference:Item "namedReferenceName", #reference },
            { "ImanFile", "Text", 2 })

        local view = items[2]:Item("ItemRevisions"):Item(0):Item("BVRS"):Item(0)
        check.equal({ view:Item("bvr"):getProxyTypeName(), view:Item "viewTypeName" },
            { "prx_TcPSBOMViewRevision", "view" })
        check.equal(service:getItemAndRelatedObjects(array {}), {})
    end,

    ["the filters reach the request, and a ticket leads to its file"] = function()
        login()
        local items = service:getItemAndRelatedObjects(array { filter("000100", {
            ItemRevisionFilter = dictionary { itemRevisonId = "B" },
            DatasetFilters = array { dictionary { relationTypeName = "IMAN_specification", datasetTypeName = "Text" } },
            NamedReferenceFilters = array {
                dictionary { namedReference = "Text", ticket = true }, dictionary { namedReference = "PDF" },
            },
            bvrTypeNames = array { "view" },
        }) })
        check.equal(teamcenter.request("itemAndRelated").inputs, { {
            clientId = "", bvrTypeNames = { "view" },
            item = {
                clientId = "", byAttributes = true, uid = "", attributes = { { name = "item_id", value = "000100" } },
            },
            revision = { clientId = "", mode = 1, byId = true, uid = "", revisionId = "B", limit = 1000, rule = "" },
            dataset = {
                clientId = "", uid = "",
                filter = {
                    byName = false, mode = 1, uids = {}, name = "",
                    relations = { { relationTypeName = "IMAN_specification", datasetTypeName = "Text" } },
                },
                namedReferences = {
                    { namedReference = "Text", ticket = true }, { namedReference = "PDF", ticket = false },
                },
            },
        } })
        local dataset = items[1]:Item("ItemRevisions"):Item(0):Item("Datasets"):Item(0)
        local ticket = dataset:Item("NamedReferences"):Item(0):Item "ticket"
        select(2, site.login()).FilemanagementService:downloadFileToDisk(ticket, site.folder, "related")
        check.equal(site.read(site.folder .. "/related"), "M8 x 40\n")
        os.remove(site.folder .. "/related")
    end,

    ["a wrong filter or a partial error fails the search"] = function()
        login()
        local function search(data) return service:getItemAndRelatedObjects(array { filter "000100", data }) end
        site.refuses("itemAndRelated", search, {
            { dictionary {}, "The parameter <itemFiltersDict> is mandatory!" },
            {
                dictionary { ItemFilters = dictionary {} },
                "The parameter <itemFiltersDict> must contain at least one entry!",
            },
            { "000200", "The parameter <data[1]> is not a dictionary !" },
            { filter("000200", { bvrTypeNames = "view" }), "The parameter <data[1].bvrTypeNames> is not a list !" },
            {
                filter("000200", { ItemRevisionFilter = "A" }),
                "The parameter <data[1].ItemRevisionFilter> is not a dictionary !",
            },
        })
        teamcenter.fault { operation = "itemAndRelated", kind = "partial" }
        check.contains(check.fails(search, filter "000200"),
            "getItemAndRelatedObjects failed. (partial error(s) occured). ")
    end,
}
