-- Texts on their way to the server and back, in the encoding that a login agrees on.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local function loginWith(encoding, ...)
    teamcenter.addServer { host = site.host, encoding = encoding }
    return site.login(...)
end

local function announced()
    local sessions = teamcenter.sessions()
    return sessions[#sessions].options["24"]
end

-- Writes the text into an item, and gives what the server holds and what comes back.
local function roundTrip(stubs, text)
    local item = stubs.DatamanagementService:getItemById "000100"
    item:setProperty("object_desc", text)
    return { teamcenter.object(item:getUID()).object_desc, item:getProperty "object_desc" }
end

site.run {
    ["texts survive in every encoding that holds them, and are refused by the others"] = function()
        for _, case in ipairs {
            { "UTF-8", "Größe € Болт 表示 😀", "cut\0off" },
            { "cp1252", "Größe €", "Болт" },
            { "ISO8859_1", "Größe", "€" },
            { "ISO-8859-15", "Größe €", "¤" },
            { "windows-1251", "Болт", "ö" },
            { "Shift_JIS", "ボルト表\\示", "😀" },
            { "GBK", "螺栓", "😀" },
        } do
            local encoding, text, foreign = table.unpack(case)
            local tc, stubs = loginWith(encoding)
            check.equal(announced(), encoding:upper())
            check.equal(roundTrip(stubs, text), { text, text })
            if foreign then
                local refusal = "A text cannot be written in the Teamcenter encoding <" .. encoding:upper() .. "> !"
                check.equal({ roundTrip(stubs, foreign), tc:getLastErrorText() }, { { text, text }, refusal })
                check.equal(check.fails(stubs.SessionService.getPreferenceValues, stubs.SessionService, "site", foreign).description, refusal)
            end
        end
    end,

    ["aliases translate the server's name"] = function()
        for _, case in ipairs {
            { "ISO8859_1,cp1252;AL32UTF8,utf-8", "al32utf8", "UTF-8" },
            { "MS1251,;MS1251,cp1251;MS1251,cp1252", "MS1251", "CP1251" },
            { "A,cp1250,cp1252", "A", "CP1250" },
            { ";,;latin,cp1252;", "latin1", "LATIN1" },
        } do
            site.settings { DLLSETTINGS = { encoding_aliases = case[1] } }
            loginWith(case[2])
            check.equal(announced(), case[3])
        end
    end,

    ["the encoding stays when one is configured or the server names none"] = function()
        loginWith "cp1251"
        loginWith ""
        check.equal(announced(), "CP1251")
        site.settings { DLLSETTINGS = { string_encoding = "cp1251" } }
        local _, stubs = loginWith "UTF-8"
        check.equal({ announced(), roundTrip(stubs, "Болт") }, { "CP1251", { "Болт", "Болт" } })
    end,

    ["an unknown encoding fails this login and not the next"] = function()
        check.contains(check.fails(loginWith, "Klingon").description, "encoding <KLINGON> is unknown")
        check.equal(#teamcenter.sessions(), 0)
        loginWith "UTF-8"
    end,

    ["a login to another server does not garble the texts of the first"] = function()
        local _, western = loginWith "cp1252"
        teamcenter.addServer { host = "http://other.example", encoding = "UTF-8" }
        local other = create "iface.teamcenter"
        other:connect("bob", "builder", "", "", "", "http://other.example")
        check.equal(roundTrip(western, "Größe"), { "Größe", "Größe" })
    end,

    ["a password with umlauts still opens a lost session after the encoding has changed"] = function()
        teamcenter.addUser { id = "jürgen", password = "Schlüssel", group = "Büro", role = "Prüfer" }
        loginWith "cp1252"
        local tc, stubs = loginWith("UTF-8", "jürgen", "Schlüssel")
        teamcenter.fault { operation = "availableServices", kind = "lostSession" }
        stubs.SessionService:getAvailableServices()
        check.equal(tc:getLoggedInUser():getProperty "user_id", "jürgen")
    end,

    ["a user with umlauts signs on again to a server that does not speak UTF-8"] = function()
        teamcenter.addServer { host = site.host, encoding = "cp1252" }
        teamcenter.addUser { id = "jürgen", password = "", group = "Büro", role = "Prüfer" }
        teamcenter.addSignOn { url = "https://sso.example", appId = "PLM", user = "jürgen", token = "t" }
        local tc = create "iface.teamcenter"
        tc:connectSSO("https://sso.example", "PLM", "Büro", "", "", site.host)
        teamcenter.fault { operation = "availableServices", kind = "lostSession" }
        tc.Stubs.SessionService:getAvailableServices()
        check.equal(teamcenter.count "loginSSO", 2)
    end,
}
