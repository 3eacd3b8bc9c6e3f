-- The items and subfolders of a folder, and of the tree below it.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local function item(id) return teamcenter.addObject { type = "Item", properties = { item_id = id } } end

local function folder(...) return teamcenter.addObject { type = "Folder", properties = { contents = { ... } } } end

local function open(uid)
    local _, stubs = site.login()
    return site.proxy(stubs, uid), stubs
end

local function idsOf(items) return site.each(items, "getItemId") end

site.run {
    ["a folder's own items come before those below it, each once for every place"] = function()
        local one, two, three = item "1", item "2", item "3"
        local inner = folder(two, one)
        local outer = folder(inner)
        local top = open(folder(one, inner, teamcenter.addObject { type = "Text" }, outer, three))
        check.equal(idsOf(top:getAllItems()), { "1", "3" })
        check.equal(site.each(top:getAllSubfolders(), "getUID"), { inner, outer })
        check.equal(idsOf(top:getAllItemsRecursive()), { "1", "3", "2", "1", "2", "1" })
        check.equal(top:getAllItemUIDs(false), { one, three })
        check.equal(top:getAllItemUIDs(true), { one, three, two, one, two, one })
    end,

    ["a tree costs two requests a folder"] = function()
        local top = open(folder(item "1", folder(item "2", folder())))
        local requests = teamcenter.count()
        top:getAllItemsRecursive()
        check.equal(teamcenter.count(), requests + 6)
    end,

    ["a folder inside itself is not entered again"] = function()
        local top, inner = folder(), folder()
        teamcenter.changeObject { uid = top, properties = { contents = { top, item "1", inner } } }
        teamcenter.changeObject { uid = inner, properties = { contents = { item "2", top, inner } } }
        check.equal(idsOf(open(top):getAllItemsRecursive()), { "1", "2" })
    end,

    ["containsItem looks at the folder's own items, and takes only a proxy"] = function()
        local one, two = item "1", item "2"
        local top, stubs = open(folder(one, folder(two)))
        check.equal({ top:containsItem(site.proxy(stubs, one)), top:containsItem(site.proxy(stubs, two)) },
            { true, false })
        check.equal(site.proxy(stubs, folder()):containsItem(stubs.DatamanagementService:getItemById "none"), false)
        for _, value in ipairs { one, dictionary {}, stubs } do
            check.contains(check.fails(top.containsItem, value), "type mismatch on parameter 1")
        end
    end,

    ["an inaccessible element is passed over only among the items, and only while the settings allow it"] = function()
        local top = open(folder(item "1", teamcenter.addObject { type = "Item", inaccessible = true }, item "2"))
        local text = "Exception when accessing element # 1 of the folder contents property"
        check.equal(idsOf(top:getAllItems()), { "1", "2" })
        check.contains(site.logOf(40000, top.getAllItems), text)
        check.contains(check.fails(top.getAllSubfolders).description, text)
        site.settings { DLLSETTINGS = { ignore_inaccessible_model_object_errors = "0" } }
        check.equal(check.fails(top.getAllItems).description, "unhandled exception")
    end,

    ["a name that the trace cannot read loses no item"] = function()
        local top, items = open(folder(item "1")), nil
        teamcenter.fault { operation = "getProperties", kind = "partial", call = 2 }
        check.contains(site.logOf(5000, function() items = top:getAllItems() end), "adding to retArray : .")
        check.equal(idsOf(items), { "1" })
    end,
}
