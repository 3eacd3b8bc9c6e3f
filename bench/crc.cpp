// The checksum of a page and of a megabyte, beside zlib's.

#include "model/core/storage/crc32.h"

#include <benchmark/benchmark.h>
#include <zlib.h>

#include <algorithm>
#include <random>
#include <vector>

namespace {

// The number of arguments picks the function: two call the model's crc32 and three call zlib's.
uint32_t ours(const uint8_t* bytes, uint32_t length) { return crc32(bytes, length); }
uint32_t zlib(const uint8_t* bytes, uint32_t length) { return uint32_t(crc32(0, bytes, length)); }

template<auto Checksum>
void checksum(benchmark::State& state) {
    std::vector<uint8_t> bytes(size_t(state.range()));
    // The generator has its default seed, so every run sums the same bytes.
    std::generate(bytes.begin(), bytes.end(), std::mt19937());
    const auto length = uint32_t(bytes.size());
    // Checked once, ahead of the timed loop; after an error the loop does not run.
    if (Checksum(bytes.data(), length) != zlib(bytes.data(), length)) state.SkipWithError("wrong checksum");
    for (auto _ : state) benchmark::DoNotOptimize(Checksum(bytes.data(), length));
    state.SetBytesProcessed(state.iterations() * state.range());
}
BENCHMARK(checksum<ours>)->Arg(4 << 10)->Arg(1 << 20);
BENCHMARK(checksum<zlib>)->Arg(4 << 10)->Arg(1 << 20);

} // namespace
