-- The language codes of a context.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local function languages() return select(2, site.login()).LanguageInformationService end

site.run {
    ["every call asks the server and keeps its order"] = function()
        local service = languages()
        check.equal(service:getLanguageCodes "localizationLanguages", { "en_US", "de_DE", "fr_FR" })
        teamcenter.setLanguages { context = "localizationLanguages", codes = { "ja_JP" } }
        check.equal(service:getLanguageCodes "localizationLanguages", { "ja_JP" })
        check.equal(service:getLanguageCodes "", {})
    end,

    ["a partial error fails the call"] = function()
        local service = languages()
        teamcenter.fault { operation = "getLanguages", kind = "partial", text = "No dictionary", carriedOut = true }
        local problem = check.fails(service.getLanguageCodes, service, "localizationLanguages")
        check.equal(problem.source, "prx_Teamcenter_Services_Core_LanguageInformationService::getLanguageCodes")
        check.contains(problem.description, "<message=No dictionary>")
    end,
}
