/*
 * Starts and stops the component engine for the layer and checks that two host services are there.
 * KoraCadCommInit goes on past mzComInit only when that answers mzOk, and KoraCadCommTerm is its
 * counterpart. Apart from these, a static object traces the server's own start and stop.
 */
#include "libs/KoraCadComm/lifeCycle.h"

#include "libs/KoraCadComm/binding.h"
#include "libs/KoraCadComm/hostCalls.h"
#include "libs/KoraCadSystem/modules.h"
#include "libs/KoraCore/loader/engine/engine.h"
#include "libs/KoraCore/loader/engine/serverState.h"

namespace KoraCadComm {

namespace {

// Marks the server's start and stop in the trace.
class KoraCadCommCleanupC final : mzComServerStateEventC {
public:
    KoraCadCommCleanupC() : mzComServerStateEventC(0) { notifyStartedIfRunning(); }

private:
    mzResult serverInit() override {
        const traceFrameC frame("KoraCadComm Server Init", logTrace);
        return mzOk;
    }
    mzResult serverDone() override {
        const traceFrameC frame("KoraCadComm Server Done", logTrace);
        return mzOk;
    }
} cleanup;

// The object exists only for the test, so no reference to the service is kept.
bool isRunning(const char* service, const char* failureText) {
    if (mzIDispatchC(service, 0)) return true;
    KORA_LOG(logTrace, failureText);
    return false;
}

} // namespace

bool KoraCadCommInit(int32_t flags) {
    const traceFrameC frame("KoraCadCommInit", logInfo);
    KORA_LOG(logInfo, "Module:'" + mzComStringC(thisModuleFileName()) + "'");
    if (mzComInit(uint32_t(flags)) != mzOk) return false;
    KORA_LOG(logInfo, "Engine startup complete");
    setMarshallerSwitch(1);
    return true;
}

bool KoraCadCommTerm() {
    KORA_LOG(logInfo, "KoraCadCommTerm");
    // Must come before mzComUninit, so that the application is released while this initialisation
    // still holds.
    handBackUserApplication();
    KORA_LOG(logInfo, "at shutdown");
    return mzComUninit() == mzOk;
}

bool KoraCadEnvironmentCheck() {
    const traceFrameC frame("check enviroment", logTrace);
    // The configuration service is not looked for when the context service is missing, so at most
    // one failure is logged.
    return isRunning(contextServiceName, "contextservice failed") &&
           isRunning(configServiceName, "configservice failed");
}

} // namespace KoraCadComm
