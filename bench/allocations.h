// Times a piece of work and counts its allocations, those of the peers included. For one file of a program, since it
// replaces the global operators.
#pragma once

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

inline thread_local int64_t allocations = 0;

// Not inlined, or the compiler would take malloc and free for a mismatch with new and delete.
[[gnu::noinline]] void* operator new(size_t size) {
    ++allocations;
    void* block = std::malloc(size);
    return block ? block : throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* block) noexcept { std::free(block); }
[[gnu::noinline]] void operator delete(void* block, size_t) noexcept { std::free(block); }

void repeat(benchmark::State& state, auto work) {
    work();
    const int64_t before = allocations;
    for (auto _ : state) benchmark::DoNotOptimize(work());
    state.counters["allocations"] = {double(allocations - before), benchmark::Counter::kAvgIterations};
}
