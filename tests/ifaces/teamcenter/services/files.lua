-- The Filemanagement service: download, upload and commit.
local check = require "tests.check"
local site = require "tests.ifaces.teamcenter.site"

local class = "prx_Teamcenter_Services_Core_FilemanagementService"
local tc, service, notes

local function login()
    local stubs
    tc, stubs = site.login()
    service = stubs.FilemanagementService
    notes = stubs.DatamanagementService:getObjectsByUID(teamcenter.find { type = "Text" })[1]
end

local function readTicket(position)
    return service:getFileReadTicket(notes:getNamedReferencesByType("ImanFile")[position or 1])
end

local function download(position, name)
    local path = site.folder .. "/" .. name
    os.remove(path)
    check.equal(service:downloadFileToDisk(readTicket(position), site.folder, name), true)
    return site.read(path)
end

-- Gives the commit dictionary and the tickets.
local function writeTickets(...)
    local files, tickets = array {}, {}
    for _, fields in ipairs { ... } do
        fields.NamedReferenceName = "Text"
        files:Add(dictionary(fields))
    end
    local commit = service:getDatasetWriteTickets(dictionary { Dataset = notes, DatasetFileInfos = files })
    for i, entry in pairs(commit:Item "DatasetFileTicketInfos") do tickets[i + 1] = entry:Item "Ticket" end
    return commit, table.unpack(tickets)
end

