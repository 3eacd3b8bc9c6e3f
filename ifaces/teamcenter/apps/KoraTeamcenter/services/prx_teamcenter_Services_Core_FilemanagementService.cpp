#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_FilemanagementService.h"

#include "ifaces/teamcenter/apps/KoraTeamcenter/services/scriptInput.h"
#include "libs/KoraCore/loader/proxy/proxyFactory.h"
#include "libs/platform/platform.h"
#include "peers/teamcenter/client/fccProxy.h"

using Teamcenter::Services::Core::FileInput;
using Teamcenter::Soa::Client::FccException;
using Teamcenter::Soa::Client::FccProxy;

const proxyMethodEntry filemanagementProxyC::members[] = {
    method<&filemanagementProxyC::getFileReadTicket>("getFileReadTicket"),
    method<&filemanagementProxyC::downloadFileToDisk>("downloadFileToDisk"),
    method<&filemanagementProxyC::uploadFilesOfScript>("uploadFilesToTeamcenter"),
    method<&filemanagementProxyC::getDatasetWriteTickets>("getDatasetWriteTickets"),
    method<&filemanagementProxyC::commitDatasetFiles>("commitDatasetFiles"),
    {},
};

namespace {

const proxyAutoRegisterT<filemanagementProxyC> registration;

using errorCodesByTicketC = std::map<std::string, int>;

mzComStringC errorListOf(const errorCodesByTicketC& failures, const filesByTicketC& files) {
    mzComStringC list;
    for (const auto& [ticket, code] : failures) {
        const auto file = files.find(ticket);
        list += messageOf(list.isEmpty() ? "" : " | ", ticket, " :: ErrorCode: ", code,
                          " :: File: ", file != files.end() ? file->second : std::string());
    }
    return "{" + list + "}";
}

// By the rules of Windows, where a colon names a drive or a stream and blanks after ".." don't count.
bool staysInsideItsFolder(mzComStringC fileName) {
    fileName.replace("\\", "/");
    if (fileName.startsWith('/') || fileName.contains(':')) return false;
    for (fileName.replace(" ", ""); !fileName.isEmpty();)
        if (fileName.takeToken("/") == "..") return false;
    return true;
}

// The request for tickets and the commit begin alike.
template<class Record>
Record datasetRecordOf(const scriptRecordC& data) {
    return {.dataset = std::dynamic_pointer_cast<tcModel::Dataset>(data.mandatory("Dataset").object()),
            .createNewVersion = data["CreateNewVersion"].flag(nonZero)};
}

FileInput fileInputOf(const scriptRecordC& file, const char* list, size_t position) {
    return {.clientId = file.has("ClientId") ? file["ClientId"].tcText() : comToTcString(messageOf("XXX", position)),
            .fileName = file.mandatory("FileName", list).tcText(),
            .namedReferenceName = file.mandatory("NamedReferenceName", list).tcText(),
            .isText = file["IsText"].flag(nonZero),
            .allowReplace = file["AllowReplace"].flag(nonZero)};
}

scriptDictionaryC ticketDictionaryOf(const Teamcenter::Services::Core::FileTicket& entry) {
    return dictionaryWith({{"AllowReplace", int32_t(entry.file.allowReplace)},
                           {"ClientId", tcToComString(entry.file.clientId)},
                           {"FileName", tcToComString(entry.file.fileName)},
                           {"IsText", int32_t(entry.file.isText)},
                           {"NamedReferenceName", tcToComString(entry.file.namedReferenceName)},
                           {"Ticket", tcToComString(entry.ticket)}});
}

scriptDictionaryC commitDictionaryOf(const commit2006C& commit, const prx_TcAPI& api) {
    return dictionaryWith({{"CreateNewVersion", int32_t(commit.createNewVersion)},
                           {"Dataset", makeProxy<prx_TcDataset>(commit.dataset, api)},
                           {"DatasetFileTicketInfos", arrayWith(commit.tickets, ticketDictionaryOf)}});
}

template<class Target, class Source>
std::vector<Target> convertCommits(const std::vector<Source>& commits) {
    std::vector<Target> copies;
    for (const Source& commit : commits) {
        Target& copy = copies.emplace_back(Target{commit.dataset, commit.createNewVersion});
        for (const auto& entry : commit.tickets) copy.tickets.push_back({entry.file, entry.ticket});
    }
    return copies;
}

} // namespace

mzComStringC filemanagementProxyC::getFileReadTicket(const mzComPtrT<prx_TcImanFile>& prxImanFile) {
    const auto operation = enter("getFileReadTicket(prxImanFile)");
    const std::vector files{prxImanFile->getImanFileAutoPtr()};
    const auto response = [&] {
        try {
            operation.trace("calling getFileReadTickets on FilemanagementService stub!");
            return service().getFileReadTickets(files);
        } catch (...) {
            operation.error("catched(...) throwing ExecuteException !");
            operation.raiseInstead("getFileReadTickets-Service-Request failed. (...) !");
        }
    }();
    checkPartialErrors(operation, response.serviceData);
    operation.trace("call getFileReadTickets on FilemanagementService stub succeeded !");

    if (const size_t count = response.output.size(); count != 1) {
        operation.error("got ", count, " FileReadTickets (excpected 1) throwing ExecuteException !");
        operation.raise("Got ", count, " FileReadTickets (excpected 1) !");
    }
    return tcToComString(response.output.begin()->second);
}

