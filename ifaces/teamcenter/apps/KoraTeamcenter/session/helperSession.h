// The connection of one login, with the two objects that it calls back, and the steps that make it ready for work:
// the login request, the property policy and the agreement on an encoding.
#pragma once

#include "ifaces/teamcenter/apps/KoraTeamcenter/session/helperCredentialManager.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/session/helperExceptionHandler.h"

class prx_Teamcenter_Services_Core_SessionService;

class HelperSession {
public:
    HelperSession(const CredentialManager::Credentials& credentials, const std::string& host,
                  const std::string& ssoServerUrl, const std::string& ssoAppId, loginTypeE loginType);

    // The user may be empty. A failure leaves no session open on a server that can still be reached.
    AutoPtr<tcModel::User> login(prx_Teamcenter_Services_Core_SessionService& sessionService);
    // A failure changes nothing.
    void logout(prx_Teamcenter_Services_Core_SessionService& sessionService);

    // Null after the logout.
    Connection* getConnection();
    bool isLoggedIn() const { return loggedIn_; }
    bool isWaiting() const { return exceptionHandler_.isWaiting(); }

private:
    void announceEncoding();

    HelperCredentialManager credentialManager_;
    HelperExceptionHandler exceptionHandler_;
    // After the two that it points to, so that it goes before them.
    std::unique_ptr<Connection> connection_;
    mzComStringC encoding_; // of the credentials and, once logged in, of the connection
    bool loggedIn_ = false;
};
