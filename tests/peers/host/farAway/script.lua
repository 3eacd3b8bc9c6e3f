local check = require "tests.check"

check.run {
    ["the path of the script arrives whole"] = function() check.contains(arg[0], "größe-размер") end,
    ["require finds a file beside it"] = function() check.equal(require "neighbour", "next door") end,
}
