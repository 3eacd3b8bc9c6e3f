#include "peers/KoraCore/services/cellMemory.h"

#include "libs/platform/platform.h"
#include "libs/platform/sanitizer.h"

#include <mutex>

namespace {

// Nothing has to run when a thread or the process ends: the spares of an ended thread go to the next new one.
struct sparesS {
    std::size_t count;
    void* cells[64];
    uint32_t thread;
    sparesS* next;
};

constinit platform::lockC allSparesLock;
constinit sparesS* allSpares = nullptr;

[[gnu::noinline]] sparesS& adoptSpares(platform::threadSlot slot) {
    const std::lock_guard guard(allSparesLock);
    sparesS* spares = allSpares;
    while (spares && platform::isThreadAlive(spares->thread) && spares->thread != platform::threadId())
        spares = spares->next;
    if (!spares) allSpares = spares = new sparesS{0, {}, 0, allSpares};
    spares->thread = platform::threadId();
    platform::setThreadSlotValue(slot, spares);
    return *spares;
}

sparesS& ownSpares() {
    static const platform::threadSlot slot = platform::allocateThreadSlot();
    void* own = platform::threadSlotValue(slot);
    return own ? *static_cast<sparesS*>(own) : adoptSpares(slot);
}

} // namespace

void* takeCellMemory() {
    sparesS& spares = ownSpares();
    return spares.count > 0 ? spares.cells[--spares.count] : ::operator new(cellSize);
}

void giveBackCellMemory(void* cell) {
    sparesS& spares = ownSpares();
    if (spares.count < std::size(spares.cells) && !platform::heapIsWatched)
        spares.cells[spares.count++] = cell;
    else
        ::operator delete(cell);
}
