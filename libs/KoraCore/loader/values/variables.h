// Environment variables as the engine sees them: one by its name, or all that a text refers to.
// `sources` are the flags of libs/KoraCadSystem/environment.h.
#pragma once

#include "libs/KoraCore/interfaces/unknown.h"
#include "libs/KoraCore/loader/values/text.h"

struct mzIEnvService;
struct mzIResolverService;
mzIEnvService* envService();
mzIResolverService* resolverService();

mzComStringC resolveVariables(const mzComStringC& text, uint32_t sources);
// What these two mean is the engine's affair.
mzResult resolverOperation2(mzIResolverService* service, void* first, void* second);
mzResult resolverOperation3(mzIResolverService* service, void* first, void* second);

class mzComEnvC {
public:
    explicit mzComEnvC(const mzComStringC& name);
    mzComEnvC(const mzComEnvC&) = delete;
    mzComEnvC& operator=(const mzComEnvC&) = delete;
    ~mzComEnvC();

    // With its references expanded; empty when the variable is not set.
    mzComStringC value(uint32_t sources) const;
    bool isSet(bool mayBeEmpty, uint32_t sources) const;

private:
    mzEnvHandle handle_ = nullptr;
};
