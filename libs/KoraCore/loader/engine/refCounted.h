// The bases of the framework's objects: allocation, reference counting, and answering for a list of interfaces.
// An object starts with the count 0; the first mzComPtrT that holds it takes the first reference.
#pragma once

#include "libs/KoraCore/interfaces/objects.h"
#include "libs/KoraCore/loader/values/identifiers.h"

#include <cstdlib>
#include <memory>
#include <new>

// `new` gives null when memory is exhausted, which leaves the pointer that was to hold the object empty.
struct PMemManager {
    static void* operator new(size_t size) noexcept { return std::malloc(size); }
    static void operator delete(void* block) noexcept { std::free(block); }
};

class mzComRefObjectC : public PMemManager {
public:
    mzComRefObjectC() = default;
    mzComRefObjectC(const mzComRefObjectC&) = delete;
    mzComRefObjectC& operator=(const mzComRefObjectC&) = delete;

protected:
    uint32_t increment() { return ++count_; }
    // The last reference leaves the count at 1, so that references taken and dropped by the destructor cannot end the
    // object a second time.
    uint32_t decrement(bool keepAlive = false) {
        const uint32_t count = --count_;
        if (count == 0 && !keepAlive) count_ = 1;
        return count;
    }

private:
    std::atomic<uint32_t> count_{0};
};

// Hands `object` out as I when that is the interface asked for.
template<comInterface I>
bool answerAs(I* object, const mzIIDS& wanted, mzComPtrC& out) {
    if (!iidEquals(I::iid, wanted)) return false;
    out = object;
    return true;
}

// An object that may be part of an aggregate, whose controlling outer object then counts and answers for it.
class mzComBaseC : public mzIUnknown, public mzComRefObjectC {
public:
    mzResult queryInterface(const mzIIDS& wanted, mzComPtrC& out) override;
    uint32_t addRef() override;
    uint32_t release() override { return releaseReference(false); }
    virtual ~mzComBaseC() = default;
    virtual void onFinalRelease() {}

    // With `keepAlive` the object outlives its last reference, as a constructor that lends `this` out needs it to.
    uint32_t releaseReference(bool keepAlive);

    // The outer object is set once and is not kept alive.
    bool setOuter(mzIUnknown* outer);
    bool isAggregated() const { return outer_ != nullptr; }
    mzIUnknown* getControllingUnknown();

private:
    std::atomic<mzIUnknown*> outer_{nullptr};
};

// An mzComBaseC that answers the listed interfaces.
template<comInterface... I>
class mzComObjectT : public mzComBaseC, public I... {
public:
    mzResult queryInterface(const mzIIDS& wanted, mzComPtrC& out) override {
        out.reset();
        if ((answerAs<I>(this, wanted, out) || ...)) return mzOk;
        return mzComBaseC::queryInterface(wanted, out) == mzOk ? mzOk : mzFailed;
    }
    uint32_t addRef() override { return mzComBaseC::addRef(); }
    uint32_t release() override { return mzComBaseC::release(); }
};

using mzComDispatchBaseC = mzComObjectT<mzIDispatch>;

// The lightest object: T has the one interface I and never an outer object.
template<class T, comInterface I>
class defMZCOMWrapperNewT : public I, public mzComRefObjectC {
public:
    mzResult queryInterface(const mzIIDS& wanted, mzComPtrC& out) override {
        out.reset();
        return answerAs<I>(this, wanted, out) || answerAs<mzIUnknown>(this, wanted, out) ? mzOk : mzFailed;
    }
    uint32_t addRef() override { return increment(); }
    uint32_t release() override {
        const uint32_t count = decrement();
        if (count == 0) delete this;
        return count;
    }
    virtual ~defMZCOMWrapperNewT() = default;
};

// The base of the private part in which a class T keeps its state out of its header.
template<class T>
struct PPrivateData {
    explicit PPrivateData(T& owner) : owner(owner) {}
    virtual ~PPrivateData() = default;

    T& owner;
};
