-- Reading and writing the properties of an object through its proxy.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local function formWith(properties)
    local _, stubs = site.login()
    local uid = teamcenter.addObject { type = "SampleForm", properties = properties }
    return site.proxy(stubs, uid), uid
end

local function read(proxy, name, type)
    local valid = ref(7)
    return { proxy:getPropertyByType(name, type, valid), valid.value }
end

site.run {
    ["every type of property is read"] = function()
        local form = formWith {
            stringValue = "Größe Ω", intValue = -70000, boolValue = false, doubleValue = 0.1, floatValue = 1.5,
            shortValue = -3, dateValue = "2040-01-01T00:00:00Z", stringValues = { "b", "a" },
            doubleValues = { 1.0, 2.5 }, intValues = { 1, 2 },
        }
        for _, case in ipairs {
            { "stringValue", "STRING", "Größe Ω" },
            { "intValue", "int", -70000 },
            { "boolValue", "bool", "false" },
            { "doubleValue", "double", 0.1 },
            { "floatValue", "float", 1.5 },
            { "shortValue", "short", -3 },
            { "dateValue", "DateTime", "2040-01-01T00:00:00Z" },
            { "dateValue", "Timestamp", "2208988800" },
            { "stringValues", "StringVector", { "b", "a" } },
            { "doubleValues", "DoubleVector", { 1.0, 2.5 } },
            { "objectValues", "ModelObjectVector", {} },
            { "intValue", "ToString", "-70000" },
            { "intValues", "ToStringArray", { "1", "2" } },
        } do
            local name, type, value = table.unpack(case)
            check.equal(read(form, name, type), { value, 1 })
            check.equal(form:getPropertyByType(name, type), value)
        end
    end,

    ["references arrive in their classes"] = function()
        local item, folder = teamcenter.addObject { type = "Item" }, teamcenter.addObject { type = "Folder" }
        local form = formWith { objectValue = item, objectValues = { folder, item } }
        check.equal(form:getPropertyByType("objectValue", "ModelObject"):getProxyTypeName(), "prx_TcItem")
        check.equal(site.each(form:getPropertyByType("objectValues", "ModelObjectVector"), "getProxyTypeName"),
            { "prx_TcFolder", "prx_TcItem" })
    end,

    ["every read asks the server"] = function()
        local form, uid = formWith { stringValue = "old" }
        check.equal(form:getProperty "stringValue", "old")
        teamcenter.changeObject { uid = uid, properties = { stringValue = "new" } }
        check.equal(form:getProperty "stringValue", "new")
    end,

    ["what is not set, or is of another type, is no error"] = function()
        local form = formWith { intValue = 5 }
        check.equal(read(form, "stringValue", "string"), { 0, 0 })
        check.equal(read(form, "objectValue", "ModelObject"), { 0, 0 })
        check.equal(read(form, "intValue", "double"), { 0, 0 })
        check.equal({ form:getProperty "stringValue", form:getProperty "intValue" }, { "", "" })
        check.contains(site.logOf(40000, form.getProperty, "intValue"), "<TypeName=SampleForm PropertyName=intValue>")
    end,

    ["an unknown type, a property that is not loaded and a failed request are errors"] = function()
        local form = formWith {}
        local problem = check.fails(form.getPropertyByType, "intValue", "integer")
        check.equal({ problem.source, problem.description },
            { "prx_TcClassProxyBase::getPropertyByType", 'Parameter <propertyType> has illegal value: "integer" !' })
        check.contains(check.fails(form.getPropertyByType, "intValue", "int", 0), "type mismatch on parameter 3")

        for source, call in pairs {
            getPropertyByType = function() form:getPropertyByType("intValue", "int") end,
            getPropertyByTypeInternalHelper = function() form:getProperty "stringValue" end,
        } do
            teamcenter.fault { operation = "getProperties", kind = "notLoaded", text = "absent" }
            problem = check.fails(call)
            check.equal({ problem.source, problem.description }, { "prx_TcClassProxyBase::" .. source,
                "GetPropertyByObject on prx_teamcenter_Services_Core_DatamanagementService failed " ..
                "(NotLoadedException : absent) !" })

            teamcenter.fault { operation = "getProperties", kind = "partial", text = "denied" }
            check.contains(check.fails(call).description, "denied")
        end
    end,

    ["a text that the encoding cannot hold does not pass for an empty one"] = function()
        local form = formWith { stringValue = "Größe" }
        -- The encoding is the module's, so a later login changes it for the earlier one too.
        teamcenter.addServer { host = "http://ascii.example/tc", encoding = "US-ASCII" }
        create("iface.teamcenter"):connect("bob", "builder", "", "", "", "http://ascii.example/tc")
        check.contains(check.fails(form.getProperty, "stringValue"), "US-ASCII")
    end,

    ["an inaccessible element is left out, unless the settings forbid it"] = function()
        local item = teamcenter.addObject { type = "Item" }
        local form = formWith { objectValues = { item, teamcenter.addObject { type = "Item", inaccessible = true } } }
        check.equal(site.each(form:getPropertyByType("objectValues", "ModelObjectVector"), "getUID"), { item })
        check.contains(site.logOf(40000, read, form, "objectValues", "ModelObjectVector"),
            "Exception when accessing element # 1 in a ModelObjectVector")
        site.settings { DLLSETTINGS = { ignore_inaccessible_model_object_errors = "0" } }
        check.equal(read(form, "objectValues", "ModelObjectVector"), { 0, 0 })
    end,

    ["single values and lists are written"] = function()
        local form, uid = formWith { intValues = { 1 } }
        check.equal(form:setProperty("stringValue", "Größe"), true)
        check.equal(form:setMultiValuedProperty("stringValues", { "c", 1, "a" }), true)
        check.equal(form:setMultiValuedProperty("intValues", {}), true)
        local stored = teamcenter.object(uid)
        check.equal({ stored.stringValue, stored.stringValues, stored.intValues }, { "Größe", { "c", "1", "a" }, {} })
    end,

    ["a proxy still has what came with its object after a write"] = function()
        local _, stubs = site.login()
        local item = stubs.DatamanagementService:getItemById "000100"
        check.equal(item:setProperty("object_name", "Screw"), true)
        check.equal({ item:getItemId(), item:getProperty "object_name" }, { "000100", "Screw" })
    end,

    ["a write that fails, or has a value that is no text, is false and changes nothing"] = function()
        local form = formWith { stringValue = "kept", stringValues = { "kept" } }
        local before = teamcenter.snapshot()
        check.equal(form:setMultiValuedProperty("stringValues", { "a", { "b" } }), false)
        teamcenter.fault { operation = "setProperties", kind = "partial" }
        check.equal(form:setProperty("stringValue", "lost"), false)
        check.equal(teamcenter.snapshot(), before)
    end,

    ["the supported properties come in the order of their names"] = function()
        local _, stubs = site.login()
        for name, case in pairs { Pair = { { b = "int", a = "int" }, "{a, b}" }, Bare = { {}, "{ }" } } do
            teamcenter.addType { name = name, properties = case[1] }
            check.equal(site.proxy(stubs, teamcenter.addObject { type = name }):getSupportedProperties(), case[2])
        end
    end,
}
