#include "libs/KoraCadSystem/atExit.h"

#include "libs/KoraCadSystem/locks.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace {

constinit mzRecursiveMutexC listLock;
// On the heap and never freed: registrations may come before any constructor and after every destructor.
constinit mzAtExitListC* list = nullptr;

// The caller holds the lock.
mzAtExitListC& registeredEntries() {
    if (!list) {
        list = new mzAtExitListC;
        std::atexit(runAtExitList);
    }
    return *list;
}

} // namespace

void registerAtExit(void (*function)(), int32_t priority) {
    const mzMutexLockGuardC guard(listLock);
    registeredEntries().push_back({priority, function});
}

void runAtExitList() noexcept { runAtExitEntries(takeAtExitList()); }

mzAtExitListC takeAtExitList() {
    const mzMutexLockGuardC guard(listLock);
    return list ? std::exchange(*list, {}) : mzAtExitListC();
}

void putBackAtExitList(const mzAtExitListC& entries) {
    const mzMutexLockGuardC guard(listLock);
    mzAtExitListC& registered = registeredEntries();
    registered.insert(registered.begin(), entries.begin(), entries.end());
}

void runAtExitEntries(mzAtExitListC entries) noexcept {
    std::stable_sort(entries.begin(), entries.end(),
                     [](const atExitEntryS& a, const atExitEntryS& b) { return a.priority > b.priority; });
    for (const atExitEntryS& entry : entries) {
        try {
            entry.function();
        } catch (...) {
            // Nobody is left to tell.
        }
    }
}
