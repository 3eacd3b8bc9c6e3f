// Process-wide objects that are made on first use and torn down by the at-exit list in the order of their priorities.
// One that is asked for after its teardown is made anew, so other modules can still call in while the process ends.
#pragma once

#include <atomic>
#include <cstdint>

struct singletonClassS {
    const char* typeName;
    int32_t priority;
    void* (*create)();
    void (*destroy)(void*);
    void (*teardown)();
};

// The life cycle of one singleton, whatever its type.
class singletonStateC {
public:
    // Null in every state but alive.
    void* liveInstance() const { return instance_.load(std::memory_order_acquire); }
    // Creates the instance, or waits for the thread that is creating or destroying it.
    [[gnu::cold]] void* obtain(const singletonClassS& type);
    void teardown(const singletonClassS& type);

private:
    enum class stateE : int32_t { absent, creating, alive, destroying };

    bool change(stateE from, stateE to) { return state_.compare_exchange_strong(from, to); }

    std::atomic<stateE> state_{stateE::absent};
    std::atomic<void*> instance_{nullptr};
};

// A base of T, which names itself for the base log in `static constexpr const char* typeName`. T's constructor and
// destructor may use other singletons, but would wait for ever for their own. A T that has work to do while it is
// still alive declares a `teardown` of its own that ends in this one.
template<class T, int32_t Priority>
class singletonT {
public:
    static T* instance() {
        void* live = state_.liveInstance();
        return static_cast<T*>(live ? live : state_.obtain(type()));
    }

    static void teardown() { state_.teardown(type()); }

private:
    static void* createInstance() { return new T; }
    static void destroyInstance(void* object) { delete static_cast<T*>(object); }

    static const singletonClassS& type() {
        static constexpr singletonClassS described{T::typeName, Priority, createInstance, destroyInstance, T::teardown};
        return described;
    }

    static inline constinit singletonStateC state_;
};
