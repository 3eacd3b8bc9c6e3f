#include "ifaces/teamcenter/apps/KoraTeamcenter/session/helperCredentialManager.h"

#include "ifaces/teamcenter/libs/api/operation.h"

namespace {

constexpr const char* className = "helperCredentialManager";

} // namespace

mzComStringC maskedText(const CredentialManager::Credentials& credentials) {
    return messageOf(credentials.user, ", ", maskText(messageOf(credentials.password)), ", ", credentials.group, ", ",
                     credentials.role, ", ", credentials.discriminator);
}

HelperCredentialManager::HelperCredentialManager(Credentials credentials, std::string ssoServerUrl,
                                                 std::string ssoAppId, loginTypeE loginType)
    : credentials_(std::move(credentials)), loginType_(loginType), ssoServerUrl_(std::move(ssoServerUrl)),
      ssoAppId_(std::move(ssoAppId)) {
    if (loginType_ == singleSignOn) credentials_ = getCredentialsFromTeamcenterSecurityService();
}

CredentialManager::Credentials HelperCredentialManager::getCredentials(tcExceptions::InvalidUserException reason) {
    KORA_LOG(logError,
             messageOf("HelperCredentialManager::getCredentials - InvalidUserException: ", reason.getMessage()));
    return promptForCredentials();
}

CredentialManager::Credentials
HelperCredentialManager::getCredentials(tcExceptions::InvalidCredentialsException reason) {
    KORA_LOG(logError,
             messageOf("HelperCredentialManager::getCredentials - InvalidCredentialsException: ", reason.getMessage()));
    return promptForCredentials();
}

void HelperCredentialManager::setUserPassword(const std::string& user, const std::string& password,
                                              const std::string& discriminator) {
    const tracedOperationC operation(className, "setUserPassword(user, password, discriminator)");
    credentials_.user = user;
    credentials_.password = password;
    credentials_.discriminator = discriminator;
}

void HelperCredentialManager::setGroupRole(const std::string& group, const std::string& role) {
    const tracedOperationC operation(className, "setGroupRole(group, role)");
    credentials_.group = group;
    credentials_.role = role;
}

void HelperCredentialManager::recode(const mzComStringC& oldEncoding, const mzComStringC& newEncoding) {
    for (std::string* bytes : {&credentials_.user, &credentials_.password, &credentials_.group, &credentials_.role,
                               &credentials_.discriminator}) {
        bool read = false, written = false;
        const mzComStringC text =
            mzComStringC::fromEncoding(oldEncoding.toLocalStdString().c_str(), bytes->c_str(), -1, &read);
        std::string recoded = text.toEncodedStdString(newEncoding.toLocalStdString().c_str(), &written);
        if (read && written) *bytes = std::move(recoded);
    }
}

CredentialManager::Credentials HelperCredentialManager::promptForCredentials() const {
    const tracedOperationC operation(className, "promptForCredentials()");
    return loginType_ == singleSignOn ? getCredentialsFromTeamcenterSecurityService() : credentials_;
}

CredentialManager::Credentials HelperCredentialManager::getCredentialsFromTeamcenterSecurityService() const {
    const tracedOperationC operation(className, "getCredentialsFromTeamcenterSecurityService()");
    Teamcenter::Soa::Client::SsoCredentials signOn(ssoServerUrl_, ssoAppId_);
    // Placeholders, which the answer replaces.
    signOn.setUserPassword("<user>", "<password>", "<unique>");
    signOn.setGroupRole("", "");
    try {
        const Credentials answer = signOn.getCredentials(tcExceptions::InvalidUserException("EmptyException"));
        return {answer.user, answer.password, credentials_.group, credentials_.role, credentials_.discriminator};
    } catch (const tcExceptions::CanceledOperationException& canceled) {
        operation.error("catched (CanceledOperationException) throwing ExecuteException ! CanceledOperationException: ",
                        canceled.getMessage());
        throw;
    }
}
