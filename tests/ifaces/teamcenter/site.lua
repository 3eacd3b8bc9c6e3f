-- What the Teamcenter scripts share: a fresh server for every case, a login, and a folder and settings of their own.
local check = require "tests.check"

local site = { host = "http://teamcenter.example/tc", folder = arg[0] .. ".own" }

engine.variable("TALVERO_SETUP", site.folder)

-- Writes a file into the script's folder and gives its path.
function site.write(name, content)
    local path = site.folder .. "/" .. name
    local file <close> = assert(io.open(path, "wb"))
    assert(file:write(content))
    return path
end

-- Nil for a file that is not there.
function site.read(path)
    local file <close> = io.open(path, "rb")
    return file and file:read "a"
end

-- Replaces all settings: site.settings { DLLSETTINGS = { useCompression = "1" } }
function site.settings(sections)
    local lines = {}
    for section, entries in pairs(sections) do
        lines[#lines + 1] = "[" .. section .. "]"
        for key, value in pairs(entries) do lines[#lines + 1] = key .. "=" .. value end
    end
    site.write("teamcentercoreiface.cfg", table.concat(lines, "\n") .. "\n")
end

-- Gives the entry object and its stubs; the first is kept alive until the case ends.
local logins = {}
function site.login(user, password)
    local tc = create "iface.teamcenter"
    tc:connect(user or "alice", password or "wonderland", "", "", "", site.host)
    logins[#logins + 1] = tc
    return tc, tc.Stubs
end

-- Logs in, and gives the Datamanagement service and the entry object.
function site.datamanagement()
    local tc, stubs = site.login()
    return stubs.DatamanagementService, tc
end

-- The UID of the oldest object of that type and name.
function site.named(type, name) return teamcenter.find { type = type, properties = { object_name = name } }[1] end

function site.proxy(stubs, uid) return stubs.DatamanagementService:getObjectsByUID({ uid })[1] end

-- What that member answers for each of the proxies.
function site.each(proxies, member, ...)
    local answers = {}
    for i, proxy in ipairs(proxies) do answers[i] = proxy[member](proxy, ...) end
    return answers
end

-- The entries that the call logs from that level on, as one text, and its result. Its error passes on.
function site.logOf(level, call, ...)
    engine.journal()
    engine.log(level, true)
    local _ <close> = setmetatable({}, { __close = function() engine.log(math.maxinteger >> 32) end })
    local result = call(...)
    return table.concat(engine.journal(), "\n"), result
end

-- The log and the error of a call that must fail.
function site.logOfFailure(level, call, ...) return site.logOf(level, check.fails, call, ...) end

-- Gives the error of a call that must fail and leave the server as it was.
function site.failsWithoutChange(call, ...)
    local before = teamcenter.snapshot()
    local raised = check.fails(call, ...)
    check.equal(teamcenter.snapshot(), before)
    return raised
end

-- Every case is { argument, text }: the call fails with that text and sends no such request.
function site.refuses(operation, call, cases)
    local before = teamcenter.count(operation)
    for _, case in ipairs(cases) do check.equal(check.fails(call, case[1]).description, case[2]) end
    check.equal(teamcenter.count(operation), before)
end

-- As check.run, with the server and the settings reset before every case.
function site.run(cases)
    local fresh = {}
    for name, case in pairs(cases) do
        fresh[name] = function()
            logins = {}
            collectgarbage()
            teamcenter.reset()
            site.settings {}
            create("iface.teamcenter"):getAndClearLastErrorText()
            case()
        end
    end
    check.run(fresh)
end

return site
