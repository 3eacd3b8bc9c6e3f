-- Writing the children of an assembly and reading them back.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local class = "prx_Teamcenter_Services_Cad_StructuremanagementService"

local tc, service, bolt, nut, fastener
local function login()
    local stubs
    tc, stubs = site.login()
    service = stubs.CadStructuremanagementService
    local data = stubs.DatamanagementService
    bolt, nut = data:getItemById "000100", data:getItemById "000200"
    fastener = data:getItemById("000300"):getRevision "A"
end

-- Replaces the Fastener's children.
local function write(children, parent, preferences)
    parent = parent or {}
    parent.parent, parent.complete = parent.parent or fastener, parent.complete or true
    local records = array {}
    for _, child in ipairs(children) do records:Add(type(child) == "table" and dictionary(child) or child) end
    return service:createOrUpdateRelativeStructure(dictionary(parent), records, dictionary(preferences or {}))
end

local function writeParts(parts, precise)
    local children = {}
    for i, part in ipairs(parts) do children[i] = { clientId = i, cadOccId = i, child = part } end
    return write(children, { precise = precise })
end

local function sent() return teamcenter.request("createOrUpdateRelativeStructure").inputs[1] end

-- Items as "000100", revisions as "000100/A".
local function read(keepMultiOccurrences)
    local names = {}
    for i, part in ipairs(service:getReferencedParts(fastener, keepMultiOccurrences)) do
        local isItem = part:getProxyTypeName() == "prx_TcItem"
        names[i] = isItem and part:getItemId() or part:getItem():getItemId() .. "/" .. part:getItemRevisionId()
    end
    return names
end