bool filemanagementProxyC::downloadFileToDisk(const mzComStringC& fileReadTicket, const mzComStringC& path,
                                              const mzComStringC& fileName) {
    const auto operation = enter("downloadFileToDisk(fileReadTicket, path, fileName)");
    if (!staysInsideItsFolder(fileName))
        operation.fail("The file name <", fileName, "> leads out of the folder <", path, "> !");
    const filesByTicketC files{{comToTcString(fileReadTicket), comToTcString(fileName)}};
    const std::string folder = comToTcString(path);

    const char* const failed = "Method FccProxy::DownloadFileToLocation failed: ";
    errorCodesByTicketC failures;
    try {
        FccProxy().downloadFilesToLocation(files, folder, failures);
    } catch (const FccException& thrown) {
        operation.error("catched(Teamcenter::Soa::Client::FccException: ", thrown.msg(),
                        ") throwing ExecuteException!");
        operation.raise(failed, thrown.msg(), ".");
    } catch (...) {
        operation.error("catched(...) throwing ExecuteException !");
        operation.raiseInstead(failed, "unknown error.");
    }
    std::erase_if(failures, [](const auto& file) { return file.second == 0; });
    if (!failures.empty()) operation.fail(failed, errorListOf(failures, files));
    return true;
}

scriptDictionaryC filemanagementProxyC::getDatasetWriteTickets(const scriptDictionaryC& data) {
    const auto operation = enter("getDatasetWriteTickets(data)");
    const scriptRecordC record(data, operation);
    auto input = datasetRecordOf<Teamcenter::Services::Core::WriteTicketInput>(record);
    const char* const list = "DatasetFileInfos";
    for (const scriptRecordC& file : record[list].records())
        input.files.push_back(fileInputOf(file, list, input.files.size()));

    const auto response = service().getDatasetWriteTickets({input});
    checkPartialErrors(operation, response.serviceData);
    if (response.output.size() != 1)
        operation.fail("getDatasetWriteTickets returned ", response.output.size(),
                       " CommitDatasetFileInfo objects, expected exactly 1!");
    return commitDictionaryOf(response.output.front(), api());
}

bool filemanagementProxyC::uploadFilesOfScript(const scriptDictionaryC& ticketPathMap) {
    const operationC operation = named("uploadFilesToTeamcenter");
    filesByTicketC paths;
    for (auto& [ticket, path] : scriptInputC(ticketPathMap, operation, "ticketPathMap").record().pairs())
        paths.emplace(std::move(ticket), std::move(path));
    return uploadFilesToTeamcenter(paths);
}

bool filemanagementProxyC::uploadFilesToTeamcenter(const filesByTicketC& ticketPathMap) {
    const auto operation = enter("uploadFilesToTeamcenter(ticketPathMap)");
    const auto fail = [&](const mzComStringC& reason, const char* ending, const auto&... logEntry) {
        setTcLastErrorText("Uploading files to Teamcenter failed: " + reason);
        operation.error(logEntry...);
        operation.raise("Method FccProxy::uploadFilesToTeamcenter failed: ", reason, ending);
    };

    errorCodesByTicketC failures;
    try {
        FccProxy().uploadFiles(ticketPathMap, failures);
    } catch (const FccException& thrown) {
        const mzComStringC reason = messageOf(thrown.msg());
        fail(reason, ".", "catched(Teamcenter::Soa::Client::FccException: ", reason, ") throwing ExecuteException !");
    } catch (...) {
        platform::rethrowThreadExit();
        fail("unknown error", ".", "catched(...) throwing ExecuteException !");
    }
    if (!failures.empty()) {
        const mzComStringC list = errorListOf(failures, ticketPathMap);
        fail(list, "", "uploadFiles(..) failed: ", list);
    }
    return true;
}

bool filemanagementProxyC::commitDatasetFiles(const scriptDictionaryC& data) {
    const auto operation = enter("commitDatasetFiles(data)");
    const scriptRecordC record(data, operation);
    auto commit = datasetRecordOf<commit2006C>(record);
    const char* const list = "DatasetFileTicketInfos";
    for (const scriptRecordC& file : record[list].records())
        commit.tickets.push_back(
            {fileInputOf(file, list, commit.tickets.size()), file.mandatory("Ticket", list).tcText()});
    return checkPartialErrors(named("commitDatasetFiles2006"), service().commitDatasetFiles({commit}));
}

bool filemanagementProxyC::commitDatasetFiles2006(const std::vector<commit2006C>& commitInfo) {
    const auto operation = enter("commitDatasetFiles2006(commitInfo)");
    return checkPartialErrors(operation, service().commitDatasetFiles(commitInfo));
}

bool filemanagementProxyC::commitDatasetFiles2008(const std::vector<commit2008C>& commitInfo) {
    const auto operation = enter("commitDatasetFiles2008(commitInfo)");
    return commitDatasetFiles2006(convertCommits<commit2006C>(commitInfo));
}

bool filemanagementProxyC::commitDatasetFiles2010(const std::vector<commit2010C>& commitInfo) {
    const auto operation = enter("commitDatasetFiles2010(commitInfo)");
    return commitDatasetFiles2008(convertCommits<commit2008C>(commitInfo));
}
