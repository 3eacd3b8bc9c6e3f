// The local files of an operation that creates or updates datasets. They are noted by client id before its request,
// then matched with the write tickets of the answer, uploaded and committed.
#pragma once

#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_FilemanagementService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/scriptInput.h"

class localFilesC {
public:
    // An operation may name itself differently in the log and to the script.
    localFilesC(const operationC& operation, const operationC& raisedAs) : operation_(operation), raisedAs_(raisedAs) {}

    // For every file of the request; one with a "filePath" is to be uploaded. Fails when that has no "clientId" of
    // its own, by which alone its ticket is found; an empty path without one is no file.
    void add(const scriptRecordC& file);
    bool empty() const { return paths_.empty(); }

    // Both fail for a ticket without a path. A new dataset also needs a ticket for every path, while an update may
    // pass a file over.
    void storeInNewDataset(filemanagementProxyC& files, const std::vector<commit2010C>& commits) const;
    void storeInParts(filemanagementProxyC& files, const std::vector<commit2008C>& commits) const;

private:
    filesByTicketC pathsByTicket(const auto& commits, bool everyPathNeedsTicket) const;
    [[noreturn]] void fail(const mzComStringC& text) const;

    operationC operation_;
    operationC raisedAs_;
    std::set<std::string> clientIds_;
    std::map<std::string, std::string> paths_;
};
