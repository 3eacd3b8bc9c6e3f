-- Logging in and out: what reaches the server, and that no failure leaves anything half connected.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local signOn = "https://sso.example/login"
local outOfSync = "The instance is out of synchronization with its VLAs."
local requestFailed = "Login-Service-Request failed (..)."
local sessionService = "prx_Teamcenter_Services_Core_SessionService"

local function byPassword(tc) return tc:connect("alice", "wonderland", "", "", "", site.host) end
local function bySignOn(tc) return tc:connectSSO(signOn, "Teamcenter", "", "", "", site.host) end

local function isConnected(tc)
    return (pcall(function() return tc.Stubs.SessionService end))
end

local function onlySession()
    check.equal(#teamcenter.sessions(), 1)
    return teamcenter.sessions()[1]
end

local function operations()
    local names = {}
    for i, request in ipairs(teamcenter.requests()) do names[i] = request.operation end
    return names
end

site.run {
    ["a password login with group, role and discriminator"] = function()
        local tc = create "iface.teamcenter"
        check.equal(tc:connect("alice", "wonderland", "Quality", "Reviewer", "desk 7", site.host), 1)
        check.equal(operations(), { "login", "refreshPomCache", "installPolicy", "sessionInfo", "getProperties" })
        local session = onlySession()
        check.equal({ session.user, session.group, session.role, session.discriminator, session.compression },
            { "alice", "Quality", "Reviewer", "desk 7", false })
        check.equal(tc:getLoggedInUser():getProperty "user_id", "alice")

        check.equal(tc:logout(), 1)
        check.equal({ isConnected(tc), #teamcenter.sessions() }, { false, 0 })
    end,

    ["a single sign-on takes user and token from the sign-on server and the rest from the script"] = function()
        check.equal(create("iface.teamcenter"):connectSSO(signOn, "Teamcenter", "Quality", "Reviewer", "d", site.host), 1)
        local session = onlySession()
        check.equal({ session.user, session.group, session.role, session.discriminator }, { "alice", "Quality", "Reviewer", "d" })
        check.equal({ teamcenter.count "signOn", teamcenter.count "loginSSO", teamcenter.count "login" }, { 2, 1, 0 })
    end,

    ["the host chooses the protocol and the TCCS environment"] = function()
        for host, expected in pairs {
            ["https://plm.example"] = { 0 },
            ["HTTP://plm.example"] = { 2 },
            ["iiop:plm"] = { 2 },
            ["tccs://Prod"] = { 1, "Prod" },
            ["tccs://"] = { 1, "" },
            ["tccs:/"] = { 1, "WrongFormat" },
        } do
            teamcenter.reset()
            teamcenter.addServer { host = host, encoding = "UTF-8" }
            create("iface.teamcenter"):connect("alice", "wonderland", "", "", "", host)
            check.equal({ onlySession().protocol, onlySession().options["16"] }, expected)
        end
    end,

    ["switches are on for exactly 1"] = function()
        for value, on in pairs { ["1"] = true, ["0"] = false, ["true"] = false, ["01"] = false, [""] = false } do
            teamcenter.reset()
            site.settings { DLLSETTINGS = { useCompression = value, refresh_pom_cache_per_request = value, uniqueDiscriminator = value } }
            create("iface.teamcenter"):connect("alice", "wonderland", "", "", "mine", site.host)
            local session = onlySession()
            check.equal({ session.compression, teamcenter.count "refreshPomCache" == 1, session.discriminator ~= "mine" }, { on, on, on })
        end
    end,

    ["generated discriminators differ"] = function()
        site.settings { DLLSETTINGS = { uniqueDiscriminator = "1" } }
        site.login()
        site.login()
        local first, second = table.unpack(teamcenter.sessions())
        assert(first.discriminator:match "^001a:544344%x+$", first.discriminator)
        assert(first.discriminator ~= second.discriminator)
    end,

    ["only other login data make a new login"] = function()
        teamcenter.addUser { id = "al", password = "icewonderland", group = "Quality", role = "Reviewer" }
        teamcenter.addUser { id = signOn, password = "Teamcenter", group = "Quality", role = "Reviewer" }
        teamcenter.addServer { host = "http://other.example", encoding = "UTF-8" }
        local tc, logins = create "iface.teamcenter", 0
        for _, step in ipairs {
            { "new", "connect", "alice", "wonderland", "", "", "" },
            { "same", "connect", "alice", "wonderland", "", "", "" },
            { "new", "connect", "al", "icewonderland", "", "", "" }, -- the same letters in a row
            { "new", "connect", "al", "icewonderland", "Quality", "", "" },
            { "new", "connect", "al", "icewonderland", "Quality", "Reviewer", "" },
            { "new", "connect", "al", "icewonderland", "Quality", "Reviewer", "d" },
            { "new", "connect", signOn, "Teamcenter", "", "", "" },
            { "new", "connectSSO", signOn, "Teamcenter", "", "", "" },
            { "same", "connectSSO", signOn, "Teamcenter", "Quality", "Reviewer", "d" },
            { "new", "connectSSO", signOn, "Teamcenter", "", "", "", host = "http://other.example" },
        } do
            check.equal(tc[step[2]](tc, step[3], step[4], step[5], step[6], step[7], step.host or site.host), 1)
            if step[1] == "new" then logins = logins + 1 end
            check.equal(teamcenter.count "login" + teamcenter.count "loginSSO", logins)
            onlySession()
        end
    end,

    ["a wrong password ends the earlier login too"] = function()
        local tc = site.login()
        local problem = check.fails(tc.connect, tc, "alice", "guess", "", "", "", site.host)
        check.equal({ problem.source, problem.description },
            { sessionService .. "::login", "Login-Service-Request failed (InvalidCredentialsException)." })
        check.equal({ isConnected(tc), #teamcenter.sessions() }, { false, 0 })
    end,

    ["every step of a login fails cleanly, and the next login works"] = function()
        local noToken = "Getting credentials via SsoCredentials object failed "
        for _, case in ipairs {
            { byPassword, { operation = "login", kind = "foreign" }, sessionService .. "::login", requestFailed },
            { byPassword, { operation = "login", kind = "cancel" }, sessionService .. "::login", requestFailed },
            { byPassword, { operation = "login", kind = "partial" }, sessionService .. "::login", requestFailed },
            { byPassword, { operation = "login", kind = "partial", carriedOut = true }, sessionService .. "::login", requestFailed },
            { byPassword, { operation = "login", kind = "partial", uid = site.named("Item", "Bolt") }, sessionService .. "::login", requestFailed },
            { byPassword, { operation = "login", kind = "none" }, "prx_TcAPI::connect", "Login failed." },
            { byPassword, { operation = "refreshPomCache", kind = "service" }, sessionService .. "::login", requestFailed },
            { byPassword, { operation = "installPolicy", kind = "service" }, "", "unhandled exception" },
            { byPassword, { operation = "sessionInfo", kind = "cancel", text = "No" }, "HelperExceptionHandler::handleException", "No" },
            { byPassword, { operation = "getProperties", kind = "foreign" }, "prx_TcAPI::connect", "Login failed." },
            { bySignOn, { operation = "signOn", kind = "cancel", text = "No" }, "prx_TcAPI::connectSSO", noToken .. "(CanceledOperationException: No)." },
            { bySignOn, { operation = "signOn", kind = "runtime" }, "prx_TcAPI::connectSSO", noToken .. "(unkown exeception)." },
            { bySignOn, { operation = "signOn", kind = "cancel", call = 2 }, "", "unhandled exception" },
            { bySignOn, { operation = "loginSSO", kind = "credentials" }, sessionService .. "::loginSSO", "LoginSSO-Service-Request failed (InvalidCredentialsException)." },
            { bySignOn, { operation = "loginSSO", kind = "partial", text = outOfSync }, sessionService .. "::loginSSO", requestFailed },
            { bySignOn, { operation = "loginSSO", kind = "none" }, "prx_TcAPI::connectSSO", "LoginSSO failed." },
            { bySignOn, { operation = "getProperties", kind = "foreign" }, "prx_TcAPI::connectSSO", "Login failed." },
        } do
            local login, fault, source, description = table.unpack(case)
            local tc, stubs = site.login()
            local stub = stubs.SessionService
            tc:logout()

            teamcenter.fault(fault)
            local problem = check.fails(login, tc)
            check.equal({ fault, problem.source, problem.description, isConnected(tc), #teamcenter.sessions() },
                { fault, source, description, false, 0 })
            check.contains(check.fails(function() stub:getAvailableServices() end), "has been terminated")

            login(tc)
            stub:getAvailableServices()
            tc:logout()
        end
    end,

    ["a failed login keeps its own error when the logout fails too"] = function()
        for operation, description in pairs { refreshPomCache = requestFailed, installPolicy = "unhandled exception", getProperties = "Login failed." } do
            local tc = create "iface.teamcenter"
            teamcenter.fault { operation = operation, kind = "foreign" }
            teamcenter.fault { operation = "logout", kind = "service" }
            local log, problem = site.logOfFailure(40000, byPassword, tc)
            check.equal(problem.description, description)
            check.contains(log, "LoginFailed >> ConHelp destructor calling logout() on <tcAPI> ...")
            check.contains(log, "the session may still be open on the server")
            check.equal(isConnected(tc), false)
        end
    end,

    ["a login is repeated ten times for exactly one error"] = function()
        for _, case in ipairs {
            { text = outOfSync, times = 1, requests = 2, works = true },
            { text = outOfSync, times = 10, requests = 11, works = true },
            { text = outOfSync, times = 0, requests = 11, works = false },
            { text = outOfSync:upper(), times = 1, requests = 1, works = false },
            { text = outOfSync .. " Sorry.", times = 1, requests = 1, works = false },
        } do
            teamcenter.reset()
            teamcenter.fault { operation = "login", kind = "partial", text = "Another error", times = case.times }
            teamcenter.fault { operation = "login", kind = "partial", text = case.text, times = case.times }
            local tc = create "iface.teamcenter"
            check.equal({ (pcall(byPassword, tc)), teamcenter.count "login" }, { case.works, case.requests })
            if not case.works then check.contains(tc:getLastErrorText(), case.text) end
        end
    end,

    ["a failed logout leaves the login as it was"] = function()
        local tc, stubs = site.login()
        for kind, text in pairs { service = "Logout-Service-Request failed.", partial = "logout failed. (partial error(s) occured)." } do
            teamcenter.fault { operation = "logout", kind = kind, times = 2 }
            check.contains(check.fails(tc.logout, tc).description, text)
            check.contains(check.fails(tc.connect, tc, "bob", "builder", "", "", "", site.host).description, text)
            check.equal(stubs.SessionService:getTcSessionInfo():Item("user"):getProperty "user_id", "alice")
        end
    end,

    ["without a login there is nothing to log out and no user to read"] = function()
        local tc = create "iface.teamcenter"
        check.equal({ tc:logout(), teamcenter.count() }, { 1, 0 })
        local user = tc:getLoggedInUser()
        check.contains(check.fails(function() user:getUID() end), "has been terminated")
    end,

    ["releasing the entry object logs out only on request, and survives a failure"] = function()
        for _, case in ipairs { { open = 1 }, { setting = "1", open = 0 }, { setting = "1", fault = "foreign", open = 1 } } do
            teamcenter.reset()
            site.settings { DLLSETTINGS = { tc_api_auto_logout = case.setting } }
            local tc = create "iface.teamcenter"
            byPassword(tc)
            local stub = tc.Stubs.SessionService
            if case.fault then teamcenter.fault { operation = "logout", kind = case.fault } end
            tc = nil
            collectgarbage()
            check.equal({ teamcenter.count "logout", #teamcenter.sessions() }, { case.setting and 1 or 0, case.open })
            check.fails(function() stub:getAvailableServices() end)
        end
    end,
}
