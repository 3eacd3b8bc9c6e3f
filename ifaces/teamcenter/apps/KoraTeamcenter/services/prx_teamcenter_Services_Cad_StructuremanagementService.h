// The proxy of the CAD Structuremanagement service: it writes and reads the parts that lie directly below an assembly.
// Reading opens the structure on the server, where it stays until the session ends.
#pragma once

#include "ifaces/teamcenter/apps/KoraTeamcenter/objects/tcProxyClasses.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/serviceProxy.h"
#include "peers/teamcenter/client/structuremanagementService.h"

class prx_Teamcenter_Services_Cad_StructuremanagementService
    : public serviceProxyT<prx_Teamcenter_Services_Cad_StructuremanagementService,
                           Teamcenter::Services::Cad::StructuremanagementService> {
public:
    using serviceProxyT::serviceProxyT;
    static constexpr namesS names{"prx_Teamcenter_Services_Cad_StructuremanagementService"};
    static constexpr const char* loadingText = "prx_Teamcenter_Services_Cad_StructuremanagementService : Loading the "
                                               "Teamcenter::Services::Cad::StructuremanagementService stub !";
    static const proxyMethodEntry members[];

    // Gives each child's occurrence under its client id.
    scriptDictionaryC createOrUpdateRelativeStructure(const scriptDictionaryC& parentInfo,
                                                      const scriptArrayC& childInfo, const scriptDictionaryC& prefInfo);
    // In the order of the lines: the revisions of a precise structure, the items of an imprecise one.
    mzComVariantArrayC getReferencedParts(const mzComPtrT<prx_TcItemRevision>& itemRevision, bool keepMultiOccurrences);
    mzComPtrT<prx_TcModelObject> getRootBOMLine(const mzComPtrT<prx_TcItemRevision>& itemRevision);

private:
    modelObjectC openTopLine(const mzComPtrT<prx_TcItemRevision>& itemRevision, const operationC& operation);
};

using cadStructuremanagementProxyC = prx_Teamcenter_Services_Cad_StructuremanagementService;
