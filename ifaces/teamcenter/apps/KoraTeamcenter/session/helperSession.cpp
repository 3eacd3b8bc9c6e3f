#include "ifaces/teamcenter/apps/KoraTeamcenter/session/helperSession.h"

#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_SessionService.h"
#include "ifaces/teamcenter/libs/api/settings.h"

namespace {

// The entry comes before the credential manager is made, which a cancelled sign-on doesn't get past.
const CredentialManager::Credentials& logged(const CredentialManager::Credentials& credentials, const std::string& host,
                                             const std::string& ssoServerUrl, const std::string& ssoAppId) {
    KORA_LOG(logTrace, messageOf("HelperSession::HelperSession(", maskedText(credentials), ", ", host, ", ",
                                 ssoServerUrl, ", ", ssoAppId, ", ...)"));
    return credentials;
}

Connection::Protocol protocolOf(const std::string& host) {
    if (host.starts_with("http")) return Connection::Http;
    return host.starts_with("tccs") ? Connection::Tccs : Connection::Other;
}

std::string tccsEnvironmentOf(const std::string& host) {
    constexpr size_t schemeLength = std::string_view("tccs://").size();
    const operationC operation("helperSession", "HelperSession");
    const bool tooShort = host.size() < schemeLength;
    if (tooShort) operation.error("catched(...) tccs string was to short !");
    std::string name = tooShort ? "WrongFormat" : host.substr(schemeLength);
    operation.trace("tccs_env_var=", name);
    return name;
}

void adoptServerEncoding(const mzComStringC& serverName, const operationC& operation) {
    const mzComStringC name = resolveEncodingAlias(serverName).transformed();
    if (name.isEmpty() || !readDllSetting("string_encoding", "").isEmpty()) return;
    // With an unknown name no text could be converted any more, not even those of the next login.
    bool known = false;
    name.toEncodedStdString(name.toLocalStdString().c_str(), &known);
    if (!known)
        operation.fail("The server's encoding <", name,
                       "> is unknown! Please set encoding_aliases or string_encoding.");
    setTcStringEncoding(name);
}

} // namespace

HelperSession::HelperSession(const CredentialManager::Credentials& credentials, const std::string& host,
                             const std::string& ssoServerUrl, const std::string& ssoAppId, loginTypeE loginType)
    : credentialManager_(logged(credentials, host, ssoServerUrl, ssoAppId), ssoServerUrl, ssoAppId, loginType),
      connection_(std::make_unique<Connection>(host, &credentialManager_, protocolOf(host), 0,
                                               readDllSetting("useCompression", "0") == "1")),
      encoding_(getTcStringEncoding()) {
    if (protocolOf(host) == Connection::Tccs)
        connection_->setOption(Connection::TccsEnvironment, tccsEnvironmentOf(host));
    connection_->setExceptionHandler(&exceptionHandler_);
}

AutoPtr<tcModel::User> HelperSession::login(sessionProxyC& sessionService) {
    const tracedOperationC operation("HelperSession", "login(sessionService, loginTypeName)");
    const auto credentials = credentialManager_.getCredentials(tcExceptions::InvalidUserException("EmptyException"));
    const auto response = credentialManager_.getLoginType() == singleSignOn ? sessionService.loginSSO(credentials)
                                                                            : sessionService.login(credentials);
    try {
        sessionService.buildObjectPropertyPolicy();
        adoptServerEncoding(sessionService.getServerEncoding(), operation);
        announceEncoding();
    } catch (...) {
        sessionService.abandonLogin();
        throw;
    }
    loggedIn_ = true;
    return response.user;
}

void HelperSession::logout(sessionProxyC& sessionService) {
    const tracedOperationC operation("HelperSession", "logout(sessionService)");
    if (!loggedIn_) {
        KORA_LOG(logTrace, "Logout called but currently not logged in >> nothing todo...");
        return;
    }
    sessionService.logout();
    loggedIn_ = false;
    connection_.reset();
}

// The encoding is the module's, and a later login to another server may have changed it.
Connection* HelperSession::getConnection() {
    if (loggedIn_ && encoding_ != getTcStringEncoding()) announceEncoding();
    return connection_.get();
}

// The connection needs the credentials again when the server loses the session.
void HelperSession::announceEncoding() {
    const mzComStringC encoding = getTcStringEncoding();
    connection_->setOption(Connection::Encoding, comToTcString(encoding));
    credentialManager_.recode(encoding_, encoding);
    encoding_ = encoding;
}