site.run {
    ["what is written is read back, a repeated part at its first line"] = function()
        login()
        local boltA, boltB, nutA = bolt:getRevision "A", bolt:getRevision "B", nut:getRevision "A"
        writeParts({ nutA, boltA, nutA, boltB }, false)
        check.equal(read(true), { "000200", "000100", "000200", "000100" })
        check.equal(read(false), { "000200", "000100" })
        writeParts({ nutA, boltA, nutA, boltB }, true)
        check.equal(read(true), { "000200/A", "000100/A", "000200/A", "000100/B" })
        check.equal(read(false), { "000200/A", "000100/A", "000100/B" })
        check.equal(#writeParts({}, false), 0)
        check.equal(read(true), {})
    end,

    ["the result has an occurrence for each client id"] = function()
        login()
        local result = write {
            { clientId = "Head", child = bolt }, { child = nut }, { clientId = "HEAD", child = nut },
        }
        check.equal(#sent().children, 3)
        check.equal(#result, 1)
        check.equal(result:Item("head"):getProxyTypeName(), "prx_TcModelObject")
        check.equal(teamcenter.object(result:Item("head"):getUID()).child_item, bolt:getUID())

        teamcenter.fault { operation = "createOrUpdateRelativeStructure", kind = "foreignId" }
        check.equal(write({ { clientId = "Head", child = bolt } }):Item("Head"):isValid(), false)
    end,

    ["every key reaches its field, and one that is left out is empty or false"] = function()
        login()
        local date = create "korahost.date"
        date.AsIsoString = "2024-02-29T13:05:07"
        local preferences = { overwriteForLastModDate = true, continueOnError = true, bomViewTypeName = "view",
            cadOccIdAttrName = "attribute", objectTypes = { "Item", "Teil" } }

        teamcenter.fault { operation = "createOrUpdateRelativeStructure", kind = "partial", times = 2 }
        check.fails(write, { { cadOccId = "o", child = bolt, clientId = "c", asRequired = true,
            attributes = dictionary { quantity = 2 }, occNotes = dictionary { note = "fest ä" },
            occTransform = array { 1, 0.1, -2.5 } }, {},
        }, { bomViewTypeName = "cad", changeContext = nut, clientId = "p", LASTMODIFIEDOFBVR = date, precise = true,
            supportingClassAttrs = array {
                dictionary { topLineAttrThatRefersToObject = "top", attributes = dictionary { one = "a" } },
                dictionary { attributes = dictionary { listObject = array { "a", "b" } } },
                dictionary { attributes = dictionary { plainList = { "a", "b" } } },
            } }, preferences)
        check.equal(teamcenter.request("createOrUpdateRelativeStructure").preferences, preferences)
        check.equal(sent().parent, { clientId = "p", complete = true, bomViewTypeName = "cad", precise = true,
            parent = fastener:getUID(), changeContext = nut:getUID(), lastModifiedofBVR = "2024-02-29T13:05:07Z",
            supportingClassAttrs = {
                { topLineAttrThatRefersToObject = "top", attributes = { { name = "one", values = { "a" } } } },
                { topLineAttrThatRefersToObject = "", attributes = { { name = "listObject", values = { "a", "b" } } } },
                { topLineAttrThatRefersToObject = "", attributes = { { name = "plainList", values = { "a", "b" } } } },
            } })
        check.equal(sent().children, {
            { clientId = "c", cadOccId = "o", child = bolt:getUID(), occurrence = { asRequired = true,
                attributes = { { name = "quantity", value = "2" } }, occTransform = { 1.0, 0.1, -2.5 },
                occNotes = { { name = "note", value = "fest ä" } } } },
            { clientId = "", cadOccId = "",
                occurrence = { asRequired = false, attributes = {}, occTransform = {}, occNotes = {} } },
        })

        check.fails(service.createOrUpdateRelativeStructure, service, dictionary {}, array {}, dictionary {})
        check.equal({ sent().parent.complete, sent().parent.precise }, { false, false })
        check.equal(teamcenter.request("createOrUpdateRelativeStructure").preferences, {
            overwriteForLastModDate = false, continueOnError = false, bomViewTypeName = "",
            cadOccIdAttrName = "", objectTypes = {} })
    end,

    ["parent and preferences must ignore the case of their keys"] = function()
        login()
        local exact = create "scripting.dictionary"
        for _, case in ipairs { { exact, dictionary {} }, { dictionary {}, exact } } do
            local problem = check.fails(service.createOrUpdateRelativeStructure, service, case[1], array {}, case[2])
            check.equal(problem.source, class .. "::createOrUpdateRelativeStructure")
            check.equal(problem.description, "The CompareMode of the provided dictionaries must be set to 1 !")
            check.equal(tc:getAndClearLastErrorText(), "The CompareMode of the provided dictionary must be set to 1 !")
        end
    end,

    ["a value of the wrong shape does not empty the structure"] = function()
        login()
        for named, arguments in pairs {
            ["<parent>"] = { {}, { parent = "000300" } },
            ["<precise>"] = { {}, { precise = { true } } },
            ["<childInfo[0]>"] = { { bolt } },
            ["<childInfo[0].child>"] = { { { child = "000100" } } },
            ["<childInfo[0].occTransform[1]>"] = { { { child = bolt, occTransform = array { 1, "one" } } } },
            ["<childInfo[0].occNotes.note>"] = { { { child = bolt, occNotes = dictionary { note = array { "a" } } } } },
            ["<objectTypes[1]>"] = { {}, {}, { objectTypes = { "Item", array {} } } },
            ["<objectTypes>"] = { {}, {}, { objectTypes = "Item" } },
        } do
            check.contains(check.fails(write, table.unpack(arguments)).description, named)
        end
        check.equal(teamcenter.count "createOrUpdateRelativeStructure", 0)
    end,

    ["a structure that the server refuses stays as it was"] = function()
        login()
        teamcenter.fault { operation = "createOrUpdateRelativeStructure", kind = "partial", text = "Checked out" }
        check.contains(site.failsWithoutChange(writeParts, { nut }, false).description, "<message=Checked out>")
    end,

    ["a line that cannot be read fails the call unless the settings skip it"] = function()
        login()
        writeParts({ nut, bolt, nut }, false)
        teamcenter.addItem { id = "000100", name = "A second item of that id" }
        local message = "Exception on accessing BOM line #1 of ItemRevision <000300/A>"
            .. " - assuming unsupported object type or access violation!"
        for _, setting in ipairs { {}, { ignore_inaccessible_bom_entry_errors = "true" } } do
            site.settings { DLLSETTINGS = setting }
            local problem = check.fails(read, true)
            check.equal({ problem.source, problem.description }, { class .. "::getReferencedParts", message })
        end
        check.equal(tc:getLastErrorText(), "")

        site.settings { DLLSETTINGS = { ignore_inaccessible_bom_entry_errors = "1" } }
        check.equal(read(true), { "000200", "000200" })
        check.contains(site.logOf(40000, read, true), message)
    end,

    ["the setting covers the requests for a line, but not those for the top line"] = function()
        login()
        site.settings { DLLSETTINGS = { ignore_inaccessible_bom_entry_errors = "1" } }
        teamcenter.fault { operation = "getProperties", kind = "partial", call = 2, text = "No access" }
        check.contains(check.fails(read, true).description, "<message=No access>")
        teamcenter.fault { operation = "getProperties", kind = "foreign", call = 3 }
        check.equal(read(true), { "000200", "000200" })
    end,

    ["each root line is a new one and stays readable"] = function()
        login()
        local first, second = service:getRootBOMLine(fastener), service:getRootBOMLine(fastener)
        check.equal(first:getUID() == second:getUID(), false)
        check.equal(first:getProxyTypeName(), "prx_TcModelObject")
        check.equal(first:getProperty "bl_item_item_id", "000300")
    end,

    ["an answer without a structure fails, with its cause if it has one"] = function()
        login()
        for _, open in ipairs { function() service:getRootBOMLine(fastener) end, function() read(true) end } do
            teamcenter.fault { operation = "openStructure", kind = "none" }
            check.contains(check.fails(open).description, "(empty response)")
            teamcenter.fault { operation = "openStructure", kind = "partial", text = "No view" }
            check.contains(check.fails(open).description, "<message=No view>")
            teamcenter.fault { operation = "openStructure", kind = "partial", carriedOut = true }
            open()
        end
        check.fails(service.getRootBOMLine, service, bolt)
    end,
}
