// The proxy of the Core Session service. HelperSession logs in and out through it; scripts read preferences and what
// the server says of the session.
#pragma once

#include "ifaces/teamcenter/apps/KoraTeamcenter/objects/tcProxyClasses.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/serviceProxy.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/session/helperCredentialManager.h"
#include "peers/teamcenter/client/sessionService.h"

class prx_Teamcenter_Services_Core_SessionService
    : public serviceProxyT<prx_Teamcenter_Services_Core_SessionService, Teamcenter::Services::Core::SessionService> {
public:
    using serviceProxyT::serviceProxyT;
    static constexpr namesS names{"prx_Teamcenter_Services_Core_SessionService", nullptr, classSecretArguments};
    static constexpr const char* loadingText = "prx_Teamcenter_Services_Core_SessionService :: Loading the "
                                               "Teamcenter::Services::Core::SessionService stub !";
    static const proxyMethodEntry members[];

    using LoginResponse = Teamcenter::Services::Core::SessionService::LoginResponse;
    LoginResponse login(const CredentialManager::Credentials& credentials);
    // The token stands in the password's place.
    LoginResponse loginSSO(const CredentialManager::Credentials& credentials);
    void logout();
    // Logs out without failing and without a last error text of its own, for a login that failed half-way.
    void abandonLogin();

    std::string buildObjectPropertyPolicy();
    // Empty when the server names none.
    mzComStringC getServerEncoding();

private:
    LoginResponse completeLogin(const operationC& operation, const char* refusalText,
                                const std::function<void(LoginResponse&)>& request);
    Teamcenter::Services::Core::SessionInfo requestSessionInfo(const operationC& operation);

    mzComVariantArrayC getPreferenceValues(const mzComStringC& prefScope, const mzComStringC& prefName);
    mzComVariantArrayC getAvailableServices();
    scriptDictionaryC getTcSessionInfo();
    bool setUserSessionState(const scriptDictionaryC& data);
    mzComVariantArrayC getGroupMembership();
    mzComPtrT<prx_TcModelObject> getSessionGroupMember();
};

using sessionProxyC = prx_Teamcenter_Services_Core_SessionService;
