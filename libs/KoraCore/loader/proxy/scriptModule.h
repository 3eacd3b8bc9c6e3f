// Bases for script-visible objects that stand for a whole script module. The script runtime looks their members up in
// a symbol table and may call each later as an object of its own.
#pragma once

#include "libs/KoraCore/loader/proxy/proxyObject.h"

// Answers mzScriptModulI and mzScriptSymbolTableI.
class vbsProxyModuleC : public proxyClassT<vbsProxyModuleC> {
public:
    static constexpr namesS names{"vbsProxyModuleC"};

    mzResult queryInterface(const mzIIDS& wanted, mzComPtrC& out) override;

    // The first three operations of mzScriptModulI.
    virtual mzResult moduleOperation1(void* first, void* second) = 0;
    virtual mzResult moduleOperation2(void* argument) = 0;
    virtual mzResult moduleOperation3(void* first, void* second) = 0;
};

// Has the runtime run code against the symbol table that this object answers.
class cppProxyModuleC : public proxyClassT<cppProxyModuleC> {
public:
    static constexpr namesS names{"cppProxyModuleC"};

    virtual mzResult createScriptObject(mzComPtrC& out) = 0;

    void ensureScriptObject();
    mzResult runCode(const char* text, mzComVariantC& result);

private:
    mzComPtrC scriptObject_;
};
