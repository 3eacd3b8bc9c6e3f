-- `array` and `dictionary`, and `#` and `pairs` on what they give.
local check = require "tests.check"

-- Keys and items in the order of the walk.
local function walk(collection)
    local steps = {}
    for key, item in pairs(collection) do steps[#steps + 1] = { key, item } end
    return steps
end

check.run {
    ["empty collections"] = function()
        for _, empty in ipairs { array(), array {}, dictionary(), dictionary {} } do
            check.equal(#empty, 0)
            check.equal(walk(empty), {})
        end
    end,

    ["an array is walked by the positions that Item takes"] = function()
        local list = array { "a", nil, { 1, 2 } }
        list:Add(false)
        check.equal(#list, 4)
        check.equal(walk(list), { { 0, "a" }, { 1, nil }, { 2, { 1, 2 } }, { 3, false } })
        check.equal(list:Item(0), "a")
        check.equal(list(0), "a")
    end,

    ["a dictionary starts in the order of its keys and goes on in that of adding"] = function()
        local entries = dictionary { pear = 1, apple = 2, [10] = 3, [9] = 4, fig = 5 }
        entries:Add("banana", 6)
        check.equal(#entries, 6)
        check.equal(walk(entries),
            { { 9, 4 }, { 10, 3 }, { "apple", 2 }, { "fig", 5 }, { "pear", 1 }, { "banana", 6 } })
    end,

    ["a dictionary's keys match in any case"] = function()
        local entries = dictionary { itemId = "4711" }
        check.equal(entries.CompareMode, 1)
        check.equal(entries:Item "ITEMID", "4711")
        check.fails(dictionary, { key = 1, KEY = 2 })
    end,

    ["collections hold each other, and can be walked within each other"] = function()
        local list = array { 1, 2 }
        check.equal(dictionary({ list = list }):Item "list", list)
        local products = {}
        for _, a in pairs(list) do
            for _, b in pairs(list) do products[#products + 1] = a * b end
        end
        check.equal(products, { 1, 2, 2, 4 })
    end,

    ["a walk ends where the array ends by then"] = function()
        local list, seen = array { 1, 2, 3 }, 0
        for _ in pairs(list) do
            list:RemoveAll()
            seen = seen + 1
        end
        check.equal(seen, 1)
    end,

    ["what is no collection says so"] = function()
        check.contains(check.fails(array, { name = 1 }), "use dictionary{...}")
        check.contains(check.fails(dictionary, "text"), "table expected")
        check.contains(check.fails(walk, ref(1)), "'Count' is not member of object")
    end,
}
