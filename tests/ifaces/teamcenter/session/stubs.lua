-- The stub container and the guard of the stubs, through logins, logouts and the end of the entry object.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local classes = {
    SessionService = "Core_SessionService",
    DatamanagementService = "Core_DatamanagementService",
    FinderService = "Query_FinderService",
    WorkflowService = "Workflow_WorkflowService",
    FilemanagementService = "Core_FilemanagementService",
    SavedqueryService = "Query_SavedqueryService",
    CadDatamanagementService = "Cad_DatamanagementService",
    CadStructuremanagementService = "Cad_StructuremanagementService",
    ProjectlevelsecurityService = "Core_ProjectlevelsecurityService",
    LanguageInformationService = "Core_LanguageInformationService",
}

local function read(object, name) return object[name] end

site.run {
    ["each property is one stub of its class for good"] = function()
        local tc, stubs = site.login()
        local kept = {}
        for name, class in pairs(classes) do
            kept[name] = stubs[name]
            check.contains(check.fails(kept[name].nothing, kept[name]), "object 'prx_Teamcenter_Services_" .. class .. "'")
        end
        tc:logout()
        tc:connect("bob", "builder", "", "", "", site.host)
        assert(tc.Stubs == stubs)
        for name in pairs(classes) do assert(stubs[name] == kept[name], name) end
    end,

    ["the container refuses before a login and after a logout, on any thread"] = function()
        local loggedOut = site.login()
        loggedOut:logout()
        for _, tc in ipairs { create "iface.teamcenter", loggedOut } do
            for _, problem in ipairs { check.fails(read, tc.Stubs, "FinderService"), check.fails(engine.thread, read, tc.Stubs, "FinderService") } do
                check.equal({ problem.source, problem.description },
                    { "prx_ServiceStubProxyContainer::FinderService", "No connection to Teamcenter! Please login and try again." })
            end
        end
    end,

    ["after a logout every stub refuses all but login and loginSSO, which it lacks"] = function()
        local tc, stubs = site.login()
        local kept = {}
        for name in pairs(classes) do kept[name] = stubs[name] end
        tc:logout()
        for _, stub in pairs(kept) do
            for _, member in ipairs { "getAvailableServices", "Login" } do
                local problem = check.fails(function() return stub[member](stub) end)
                check.equal({ problem.source, problem.description }, { "prx_TcStubProxyBase::" .. member,
                    "The Teamcenter session this stub is related to has been terminated! Please login and try again." })
            end
            for _, member in ipairs { "login", "loginSSO" } do
                check.contains(check.fails(stub[member], stub), "'" .. member .. "' is not member of object")
            end
        end
    end,

    ["kept stubs work on the connection of the next login"] = function()
        local tc, stubs = site.login()
        local session, languages = stubs.SessionService, stubs.LanguageInformationService
        tc:connect("bob", "builder", "", "", "", site.host)
        check.equal(session:getTcSessionInfo():Item("user"):getProperty "user_id", "bob")
        check.equal(#languages:getLanguageCodes "localizationLanguages", 3)
    end,

    ["two entry objects share nothing"] = function()
        local alice = site.login()
        local _, bobs = site.login("bob", "builder")
        alice:logout()
        check.equal(bobs.SessionService:getTcSessionInfo():Item("user"):getProperty "user_id", "bob")
    end,

    ["container and stubs outlive the entry object only to refuse"] = function()
        local tc = create "iface.teamcenter"
        tc:connect("alice", "wonderland", "", "", "", site.host)
        local stubs = tc.Stubs
        local session = stubs.SessionService
        tc = nil
        collectgarbage()
        site.login()
        for _, problem in ipairs { check.fails(read, stubs, "SessionService"), check.fails(function() session:getAvailableServices() end) } do
            check.equal(problem.source, "prx_TcAPI::getInstance")
            check.contains(problem.description, "The requested prx_TcAPI instance does no longer exist!")
        end
    end,
}
