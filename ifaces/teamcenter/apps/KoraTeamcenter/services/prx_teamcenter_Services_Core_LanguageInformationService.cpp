#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_LanguageInformationService.h"

#include "libs/KoraCore/loader/proxy/proxyFactory.h"

const proxyMethodEntry languageInformationProxyC::members[] = {
    method<&languageInformationProxyC::getLanguageCodes>("getLanguageCodes"),
    {},
};
const proxyAutoRegisterT<languageInformationProxyC> languageInformationRegistration;

mzComVariantArrayC languageInformationProxyC::getLanguageCodes(const mzComStringC& context) {
    const auto operation = enter("getLanguageCodes(context)");
    const auto response = service().getLanguages(comToTcString(context));
    checkPartialErrors(operation, response.serviceData);

    mzComVariantArrayC codes;
    for (const auto& language : response.output) codes << tcToComString(language.code);
    return codes;
}
