// The Session service: logging in and out, the property policy, preferences and what the server says of the session.
#pragma once

#include "peers/teamcenter/client/service.h"

namespace Teamcenter::Services::Core {

namespace _2006_03::Session {

struct LoginResponse {
    AutoPtr<Model::User> user{};
    ServiceData serviceData{};
};

} // namespace _2006_03::Session

struct TextInfo {
    std::string first{};
    std::string second{};
    TC_FIELDS(first, second)
};

struct SessionInfo {
    bool admJournaling = false;
    bool appJournaling = false;
    bool bypass = false;
    std::map<std::string, std::string> extraInfo{};
    AutoPtr<Model::Group> group{};
    bool isInV7Mode = false;
    bool isPartBOMUsageEnabled = false;
    bool isSubscriptionMgrEnabled = false;
    bool journaling = false;
    int32_t moduleNumber = 0;
    bool privileged = false;
    AutoPtr<ModelObject> project{};
    AutoPtr<ModelObject> role{};
    bool secJournaling = false;
    std::string serverVersion{};
    AutoPtr<ModelObject> site{};
    AutoPtr<ModelObject> tcVolume{};
    std::vector<TextInfo> textInfos{};
    std::string transientVolRootDir{};
    AutoPtr<Model::User> user{};
    AutoPtr<ModelObject> workContext{};
    TC_FIELDS(admJournaling, appJournaling, bypass, extraInfo, group, isInV7Mode, isPartBOMUsageEnabled,
              isSubscriptionMgrEnabled, journaling, moduleNumber, privileged, project, role, secJournaling,
              serverVersion, site, tcVolume, textInfos, transientVolRootDir, user, workContext)
};

class SessionService : public ServiceOf<SessionService> {
public:
    using LoginResponse = _2006_03::Session::LoginResponse;

    // Both throw an InvalidCredentialsException. An empty group or role is the user's usual one.
    LoginResponse login(const std::string& user, const std::string& password, const std::string& group,
                        const std::string& role, const std::string& discriminator);
    LoginResponse loginSSO(const std::string& user, const std::string& token, const std::string& group,
                           const std::string& role, const std::string& discriminator);
    ServiceData logout();

    void refreshPomCache(bool perRequest);
    // Gives the name under which the server keeps it.
    std::string installPolicy(const Soa::Common::ObjectPropertyPolicy& policy);

    Response<Soa::Client::Preferences> getPreferences(const std::string& scope, const Texts& names);
    Texts availableServices();
    Response<SessionInfo> sessionInfo();
    ServiceData setUserSessionState(const std::vector<NameValue>& pairs);
    Response<ModelObjects> groupMembership();
    Response<AutoPtr<ModelObject>> sessionGroupMember();
};

} // namespace Teamcenter::Services::Core
