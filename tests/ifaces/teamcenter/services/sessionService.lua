-- What scripts read and write through the Session service, and the property policy of a login.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local function session() return select(2, site.login()).SessionService end

-- The modifier, and the properties by type.
local function policyFor(settings)
    site.settings { DLLSETTINGS = settings }
    site.login()
    local policy, types, count = teamcenter.request("installPolicy").policy, {}, 0
    check.equal(#policy.types, 61)
    for _, entry in ipairs(policy.types) do
        if #entry.properties > 0 then types[entry.name] = entry.properties end
        count = count + #entry.properties
    end
    return policy.modifiers.POLICY_MODIFIER_WITH_PROPERTIES, types, count
end

site.run {
    ["preferences come by scope, with their values in order"] = function()
        teamcenter.setPreference { scope = "site", name = "Nothing", values = {} }
        local stub = session()
        check.equal(stub:getPreferenceValues("site", "ExportFormats"), { "STEP", "JT", "PDF" })
        check.equal(stub:getPreferenceValues("site", "Nothing"), {})
        local problem = check.fails(stub.getPreferenceValues, stub, "site", "Units")
        check.equal({ problem.source, problem.description }, { "prx_Teamcenter_Services_Core_SessionService::getPreferences",
            "getPreferences-ServiceRequest failed (preference not contained in PreferencesResponse) !" })

        teamcenter.fault { operation = "getPreferences", kind = "service" }
        check.equal(check.fails(stub.getPreferenceValues, stub, "user", "Units").description,
            "getPreferences-Service-Request failed. (ServiceException) !")
    end,

    ["the available services"] = function()
        local stub = session()
        for _, services in ipairs { { "Core", "Cad" }, {} } do
            teamcenter.fault { operation = "availableServices", kind = "answer", value = services }
            check.equal(stub:getAvailableServices(), services)
        end
    end,

    ["the session information has its keys in order, integers for switches and proxies of fixed classes"] = function()
        local stub = session()
        for _, info in ipairs { stub:getTcSessionInfo(), stub:getTcSessionInfo "ignored" } do
            local entries = {}
            for key, value in pairs(info) do
                local isProxy = type(value) == "userdata" and pcall(value.isValid, value)
                entries[#entries + 1] = key .. ":" .. (isProxy and value:getProxyTypeName():sub(7) or math.type(value) or type(value))
            end
            check.equal(table.concat(entries, " "), "admJournaling:integer appJournaling:integer bypass:integer \z
                extraInfo:userdata group:Group isInV7Mode:integer isPartBOMUsageEnabled:integer \z
                isSubscriptionMgrEnabled:integer journaling:integer moduleNumber:integer privileged:integer \z
                project:ModelObject role:ModelObject secJournaling:integer serverVersion:string site:ModelObject \z
                tcVolume:ModelObject textInfos:userdata transientVolRootDir:string user:User workContext:ModelObject")
            check.equal(info:Item("extraInfo"):Item "TcServerEncoding", "UTF-8")
            check.equal({ info:Item("group"):getProperty "name", info:Item("role"):getProperty "role_name" }, { "Engineering", "Designer" })
        end
    end,

    ["each switch of the session information stands under its own key"] = function()
        local stub = session()
        local switches = { "admJournaling", "appJournaling", "bypass", "isInV7Mode", "isPartBOMUsageEnabled",
            "isSubscriptionMgrEnabled", "journaling", "privileged", "secJournaling" }
        for _, on in ipairs(switches) do
            teamcenter.fault { operation = "sessionInfo", kind = "answer", value = { [on] = true } }
            local info = stub:getTcSessionInfo()
            for _, key in ipairs(switches) do check.equal({ key, info:Item(key) }, { key, key == on and 1 or 0 }) end
        end
    end,

    ["a text information stands under its second text"] = function()
        local stub = session()
        teamcenter.fault { operation = "sessionInfo", kind = "answer", field = "textInfos", value = { { first = "A", second = "B" } } }
        check.equal(stub:getTcSessionInfo():Item("textInfos"):Item "B", "A")
    end,

    ["session state is sent as texts in the order of the keys"] = function()
        local stub, state = session(), dictionary {}
        check.equal(stub:setUserSessionState(state), true)
        state:Add("locale", "de_DE")
        state:Add("bypassFlag", 0)
        state:Add("project", nil)
        check.equal(stub:setUserSessionState(state), true)
        check.equal(teamcenter.request("setUserSessionState").pairs,
            { { name = "locale", value = "de_DE" }, { name = "bypassFlag", value = "0" }, { name = "project", value = "" } })
    end,

    ["session state of the wrong shape is refused"] = function()
        site.refuses("setUserSessionState", session().setUserSessionState, {
            { array { "locale" }, "The parameter <data> is not a dictionary !" },
            { dictionary { locale = { "de_DE" } }, "The parameter <data.locale> is not a text !" },
        })
    end,

    ["the memberships of the user, and that of the session"] = function()
        local tc = create "iface.teamcenter"
        tc:connect("alice", "wonderland", "Quality", "Reviewer", "", site.host)
        local all, current = tc.Stubs.SessionService:getGroupMembership(), tc.Stubs.SessionService:getSessionGroupMember()
        check.equal({ #all, all[1]:getProxyTypeName(), current:getProxyTypeName() }, { 2, "prx_TcModelObject", "prx_TcModelObject" })
        check.equal(current:getUID(), all[2]:getUID())
    end,

    ["a partial error fails the call"] = function()
        local stub = session()
        for operation, call in pairs {
            getPreferences = { "getPreferenceValues", "user", "Units", name = "getPreferences" },
            sessionInfo = { "getTcSessionInfo" },
            setUserSessionState = { "setUserSessionState", dictionary {} },
            groupMembership = { "getGroupMembership" },
            sessionGroupMember = { "getSessionGroupMember" },
        } do
            teamcenter.fault { operation = operation, kind = "partial", carriedOut = true }
            check.contains(check.fails(stub[call[1]], stub, table.unpack(call, 2)).description,
                (call.name or call[1]) .. " failed. (partial error(s) occured). ")
        end
    end,

    ["the default policy brings only the ids"] = function()
        local modifier, types = policyFor {}
        check.equal(modifier, true)
        check.equal(types, { Item = { "item_id" }, ItemRevision = { "item_revision_id", "items_tag" }, ImanQuery = { "query_name" } })
    end,

    ["the switches of the policy are on for anything but 0"] = function()
        local modifier, types, count = policyFor { full_object_property_policy = "no", policy_modifier_with_properties = "0" }
        check.equal({ modifier, types.Role, count }, { false, { "description", "role_name" }, 444 })
        modifier, types, count = policyFor { full_object_property_policy = "0", policy_modifier_with_properties = "no" }
        check.equal({ modifier, count }, { true, 4 })
    end,
}
