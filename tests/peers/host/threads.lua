-- `engine.thread`, and the calls that are marshalled from there to the thread of their object.
local check = require "tests.check"
engine.load "sampleModule"
local sample = create "test.sample"
local home = sample:thread()

check.run {
    ["the function gets its arguments and hands back its results"] = function()
        check.equal(table.pack(engine.thread(function(...) return 0, ... end, "a", nil)), { 0, "a", n = 3 })
    end,

    ["its error is raised in the caller"] = function()
        local thrown = {}
        check.equal(check.fails(engine.thread, function() error(thrown) end) == thrown, true)
    end,

    ["it works in a coroutine, which it cannot leave"] = function()
        check.equal(coroutine.wrap(engine.thread)(sample.thread), home)
        check.contains(check.fails(coroutine.wrap(engine.thread), coroutine.yield), "attempt to yield across")
    end,

    ["a call runs on the object's thread, unless its member may run anywhere"] = function()
        engine.thread(function()
            check.equal(sample:thread(), home)
            check.equal(sample:callingThread() ~= home, true)
        end)
    end,

    ["properties, references and errors travel with the call"] = function()
        local direct = check.fails(sample.fail, 1)
        engine.thread(function()
            local counter = ref(0)
            for _ = 1, 100 do sample:raise(counter, 1) end
            check.equal(counter.value, 100)
            sample.Name = "far"
            check.equal(sample.Name, "far")
            check.equal(check.fails(sample.fail, 1), direct)
            check.equal(check.fails(sample.fly).code, 4)
        end)
    end,

    ["a thread that waits for its call serves the call that comes back"] = function()
        engine.thread(function()
            local child = create "test.sample"
            sample.Child = child
            check.equal(sample:childThread(), child:callingThread())
        end)
    end,

    ["threads within threads reach the objects of each"] = function()
        engine.thread(function()
            local middle = create "test.sample"
            check.equal({ engine.thread(function() return sample:thread(), middle:thread() end) },
                { home, middle:callingThread() })
        end)
    end,

    ["an object whose thread has ended fails instead of hanging"] = function()
        local orphan = engine.thread(create, "test.sample")
        check.contains(check.fails(orphan), "The thread of the object has ended")
    end,

    ["without a marshaller the call fails"] = function()
        engine.play("create mzISystemMarshaller", 1)
        local raised = check.fails(engine.thread, sample.thread)
        engine.play("create mzISystemMarshaller", 0)
        check.equal(raised, { source = "'thread'", description = "The call did not reach the object", code = 1 })
    end,

    ["the log tells of the marshalling, and no wait comes between"] = function()
        local thread = sample.thread
        engine.play("sleep", 1)
        engine.journal()
        engine.log(10000, true)
        engine.thread(thread)
        engine.log(100000)
        engine.play("sleep", 0)
        check.equal(engine.journal(), {
            "log 10000 called invokebyname with name=thread,flags=1",
            "log 10000 object is not thread safe -> starting thread marshalling",
            "log 10000 called invokebyname with name=thread,flags=1",
            "log 10000 invokebyname ok",
        })
    end,
}
