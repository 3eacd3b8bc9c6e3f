// What the ten service proxies, or stubs, share: their tie to one prx_TcAPI, the refusal of calls after its logout,
// the check of a request's partial errors, and the client's service object, which every login replaces.
#pragma once

#include "ifaces/teamcenter/apps/KoraTeamcenter/session/prx_TcAPI.h"
#include "ifaces/teamcenter/libs/api/operation.h"
#include "ifaces/teamcenter/libs/api/scriptCollections.h"

#include <functional>
#include <set>

inline constexpr const char* noConnectionText = "No connection to Teamcenter! Please login and try again.";

// The framework's invokeByName for a proxy of that prx_TcAPI, which then lives until the call has ended. `guard` runs
// first, on the proxy's own thread, and what it throws becomes the call's error.
mzResult invokeGuarded(proxyObjectC& proxy, int32_t apiInstanceId, const std::function<void(const prx_TcAPI&)>& guard,
                       const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args, mzComVariantC& result,
                       mzComPtrT<mzIException>& error);

class prx_TcProxyBase : public proxyObjectC {
public:
    explicit prx_TcProxyBase(int32_t apiInstanceId) : apiInstanceId_(apiInstanceId) {}

    virtual void setSessionValid(bool valid) = 0;
    virtual void reload() = 0;

    prx_TcAPI& api() const { return prx_TcAPI::getInstance(apiInstanceId_); }

protected:
    const int32_t apiInstanceId_;
};

class prx_TcStubProxyBase : public prx_TcProxyBase {
public:
    enum errorModeE { logMode, throwMode };

    explicit prx_TcStubProxyBase(const prx_TcAPI& api)
        : prx_TcProxyBase(api.getInstanceId()), sessionValid_(api.isConnected()) {}

    mzResult invokeByName(const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args,
                          mzComVariantC& result, mzComPtrT<mzIException>& error) override;
    void setSessionValid(bool valid) override { sessionValid_ = valid; }

protected:
    prx_ServiceStubProxyContainer& stubs() const { return *api().getStubContainer(); }
    // Fails the operation when there is none.
    Connection* connectionFor(const operationC& operation) const;

    // True when no error counts. Otherwise the errors become the last error text, and the mode decides between false
    // and a failure.
    bool checkPartialErrors(const operationC& operation, const ServiceData& data, errorModeE mode = throwMode,
                            bool deleteCreatedObjects = false, const std::set<int32_t>& ignoredCodes = {}) const;

private:
    mzComStringC nameForErrorText(const modelObjectC& object, bool& givenUp) const;

    std::atomic<bool> sessionValid_;
};

// Beside its names and members, T states the `loadingText` of its log entry.
template<class T, class Service>
class serviceProxyT : public proxyClassT<T, prx_TcStubProxyBase> {
public:
    serviceProxyT(Connection* connection, const prx_TcAPI& api) : proxyClassT<T, prx_TcStubProxyBase>(api) {
        KORA_LOG(logTrace, T::loadingText);
        service_ = Service::getService(connection);
    }

    void reload() override { service_ = Service::getService(this->connectionFor(named("reload"))); }

protected:
    // The service object dies with its connection, which a logout or the end of the prx_TcAPI may have taken.
    Service& service() const {
        this->connectionFor(named("service"));
        return *service_;
    }

    static operationC named(const char* name, const codeLocationS& where = callerLocation()) {
        return {T::names.name, name, where};
    }
    static tracedOperationC enter(const char* callText, const codeLocationS& where = callerLocation()) {
        return {T::names.name, callText, where};
    }

private:
    Service* service_;
};
