// The object through which a script enters Teamcenter: it logs in and out and owns the connection and the stubs.
// Every other proxy keeps only its instance id, and so fails cleanly once it is gone.
#pragma once

#include "ifaces/teamcenter/libs/api/client.h"
#include "libs/KoraCore/loader/proxyObject.h"

class prx_ServiceStubProxyContainer;

class prx_TcAPI : public proxyClassT<prx_TcAPI> {
public:
    static constexpr namesS names{"prx_TcAPI", "iface.teamcenter", classSecretArguments};
    static const proxyMethodEntry members[];

    prx_TcAPI();
    ~prx_TcAPI() override;

    // Fails the call when the instance is gone.
    static prx_TcAPI& getInstance(int32_t instanceId);

    int32_t getInstanceId() const;
    bool isConnected() const;
    // -1 before the first login, and one more after each.
    int32_t getSessionNumber() const;
    prx_ServiceStubProxyContainer* getStubContainer() const;
    // Null without a session.
    Connection* getConnection() const;
    AutoPtr<tcModel::User> getUser() const;

    // From a date object of the product's scripts.
    static Teamcenter::Soa::Common::DateTime tvxDateTimeToTcDateTime(const mzIDispatchC& date);
};
