-- Putting objects into projects and taking them out.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local tc, stubs, apollo, bolt, nut
local function login()
    tc, stubs = site.login()
    local data = stubs.DatamanagementService
    apollo = site.proxy(stubs, teamcenter.find({ type = "TC_Project" })[1])
    bolt, nut = data:getItemById "000100", data:getItemById "000200"
end

local function assign(...) return stubs.ProjectlevelsecurityService:assignOrRemoveObjects(...) end
local function projectsOf(object) return teamcenter.object(object:getUID()).project_list or {} end

site.run {
    ["one request assigns some objects and removes others"] = function()
        login()
        check.equal(assign({ apollo }, { bolt }, {}), 1)
        check.equal({ projectsOf(bolt), projectsOf(nut) }, { { apollo:getUID() }, {} })
        check.equal(assign({ apollo }, { nut }, { bolt }), 1)
        check.equal({ projectsOf(bolt), projectsOf(nut) }, { {}, { apollo:getUID() } })
        check.equal(assign({}, {}, {}), 1)
        check.equal(teamcenter.count "assignOrRemoveObjects", 3)
    end,

    ["wrong elements are refused before the request, the projects first"] = function()
        login()
        local noProject = "dyn_cast from ModelObject to Project failed !"
        for _, case in ipairs {
            { { apollo, bolt }, { "000100" }, {}, noProject },
            { { "Apollo" }, { bolt }, {}, noProject },
            { { apollo }, { bolt, dictionary {} }, {}, "<objectsToAssign[1]>" },
            { { apollo }, { bolt }, { 7 }, "<objectsToRemove[0]>" },
        } do
            check.contains(check.fails(assign, table.unpack(case, 1, 3)).description, case[4])
        end
        check.equal(teamcenter.count "assignOrRemoveObjects", 0)
    end,

    ["only a partial error tells its cause"] = function()
        login()
        for _, kind in ipairs { "service", "foreign" } do
            teamcenter.fault { operation = "assignOrRemoveObjects", kind = kind, text = "Not a member" }
            local problem = site.failsWithoutChange(assign, { apollo }, { bolt }, {})
            check.equal(problem.source,
                "prx_Teamcenter_Services_Core_ProjectlevelsecurityService::assignOrRemoveObjects")
            check.equal(problem.description, "assignOrRemoveObjects-Service-Request failed. (...) !")
            check.equal(tc:getLastErrorText(), "")
        end
        teamcenter.fault { operation = "assignOrRemoveObjects", kind = "partial", text = "Not a member" }
        check.contains(site.failsWithoutChange(assign, { apollo }, { bolt }, {}).description, "<message=Not a member>")
    end,
}
