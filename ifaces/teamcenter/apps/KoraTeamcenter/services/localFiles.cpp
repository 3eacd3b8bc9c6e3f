#include "ifaces/teamcenter/apps/KoraTeamcenter/services/localFiles.h"

namespace {

mzComStringC noTicketText(const std::string& clientId) {
    return messageOf("Got no FileWriteTicket for clientId <", clientId, "> !");
}

} // namespace

void localFilesC::add(const scriptRecordC& file) {
    const std::string clientId = file["clientId"].tcText();
    if (file.has("filePath")) {
        const std::string path = file["filePath"].tcText();
        if (file.has("clientId"))
            paths_.emplace(clientId, path);
        else if (!path.empty())
            fail(messageOf("Got no clientId for the file <", path, "> !"));
    }
    if (!clientIds_.insert(clientId).second && paths_.contains(clientId))
        fail(messageOf("Got more than one file for clientId <", clientId, "> !"));
}

filesByTicketC localFilesC::pathsByTicket(const auto& commits, bool everyPathNeedsTicket) const {
    filesByTicketC matched;
    auto withoutTicket = paths_;
    for (const auto& commit : commits) {
        for (const auto& entry : commit.tickets) {
            const auto path = paths_.find(entry.file.clientId);
            if (path == paths_.end()) fail(noTicketText(entry.file.clientId));
            matched.emplace(entry.ticket, path->second);
            withoutTicket.erase(path->first);
        }
    }
    for (const auto& [clientId, path] : withoutTicket) {
        if (everyPathNeedsTicket) fail(noTicketText(clientId));
        operation_.error(noTicketText(clientId), " The file <", path, "> is not uploaded.");
    }
    return matched;
}

void localFilesC::storeInNewDataset(filemanagementProxyC& files, const std::vector<commit2010C>& commits) const {
    files.uploadFilesToTeamcenter(pathsByTicket(commits, true));
    files.commitDatasetFiles2010(commits);
}

void localFilesC::storeInParts(filemanagementProxyC& files, const std::vector<commit2008C>& commits) const {
    files.uploadFilesToTeamcenter(pathsByTicket(commits, false));
    files.commitDatasetFiles2008(commits);
}

void localFilesC::fail(const mzComStringC& text) const {
    setTcLastErrorText(text);
    operation_.error(text);
    raisedAs_.raise(text);
}
