-- Loading objects by their UIDs, unloading and reloading them.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local login, named = site.datamanagement, site.named
local class = "prx_Teamcenter_Services_Core_DatamanagementService"

site.run {
    ["each object comes as the proxy that fits it"] = function()
        local uids = { named("Item", "Nut"), named("ItemRevision", "Nut"), named("Folder", "Parts"),
            teamcenter.find { type = "TC_Project" }[1] }
        local proxies = login():getObjectsByUID(uids)
        check.equal(#proxies, 4)
        for i, expected in ipairs { "prx_TcItem", "prx_TcItemRevision", "prx_TcFolder", "prx_TcModelObject" } do
            check.equal({ proxies[i]:getProxyTypeName(), proxies[i]:getUID() }, { expected, uids[i] })
        end
    end,

    ["a UID is asked for once, however often it is given"] = function()
        local dm, nut, bolt = login(), named("Item", "Nut"), named("Item", "Bolt")
        local before = teamcenter.count()
        check.equal(#dm:getObjectsByUID { nut, bolt, nut, nut, bolt }, 2)
        check.equal(teamcenter.count(), before + 1)
        check.equal(teamcenter.request("load").uids, { nut, bolt })
        check.equal(dm:getObjectsByUID {}, {})
    end,

    ["UIDs that differ in case are different"] = function()
        local dm = login()
        check.fails(dm.getObjectsByUID, dm, { "abc", "ABC" })
        check.equal(teamcenter.request("load").uids, { "abc", "ABC" })
    end,

    ["a load that fails gives nothing"] = function()
        local dm, uids = login(), { named("Item", "Nut"), named("Item", "Bolt") }
        local thrown = "getObjectsByUID on " .. class .. " failed (...) !"
        for kind, text in pairs {
            service = thrown,
            foreign = thrown,
            partial = "getObjectsByUID failed. (partial error(s) occured). ",
            fewer = "Got 1 ModelObjects - expected exactly 2 !",
            more = "Got 3 ModelObjects - expected exactly 2 !",
        } do
            teamcenter.fault { operation = "load", kind = kind }
            local raised = check.fails(dm.getObjectsByUID, dm, uids)
            check.equal(raised.source, class .. "::getObjectsByUID")
            check.contains(raised.description, text)
        end
    end,

    ["an unload answers false for a partial error and fails for an exception"] = function()
        local dm, tc = login()
        local nuts = dm:getObjectsByUID { named("Item", "Nut") }
        check.equal(dm:unloadObjects(nuts), true)
        check.equal(teamcenter.request("unload").objects, { named("Item", "Nut") })
        teamcenter.fault { operation = "unload", kind = "partial", text = "in use" }
        check.equal(dm:unloadObjects(nuts), false)
        check.contains(tc:getLastErrorText(), "in use")
        teamcenter.fault { operation = "unload", kind = "foreign" }
        check.equal(check.fails(dm.unloadObjects, dm, nuts).description,
            "unloadObjects on " .. class .. " failed (...) !")
    end,

    ["a reload unloads, then loads each object once"] = function()
        local dm, uid = login(), named("Item", "Nut")
        local nut = dm:getObjectsByUID { uid }[1]
        local before = teamcenter.count()
        check.equal(dm:reloadObjects {}, {})
        local reloaded = dm:reloadObjects { nut, nut }
        check.equal(teamcenter.count(), before + 2)
        local requests = teamcenter.requests()
        check.equal({ requests[#requests - 1].operation, requests[#requests].uids }, { "unload", { uid } })
        check.equal({ #reloaded, reloaded[1]:getItemId(), nut:getItemId() }, { 1, "000200", "000200" })
    end,

    ["a reload fails when the unload is refused or the object is gone"] = function()
        local dm, uid = login(), named("Item", "Nut")
        local nuts = dm:getObjectsByUID { uid }
        teamcenter.fault { operation = "unload", kind = "partial" }
        local raised = check.fails(dm.reloadObjects, dm, nuts)
        check.equal({ raised.source, raised.description },
            { class .. "::reloadObjects", "unloadObjects on " .. class .. " failed (...) !" })
        teamcenter.removeObject(uid)
        check.fails(dm.reloadObjects, dm, nuts)
    end,

    ["what is no valid proxy is named, and nothing is unloaded"] = function()
        local dm = login()
        local nut, elements = dm:getItemById "000200", { "text", dictionary {}, dm, dm:getItemById "none" }
        local before = teamcenter.count "unload"
        for _, member in ipairs { "unloadObjects", "reloadObjects" } do
            for _, element in ipairs(elements) do
                check.contains(check.fails(dm[member], dm, { nut, element }).description, "<mobs[1]>")
            end
        end
        check.equal(teamcenter.count "unload", before)
    end,

    ["arguments of the wrong number or kind reach no operation"] = function()
        local dm = login()
        local before = teamcenter.count()
        check.contains(check.fails(dm.getItemById, dm, "1", "2"), "is not member of object")
        check.contains(check.fails(dm.moveToNewFolder, dm, "text", "text", {}), "type mismatch on parameter 1")
        check.contains(check.fails(dm.getAllDirectSubObjects, dm, dictionary {}, ""), "type mismatch on parameter 1")
        check.equal(teamcenter.count(), before)
        check.fails(create, class)
    end,
}
