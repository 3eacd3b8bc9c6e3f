#include "libs/KoraCore/loader/engine/startupLoader.h"

#include "libs/KoraCadSystem/environment.h"
#include "libs/KoraCadSystem/expansion.h"
#include "libs/KoraCadSystem/locks.h"
#include "libs/KoraCadSystem/singleton.h"
#include "libs/platform/platform.h"

#include <map>

namespace {

constinit mzRecursiveMutexC loaderLock;

class KoraStartupLoader : public singletonT<KoraStartupLoader, -100000> {
public:
    static constexpr const char* typeName = "class KoraStartupLoader";

    platform::moduleHandle loadModule(std::u16string name) const {
        if (!name.ends_with(platform::moduleSuffix())) name += platform::moduleSuffix();
        // The product's modules expect to start up in their own folder.
        return platform::loadModuleInFolder(folder_, folder_ + u'/' + name);
    }

    platform::moduleHandle cachedModule(const std::u16string& name) {
        const auto known = modules_.find(name);
        return known != modules_.end() ? known->second : modules_.emplace(name, loadModule(name)).first->second;
    }

private:
    const std::u16string folder_ = expandLocked(u"$TALVERO/bin/x86/64", fromEverySource);
    std::map<std::u16string, platform::moduleHandle> modules_;
};

} // namespace

bool lookupModuleExport(const char16_t* moduleName, const char* exportName, void** slot) {
    const mzMutexLockGuardC guard(loaderLock);
    if (!exportName) return KoraStartupLoader::instance()->loadModule(moduleName) != nullptr;
    if (*slot) return true;
    if (const platform::moduleHandle module = KoraStartupLoader::instance()->cachedModule(moduleName))
        *slot = platform::findSymbol(module, exportName);
    return *slot != nullptr;
}

bool lookupExport(const char* exportName, void** slot) {
    return *slot || lookupModuleExport(u"KoraCore", exportName, slot);
}
