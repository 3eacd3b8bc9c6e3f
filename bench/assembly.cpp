// Operations on a whole assembly of ten levels, for n members and for twice as many.

#include "tests/model/3d/documents/builders.h"

#include <benchmark/benchmark.h>

namespace {

// Every tenth member embeds a part and the others refer to the last such; or all refer to the first.
m3dAsmC makeAssembly(const benchmark::State& state) {
    const int64_t members = state.range(1);
    const bool onePart = state.range(0) != 0;
    auto top = metaObjectC::createNew<m3dAsmC>();
    auto level = viewAs<m3dAsmC>(top);
    m3dPartC part;
    for (int64_t i = 0; i < members; ++i) {
        m3dMemberC member = addMember(level, makePlacement({double(i), 1, 2}));
        if (onePart ? i == 0 : i % 10 == 0)
            part = makePin(member.getPart());
        else if ((i + 1) % (members / 10) == 0 && i + 1 < members)
            level = member.getAssembly();
        else
            member.setDocumentReference(part.getNode());
    }
    return top;
}

void changeUnit(benchmark::State& state) {
    m3dAsmC assembly = makeAssembly(state);
    for (auto _ : state) assembly.setUnitBase(2, true);
}

void scale(benchmark::State& state) {
    m3dAsmC assembly = makeAssembly(state);
    for (auto _ : state) assembly.scale(2);
}

void collectCylinders(benchmark::State& state) {
    m3dAsmC assembly = makeAssembly(state);
    for (auto _ : state) {
        m3dCylinderListC cylinders;
        assembly.collectCylinders(makePlacement({}), cylinders, 0);
        if (cylinders.count() != state.range(1) - 9) std::abort();
    }
}

void collectCosmeticSketches(benchmark::State& state) {
    m3dAsmC assembly = makeAssembly(state);
    for (auto _ : state) {
        auto target = viewAs<metaObjKeyContainerC>(metaObjectC::createNew("VIEW"));
        assembly.collectCosmeticSketches(makePlacement({}, {1, 0, 0}, {0, 0, -1}), target);
        if (target.getChildCount() != state.range(1) - 9) std::abort();
    }
}

// One round on each assembly, because only the first has to search for the targets of its references.
void sizes(benchmark::internal::Benchmark* each) {
    for (const int onePart : {0, 1})
        for (const int members : {10'000, 20'000}) each->Args({onePart, members});
    each->ArgNames({"onePart", "members"})->Unit(benchmark::kMillisecond)->Iterations(1)->Repetitions(7);
    each->ComputeStatistics("best", [](const auto& times) { return *std::min_element(times.begin(), times.end()); });
    each->DisplayAggregatesOnly();
}

BENCHMARK(changeUnit)->Apply(sizes);
BENCHMARK(scale)->Apply(sizes);
BENCHMARK(collectCylinders)->Apply(sizes);
BENCHMARK(collectCosmeticSketches)->Apply(sizes);

} // namespace
