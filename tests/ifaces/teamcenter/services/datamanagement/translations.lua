-- The values of properties in other languages.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local function nut()
    local dm = site.datamanagement()
    return dm, dm:getItemById "000200"
end

local function plain(value)
    if type(value) ~= "userdata" then return value end
    local entries = {}
    for key, item in pairs(value) do entries[math.type(key) and key + 1 or key] = plain(item) end
    return entries
end

local function german(changes)
    local definition = { name = "object_name", locale = "de_DE", values = array { "Mutter" } }
    for key, value in pairs(changes or {}) do definition[key] = value or nil end
    return dictionary(definition)
end

site.run {
    ["translations are written and read back by property and locale"] = function()
        local dm, item = nut()
        check.equal(dm:setLocalizedProperties(item, array {
            german(),
            german { locale = "fr_FR", values = { "Écrou" }, sequence_number = 3, status = "Draft",
                status_desc = "new" },
            german { name = "object_desc", values = array { "sechskantig" }, sequence_number = "2" },
            german { name = "object_desc", locale = "fr_FR", values = { "hexagonal" }, sequence_number = "" },
        }), 0)
        local asked = dictionary { object_name = array { "de_DE", "fr_FR" }, object_desc = { "de_DE", "fr_FR" } }
        local approved = { "Approved" }
        check.equal(plain(dm:getLocalizedProperties(item, asked)), {
            object_name = {
                de_DE = { values = { "Mutter" }, sequence_number = 0, status = approved, status_desc = {} },
                fr_FR = { values = { "Écrou" }, sequence_number = 3, status = { "Draft" }, status_desc = { "new" } },
            },
            object_desc = {
                de_DE = { values = { "sechskantig" }, sequence_number = 2, status = approved, status_desc = {} },
                fr_FR = { values = { "hexagonal" }, sequence_number = 0, status = approved, status_desc = {} },
            },
        })
    end,

    ["empty lists are sent"] = function()
        local dm, item = nut()
        check.equal(dm:setLocalizedProperties(item, array {}), 0)
        check.equal(plain(dm:getLocalizedProperties(item, dictionary {})), {})
        check.equal({ teamcenter.count "setLocalizedProperties", teamcenter.count "getLocalizedProperties" }, { 1, 1 })
    end,

    ["one bad definition keeps all from being sent"] = function()
        local dm, item = nut()
        local missing = " entry missing in property definition dictionary!"
        for _, case in ipairs {
            { german { locale = false, name = false }, '"locale"' .. missing },
            { "text", "The parameter <localizedPropsData[1]> is not a dictionary !" },
            { german { locale = "DE_de", name = false }, "The locale <DE_de> is not supported by Teamcenter!" },
            { german { name = false, values = false }, '"name"' .. missing },
            { german { values = false }, '"values"' .. missing },
            { german { values = "Mutter" }, "The parameter <localizedPropsData[1].values> is not a list !" },
            { german { values = { { "Mutter" } } }, "The parameter <localizedPropsData[1].values[0]> is not a text !" },
            { german { status = { "Draft" } }, "The parameter <localizedPropsData[1].status> is not a text !" },
        } do
            local raised = check.fails(dm.setLocalizedProperties, dm, item, array { german(), case[1] })
            check.equal(raised.description, case[2])
        end
        check.contains(check.fails(dm.setLocalizedProperties, dm, item, german()), "is not a list")
        check.contains(check.fails(dm.setLocalizedProperties, dm, dm:getItemById "none", array {}), "<object>")
        check.equal(teamcenter.count "setLocalizedProperties", 0)
    end,

    ["a question of the wrong shape is not sent"] = function()
        local dm, item = nut()
        check.contains(check.fails(dm.getLocalizedProperties, dm, item, dictionary { object_name = "de_DE" }),
            "<localizedPropsData.object_name> is not a list")
        check.contains(check.fails(dm.getLocalizedProperties, dm, dm:getItemById "none", dictionary {}), "<object>")
        check.equal(teamcenter.count "getLocalizedProperties", 0)
    end,

    ["partial errors fail the call"] = function()
        local dm, item = nut()
        local before = teamcenter.snapshot()
        local calls = { setLocalizedProperties = array { german() }, getLocalizedProperties = dictionary {} }
        for member, data in pairs(calls) do
            teamcenter.fault { operation = member, kind = "partial" }
            check.contains(check.fails(dm[member], dm, item, data).description, member .. " failed. (partial error")
        end
        check.equal(teamcenter.snapshot(), before)
    end,
}
