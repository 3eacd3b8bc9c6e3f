#include "libs/KoraCore/loader/calls/classFactory.h"

#include "libs/KoraCadSystem/locks.h"
#include "libs/KoraCadSystem/modules.h"
#include "libs/KoraCore/loader/engine/engine.h"

#include <map>
#include <vector>

mzComStringC moduleFileOfAddressString(const void* address) { return mzComStringC(moduleFileNameOf(address)); }

struct mzComDefaultClassFactoryPrivate : PPrivateData<mzComDefaultClassFactory> {
    using PPrivateData::PPrivateData;

    std::map<mzIIDS, mzComPtrT<mzIUnknown>, iidLessS> instances;
    std::map<mzIIDS, mzComDefaultClassFactory::creator, iidLessS> creators;
    mzRecursiveMutexC lock;
};

mzComDefaultClassFactory::mzComDefaultClassFactory() : private_(new mzComDefaultClassFactoryPrivate(*this)) {}
mzComDefaultClassFactory::~mzComDefaultClassFactory() = default;

void mzComDefaultClassFactory::addCreator(const mzIIDS& classId, creator create) {
    const mzMutexLockGuardC guard(private_->lock);
    private_->creators.emplace(classId, create);
}

void mzComDefaultClassFactory::addInstance(const mzIIDS& classId, const mzComPtrT<mzIUnknown>& instance) {
    const mzMutexLockGuardC guard(private_->lock);
    private_->instances.emplace(classId, instance);
}

mzResult mzComDefaultClassFactory::createInstance(mzIUnknown* outer, const mzIIDS& classId,
                                                  mzComPtrT<mzIUnknown>& out) {
    mzMutexLockGuardC guard(private_->lock);
    if (const auto instance = private_->instances.find(classId); instance != private_->instances.end()) {
        out.query(instance->second.get());
        return mzOk;
    }
    const auto entry = private_->creators.find(classId);
    if (entry == private_->creators.end()) return mzFailed;
    const creator create = entry->second;
    guard.unlock();
    return create(*this, outer, out);
}

mzResult mzComDefaultClassFactory::listClasses(mzIClassSink* sink, uint32_t*) {
    const mzMutexLockGuardC guard(private_->lock);
    for (const auto& [classId, create] : private_->creators)
        sink->addClass(this, &classId, moduleFileOfAddressString(reinterpret_cast<const void*>(create)));
    return mzOk;
}

struct mzComClassModulePrivate : PPrivateData<mzComClassModule> {
    using PPrivateData::PPrivateData;

    std::map<mzIIDS, mzIIDS, iidLessS> marshallerEntries;
    std::map<mzIIDS, mzIIDS, iidLessS> marshallerEntries2;
    std::vector<mzComPtrT<mzIClassFactory> (*)()> factoryCreators;
    std::vector<uint32_t> cookies;
};

mzComClassModule::mzComClassModule() : mzComServerStateEventC(10000), private_(new mzComClassModulePrivate(*this)) {}
mzComClassModule::~mzComClassModule() = default;

mzResult mzComClassModule::serverInit() {
    registerClasses();
    for (const auto create : private_->factoryCreators)
        if (uint32_t cookie = 0; registerClassFactory(create().get(), cookie) == mzOk)
            private_->cookies.push_back(cookie);
    for (const auto& [key, value] : private_->marshallerEntries) registerMarshallerEntry(key, value, this);
    for (const auto& [key, value] : private_->marshallerEntries2) registerMarshallerEntry2(key, value, this);
    return mzOk;
}

mzResult mzComClassModule::serverDone() {
    for (const uint32_t cookie : std::exchange(private_->cookies, {})) revokeClassFactory(cookie);
    private_->marshallerEntries.clear();
    private_->marshallerEntries2.clear();
    private_->factoryCreators.clear();
    return mzOk;
}

void mzComClassModule::addClassFactory(mzComPtrT<mzIClassFactory> (*create)()) {
    private_->factoryCreators.push_back(create);
}

void mzComClassModule::addMarshallerEntry(const mzIIDS& key, const mzIIDS& value) {
    private_->marshallerEntries.emplace(key, value);
}

void mzComClassModule::addMarshallerEntry2(const mzIIDS& key, const mzIIDS& value) {
    private_->marshallerEntries2.emplace(key, value);
}
