-- No password and no token reaches the log, an error or the last error text, whichever way a call goes wrong.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

engine.play("sleep", 1)

local function here(call, ...) return call(...) end

-- Runs the call on this thread and on another. `shown` proves that the text in question was written at all.
local function keepsSecrets(shown, call)
    for _, onThread in ipairs { here, engine.thread } do
        teamcenter.reset()
        local tc, problem = create "iface.teamcenter", nil
        local log = site.logOf(0, function()
            tc:getLastErrorText()
            problem = select(2, pcall(onThread, call, tc))
        end)
        -- The log is whole: a full journal loses its first entries.
        check.contains(log, "getLastErrorText")
        local all = log .. "\n" .. tostring(problem) .. "\n" .. tc:getLastErrorText()
        check.contains(all, shown)
        assert(not all:find "wonderland" and not all:find "alice%-token", all)
    end
end

local function byPassword(tc) tc:connect("alice", "wonderland", "", "", "", site.host) end
local function bySignOn(tc) tc:connectSSO("https://sso.example/login", "Teamcenter", "", "", "", site.host) end

site.run {
    ["logins that work, are repeated, renewed and ended"] = function()
        for shown, login in pairs { ["::login(alice, **********, , , "] = byPassword, ["::loginSSO(alice, ***********, , , )"] = bySignOn } do
            keepsSecrets(shown, function(tc)
                login(tc)
                login(tc)
                teamcenter.fault { operation = "availableServices", kind = "lostSession" }
                tc.Stubs.SessionService:getAvailableServices()
                tc:connect("bob", "builder", "", "", "", site.host)
            end)
        end
    end,

    ["logins that fail"] = function()
        for request, login in pairs { login = byPassword, loginSSO = bySignOn } do
            for _, fault in ipairs {
                { operation = request, kind = "credentials" },
                { operation = request, kind = "partial" },
                { operation = request, kind = "connection", times = 0 },
                { operation = "installPolicy", kind = "foreign" },
            } do
                keepsSecrets("string=***,string=***", function(tc)
                    teamcenter.fault(fault)
                    login(tc)
                end)
            end
        end
        keepsSecrets("InvalidCredentialsException", function(tc) tc:connect("bob", "wonderland", "", "", "", site.host) end)
    end,

    ["a password that the encoding cannot hold"] = function()
        keepsSecrets("cannot be written", function(tc)
            teamcenter.addServer { host = site.host, encoding = "cp1252" }
            byPassword(tc)
            tc:connect("alice", "wonderland日", "", "", "", site.host)
        end)
    end,

    ["calls that fit no member"] = function()
        keepsSecrets("is not member", function(tc) tc:connect("alice", "wonderland", site.host) end)
        keepsSecrets("is not member", function(tc) tc:conect("alice", "wonderland", "", "", "", site.host) end)
        keepsSecrets("is not member", function(tc) tc.password = "wonderland" end)
        keepsSecrets("type mismatch on parameter 3", function(tc) tc:connect("alice", "wonderland", { "wonderland" }, "", "", site.host) end)
    end,

    ["a login tried on the container or a stub"] = function()
        for _, name in ipairs { "SessionService", "DatamanagementService" } do
            for _, member in ipairs { "login", "loginSSO", "LOGIN" } do
                for _, loggedOut in ipairs { false, true } do
                    keepsSecrets(member, function(tc)
                        byPassword(tc)
                        local stub = tc.Stubs[name]
                        if loggedOut then tc:logout() end
                        stub[member](stub, "alice", "wonderland", "", "", "")
                    end)
                end
            end
        end
        keepsSecrets("'connect'", function(tc) byPassword(tc) tc.Stubs:connect("alice", "wonderland") end)
        keepsSecrets("'logon(", function(tc) byPassword(tc) tc.Stubs.SessionService:logon("alice", "wonderland") end)
    end,

    ["a login tried on any other object"] = function()
        for _, member in ipairs { "connect", "ConnectSSO", "login" } do
            for _, objectOf in ipairs {
                function(tc) return tc.Stubs.FinderService end,
                function(tc) return tc:getLoggedInUser() end,
            } do
                keepsSecrets("is not member", function(tc)
                    byPassword(tc)
                    objectOf(tc)[member]("alice", "wonderland", "", "", "", site.host)
                end)
            end
        end
    end,
}
