// Publishing classes that are not script-visible: a factory over a table of creator functions, and the listener that
// registers a module's factories and marshalling entries at every server start.
#pragma once

#include "libs/KoraCore/loader/engine/refCounted.h"
#include "libs/KoraCore/loader/engine/serverState.h"
#include "libs/KoraCore/loader/values/text.h"

// The file of the loaded module that holds the address; empty when none does.
mzComStringC moduleFileOfAddressString(const void* address);

struct mzComDefaultClassFactoryPrivate;

class mzComDefaultClassFactory : public mzComObjectT<mzIClassFactory> {
public:
    using creator = mzResult (*)(mzComDefaultClassFactory& factory, mzIUnknown* outer, mzComPtrT<mzIUnknown>& out);

    mzComDefaultClassFactory();
    ~mzComDefaultClassFactory() override;

    // An identifier keeps what it was given first. An instance wins over a creator and is not listed.
    void addCreator(const mzIIDS& classId, creator create);
    void addInstance(const mzIIDS& classId, const mzComPtrT<mzIUnknown>& instance);

    mzResult createInstance(mzIUnknown* outer, const mzIIDS& classId, mzComPtrT<mzIUnknown>& out) override;
    mzResult listClasses(mzIClassSink* sink, uint32_t* changeCounter) override;

private:
    const std::unique_ptr<mzComDefaultClassFactoryPrivate> private_;
};

struct mzComClassModulePrivate;

class mzComClassModule : public mzComServerStateEventC {
public:
    mzComClassModule();
    ~mzComClassModule() override;

    mzResult serverInit() override;
    mzResult serverDone() override;
    // Runs at every start and says, through the three operations below, what to register.
    virtual void registerClasses() = 0;

    void addClassFactory(mzComPtrT<mzIClassFactory> (*create)());
    void addMarshallerEntry(const mzIIDS& key, const mzIIDS& value);
    void addMarshallerEntry2(const mzIIDS& key, const mzIIDS& value);

private:
    const std::unique_ptr<mzComClassModulePrivate> private_;
};
