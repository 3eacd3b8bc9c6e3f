-- Creating objects, and finding the member that a script means.
local check = require "tests.check"
engine.load "sampleModule"
local sample = create "test.sample"

check.run {
    ["names match in any case"] = function()
        check.equal(create("TEST.Sample"):ADD(1, 2), 3)
        check.equal(sample.name, "unnamed")
    end,

    ["a property is written and read on its own object"] = function()
        local other = create "test.sample"
        other.Name = 42
        check.equal(other.Name, "42")
        check.equal(sample.Name, "unnamed")
    end,

    ["a method is a callable that knows its object"] = function()
        local add = sample.add
        check.equal(add(1, 2), 3)
        check.equal(add(sample, 1, 2), 3)
        check.equal(sample:echo(sample), sample)
    end,

    ["the number of arguments picks the overload"] = function()
        check.equal(sample:add(1, 2), 3)
        check.equal(sample:add(1, 2, 4), 7)
    end,

    ["an exact overload wins, then the first that converts"] = function()
        for _, case in ipairs {
            { 5, "int" },
            { "5", "string" },
            { { 5 }, "list" }, -- from the base class
            { 5.5, "int" },
        } do
            check.equal(sample:kindOf(case[1]), case[2])
        end
        check.equal(sample:add("40", 2.9), 42)
    end,

    ["calling an object reaches its default member of either kind"] = function()
        check.equal(sample "you", "unnamed greets you")
        check.equal(sample(), "unnamed")
    end,

    ["a property that holds an object passes a call on to it"] = function()
        local parent = create "test.sample"
        parent.Child = sample
        check.equal(parent.Child "you", "unnamed greets you")
    end,

    ["an argument by reference is written back"] = function()
        local counter = ref(40)
        sample:raise(counter, 2)
        check.equal(counter.value, 42)
        counter.value = 1
        sample:raise(counter, 1)
        check.equal(counter.value, 2)
        check.equal(sample:add(counter, counter), 4)

        local unset = ref()
        check.equal(unset.value, nil)
        sample:raise(unset, 3)
        check.equal(unset.value, 3)
    end,

    ["a call that is turned down leaves a reference alone"] = function()
        local text = ref "kept"
        check.fails(sample.raise, sample, text, {})
        check.equal(text.value, "kept")
    end,

    ["a reference to an object serves as the object"] = function()
        local parent = create "test.sample"
        parent.Child = ref(sample)
        check.equal(parent.Child, sample)
    end,
}
