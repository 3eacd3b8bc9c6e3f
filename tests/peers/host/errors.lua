-- What a script gets when a call fails.
local check = require "tests.check"
engine.load "sampleModule"
local sample = create "test.sample"

local function failure(source, description, code, inner)
    return { source = source, description = description, code = code, inner = inner }
end

local function runtimeError(call) return failure("'" .. call .. "' on object 'sampleC'", "runtime error", 1) end

local adds = "\ncandidates are:\ncall int add(int,int)\ncall int add(int,int,int)"

local calls = {
    ["an unknown method"] = {
        function() sample:fly(1, "high", nil, 0.5) end,
        failure("'fly(int=1,string=high,empty=empty,double=0.5)' is not member of object 'sampleC'",
            "Object call error", 4),
    },
    ["a property that cannot be written"] = {
        function() sample.Living = 3 end,
        failure("set 'Living(int=3)' is not member of object 'sampleC'", "\ncandidates are:\nget int Living()", 4),
    },
    ["a default member that takes other arguments"] = {
        function() sample(1, 2) end,
        failure("get 'defcall(int=1,int=2)' is not member of object 'sampleC'",
            "\ncandidates are:\ncall string defcall(string)\nget string defcall()", 4),
    },
    ["too few arguments"] = {
        function() sample:add() end,
        failure("'add' is not member of object 'sampleC'", adds, 4),
    },
    ["an argument of the wrong type"] = {
        function() sample:add(1, "two") end,
        failure("'add(int=1,string=two)' on object 'sampleC'", "type mismatch on parameter 2" .. adds, 1),
    },
    ["a value for a reference"] = {
        function() sample:raise(1, 1) end,
        failure("'raise(int=1,int=1)' on object 'sampleC'",
            "type mismatch on parameter 1\ncandidates are:\ncall void raise(int,int)", 1),
    },
    ["a member that fails"] = {
        function() sample:fail(1) end,
        failure("sampleC::fail", "out of paper", 1, runtimeError "fail(int=1)"),
    },
    ["a member that fails with the code 0"] = {
        function() sample:fail(0) end,
        failure("sampleC::fail", "out of paper", 1),
    },
    ["a member that fails with its own chain"] = {
        function() sample:failWithChain() end,
        failure("printer", "jammed", 77, failure("tray", "open", 1)),
    },
    ["a member that throws something else"] = {
        function() sample:failInCpp() end,
        failure("", "unhandled exception", 1, runtimeError "failInCpp"),
    },
    ["a property that fails is not taken for a method"] = {
        function() return sample.Broken end,
        failure("sampleC::Broken", "no reading", 1),
    },
    ["an unknown class"] = {
        function() create "no.such" end,
        failure("create", "Cannot create an object of class 'no.such'", 1),
    },
    ["an object that is not running"] = {
        function() engine.object "no.such" end,
        failure("engine.object", "No object 'no.such' is running", 1),
    },
}

local cases = {
    ["the text form is the whole chain"] = function()
        check.equal(tostring(check.fails(sample.failWithChain)), "printer\njammed\ntray\nopen")
        check.equal(tostring(check.fails(sample.add)), "'add' is not member of object 'sampleC'" .. adds)
    end,

    ["a chain that a script closed into a ring has a text form"] = function()
        local raised = check.fails(sample.fail, 0)
        raised.inner = raised
        check.contains(raised, "out of paper\nsampleC::fail")
    end,

    ["a member needs a name"] = function()
        check.contains(check.fails(function() return sample[1] end), "a member is named by a string")
    end,

    ["a missing module is named"] = function()
        check.contains(check.fails(engine.load, "noSuchModule"), "Cannot load the module noSuchModule from ")
    end,

    ["a fault of the engine reaches the script until it is mended"] = function()
        engine.play("create test.sample", 9)
        local raised = check.fails(create, "test.sample")
        engine.play("create test.sample", 0)
        check.equal(raised.code, 9)
        check.equal(create("test.sample").Name, "unnamed")
    end,
}
for name, call in pairs(calls) do
    cases[name] = function() check.equal(check.fails(call[1]), call[2]) end
end
check.run(cases)
