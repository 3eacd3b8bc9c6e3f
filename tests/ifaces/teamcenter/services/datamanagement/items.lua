-- Finding items by id and by attributes, and generating ids.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local login = site.datamanagement
local class = "prx_Teamcenter_Services_Core_DatamanagementService"

local function idsOf(items) return site.each(items, "getItemId") end

site.run {
    ["an id leads to its item"] = function()
        local item = login():getItemById "000200"
        check.equal(item:getProxyTypeName(), "prx_TcItem")
        check.equal(item:getProperty "object_name", "Nut")
    end,

    ["an id of no item, or of several, gives an item that is not valid"] = function()
        local dm = login()
        for _, id in ipairs { "999999", "000*" } do
            local item = dm:getItemById(id)
            check.equal({ item:getProxyTypeName(), item:isValid() }, { "prx_TcItem", false })
        end
    end,

    ["an id that the query reads as a list or a pattern gives its one hit, but files no dataset under another item"] = function()
        local dm = login()
        local odd = teamcenter.addItem { id = "M8*40", name = "Screw" }
        check.equal(dm:getItemById "M8*40":getUID(), odd)
        local function notes(id)
            return dictionary { type = "Text", name = "Notes", ItemId = id, ItemRevisionId = "A",
                relation = "IMAN_specification" }
        end
        dm:createDataset(notes "M8*40")
        for _, id in ipairs { "0002*", "none;000200" } do
            check.equal(dm:getItemById(id):getItemId(), "000200")
            check.equal(site.failsWithoutChange(dm.createDataset, dm, notes(id)).description,
                "Failed to retrieve the Teamcenter Item <" .. id .. "> !")
        end
    end,

    ["a search that fails is not taken for one that finds nothing"] = function()
        local dm = login()
        dm:getItemById "000100"
        teamcenter.fault { operation = "load", kind = "fewer", call = 2 }
        check.equal(check.fails(dm.getItemById, dm, "000100").description, "Got 0 ModelObjects - expected exactly 1 !")
    end,

    ["many ids cost no more requests than one"] = function()
        local dm = login()
        teamcenter.addItem { id = "4711", name = "Washer" }
        local function requestsFor(ids, expected)
            local before = teamcenter.count()
            local items = dm:getItemsByIds(ids)
            local requests = teamcenter.count() - before
            check.equal(idsOf(items), expected)
            return requests
        end
        local forOne = requestsFor({ "000100" }, { "000100" })
        check.equal(requestsFor({ "000100", "000300", "none", 4711, "000100" }, { "000100", "000300", "4711" }), forOne)
        check.equal(requestsFor({ "none" }, {}), forOne - 1)
    end,

    ["each pair of attributes is a search of its own"] = function()
        local dm = login()
        local items = dm:getItemsByAttributes { "item_id", "000100", "object_name", "Nut" }
        local inputs = teamcenter.request("findByAttributes").inputs
        check.equal({ #inputs, inputs[1].attributes, inputs[2].attributes },
            { 2, { item_id = "000100" }, { object_name = "Nut" } })
        check.equal(idsOf(items), { "000100", "000200" })
        check.equal(dm:getItemsByAttributes { "item_id", "none" }, {})
        check.equal(dm:getItemsByAttributes {}, {})
    end,

    ["the names of the items found are read only for the trace"] = function()
        local dm = login()
        local before = teamcenter.count "getProperties"
        dm:getItemsByAttributes { "item_id", "000100" }
        check.equal(teamcenter.count "getProperties", before)
        check.contains(site.logOf(5000, dm.getItemsByAttributes, dm, { "item_id", "000100" }),
            class .. "::getItemByAttributes : adding to retArray : Bolt.")
    end,

    ["an attribute without a value is refused before the request"] = function()
        local dm = login()
        local raised = check.fails(dm.getItemsByAttributes, dm, { "item_id", "000100", "object_name" })
        check.contains(raised.description, "<object_name>")
        check.equal(teamcenter.count "findByAttributes", 0)
    end,

    ["generated ids come in pairs of item and revision"] = function()
        local ids = login():generateItemIdsAndInitialRevisionIds("Item", 2)
        check.equal({ #ids, ids[2], ids[4] }, { 4, "A", "A" })
        assert(ids[1] ~= ids[3])
        local input = teamcenter.request("generateIds").inputs[1]
        check.equal({ input.itemType, input.count }, { "Item", 2 })
    end,

    ["an answer without ids fails, and one for another input gives none"] = function()
        local dm = login()
        teamcenter.fault { operation = "generateIds", kind = "none" }
        check.equal(check.fails(dm.generateItemIdsAndInitialRevisionIds, dm, "Item", 1).description,
            "generateItemIdsAndInitialRevisionIds failed. (empty response) !")
        teamcenter.fault { operation = "generateIds", kind = "foreignId", text = "7" }
        check.equal(dm:generateItemIdsAndInitialRevisionIds("Item", 1), {})
    end,

    ["partial errors fail the call and are the last error text"] = function()
        local dm, tc = login()
        local generate = "generateItemIdsAndInitialRevisionIds"
        for _, case in ipairs {
            { "findByAttributes", "getItemByAttributes", function() dm:getItemsByAttributes { "item_id", "1" } end },
            { "generateIds", generate, function() dm[generate](dm, "Item", 1) end },
        } do
            teamcenter.fault { operation = case[1], kind = "partial", text = "busy" }
            local raised = check.fails(case[3])
            check.equal(raised.source, class .. "::" .. case[2])
            check.contains(raised.description, case[2] .. " failed. (partial error(s) occured). ")
            check.contains(tc:getAndClearLastErrorText(), "<message=busy>")
        end
    end,

    ["a traced failure is logged by each operation that it leaves, the inner one first"] = function()
        local dm = login()
        teamcenter.fault { operation = "load", kind = "service", times = 0 }
        local log = site.logOfFailure(5000, dm.getItemById, dm, "000100")
        assert(log:find "Exception in getItemsByIds%(searchIds%).*Exception in getItemById%(searchId%)", log)
        assert(not site.logOfFailure(40000, dm.getItemById, dm, "000100"):find "Exception in ")
    end,

    ["a name that is read only for the trace fails no search"] = function()
        local dm = login()
        teamcenter.fault { operation = "getProperties", kind = "partial", times = 0 }
        local _, found = site.logOf(5000, dm.getItemsByAttributes, { "item_id", "000200" })
        check.equal(site.each(found, "getItemId"), { "000200" })
    end,
}
