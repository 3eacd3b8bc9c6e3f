// The host's application framework, which the engine hands out, and the engine's character-set converters.
#pragma once

#include "libs/KoraCore/interfaces/objects.h"

struct mzIComAppFramework : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIComAppFramework");

    virtual mzResult info(const mzComStringC& name, const mzComStringC& text, const mzComStringC& productPrefix,
                          const mzComStringC& interfaceFolder, const mzComStringC& configName) = 0;
    virtual mzResult setApplication(const mzComPtrT<mzIDispatch>& application, uint32_t flags) = 0;
    virtual mzResult unused3() { return mzFailed; }
    virtual mzResult unused4() { return mzFailed; }
    virtual mzResult applicationDispatch(mzComPtrT<mzIDispatch>& out) = 0;
    virtual mzResult start(uint32_t flags) = 0;
    virtual mzResult setParentWindow(int64_t window) = 0;
};

struct mzIComServiceFramework : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIComServiceFramework");

    virtual mzResult operation1(uint32_t, void*) { return mzFailed; }
    virtual mzResult operation2(uint32_t, uint32_t) { return mzFailed; }
    virtual mzResult quit() = 0;
};

struct mzIComAppMessageIface : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIComAppMessageIface");

    virtual mzResult unused1() { return mzFailed; }
    virtual mzResult text(const mzComStringC& message) = 0;
};

struct mzIComAppMessageIfaceExt : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIComAppMessageIfaceExt");

    virtual mzResult unused1() { return mzFailed; }
    virtual mzResult unused2() { return mzFailed; }
    virtual mzResult exception(const mzComPtrT<mzIException>& error, const mzComStringC& additionalText) = 0;
};

struct mzICharsetConverter : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzICharsetConverter");

    virtual mzResult unused1() { return mzFailed; }
    virtual mzResult convert(const mzComStringC& text, mzComStringC& out) = 0;
};

// Its identifier also names its class.
struct mzICharsetFactory : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzICharsetFactory");

    virtual mzResult unused1() { return mzFailed; }
    virtual mzResult unused2() { return mzFailed; }
    virtual mzResult converter(const mzComStringC& from, const mzComStringC& to,
                               mzComPtrT<mzICharsetConverter>& out) = 0;
};
