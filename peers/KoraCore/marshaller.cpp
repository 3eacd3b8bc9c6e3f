#include "peers/KoraCore/marshaller.h"

#include "libs/KoraCadSystem/threads.h"
#include "libs/KoraCore/interfaces/engine.h"
#include "libs/KoraCore/loader/calls/exception.h"
#include "peers/KoraCore/components.h"
#include "peers/KoraCore/permanent.h"

#include <condition_variable>
#include <list>
#include <map>
#include <mutex>

namespace {

// How long a caller waits before it looks whether the thread it waits for is still there.
constexpr uint32_t livenessInterval = 20;

struct replyS {
    const uint32_t caller = getCurrentThreadId();
    bool arrived = false;
    mzResult status = mzFailed;
    mzComVariantC result;
    mzComPtrT<mzIException> error;
};

struct requestS {
    uint64_t threadId;
    mzComPtrT<mzIDispatch> target;
    mzComStringC name;
    uint32_t flags;
    mzComVariantArrayC args;
    std::shared_ptr<replyS> reply;
};

// Requests hold objects of modules, so they are made, run and destroyed without the lock.
class callQueueC {
public:
    void post(requestS request) {
        const std::lock_guard guard(lock_);
        wake(request.threadId);
        requests_.push_back(std::move(request));
    }

    // Ends early, and with true, once the awaited reply has arrived.
    bool serve(uint32_t milliseconds, const replyS* awaited = nullptr) {
        const clock::time_point deadline = clock::now() + std::chrono::milliseconds(milliseconds);
        const auto arrived = [&] { return awaited && awaited->arrived; };
        std::unique_lock guard(lock_);
        do {
            if (milliseconds > 0 && !arrived() && firstOwn() == requests_.end()) sleep(guard, deadline);
            // Counted first, so that a steady stream of calls cannot hold the thread beyond its time.
            for (auto due = std::count_if(requests_.begin(), requests_.end(), isOwn); due > 0; --due) serveOne(guard);
        } while (!arrived() && clock::now() < deadline);
        return arrived();
    }

    void dropRequestsFor(uint64_t threadId) {
        std::list<requestS> dropped;
        const std::lock_guard guard(lock_);
        for (auto each = requests_.begin(); each != requests_.end();)
            if (const auto request = each++; request->threadId == threadId)
                dropped.splice(dropped.end(), requests_, request);
    }

private:
    using clock = std::chrono::steady_clock;

    static bool isOwn(const requestS& request) { return request.threadId == getCurrentThreadId(); }
    std::list<requestS>::iterator firstOwn() { return std::find_if(requests_.begin(), requests_.end(), isOwn); }

    // Each thread sleeps on a signal of its own, so that a call wakes no bystanders.
    void sleep(std::unique_lock<std::mutex>& guard, clock::time_point deadline) {
        sleepers_[getCurrentThreadId()].wait_until(guard, deadline);
        sleepers_.erase(getCurrentThreadId());
    }

    void wake(uint64_t threadId) {
        if (const auto sleeper = sleepers_.find(threadId); sleeper != sleepers_.end()) sleeper->second.notify_one();
    }

    void serveOne(std::unique_lock<std::mutex>& guard) {
        const auto first = firstOwn();
        if (first == requests_.end()) return; // an earlier call has waited, and so served it
        std::list<requestS> taken;
        taken.splice(taken.end(), requests_, first);
        guard.unlock();

        const requestS& request = taken.front();
        std::shared_ptr<replyS> reply = request.reply;
        reply->status =
            request.target->invokeByName(request.name, request.flags, request.args, reply->result, reply->error);
        taken.clear();

        guard.lock();
        reply->arrived = true;
        wake(reply->caller);
        guard.unlock();
        reply.reset(); // with it go the result and the error that nobody waits for
        guard.lock();
    }

    std::mutex lock_;
    std::map<uint64_t, std::condition_variable> sleepers_;
    std::list<requestS> requests_;
};

bool hasEnded(uint64_t threadId) { return threadId > UINT32_MAX || !platform::isThreadAlive(uint32_t(threadId)); }

class marshallerC final
    : public permanentObjectT<mzISystemMarshaller, mzISystemMarshallerV5, mzIExternalConState, mzIExternalConStateV2> {
public:
    mzResult call(uint64_t threadId, const mzIDispatchC& target, const mzComStringC& name, uint32_t flags,
                  const mzComVariantArrayC& args, mzComVariantC& result, mzComPtrT<mzIException>& error) override {
        const auto fail = [&](const char* description) {
            error = makeException("'" + name + "' marshalled", description);
            result.clear();
            return mzFailed;
        };
        if (!target) return fail("Empty Object");

        auto& queue = permanent<callQueueC>();
        const auto reply = std::make_shared<replyS>();
        queue.post({threadId, target.object(), name, flags, args, reply});
        const bool waiting = !(flags & callAsync);
        while (!waiting || !queue.serve(livenessInterval, reply.get())) {
            if (hasEnded(threadId)) {
                queue.dropRequestsFor(threadId);
                if (queue.serve(0, reply.get())) break; // it was the thread's last deed
                return fail("The thread of the object has ended");
            }
            if (!waiting) {
                result.clear();
                return mzOk;
            }
        }
        result = std::move(reply->result);
        if (reply->error) error = reply->error;
        reply->error.reset();
        return reply->status;
    }

    // Entries and the switch govern calls between processes, and there is only this one.
    mzResult registerEntry(const mzIIDS& key, const mzIIDS& value, const void*) override {
        return journalEntry("marshaller entry ", key, value);
    }
    mzResult registerEntry2(const mzIIDS& key, const mzIIDS& value, const void*) override {
        return journalEntry("marshaller entry2 ", key, value);
    }
    mzResult setSwitch(uint32_t value) override {
        journal("marshaller switch " + mzComStringC::number(int32_t(value)));
        switch_ = value;
        return mzOk;
    }
    mzResult getSwitch(uint32_t& value) override { return answer(value, switch_); }
    mzResult getConnectionState(uint32_t& state) override { return answer(state, 0); }
    mzResult getConnectionId(uint64_t& id) override { return answer(id, 0); }
    mzResult getConnectionFlags(uint32_t& flags) override { return answer(flags, 0); }

private:
    static mzResult answer(auto& out, uint32_t value) {
        out = value;
        return mzOk;
    }

    static mzResult journalEntry(const char* kind, const mzIIDS& key, const mzIIDS& value) {
        journal(kind + journalName(key) + " " + journalName(value));
        return mzOk;
    }

    std::atomic<uint32_t> switch_{0};
};

const bool added = addEngineClass(
    mzISystemMarshaller::iid, [] { return mzComPtrC(static_cast<mzISystemMarshaller*>(&permanent<marshallerC>())); });

} // namespace

void serveCalls(uint32_t milliseconds) { permanent<callQueueC>().serve(milliseconds); }
