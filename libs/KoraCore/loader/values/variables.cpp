/*
 * Looks up and expands environment variables through two engine services, one working on a handle
 * for each variable object, the other on a whole text.
 */
#include "libs/KoraCore/loader/values/variables.h"

#include "libs/KoraCore/interfaces/environmentServices.h"
#include "libs/KoraCore/loader/engine/serviceCalls.h"

mzIEnvService* envService() { return engineService<mzIEnvService>(); }
mzIResolverService* resolverService() { return engineService<mzIResolverService>(); }

mzComStringC resolveVariables(const mzComStringC& text, uint32_t sources) {
    // Stays the empty text if the service writes nothing, as the result code is not passed on.
    mzComStringC resolved;
    resolverService()->resolve(text, resolved, sources);
    return resolved;
}

mzResult resolverOperation2(mzIResolverService* service, void* first, void* second) {
    return service->operation2(first, second);
}

mzResult resolverOperation3(mzIResolverService* service, void* first, void* second) {
    return service->operation3(first, second);
}

mzComEnvC::mzComEnvC(const mzComStringC& name) { envService()->create(name, &handle_); }
// Copying is deleted, so the handle from the constructor has one owner and is released once.
mzComEnvC::~mzComEnvC() { envService()->releaseHandle(handle_); }

mzComStringC mzComEnvC::value(uint32_t sources) const {
    return askService<mzComStringC>(&mzIEnvService::value, handle_, sources);
}

bool mzComEnvC::isSet(bool mayBeEmpty, uint32_t sources) const {
    return askService<bool>(&mzIEnvService::isSet, handle_, mayBeEmpty, sources);
}
