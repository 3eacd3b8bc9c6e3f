// The system layer's busiest roads, each beside the same work done the plain way.

#include "libs/KoraCadSystem/environment.h"
#include "libs/KoraCadSystem/expansion.h"
#include "libs/KoraCadSystem/threadLocal.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <map>
#include <mutex>
#include <shared_mutex>
#include <thread>

namespace {

template<class Work>
void repeat(benchmark::State& state, Work work) {
    for (auto _ : state) benchmark::DoNotOptimize(work());
}

// Ten variables, and a text that refers to each once.
struct tenReferencesS {
    tenReferencesS() {
        for (char16_t digit = u'0'; digit <= u'9'; ++digit) {
            const std::u16string name = std::u16string(u"FOLDER_") + digit;
            // The map keeps the same pairs that the program variables get, so the plain way below
            // replaces the same names with the same values.
            values[name] = std::u16string(u"C:/talvero/folder") + digit;
            setProgramVariable(name.c_str(), values[name].c_str());
            // The text becomes "$(FOLDER_0)/bin;$(FOLDER_1)/bin;" and so on up to 9.
            text += u"$(" + name + u")/bin;";
        }
    }
    std::map<std::u16string, std::u16string> values;
    mzSysStringC text;
};

void expandTenReferences(benchmark::State& state) {
    const tenReferencesS sample;
    repeat(state, [&] { return expandLocked(sample.text, fromEverySource); });
}
BENCHMARK(expandTenReferences);

void plainTenReplacements(benchmark::State& state) {
    const tenReferencesS sample;
    repeat(state, [&] {
        std::u16string text = sample.text;
        // The search goes on from where the last value was put in, so a reference inside a value
        // would be found as well. In "$(FOLDER_3)" the two subtracted characters are the "$(",
        // which leaves the 8 of the name. A name that is not in the map makes at() throw.
        for (std::size_t start = 0; (start = text.find(u"$(", start)) != text.npos;) {
            const std::size_t end = text.find(u')', start);
            text.replace(start, end + 1 - start, sample.values.at(text.substr(start + 2, end - start - 2)));
        }
        return text;
    });
}
BENCHMARK(plainTenReplacements);

void lookUpThroughSixSources(benchmark::State& state) {
    // One variable and no other text, so nearly all the time goes into finding its value.
    const mzSysStringC text = u"$OSSIZE";
    repeat(state, [&] { return expandLocked(text, fromEverySource); });
}
BENCHMARK(lookUpThroughSixSources);

void plainGetenvMiss(benchmark::State& state) {
    repeat(state, [] { return std::getenv("OSSIZE"); });
}
BENCHMARK(plainGetenvMiss);

template<class Guard, class Lock>
void lockAndUnlock(benchmark::State& state) {
    // The C library leaves out the atomic instructions until a process has had a second thread; a host has.
    std::thread([] {}).join();
    // Each pair of guard and lock has a lock of its own. The benchmarks below run on one thread,
    // so what they time is a lock that nobody else wants.
    static Lock lock;
    for (auto _ : state) {
        const Guard guard(lock);
        // Makes the compiler take the memory as changed while the lock is held, so it can't move
        // or join accesses across the guard.
        benchmark::ClobberMemory();
    }
}
BENCHMARK(lockAndUnlock<mzMutexLockGuardC, mzRecursiveMutexC>)->Name("recursiveLock");
BENCHMARK(lockAndUnlock<std::lock_guard<std::recursive_mutex>, std::recursive_mutex>)->Name("plainRecursiveLock");
BENCHMARK(lockAndUnlock<mzSharedLockGuardC, mzSpinRWLockC>)->Name("sharedLock");
BENCHMARK(lockAndUnlock<std::shared_lock<std::shared_mutex>, std::shared_mutex>)->Name("plainSharedLock");

struct sampleS : singletonT<sampleS, 0> {
    static constexpr const char* typeName = "struct sampleS";
    // The call in this initialiser has to be made at run time, so the plain static and
    // thread_local objects below can't be laid out in advance and must check on each pass whether
    // they exist yet.
    uint32_t madeBy = platform::threadId();
};

void singletonInstance(benchmark::State& state) {
    repeat(state, [] { return sampleS::instance(); });
}
BENCHMARK(singletonInstance);

void plainLocalStatic(benchmark::State& state) {
    repeat(state, [] {
        // Made on the first pass; the language sees to it that two threads arriving together make
        // just one.
        static sampleS sample;
        return &sample;
    });
}
BENCHMARK(plainLocalStatic);

void threadLocalValue(benchmark::State& state) {
    // The holder lives outside the loop, so the value is made once and the later rounds measure
    // finding it again.
    mzThreadLocalStorageMgrT<sampleS> holder;
    repeat(state, [&] { return &holder.value(); });
}
BENCHMARK(threadLocalValue);

void plainThreadLocal(benchmark::State& state) {
    repeat(state, [] {
        thread_local sampleS sample;
        return &sample;
    });
}
BENCHMARK(plainThreadLocal);

} // namespace
