-- The check that turns the partial errors of an answer into one text.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local function uidOf(itemId) return teamcenter.find({ type = "Item", properties = { item_id = itemId } })[1] end

local function refuse(text, uid, code, level)
    teamcenter.fault { operation = "groupMembership", kind = "partial", text = text, uid = uid, code = code, level = level }
end

site.run {
    ["errors are listed by object, for the script, the log and the last error text"] = function()
        local tc, stubs = site.login()
        refuse("Geschützt", uidOf "000100", 7, 3)
        refuse("Locked", uidOf "000100", 8, 2)
        refuse("Busy", nil, 9, 1)
        local log, problem = site.logOfFailure(40000, stubs.SessionService.getGroupMembership, stubs.SessionService)

        local text = "Error messages for object <Bolt>: {<message=Geschützt><code=7><level=3>, <message=Locked><code=8><level=2>}    \z
            Error messages for object <NULL>: {<message=Busy><code=9><level=1>}    "
        check.equal({ problem.source, problem.description }, { "prx_Teamcenter_Services_Core_SessionService::getGroupMembership",
            "getGroupMembership failed. (partial error(s) occured). " .. text .. "." })
        check.equal(log, "log 40000 " .. problem.source .. ": a partial error occured: " .. text .. ".")

        stubs.SessionService:getGroupMembership()
        check.equal({ tc:getLastErrorText(), tc:getAndClearLastErrorText(), tc:getLastErrorText() }, { text, text, "" })
    end,

    ["an object whose name cannot be read is NULL"] = function()
        local tc, stubs = site.login()
        for _, kind in ipairs { "partial", "foreign" } do
            teamcenter.mend()
            teamcenter.fault { operation = "getProperties", kind = kind, uid = uidOf "000100", times = 0 }
            refuse("Locked", uidOf "000100")
            local requests = teamcenter.count "getProperties"
            check.fails(stubs.SessionService.getGroupMembership, stubs.SessionService)
            check.contains(tc:getLastErrorText(), "object <NULL>: {<message=Locked>")
            check.equal(teamcenter.count "getProperties", requests + 1)
        end
    end,
}
