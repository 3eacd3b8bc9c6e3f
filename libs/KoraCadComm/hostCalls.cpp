/*
 * Fetches the engine's application framework and the host's named services, giving back an empty
 * pointer when a step fails, which callers test for.
 */
#include "libs/KoraCadComm/hostCalls.h"

#include "libs/KoraCore/loader/engine/engine.h"

namespace KoraCadComm {

mzComPtrT<mzIComAppFramework> getAppFramework(const char* progress, int32_t level, const codeLocationS& where) {
    mzComPtrT<mzIComEngine> engine;
    if (getEngine(engine) != mzOk) return {};
    // Logged under the caller's location, not this one; a null `progress` logs nothing.
    if (progress) logAt(where, level, progress);
    mzComPtrT<mzIComAppFramework> framework;
    if (engine->appFramework(framework) != mzOk) return {};
    return framework;
}

mzIDispatchC getHostService(const char* name) {
    mzIDispatchC service(name, 0);
    if (!service) KORA_LOG(logError, mzComStringC("failed to retrieve ") + name);
    return service;
}

} // namespace KoraCadComm
