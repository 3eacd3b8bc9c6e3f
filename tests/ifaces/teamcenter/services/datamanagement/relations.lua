-- Relating objects, finding the related ones, and the walk along the "view" of revisions.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local login, named = site.datamanagement, site.named

local function form(dm, name)
    return dm:getObjectsByUID { teamcenter.addObject { type = "SampleForm", properties = { object_name = name } } }[1]
end

local function namesOf(proxies) return site.each(proxies, "getProperty", "object_name") end

-- "P" is an item and "P/A" one of its revisions.
local function uidOf(name)
    local id, revision = name:match "(%w+)/?(%w*)"
    if revision == "" then return teamcenter.find { type = "Item", properties = { item_id = id } }[1] end
    return teamcenter.find { type = "ItemRevision", properties = { item_id = id, item_revision_id = revision } }[1]
end

-- Gives a function that walks from "R/B" and names the revisions found.
local function structure(views)
    for id in ("RPQS"):gmatch "." do teamcenter.addItem { id = id, name = id, revisions = { "A", "B", "C" } } end
    for revision, view in pairs(views) do
        local uids = {}
        for name in view:gmatch "%S+" do uids[#uids + 1] = uidOf(name) end
        teamcenter.changeObject { uid = uidOf(revision), properties = { view = uids } }
    end
    local dm, tc = login()
    return function(recursive, rule)
        local root, names = site.proxy(tc.Stubs, uidOf "R/B"), {}
        for i, revision in ipairs(dm:getRelatedItemRevisionsFromView(root, recursive, rule)) do
            names[i] = revision:getProperty "item_id" .. "/" .. revision:getItemRevisionId()
        end
        return table.concat(names, " ")
    end, tc
end

site.run {
    ["related objects are found from both sides, once for each relation"] = function()
        local dm = login()
        local hub, first, second = form(dm, "hub"), form(dm, "first"), form(dm, "second")
        check.equal(dm:createRelation({ first, second }, hub, "IMAN_reference"), true)
        check.equal(teamcenter.request("createRelations").inputs[2].clientId, "createRelation(obj#: 1, user=alice)")
        check.equal(dm:createRelation({ first }, hub, "IMAN_specification"), true)
        check.equal(dm:createRelation({}, hub, "IMAN_reference"), true)

        local related = dm:getAllDirectSubObjects(hub, "PRIMARY")
        local names = namesOf(related)
        table.sort(names)
        check.equal(names, { "first", "first", "second" })
        check.equal(related[1]:getProxyTypeName(), "prx_TcModelObject")
        check.equal(namesOf(dm:getAllDirectSubObjects(second, "Secondary")), { "hub" })
        check.equal(dm:getAllDirectSubObjects(second, "primary"), {})
    end,

    ["another side is not asked for, and a partial error fails"] = function()
        local dm = login()
        local nut, invalid = dm:getItemById "000200", dm:getItemById "none"
        local before = teamcenter.count()
        check.equal(dm:getAllDirectSubObjects(nut, "both"), {})
        check.contains(check.fails(dm.getAllDirectSubObjects, dm, invalid, "primary"), "<object>")
        check.equal(teamcenter.count(), before)
        teamcenter.fault { operation = "expandGRMRelationsForSecondary", kind = "partial" }
        check.contains(check.fails(dm.getAllDirectSubObjects, dm, nut, "secondary").description,
            "getAllDirectSubObjects failed. (partial error(s) occured). ")
    end,

    ["only a workspace object takes relations"] = function()
        local dm, tc = login()
        local objects = { form(dm, "form") }
        check.contains(check.fails(dm.createRelation, dm, objects, tc:getLoggedInUser(), "IMAN_reference"),
            "dyn_cast ModelObject->WorkspaceObject failed")
        check.contains(check.fails(dm.createRelation, dm, objects, dm:getItemById "none", "IMAN_reference"),
            "<relateTo>")
        check.equal(teamcenter.count "createRelations", 0)
    end,

    ["a refused or a missing relation answers false"] = function()
        local dm, tc = login()
        local hub, objects = form(dm, "hub"), { form(dm, "first"), form(dm, "second") }
        local before = teamcenter.snapshot()
        check.equal(dm:createRelation(objects, hub, "NoSuchRelation"), false)
        check.contains(tc:getLastErrorText(), "NoSuchRelation")
        check.equal(teamcenter.snapshot(), before)
        teamcenter.fault { operation = "createRelations", kind = "fewer" }
        check.equal(dm:createRelation(objects, hub, "IMAN_reference"), false)
    end,

    ["relations can be made after the user's own object was reloaded or unloaded"] = function()
        local dm, tc = login()
        local hub = form(dm, "hub")
        for _, member in ipairs { "reloadObjects", "unloadObjects" } do
            dm[member](dm, { tc:getLoggedInUser() })
            check.equal(dm:createRelation({ form(dm, member) }, hub, "IMAN_reference"), true)
        end
    end,

    ["the rule picks the revision of an item, and leaves a revision as it is"] = function()
        local walk = structure { ["R/B"] = "P Q/A" }
        for rule, id in pairs { rev_parent = "B", REV_FIRST = "A", rev_latest = "C", Rev_Specific_A = "A" } do
            check.equal(walk(0, rule), "P/" .. id .. " Q/A")
        end
    end,

    ["only 1 walks on, depth first, and an item's first revision wins"] = function()
        local walk = structure { ["R/B"] = "P/A Q/B P/C", ["P/A"] = "Q/A", ["Q/B"] = "S/C" }
        check.equal({ walk(0, ""), walk(2, "") }, { "P/A Q/B", "P/A Q/B" })
        check.equal(walk(1, ""), "P/A Q/A S/C")
    end,

    ["the parent is the revision that refers to the item"] = function()
        check.equal(structure { ["R/B"] = "P/C", ["P/C"] = "Q" }(1, "rev_parent"), "P/C Q/C")
    end,

    ["a cycle ends the walk"] = function()
        local walk = structure { ["R/B"] = "P/A S/A", ["P/A"] = "P/A Q/A", ["Q/A"] = "R/B P/A" }
        check.equal(walk(1, ""), "P/A Q/A S/A")
    end,

    ["a revision is read once, however deep it lies and however often it is used"] = function()
        local depth, below = 8, {}
        for level = 1, depth do
            local pair = {}
            for i, id in ipairs { "L" .. level, "R" .. level } do
                teamcenter.addItem { id = id, name = id }
                pair[i] = uidOf(id .. "/A")
                teamcenter.changeObject { uid = pair[i], properties = { view = below } }
            end
            below = pair
        end
        local dm, tc = login()
        local root, parts = site.proxy(tc.Stubs, below[1]), 2 * (depth - 1)
        local before = teamcenter.count()
        check.equal(#dm:getRelatedItemRevisionsFromView(root, 1, ""), parts)
        check.equal(teamcenter.count() - before, 1 + 2 * parts)
    end,

    ["each failure of the walk is also the last error text"] = function()
        local walk, tc = structure { ["R/B"] = "P/A", ["P/A"] = "Q" }
        local function fails(rule, text)
            check.equal(check.fails(walk, 1, rule).description, text)
            check.equal(tc:getAndClearLastErrorText(), text)
        end
        fails("rev_newest", 'Unsupported value for parameter "subPartRevisonRule" : <rev_newest>. '
            .. 'Supported values are: {"rev_parent", "rev_latest", "rev_specific_X"} !')
        fails("", 'Item referenced in "view" but no valid <subPartRevisonRule> provided !')
        local noRevision = "Failed to retrieve the Teamcenter ItemRevision <A> from the Item <Q> !"
        fails("rev_specific_Z", noRevision)
        for _, uid in ipairs(teamcenter.object(uidOf "Q").revision_list) do teamcenter.removeObject(uid) end
        fails("rev_latest", noRevision)
        teamcenter.changeObject { uid = uidOf "P/A", properties = { view = { named("Folder", "Parts") } } }
        fails("", [[ItemRevision <P/A> references objects of unsupported type in it's "view" !]])
    end,

    ["a walk starts at a revision"] = function()
        local dm = login()
        check.contains(check.fails(dm.getRelatedItemRevisionsFromView, dm, dm:getItemById "000200", 0, ""),
            "failed (the passed object is not valid !)")
    end,
}
