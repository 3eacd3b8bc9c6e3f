#include "libs/KoraCadComm/binding.h"

#include "libs/KoraCadComm/apiPtr.h"
#include "libs/KoraCadComm/hostCalls.h"
#include "libs/KoraCadComm/nativeWindows.h"

namespace KoraCadComm {

namespace {

constexpr uint32_t bindFlags = 0;
constexpr uint32_t handBackFlags = 128;

constexpr struct {
    const char* signal;
    const char* handler;
} connections[] = {
    {"commandLineInitialized()", "OncommandLineInitialized"}, {"guiInitialized()", "OnGuiInitialized"},
    {"scriptingInitialized()", "OnScriptingInitialized"},     {"applicationInitialized()", "OnApplicationInitialized"},
    {"applicationTerminated()", "OnApplicationTerminated"},
};

constinit mzComStringC applicationName;
mzComApiPtrT<mzIDispatchC> userApplication;
constinit bool initialised = false;

mzIDispatchC dispatchOf(const mzComPtrT<mzIComAppFramework>& framework) {
    mzComPtrT<mzIDispatch> object;
    if (framework) framework->applicationDispatch(object);
    return object;
}

bool handOver(const mzComPtrT<mzIComAppFramework>& framework, const mzComPtrT<mzIDispatch>& application) {
    if (!application) {
        KORA_LOG(logTrace, "Skip Application Proxy");
        return true;
    }
    if (framework->setApplication(application, bindFlags) != mzOk) return false;
    KORA_LOG(logTrace, "Application Object OK");
    const mzIDispatchC sender = dispatchOf(framework);
    for (const auto& [signal, handler] : connections) tellHost(sender, "connectsignal", signal, application, handler);
    return true;
}

bool sendInfo(const mzComPtrT<mzIComAppFramework>& framework, const mzComStringC& name, const mzComStringC& text) {
    return framework->info(name, text, "kora", "ifaces", name) == mzOk;
}

} // namespace

bool setUserApplication(const mzComPtrT<mzIDispatch>& application, const mzComStringC& appName,
                        const mzComStringC& appText) {
    const traceFrameC frame("setUserApplication", logInfo);
    busyWindowC busy("Brixaro");
    userApplication = mzIDispatchC(application);
    const mzComPtrT<mzIComAppFramework> framework = getAppFramework("engine OK");
    if (!framework) return false;

    busy.appendDot();
    if (mzComPtrT<mzIDispatch> probe; framework->applicationDispatch(probe) != mzOk) return false;
    KORA_LOG(logTrace, "Framework ok");
    if (!handOver(framework, application)) return false;

    busy.appendDot();
    if (!sendInfo(framework, appName, appText)) return false;

    busy.appendDot();
    applicationName = appName;
    KORA_LOG(logTrace, "Application Info OK");
    if (framework->start(0) != mzOk) return false;

    busy.appendDot();
    KORA_LOG(logTrace, "Init Application Done");
    initialised = true;
    return true;
}

bool loadEnvironment(const mzComPtrT<mzIDispatch>& application, const char* appName, const mzComStringC& appText) {
    const traceFrameC frame("loadEnvironment", logInfo);
    userApplication = mzIDispatchC(application);
    applicationName = appName;
    const mzComPtrT<mzIComAppFramework> framework = getAppFramework("engine OK", logInfo);
    return framework && sendInfo(framework, appName, appText);
}

void handBackUserApplication() {
    if (const mzComPtrT<mzIComAppFramework> framework = getAppFramework("Checkpoint")) {
        KORA_LOG(logTrace, "Checkpoint");
        framework->setApplication(getUserApplication().object(), handBackFlags);
    }
    initialised = false;
}

mzIDispatchC getUserApplication() { return userApplication.object(); }
mzComStringC getApplicationName() { return applicationName; }
mzIDispatchC getFrameworkDispatch() { return initialised ? dispatchOf(getAppFramework()) : mzIDispatchC(); }

bool KoraCadCommServiceQuit() {
    const traceFrameC frame("KoraCadCommServiceQuit", logTrace);
    const mzComPtrT<mzIComAppFramework> framework = getAppFramework("Checkpoint");
    if (!framework) return false;
    KORA_LOG(logTrace, "Checkpoint");
    const mzComPtrT<mzIComServiceFramework> service = framework;
    if (!service) return true;
    const mzResult result = service->quit();
    KORA_LOG(logTrace, "quit was send");
    return result == mzOk;
}

} // namespace KoraCadComm
