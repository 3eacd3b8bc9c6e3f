-- Lua values on their way into a module and back.
local check = require "tests.check"
engine.load "sampleModule"
local sample = create "test.sample"

check.run {
    ["values come back as they went"] = function()
        for _, case in ipairs {
            { nil, "empty" },
            { true, "bool" },
            { false, "bool" },
            { 0, "int" },
            { 2147483647, "int" },
            { -2147483648, "int" },
            { 2.0, "double" },
            { -0.1, "double" },
            { math.huge, "double" },
            { "", "string" },
            { "12", "string" },
            { "a\0b\0", "string" },
            { "Größe 寸法 🔩", "string" },
            { {}, "array" },
            { { 1, "two", { 3.5, { false } }, sample }, "array" },
            { { 1, nil, 3 }, "array" },
            { sample, "object" },
        } do
            check.equal(sample:echo(case[1]), case[1])
            check.equal(sample:typeOf(case[1]), case[2])
        end
    end,

    ["a text is UTF-16 inside"] = function()
        for text, units in pairs { ["ä"] = 1, ["🔩"] = 2, ["a\0b"] = 3 } do
            check.equal(sample:unitsOf(text), units)
        end
        check.equal(sample:echo "a\xFFb", "a\u{FFFD}b")
    end,

    ["an integer beyond 32 bits keeps its digits or is refused"] = function()
        for _, large in ipairs { 1 << 31, -(1 << 31) - 1, 1 << 53 } do
            check.equal(sample:echo(large), large + 0.0)
            check.contains(check.fails(sample.add, sample, large, 0), "type mismatch on parameter 1")
        end
        for _, huge in ipairs { (1 << 53) + 1, math.mininteger } do
            check.contains(check.fails(sample.echo, sample, huge), huge .. " is too large")
        end
    end,

    ["every nil is an argument"] = function()
        check.equal(sample:countArguments(), 0)
        check.equal(sample:countArguments(nil, 1, nil), 3)
        check.equal(sample:countArguments(table.unpack({}, 1, 300)), 300)
    end,

    ["what has no counterpart is refused"] = function()
        local ring = {}
        ring[1], ring[2] = { ring }, ring
        for _, case in ipairs {
            { print, "a function cannot become a script value" },
            { { io.stdout }, "a userdata cannot become a script value" },
            { { 1, name = 2 }, "a list cannot have the key 'name'" },
            { { [0] = 1 }, "a list cannot have the key '0'" },
            { ring, "a list holds itself" },
        } do
            check.contains(check.fails(sample.echo, sample, case[1]), case[2])
        end
    end,

    ["a table that appears twice is no ring"] = function()
        local twice = { 1 }
        check.equal(sample:echo { twice, twice }, { { 1 }, { 1 } })
    end,

    ["one object is one value, and none is nil"] = function()
        local parent, child = create "test.sample", sample:spawn()
        check.equal(parent.Child, nil)
        parent.Child = child
        check.equal(({ [child] = "found" })[parent.Child], "found")
        check.equal(child == sample:spawn(), false)
    end,

    ["an object lives as long as somebody holds it"] = function()
        collectgarbage()
        local before, parent = sample.Living, create "test.sample"
        parent.Child = sample:spawn()
        parent.Child.Name = "kept"
        collectgarbage()
        check.equal(parent.Child.Name, "kept")
        parent = nil
        collectgarbage()
        check.equal(sample.Living, before)
    end,

    ["an object without members can only be passed on"] = function()
        local opaque = sample:withoutMembers()
        check.equal(sample:echo(opaque), opaque)
        check.contains(check.fails(opaque), "this object has no members")
    end,
}
