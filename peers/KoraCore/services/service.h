// What all services of the stand-in have in common. Each is one constant-initialised object that nothing destroys,
// since modules release their handles while the process ends.
#pragma once

#include "libs/KoraCore/loader/refCounted.h"
#include "libs/platform/export.h"
#include "peers/KoraCore/faults.h"

template<class I>
class serviceT : public I {
public:
    mzResult queryInterface(const mzIIDS& wanted, mzComPtrC& out) override {
        out.reset();
        return answerAs<I>(this, wanted, out) || answerAs<mzIUnknown>(this, wanted, out) ? mzOk : mzFailed;
    }
    uint32_t addRef() override { return 1; }
    uint32_t release() override { return 1; }
};

// The body of a getter.
template<class Service>
void handOut(void** slot) {
    static_assert(std::is_trivially_destructible_v<Service>);
    static constinit Service service;
    if (playedFault(Service::getter) == mzOk) *slot = &service;
}

template<class T>
mzResult answer(T* out, std::type_identity_t<T> value) {
    *out = value;
    return mzOk;
}
