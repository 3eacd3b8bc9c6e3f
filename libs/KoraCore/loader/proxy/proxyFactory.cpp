#include "libs/KoraCore/loader/proxy/proxyFactory.h"

#include "libs/KoraCadSystem/locks.h"
#include "libs/KoraCore/loader/calls/classFactory.h"
#include "libs/KoraCore/loader/engine/engine.h"

#include <map>
#include <optional>

namespace {

using classIndex = std::map<mzComStringC, const proxyClassDescriptor*>;

bool hasBase(const proxyClassDescriptor& record, const mzComStringC& baseName) {
    for (auto base = record.bases; base && *base; ++base)
        if (baseName == (*base)->name || hasBase(**base, baseName)) return true;
    return false;
}

} // namespace

// No lock is held while a factory, a destructor or the engine runs.
class proxyFactoryCPrivate final : public PPrivateData<proxyFactoryC>,
                                   public defMZCOMWrapperNewT<mzIClassFactory, mzIClassFactory>,
                                   public mzComServerStateEventC {
public:
    explicit proxyFactoryCPrivate(proxyFactoryC& front) : PPrivateData(front), mzComServerStateEventC(100) {
        addRef(); // for the front, which deletes this part itself
        notifyStartedIfRunning();
    }
    ~proxyFactoryCPrivate() override { serverDone(); }

    mzResult queryInterface(const mzIIDS& wanted, mzComPtrC& out) override {
        const bool answered = answerAs<mzIClassFactory>(this, wanted, out) || answerAs<mzIUnknown>(this, wanted, out);
        return answered ? mzOk : mzFailed;
    }

    mzResult serverInit() override {
        serving_ = true;
        if (uint32_t cookie = 0; !cookie_ && registerClassFactory(this, cookie) == mzOk) cookie_ = cookie;
        return mzOk;
    }

    mzResult serverDone() override {
        mzLockGuardC guard(lock_);
        auto released = std::exchange(singleInstances_, {});
        serving_ = false;
        changeCounter_ = nullptr;
        guard.unlock();
        released.clear();
        if (cookie_) revokeClassFactory(*std::exchange(cookie_, std::nullopt));
        return mzOk;
    }

    mzResult createInstance(mzIUnknown* outer, const mzIIDS& classId, mzComPtrT<mzIUnknown>& out) override {
        if (outer || classId.size != 0) return mzFailed;
        const mzComStringC name(classId.name().data(), int32_t(classId.name().size()));
        const proxyClassDescriptor* record = findPublic(name);
        if (!record || !record->factory) return mzFailed;
        try {
            const mzComPtrT<proxyObjectC> object =
                record->flags & classSingleInstance ? singleInstance(*record) : record->factory();
            return out.query(object.get());
        } catch (...) {
            platform::rethrowThreadExit();
            return mzFailed; // the caller is another module, which no exception may reach
        }
    }

    mzResult listClasses(mzIClassSink* sink, uint32_t* changeCounter) override {
        mzLockGuardC guard(lock_);
        // A listing may overlap the revocation, after which the counter is gone.
        if (serving_) changeCounter_ = changeCounter;
        const classIndex listed = publicNames_;
        guard.unlock();
        for (const auto& [name, record] : listed) {
            const mzIIDS classId = iidFromName(name.toStdString().c_str());
            sink->addClass(this, &classId, moduleFileOfAddressString(reinterpret_cast<const void*>(record->factory)));
        }
        return mzOk;
    }

    void addClass(const proxyClassDescriptor& record) {
        const mzLockGuardC guard(lock_);
        addWithBases(record);
    }

    const proxyClassDescriptor* findPublic(const mzComStringC& name) { return find(publicNames_, name.folded()); }
    const proxyClassDescriptor* findByClassName(const mzComStringC& name) { return find(classNames_, name); }

    classIndex allClasses() {
        const mzSharedLockGuardC guard(lock_);
        return classNames_;
    }

private:
    void addWithBases(const proxyClassDescriptor& record) {
        if (changeCounter_) ++std::atomic_ref(*changeCounter_);
        if (record.publicName) publicNames_[mzComStringC(record.publicName).folded()] = &record;
        classNames_[record.name] = &record;
        for (auto base = record.bases; base && *base; ++base) addWithBases(**base);
    }

    const proxyClassDescriptor* find(const classIndex& index, const mzComStringC& key) {
        const mzSharedLockGuardC guard(lock_);
        const auto found = index.find(key);
        return found != index.end() ? found->second : nullptr;
    }

    mzComPtrT<proxyObjectC> singleInstance(const proxyClassDescriptor& record) {
        {
            const mzSharedLockGuardC guard(lock_);
            if (const auto known = singleInstances_.find(&record); known != singleInstances_.end())
                return known->second;
        }
        const mzComPtrT<proxyObjectC> made = record.factory();
        const mzLockGuardC guard(lock_);
        return made ? singleInstances_.try_emplace(&record, made).first->second : made;
    }

    mzSpinRWLockC lock_;
    std::optional<uint32_t> cookie_;
    std::atomic<bool> serving_{false};
    uint32_t* changeCounter_ = nullptr;
    classIndex classNames_;
    classIndex publicNames_; // folded
    std::map<const proxyClassDescriptor*, mzComPtrT<proxyObjectC>> singleInstances_;
};

proxyFactoryC::proxyFactoryC() : private_(new proxyFactoryCPrivate(*this)) {
    if (!private_) throw std::bad_alloc();
}

proxyFactoryC::~proxyFactoryC() = default;

void proxyFactoryC::addClass(const proxyClassDescriptor& record) { private_->addClass(record); }

const proxyClassDescriptor* proxyFactoryC::findClass(const mzComStringC& name) const {
    const proxyClassDescriptor* record = private_->findPublic(name);
    return record ? record : private_->findByClassName(name);
}

bool proxyFactoryC::isCreatable(const mzComStringC& name) const {
    const proxyClassDescriptor* record = findClass(name);
    return record && record->factory;
}

mzComPtrT<proxyObjectC> proxyFactoryC::createInstance(const mzComStringC& name) const {
    const proxyClassDescriptor* record = findClass(name);
    return record && record->factory ? record->factory() : nullptr;
}

bool proxyFactoryC::classNameOf(const mzComStringC& publicName, mzComStringC& className) const {
    const proxyClassDescriptor* record = private_->findPublic(publicName);
    if (record) className = record->name;
    return record != nullptr;
}

bool proxyFactoryC::isDerivedFrom(const mzComStringC& className, const mzComStringC& baseName) const {
    const proxyClassDescriptor* record = private_->findByClassName(className);
    return record && hasBase(*record, baseName);
}

void proxyFactoryC::enumerateClasses(const std::function<void(const proxyClassDescriptor&)>& callback) const {
    if (!callback) return;
    for (const auto& [name, record] : private_->allClasses()) callback(*record);
}
