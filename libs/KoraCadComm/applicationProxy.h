// The base of a CAD interface's application object. The host's framework calls its five handlers by name, and
// scripts reach the CAD system through it.
#pragma once

#include "libs/KoraCore/interfaces/application.h"
#include "libs/KoraCore/loader/engine/serverState.h"
#include "libs/KoraCore/loader/proxy/proxyObject.h"

namespace KoraCadComm {

class cadApplicationProxyC : public proxyClassT<cadApplicationProxyC>,
                             public mzComServerStateEventC,
                             public mzIComAppMessageIface {
public:
    static constexpr namesS names{"cadApplicationProxyC"};
    static const proxyMethodEntry members[];

    cadApplicationProxyC();
    ~cadApplicationProxyC() override;

    mzResult queryInterface(const mzIIDS& wanted, mzComPtrC& out) override;
    uint32_t addRef() override { return proxyObjectC::addRef(); }
    uint32_t release() override { return proxyObjectC::release(); }

    // The running object of that name, and a new object of that class.
    virtual mzResult getObject(const mzComStringC& name, mzComPtrT<mzIDispatch>& out);
    virtual mzResult createObject(const mzComStringC& name, mzComPtrT<mzIDispatch>& out);

    virtual mzResult OnApplicationInitialized() { return mzOk; }
    virtual mzResult OnGuiInitialized() { return mzOk; }
    virtual mzResult OnScriptingInitialized() { return mzOk; }
    virtual mzResult OnCommandLineInitialized() { return mzOk; }
    virtual mzResult OnApplicationTerminated() { return mzOk; }

    virtual mzComStringC CadName() = 0;
    virtual mzComStringC CadVersion() = 0;

    // For a CAD system that shows the host's messages itself.
    mzResult text(const mzComStringC&) override { return mzFailed; }

    // These fail only when no application is bound. The loops return when the host's loop does.
    mzResult getExternalConnectionCount(int32_t& count);
    mzResult serviceLoop();
    mzResult eventLoop();

private:
    template<auto Find>
    mzIDispatchC objectBy(const mzComStringC& name) {
        mzComPtrT<mzIDispatch> object;
        (this->*Find)(name, object);
        return object;
    }
};

} // namespace KoraCadComm
