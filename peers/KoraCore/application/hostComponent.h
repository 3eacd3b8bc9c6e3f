// The base of the host's application and services. They have no windows: what they are asked to show or do goes into
// the journal as "host MEMBER(ARGUMENT, ...)", and a dialog is answered as by a user who just confirms it.
//
// Beside those of faults.h, they play:
//   call MEMBER ARGUMENT     the member fails when this is its first argument
//   framework OPERATION      info, setApplication, applicationDispatch, start, setParentWindow, quit, text, exception
//   query INTERFACE          the framework does not answer "mzIComAppMessageIfaceExt", say
//   write settings           the disk is full when a settings file is saved
#pragma once

#include "peers/KoraCore/components.h"

// An object stands in the line as "object", the lack of one as "nothing".
void journalCall(const mzComStringC& member, const mzComVariantArrayC& args);

class hostComponentC : public componentC {
public:
    mzResult invokeByName(const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args,
                          mzComVariantC& result, mzComPtrT<mzIException>& error) override;

protected:
    // For a member that has nothing to do beyond its line in the journal.
    template<class... Parameters>
    void noted(const Parameters&...) {}
    // For one that hands out a new object.
    template<class T>
    mzIDispatchC newObject() {
        return new T;
    }
};

template<class T>
using hostComponentT = proxyClassT<T, hostComponentC>;

// A service keeps nothing, so every look-up gets one of its own and no thread waits for another's dialog.
template<class T>
bool addHostService(const char* name) {
    return addRunningObject(name, [] { return mzComPtrC(static_cast<proxyObjectC*>(new T)); });
}
