-- Reading and writing properties through the Datamanagement service, and changing the owner.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local login, named = site.datamanagement, site.named
local class = "prx_Teamcenter_Services_Core_DatamanagementService"

local function sample(dm, properties)
    local uid = teamcenter.addObject { type = "SampleForm", properties = properties }
    return dm:getObjectsByUID { uid }[1], uid
end

local function tableOf(dictionary)
    local entries = {}
    for key, value in pairs(dictionary) do entries[key] = value end
    return entries
end

local function bobAndHisGroup(tc)
    local bob = tc.Stubs.FinderService:getUser "bob"
    return bob, bob:getDefaultGroup()
end

site.run {
    ["a refused value says why in the last error text"] = function()
        local service, tc = site.datamanagement()
        check.equal(service:setProperties({ service:getItemById "000100" }, dictionary { object_desc = "x" }), false)
        check.equal(tc:getLastErrorText(), "The parameter <properties.object_desc> is not a list !")
    end,

    ["each kind of property has its script value, all from one request"] = function()
        local dm = login()
        local stored = { dateValue = "2024-02-29T13:05:00Z", doubleValue = 2.0, floatValue = 0.5, intValue = -7,
            boolValue = false, shortValue = 12, stringValue = "Größe", stringValues = { "b", "a" } }
        local form, names = sample(dm, stored), {}
        for name in pairs(stored) do names[#names + 1] = name end
        local before = teamcenter.count()
        stored.boolValue = "false"
        check.equal(tableOf(dm:getPropertiesByObject(form, names)), stored)
        check.equal(teamcenter.count(), before + 1)
    end,

    ["references are proxies, and an empty one has no entry"] = function()
        local dm, nut, parts = login(), named("Item", "Nut"), named("Folder", "Parts")
        local form = sample(dm, { objectValue = nut, objectValues = { parts, nut } })
        local values = tableOf(dm:getPropertiesByObject(form, { "objectValue", "objectValues" }))
        check.equal(values.objectValue:getItemId(), "000200")
        check.equal({ #values.objectValues, values.objectValues[1]:getProxyTypeName() }, { 2, "prx_TcFolder" })
        local empty = dm:getPropertiesByObject(sample(dm, {}), { "objectValue", "objectValues", "stringValues" })
        check.equal(tableOf(empty), { objectValues = {}, stringValues = {} })
    end,

    ["what cannot be read fails with the reader's own text"] = function()
        local dm = login()
        local form = sample(dm, { charValue = "c", noteValue = "n", stringValue = "s" })
        local revision = dm:getObjectsByUID { named("ItemRevision", "Nut") }[1]
        for _, case in ipairs {
            { name = "charValue", " unsupported property type: 1 (charValue)" },
            { name = "noteValue", " unsupported property type: 10 (noteValue)" },
            { name = "unknown", "" },
            { name = "intValue", "" },
            { object = dm:getItemById "none", "the passed object is not valid !)" },
            { fault = "none", "getProperties returned 0 objects !)", "no property obj returned !)" },
            { fault = "notLoaded", "oops) !", "NotLoadedException : oops) !" },
            { fault = "runtime", "oops) !", "RuntimeException : oops) !" },
        } do
            if case.fault then
                teamcenter.fault { operation = "getProperties", kind = case.fault, text = "oops", times = 2 }
                -- The walk begins by reading one property, and passes that reader's failure on.
                local raised = check.fails(dm.getRelatedItemRevisionsFromView, dm, revision, 0, "")
                check.equal({ raised.source, raised.description },
                    { class .. "::getPropertyByObj", "getProperty on " .. class .. " failed (" .. case[2] })
            end
            local names = { case.name or "stringValue" }
            local raised = check.fails(dm.getPropertiesByObject, dm, case.object or form, names)
            check.equal(raised.source, class .. "::getPropertiesByObject")
            check.contains(raised.description, "getPropertiesByObject on " .. class .. " failed (" .. case[1])
        end
        teamcenter.fault { operation = "getProperties", kind = "partial" }
        check.contains(check.fails(dm.getPropertiesByObject, dm, form, { "stringValue" }).description,
            "getPropertiesByObject failed. (partial error(s) occured). ")
    end,

    ["values are written as texts to every object, after a reload"] = function()
        local dm = login()
        local first, firstUid = sample(dm, {})
        local second, secondUid = sample(dm, {})
        local values = dictionary { intValue = array { 42 }, stringValues = { "ü", 1.5 }, boolValue = array { true } }
        check.equal(dm:setProperties({ first, second, first }, values), true)
        local requests = teamcenter.requests()
        check.equal({ requests[#requests - 2].operation, requests[#requests - 1].operation }, { "unload", "load" })
        check.equal(requests[#requests].objects, { firstUid, secondUid })
        for _, uid in ipairs { firstUid, secondUid } do
            local stored = teamcenter.object(uid)
            check.equal({ stored.intValue, stored.stringValues, stored.boolValue }, { 42, { "ü", "1.5" }, true })
        end
    end,

    ["an empty list and the empty value clear a property"] = function()
        local dm = login()
        local form, uid = sample(dm, { stringValue = "a", stringValues = { "b" } })
        local values = dictionary { stringValues = array {} }
        values:Add("stringValue", nil)
        check.equal(dm:setProperties({ form }, values), true)
        local stored = teamcenter.object(uid)
        check.equal({ stored.stringValue, stored.stringValues }, { nil, {} })
    end,

    ["what has the wrong shape is refused without a request"] = function()
        local dm = login()
        local form, invalid = sample(dm, { stringValue = "precious" }), dm:getItemById "none"
        local before = teamcenter.count()
        for _, value in ipairs { "text", "", 0, false, form, dictionary { a = 1 }, { { "nested" } }, { dictionary {} } } do
            check.equal(dm:setProperties({ form }, dictionary { intValue = { 1 }, stringValue = value }), false)
        end
        check.equal(dm:setProperties({ form }, array { "stringValue" }), false)
        for _, element in ipairs { "text", dictionary {}, invalid } do
            check.equal(dm:setProperties({ form, element }, dictionary { intValue = { 1 } }), false)
        end
        check.equal(teamcenter.count(), before)
        check.contains(site.logOf(40000, dm.setProperties, dm, { form }, dictionary { stringValue = "text" }),
            "<properties.stringValue> is not a list")
    end,

    ["a write that fails answers false and changes nothing"] = function()
        local dm, tc = login()
        local form = sample(dm, { stringValue = "precious" })
        local before = teamcenter.snapshot()
        for _, fault in ipairs {
            { operation = "unload", kind = "service" },
            { operation = "load", kind = "none" },
            { operation = "setProperties", kind = "foreign" },
            { operation = "setProperties", kind = "partial", text = "read only" },
        } do
            teamcenter.fault(fault)
            check.equal(dm:setProperties({ form }, dictionary { stringValue = { "new" } }), false)
            check.equal(teamcenter.snapshot(), before)
        end
        check.contains(tc:getLastErrorText(), "read only")
        check.equal(form:getProperty "stringValue", "precious")
    end,

    ["objects go to another user and group"] = function()
        local dm, tc = login()
        local bob, quality = bobAndHisGroup(tc)
        local items = dm:getItemsByIds { "000100", "000200" }
        check.equal(dm:changeOwnership(bob, quality, items), true)
        for _, item in ipairs(items) do
            local stored = teamcenter.object(item:getUID())
            check.equal({ stored.owning_user, stored.owning_group }, { bob:getUID(), quality:getUID() })
        end
        check.equal(dm:changeOwnership(bob, quality, {}), true)
        local log = site.logOf(5000, dm.changeOwnership, dm, bob, quality, items)
        check.contains(log, "changeOwnership : user=bob.")
        check.contains(log, "changeOwnership : 2 objects updated.")
    end,

    ["a change of owner that fails changes nothing"] = function()
        local dm, tc = login()
        local bob, quality = bobAndHisGroup(tc)
        local nut, invalid, before = dm:getItemById "000200", dm:getItemById "none", teamcenter.snapshot()
        local noOwner, noObject = "(user AND group is not valid.)", "(objects[1].isValid()->false)."
        for _, case in ipairs {
            { invalid, quality, nut, noOwner },
            { bob, invalid, nut, noOwner },
            { bob, quality, "text", noObject },
            { bob, quality, invalid, noObject },
        } do
            check.equal(check.fails(dm.changeOwnership, dm, case[1], case[2], { nut, case[3] }).description,
                "changeOwnership failed. " .. case[4])
        end
        check.equal(teamcenter.count "changeOwnership", 0)
        teamcenter.fault { operation = "changeOwnership", kind = "partial", text = "not yours" }
        check.equal(dm:changeOwnership(bob, quality, { nut }), false)
        check.contains(tc:getLastErrorText(), "not yours")
        check.equal(teamcenter.snapshot(), before)
    end,
}