site.run {
    ["files come back byte for byte"] = function()
        login()
        local bytes = {}
        for byte = 0, 255 do bytes[byte + 1] = string.char(byte) end
        local binary = (table.concat(bytes) .. "\r\n"):rep(1000)
        local commit, first, second = writeTickets({ FileName = "Maße.bin" }, { FileName = "empty" })
        check.equal(service:uploadFilesToTeamcenter(dictionary {
            [first] = site.write("binary", binary), [second] = site.write("empty", ""),
        }), true)
        check.equal(service:commitDatasetFiles(commit), true)
        check.equal({ download(1, "a..b"), download(2, "second") == binary, download(3, "third") },
            { "M8 x 40\n", true, "" })
    end,

    ["a file is replaced only when that is allowed"] = function()
        login()
        local function upload(allowReplace)
            local commit, ticket = writeTickets { FileName = "notes.txt", AllowReplace = allowReplace }
            service:uploadFilesToTeamcenter(dictionary { [ticket] = site.write("replacement", "M8 x 45\n") })
            return commit
        end
        local raised = site.failsWithoutChange(service.commitDatasetFiles, upload())
        check.equal(raised.source, class .. "::commitDatasetFiles2006")
        service:commitDatasetFiles(upload(true))
        check.equal(download(1, "replaced"), "M8 x 45\n")
    end,

    ["the commit dictionary carries the request to the commit"] = function()
        login()
        local commit = service:getDatasetWriteTickets(dictionary {
            Dataset = notes, CreateNewVersion = 2,
            DatasetFileInfos = array {
                dictionary { ClientId = "own", FileName = "a", NamedReferenceName = "Text", IsText = true },
                dictionary { FileName = "b", NamedReferenceName = "Other", AllowReplace = 1 },
            },
        })
        local second = commit:Item("DatasetFileTicketInfos"):Item(1)
        check.equal(commit:Keys()._array, { "CreateNewVersion", "Dataset", "DatasetFileTicketInfos" })
        check.equal(second:Keys()._array,
            { "AllowReplace", "ClientId", "FileName", "IsText", "NamedReferenceName", "Ticket" })
        check.equal({ commit:Item "CreateNewVersion", second:Item "AllowReplace", second:Item "IsText" }, { 1, 1, 0 })

        pcall(service.commitDatasetFiles, commit)
        local sent = teamcenter.request("commitDatasetFiles").inputs[1]
        check.equal({ sent.dataset, sent.createNewVersion, sent.tickets[2].ticket },
            { notes:getUID(), true, second:Item "Ticket" })
        check.equal({ sent.tickets[1].file, sent.tickets[2].file }, {
            { clientId = "own", fileName = "a", namedReferenceName = "Text", isText = true, allowReplace = false },
            { clientId = "XXX1", fileName = "b", namedReferenceName = "Other", isText = false, allowReplace = true },
        })
    end,

    ["missing and wrong keys are refused before the request"] = function()
        login()
        local lists = { getDatasetWriteTickets = "DatasetFileInfos", commitDatasetFiles = "DatasetFileTicketInfos" }
        for member, list in pairs(lists) do
            local function with(file) return dictionary { Dataset = notes, [list] = array { file } } end
            site.refuses(member, service[member], {
                { dictionary {}, "Missing mandatory parameter <Dataset>!" },
                {
                    dictionary { Dataset = dictionary {} },
                    "The parameter <Dataset> is not a valid Teamcenter object !",
                },
                { with(dictionary {}), "Missing mandatory parameter <" .. list .. ".FileName>!" },
                {
                    with(dictionary { FileName = "a" }),
                    "Missing mandatory parameter <" .. list .. ".NamedReferenceName>!",
                },
                { with "a", "The parameter <" .. list .. "[0]> is not a dictionary !" },
            })
        end
        local noTicket = dictionary { FileName = "a", NamedReferenceName = "Text" }
        site.refuses("commitDatasetFiles", service.commitDatasetFiles, { {
            dictionary { Dataset = notes, DatasetFileTicketInfos = array { noTicket } },
            "Missing mandatory parameter <DatasetFileTicketInfos.Ticket>!",
        } })
        site.refuses("uploadFiles", service.uploadFilesToTeamcenter,
            { { array { "path" }, "The parameter <ticketPathMap> is not a dictionary !" } })
        check.contains(check.fails(service.getFileReadTicket, dictionary {}), "type mismatch on parameter 1")
    end,

    ["tickets that are not given fail"] = function()
        login()
        local records = "getDatasetWriteTickets returned %d CommitDatasetFileInfo objects, expected exactly 1!"
        for _, case in ipairs {
            { readTicket, "getFileReadTickets", "none", "Got 0 FileReadTickets (excpected 1) !" },
            { readTicket, "getFileReadTickets", "foreign", "getFileReadTickets-Service-Request failed. (...) !" },
            { readTicket, "getFileReadTickets", "partial", "getFileReadTicket failed. (partial error(s) occured). " },
            { writeTickets, "getDatasetWriteTickets", "none", records:format(0) },
            { writeTickets, "getDatasetWriteTickets", "more", records:format(2) },
            {
                writeTickets, "getDatasetWriteTickets", "partial",
                "getDatasetWriteTickets failed. (partial error(s) occured). ",
            },
        } do
            teamcenter.fault { operation = case[2], kind = case[3] }
            check.contains(site.failsWithoutChange(case[1]).description, case[4])
        end
        check.contains(check.fails(service.getFileReadTicket, notes), "getFileReadTicket failed. (partial")
    end,

    ["a failed upload names its reason"] = function()
        login()
        local upload = dictionary { B = "b.prt", A = "a.prt" }
        for _, case in ipairs {
            { { kind = "fcc", text = "Disk full" }, "Disk full", "." },
            { { kind = "foreign" }, "unknown error", "." },
            {
                { kind = "file", code = 7 }, "{A :: ErrorCode: 7 :: File: a.prt | B :: ErrorCode: 7 :: File: b.prt}",
                "",
            },
        } do
            case[1].operation = "uploadFiles"
            teamcenter.fault(case[1])
            local raised = check.fails(service.uploadFilesToTeamcenter, upload)
            check.equal({ raised.source, raised.description, tc:getLastErrorText() }, {
                class .. "::uploadFilesToTeamcenter",
                "Method FccProxy::uploadFilesToTeamcenter failed: " .. case[2] .. case[3],
                "Uploading files to Teamcenter failed: " .. case[2],
            })
        end
        check.equal(service:uploadFilesToTeamcenter(dictionary {}), true)
    end,

    ["a failed download names its reason"] = function()
        login()
        local ticket = readTicket()
        for reason, fault in pairs {
            ["Cache down."] = { kind = "fcc", text = "Cache down" },
            ["unknown error."] = { kind = "foreign" },
            ["{" .. ticket .. " :: ErrorCode: 7 :: File: lost.txt}"] = { kind = "file", code = 7 },
        } do
            fault.operation = "downloadFilesToLocation"
            teamcenter.fault(fault)
            check.equal(check.fails(service.downloadFileToDisk, ticket, site.folder, "lost.txt").description,
                "Method FccProxy::DownloadFileToLocation failed: " .. reason)
        end
        check.contains(check.fails(service.downloadFileToDisk, ticket, site.folder .. "/gone", "lost.txt"),
            "ErrorCode: 3")
    end,

    ["a download stays inside its folder"] = function()
        login()
        local ticket, cases = readTicket(), {}
        for i, name in ipairs { "..", "../a", "..\\a", "b/../../a", ".. /a", "/a", "\\\\host\\a", "C:a" } do
            cases[i] = { name, ("The file name <%s> leads out of the folder <%s> !"):format(name, site.folder) }
        end
        site.refuses("downloadFilesToLocation",
            function(name) service:downloadFileToDisk(ticket, site.folder, name) end, cases)
    end,

    ["the code 0 is no failure of a download"] = function()
        login()
        teamcenter.fault { operation = "downloadFilesToLocation", kind = "file", code = 0 }
        check.equal(service:downloadFileToDisk(readTicket(), site.folder, "a.txt"), true)
    end,
}
