#include "peers/KoraCore/server.h"

#include "libs/KoraCore/loader/engine/serverState.h"
#include "peers/KoraCore/permanent.h"

#include <mutex>
#include <vector>

namespace {

struct serverS {
    std::mutex lock;
    std::vector<mzComServerStateS*> attached;
    bool running = false;
};

// The modules that have to follow the change; none when it is no change.
std::vector<mzComServerStateS*> setRunning(bool running) {
    auto& server = permanent<serverS>();
    const std::lock_guard guard(server.lock);
    if (std::exchange(server.running, running) == running) return {};
    return server.attached;
}

// The engine's copy of the framework attaches like a module when a component uses the factory. It registers nothing.
bool isEnginesOwn(const mzComServerStateS* record) { return record == &moduleServerState(); }

} // namespace

mzResult attachModule(mzComServerStateS* record) {
    if (isEnginesOwn(record)) return mzOk;
    auto& server = permanent<serverS>();
    std::unique_lock guard(server.lock);
    if (std::find(server.attached.begin(), server.attached.end(), record) != server.attached.end()) return mzFailed;
    server.attached.push_back(record);
    const bool running = server.running;
    guard.unlock();
    journal("attach");
    if (running) record->start();
    return mzOk;
}

mzResult detachModule(mzComServerStateS* record) {
    if (isEnginesOwn(record)) return mzOk;
    auto& server = permanent<serverS>();
    std::unique_lock guard(server.lock);
    if (std::erase(server.attached, record) == 0) return mzFailed;
    guard.unlock();
    record->stop();
    journal("detach");
    return mzOk;
}

void startModules() {
    for (mzComServerStateS* record : setRunning(true)) record->start();
}

void stopModules() {
    const std::vector<mzComServerStateS*> attached = setRunning(false);
    std::for_each(attached.rbegin(), attached.rend(), [](mzComServerStateS* record) { record->stop(); });
}
