// Dispatch by tag. An operation of an interface class, called on a plain view, finds the class that is registered for
// the node's tag, binds this thread's prototype of that class to the node, and calls the same operation on it.
#pragma once

#include "libs/KoraCadSystem/threadLocal.h"
#include "model/core/view.h"

#include <typeinfo>

// Connects one class to one interface.
class metaObjectInterfaceHlpC {
public:
    virtual ~metaObjectInterfaceHlpC() = default;
    // The calling thread's, as a pointer to the interface.
    virtual void* getPrototype() = 0;
    virtual mzComStringC getKey() const = 0;
};

using metaHelperFactory = std::unique_ptr<metaObjectInterfaceHlpC> (*)();

// A new name gets the next index.
int32_t getInterfaceIndex(std::string_view name);
int32_t getInterfaceIndex(const std::type_info& type);
// False for an unknown index. The helpers are made at the first look-up and dropped, with their prototypes, when the
// server stops; a factory that comes after that look-up waits for the next one. Of two for one tag the later wins.
bool addInterfaceHelper(int32_t index, metaHelperFactory factory);
// Null when no class is registered for the tag. No thread may be using a prototype while the server stops.
void* getInterfacePrototype(int32_t index, const mzComStringC& tag);
void* getInterfacePrototype(int32_t index, metaTreePtrT node);
// The tags that have a class.
std::vector<mzComStringC> getInterfaceKeys(int32_t index);

// An interface goes by the name of its class.
template<class Interface>
int32_t interfaceIndex() {
    static const int32_t index = getInterfaceIndex(typeid(Interface));
    return index;
}

// `Part` is the base that leads to the interface, for a class that has it twice.
template<class Class, class Interface, class Part = Interface>
class metaObjectInterfaceHelperC : public metaObjectInterfaceHlpC {
public:
    static std::unique_ptr<metaObjectInterfaceHlpC> createHelper() {
        return std::make_unique<metaObjectInterfaceHelperC>();
    }

    void* getPrototype() override { return static_cast<Interface*>(static_cast<Part*>(&prototypes_.value())); }
    mzComStringC getKey() const override { return Class::classKey; }

private:
    mzThreadLocalStorageMgrT<Class> prototypes_;
};

// For a static initialiser beside the class.
template<class Class, class Interface, class Part = Interface>
bool registerClass() {
    return addInterfaceHelper(interfaceIndex<Interface>(),
                              metaObjectInterfaceHelperC<Class, Interface, Part>::createHelper);
}

template<class Interface, class... Classes>
bool registerClasses() {
    return (registerClass<Classes, Interface>() && ...);
}

// The prototype that answers for a node, if there is one.
template<class Interface>
class metaObjectInterfacePtrT {
public:
    explicit metaObjectInterfacePtrT(metaTreePtrT node)
        : prototype_(static_cast<Interface*>(getInterfacePrototype(interfaceIndex<Interface>(), node))) {}

    static Interface* findPrototype(const mzComStringC& tag) {
        return static_cast<Interface*>(getInterfacePrototype(interfaceIndex<Interface>(), tag));
    }

    explicit operator bool() const { return prototype_ != nullptr; }
    Interface* get() const { return prototype_; }
    // A class that does not override an operation reaches the interface's own on its prototype, which must end there.
    bool canDispatch(const metaObjectVirtualDataBaseC& caller) const { return prototype_ && prototype_ != &caller; }

private:
    Interface* prototype_;
};

// Lends the caller's node to its prototype for as long as it lives; false when there is nobody to call. The prototype
// gets its former node back, so calls may nest.
template<class Interface>
class metaObjectInterfaceBindingT {
public:
    explicit metaObjectInterfaceBindingT(const metaObjectVirtualDataBaseC& caller) {
        const metaObjectInterfacePtrT<Interface> target(caller.getNode());
        if (!target.canDispatch(caller)) return;
        prototype_ = target.get();
        saved_ = prototype_->getNode();
        prototype_->attach(caller.getNode());
    }
    metaObjectInterfaceBindingT(const metaObjectInterfaceBindingT&) = delete;
    metaObjectInterfaceBindingT& operator=(const metaObjectInterfaceBindingT&) = delete;
    ~metaObjectInterfaceBindingT() {
        if (prototype_) prototype_->attach(saved_);
    }

    explicit operator bool() const { return prototype_ != nullptr; }
    Interface* operator->() const { return prototype_; }

private:
    Interface* prototype_ = nullptr;
    metaTreePtrT saved_;
};
