-- The table `teamcenter` of korahost: what scripts put into the server they get back, and their mistakes are reported.
local check = require "tests.check"

local cases = {}

function cases.valuesOfEveryKindComeBack()
    teamcenter.reset()
    local bolt = teamcenter.find {type = "Item", properties = {item_id = "000100"}}[1]
    local properties = {
        stringValue = "Größe", intValue = -7, doubleValue = 0.1, boolValue = false, objectValue = bolt,
        dateValue = "2040-02-29T13:05:00Z", stringValues = {"b", "", "a"}, doubleValues = {1.0, 2.5}, intValues = {},
    }
    local stored = teamcenter.object(teamcenter.addObject {type = "SampleForm", properties = properties})
    for name, value in pairs(properties) do check.equal(stored[name], value) end
    check.equal(stored.shortValue, nil)

    teamcenter.changeObject {uid = stored.uid, properties = {intValue = {}}}
    check.equal(teamcenter.object(stored.uid).intValue, nil)

    local bytes = "\0\255\r\n\26"
    check.equal(teamcenter.object(teamcenter.addObject {type = "ImanFile", content = bytes}).content, bytes)
end

function cases.theSnapshotFollowsTheObjects()
    teamcenter.reset()
    local before = teamcenter.snapshot()
    local folder = teamcenter.addObject {type = "Folder"}
    assert(teamcenter.snapshot() ~= before)
    teamcenter.removeObject(folder)
    check.equal(teamcenter.object(folder), nil)
    check.equal(teamcenter.snapshot(), before)
end

function cases.mistakesAreErrorsAndChangeNothing()
    teamcenter.reset()
    local before = teamcenter.snapshot()
    local endless = {}
    endless.type = endless
    for _, case in ipairs {
        {"addObjekt", {}, "no command"},
        {"addObject", {typ = "Folder"}, "takes no 'typ'"},
        {"addObject", {type = "Nothing"}, "no type"},
        {"addObject", {type = "Folder", properties = {colour = "red"}}, "no property colour"},
        {"addObject", {type = "SampleForm", properties = {shortValue = 40000}}, "no value for shortValue"},
        {"addObject", {type = "Folder", properties = {contents = {"nobody"}}}, "no object"},
        {"addObject", {type = print}, "takes no function"},
        {"addObject", endless, "nested too deeply"},
        {"count", "logIn", "no operation"},
        {"fault", {operation = "login", kind = "flood"}, "no kind of fault"},
    } do
        check.contains(check.fails(teamcenter[case[1]], case[2]), case[3])
    end
    check.equal(teamcenter.snapshot(), before)
end

check.run(cases)
