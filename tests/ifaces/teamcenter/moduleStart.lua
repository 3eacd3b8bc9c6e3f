-- What the module has done by the time a script runs.
local atStart = table.concat(engine.journal(), "\n")

local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

site.run {
    ["its resources are registered, then its translations"] = function()
        assert(atStart:find "register resource.*register domain KoraTeamcenter112", atStart)
    end,

    ["a login is the same with every value that the product's settings file shows as with none"] = function()
        local function requestsWith(settings)
            site.write("teamcentercoreiface.cfg", settings)
            local before = teamcenter.count()
            local tc = site.login()
            local compression = teamcenter.sessions()[1].compression
            tc:logout()
            return { compression, table.unpack(teamcenter.requests(), before + 1) }
        end
        local shown, count = site.read("setup/teamcentercoreiface.cfg"):gsub("\n;(%S)", "\n%1")
        assert(count > 0)
        check.equal(requestsWith(shown), requestsWith "")
    end,
}
