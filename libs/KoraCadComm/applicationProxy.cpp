#include "libs/KoraCadComm/applicationProxy.h"

#include "libs/KoraCadComm/binding.h"
#include "libs/KoraCore/loader/proxy/proxyFactory.h"
#include "libs/KoraCore/loader/values/log.h"

namespace KoraCadComm {

const proxyMethodEntry cadApplicationProxyC::members[] = {
    method<&cadApplicationProxyC::OnApplicationInitialized>("OnApplicationInitialized"),
    method<&cadApplicationProxyC::OnGuiInitialized>("OnGuiInitialized"),
    method<&cadApplicationProxyC::OnScriptingInitialized>("OnScriptingInitialized"),
    method<&cadApplicationProxyC::OnCommandLineInitialized>("OnCommandLineInitialized"),
    method<&cadApplicationProxyC::OnApplicationTerminated>("OnApplicationTerminated"),
    property<&cadApplicationProxyC::CadName>("CadName"),
    property<&cadApplicationProxyC::CadVersion>("CadVersion"),
    method<&cadApplicationProxyC::objectBy<&cadApplicationProxyC::getObject>>("GetObject"),
    method<&cadApplicationProxyC::objectBy<&cadApplicationProxyC::createObject>>("CreateObject"),
    {},
};

namespace {

const proxyAutoRegisterT<cadApplicationProxyC> registration;

mzResult runLoop(const char* member) {
    const mzIDispatchC framework = getFrameworkDispatch();
    if (!framework) return mzFailed;
    framework.invoke(member);
    return mzOk;
}

} // namespace

cadApplicationProxyC::cadApplicationProxyC() : mzComServerStateEventC(0) {
    KORA_LOG(logTrace, "INIT CADAPPLICATIONPROXYC");
}

cadApplicationProxyC::~cadApplicationProxyC() { KORA_LOG(logTrace, "DONE CADAPPLICATIONPROXYC"); }

mzResult cadApplicationProxyC::queryInterface(const mzIIDS& wanted, mzComPtrC& out) {
    return answerAs<mzIComAppMessageIface>(this, wanted, out) ? mzOk : proxyObjectC::queryInterface(wanted, out);
}

mzResult cadApplicationProxyC::getObject(const mzComStringC& name, mzComPtrT<mzIDispatch>& out) {
    KORA_LOG(logTrace, "cadApplicationProxyC::getObject");
    out = mzIDispatchC(name.toStdString().c_str(), 0).object();
    return out ? mzOk : mzFailed;
}

mzResult cadApplicationProxyC::createObject(const mzComStringC& name, mzComPtrT<mzIDispatch>& out) {
    KORA_LOG(logTrace, "cadApplicationProxyC::createObject");
    out = mzIDispatchC(name.toStdString().c_str()).object();
    return out ? mzOk : mzFailed;
}

mzResult cadApplicationProxyC::getExternalConnectionCount(int32_t& count) {
    KORA_LOG(logTrace, "getExternalConnectionCount");
    const mzIDispatchC framework = getFrameworkDispatch();
    if (!framework) return mzFailed;
    count = variantToInt(framework.getProperty("externalConnectionCount"));
    KORA_LOG(logTrace, "Connections:" + mzComStringC::number(count));
    return mzOk;
}

mzResult cadApplicationProxyC::serviceLoop() {
    KORA_LOG(logTrace, "serviceLoop");
    return runLoop("ServiceLoop");
}

mzResult cadApplicationProxyC::eventLoop() {
    KORA_LOG(logTrace, "eventLoop");
    return runLoop("EventLoop");
}

} // namespace KoraCadComm
