#include "ifaces/teamcenter/apps/KoraTeamcenter/session/prx_TcAPI.h"

#include "ifaces/teamcenter/apps/KoraTeamcenter/objects/tcProxyClasses.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/session/helperSession.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/session/stubContainer.h"
#include "ifaces/teamcenter/libs/api/folderPath.h"
#include "ifaces/teamcenter/libs/api/settings.h"
#include "libs/KoraCadSystem/locks.h"
#include "libs/KoraCadSystem/threads.h"
#include "libs/KoraCore/loader/calls/typedCalls.h"
#include "libs/KoraCore/loader/proxy/proxyFactory.h"
#include "libs/platform/platform.h"

namespace {

constinit std::atomic<int32_t> nextInstanceId = 0;
constinit mzRecursiveMutexC registryLock;

// Never destroyed: a script may release its last object after the module's statics are gone.
std::map<int32_t, prx_TcAPI*>& registry() {
    static auto& instances = *new std::map<int32_t, prx_TcAPI*>;
    return instances;
}

[[noreturn]] void failAsGone() {
    const operationC operation(prx_TcAPI::names.name, "getInstance");
    operation.error("Target prx_TcAPI instance is already dead!");
    operation.raise("The requested prx_TcAPI instance does no longer exist! Please make sure to keep your prx_TcAPI "
                    "instance alive as long as you access any related Teamcenter proxy objects");
}

const proxyAutoRegisterT<prx_TcAPI> registration;

} // namespace

const proxyMethodEntry prx_TcAPI::members[] = {
    method<&prx_TcAPI::connect>("connect"),
    method<&prx_TcAPI::connectSSO>("connectSSO"),
    method<&prx_TcAPI::logout>("logout"),
    property<&prx_TcAPI::getStubContainer>("Stubs"),
    method<&prx_TcAPI::getLoggedInUser>("getLoggedInUser"),
    method<&prx_TcAPI::getLastErrorText>("getLastErrorText"),
    method<&prx_TcAPI::getAndClearLastErrorText>("getAndClearLastErrorText"),
    method<&prx_TcAPI::escapeFolderName>("escapeFolderName"),
    method<&prx_TcAPI::getFileModificationDate>("getFileModificationDate"),
    method<&prx_TcAPI::timeToEpochTime>("timeToEpochTime"),
    method<&prx_TcAPI::testFunc>("testFunc"),
    {},
};

prx_TcAPI::prx_TcAPI() : instanceId_(nextInstanceId++), stubs_(new prx_ServiceStubProxyContainer(instanceId_)) {
    const mzMutexLockGuardC guard(registryLock);
    registry().emplace(instanceId_, this);
}

prx_TcAPI::~prx_TcAPI() {
    if (session_ && readDllSetting("tc_api_auto_logout", "0") == "1") logoutInAnyCase();
    session_.reset();
    const mzMutexLockGuardC guard(registryLock);
    registry().erase(instanceId_);
}

// Counts under the lock, so that holdInstance cannot take a reference after the last one.
uint32_t prx_TcAPI::release() {
    mzMutexLockGuardC guard(registryLock);
    if (const uint32_t count = decrement()) return count;
    endingThread_ = getCurrentThreadId();
    guard.unlock();
    delete this;
    return 0;
}

prx_TcAPI& prx_TcAPI::getInstance(int32_t instanceId) {
    mzMutexLockGuardC guard(registryLock);
    if (const auto found = registry().find(instanceId); found != registry().end()) {
        prx_TcAPI& instance = *found->second;
        if (!instance.endingThread_ || instance.endingThread_ == getCurrentThreadId()) return instance;
    }
    guard.unlock();
    failAsGone();
}

mzComPtrT<prx_TcAPI> prx_TcAPI::holdInstance(int32_t instanceId) {
    const mzMutexLockGuardC guard(registryLock);
    prx_TcAPI& instance = getInstance(instanceId);
    // A call that is served while the last logout waits must not take a reference: it would end the instance twice.
    if (instance.endingThread_) failAsGone();
    return &instance;
}

prx_ServiceStubProxyContainer* prx_TcAPI::getStubContainer() const { return stubs_.get(); }

Connection* prx_TcAPI::getConnection() const { return session_ ? session_->getConnection() : nullptr; }

AutoPtr<tcModel::User> prx_TcAPI::getUser() const {
    const tracedOperationC operation(names.name, "getUser()");
    return user_;
}

void prx_TcAPI::deleteUser() {
    const tracedOperationC operation(names.name, "deleteUser()");
    user_.reset();
}

mzComPtrT<prx_TcUser> prx_TcAPI::getLoggedInUser() const {
    const tracedOperationC operation(names.name, "getLoggedInUser()");
    return makeProxy<prx_TcUser>(user_, *this);
}

mzComStringC prx_TcAPI::getLastErrorText() const { return getTcLastErrorText(); }
mzComStringC prx_TcAPI::getAndClearLastErrorText() const { return setTcLastErrorText(""); }
mzComStringC prx_TcAPI::escapeFolderName(const mzComStringC& name) const { return escapeFolderPathElement(name); }

bool prx_TcAPI::getFileModificationDate(const mzComStringC& fileName, int32_t& year, int32_t& month, int32_t& day,
                                        int32_t& hour, int32_t& minute, int32_t& second, int32_t& milliseconds) const {
    const std::optional<platform::localTimeS> time = platform::modificationTime(fileName.toStdWString());
    if (!time) return false;
    std::tie(year, month, day, hour, minute, second, milliseconds) =
        std::tie(time->year, time->month, time->day, time->hour, time->minute, time->second, time->milliseconds);
    return true;
}

mzComStringC prx_TcAPI::timeToEpochTime(int32_t year, int32_t month, int32_t day, int32_t hour, int32_t minute,
                                        int32_t second, int32_t milliseconds) const {
    std::string fraction = std::to_string(milliseconds);
    if (fraction.size() < 3) fraction.insert(0, 3 - fraction.size(), '0');
    return messageOf(Teamcenter::Soa::Common::DateTime(year, month, day, hour, minute, second).toTime(),
                     fraction.c_str());
}

mzComVariantArrayC prx_TcAPI::testFunc(const mzComStringC&, const mzComVariantC&, const mzComVariantArrayC&) const {
    return mzComVariantArrayC::of("################ TestStart ###################",
                                  "################ TEST END ###################");
}

Teamcenter::Soa::Common::DateTime prx_TcAPI::tvxDateTimeToTcDateTime(const mzIDispatchC& date) {
    const auto isoText = [&] { return textOf(date.getProperty("AsIsoString")); };
    try {
        const mzComStringC format = readTcCoreIfaceSetting("TEAMCENTER_FORMAT_DEFINITIONS", "DateTimeFormat", "");
        return Teamcenter::Soa::Common::DateTime(
            comToTcString(format.isEmpty() ? isoText() : textOf(invokeWithArgsT(date, "format", format))));
    } catch (...) {
        platform::rethrowThreadExit();
        operationC(names.name, "tvxDateTimeToTcDateTime")
            .failAsLastError("Failed to convert Talvero DateTime object (", isoText(),
                             ") to Teamcenter::Soa::Common::DateTime!");
    }
}
