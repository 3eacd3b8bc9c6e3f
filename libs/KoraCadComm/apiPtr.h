// A client that may be kept for any length of time: it lets go of its object when the component server stops, after
// which the object's module may be gone.
#pragma once

#include "libs/KoraCore/loader/calls/dispatch.h"
#include "libs/KoraCore/loader/engine/serverState.h"

template<class Client>
class mzComApiPtrT : public mzComServerStateEventC, public Client {
public:
    mzComApiPtrT(const Client& client = {}) : mzComServerStateEventC(0), Client(client) {}

    mzResult serverDone() override {
        Client::operator=(Client());
        return mzOk;
    }
};
