// The registry of the module's script-visible classes, and its one class object towards the engine, which creates
// them by public name while the server runs.
#pragma once

#include "libs/KoraCadSystem/singleton.h"
#include "libs/KoraCore/loader/engine/serverState.h"
#include "libs/KoraCore/loader/proxy/proxyObject.h"

#include <functional>

class proxyFactoryCPrivate;

// Public names match in any case, class names exactly.
class proxyFactoryC : public singletonT<proxyFactoryC, -18000> {
public:
    static constexpr const char* typeName = "class proxyFactoryC";

    proxyFactoryC();
    ~proxyFactoryC();

    // Adds the record and its bases for good.
    void addClass(const proxyClassDescriptor& record);

    // By public name, or else by class name.
    const proxyClassDescriptor* findClass(const mzComStringC& name) const;
    bool hasClass(const mzComStringC& name) const { return findClass(name) != nullptr; }
    bool isCreatable(const mzComStringC& name) const;
    mzComPtrT<proxyObjectC> createInstance(const mzComStringC& name) const;

    bool classNameOf(const mzComStringC& publicName, mzComStringC& className) const;
    bool isDerivedFrom(const mzComStringC& className, const mzComStringC& baseName) const;
    // In the order of the class names.
    void enumerateClasses(const std::function<void(const proxyClassDescriptor&)>& callback) const;

private:
    const std::unique_ptr<proxyFactoryCPrivate> private_;
};

// One static object of this beside a class T registers the class at every server start.
template<class T>
class proxyAutoRegisterT final : mzComServerStateEventC {
public:
    proxyAutoRegisterT() : mzComServerStateEventC(80) { notifyStartedIfRunning(); }

private:
    mzResult serverInit() override {
        proxyFactoryC::instance()->addClass(T::staticClassInfo());
        T::onRegistered();
        return mzOk;
    }
};
