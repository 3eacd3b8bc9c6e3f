// What the engine keeps is never destroyed: modules detach, log and release texts while the process ends, which may
// be after this module's static destructors have run.
#pragma once

#include "libs/KoraCore/loader/engine/refCounted.h"
#include "peers/KoraCore/faults.h"

// The one T of the process, made on first use.
template<class T>
T& permanent() {
    // On cache lines of its own: beside a cell that one thread keeps writing, a service would stall all the others.
    struct alignas(64) aloneS {
        T object;
    };
    static aloneS* const alone = new aloneS;
    return alone->object;
}

// The base of a permanent object that answers the listed interfaces. It needs no count, so threads share no write.
template<comInterface First, comInterface... More>
class permanentObjectT : public First, public More... {
public:
    mzResult queryInterface(const mzIIDS& wanted, mzComPtrC& out) override {
        out.reset();
        if (const mzResult fault = playedFault("query", wanted.name())) return fault;
        const bool answered = answerAs<First>(this, wanted, out) || (answerAs<More>(this, wanted, out) || ...) ||
                              answerAs<mzIUnknown>(static_cast<First*>(this), wanted, out);
        return answered ? mzOk : mzFailed;
    }
    uint32_t addRef() override { return 1; }
    uint32_t release() override { return 1; }
};

// The body of a service's exported getter.
template<class Service>
void handOutService(Service& service, void** slot) {
    if (!playedFault(Service::getter)) *slot = &service;
}
