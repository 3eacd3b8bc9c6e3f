// The components that come with the engine: their base class, and how each is handed in from its own source file.
// They are there whether or not the server runs, since a module reads its settings while it is still being loaded.
#pragma once

#include "libs/KoraCore/loader/proxy/proxyObject.h"

// Any thread may call it, one at a time, and each of its members can be made to fail (see faults.h).
class componentC : public proxyObjectC {
public:
    componentC() { setSerialized(); }

    mzResult invokeByName(const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args,
                          mzComVariantC& result, mzComPtrT<mzIException>& error) override;
};

template<class T>
using componentT = proxyClassT<T, componentC>;

// Is asked at every creation or look-up, on any thread and with no lock held. It may give the same object each time.
using objectSource = mzComPtrC (*)();

// For static initialisers only: `const bool added = addComponent<arrayC>();`. Names match in any case. What a module
// registers under the same name goes first.
bool addEngineClass(const mzIIDS& classId, objectSource source);
bool addRunningObject(const char* name, objectSource source);
bool addAppFramework(objectSource source);
// The handler runs in standInI::reset, before the journal is emptied.
bool addResetHandler(void (*handler)());

// By its public name. This takes the place of proxyAutoRegisterT, which would wait for the server.
template<class T>
bool addComponent() {
    return addEngineClass(T::classId(), [] { return mzComPtrC(static_cast<proxyObjectC*>(new T)); });
}

// The engine's side. Each is empty when nothing was handed in.
mzComPtrC createEngineClass(const mzIIDS& classId);
mzComPtrC engineRunningObject(const mzIIDS& name);
mzComPtrC engineAppFramework();
void resetComponents();
