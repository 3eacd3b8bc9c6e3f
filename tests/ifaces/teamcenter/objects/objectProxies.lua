-- What all object proxies share: their life across logins, their identity, their types and their classes.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local function boltUid() return teamcenter.find { type = "Item", properties = { item_id = "000100" } }[1] end

local function logIn(tc) tc:connect("alice", "wonderland", "", "", "", site.host) end

local function newObject(stubs, type) return site.proxy(stubs, teamcenter.addObject { type = type }) end

site.run {
    ["a proxy tells what it is"] = function()
        local _, stubs = site.login()
        local uid = teamcenter.addObject { type = "Item", properties = { pid = 4711 } }
        local item = site.proxy(stubs, uid)
        check.equal({ item:isValid(), item:getUID(), item:getTypeName(), item:getPID(), item:toString() },
            { true, uid, "Item", "4711", "Item " .. uid })
        check.equal(item[""], item:toString())
        teamcenter.changeObject { uid = uid, properties = { pid = {} } }
        check.equal(item:getPID(), "")
    end,

    ["every type arrives in its class, which no script can create"] = function()
        local _, stubs = site.login()
        teamcenter.addType { name = "Gear", parent = "Item" }
        for type, class in pairs {
            Item = "Item", Gear = "Item", ItemRevision = "ItemRevision", Text = "Dataset", ImanFile = "ImanFile",
            Folder = "Folder", User = "User", Group = "Group", PSBOMViewRevision = "PSBOMViewRevision",
            PSBOMView = "PSBOMView", SampleForm = "WorkspaceObject", BOMLine = "WorkspaceObject", Role = "ModelObject",
        } do
            local proxy = newObject(stubs, type)
            check.equal({ type, proxy:getProxyTypeName() }, { type, "prx_Tc" .. class })
            check.equal(proxy:convertToAuto():getProxyTypeName(), "prx_Tc" .. class)
            check.fails(create, "prx_Tc" .. class)
        end
    end,

    ["a type answers to its name, and on request to those of its parents"] = function()
        local _, stubs = site.login()
        for _, case in ipairs {
            -- type, asked for, alone, with parents
            { "Item", "iTEM", true, true },
            { "Item", "ItemRevision", false, false },
            { "Text", "Text", true, true },
            { "Text", "Dataset", false, true },
            { "Text", "ModelObject", false, true },
            { "BOMLine", "BOMLine", true, true },
            { "BOMLine", "WorkspaceObject", false, true },
            { "BOMLine", "ModelObject", false, true },
            { "Role", "ModelObject", false, false },
        } do
            local type, asked = table.unpack(case)
            local proxy = newObject(stubs, type)
            check.equal({ type, asked, proxy:isOfType(asked, false), proxy:isOfType(asked, true) }, case)
        end
    end,

    ["a proxy turns into any class that its object fits, and back"] = function()
        local _, stubs = site.login()
        local item = site.proxy(stubs, boltUid())
        local general = item:convertTo "PRX_TCMODELOBJECT"
        check.equal({ general:getProxyTypeName(), general:getUID() }, { "prx_TcModelObject", boltUid() })
        check.contains(check.fails(general.getItemId), "is not member of object 'prx_TcModelObject'")
        check.equal(general:convertToAuto():getItemId(), "000100")

        for target, text in pairs {
            prx_TcFolder = "Called convertTo(prx_TcFolder) on a prx_TcItem. These types are not compatible !",
            Item = "Not supported value for <targetPrxTypeName> provided : <Item> !",
        } do
            local problem = check.fails(item.convertTo, target)
            check.equal({ problem.source, problem.description }, { "prx_TcClassProxyBase::convertTo", text })
        end
    end,

    ["a proxy without an object says so, also after a new login"] = function()
        local tc, stubs = site.login()
        local nothing = site.proxy(stubs, boltUid()):getRevision "Z"
        tc:logout()
        logIn(tc)
        check.equal({ nothing:isValid(), nothing:getTypeName(), nothing:getSupportedProperties() },
            { false, "", "{ }" })
        for _, call in ipairs {
            { "getUID" }, { "toString" }, { "reloadObject" }, { "convertToAuto" }, { "isOfType", "Item", true },
            { "getItemRevisionId" }, { "getItem" }, { "getProperty", "object_name" }, { "getPSBomViewRevisions" },
        } do
            check.contains(check.fails(nothing[call[1]], table.unpack(call, 2)).description, "object is not valid !")
        end
        check.equal(check.fails(nothing.convertTo, "prx_TcItem").description, "Dynamic cast failed !")
        check.equal(nothing:setProperty("object_name", "x"), false)
        check.contains(check.fails(stubs.DatamanagementService:getItemById("none").getItemId), "object is not valid !")
    end,

    ["after a logout every member is refused"] = function()
        local tc, stubs = site.login()
        local item = site.proxy(stubs, boltUid())
        tc:logout()
        for _, member in ipairs { "isValid", "getProxyTypeName", "GETITEMID" } do
            local problem = check.fails(function() item[member](item) end)
            check.equal({ problem.source, problem.description }, { "prx_TcClassProxyBase::" .. member,
                "The Teamcenter session that was used to retrieve this object has been terminated! " ..
                "Please login and try again." })
        end
    end,

    ["a proxy that outlives its entry object fails"] = function()
        local tc = create "iface.teamcenter"
        logIn(tc)
        local item = site.proxy(tc.Stubs, boltUid())
        tc = nil
        collectgarbage()
        check.equal(check.fails(function() item:getUID() end).source, "prx_TcAPI::getInstance")
    end,

    ["each new login reloads the object once, on first use"] = function()
        local tc, stubs = site.login()
        local uid = boltUid()
        local item = site.proxy(stubs, uid)
        for _, id in ipairs { "second", "third" } do
            tc:logout()
            teamcenter.changeObject { uid = uid, properties = { item_id = id } }
            logIn(tc)
            local loads = teamcenter.count "load"
            check.equal({ item:getItemId(), item:getItemId() }, { id, id })
            check.equal(teamcenter.count "load", loads + 1)
        end
    end,

    ["a reload that failed is the call's error, and is tried again"] = function()
        local tc, stubs = site.login()
        local item = site.proxy(stubs, boltUid())
        local getItemId = item.getItemId
        tc:logout()
        logIn(tc)
        teamcenter.fault { operation = "load", kind = "service" }
        check.contains(check.fails(getItemId).source, "::getObjectsByUID")
        teamcenter.changeObject { uid = boltUid(), properties = { item_id = "new" } }
        check.equal(getItemId(), "new")
    end,

    ["a call from another thread reloads on the object's own"] = function()
        local tc, stubs = site.login()
        local getItemId = site.proxy(stubs, boltUid()).getItemId
        tc:logout()
        logIn(tc)
        local log = site.logOf(5000, engine.thread, getItemId)
        check.contains(log:match "starting thread marshalling.*", "Enter Frame reloadObject()")
    end,

    ["reloadObject brings what has changed on the server"] = function()
        local _, stubs = site.login()
        local item = site.proxy(stubs, boltUid())
        teamcenter.changeObject { uid = boltUid(), properties = { item_id = "new" } }
        check.equal({ item:getItemId(), item:reloadObject(), item:getItemId() }, { "000100", true, "new" })
    end,
}
