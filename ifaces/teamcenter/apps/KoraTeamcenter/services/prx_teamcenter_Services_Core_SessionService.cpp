#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_SessionService.h"

#include "ifaces/teamcenter/apps/KoraTeamcenter/services/scriptInput.h"
#include "ifaces/teamcenter/libs/api/settings.h"
#include "libs/KoraCore/loader/proxy/proxyFactory.h"

#include <algorithm>

namespace {

constexpr int32_t loginRetriesMax = 10;
constexpr const char* outOfSyncText = "The instance is out of synchronization with its VLAs.";

bool containsErrorMessage(std::string_view message, const std::vector<ErrorStack>& stacks) {
    for (const ErrorStack& stack : stacks)
        for (size_t i = 0; i < stack.getErrorValueCount(); ++i)
            if (stack.getErrorValue(i).message == message) return true;
    return false;
}

bool namesAnObject(const std::vector<ErrorStack>& stacks) {
    return std::any_of(stacks.begin(), stacks.end(),
                       [](const ErrorStack& stack) { return bool(stack.getAssociatedObject()); });
}

void logCaught(const operationC& operation, const char* kind, const tcExceptions::SoaException& exception) {
    operation.log(logError, " :: catched ", kind, " throwing ExecuteException ! ", kind, ": ", exception.getMessage());
}

const proxyAutoRegisterT<sessionProxyC> registration;

} // namespace

const proxyMethodEntry sessionProxyC::members[] = {
    method<&sessionProxyC::getPreferenceValues>("getPreferenceValues"),
    method<&sessionProxyC::getAvailableServices>("getAvailableServices"),
    // The argument is accepted and not read.
    {"getTcSessionInfo", callMethod, 1, method<&sessionProxyC::getTcSessionInfo>("").adapter},
    method<&sessionProxyC::setUserSessionState>("setUserSessionState"),
    method<&sessionProxyC::getTcSessionInfo>("getTcSessionInfo"),
    method<&sessionProxyC::getGroupMembership>("getGroupMembership"),
    method<&sessionProxyC::getSessionGroupMember>("getSessionGroupMember"),
    {},
};

sessionProxyC::LoginResponse sessionProxyC::login(const CredentialManager::Credentials& credentials) {
    const auto operation = enter("login(user,password,group,role,discriminator)");
    operation.log(logTrace, "(", maskedText(credentials));
    const auto request = [&](LoginResponse& response) {
        for (int32_t retries = 0;; ++retries) {
            response = service().login(credentials.user, credentials.password, credentials.group, credentials.role,
                                       credentials.discriminator);
            if (retries == loginRetriesMax ||
                !containsErrorMessage(outOfSyncText, response.serviceData.getPartialErrors()))
                return;
            KORA_LOG(logError, messageOf("Got \"", outOfSyncText, "\" error >> retry login ..."));
        }
    };
    return completeLogin(operation, "Login-Service-Request failed (InvalidCredentialsException).", request);
}

sessionProxyC::LoginResponse sessionProxyC::loginSSO(const CredentialManager::Credentials& credentials) {
    const auto operation = enter("loginSSO(user, secureToken, group, role, discriminator)");
    operation.log(logTrace, "(", maskedText(credentials), ")");
    const auto request = [&](LoginResponse& response) {
        response = service().loginSSO(credentials.user, credentials.password, credentials.group, credentials.role,
                                      credentials.discriminator);
    };
    return completeLogin(operation, "LoginSSO-Service-Request failed (InvalidCredentialsException).", request);
}

sessionProxyC::LoginResponse sessionProxyC::completeLogin(const operationC& operation, const char* refusalText,
                                                          const std::function<void(LoginResponse&)>& request) {
    LoginResponse response;
    const char* failureText = "Login-Service-Request failed (..).";
    try {
        request(response);
        checkPartialErrors(operation, response.serviceData);
        if (readDllSetting("refresh_pom_cache_per_request", "1") == "1") service().refreshPomCache(true);
        return response;
    } catch (const tcExceptions::InvalidCredentialsException& refusal) {
        logCaught(operation, "InvalidCredentialsException", refusal);
        failureText = refusalText;
    } catch (...) {
        operation.log(logError, " :: catched (...) throwing ExecuteException !");
    }
    // The request for the name of such an object has made the client log in by itself.
    if (response.user || namesAnObject(response.serviceData.getPartialErrors())) abandonLogin();
    operation.raise(failureText);
}

void sessionProxyC::logout() {
    const auto operation = enter("logout()");
    try {
        checkPartialErrors(operation, service().logout());
    } catch (const tcExceptions::ServiceException& failure) {
        logCaught(operation, "ServiceException", failure);
        operation.raise("Logout-Service-Request failed.");
    }
}

void sessionProxyC::abandonLogin() {
    try {
        if (service().logout().getPartialErrors().empty()) return;
    } catch (...) {
        // The login's failure is the one to report.
    }
    named("logout").error("the request failed; the session may still be open on the server.");
}

