// Texts, values and lists, each beside the same work done with the standard library's types.

#include "libs/KoraCore/loader/values/variant.h"

#include <benchmark/benchmark.h>

#include <any>
#include <vector>

namespace {

using plainText = std::u16string;

// The argument is the text's length: that of a tag, and that of a path.
void lengths(benchmark::internal::Benchmark* benchmark) { benchmark->Arg(6)->Arg(60); }

plainText sample(const benchmark::State& state) { return plainText(size_t(state.range()), u'a'); }

template<class Text>
void create(benchmark::State& state) {
    const plainText characters = sample(state);
    for (auto _ : state) benchmark::DoNotOptimize(Text(characters.c_str()));
}
BENCHMARK(create<mzComStringC>)->Apply(lengths);
BENCHMARK(create<plainText>)->Apply(lengths);

void createFrom8bit(benchmark::State& state) {
    const std::string bytes(size_t(state.range()), 'a');
    for (auto _ : state) benchmark::DoNotOptimize(mzComStringC(bytes.c_str()));
}
BENCHMARK(createFrom8bit)->Apply(lengths);

template<class Text>
void copy(benchmark::State& state) {
    const Text text(sample(state));
    for (auto _ : state) benchmark::DoNotOptimize(Text(text));
}
BENCHMARK(copy<mzComStringC>)->Apply(lengths);
BENCHMARK(copy<plainText>)->Apply(lengths);

template<class Text>
void compare(benchmark::State& state) {
    const Text first(sample(state)), second(sample(state));
    for (auto _ : state) benchmark::DoNotOptimize(first == second);
}
BENCHMARK(compare<mzComStringC>)->Apply(lengths);
BENCHMARK(compare<plainText>)->Apply(lengths);

template<class Text>
void appendTenPieces(benchmark::State& state) {
    const Text piece(sample(state));
    for (auto _ : state) {
        Text text;
        for (int i = 0; i < 10; ++i) text += piece;
        benchmark::DoNotOptimize(text);
    }
}
BENCHMARK(appendTenPieces<mzComStringC>)->Apply(lengths);
BENCHMARK(appendTenPieces<plainText>)->Apply(lengths);

// What a call does with its values: it reads two arguments and makes a result.
void readArguments(benchmark::State& state) {
    const auto arguments = mzComVariantArrayC::of(7, u"an item's identifier");
    for (auto _ : state) {
        int32_t number = 0;
        auto text = mzComStringC::adopt(nullptr);
        arguments[0].getInt(number);
        arguments[1].getString(text);
        benchmark::DoNotOptimize(mzComVariantC(number));
    }
}
BENCHMARK(readArguments)->Threads(1)->Threads(16);

void readPlainArguments(benchmark::State& state) {
    const std::vector<std::any> arguments{7, plainText(u"an item's identifier")};
    for (auto _ : state) {
        benchmark::DoNotOptimize(std::any_cast<plainText>(arguments[1]));
        benchmark::DoNotOptimize(std::any(std::any_cast<int>(arguments[0])));
    }
}
BENCHMARK(readPlainArguments)->Threads(1)->Threads(16);

void copyList(benchmark::State& state) {
    mzComVariantArrayC list;
    list.resize(uint32_t(state.range()));
    for (auto _ : state) benchmark::DoNotOptimize(mzComVariantArrayC(list));
}
BENCHMARK(copyList)->Arg(1)->Arg(10000);

} // namespace
