// Resolving references, for n of them and for twice as many.

#include "bench/scaling.h"
#include "model/core/storage/reference.h"

namespace {

struct itemsS {
    metaObjectC list;
    std::vector<metaObjectRefC> references;
};

itemsS makeItems(int64_t count, bool sharedTarget) {
    itemsS items{metaObjectC::createNew("ITEMS"), {}};
    metaTreePtrT target = items.list.createChild("ITEM");
    while (std::ssize(items.references) < count) {
        metaObjectC item(items.list.createChild("ITEM"));
        items.references.emplace_back(item.child<metaObjectRefC>()).storeTargetPointer(target);
        if (!sharedTarget) target = item.getNode();
    }
    return items;
}

// Every round has a new tree, of which no search has noted anything.
void resolve(benchmark::State& state, bool sharedTarget) {
    const auto make = [&] { return makeItems(state.range(), sharedTarget); };
    onNewData(state, make, [&](const itemsS& items) {
        for (const metaObjectRefC& reference : items.references) {
            metaObjectC found(reference.getTargetNode());
            if (!found.isValid()) std::abort();
            if (sharedTarget) found.setInt<"USED">(1);
        }
    });
}
BENCHMARK_CAPTURE(resolve, eachToTheItemBefore, false)->Apply(twoSizes<20'000>);
BENCHMARK_CAPTURE(resolve, oneTargetWithWritesBetween, true)->Apply(twoSizes<20'000>);

} // namespace
