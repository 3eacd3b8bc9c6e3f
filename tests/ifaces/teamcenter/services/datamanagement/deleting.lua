-- Deleting objects: relations first, and in passes for as long as something goes.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local login = site.datamanagement

local function form(name, properties)
    properties = properties or {}
    properties.object_name = name
    return teamcenter.addObject { type = "SampleForm", properties = properties }
end

local function relation(primary, secondary)
    return teamcenter.addObject { type = "IMAN_reference",
        properties = { primary_object = primary, secondary_object = secondary } }
end

local function delete(dm, uids) return dm:deleteObjects(dm:getObjectsByUID(uids)) end

local function sent()
    local lists = {}
    for i, request in ipairs(teamcenter.requests "deleteObjects") do lists[i] = request.objects end
    return lists
end

site.run {
    ["relations go first and are not in the result"] = function()
        local dm, hub, spoke = login(), form "hub", form "spoke"
        local link = relation(hub, spoke)
        check.equal(delete(dm, { spoke, link }), { spoke })
        check.equal(sent(), { { link }, { spoke }, { link }, {} })
        check.equal({ teamcenter.object(link), teamcenter.object(spoke), teamcenter.object(hub).uid }, { [3] = hub })
    end,

    ["what is refused at first goes in a later pass"] = function()
        local dm, first, second = login(), form "first", form "second"
        local proxies = dm:getObjectsByUID { second, first }
        -- The relation is deleted by the second pass only, and keeps its object until then.
        proxies[3] = dm:getObjectsByUID { relation(form "holder", second) }[1]
        teamcenter.fault { operation = "deleteObjects", kind = "partial" }
        check.equal(dm:deleteObjects(proxies), { first, second })
        check.equal(sent()[4], { second })
    end,

    ["what stays referenced is left, without a failure"] = function()
        local dm, tc = login()
        local kept, free = form "kept", form "free"
        form("holder", { objectValue = kept })
        check.equal(delete(dm, { kept, free }), { free })
        check.equal(sent(), { {}, { kept, free }, {}, { kept } })
        check.contains(tc:getLastErrorText(), "Error messages for object <kept>")
    end,

    ["a proxy without an object is passed over, and anything else keeps all from being deleted"] = function()
        local dm, uid = login(), form "form"
        local proxy, invalid = dm:getObjectsByUID { uid }[1], dm:getItemById "none"
        check.equal(dm:deleteObjects {}, {})
        check.contains(check.fails(dm.deleteObjects, dm, { proxy, "text" }), "<objects[1]>")
        check.equal(sent(), {})
        check.equal(dm:deleteObjects { invalid, proxy }, { uid })
        check.equal(sent(), { {}, { uid } })
    end,

    ["a request that throws fails the call"] = function()
        local dm, uid = login(), form "form"
        local before = teamcenter.snapshot()
        teamcenter.fault { operation = "deleteObjects", kind = "service", call = 2 }
        check.fails(delete, dm, { uid })
        check.equal(teamcenter.snapshot(), before)
    end,

    ["the log tells what was to go and what went"] = function()
        local dm, hub, first, second = login(), form "hub", form "first", form "second"
        local link = relation(hub, first)
        local log = site.logOf(40000, delete, dm, { first, second, link })
        for _, entry in ipairs {
            ("Try to delete the following 1 Teamcenter relations: {<%s - IMAN_reference - primary_object{%s, SampleForm, "
                .. "hub} - secondary_object{ %s, SampleForm, first}>}."):format(link, hub, first),
            ("Successfully deleted the following 1 Teamcenter relations: {%s}."):format(link),
            ("Try to delete the following 2 Teamcenter objects: {<%s - first - SampleForm>;"
                .. "<%s - second - SampleForm>}."):format(first, second),
            ("Successfully deleted the following 2 Teamcenter objects: {%s;%s}."):format(first, second),
        } do
            check.contains(log, entry)
        end
    end,

    ["what cannot be read only shortens the log"] = function()
        local dm, nameless = login(), form()
        local link = relation(teamcenter.addObject { type = "SampleForm", inaccessible = true }, nameless)
        local log = site.logOf(40000, delete, dm, { link, nameless })
        check.contains(log, ("{<%s - IMAN_reference - secondary_object{ %s, SampleForm, >}."):format(link, nameless))
        check.contains(log, ("{<%s -  - SampleForm>}."):format(nameless))
        check.equal(teamcenter.object(nameless), nil)
    end,
}
