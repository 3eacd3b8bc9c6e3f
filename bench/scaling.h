// For benchmarks that show how work grows: the sizes n and 2n, and rounds that each begin with new data.
#pragma once

#include <benchmark/benchmark.h>

template<int64_t N>
void twoSizes(benchmark::internal::Benchmark* run) {
    run->Arg(N)->Arg(2 * N)->Unit(benchmark::kMillisecond);
}

// For work that uses its data up. Neither making nor deleting that is timed.
void onNewData(benchmark::State& state, auto&& make, auto&& work) {
    for (auto _ : state) {
        state.PauseTiming();
        auto data = make();
        state.ResumeTiming();
        work(data);
        state.PauseTiming();
        data = {};
        state.ResumeTiming();
    }
}
