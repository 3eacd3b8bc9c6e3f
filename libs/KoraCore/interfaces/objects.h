// What objects offer each other across module borders: calls by name, errors, class factories, and the interfaces
// that a script-visible object answers on request.
#pragma once

#include "libs/KoraCore/interfaces/unknown.h"

class mzComStringC;
class mzComVariantC;
class mzComVariantArrayC;

struct mzIException : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIException");

    virtual mzResult getSource(mzComStringC& source) = 0;
    virtual mzResult getDescription(mzComStringC& description) = 0;
    virtual mzResult getInnerException(mzComPtrT<mzIException>& inner) = 0;
    virtual mzResult appendInnerException(mzIUnknown* inner) = 0;
    virtual mzResult getCode(uint32_t& code) = 0;
};

// The flags of a late-bound call. The first three also tell the kind of a member.
inline constexpr uint32_t callMethod = 0x1;
inline constexpr uint32_t callPropertyGet = 0x2;
inline constexpr uint32_t callPropertySet = 0x4;
inline constexpr uint32_t callKindMask = 0xF;
inline constexpr uint32_t callQuiet = 0x100; // no error object when no member fits
inline constexpr uint32_t callAsync = 0x200;

struct mzIDispatch : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIDispatch");

    // The empty name stands for the default member.
    virtual mzResult invokeByName(const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args,
                                  mzComVariantC& result, mzComPtrT<mzIException>& error) = 0;
};

struct mzIClassFactory;

struct mzIClassSink : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIClassSink");

    virtual mzResult addClass(mzIClassFactory* factory, const mzIIDS* classId, const mzComStringC& moduleFile) = 0;
};

struct mzIClassFactory : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIClassFactory");

    virtual mzResult createInstance(mzIUnknown* outer, const mzIIDS& classId, mzComPtrT<mzIUnknown>& out) = 0;
    // Until it is revoked, the factory may raise `changeCounter` atomically to have its classes listed anew.
    virtual mzResult listClasses(mzIClassSink* sink, uint32_t* changeCounter) = 0;
};

struct mzIComNativePointer : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIComNativePointer");

    virtual mzResult getClassName(mzComStringC& name) = 0;
    // `marker` is the address of the caller's nativePointerMarker: only the object's own module knows its layout.
    virtual mzResult getNativePointer(const mzComStringC& className, const void* marker, void*& out) = 0;
};

enum class mzIComExternalConnectionReleaseStateE : uint32_t {};

struct mzIComExternalConnection : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIComExternalConnection");

    virtual mzResult addRemoteConnection(const mzIIDS& channel) = 0;
    virtual mzResult releaseRemoteConnection(const mzIIDS& channel, mzIComExternalConnectionReleaseStateE state) = 0;
};

struct mzIThreadAffinity : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIThreadAffinity");

    // 0 when any thread may call the object.
    virtual mzResult getAffinityThreadId(uint64_t& threadId) = 0;
};

struct mzIThreadCreatorInfo : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIThreadCreatorInfo");

    virtual mzResult unused1() { return mzFailed; }
    virtual mzResult creatorThreadId(uint64_t& threadId) = 0;
};

struct mzIWeakRef : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIWeakRef");

    virtual mzResult resolve(mzComPtrT<mzIUnknown>& out) = 0;
};

struct mzIWeakReferable : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIWeakReferable");

    virtual mzResult getWeakRef(mzComPtrT<mzIWeakRef>& out) = 0;
};

struct mzIComObjectStub : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIComObjectStub");

    virtual mzResult control(uint32_t value) = 0;
};
