// The proxy of the CAD Datamanagement service: one call creates or updates an item, its revision and their datasets,
// and brings the local files in. If a file does not arrive, what the call created is deleted again; what it changed in
// existing objects stays.
#pragma once

#include "ifaces/teamcenter/apps/KoraTeamcenter/services/serviceProxy.h"
#include "peers/teamcenter/client/cadDatamanagementService.h"

class prx_Teamcenter_Services_Cad_DatamanagementService
    : public serviceProxyT<prx_Teamcenter_Services_Cad_DatamanagementService,
                           Teamcenter::Services::Cad::DatamanagementService> {
public:
    using serviceProxyT::serviceProxyT;
    static constexpr namesS names{"prx_Teamcenter_Services_Cad_DatamanagementService"};
    static constexpr const char* loadingText = "prx_Teamcenter_Services_Cad_DatamanagementService : Loading the "
                                               "Teamcenter::Services::Cad::DatamanagementService stub !";
    static const proxyMethodEntry members[];

    // Gives "CreatedObjects" and "Item".
    scriptDictionaryC createOrUpdatePart(const scriptDictionaryC& itemData, const scriptDictionaryC& itemRevisionData,
                                         const scriptArrayC& datasetData, bool overwriteDatasetLastModDate);
};

using cadDatamanagementProxyC = prx_Teamcenter_Services_Cad_DatamanagementService;
