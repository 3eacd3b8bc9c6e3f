// The base of every object that scripts reach, and the record by which its class describes itself.
// Every script call comes in through invokeByName, which finds the member in the class's table.
#pragma once

#include "libs/KoraCore/loader/engine/refCounted.h"
#include "libs/KoraCore/loader/proxy/callAdapter.h"

// The factory hands out one object of such a class until the server stops.
inline constexpr uint32_t classSingleInstance = 0x1;
// Its calls may carry a password, so the error of a failed one shows the kinds of the arguments but not their values.
inline constexpr uint32_t classSecretArguments = 0x100;

struct proxyClassDescriptor {
    const char* name;
    void* (*cast)(proxyObjectC* object);
    const proxyClassDescriptor* const* bases; // ended by null; null for the root
    const proxyMethodEntry* methods;
    const char* publicName; // the name that scripts create it by, or null
    uint32_t flags;
    proxyObjectC* (*factory)();
};

// `object` as the class of that name among the record and its bases, or null.
void* proxyCastToClass(const mzComStringC& className, const proxyClassDescriptor& record, proxyObjectC* object);

class proxyObjectCPrivate;

class proxyObjectC : public mzIDispatch, public mzComRefObjectC {
public:
    proxyObjectC();
    explicit proxyObjectC(const mzComPtrC& outer);

    mzResult queryInterface(const mzIIDS& wanted, mzComPtrC& out) override;
    uint32_t addRef() override;
    uint32_t release() override;
    mzResult invokeByName(const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args,
                          mzComVariantC& result, mzComPtrT<mzIException>& error) override;
    // The thread that calls must come from; 0 when there is no such thread.
    virtual uint64_t getCreatorThreadId();
    virtual void* castToClass(const mzComStringC& className);
    virtual const proxyClassDescriptor& getClassInfo() const { return staticClassInfo(); }
    virtual ~proxyObjectC();
    virtual mzResult addRemoteConnection(const mzIIDS& channel);
    virtual mzResult releaseRemoteConnection(const mzIIDS& channel, mzIComExternalConnectionReleaseStateE state);

    static const proxyClassDescriptor& staticClassInfo();
    // Runs at every server start, after the class was registered. A class may hide it with one of its own.
    static void onRegistered() {}
    mzComStringC className() const { return getClassInfo().name; }
    // True when a member of that name, in any case, has all the bits of `kind`.
    bool hasMember(const mzComStringC& name, uint32_t kind);

    // Before the first reference is taken: each one counts on the outer object as well.
    void setOuterObject(const mzComPtrC& outer);
    // What scripts get to hold: the outer object when there is one.
    mzIUnknown* getDispatchObject();

    // An object is bound to the thread that made it, and other threads' calls are marshalled there, until one of these
    // frees it. Both belong in a constructor.
    void setFreeThreaded(); // any thread, at the same time
    void setSerialized();   // any thread, one at a time
    bool isFreeThreaded() const;
    uint64_t creatorThreadId() const;
    void setCreatorThreadId(uint64_t threadId);

    // The recursive lock that is held while a member runs.
    void lockCalls();
    void unlockCalls();

private:
    friend class proxyCallC;

    const std::unique_ptr<proxyObjectCPrivate> private_;
};

// The base of a script-visible class T. T names itself and lists its members:
//
//     class counterC : public proxyClassT<counterC> {
//     public:
//         static constexpr namesS names{"counterC", "demo.counter"};
//         static const proxyMethodEntry members[];
//         ...
//     const proxyMethodEntry counterC::members[] = {method<&counterC::add>("add"), {}};
//     const proxyAutoRegisterT<counterC> registration;
template<class T, class Base = proxyObjectC>
class proxyClassT : public Base {
public:
    using Base::Base;

    struct namesS {
        const char* name;
        const char* publicName = nullptr; // with one, the engine can create the class
        uint32_t flags = 0;
    };
    // These hide what T would otherwise inherit from Base.
    static void names() = delete;
    static constexpr proxyMethodEntry members[] = {{}};

    static const proxyClassDescriptor& staticClassInfo() {
        static const proxyClassDescriptor* const bases[] = {&Base::staticClassInfo(), nullptr};
        static const proxyClassDescriptor record{T::names.name,
                                                 [](proxyObjectC* object) -> void* { return static_cast<T*>(object); },
                                                 bases,
                                                 T::members,
                                                 T::names.publicName,
                                                 T::names.flags,
                                                 factory()};
        return record;
    }
    const proxyClassDescriptor& getClassInfo() const override { return staticClassInfo(); }
    static constexpr mzIIDS classId() { return iidFromName(T::names.publicName ? T::names.publicName : T::names.name); }

protected:
    template<auto Member>
    static constexpr proxyMethodEntry member(const char* name, uint32_t kind) {
        using adapter = decltype(callAdapterFor<T, Member>(Member));
        return {name, kind, adapter::argumentCount, adapter::call};
    }
    template<auto Member>
    static constexpr proxyMethodEntry method(const char* name) {
        return member<Member>(name, callMethod);
    }
    template<auto Member>
    static constexpr proxyMethodEntry property(const char* name) {
        return member<Member>(name, callPropertyGet);
    }
    template<auto Member>
    static constexpr proxyMethodEntry propertyWrite(const char* name) {
        return member<Member>(name, callPropertySet);
    }

private:
    static constexpr auto factory() -> proxyObjectC* (*)() {
        if constexpr (T::names.publicName != nullptr)
            return []() -> proxyObjectC* { return new T; };
        else
            return nullptr;
    }
};
