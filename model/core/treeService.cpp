/*
 * Gets the service from its module's exported getter and stores it in `loadedMetaTreeApi`, where
 * `getMetaTreeApi` finds it without coming here again.
 */
#include "model/core/treeService.h"

#include "libs/KoraCore/loader/engine/services.h"
#include "libs/KoraCore/loader/engine/startupLoader.h"

#include <string>

IMetaTreeApi* loadMetaTreeApi() {
    static constinit std::atomic<bool> missing{false};
    if (missing) return nullptr;

    // Two threads that come here together are handed the same service.
    void* getter = nullptr;
    void* service = nullptr;
    if (lookupModuleExport(IMetaTreeApi::moduleName, IMetaTreeApi::getter, &getter))
        reinterpret_cast<void (*)(void**)>(getter)(&service);
    if (service) return loadedMetaTreeApi = static_cast<IMetaTreeApi*>(service);

    // The exchange lets one thread report, however many fail at the same time.
    if (!missing.exchange(true))
        reportStartupError((std::string("Error Load Service:") + IMetaTreeApi::getter).c_str());
    return nullptr;
}
