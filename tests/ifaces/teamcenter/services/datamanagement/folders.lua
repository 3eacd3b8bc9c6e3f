-- Making folders by path, filing objects in them, and the paths of a user's folders.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local login, named = site.datamanagement, site.named
local class = "prx_Teamcenter_Services_Core_DatamanagementService"

local function folder(dm, path) return dm:createFolder("", "", path, "", "") end

local function namesIn(proxy)
    local names = {}
    for i, uid in ipairs(teamcenter.object(proxy:getUID()).contents or {}) do
        names[i] = teamcenter.object(uid).object_name
    end
    return names
end

local function pathsOf(dm, user)
    local paths = {}
    for uid, path in pairs(dm:getFolderUidToPathDict(user)) do paths[path] = uid end
    return paths
end

-- The requests that changed something, oldest first.
local function changes()
    local operations = {}
    local changing = { createObjects = true, createRelations = true, changeOwnership = true }
    for _, request in ipairs(teamcenter.requests()) do
        if changing[request.operation] then operations[#operations + 1] = request.operation end
    end
    return table.concat(operations, " ")
end

site.run {
    ["a path that exists is found, whoever is to own new folders"] = function()
        local dm, before = login(), teamcenter.snapshot()
        check.equal(dm:createFolder("", "nobody", "/home/PARTS", "", ""):getUID(), named("Folder", "Parts"))
        check.equal(folder(dm, "Home"):getProperty "object_name", "Home")
        check.equal(teamcenter.snapshot(), before)
    end,

    ["each missing level is created, filed and then handed over"] = function()
        local dm, tc = login()
        local deepest = dm:createFolder("", "bob", [[Home/Parts/in\/out/Größen]], "", "for Bob")
        check.equal(changes(), ("createObjects createRelations changeOwnership"):rep(2, " "))
        local bob, middle = tc.Stubs.FinderService:getUser "bob", teamcenter.object(named("Folder", "in/out"))
        check.equal(middle.contents, { deepest:getUID() })
        check.equal(namesIn(folder(dm, "Home/Parts"))[4], "in/out")
        for _, stored in ipairs { middle, teamcenter.object(deepest:getUID()) } do
            check.equal({ stored.type, stored.object_desc, stored.owning_user, stored.owning_group },
                { "Folder", "for Bob", bob:getUID(), bob:getDefaultGroup():getUID() })
        end
    end,

    ["the owner stays only when the logged-in user is named"] = function()
        local dm = login()
        dm:createFolder("", "alice", "Home/Mine", "", "")
        check.equal(teamcenter.count "changeOwnership", 0)
        folder(dm, "Home/Unnamed")
        check.equal(teamcenter.count "changeOwnership", 1)
    end,

    ["a folder of another type, below another's home"] = function()
        teamcenter.addType { name = "Archive", parent = "Folder" }
        local dm = login()
        local archive = dm:createFolder("bob", "", "Home/Old", "Archive", "")
        check.equal(archive:getTypeName(), "Archive")
        check.equal(pathsOf(dm, "bob")["Home/Old"], archive:getUID())
        check.equal(pathsOf(dm, "")["Home/Old"], nil)
    end,

    ["an unknown owner or home creates nothing"] = function()
        local dm, before = login(), teamcenter.snapshot()
        check.equal(check.fails(dm.createFolder, dm, "", "nobody", "Home/New", "", "").description,
            "Failed to retrieve the user <nobody> from Teamcenter!")
        check.contains(check.fails(folder, dm, "Away/New"), "does not start with <alice>'s Home-Folder")
        check.equal(teamcenter.snapshot(), before)
    end,

    ["a type that is no folder fails and leaves nothing behind"] = function()
        local dm = login()
        check.equal(site.failsWithoutChange(dm.createFolder, dm, "", "", "Home/New", "SampleForm", "").description,
            "createFolders failed. (returned folder object is Null)")
        check.equal(site.failsWithoutChange(dm.createFolder, dm, "", "", "Home/New", "Item", "").description,
            "Failed to crate folder <New> with createObjects!")
    end,

    ["the name that the server gives may differ only in case"] = function()
        local dm = login()
        local function answerWith(name)
            local uid = teamcenter.addObject { type = "Folder", properties = { object_name = name } }
            teamcenter.fault { operation = "createObjects", kind = "answer", field = "objects", value = { uid } }
        end
        answerWith "Other"
        check.equal(check.fails(folder, dm, "Home/New").description,
            "The object_name of the folder created with createObjects is wrong!")
        answerWith "NEW"
        check.equal(folder(dm, "Home/New"):getProperty "object_name", "NEW")
    end,

    ["after a failure the same call completes the path"] = function()
        local dm = login()
        for top, case in pairs {
            A = { "createObjects", "partial", "createObjects failed. (partial error(s) occured). " },
            B = { "createObjects", "more", "Failed to crate folder <Low> with createObjects!" },
            C = { "createRelations", "partial", "Failed to bind the new folder <Low> to <C>!" },
            D = { "changeOwnership", "partial", "Failed to change the owner for the new folder < Low> to <>!" },
        } do
            local path = "Home/" .. top .. "/Low"
            teamcenter.fault { operation = case[1], kind = case[2], call = 2 }
            check.contains(check.fails(folder, dm, path).description, case[3])
            folder(dm, path)
            check.equal(#teamcenter.find { type = "Folder", properties = { object_name = top } }, 1)
            check.equal(namesIn(folder(dm, "Home/" .. top)), { "Low" })
        end
    end,

    ["a folder that cannot be handed over stays with the user who made it"] = function()
        teamcenter.addUser { id = "loner", password = "alone" }
        local dm, tc = login()
        check.equal(check.fails(dm.createFolder, dm, "", "loner", "Home/New/Low", "", "").description,
            "changeOwnership failed. (user AND group is not valid.)")
        local new = teamcenter.object(pathsOf(dm, "")["Home/New"])
        check.equal({ new.owning_user, new.contents or {} }, { tc:getLoggedInUser():getUID(), {} })
    end,

    ["objects are filed, moved and taken out"] = function()
        local dm = login()
        local inbox, done = folder(dm, "Home/Inbox"), folder(dm, "Home/Done")
        local bolt, nut = dm:getItemById "000100", dm:getItemById "000200"
        check.equal(dm:bindToFolder({ bolt, nut }, inbox), true)
        check.equal(dm:moveToNewFolder(inbox, done, { nut }), true)
        check.equal({ namesIn(inbox), namesIn(done) }, { { "Bolt" }, { "Nut" } })
        check.equal(dm:removeFromFolder({ bolt, nut }, folder(dm, "Home/Parts")), true)
        check.equal(teamcenter.request("deleteRelations").inputs[2].clientId, "removeFromFolder(obj#: 1, user=alice)")
        check.equal(namesIn(folder(dm, "Home/Parts")), { "Fastener" })
        check.equal(dm:removeFromFolder({}, done), true)
        check.equal(teamcenter.count "deleteRelations", 2)
        check.contains(site.logOf(5000, dm.moveToNewFolder, dm, inbox, done, { bolt }),
            class .. "::moveToNewFolder : 1 objects successfully moved from <Inbox> to <Done>.")
    end,

    ["a name that cannot be read for the trace keeps nothing from being moved"] = function()
        local dm = login()
        local home, parts, nut = folder(dm, "Home"), folder(dm, "Home/Parts"), dm:getItemById "000200"
        teamcenter.fault { operation = "getProperties", kind = "partial", times = 0 }
        check.contains(site.logOf(5000, dm.moveToNewFolder, dm, parts, home, { nut }), "1 objects successfully moved")
        check.equal(dm:moveToNewFolder(home, parts, { nut }), true)
    end,

    ["a move needs two different folders"] = function()
        local dm = login()
        local parts, nut = folder(dm, "Home/Parts"), dm:getItemById "000200"
        check.equal(dm:moveToNewFolder(parts, folder(dm, "Home/Parts"), { nut }), true)
        check.equal(dm:moveToNewFolder(parts, nut, { nut }), false)
        check.equal(dm:moveToNewFolder(dm:getItemById "none", parts, { nut }), false)
        check.equal(teamcenter.count "moveObjects", 0)
    end,

    ["a move is false unless both folders were updated"] = function()
        local dm = login()
        teamcenter.fault { operation = "moveObjects", kind = "fewer", field = "updated" }
        local nut = dm:getItemById "000200"
        check.equal(dm:moveToNewFolder(folder(dm, "Home/Parts"), folder(dm, "Home"), { nut }), false)
    end,

    ["filing that fails answers false and changes nothing"] = function()
        local dm, tc = login()
        local home, parts, nut = folder(dm, "Home"), folder(dm, "Home/Parts"), dm:getItemById "000200"
        local before = teamcenter.snapshot()
        for operation, call in pairs {
            createRelations = function(objects) return dm:bindToFolder(objects, home) end,
            deleteRelations = function(objects) return dm:removeFromFolder(objects, parts) end,
            moveObjects = function(objects) return dm:moveToNewFolder(parts, home, objects) end,
        } do
            for _, element in ipairs { "text", dictionary {}, dm:getItemById "none" } do
                check.equal(call { nut, element }, false)
            end
            check.equal(teamcenter.count(operation), 0)
            teamcenter.fault { operation = operation, kind = "partial", text = "locked" }
            check.equal(call { nut }, false)
            check.contains(tc:getAndClearLastErrorText(), "locked")
        end
        check.contains(check.fails(dm.removeFromFolder, dm, { nut }, dm:getItemById "none"), "<boundTo>")
        check.equal(teamcenter.snapshot(), before)
    end,

    ["every folder has a path that leads back to it"] = function()
        local dm = login()
        local odd = [[Home/Parts/a\/b\\c]]
        local uid = folder(dm, odd):getUID()
        check.equal(teamcenter.object(uid).object_name, [[a/b\c]])
        check.equal(pathsOf(dm, ""),
            { Home = folder(dm, "Home"):getUID(), ["Home/Parts"] = named("Folder", "Parts"), [odd] = uid })
    end,

    ["a folder keeps its first path, and cycles and hidden objects end no walk"] = function()
        local dm = login()
        local home, shared, later = folder(dm, "Home"), folder(dm, "Home/Parts/Shared"), folder(dm, "Home/Later")
        local hidden = teamcenter.addObject { type = "Folder", inaccessible = true }
        teamcenter.changeObject { uid = later:getUID(), properties = { contents = { hidden, shared:getUID() } } }
        teamcenter.changeObject { uid = shared:getUID(), properties = { contents = { home:getUID() } } }
        check.equal(pathsOf(dm, ""), { Home = home:getUID(), ["Home/Parts"] = named("Folder", "Parts"),
            ["Home/Parts/Shared"] = shared:getUID(), ["Home/Later"] = later:getUID() })
    end,

    ["a shared folder is walked once"] = function()
        local dm, below = login(), {}
        for _ = 1, 8 do
            local function level(name)
                return teamcenter.addObject { type = "Folder", properties = { object_name = name, contents = below } }
            end
            below = { level "a", level "b" }
        end
        teamcenter.changeObject { uid = folder(dm, "Home"):getUID(), properties = { contents = below } }
        local before = teamcenter.count "getProperties"
        local paths = pathsOf(dm, "")
        assert(paths["Home" .. ("/a"):rep(7) .. "/b"] and not paths["Home/b/a"])
        -- The user's home folder, then the name and the contents of each.
        check.equal(teamcenter.count "getProperties" - before, 1 + 2 * 17)
    end,
}
