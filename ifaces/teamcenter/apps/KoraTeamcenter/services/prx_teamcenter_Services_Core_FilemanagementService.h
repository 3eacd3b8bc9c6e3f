// The proxy of the Filemanagement service and the file-client cache. A download takes a read ticket and the transfer;
// an upload takes write tickets, the transfer, and the commit that makes the files part of their dataset.
#pragma once

#include "ifaces/teamcenter/apps/KoraTeamcenter/objects/tcProxyClasses.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/session/stubContainer.h"
#include "peers/teamcenter/client/cadDatamanagementService.h"
#include "peers/teamcenter/client/datamanagementService.h"

// Three services answer commit records, each in a type of its own.
using commit2006C = Teamcenter::Services::Core::_2006_03::Filemanagement::CommitDatasetFileInfo;
using commit2008C = Teamcenter::Services::Cad::_2008_06::Datamanagement::CommitDatasetFileInfo;
using commit2010C = Teamcenter::Services::Core::_2010_04::Datamanagement::CommitDatasetFileInfo;

// Local paths or file names, each under its ticket.
using filesByTicketC = std::map<std::string, std::string>;

// What answers a flag gives true or fails.
class prx_Teamcenter_Services_Core_FilemanagementService
    : public serviceProxyT<prx_Teamcenter_Services_Core_FilemanagementService,
                           Teamcenter::Services::Core::FilemanagementService> {
public:
    using serviceProxyT::serviceProxyT;
    static constexpr namesS names{"prx_Teamcenter_Services_Core_FilemanagementService"};
    static constexpr const char* loadingText = "prx_Teamcenter_Services_Core_FilemanagementService : Loading the "
                                               "Teamcenter::Services::Core::FilemanagementService stub !";
    static const proxyMethodEntry members[];

    mzComStringC getFileReadTicket(const mzComPtrT<prx_TcImanFile>& prxImanFile);
    bool downloadFileToDisk(const mzComStringC& fileReadTicket, const mzComStringC& path, const mzComStringC& fileName);

    scriptDictionaryC getDatasetWriteTickets(const scriptDictionaryC& data);
    bool uploadFilesToTeamcenter(const filesByTicketC& ticketPathMap);
    bool commitDatasetFiles(const scriptDictionaryC& data);
    bool commitDatasetFiles2006(const std::vector<commit2006C>& commitInfo);
    bool commitDatasetFiles2008(const std::vector<commit2008C>& commitInfo);
    bool commitDatasetFiles2010(const std::vector<commit2010C>& commitInfo);

private:
    bool uploadFilesOfScript(const scriptDictionaryC& ticketPathMap);
};

using filemanagementProxyC = prx_Teamcenter_Services_Core_FilemanagementService;
