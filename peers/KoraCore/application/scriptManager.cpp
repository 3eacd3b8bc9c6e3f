// "tvxtools.scriptmanager". Its modules are Lua files; all managers of the process share them.
#include "libs/KoraCore/loader/calls/exception.h"
#include "libs/KoraCore/loader/values/log.h"
#include "peers/KoraCore/application/hostComponent.h"
#include "peers/KoraCore/permanent.h"
#include "peers/script/luaModule.h"

#include <map>
#include <mutex>

namespace {

// A module is released outside the lock, because its end may run script code.
struct loadedModulesS {
    std::mutex lock;
    std::map<mzComStringC, mzIDispatchC> byName;
};

class modulesC : public hostComponentT<modulesC> {
public:
    static constexpr namesS names{"modulesC"};
    static const proxyMethodEntry members[];

private:
    // 0 when the file does not run; an older module of that name then stays.
    int32_t load(const mzComStringC& name, const mzComStringC& file) {
        mzComPtrT<mzIDispatch> loaded;
        if (mzComPtrT<mzIException> error; loadLuaModule(file, loaded, error) != mzOk) {
            KORA_LOG(logError, "module " + name + " not loaded:" + exceptionChainText(error, "\n"));
            return 0;
        }
        mzIDispatchC module = loaded;
        const std::lock_guard guard(modules_.lock);
        std::swap(modules_.byName[name], module);
        return 1;
    }

    mzIDispatchC item(const mzComStringC& name) {
        const std::lock_guard guard(modules_.lock);
        const auto found = modules_.byName.find(name);
        return found != modules_.byName.end() ? found->second : mzIDispatchC();
    }

    loadedModulesS& modules_ = permanent<loadedModulesS>();
};

const proxyMethodEntry modulesC::members[] = {method<&modulesC::load>("Load"), method<&modulesC::item>("Item"), {}};

struct scriptManagerS : hostComponentT<scriptManagerS> {
    static constexpr namesS names{"scriptManagerS", "tvxtools.scriptmanager"};
    static const proxyMethodEntry members[];
};

const proxyMethodEntry scriptManagerS::members[] = {property<&scriptManagerS::newObject<modulesC>>("Modules"), {}};

const bool added = addComponent<scriptManagerS>();
const bool resets = addResetHandler([] {
    auto& modules = permanent<loadedModulesS>();
    decltype(modules.byName) released;
    const std::lock_guard guard(modules.lock);
    released.swap(modules.byName);
});

} // namespace
