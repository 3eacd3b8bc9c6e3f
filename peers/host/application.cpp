#include "peers/host/application.h"

#include "libs/KoraCadComm/applicationProxy.h"
#include "libs/KoraCadComm/binding.h"
#include "libs/KoraCadComm/lifeCycle.h"
#include "libs/KoraCore/loader/proxy/proxyFactory.h"

namespace {

constinit bool started = false;

class hostApplicationC final : public proxyClassT<hostApplicationC, KoraCadComm::cadApplicationProxyC> {
public:
    static constexpr namesS names{"hostApplicationC", "korahost.application"};
    static const proxyMethodEntry members[];

    mzComStringC CadName() override { return name_; }
    mzComStringC CadVersion() override { return version_; }

    mzResult OnCommandLineInitialized() override { return received("commandLineInitialized"); }
    mzResult OnGuiInitialized() override { return received("guiInitialized"); }
    mzResult OnScriptingInitialized() override { return received("scriptingInitialized"); }
    mzResult OnApplicationInitialized() override { return received("applicationInitialized"); }
    mzResult OnApplicationTerminated() override { return received("applicationTerminated"); }

private:
    bool bind(const mzComStringC& name, const mzComStringC& version) {
        name_ = name;
        version_ = version;
        if (!std::exchange(started, true)) KoraCadComm::KoraCadCommInit(1);
        return KoraCadComm::setUserApplication(this, name, name + " " + version);
    }

    void terminate() { terminateApplication(); }

    mzResult received(const char* signal) { return signals_.append(signal); }
    mzComVariantArrayC signals() const { return signals_; }

    mzComStringC name_, version_;
    mzComVariantArrayC signals_;
};

const proxyMethodEntry hostApplicationC::members[] = {
    method<&hostApplicationC::bind>("Bind"),
    method<&hostApplicationC::terminate>("Terminate"),
    property<&hostApplicationC::signals>("Signals"),
    {},
};

const proxyAutoRegisterT<hostApplicationC> registration;

} // namespace

void terminateApplication() {
    if (std::exchange(started, false)) KoraCadComm::KoraCadCommTerm();
}
