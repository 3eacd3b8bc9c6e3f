-- korahost as a program: its arguments, exit codes and output, and how it starts and stops the module.
local check = require "tests.check"

local onWindows = package.config:sub(1, 1) == "\\"
local folder = "tests/peers/host/"
local script, errorFile = folder .. "run.tmp", folder .. "errors.tmp"

-- Gives the exit code, standard output and standard error.
local function korahost(arguments, environment)
    local settings = ""
    for name, value in pairs(environment or {}) do
        settings = settings .. (onWindows and "set %s=%s&& " or "%s=%s "):format(name, value)
    end
    local program = onWindows and "bin\\x86\\64\\korahost" or "bin/x86/64/korahost"
    local process = assert(io.popen(("%s%s %s 2>%s"):format(settings, program, arguments, errorFile)))
    local output = process:read "a"
    local _, how, code = process:close()
    check.equal(how, "exit")
    local errors <close> = assert(io.open(errorFile))
    return { code, output, errors:read "a" }
end

local function run(source, arguments)
    assert(io.open(script, "wb")):write(source):close()
    return korahost(script .. " " .. (arguments or ""))
end

local function inProduct(product)
    local here = onWindows and "%CD%/" or '"$PWD"/'
    return { TALVERO = here .. folder .. product, TALVERO_NOSTARTENV = 1, KORA_BUILD = 1 }
end

local useSample = 'engine.load "sampleModule" sample = create "test.sample"\n'

check.run {
    ["the script gets its arguments"] = function()
        check.equal(run("print(arg[0], #arg, arg[2], ...)", 'one "two words"'),
            { 0, script .. "\t2\ttwo words\tone\ttwo words\n", "" })
    end,

    ["a byte-order mark and a first line for the shell are skipped"] = function()
        check.equal(run "\xEF\xBB\xBF#!/usr/bin/env korahost\r\nprint(debug.getinfo(1).currentline)", { 0, "2\n", "" })
    end,

    ["an uncaught error gives 1, and its report begins with the place and the cause"] = function()
        for source, report in pairs {
            ['error "stop"'] = script .. ":1: stop\n",
            ['assert(false, "no item: 4711")'] = script .. ":1: no item: 4711\n",
            ["error(nil)"] = script .. ":1: nil\n",
            ["local function f() error('blame', 2) end\nf()"] = script .. ":2: blame\n",
            [useSample .. "sample:fail(1)"] = script .. ":2: out of paper\n    sampleC::fail\n"
                .. "    'fail(int=1)' on object 'sampleC'\n    runtime error\n",
            [useSample .. "sample:failWithChain()"] = script .. ":2: jammed\n    printer\n    tray\n    open\n",
            [useSample .. "sample:add()"] = script .. ":2: 'add' is not member of object 'sampleC'\n"
                .. "    candidates are:\n    call int add(int,int)\n    call int add(int,int,int)\n",
        } do
            check.equal(run(source), { 1, "", report })
        end
        check.equal(run("error(setmetatable({}, { __tostring = error }))")[1], 1)
    end,

    ["--help prints the usage, also without an engine, unless it is the script's argument"] = function()
        check.equal(korahost("--help", inProduct "nowhere"), { 0, "usage: korahost SCRIPT.lua [ARGUMENT...]\n", "" })
        check.equal(run("print(...)", "--help"), { 0, "--help\n", "" })
    end,

    ["no script to run gives 2"] = function()
        check.equal(korahost "", { 2, "", "usage: korahost SCRIPT.lua [ARGUMENT...]\n" })
        check.equal(korahost "missing.lua", { 2, "", "cannot read missing.lua\n" })
        check.equal(korahost "tests", { 2, "", "cannot read tests\n" })
        check.equal(run "print(1)\n)", { 2, "", script .. ":2: unexpected symbol near ')'\n" })
    end,

    ["the script may choose the exit code"] = function() check.equal(run(useSample .. "os.exit(7)"), { 7, "", "" }) end,

    ["the script's objects are released, also after an error"] = function()
        check.equal(run(useSample .. "sample:announceEnd() error 'stop'"),
            { 1, "unnamed ends\n", script .. ":2: stop\n" })
    end,

    ["the log goes to standard error"] = function()
        local code, output, log = table.unpack(run(useSample .. "engine.log(10000) sample:add(1, 2)"))
        check.equal({ code, output }, { 0, "" })
        check.contains(log, "called invokebyname with name=add,flags=1")
        check.equal(log:find "correct thread", nil)
    end,

    ["the module is attached and registered before the script runs"] = function()
        local journal = table.concat(engine.journal(), "\n")
        check.contains(journal, "attach\n")
        check.contains(journal, "register mzIClassFactory")
    end,

    ["a missing module is named"] = function()
        local code, _, report = table.unpack(korahost("unread.lua", inProduct "engineOnly"))
        check.equal(code, 1)
        check.contains(report, "Cannot load the module KoraTeamcenter112 from ")
        check.contains(report, "engineOnly/bin/x86/64\n")
    end,

    ["a missing engine is a fatal start-up error"] = function()
        local code, output = table.unpack(korahost("unread.lua", inProduct "nowhere"))
        check.equal(code & 0xFF, -42 & 0xFF)
        check.contains(output, "Error Load Service:get")
    end,
}
