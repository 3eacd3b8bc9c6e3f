#include "libs/KoraCadSystem/singleton.h"

#include "libs/KoraCadSystem/atExit.h"
#include "libs/KoraCadSystem/baseLog.h"
#include "libs/KoraCadSystem/threads.h"

#include <memory>

namespace {

void logEvent(const singletonClassS& type, singletonEventE event) {
    baselog_singleton_changed(type.typeName, reinterpret_cast<const void*>(type.teardown), type.priority, event);
}

} // namespace

void* singletonStateC::obtain(const singletonClassS& type) {
    while (!change(stateE::absent, stateE::creating)) {
        if (void* live = liveInstance()) return live;
        sleepMilliseconds(50);
    }

    logEvent(type, singletonEventE::instantiated);
    try {
        std::unique_ptr<void, void (*)(void*)> created(type.create(), type.destroy);
        registerAtExit(type.teardown, type.priority);
        // The state first: whoever has seen the instance can tear it down.
        state_ = stateE::alive;
        instance_ = created.get();
        return created.release();
    } catch (...) {
        state_ = stateE::absent;
        throw;
    }
}

void singletonStateC::teardown(const singletonClassS& type) {
    // Taking the instance makes exactly one thread the destroyer.
    void* live = instance_.exchange(nullptr);
    if (!live) return;
    state_ = stateE::destroying;
    logEvent(type, singletonEventE::destroying);
    type.destroy(live);
    state_ = stateE::absent;
    logEvent(type, singletonEventE::destroyed);
}