mzComVariantArrayC sessionProxyC::getPreferenceValues(const mzComStringC& prefScope, const mzComStringC& prefName) {
    const auto frame = enter("getPreferenceValues(prefScope, prefName)");
    const auto operation = named("getPreferences");
    const std::string name = comToTcString(prefName);
    operation.log(logTrace, " :: calling getPreferences on SessionService stub!");
    try {
        const auto response = service().getPreferences(comToTcString(prefScope), {name});
        checkPartialErrors(operation, response.serviceData);
        operation.log(logTrace, " :: call getPreferences on SessionService stub succeeded !");
        if (response.output.containsPreference(name)) return scriptTextsOf(response.output.getPreference(name));
    } catch (const tcExceptions::ServiceException& failure) {
        logCaught(operation, "ServiceException", failure);
        operation.raise("getPreferences-Service-Request failed. (ServiceException) !");
    }
    operation.log(logError, " :: preference not contained in PreferencesResponse");
    operation.raise("getPreferences-ServiceRequest failed (preference not contained in PreferencesResponse) !");
}

mzComVariantArrayC sessionProxyC::getAvailableServices() {
    const auto operation = enter("getAvailableServices()");
    const std::vector<std::string> services = service().availableServices();
    for (size_t i = 0; i < services.size(); ++i)
        KORA_LOG(logTrace, messageOf("getAvailableServices[", i, "] : ", services[i]));
    return scriptTextsOf(services);
}

Teamcenter::Services::Core::SessionInfo sessionProxyC::requestSessionInfo(const operationC& operation) {
    auto response = service().sessionInfo();
    checkPartialErrors(operation, response.serviceData);
    return std::move(response.output);
}

// Only this text is converted: the others cannot be read before the encoding is agreed on.
mzComStringC sessionProxyC::getServerEncoding() {
    const auto operation = enter("getTcSessionInfo()");
    return tcToComString(requestSessionInfo(operation).extraInfo["TcServerEncoding"]);
}

scriptDictionaryC sessionProxyC::getTcSessionInfo() {
    const auto operation = enter("getTcSessionInfo()");
    const auto info = requestSessionInfo(operation);

    const scriptDictionaryC extraInfo = createScriptingDictionary();
    for (const auto& [key, value] : info.extraInfo) dictionaryAdd(extraInfo, tcToComString(key), tcToComString(value));
    const scriptDictionaryC textInfos = createScriptingDictionary();
    for (const auto& [value, key] : info.textInfos) dictionaryAdd(textInfos, tcToComString(key), tcToComString(value));

    const auto proxyOf = [&](const modelObjectC& object) { return makeProxy<prx_TcModelObject>(object, api()); };
    return dictionaryWith({
        {"admJournaling", int32_t(info.admJournaling)},
        {"appJournaling", int32_t(info.appJournaling)},
        {"bypass", int32_t(info.bypass)},
        {"extraInfo", extraInfo},
        {"group", makeProxy<prx_TcGroup>(info.group, api())},
        {"isInV7Mode", int32_t(info.isInV7Mode)},
        {"isPartBOMUsageEnabled", int32_t(info.isPartBOMUsageEnabled)},
        {"isSubscriptionMgrEnabled", int32_t(info.isSubscriptionMgrEnabled)},
        {"journaling", int32_t(info.journaling)},
        {"moduleNumber", info.moduleNumber},
        {"privileged", int32_t(info.privileged)},
        {"project", proxyOf(info.project)},
        {"role", proxyOf(info.role)},
        {"secJournaling", int32_t(info.secJournaling)},
        {"serverVersion", tcToComString(info.serverVersion)},
        {"site", proxyOf(info.site)},
        {"tcVolume", proxyOf(info.tcVolume)},
        {"textInfos", textInfos},
        {"transientVolRootDir", tcToComString(info.transientVolRootDir)},
        {"user", makeProxy<prx_TcUser>(info.user, api())},
        {"workContext", proxyOf(info.workContext)},
    });
}

bool sessionProxyC::setUserSessionState(const scriptDictionaryC& data) {
    const auto operation = enter("setUserSessionState(data)");
    const auto pairs = scriptInputC(data, operation, "data").record().pairs();
    return checkPartialErrors(operation, service().setUserSessionState(pairs));
}

mzComVariantArrayC sessionProxyC::getGroupMembership() {
    const auto operation = enter("getGroupMembership()");
    const auto response = service().groupMembership();
    checkPartialErrors(operation, response.serviceData);
    mzComVariantArrayC memberships;
    for (const modelObjectC& member : response.output) memberships << makeProxy<prx_TcModelObject>(member, api());
    return memberships;
}

mzComPtrT<prx_TcModelObject> sessionProxyC::getSessionGroupMember() {
    const auto operation = enter("getSessionGroupMember()");
    const auto response = service().sessionGroupMember();
    checkPartialErrors(operation, response.serviceData);
    return makeProxy<prx_TcModelObject>(response.output, api());
}
