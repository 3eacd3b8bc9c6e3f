// The interfaces that a script-visible object answers only on request. Each query makes a small new object that has
// the one interface and keeps its owner alive.
#pragma once

#include "libs/KoraCore/loader/proxy/proxyObject.h"

// Only its address counts: whoever has it lives in this module and shares its object layouts.
extern const char nativePointerMarker;

template<comInterface I, class Owner = proxyObjectC>
class mzComTearOffIfaceT : public I, public mzComRefObjectC {
public:
    explicit mzComTearOffIfaceT(Owner& owner) : owner_(owner) {}

    mzResult queryInterface(const mzIIDS& wanted, mzComPtrC& out) override {
        return owner_.getDispatchObject()->queryInterface(wanted, out);
    }
    uint32_t addRef() override {
        increment();
        return owner_.addRef();
    }
    // The tear-off goes first, so that its destructor still finds the owner alive.
    uint32_t release() override {
        Owner& owner = owner_;
        if (decrement() == 0) delete this;
        return owner.release();
    }
    virtual ~mzComTearOffIfaceT() = default;

protected:
    Owner& owner_;
};

// Hands out a new one of the tear-offs that has the interface asked for; false when none has.
template<class... TearOff>
bool answerWithTearOff(auto& owner, const mzIIDS& wanted, mzComPtrC& out) {
    return ((iidEquals(TearOff::iid, wanted) && (out = new TearOff(owner), true)) || ...);
}

// The native pointer, remote connections, thread affinity, creator thread and weak reference of any object.
bool answerWithFrameworkTearOff(proxyObjectC& owner, const mzIIDS& wanted, mzComPtrC& out);
