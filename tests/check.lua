-- What the script tests share. A test file hands `run` its cases; a case fails by raising an error.
local check = {}

local function show(value)
    if type(value) == "string" then return ("%q"):format(value) end
    if type(value) ~= "table" then return tostring(value) end
    local fields = {}
    for key, field in pairs(value) do fields[#fields + 1] = tostring(key) .. " = " .. show(field) end
    table.sort(fields)
    return "{" .. table.concat(fields, ", ") .. "}"
end

local function same(a, b)
    if type(a) == "number" and type(b) == "number" then return a == b and math.type(a) == math.type(b) end
    if type(a) ~= "table" or type(b) ~= "table" then return a == b end
    for key, field in pairs(a) do
        if not same(field, b[key]) then return false end
    end
    for key in pairs(b) do
        if a[key] == nil then return false end
    end
    return true
end

-- Tables are compared by content, and 1 is not 1.0.
function check.equal(actual, expected)
    if not same(actual, expected) then error(("expected %s\n     got %s"):format(show(expected), show(actual)), 2) end
end

function check.contains(text, part)
    text = tostring(text)
    if not text:find(part, 1, true) then error(("no %s in %s"):format(show(part), show(text)), 2) end
end

-- Gives the error that the call raises.
function check.fails(call, ...)
    local succeeded, raised = pcall(call, ...)
    if succeeded then error("expected an error, got " .. show(raised), 2) end
    return raised
end

-- Runs every function of {name = function}, in the order of the names, and fails at the end if any of them did.
function check.run(cases)
    local names, failures = {}, 0
    for name in pairs(cases) do names[#names + 1] = name end
    table.sort(names)
    for _, name in ipairs(names) do
        local passed, report = xpcall(cases[name], function(raised) return debug.traceback(tostring(raised), 2) end)
        print((passed and "ok      " or "FAILED  ") .. name)
        if not passed then
            print(report)
            failures = failures + 1
        end
    end
    if failures > 0 or #names == 0 then error(("%d of %d cases failed"):format(failures, #names), 0) end
end

return check
