-- createObjects and its groups of typed properties.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local function object(type, groups)
    local data = dictionary { TeamcenterObjectType = type }
    for group, properties in pairs(groups or {}) do data:Add(group, dictionary(properties)) end
    return data
end

site.run {
    ["every group is sent in its own type"] = function()
        local service = site.datamanagement()
        local nut, bolt = service:getItemById "000200", service:getItemById "000100"
        local created = service:createObjects { object("SampleForm", {
            StringProps = { object_name = "Maße", stringValue = 7 },
            StringArrayProps = { stringValues = array { "a", 2 } },
            DoubleProps = { doubleValue = 0.1 }, DoubleArrayProps = { doubleValues = { 1.5, "2.5" } },
            FloatProps = { floatValue = 0.5 }, FloatArrayProps = { floatValues = array { 1 + 2 ^ -30 } },
            IntProps = { intValue = "12" }, IntArrayProps = { intValues = array {} },
            BoolProps = { boolValue = 1 }, BoolArrayProps = { boolValues = array { true, "false" } },
            DateProps = { dateValue = "2024-02-29T13:05:00Z" },
            DateArrayProps = { dateValues = array { "2040-01-01" } },
            TagProps = { objectValue = nut }, TagArrayProps = { objectValues = array { bolt, nut } },
        }) }
        check.equal(teamcenter.request("createObjects").inputs[1].description, {
            typeName = "SampleForm", otherProps = {},
            stringProps = { object_name = "Maße", stringValue = "7" },
            stringArrayProps = { stringValues = { "a", "2" } },
            doubleProps = { doubleValue = 0.1 }, doubleArrayProps = { doubleValues = { 1.5, 2.5 } },
            floatProps = { floatValue = 0.5 }, floatArrayProps = { floatValues = { 1.0 } },
            intProps = { intValue = 12 }, intArrayProps = { intValues = {} },
            boolProps = { boolValue = true }, boolArrayProps = { boolValues = { true, false } },
            dateProps = { dateValue = "2024-02-29T13:05:00Z" },
            dateArrayProps = { dateValues = { "2040-01-01T00:00:00Z" } },
            tagProps = { objectValue = nut:getUID() },
            tagArrayProps = { objectValues = { bolt:getUID(), nut:getUID() } },
        })
        check.equal(created[1]:getProperty "object_name", "Maße")
    end,

    ["the objects of all entries come back in their order"] = function()
        local service = site.datamanagement()
        local named = { StringProps = { object_name = "New" } }
        local found = {}
        for i, created in ipairs(service:createObjects { object("Item", named), object("Folder", named) }) do
            check.equal(created:getProxyTypeName(), "prx_TcModelObject")
            found[i] = created:getTypeName()
        end
        check.equal(found, { "Item", "ItemRevision", "Folder" })
        local inputs = teamcenter.request("createObjects").inputs
        check.equal({ inputs[1].clientId, inputs[2].clientId }, { "0", "1" })

        check.equal(service:createObjects {}, {})
        check.equal(teamcenter.count "createObjects", 2)
    end,

    ["a proxy without an object is the empty reference"] = function()
        local service = site.datamanagement()
        local created = service:createObjects {
            object("SampleForm", { TagProps = { objectValue = service:getItemById "none" } }),
        }
        check.equal(teamcenter.object(created[1]:getUID()).objectValue, nil)
    end,

    ["one element that cannot be converted keeps all from being sent"] = function()
        local function wrong(group, value, kind, element)
            return { object("SampleForm", { [group] = { p = value } }),
                ("The parameter <dataArray[1].%s.p%s> is not %s !"):format(group, element or "", kind) }
        end
        local service = site.datamanagement()
        site.refuses("createObjects", function(data) service:createObjects { object "Folder", data } end, {
            { dictionary {}, "No value for mandatory parameter <TeamcenterObjectType>!" },
            { "Folder", "The parameter <dataArray[1]> is not a dictionary !" },
            {
                dictionary { TeamcenterObjectType = "Folder", IntProps = 5 },
                "The parameter <dataArray[1].IntProps> is not a dictionary !",
            },
            wrong("IntProps", "many", "an integer"),
            wrong("IntProps", 1 << 40, "an integer"),
            wrong("IntArrayProps", 5, "a list"),
            wrong("BoolArrayProps", array { true, "perhaps" }, "a boolean", "[1]"),
            wrong("DoubleProps", "1,5", "a number"),
            wrong("FloatProps", 1e39, "a single-precision number"),
            wrong("DateProps", "2023-02-29", "a date"),
            wrong("StringProps", array { "a" }, "a text"),
            wrong("TagProps", "uid", "a valid Teamcenter object"),
            wrong("TagArrayProps", array { dictionary {} }, "a valid Teamcenter object", "[0]"),
        })
    end,

    ["what the server refuses fails"] = function()
        local service = site.datamanagement()
        check.contains(site.failsWithoutChange(service.createObjects, { object "NoSuchType" }).description,
            "createObjects failed. (partial error(s) occured). ")
    end,

    ["an answer with fewer entries than inputs fails"] = function()
        local service = site.datamanagement()
        local folder = dictionary { TeamcenterObjectType = "Folder", StringProps = dictionary { object_name = "New" } }
        teamcenter.fault { operation = "createObjects", kind = "fewer" }
        check.equal(check.fails(service.createObjects, { folder, folder }).description,
            "createObjects failed. (empty response) !")
    end,
}
