// The engine's view of the environment: single variables, and the references to them in a text.
// `sources` are the flags of libs/KoraCadSystem/environment.h.
#pragma once

#include "libs/KoraCore/interfaces/handles.h"
#include "libs/KoraCore/interfaces/objects.h"

struct mzIEnvService : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIEnvService");
    static constexpr const char* getter = "getEnvService";

    virtual mzResult create(const mzComStringC& name, mzEnvHandle* out) = 0;
    virtual mzResult releaseHandle(mzEnvHandle variable) = 0;
    virtual mzResult value(mzEnvHandle variable, uint32_t sources, mzComStringC& out) = 0;
    virtual mzResult isSet(mzEnvHandle variable, bool mayBeEmpty, uint32_t sources, bool* out) = 0;
};

struct mzIResolverService : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIResolverService");
    static constexpr const char* getter = "getResolverService";

    virtual mzResult resolve(const mzComStringC& text, mzComStringC& out, uint32_t sources) = 0;
    virtual mzResult operation2(void*, void*) { return mzFailed; }
    virtual mzResult operation3(void*, void*) { return mzFailed; }
};
