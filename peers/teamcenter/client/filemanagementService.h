// The Filemanagement service hands out the tickets with which FccProxy moves files, and turns what was uploaded into
// files of a dataset.
#pragma once

#include "peers/teamcenter/client/service.h"

namespace Teamcenter::Services::Core {

struct FileInput {
    std::string clientId{};
    std::string fileName{};
    std::string namedReferenceName{};
    bool isText = false;
    bool allowReplace = false;
    TC_FIELDS(clientId, fileName, namedReferenceName, isText, allowReplace)
};

struct FileTicket {
    FileInput file{};
    std::string ticket{};
    TC_FIELDS(file, ticket)
};

struct WriteTicketInput {
    AutoPtr<Model::Dataset> dataset{};
    bool createNewVersion = false;
    std::vector<FileInput> files{};
    TC_FIELDS(dataset, createNewVersion, files)
};

namespace _2006_03::Filemanagement {

struct CommitDatasetFileInfo {
    AutoPtr<Model::Dataset> dataset{};
    bool createNewVersion = false;
    std::vector<FileTicket> tickets{};
    TC_FIELDS(dataset, createNewVersion, tickets)
};

} // namespace _2006_03::Filemanagement

class FilemanagementService : public ServiceOf<FilemanagementService> {
public:
    using Commits = std::vector<_2006_03::Filemanagement::CommitDatasetFileInfo>;

    Response<std::map<AutoPtr<Model::ImanFile>, std::string>>
    getFileReadTickets(const std::vector<AutoPtr<Model::ImanFile>>& files);
    Response<Commits> getDatasetWriteTickets(const std::vector<WriteTicketInput>& inputs);
    // A file takes the place of one with the same name and reference name only if it allows that.
    ServiceData commitDatasetFiles(const Commits& inputs);
};

} // namespace Teamcenter::Services::Core
