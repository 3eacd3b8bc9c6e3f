-- A request that was given up after its retries fails the call, also where an unreadable element is skipped.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

engine.play("sleep", 1)

local attempts = 11

-- The connection dies at that request of the operation, which is then the last one that the call waits for.
local function failsAtOnce(operation, request, call, ...)
    local before = teamcenter.count(operation)
    teamcenter.fault { operation = operation, kind = "connection", call = request, times = 0 }
    local problem = check.fails(call, ...)
    check.equal({ operation, teamcenter.count(operation) - before }, { operation, request - 1 + attempts })
    teamcenter.mend()
    return problem
end

site.run {
    ["a folder is not said to be missing"] = function()
        local _, stubs = site.login()
        for _, name in ipairs { "A", "B" } do stubs.DatamanagementService:createFolder("", "", "Home/" .. name, "", "") end
        check.contains(failsAtOnce("getProperties", 4, stubs.FinderService.getFolder, "Home/B", "", ""), "RETRY_COUNTER_MAX")
    end,

    ["a dataset is not said to lack a file"] = function()
        local _, stubs = site.login()
        local notes = site.proxy(stubs, site.named("Text", "Bolt notes"))
        check.contains(failsAtOnce("getProperties", 2, notes.getNamedReferencesByName, "notes.txt"), "RETRY_COUNTER_MAX")
    end,

    ["an assembly is not said to lack parts, whichever request for a line it is"] = function()
        site.settings { DLLSETTINGS = { ignore_inaccessible_bom_entry_errors = "1" } }
        local _, stubs = site.login()
        local fastener = stubs.DatamanagementService:getItemById("000300"):getRevision "A"
        for _, case in ipairs {
            { "getProperties", 3 }, { "getSavedQueries", 1 }, { "unload", 1 }, { "load", 1 }, { "executeSavedQueries", 1 },
            { "load", 2 },
        } do
            failsAtOnce(case[1], case[2], stubs.CadStructuremanagementService.getReferencedParts, fastener, true)
        end
    end,

    ["the names in an error text wait for the connection once"] = function()
        local _, stubs = site.login()
        for _, uid in ipairs(teamcenter.find { type = "Item" }) do
            teamcenter.fault { operation = "groupMembership", kind = "partial", uid = uid, text = "Locked" }
        end
        check.contains(failsAtOnce("getProperties", 1, stubs.SessionService.getGroupMembership), "<message=Locked>")
    end,
}
