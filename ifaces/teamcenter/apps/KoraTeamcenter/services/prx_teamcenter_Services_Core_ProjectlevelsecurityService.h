// The proxy of the Projectlevelsecurity service: one request puts some objects into projects and takes others out.
#pragma once

#include "ifaces/teamcenter/apps/KoraTeamcenter/services/serviceProxy.h"
#include "peers/teamcenter/client/projectlevelsecurityService.h"

class prx_Teamcenter_Services_Core_ProjectlevelsecurityService
    : public serviceProxyT<prx_Teamcenter_Services_Core_ProjectlevelsecurityService,
                           Teamcenter::Services::Core::ProjectlevelsecurityService> {
public:
    using serviceProxyT::serviceProxyT;
    static constexpr namesS names{"prx_Teamcenter_Services_Core_ProjectlevelsecurityService"};
    static constexpr const char* loadingText = "prx_Teamcenter_Services_Core_ProjectlevelSecurityService : Loading the "
                                               "Teamcenter::Services::Core::ProjectlevelsecurityService stub !";
    static const proxyMethodEntry members[];

    // Gives 1 or fails.
    int32_t assignOrRemoveObjects(const mzComVariantArrayC& projects, const mzComVariantArrayC& objectsToAssign,
                                  const mzComVariantArrayC& objectsToRemove);
};

using projectlevelsecurityProxyC = prx_Teamcenter_Services_Core_ProjectlevelsecurityService;
