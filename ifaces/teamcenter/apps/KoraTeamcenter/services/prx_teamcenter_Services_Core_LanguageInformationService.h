// The proxy of the language information service: which languages the server offers for a purpose.
#pragma once

#include "ifaces/teamcenter/apps/KoraTeamcenter/services/serviceProxy.h"
#include "peers/teamcenter/client/languageinformationService.h"

class prx_Teamcenter_Services_Core_LanguageInformationService
    : public serviceProxyT<prx_Teamcenter_Services_Core_LanguageInformationService,
                           Teamcenter::Services::Core::LanguageinformationService> {
public:
    using serviceProxyT::serviceProxyT;
    static constexpr namesS names{"prx_Teamcenter_Services_Core_LanguageInformationService"};
    static constexpr const char* loadingText = "prx_Teamcenter_Services_Core_LanguageInformationService : Loading the "
                                               "Teamcenter::Services::Core::LanguageInformationService stub !";
    static const proxyMethodEntry members[];

    mzComVariantArrayC getLanguageCodes(const mzComStringC& context);
};

using languageInformationProxyC = prx_Teamcenter_Services_Core_LanguageInformationService;
