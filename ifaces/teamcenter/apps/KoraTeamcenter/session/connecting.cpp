// How a prx_TcAPI logs in and out.
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_SessionService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/session/helperSession.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/session/stubContainer.h"
#include "ifaces/teamcenter/libs/api/settings.h"
#include "libs/KoraCore/loader/values/identifiers.h"
#include "libs/platform/platform.h"

namespace {

mzComStringC discriminatorFor(const mzComStringC& given) {
    if (readDllSetting("uniqueDiscriminator", "0") != "1") return given;
    mzIIDS unique;
    makeUniqueId("TCD", unique);
    return iidToString(unique);
}

} // namespace

// Undoes a login that does not get to its end.
class prx_TcAPI::ConnectHelper {
public:
    explicit ConnectHelper(prx_TcAPI& api) : api_(api) {}
    ConnectHelper(const ConnectHelper&) = delete;
    ConnectHelper& operator=(const ConnectHelper&) = delete;
    ~ConnectHelper() {
        if (succeeded_) return;
        KORA_LOG(logError, "LoginFailed >> ConHelp destructor calling logout() on <tcAPI> ...");
        api_.logoutInAnyCase();
    }

    void setSucceeded() { succeeded_ = true; }

private:
    prx_TcAPI& api_;
    bool succeeded_ = false;
};

// Another group, role or discriminator makes no new single sign-on.
bool prx_TcAPI::loginS::isSameAs(const loginS& other) const {
    if (sso != other.sso || host != other.host) return false;
    if (sso) return ssoServerUrl == other.ssoServerUrl && ssoAppId == other.ssoAppId;
    return user == other.user && password == other.password && group == other.group && role == other.role &&
           discriminator == other.discriminator;
}

int32_t prx_TcAPI::connect(const mzComStringC& user, const mzComStringC& secureToken, const mzComStringC& group,
                           const mzComStringC& role, const mzComStringC& discriminatorPar, const mzComStringC& host) {
    const tracedOperationC operation(names.name, "connect(user,secureToken, group, role, discriminatorPar, host)");
    logIn({false, user, secureToken, {}, {}, group, role, discriminatorPar, host}, operation);
    return 1;
}

int32_t prx_TcAPI::connectSSO(const mzComStringC& ssoServerUrl, const mzComStringC& ssoAppId, const mzComStringC& group,
                              const mzComStringC& role, const mzComStringC& discriminatorPar,
                              const mzComStringC& host) {
    const tracedOperationC operation(names.name,
                                     "connectSSO(ssoServerUrl, ssoAppId, group, role, discriminatorPar, host)");
    logIn({true, {}, {}, ssoServerUrl, ssoAppId, group, role, discriminatorPar, host}, operation);
    return 1;
}

void prx_TcAPI::logIn(const loginS& login, const operationC& operation) {
    const bool loggedIn = session_ && session_->isLoggedIn();
    if (loggedIn && login.isSameAs(login_)) return;
    refuseDuringRequest(operation);
    if (loggedIn) {
        KORA_LOG(logTrace, "Calling logout because we are currently logged in and different login data has been used!");
        logout();
    }

    login_ = login;
    connected_ = true;
    ConnectHelper guard(*this);
    openSession(login, operation);
    stubs_->reload();

    operation.trace("try to login");
    const AutoPtr<tcModel::User> user = session_->login(*stubs_->getSessionService());
    verifyUser(user, operation);

    operation.trace("OK !");
    user_ = user;
    ++sessionNumber_;
    stubs_->setSessionValid(true);
    guard.setSucceeded();
}

void prx_TcAPI::openSession(const loginS& login, const operationC& operation) {
    // The log has both kinds of login under this name.
    const operationC entry(names.name, "connect");
    const mzComStringC discriminator = discriminatorFor(login.discriminator);
    entry.trace(login.sso ? login.ssoServerUrl : login.user);
    if (login.sso) entry.trace(login.ssoAppId);
    for (const mzComStringC& value : {login.group, login.role, discriminator, login.host}) entry.trace(value);

    const CredentialManager::Credentials credentials{comToTcString(login.user), comToTcString(login.password),
                                                     comToTcString(login.group), comToTcString(login.role),
                                                     comToTcString(discriminator)};
    const std::string host = comToTcString(login.host);
    const std::string url = comToTcString(login.ssoServerUrl);
    const std::string appId = comToTcString(login.ssoAppId);
    const auto fail = [&](const auto&... reason) {
        const mzComStringC text = messageOf("Getting credentials via ", login.sso ? "SsoCredentials" : "Credentials",
                                            " object failed (", reason..., ").");
        entry.error(text);
        operation.raise(text);
    };
    try {
        session_ =
            std::make_unique<HelperSession>(credentials, host, url, appId, login.sso ? singleSignOn : passwordLogin);
    } catch (const tcExceptions::CanceledOperationException& canceled) {
        fail("CanceledOperationException: ", canceled.getMessage());
    } catch (...) {
        platform::rethrowThreadExit();
        fail("unkown exeception");
    }
}

void prx_TcAPI::verifyUser(const AutoPtr<tcModel::User>& user, const operationC& operation) const {
    const char* request = login_.sso ? "loginSSO" : "login";
    if (!user) {
        operation.error(request, " failed (returned user object is null) !");
        operation.raise(login_.sso ? "LoginSSO failed." : "Login failed.");
    }
    try {
        user->get_user_id();
        makeProxy<prx_TcUser>(user, *this)->getProperty("user_id");
    } catch (...) {
        operation.error(request, " failed (returned user object is corrupted) !");
        operation.raiseInstead("Login failed.");
    }
}

// The request would go on with a connection that is no longer there.
void prx_TcAPI::refuseDuringRequest(const operationC& operation) const {
    if (session_ && session_->isWaiting())
        operation.fail("A service request is waiting to be resent! Please try again when it has ended.");
}

int32_t prx_TcAPI::logout() {
    const tracedOperationC operation(names.name, "logout()");
    operation.trace("call logout now...");
    refuseDuringRequest(operation);
    if (session_) session_->logout(*stubs_->getSessionService());
    dropSession();
    return 1;
}

void prx_TcAPI::logoutInAnyCase() {
    try {
        logout();
    } catch (...) {
        operationC(names.name, "logout").error("the request failed; the session may still be open on the server.");
        dropSession();
    }
}

void prx_TcAPI::dropSession() {
    deleteUser();
    session_.reset();
    login_ = {};
    connected_ = false;
    stubs_->setSessionValid(false);
}
