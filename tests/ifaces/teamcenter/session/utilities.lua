-- The members of the entry object that need no server.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local tc = create "iface.teamcenter"

site.run {
    ["a folder name is escaped"] = function()
        check.equal(tc:escapeFolderName [[In/Out\Größe]], [[In\/Out\\Größe]])
    end,

    ["the date of a file, in local time"] = function()
        local parts = { ref(), ref(), ref(), ref(), ref(), ref(), ref() }
        check.equal(tc:getFileModificationDate(site.write("part.prt", "x"), table.unpack(parts)), true)
        local time = {}
        for i, name in ipairs { "year", "month", "day", "hour", "min", "sec" } do time[name] = parts[i].value end
        assert(math.abs(os.time(time) - os.time()) < 60 and parts[7].value < 1000)
    end,

    ["a missing file has no date"] = function()
        local year, month = ref(7), ref()
        check.equal(tc:getFileModificationDate(site.folder .. "/missing", year, month, ref(), ref(), ref(), ref(), ref()), false)
        check.equal({ year.value, month.value }, { 7, 0 })
    end,

    ["milliseconds since 1970"] = function()
        check.equal(tc:timeToEpochTime(2024, 2, 29, 13, 5, 9, 5), "1709211909005")
        check.equal(tc:timeToEpochTime(1970, 1, 1, 0, 0, 1, 50), "1050")
        check.equal(tc:timeToEpochTime(2100, 1, 1, 0, 0, 0, 500), "4102444800500")
        check.fails(tc.timeToEpochTime, tc, 2023, 2, 29, 0, 0, 0, 0)
    end,

    ["testFunc takes a text, any value and a list"] = function()
        check.equal(#tc:testFunc("a", 1.5, { 1 }), 2)
    end,
}
