// "korahost.application": a CAD application for scripts to bind, in the place of a CAD interface's own.
//
//     local cad = create "korahost.application"
//     cad:Bind("DemoCAD", "7.1")     -- cad.Signals now lists the four signals of a start-up
//     cad:Terminate()                -- and now the fifth
#include "libs/KoraCadComm/applicationProxy.h"
#include "libs/KoraCadComm/binding.h"
#include "libs/KoraCadComm/lifeCycle.h"
#include "libs/KoraCore/loader/proxyFactory.h"

namespace {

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
        if (!std::exchange(started_, true)) KoraCadComm::KoraCadCommInit(1);
        return KoraCadComm::setUserApplication(this, name, name + " " + version);
    }

    void terminate() {
        if (std::exchange(started_, false)) KoraCadComm::KoraCadCommTerm();
    }

    // For a script that ends while its application is bound.
    mzResult serverDone() override {
        const mzComPtrT<mzIDispatch> self = this; // the framework may hold the last reference
        if (started_) KoraCadComm::handBackUserApplication();
        return mzOk;
    }

    mzResult received(const char* signal) { return signals_.append(signal); }
    mzComVariantArrayC signals() const { return signals_; }

    mzComStringC name_, version_;
    mzComVariantArrayC signals_;
    bool started_ = false;
};

const proxyMethodEntry hostApplicationC::members[] = {
    method<&hostApplicationC::bind>("Bind"),
    method<&hostApplicationC::terminate>("Terminate"),
    property<&hostApplicationC::signals>("Signals"),
    {},
};

const proxyAutoRegisterT<hostApplicationC> registration;

} // namespace
