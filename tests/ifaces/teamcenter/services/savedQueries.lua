-- Saved queries: finding them by name, mapping names through the settings, and running one or several.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local class = "prx_Teamcenter_Services_Query_SavedqueryService"

local function queries() return select(2, site.login()).SavedqueryService end

local function itemUid(id) return teamcenter.find { type = "Item", properties = { item_id = id } }[1] end

local function addItemQuery(name)
    teamcenter.addObject { type = "ImanQuery", properties = { query_name = name, query_class = "Item",
        query_entries = { "Id", "Name" }, query_attributes = { "item_id", "object_name" } } }
end

local function findBolt(service)
    return service:executeSavedQuery("__TVX_GET_ITEM", dictionary { ItemId_EQUAL = "000100" })
end

site.run {
    ["a query gives UIDs"] = function()
        local service = queries()
        check.equal(findBolt(service), { itemUid "000100" })
        check.equal(service:executeSavedQuery("__tvx_get_item", dictionary { ItemId_EQUAL = 815 }), {})
        local sent = teamcenter.request("executeSavedQueries").inputs[1]
        check.equal({ sent.entries, sent.values }, { { "ItemId_EQUAL" }, { "815" } })
        -- "TCQ:" and "TCC:" in hexadecimal
        check.equal({ sent.requestId:sub(6, 13), sent.clientId:sub(6, 13) }, { "5443513a", "5443433a" })
    end,

    ["several searches share one request and keep their keys"] = function()
        local service, searches = queries(), create "scripting.dictionary"
        searches:Add("nut", array { "__TVX_GET_ITEM", dictionary { ItemId_EQUAL = "000200" } })
        searches:Add(7, { "__TVX_GET_USER", dictionary { UserId_EQUAL = "nobody" } })
        local found = service:executeSavedQueries(searches)
        check.equal(found:Keys()._array, { "nut", 7 })
        check.equal({ found:Item("nut")._array, found:Item(7)._array }, { { itemUid "000200" }, {} })
        check.equal(teamcenter.count "executeSavedQueries", 1)
        check.equal(#service:executeSavedQueries(dictionary {}), 0)
    end,

    ["the settings map the names of a query and of its entries"] = function()
        addItemQuery "Teile"
        site.settings { Parts = { SearchName = "Teile", Entry__Title = "Name" } }
        local found = queries():executeSavedQuery("Parts", dictionary { Title = "Nut", Id = "000*" })
        check.equal(found, { itemUid "000200" })
    end,

    ["of two queries of one name the later is run"] = function()
        addItemQuery "__tvx_get_user"
        check.equal(queries():executeSavedQuery("__TVX_GET_USER", dictionary { Name = "Nut" }), { itemUid "000200" })
    end,

    ["an empty list of queries is asked for once more"] = function()
        local service = queries()
        teamcenter.fault { operation = "getSavedQueries", kind = "none" }
        check.equal(findBolt(service), { itemUid "000100" })
        teamcenter.fault { operation = "getSavedQueries", kind = "none", times = 2 }
        check.equal(check.fails(findBolt, service).description, "Couldn't find the saved query <__TVX_GET_ITEM> !")
    end,

    ["a search that would lose a criterion is not run"] = function()
        site.settings { __TVX_GET_ITEM = { Entry__Id = "ItemId_EQUAL" } }
        local service = queries()
        for text, search in pairs {
            ["<queryParameters.s> is not a list !"] = "__TVX_GET_ITEM",
            ["<queryParameters.s> is not a list of a query name and its criteria !"] = array { "__TVX_GET_ITEM" },
            ["<queryParameters.s[1]> is not a dictionary !"] = array { "__TVX_GET_ITEM", "000100" },
            ["<queryParameters.s[1].Id> is not a text !"] = array { "__TVX_GET_ITEM", dictionary { Id = array { "000100" } } },
            ["<ItemId_EQUAL> twice !"] = array { "__TVX_GET_ITEM", dictionary { Id = "1", ItemId_EQUAL = "2" } },
            ["the saved query <Missing> !"] = array { "Missing", dictionary {} },
        } do
            check.contains(check.fails(service.executeSavedQueries, dictionary { s = search }).description, text)
        end
        check.equal(teamcenter.count "executeSavedQueries", 0)
    end,

    ["every failure of the server has its text"] = function()
        local service, failed = queries(), " on " .. class .. " failed "
        for _, case in ipairs {
            { "getSavedQueries", "service", "getSavedQuery", failed .. "(ServiceException : oops) !" },
            { "getSavedQueries", "partial", "getSavedQuery", "getSavedQuery" .. failed .. "(...) !" },
            { "load", "runtime", "getSavedQuery", "getSavedQuery" .. failed .. "(...) !" },
            { "executeSavedQueries", "foreign", "executeSavedQueries", "executeSavedQuery" .. failed .. "(...) !" },
            { "executeSavedQueries", "partial", "executeSavedQuery", "executeSavedQuery failed. (partial error(s)" },
            { "executeSavedQueries", "fewer", "executeSavedQueries", "Got 0 results - expected 1 !" },
        } do
            teamcenter.fault { operation = case[1], kind = case[2], text = "oops", carriedOut = true }
            local problem = check.fails(findBolt, service)
            check.equal(problem.source, class .. "::" .. case[3])
            check.contains(problem.description, case[4])
        end
    end,

    ["only a search that fails is described in the error log"] = function()
        local service = queries()
        check.equal(site.logOf(40000, findBolt, service):find "SavedSearch", nil)
        teamcenter.fault { operation = "executeSavedQueries", kind = "service" }
        check.contains(site.logOfFailure(40000, findBolt, service), "{__TVX_GET_ITEM, <ItemId_EQUAL>=<000100>}")
    end,
}
