-- A CAD application as a script sees it.
local check = require "tests.check"

local startUp = { "commandLineInitialized", "guiInitialized", "scriptingInitialized", "applicationInitialized" }

local function wasAsked(call)
    for _, line in ipairs(engine.journal()) do
        if line == "host " .. call then return true end
    end
    return false
end

check.run {
    ["is bound, gets its five signals and is handed back, again and again"] = function()
        for _ = 1, 2 do
            local cad = create "korahost.application"
            check.equal(cad:Bind("DemoCAD", "7.1"), true)
            check.equal({ cad.CadName, cad.CadVersion }, { "DemoCAD", "7.1" })
            check.equal(cad.Signals, startUp)
            check.equal(wasAsked "info(DemoCAD, DemoCAD 7.1, kora, ifaces, DemoCAD)", true)

            cad:Terminate()
            check.equal(cad.Signals[5], "applicationTerminated")
            check.equal(#cad.Signals, 5)
            check.equal(wasAsked "setApplication(object, 128)", true)
        end
    end,

    ["gets no signal from a framework that does not start, and each once when it does"] = function()
        local cad = create "korahost.application"
        engine.play("framework start", 1)
        check.equal(cad:Bind("DemoCAD", "7.1"), false)
        check.equal(cad.Signals, {})
        engine.play("framework start", 0)
        check.equal(cad:Bind("DemoCAD", "7.1"), true)
        check.equal(cad.Signals, startUp)
        cad:Terminate()
    end,

    ["finds running objects and creates new ones"] = function()
        local cad = create "korahost.application"
        check.equal(cad:GetObject("iface.commservice"):EvalVBSExpression "6 * 7", 42)
        check.equal(cad:CreateObject("tvxtools.config"):GetEntry("section", "key", "default"), "default")
        check.equal(cad:GetObject "tvxtools.config", nil)
        check.equal(cad:CreateObject "iface.commservice", nil)
        check.equal(cad:GetObject(5), nil)
    end,

    ["answers its handlers with 0"] = function()
        check.equal(create("korahost.application"):OncommandLineInitialized(), 0)
    end,
}

-- Left bound: the host has to hand it back before it closes the script, which runs this finalizer.
create("korahost.application"):Bind("DemoCAD", "7.1")
engine.journal()
atTheEnd = setmetatable({}, {
    __gc = function()
        if wasAsked "setApplication(object, 128)" then return end
        print "FAILED  the application was not handed back"
        os.exit(1)
    end,
})
