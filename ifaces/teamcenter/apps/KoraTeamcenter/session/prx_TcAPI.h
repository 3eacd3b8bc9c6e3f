// The object through which a script enters Teamcenter: it logs in and out and owns the connection and the stubs.
// Every other proxy keeps only its instance id, and so fails cleanly once it is gone.
#pragma once

#include "ifaces/teamcenter/libs/api/client.h"
#include "libs/KoraCore/loader/proxy/proxyObject.h"

class HelperSession;
class prx_ServiceStubProxyContainer;
class prx_TcUser;
class operationC;

class prx_TcAPI : public proxyClassT<prx_TcAPI> {
public:
    static constexpr namesS names{"prx_TcAPI", "iface.teamcenter", classSecretArguments};
    static const proxyMethodEntry members[];

    prx_TcAPI();
    ~prx_TcAPI() override;
    uint32_t release() override;

    // Both fail the call when the instance is gone. A script may let go of it at any time, on any thread, so the first
    // is for use while the second holds it, as it does during every call of a proxy.
    static prx_TcAPI& getInstance(int32_t instanceId);
    static mzComPtrT<prx_TcAPI> holdInstance(int32_t instanceId);

    int32_t getInstanceId() const { return instanceId_; }
    // Also during a login.
    bool isConnected() const { return connected_; }
    // -1 before the first login, and one more after each.
    int32_t getSessionNumber() const { return sessionNumber_; }
    prx_ServiceStubProxyContainer* getStubContainer() const;
    // Null without a session.
    Connection* getConnection() const;
    AutoPtr<tcModel::User> getUser() const;
    mzComPtrT<prx_TcUser> getLoggedInUser() const;

    // The three answer 1 or fail. A failed login ends not connected; a failed logout changes nothing.
    int32_t connect(const mzComStringC& user, const mzComStringC& secureToken, const mzComStringC& group,
                    const mzComStringC& role, const mzComStringC& discriminatorPar, const mzComStringC& host);
    int32_t connectSSO(const mzComStringC& ssoServerUrl, const mzComStringC& ssoAppId, const mzComStringC& group,
                       const mzComStringC& role, const mzComStringC& discriminatorPar, const mzComStringC& host);
    int32_t logout();

    // From a date object of the product's scripts.
    static Teamcenter::Soa::Common::DateTime tvxDateTimeToTcDateTime(const mzIDispatchC& date);

private:
    class ConnectHelper;

    struct loginS {
        bool sso = false;
        mzComStringC user{}, password{}, ssoServerUrl{}, ssoAppId{}, group{}, role{}, discriminator{}, host{};

        bool isSameAs(const loginS& other) const;
    };

    void logIn(const loginS& login, const operationC& operation);
    void openSession(const loginS& login, const operationC& operation);
    void verifyUser(const AutoPtr<tcModel::User>& user, const operationC& operation) const;
    void refuseDuringRequest(const operationC& operation) const;
    // For destructors: ends not connected, whatever the server does.
    void logoutInAnyCase();
    void dropSession();
    void deleteUser();

    mzComStringC getLastErrorText() const;
    mzComStringC getAndClearLastErrorText() const;
    mzComStringC escapeFolderName(const mzComStringC& name) const;
    bool getFileModificationDate(const mzComStringC& fileName, int32_t& year, int32_t& month, int32_t& day,
                                 int32_t& hour, int32_t& minute, int32_t& second, int32_t& milliseconds) const;
    mzComStringC timeToEpochTime(int32_t year, int32_t month, int32_t day, int32_t hour, int32_t minute, int32_t second,
                                 int32_t milliseconds) const;
    mzComVariantArrayC testFunc(const mzComStringC&, const mzComVariantC&, const mzComVariantArrayC&) const;

    const int32_t instanceId_;
    const mzComPtrT<prx_ServiceStubProxyContainer> stubs_;
    std::unique_ptr<HelperSession> session_;
    AutoPtr<tcModel::User> user_;
    loginS login_;
    bool connected_ = false;
    int32_t sessionNumber_ = -1;
    // Took the last reference, and alone still finds the instance: its logout needs it. Under the registry's lock.
    uint32_t endingThread_ = 0;
};
