-- The Finder: folders by path, home folders, users and groups.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local function finder() return select(2, site.login()).FinderService end

local function folder(name, ...)
    return teamcenter.addObject { type = "Folder", properties = { object_name = name, contents = { ... } } }
end

local function userUid(id) return teamcenter.find { type = "User", properties = { user_id = id } }[1] end

local function fillHome(id, ...)
    local home = teamcenter.object(userUid(id)).home_folder
    teamcenter.changeObject { uid = home, properties = { contents = { ... } } }
    return home
end

site.run {
    ["a path leads to its folder, or to one that is not valid"] = function()
        teamcenter.addType { name = "Shelf", parent = "Folder" }
        local inner, slash, backslash = folder "Größe", folder "A/B", folder "A\\B"
        local first = folder("A", inner)
        local shelf = teamcenter.addObject { type = "Shelf", properties = { object_name = "S" } }
        local home = fillHome("alice", teamcenter.addObject { type = "Text", properties = { object_name = "A" } },
            teamcenter.addObject { type = "Folder", inaccessible = true }, first, folder "a", slash, backslash, shelf)
        local service = finder()
        for path, expected in pairs {
            ["Home"] = home, ["//HOME//"] = home, ["Home/a"] = first, ["Home/A\\"] = first, ["/Home//A/größe/"] = inner,
            ["Home/A\\/B"] = slash, ["Home/A\\\\B"] = backslash, ["Home/S"] = shelf,
            ["Home/A/B"] = false, ["Home/Missing/A"] = false,
        } do
            local found = service:getFolder(path, "", "any group")
            check.equal({ path, found:isValid() and found:getUID() }, { path, expected })
        end
    end,

    ["a path costs the names of the folders up to the match"] = function()
        fillHome("alice", folder "A", teamcenter.addObject { type = "Item" }, folder "B", folder "C")
        local service, requests = finder(), teamcenter.count()
        service:getFolder("Home/B", "", "")
        check.equal(teamcenter.count(), requests + 5)
    end,

    ["a folder whose name cannot be read is passed over"] = function()
        local second = folder "A"
        fillHome("alice", folder "A", second)
        local service = finder()
        teamcenter.fault { operation = "getProperties", kind = "partial", call = 4 }
        check.equal(service:getFolder("Home/A", "", ""):getUID(), second)
    end,

    ["a folder whose name could not be read for once is not made a second time"] = function()
        local first = folder "A"
        fillHome("alice", first)
        local service = site.datamanagement()
        local function make() return service:createFolder("alice", "", "Home/A", "", "") end
        local before = teamcenter.snapshot()
        for _, kind in ipairs { "partial", "cancel", "service" } do
            teamcenter.fault { operation = "getProperties", kind = kind, call = 4 }
            check.equal({ kind, make():getUID() }, { kind, first })
        end
        teamcenter.fault { operation = "getProperties", kind = "cancel", call = 4, times = 2 }
        check.fails(make)
        check.equal(teamcenter.snapshot(), before)
    end,

    ["a folder whose name could not be read in both looks is not made a second time"] = function()
        fillHome("alice", folder "A")
        local service = site.datamanagement()
        for _, call in ipairs { 4, 8 } do teamcenter.fault { operation = "getProperties", kind = "partial", call = call } end
        check.contains(site.failsWithoutChange(service.createFolder, "alice", "", "Home/A", "", ""), "Cannot tell whether <Home/A> exists")
    end,

    ["a name that is read only for the trace fails no look-up"] = function()
        local wanted = folder "A"
        fillHome("alice", wanted)
        local tc, stubs = site.login()
        for _, call in ipairs { 3, 5, 7 } do teamcenter.fault { operation = "getProperties", kind = "partial", call = call } end
        local _, found = site.logOf(5000, stubs.FinderService.getFolder, "Home/A", "", "")
        check.equal({ found:getUID(), tc:getLastErrorText() }, { wanted, "" })
    end,

    ["a folder without a name keeps no other from being made"] = function()
        fillHome("alice", teamcenter.addObject { type = "Folder" })
        local made = site.datamanagement():createFolder("", "", "Home/A", "", "")
        check.equal(finder():getFolder("Home/A", "", ""):getUID(), made:getUID())
    end,

    ["the owner's home is where a path begins"] = function()
        local bobs = folder "Parts"
        local home, service = fillHome("bob", bobs), finder()
        check.equal(service:getFolder("Home/Parts", "bob", ""):getUID(), bobs)
        check.equal(service:getHomeFolderByUser("bob"):getUID(), home)
        check.equal(service:getHomeFolderByUser(""):getUID(), teamcenter.object(userUid "alice").home_folder)
        for path, owner in pairs { [""] = "", ["Parts/Home"] = "bob" } do
            check.equal(check.fails(service.getFolder, path, owner, "").description,
                ("The provided path <%s> does not start with <%s>'s Home-Folder <Home>!"):format(path, owner))
        end
    end,

    ["an owner must be one user, with a home"] = function()
        teamcenter.changeObject { uid = userUid "bob", properties = { home_folder = {} } }
        local service, failed = finder(), " on prx_Teamcenter_Services_Query_FinderService failed. No valid "
        for _, owner in ipairs { "nobody", "*" } do
            check.equal(check.fails(service.getFolder, "Home", owner, "").description,
                "getFolderInternal" .. failed .. "User object.")
            check.equal(check.fails(service.getHomeFolderByUser, owner).description,
                "getHomeFolderByUser" .. failed .. "User object (logged in user).")
        end
        check.equal(check.fails(service.getFolder, "Home", "bob", "").description,
            "getFolderInternal" .. failed .. "home-folder from User-object.")
        local problem = check.fails(service.getHomeFolderByUser, "bob")
        check.equal(problem.source, "prx_TcClassProxyBase::getPropertyByTypeInternalHelper")
        check.contains(problem.description, "<TypeName=User PropertyName=home_folder> >> catched (...). No NotLoaded")
    end,

    ["a user or group is valid when there is exactly one"] = function()
        local service = finder()
        check.equal(service:getUser("bob"):getDefaultGroup():getUID(), service:getGroup("Quality"):getUID())
        check.equal(site.each(service:getUsers "alice;bob", "getProperty", "user_id"), { "alice", "bob" })
        for _, name in ipairs { "nobody", "*" } do
            check.equal({ service:getUser(name):isValid(), service:getGroup(name):isValid() }, { false, false })
        end
    end,

    ["a hit of another class is not valid"] = function()
        site.settings {
            __TVX_GET_USER = { SearchName = "__TVX_GET_ITEM", Entry__UserId_EQUAL = "ItemId_EQUAL" },
            __TVX_GET_GROUP = { SearchName = "__TVX_GET_ITEM", Entry__GroupName_EQUAL = "ItemId_EQUAL" },
        }
        local service = finder()
        check.equal(#service:getUsers "000100", 1)
        check.equal({ service:getUser("000100"):isValid(), service:getGroup("000100"):isValid() }, { false, false })
        check.contains(check.fails(service.getFolder, "Home", "000100", ""), "No valid User object.")
    end,
}
