-- The examples that change the server do their work again on what their first run has left.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local function runTwice(name)
    for _ = 1, 2 do
        assert(loadfile("examples/" .. name, "t", setmetatable({ arg = {} }, { __index = _G })))()
        check.equal(teamcenter.sessions(), {})
    end
end

local function only(type, properties)
    local found = teamcenter.find { type = type, properties = properties }
    check.equal(#found, 1)
    return teamcenter.object(found[1])
end

local function contentsOf(revision)
    local contents = {}
    for i, dataset in ipairs(revision.IMAN_specification) do
        contents[i] = teamcenter.object(teamcenter.object(dataset).ref_list[1]).content
    end
    return contents
end

site.run {
    ["new_part.lua files two parts in one folder"] = function()
        runTwice "new_part.lua"
        local items = only("Folder", { object_name = "Flanges" }).contents
        check.equal(#items, 2)
        for _, item in ipairs(items) do
            local revision = only("ItemRevision", { items_tag = item })
            check.equal(contentsOf(revision), { "solid flange", "sheet 1" })
            check.equal(teamcenter.object(revision.release_status_list[1]).name, "Released")
            check.equal(revision.project_list, { only("TC_Project").uid })
        end
    end,

    ["revise_part.lua adds two revisions and changes no earlier one"] = function()
        runTwice "revise_part.lua"
        local bolt = only("Item", { item_id = "000100" }).uid
        for id, notes in pairs { B = "M8 x 40\n", C = "M8 x 45\n", D = "M8 x 50\n" } do
            check.equal(contentsOf(only("ItemRevision", { items_tag = bolt, item_revision_id = id })), { notes })
        end
    end,

    ["small_assembly.lua leaves one assembly of three occurrences"] = function()
        runTwice "small_assembly.lua"
        check.equal(#only("PSBOMViewRevision", { object_name = "000900/A-view" }).bvr_occurrences, 3)
    end,
}
