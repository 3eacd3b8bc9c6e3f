// The root of all interfaces and the pointers that own a reference to one.
// An interface has single inheritance, no virtual destructor and no overloads: its slots stand in the order written.
#pragma once

#include "libs/KoraCore/interfaces/iid.h"

#include <atomic>
#include <concepts>
#include <cstdint>

using mzResult = uint32_t;
inline constexpr mzResult mzOk = 0;
inline constexpr mzResult mzFailed = 1;
inline constexpr mzResult mzNoMember = 4;

class mzComPtrC;

struct mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIUnknown");

    virtual mzResult queryInterface(const mzIIDS& wanted, mzComPtrC& out) = 0;
    virtual uint32_t addRef() = 0;
    virtual uint32_t release() = 0;
};

// Only these can be asked for. A class inherits the identifier of its interface, which says nothing about the class.
template<class I>
concept comInterface = std::derived_from<I, mzIUnknown> && !std::has_virtual_destructor_v<I>;

// Several threads may assign and reset one pointer; reading it meanwhile is not safe.
class mzComPtrC {
public:
    constexpr mzComPtrC() = default;
    mzComPtrC(mzIUnknown* object) : object_(object) {
        if (object) object->addRef();
    }
    mzComPtrC(const mzComPtrC& other) : mzComPtrC(other.get()) {}
    mzComPtrC(mzComPtrC&& other) noexcept : object_(other.get()) {
        other.object_.store(nullptr, std::memory_order_relaxed);
    }
    ~mzComPtrC() { reset(); }

    mzComPtrC& operator=(const mzComPtrC& other) { return *this = other.get(); }
    mzComPtrC& operator=(mzIUnknown* object) {
        if (object == get()) return *this;
        if (object) object->addRef();
        if (mzIUnknown* old = object_.exchange(object)) old->release();
        return *this;
    }
    void reset() { *this = nullptr; }
    // A reset that leaves the release to the caller.
    mzComPtrC take() {
        mzComPtrC taken;
        taken.object_ = object_.exchange(nullptr);
        return taken;
    }

    mzIUnknown* get() const { return object_.load(std::memory_order_relaxed); }
    mzIUnknown* getInterface() const { return get(); }
    mzIUnknown* operator->() const { return get(); }
    explicit operator bool() const { return get() != nullptr; }
    bool operator==(const mzComPtrC& other) const { return get() == other.get(); }

private:
    std::atomic<mzIUnknown*> object_{nullptr};
};

template<class I>
class mzComPtrT : public mzComPtrC {
public:
    constexpr mzComPtrT() = default;
    mzComPtrT(I* object) : mzComPtrC(object) {}
    // Empty when the other object does not answer the interface I. A class can only be a base of the other.
    template<class Other>
    mzComPtrT(const mzComPtrT<Other>& other) {
        if constexpr (comInterface<I>)
            query(other.get());
        else
            *this = other.get();
    }

    mzComPtrT& operator=(I* object) {
        mzComPtrC::operator=(object);
        return *this;
    }

    // Holds `object` as I afterwards, or nothing.
    mzResult query(mzIUnknown* object) {
        static_assert(comInterface<I>);
        mzComPtrC answer;
        const mzResult result = object ? object->queryInterface(I::iid, answer) : mzFailed;
        mzComPtrC::operator=(result == mzOk ? answer.get() : nullptr);
        return result;
    }

    I* get() const { return static_cast<I*>(mzComPtrC::get()); }
    I* getInterface() const { return get(); }
    I* operator->() const { return get(); }
};

template<comInterface I>
mzComPtrT<I> queryAs(mzIUnknown* object) {
    mzComPtrT<I> answer;
    answer.query(object);
    return answer;
}
