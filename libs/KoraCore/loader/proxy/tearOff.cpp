#include "libs/KoraCore/loader/proxy/tearOff.h"

#include "libs/KoraCadSystem/locks.h"

const char nativePointerMarker = 0;

namespace {

struct mzINativePointerImplC : mzComTearOffIfaceT<mzIComNativePointer> {
    using mzComTearOffIfaceT::mzComTearOffIfaceT;

    mzResult getClassName(mzComStringC& name) override {
        name = owner_.className();
        return mzOk;
    }
    mzResult getNativePointer(const mzComStringC& className, const void* marker, void*& out) override {
        if (marker != &nativePointerMarker) return mzFailed;
        out = owner_.castToClass(className);
        return out ? mzOk : mzFailed;
    }
};

struct mzIComExternalConnectionImplC : mzComTearOffIfaceT<mzIComExternalConnection> {
    using mzComTearOffIfaceT::mzComTearOffIfaceT;

    mzResult addRemoteConnection(const mzIIDS& channel) override { return owner_.addRemoteConnection(channel); }
    mzResult releaseRemoteConnection(const mzIIDS& channel, mzIComExternalConnectionReleaseStateE state) override {
        return owner_.releaseRemoteConnection(channel, state);
    }
};

struct mzIThreadAffinityImplC : mzComTearOffIfaceT<mzIThreadAffinity> {
    using mzComTearOffIfaceT::mzComTearOffIfaceT;

    mzResult getAffinityThreadId(uint64_t& threadId) override {
        threadId = owner_.getCreatorThreadId();
        return mzOk;
    }
};

struct mzIThreadCreatorInfoImplC : mzComTearOffIfaceT<mzIThreadCreatorInfo> {
    using mzComTearOffIfaceT::mzComTearOffIfaceT;

    mzResult creatorThreadId(uint64_t& threadId) override {
        threadId = owner_.creatorThreadId();
        return mzOk;
    }
};

class mzIWeakRefC : public defMZCOMWrapperNewT<mzIWeakRefC, mzIWeakRef> {
public:
    explicit mzIWeakRefC(mzIUnknown* target) : target_(target) {}

    mzResult resolve(mzComPtrT<mzIUnknown>& out) override {
        // Whatever `out` held is let go outside the lock: it may be the last hold on the tear-off.
        mzMutexLockGuardC guard(lock_);
        const mzComPtrT<mzIUnknown> object = queryAs<mzIUnknown>(target_);
        guard.unlock();
        out = object;
        return out ? mzOk : mzFailed;
    }

    void clear() {
        const mzMutexLockGuardC guard(lock_);
        target_ = nullptr;
    }

private:
    mzRecursiveMutexC lock_;
    mzIUnknown* target_;
};

// Its weak reference resolves for as long as this tear-off lives.
class mzIWeakReferableImplC : public mzComTearOffIfaceT<mzIWeakReferable> {
public:
    using mzComTearOffIfaceT::mzComTearOffIfaceT;
    ~mzIWeakReferableImplC() override {
        if (weakRef_) weakRef_->clear();
    }

    mzResult getWeakRef(mzComPtrT<mzIWeakRef>& out) override { return out.query(weakRef_.get()); }

private:
    const mzComPtrT<mzIWeakRefC> weakRef_ = new mzIWeakRefC(owner_.getDispatchObject());
};

} // namespace

bool answerWithFrameworkTearOff(proxyObjectC& owner, const mzIIDS& wanted, mzComPtrC& out) {
    return answerWithTearOff<mzINativePointerImplC, mzIThreadAffinityImplC, mzIThreadCreatorInfoImplC,
                             mzIComExternalConnectionImplC, mzIWeakReferableImplC>(owner, wanted, out);
}
