// Resolving references, for n of them and for twice as many.

#include "bench/scaling.h"
#include "model/core/storage/reference.h"

namespace {

// Every round has a new tree, of which no search has noted anything.
void resolve(benchmark::State& state, bool sharedTarget) {
    for (auto _ : state) {
        state.PauseTiming();
        metaObjectC list = metaObjectC::createNew("ITEMS");
        metaTreePtrT target = list.createChild("ITEM");
        std::vector<metaObjectRefC> references;
        while (std::ssize(references) < state.range()) {
            metaObjectC item(list.createChild("ITEM"));
            references.emplace_back(item.child<metaObjectRefC>()).storeTargetPointer(target);
            if (!sharedTarget) target = item.getNode();
        }
        state.ResumeTiming();

        for (const metaObjectRefC& reference : references) {
            metaObjectC found(reference.getTargetNode());
            if (!found.isValid()) std::abort();
            if (sharedTarget) found.setInt<"USED">(1);
        }

        state.PauseTiming();
        list = {};
        state.ResumeTiming();
    }
}
BENCHMARK_CAPTURE(resolve, eachToTheItemBefore, false)->Apply(twoSizes<20'000>);
BENCHMARK_CAPTURE(resolve, oneTargetWithWritesBetween, true)->Apply(twoSizes<20'000>);

} // namespace
