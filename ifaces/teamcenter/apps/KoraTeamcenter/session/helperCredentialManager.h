// Answers the connection's questions for credentials without asking the user: with the password that it was given, or
// with a token that it gets anew from the single sign-on server every time.
#pragma once

#include "ifaces/teamcenter/libs/api/client.h"
#include "libs/KoraCore/loader/values/text.h"

using Teamcenter::Soa::Client::CredentialManager;

enum loginTypeE { passwordLogin, singleSignOn };

// For the log: the five values with commas between them, the password as asterisks.
mzComStringC maskedText(const CredentialManager::Credentials& credentials);

class HelperCredentialManager final : public CredentialManager {
public:
    // A single sign-on happens right here; of `credentials` it keeps the group, the role and the discriminator.
    HelperCredentialManager(Credentials credentials, std::string ssoServerUrl, std::string ssoAppId,
                            loginTypeE loginType);

    int getLoginType() override { return loginType_; }
    Credentials getCredentials(tcExceptions::InvalidUserException reason) override;
    Credentials getCredentials(tcExceptions::InvalidCredentialsException reason) override;
    void setUserPassword(const std::string& user, const std::string& password,
                         const std::string& discriminator) override;
    void setGroupRole(const std::string& group, const std::string& role) override;

    // What the new encoding cannot hold stays as it is, and the server refuses it if it is ever needed.
    void recode(const mzComStringC& oldEncoding, const mzComStringC& newEncoding);

private:
    Credentials promptForCredentials() const;
    Credentials getCredentialsFromTeamcenterSecurityService() const;

    Credentials credentials_;
    const loginTypeE loginType_;
    const std::string ssoServerUrl_;
    const std::string ssoAppId_;
};
