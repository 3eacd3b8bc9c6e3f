#include "libs/KoraCadSystem/modules.h"

#include "libs/KoraCadSystem/locks.h"
#include "libs/KoraCadSystem/singleton.h"
#include "libs/platform/platform.h"

#include <map>

namespace {

// The system is asked with the mutex released: it may wait for a thread that is loading a module whose initialisers
// come here.
struct modulesGlobal : singletonT<modulesGlobal, 0> {
    static constexpr const char* typeName = "struct modulesGlobal";

    struct moduleS {
        std::size_t size;
        std::u16string fileName; // Empty until it is first asked for.
    };

    std::u16string fileNameOf(uintptr_t address) {
        mzMutexLockGuardC guard(mutex);
        auto found = byBase.upper_bound(address);
        if (found == byBase.begin()) return {};
        auto& [base, module] = *--found;
        if (address - base >= module.size) return {};

        if (module.fileName.empty()) {
            guard.unlock();
            std::u16string fileName = platform::moduleFileName(reinterpret_cast<const void*>(base));
            guard.lock();
            module.fileName = std::move(fileName);
        }
        return module.fileName;
    }

    void addNewModules() {
        const auto images = platform::loadedModules();
        const mzMutexLockGuardC guard(mutex);
        for (const auto& image : images) byBase.try_emplace(image.base, moduleS{image.size, {}});
    }

    mzRecursiveMutexC mutex;
    std::map<uintptr_t, moduleS> byBase;
};

// Never freed, since pointers into it are handed out.
constinit std::atomic<const std::u16string*> ownFileName{nullptr};

} // namespace

std::u16string moduleInfoLookup(const void* address, bool refresh) {
    modulesGlobal* modules = modulesGlobal::instance();
    std::u16string fileName = modules->fileNameOf(reinterpret_cast<uintptr_t>(address));
    if (!fileName.empty() || !refresh) return fileName;
    modules->addNewModules();
    return moduleInfoLookup(address, false);
}

void moduleFileOfAddress(const void* address, char16_t* buffer, std::size_t capacity) {
    if (capacity == 0) return;
    const std::u16string fileName = moduleFileNameOf(address);
    buffer[fileName.size() < capacity ? fileName.copy(buffer, capacity) : 0] = 0;
}

const char16_t* thisModuleFileName() {
    if (!ownFileName) {
        const auto* found = new std::u16string(moduleFileNameOf(&ownFileName));
        if (const std::u16string* none = nullptr; !ownFileName.compare_exchange_strong(none, found)) delete found;
    }
    return ownFileName.load()->c_str();
}

const char16_t* thisModuleBaseName() { return baseNameOf(thisModuleFileName()).data(); }

std::u16string hostExecutableFileName() { return platform::hostExecutable(); }

std::u16string hostExecutableBaseName() { return std::u16string(baseNameOf(hostExecutableFileName())); }
