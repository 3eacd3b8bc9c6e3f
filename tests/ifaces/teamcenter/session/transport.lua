-- Requests that fail on their way, and sessions that the server loses.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

engine.play("sleep", 1)

-- Gives the waits of the call, then its outcome.
local function waitsOf(call, ...)
    engine.journal()
    local works, result = pcall(call, ...)
    local waits = {}
    for _, line in ipairs(engine.journal()) do waits[#waits + 1] = math.tointeger(tonumber(line:match "^wait (%d+)" or "")) end
    return waits, works, result
end

local allWaits = { 500, 1000, 1500, 2000, 2500, 3000, 3500, 4000, 4500, 5000 }

local function session() return select(2, site.login()).SessionService end

site.run {
    ["every kind of error is retried, and a success starts the waits anew"] = function()
        local stub = session()
        for _, kind in ipairs { "connection", "protocol", "internal" } do
            teamcenter.fault { operation = "getPreferences", kind = kind, times = 2 }
            check.equal({ waitsOf(stub.getPreferenceValues, stub, "user", "Units") }, { { 500, 1000 }, true, { "mm" } })

            teamcenter.fault { operation = "getPreferences", kind = kind, text = "Oh dear" }
            check.contains(site.logOf(40000, stub.getPreferenceValues, stub, "user", "Units"),
                "The server returned an " .. kind .. " error: Oh dear\nlog 40000 Sleeping for 500ms before resending")
        end
    end,

    ["the eleventh failure gives up, and the next request has its ten retries again"] = function()
        local stub = session()
        teamcenter.fault { operation = "availableServices", kind = "connection", times = 21 }
        local waits, _, problem = waitsOf(stub.getAvailableServices, stub)
        check.equal({ waits, problem.source, problem.description }, { allWaits, "HelperExceptionHandler::handleException",
            "Service request failed RETRY_COUNTER_MAX times! Stopping to resend the service request!" })
        local again, works = waitsOf(stub.getAvailableServices, stub)
        check.equal({ again, works }, { allWaits, true })
    end,

    ["a cancelled request is not sent again"] = function()
        local stub = session()
        teamcenter.fault { operation = "availableServices", kind = "cancel", text = "Not now" }
        local waits, _, problem = waitsOf(stub.getAvailableServices, stub)
        check.equal({ waits, problem.description, teamcenter.count "availableServices" }, { {}, "Not now", 1 })
    end,

    ["a login to a server that is not there"] = function()
        local tc = create "iface.teamcenter"
        local waits, _, problem = waitsOf(tc.connect, tc, "alice", "wonderland", "", "", "", "http://nowhere.example")
        check.equal({ waits, problem.description }, { allWaits, "Login-Service-Request failed (..)." })
        check.fails(function() return tc.Stubs.SessionService end)
    end,

    ["a login to a server that comes back"] = function()
        teamcenter.fault { operation = "login", kind = "connection", times = 3 }
        local waits, works = waitsOf(site.login)
        check.equal({ waits, works, #teamcenter.sessions() }, { { 500, 1000, 1500 }, true, 1 })
    end,

    ["a lost session is opened again with the same group and role"] = function()
        for member, who in pairs { connect = { "alice", "wonderland" }, connectSSO = { "https://sso.example/login", "Teamcenter" } } do
            teamcenter.reset()
            local tc = create "iface.teamcenter"
            tc[member](tc, who[1], who[2], "Quality", "Reviewer", "d", site.host)
            teamcenter.fault { operation = "getPreferences", kind = "lostSession" }
            check.equal(tc.Stubs.SessionService:getPreferenceValues("user", "Units"), { "mm" })

            local open = teamcenter.sessions()[1]
            check.equal({ open.user, open.group, open.role, open.discriminator }, { "alice", "Quality", "Reviewer", "d" })
            check.equal({ teamcenter.count "login", teamcenter.count "signOn" }, member == "connect" and { 2, 0 } or { 0, 3 })
        end
    end,

    ["credentials that are refused after a lost session end the call"] = function()
        local stub = session()
        teamcenter.fault { operation = "availableServices", kind = "lostSession" }
        teamcenter.fault { operation = "login", kind = "credentials", text = "Expired", times = 0 }
        check.contains(site.logOfFailure(40000, stub.getAvailableServices, stub),
            "HelperCredentialManager::getCredentials - InvalidCredentialsException: Expired")
        check.equal(teamcenter.count "login", 3)
    end,
}
