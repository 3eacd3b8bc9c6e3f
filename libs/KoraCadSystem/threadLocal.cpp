#include "libs/KoraCadSystem/threadLocal.h"

#include "libs/KoraCadSystem/atExit.h"
#include "libs/KoraCadSystem/baseLog.h"
#include "libs/KoraCadSystem/locks.h"
#include "libs/KoraCadSystem/modules.h"
#include "libs/KoraCadSystem/singleton.h"
#include "libs/platform/platform.h"

#include <map>
#include <utility>
#include <vector>

namespace {

// Guards the slot table, the thread map and the length of every thread's cells.
constinit mzSpinRWLockC mainLock;

struct slotTableS {
    std::vector<threadLocalCleanup> cleanups;
    std::vector<int32_t> freeSlots;
};

// It outlives the manager: a holder that is still about after the teardown must not see its index given to a value of
// another type. The caller holds the lock.
slotTableS& slotTable() {
    static constinit slotTableS* table = nullptr;
    if (!table) table = new slotTableS;
    return *table;
}

// Values that were taken out of their cells under the lock. Declared before the guard, it destroys them once the lock
// is free again, so that their destructors may use thread-local values themselves.
class doomedValuesC {
public:
    doomedValuesC() = default;
    doomedValuesC(const doomedValuesC&) = delete;
    ~doomedValuesC() {
        for (const auto& [cleanup, value] : values_) cleanup(value);
    }

    void take(std::vector<void*>& cells, std::size_t slot) {
        if (slot >= cells.size() || !cells[slot]) return;
        values_.emplace_back(slotTable().cleanups[slot], cells[slot]);
        cells[slot] = nullptr;
    }

    void takeAll(std::vector<void*>& cells) {
        for (std::size_t slot = 0; slot < cells.size(); ++slot) take(cells, slot);
    }

    bool empty() const { return values_.empty(); }

private:
    std::vector<std::pair<threadLocalCleanup, void*>> values_;
};

class mzTlsGlobal : public singletonT<mzTlsGlobal, INT32_MIN> {
public:
    static constexpr const char* typeName = "class mzTlsGlobal";

    // The values go while the manager still answers their destructors, which may make further ones.
    static void teardown() {
        for (int rounds = 100; rounds > 0 && instance()->clearAll();) --rounds;
        singletonT::teardown();
    }

    ~mzTlsGlobal() { platform::freeThreadSlot(platformSlot_); }

    int32_t allocSlot(threadLocalCleanup cleanup) {
        const mzLockGuardC guard(mainLock);
        auto& [cleanups, freeSlots] = slotTable();
        if (freeSlots.empty()) {
            cleanups.push_back(cleanup);
            return static_cast<int32_t>(cleanups.size() - 1);
        }
        const int32_t slot = freeSlots.back();
        freeSlots.pop_back();
        cleanups[static_cast<std::size_t>(slot)] = cleanup;
        return slot;
    }

    void freeSlot(int32_t slot) {
        clearSlot(static_cast<std::size_t>(slot));
        const mzLockGuardC guard(mainLock);
        slotTable().freeSlots.push_back(slot);
    }

    void** slotValue(std::size_t slot) {
        cellArray* cells = ownCells();
        if (!cells || slot >= cells->size()) cells = &provideCells();
        return &(*cells)[slot];
    }

    void clearSlot(std::size_t slot) {
        doomedValuesC doomed;
        const mzLockGuardC guard(mainLock);
        for (auto& [id, cells] : threads_) doomed.take(cells, slot);
    }

    // False when there was no value. The cells stay, because living threads reach them without the lock.
    bool clearAll() {
        doomedValuesC doomed;
        const mzLockGuardC guard(mainLock);
        for (auto& [id, cells] : threads_) doomed.takeAll(cells);
        return !doomed.empty();
    }

    void clearModuleSlots(const std::u16string& moduleFileName) {
        mzLockGuardC guard(mainLock);
        const std::vector<threadLocalCleanup> cleanups = slotTable().cleanups;
        guard.unlock();
        for (std::size_t slot = 0; slot < cleanups.size(); ++slot) {
            if (moduleFileNameOf(reinterpret_cast<const void*>(cleanups[slot])) == moduleFileName) clearSlot(slot);
        }
    }

    void threadExit() {
        cellArray* cells = ownCells();
        if (!cells) return;
        doomedValuesC doomed;
        const mzLockGuardC guard(mainLock);
        doomed.takeAll(*cells);
        threads_.erase(platform::threadId());
        platform::setThreadSlotValue(platformSlot_, nullptr);
    }

private:
    using cellArray = std::vector<void*>;

    cellArray* ownCells() const { return static_cast<cellArray*>(platform::threadSlotValue(platformSlot_)); }

    // The calling thread's cells, one for every slot there is.
    [[gnu::noinline]] cellArray& provideCells() {
        if (!ownCells()) purgeDeadThreads();
        const mzLockGuardC guard(mainLock);
        cellArray* cells = ownCells();
        if (!cells) {
            cells = &threads_[platform::threadId()];
            platform::setThreadSlotValue(platformSlot_, cells);
        }
        cells->resize(slotTable().cleanups.size());
        return *cells;
    }

    // For a thread that has no cells yet: an entry under its id was left by an earlier thread of the same id.
    void purgeDeadThreads() {
        doomedValuesC doomed;
        const mzLockGuardC guard(mainLock);
        for (auto thread = threads_.begin(); thread != threads_.end();) {
            if (platform::isThreadAlive(thread->first) && thread->first != platform::threadId()) {
                ++thread;
            } else {
                doomed.takeAll(thread->second);
                thread = threads_.erase(thread);
            }
        }
    }

    const platform::threadSlot platformSlot_ = platform::allocateThreadSlot();
    std::map<uint32_t, cellArray> threads_;
};

} // namespace

int32_t allocThreadLocalSlot(threadLocalCleanup cleanup) { return mzTlsGlobal::instance()->allocSlot(cleanup); }

void freeThreadLocalSlot(int32_t slot) { mzTlsGlobal::instance()->freeSlot(slot); }

void** threadLocalSlotValue(int32_t slot) { return mzTlsGlobal::instance()->slotValue(static_cast<std::size_t>(slot)); }

void clearThreadLocalSlot(int32_t slot) { mzTlsGlobal::instance()->clearSlot(static_cast<std::size_t>(slot)); }

void clearAllThreadLocalSlots() { mzTlsGlobal::instance()->clearAll(); }

void threadLocalThreadExit() { mzTlsGlobal::instance()->threadExit(); }

void runAtExitForModule(const void* address) {
    const std::u16string module = moduleFileNameOf(address);
    baselog_global_cleanup(module);

    mzAtExitListC its, others;
    for (const atExitEntryS& entry : takeAtExitList())
        (moduleFileNameOf(reinterpret_cast<const void*>(entry.function)) == module ? its : others).push_back(entry);
    putBackAtExitList(others);
    runAtExitEntries(std::move(its));

    mzTlsGlobal::instance()->clearModuleSlots(module);
}
