// The script runtime: its variables, which carry arguments by reference, and its modules, symbol tables and code.
// Where the runtime gives an operation no meaning that we know, it is named after its place.
#pragma once

#include "libs/KoraCore/interfaces/objects.h"

// A script variable. It is written through its default property.
struct mzScriptSymbolRefI : mzIDispatch {
    static constexpr mzIIDS iid = iidFromName("mzScriptSymbolRefI");
    static constexpr uint32_t isReference = 0x1;

    virtual mzResult value(mzComVariantC& out) = 0;
    virtual mzResult flags(uint32_t* out) = 0;
};

struct mzScriptSymbolTableI : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzScriptSymbolTableI");

    virtual mzResult unused1() { return mzFailed; }
    virtual mzResult lookupSymbol(uint32_t flags, const mzComStringC& name, void* reserved,
                                  mzComPtrT<mzIDispatch>& out) = 0;
    virtual mzResult unused3() { return mzFailed; }
    virtual mzResult unused4() { return mzFailed; }
    virtual mzResult unused5() { return mzFailed; }
};

struct mzScriptModulI : mzIDispatch {
    static constexpr mzIIDS iid = iidFromName("mzScriptModulI");

    virtual mzResult operation1(void* first, void* second) = 0;
    virtual mzResult operation2(void* argument) = 0;
    virtual mzResult operation3(void* first, void* second) = 0;
    virtual mzResult symbolTable(mzComPtrC& out) = 0;
    virtual mzResult operation5(mzComPtrC& out) = 0;
    virtual mzResult unused6() { return mzFailed; }
    virtual mzResult unused7() { return mzFailed; }
    virtual mzResult unused8() { return mzFailed; }
    virtual mzResult unused9() { return mzFailed; }
};

struct mzScriptRunI : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzScriptRunI");

    virtual mzResult unused1() { return mzFailed; }
    virtual mzResult setSymbolTable(const mzComPtrT<mzScriptSymbolTableI>& table) = 0;
    virtual mzResult unused3() { return mzFailed; }
    virtual mzResult getResult(mzComVariantC& out) = 0;
    virtual mzResult setCode(const mzComPtrC& code) = 0;
    virtual mzResult run(uint32_t flags, mzComPtrT<mzIException>& error) = 0;
};

struct mzScriptRuntimeI : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzScriptRuntimeI");

    virtual mzResult createRun(uint32_t flags, mzComPtrT<mzScriptRunI>& out) = 0;
};

struct mzScriptCodeBagI : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzScriptCodeBagI");

    virtual mzResult compile(mzComPtrC& unit, const mzComStringC& text, const mzComVariantArrayC& args, mzComPtrC& code,
                             mzComPtrT<mzIException>& error) = 0;
    virtual mzResult unused2() { return mzFailed; }
    virtual mzResult unused3() { return mzFailed; }
    virtual mzResult runtime(mzComPtrT<mzScriptRuntimeI>& out) = 0;
};
