-- createItem and createForm.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local class = "prx_Teamcenter_Services_Core_DatamanagementService"

local function form(fields)
    fields.name, fields.type = "Data", "SampleForm"
    return dictionary(fields)
end

site.run {
    ["an item is created with its revision and extended attributes"] = function()
        local service = site.datamanagement()
        local item = service:createItem(dictionary {
            clientId = "c", ITEMID = 4711, name = "Gehäuse", type = "Item", revisionId = "C", uom = "kg",
            description = "cast", extAttrs = dictionary { ItemRevision = dictionary { object_desc = "first" } },
        })
        check.equal(teamcenter.request("createItems").inputs, { {
            clientId = "c", itemId = "4711", name = "Gehäuse", type = "Item", revisionId = "C", uom = "kg",
            description = "cast",
            extendedAttributes = { { key = "ItemRevision", attributes = { object_desc = "first" } } },
        } })
        check.equal(item:getProxyTypeName(), "prx_TcItem")
        check.equal(service:getItemById("4711"):getUID(), item:getUID())
        check.equal(item:getRevision("C"):getProperty "object_desc", "first")
    end,

    ["an id that is no text does not become one that the server picks"] = function()
        site.refuses("createItems", site.datamanagement().createItem, {
            { dictionary { itemId = { "4711" } }, "The parameter <itemId> is not a text !" },
            { dictionary { itemId = "4711", revisionId = dictionary {} }, "The parameter <revisionId> is not a text !" },
        })
    end,

    ["a form's attributes are one value, a list object or a plain list"] = function()
        local created = site.datamanagement():createForm(form {
            description = "measured",
            attributes = dictionary { intValue = 5, stringValues = array { "a", "b" }, doubleValues = { 1.5, 2.5 } },
        })
        check.equal(created:getProxyTypeName(), "prx_TcModelObject")
        local stored = teamcenter.object(created:getUID())
        check.equal({ stored.object_name, stored.object_desc }, { "Data", "measured" })
        check.equal({ stored.intValue, stored.stringValues, stored.doubleValues }, { 5, { "a", "b" }, { 1.5, 2.5 } })
        check.equal(teamcenter.request("createForms").inputs[1].save, true)
    end,

    ["a form is related only to a given parent"] = function()
        local service = site.datamanagement()
        local nut = service:getItemById "000200"
        for relation, fields in pairs {
            IMAN_reference = { ParentObject = nut },
            IMAN_manifestation = { ParentObject = nut, parentRelation = "IMAN_manifestation" },
        } do
            local created = service:createForm(form(fields))
            check.equal(teamcenter.object(nut:getUID())[relation], { created:getUID() })
        end
        service:createForm(form { parentRelation = "IMAN_manifestation" })
        check.equal(teamcenter.request("createForms").inputs[1].relationName, "")
    end,

    ["a dictionary with exact keys is refused"] = function()
        local service, tc = site.datamanagement()
        local before = teamcenter.count()
        for member, parameter in pairs {
            createItem = "itemProps", createForm = "formProps", createDataset = "createDatasetInput",
        } do
            local text = ("The CompareMode of the dictionary provided in parameter <%s> must be set to 1 !")
                :format(parameter)
            local raised = check.fails(service[member], create "scripting.dictionary")
            check.equal({ raised.source, raised.description, tc:getLastErrorText() },
                { class .. "::" .. member, text, text })
            check.contains(site.logOfFailure(40000, service[member], create "scripting.dictionary"),
                class .. "::" .. member .. " : <" .. parameter .. "> compareMode must be set to 1 !")
        end
        check.equal(teamcenter.count(), before)
    end,

    ["a form needs a name and a type"] = function()
        local service, tc = site.datamanagement()
        local text = "The parameters <name> and <type> are mandatory !"
        site.refuses("createForms", service.createForm,
            { { dictionary { name = "Data" }, text }, { dictionary { type = "SampleForm" }, text } })
        check.equal(tc:getLastErrorText(), text)
        check.contains(site.logOfFailure(40000, service.createForm, dictionary {}),
            "::createFrom : parameters <name> and <type> are mandatory !")
    end,

    ["values of the wrong shape are refused"] = function()
        local service = site.datamanagement()
        site.refuses("createItems", service.createItem, {
            { dictionary { extAttrs = "x" }, "The parameter <extAttrs> is not a dictionary !" },
            {
                dictionary { extAttrs = dictionary { Item = array { "a" } } },
                "The parameter <extAttrs.Item> is not a dictionary !",
            },
            { dictionary { extAttrs = dictionary { Item = dictionary { a = array { 1 } } } },
                "The parameter <extAttrs.Item.a> is not a text !" },
        })
        local noObject = "The parameter <ParentObject> is not a valid Teamcenter object !"
        site.refuses("createForms", service.createForm, {
            { form { attributes = array { "a" } }, "The parameter <attributes> is not a dictionary !" },
            { form { attributes = dictionary { a = dictionary { b = 1 } } }, "The parameter <attributes.a> is not a text !" },
            { form { attributes = dictionary { a = { { 1 } } } }, "The parameter <attributes.a[0]> is not a text !" },
            { form { ParentObject = dictionary {} }, noObject },
            { form { ParentObject = service:getItemById "none" }, noObject },
        })
    end,

    ["what the server refuses or leaves unanswered fails"] = function()
        local service, tc = site.datamanagement()
        for _, case in ipairs {
            { "createItem", "createItems", dictionary { name = "Cover", type = "Item" } },
            { "createForm", "createForms", form {} },
        } do
            local member, operation, input = table.unpack(case)
            teamcenter.fault { operation = operation, kind = "partial", text = "No licence" }
            check.contains(site.failsWithoutChange(service[member], input).description,
                member .. " failed. (partial error(s) occured). ")
            check.contains(tc:getLastErrorText(), "No licence")

            for _, field in ipairs { "output", member == "createItem" and "item" or "form" } do
                teamcenter.fault { operation = operation, kind = "none", field = field }
                check.equal(check.fails(service[member], input).description, member .. " failed. (empty response) !")
            end
        end
    end,
}
