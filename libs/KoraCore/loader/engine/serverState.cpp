#include "libs/KoraCore/loader/engine/serverState.h"

#include "libs/KoraCadSystem/locks.h"

#include <vector>

namespace {

constinit mzRecursiveMutexC listLock;
constinit mzComServerStateS moduleRecord{.start = moduleServerStart, .stop = moduleServerStop};

} // namespace

// The list of a record, locked for as long as this view of it lives.
class listenerListC {
public:
    using listener = mzComServerStateEventC;

    explicit listenerListC(mzComServerStateS& record) : record_(record), guard_(listLock) {}

    void link(listener& added) {
        added.prev_ = record_.tail;
        (added.prev_ ? added.prev_->next_ : record_.head) = &added;
        record_.tail = &added;
    }

    void unlink(listener& removed) {
        (removed.prev_ ? removed.prev_->next_ : record_.head) = removed.next_;
        (removed.next_ ? removed.next_->prev_ : record_.tail) = removed.prev_;
        removed.next_ = removed.prev_ = nullptr;
    }

    std::vector<listener*> highestFirst() const {
        std::vector<listener*> order;
        for (listener* each = record_.head; each; each = each->next_) order.push_back(each);
        std::stable_sort(order.begin(), order.end(), [](auto* a, auto* b) { return a->priority_ > b->priority_; });
        return order;
    }

    // An earlier handler may have destroyed the listener.
    void notifyIfLinked(listener* wanted, mzResult (listener::*handler)()) {
        listener* each = record_.head;
        while (each && each != wanted) each = each->next_;
        if (!each) return;
        guard_.unlock();
        (each->*handler)();
        guard_.lock();
    }

private:
    mzComServerStateS& record_;
    mzMutexLockGuardC guard_;
};

mzComServerStateEventC::mzComServerStateEventC(int32_t priority) : priority_(priority) {
    listenerListC(moduleRecord).link(*this);
}

mzComServerStateEventC& mzComServerStateEventC::operator=(const mzComServerStateEventC& other) {
    listenerListC list(moduleRecord);
    list.unlink(*this);
    priority_ = other.priority_;
    list.link(*this);
    return *this;
}

mzComServerStateEventC::~mzComServerStateEventC() { listenerListC(moduleRecord).unlink(*this); }

void mzComServerStateEventC::notifyStartedIfRunning() {
    if (moduleRecord.state != mzComServerStateS::stopped) serverInit();
}

mzComServerStateS& moduleServerState() { return moduleRecord; }

void startListeners(mzComServerStateS& record) {
    listenerListC list(record);
    if (record.state != mzComServerStateS::stopped) return;
    record.state = mzComServerStateS::starting;
    for (mzComServerStateEventC* each : list.highestFirst())
        list.notifyIfLinked(each, &mzComServerStateEventC::serverInit);
    record.state = mzComServerStateS::started;
}

void stopListeners(mzComServerStateS& record) {
    listenerListC list(record);
    if (record.state == mzComServerStateS::stopped) return;
    record.state = mzComServerStateS::stopped;
    const std::vector<mzComServerStateEventC*> order = list.highestFirst();
    for (auto each = order.rbegin(); each != order.rend(); ++each)
        list.notifyIfLinked(*each, &mzComServerStateEventC::serverDone);
}

void moduleServerStart() { startListeners(moduleRecord); }
void moduleServerStop() { stopListeners(moduleRecord); }
