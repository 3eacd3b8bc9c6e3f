-- Release status and workflow processes.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local class = "prx_Teamcenter_Services_Workflow_WorkflowService"

local tc, stubs, bolt, nut
local function login()
    tc, stubs = site.login()
    local data = stubs.DatamanagementService
    bolt, nut = data:getItemById("000100"):getRevision "B", data:getItemById("000200"):getRevision "A"
end

local function setStatus(...) return stubs.WorkflowService:setReleaseStatus(...) end

local function statusOf(object)
    local names = {}
    for i, uid in ipairs(teamcenter.object(object:getUID()).release_status_list or {}) do
        names[i] = teamcenter.object(uid).name
    end
    return names
end

-- Takes the arguments by name; a text that is left out is empty.
local function startProcess(named)
    local defaults = { startImmediately = true, name = "Check", processTemplate = "Review", subscribeToEvents = false,
        attachmentTypes = {}, attachments = {}, processResources = {}, subscriptionEventList = {} }
    local arguments = {}
    for name in ([[startImmediately observerKey name subject description processTemplate processOwner attachmentTypes
        attachments deadline container relationType processAssignmentList processResources dependencyTask
        subscribeToEvents subscriptionEventList remoteParent remoteParentAppGuid remoteParentURL]]):gmatch "%a+" do
        local value = named[name]
        if value == nil then value = defaults[name] end
        arguments[#arguments + 1] = value == nil and "" or value
    end
    return stubs.WorkflowService:createProcessInstance(table.unpack(arguments))
end

site.run {
    ["the four operations, in any case"] = function()
        login()
        for _, step in ipairs {
            { "Checked", "Append", "", { "Checked" } },
            { "Released", "APPEND", "", { "Checked", "Released" } },
            { "Geprüft", "rename", "Checked", { "Geprüft", "Released" } },
            { "", "Delete", "Released", { "Geprüft" } },
            { "Obsolete", "Replace", "Geprüft", { "Obsolete" } },
        } do
            check.equal(setStatus(step[1], step[2], step[3], { bolt, nut }), true)
            check.equal({ statusOf(bolt), statusOf(nut) }, { step[4], step[4] })
        end
        check.equal(setStatus("Released", "Append", "", {}), true)
    end,

    ["a wrong operation or object is refused before the request"] = function()
        login()
        local illegal = "setReleaseStatus on " .. class .. " failed : parameter operation has illegal value:"
        for _, case in ipairs {
            { "Add", { "no object" }, illegal .. "Add !" },
            { "", { bolt }, illegal .. " !" },
            { "Append", { bolt, tc:getLoggedInUser() }, "(dyn_cast ModelObject->WorkspaceObject failed) !" },
            { "Append", { bolt, dictionary {} }, "<objects[1]>" },
        } do
            check.contains(check.fails(setStatus, "Released", case[1], "", case[2]).description, case[3])
        end
        check.equal(teamcenter.count "setReleaseStatus", 0)
    end,

    ["a status that the server refuses"] = function()
        login()
        for kind, text in pairs {
            service = "setReleaseStatus on " .. class .. " failed (ServiceException : Locked) !",
            partial = "<message=Locked>",
        } do
            teamcenter.fault { operation = "setReleaseStatus", kind = kind, text = "Locked" }
            local problem = site.failsWithoutChange(setStatus, "Released", "Append", "", { bolt })
            check.equal(problem.source, class .. "::setReleaseStatus")
            check.contains(problem.description, text)
        end
    end,

    ["every argument of a process reaches its place"] = function()
        login()
        local call = { startImmediately = false, observerKey = "observer", name = "Prüfung", subject = "subject",
            description = "description" }
        local context = { processTemplate = "Review", processOwner = "bob", attachmentTypes = { 1, 3 },
            attachments = { bolt:getUID(), nut:getUID() }, deadline = "2031-03-04T05:06:07Z", container = "container",
            relationType = "relation", processAssignmentList = "assignments", processResources = { "r1", "r2" },
            dependencyTask = "task", subscribeToEvents = true, subscriptionEventList = { "e1", "e2", "e3" },
            remoteParent = "parent", remoteParentAppGuid = "guid", remoteParentURL = "url" }
        startProcess(setmetatable(call, { __index = context }))

        local request = teamcenter.request "createProcess"
        for name, value in pairs(call) do check.equal(request[name], value) end
        context.attachmentCount, context.subscriptionEventCount = 2, 3
        check.equal(request.context, context)
    end,

    ["the process comes first, and the fourth text before the third"] = function()
        login()
        local result = startProcess { attachmentTypes = { 1 }, attachments = { bolt:getUID() } }
        local process = table.remove(result, 1)
        check.equal(process:getProxyTypeName(), "prx_TcModelObject")
        check.equal(process:getProperty "object_name", "Check")
        check.equal(result, { process:getUID(), "Check", "Review", "Started" })
    end,

    ["only the fields that are set are traced"] = function()
        login()
        local log = site.logOf(5000, startProcess, { processOwner = "bob", processResources = { "r1" } })
        check.contains(log, class .. "::createProcessInstance : processOwner=bob")
        check.contains(log, class .. "::createProcessInstance : processResources.add r1")
        check.equal(log:find "container=", nil)
    end,

    ["unequal attachment lists and a bad deadline are refused before the request"] = function()
        login()
        local problem = check.fails(startProcess, { attachmentTypes = { 1, 1 }, attachments = { bolt:getUID() } })
        check.equal(problem.description,
            "createProcessInstance on " .. class .. " failed : attachmentTypes.size() != attachmentList.size() !")
        check.fails(startProcess, { deadline = "tomorrow" })
        check.equal(teamcenter.count "createProcess", 0)
    end,

    ["an answer without exactly one process"] = function()
        login()
        teamcenter.fault { operation = "createProcess", kind = "partial", text = "No template" }
        check.contains(site.failsWithoutChange(startProcess, {}).description, "<message=No template>")

        for _, kind in ipairs { "none", "more" } do
            teamcenter.fault { operation = "createProcess", kind = kind, field = "created" }
            check.equal(check.fails(startProcess, {}).description,
                "createProcessInstance on " .. class .. " failed : No valid process created !")
        end
    end,
}
