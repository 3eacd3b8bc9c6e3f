#include "peers/KoraCore/classObjects.h"

#include "libs/KoraCadSystem/threads.h"
#include "peers/KoraCore/marshaller.h"
#include "peers/KoraCore/permanent.h"

#include <map>
#include <mutex>
#include <vector>

namespace {

// The listed factories live as long as the registered one does.
using classIndex = std::map<mzIIDS, mzIClassFactory*, iidLessS>;

struct listingS final : defMZCOMWrapperNewT<listingS, mzIClassSink> {
    mzResult addClass(mzIClassFactory* factory, const mzIIDS* classId, const mzComStringC&) override {
        classes.emplace(*classId, factory);
        return mzOk;
    }

    classIndex classes;
};

struct registrationS {
    mzComPtrT<mzIClassFactory> factory;
    classIndex classes;
    std::optional<uint32_t> listedAt; // the change counter as it stood before the listing
    std::vector<uint32_t> visitors;   // the threads that are inside the factory
    bool revoked = false;
};

class classObjectsC {
public:
    uint32_t add(const mzComPtrT<mzIClassFactory>& factory) {
        const auto added = std::make_shared<registrationS>();
        added->factory = factory;
        const std::lock_guard guard(lock_);
        registrations_[++lastCookie_] = added;
        return lastCookie_;
    }

    bool remove(uint32_t cookie) {
        std::unique_lock guard(lock_);
        const auto found = registrations_.extract(cookie);
        if (!found) return false;
        registrationS& removed = *found.mapped();
        removed.revoked = true;
        while (std::any_of(removed.visitors.begin(), removed.visitors.end(), isAnotherLiveThread)) {
            guard.unlock();
            serveCalls(1); // a visitor may be waiting for this very thread
            guard.lock();
        }
        guard.unlock();
        removed.factory.reset();
        return true;
    }

    std::optional<mzResult> create(mzIUnknown* outer, const mzIIDS& classId, mzComPtrT<mzIUnknown>& out) {
        std::unique_lock guard(lock_);
        // By cookie, as registrations come and go while a factory runs.
        for (auto next = registrations_.begin(); next != registrations_.end();) {
            const auto [cookie, registration] = *next;
            relistIfChanged(*registration, guard);
            const auto listed = registration->classes.find(classId);
            if (listed != registration->classes.end() && !registration->revoked) {
                mzIClassFactory* factory = listed->second;
                return visit(*registration, guard, [&] { return factory->createInstance(outer, classId, out); });
            }
            next = registrations_.upper_bound(cookie);
        }
        return std::nullopt;
    }

private:
    using guardC = std::unique_lock<std::mutex>;

    // At exit the system may already have ended a thread in the middle of its visit.
    static bool isAnotherLiveThread(uint32_t id) { return id != getCurrentThreadId() && platform::isThreadAlive(id); }

    static mzResult visit(registrationS& registration, guardC& guard, auto call) {
        std::vector<uint32_t>& visitors = registration.visitors;
        visitors.push_back(getCurrentThreadId());
        guard.unlock();
        mzComPtrC keptAlive = registration.factory; // against a revocation from inside the call
        const mzResult status = call();
        keptAlive.reset();
        guard.lock();
        visitors.erase(std::find(visitors.begin(), visitors.end(), getCurrentThreadId()));
        return status;
    }

    void relistIfChanged(registrationS& registration, guardC& guard) {
        const uint32_t changes = std::atomic_ref(changeCounter_);
        if (registration.listedAt == changes) return;
        const mzComPtrT<listingS> listing = new listingS;
        visit(registration, guard, [&] { return registration.factory->listClasses(listing.get(), &changeCounter_); });
        // A slower thread must not put its older listing in the place of a newer one.
        if (registration.listedAt > changes) return;
        registration.classes = std::move(listing->classes);
        registration.listedAt = changes;
    }

    std::mutex lock_;
    std::map<uint32_t, std::shared_ptr<registrationS>, std::greater<>> registrations_;
    uint32_t lastCookie_ = 0;
    uint32_t changeCounter_ = 0; // one for all, so that it outlives every registration
};

} // namespace

uint32_t addClassObject(const mzComPtrT<mzIClassFactory>& factory) { return permanent<classObjectsC>().add(factory); }
bool removeClassObject(uint32_t cookie) { return permanent<classObjectsC>().remove(cookie); }

std::optional<mzResult> createListedClass(mzIUnknown* outer, const mzIIDS& classId, mzComPtrT<mzIUnknown>& out) {
    return permanent<classObjectsC>().create(outer, classId, out);
}
