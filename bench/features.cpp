// The operations on a whole feature list, for n features and for twice as many.

#include "bench/scaling.h"
#include "tests/model/3d/builders.h"

namespace {

// Groups of five: a plane, a sketch on it, an extrusion and a rotation of that, and a drilling with its history.
struct sampleS {
    explicit sampleS(int64_t features) {
        // A remainder is dropped: 2000 features make 400 whole groups. Within a group the order
        // matters, as the sketch names the plane and the bodies name the sketch.
        for (int32_t group = 0; group < features / 5; ++group) {
            const mzComStringC number = mzComStringC::number(group), plane = "Plane " + number;
            const mMatrixT<4> placement = makePlacement({0, 0, double(group)});
            // At the end this holds the sketch of the last group. For 2000 features that is
            // "Sketch 399", item 1997, so a search from the front passes nearly the whole list.
            lastSketch = "Sketch " + number;
            addPlane(items, plane, placement);
            const m3dSketchC sketch = addSketch(items, lastSketch, plane, placement);
            addPolygonLoop(sketch, {{0, 0}, {9, 0}, {9, 9}, {0, 9}});
            addCircleLoop(sketch, {4, 4}, 1);
            addCenterLine(sketch, {0, 0}, {0, 1});
            addExtrusion(items, "BASE", "Extrusion " + number, lastSketch, 1);
            addRotation(items, "CUT", "Rotation " + number, lastSketch, 90);
            addDrilling(items, "Drilling " + number, "Bore " + number, plane, placement, 1, 2);
        }
    }

    // The part must be declared ahead of the items, which are taken from it: members are
    // initialised in this order, and both before the constructor's body fills the list.
    metaObjectC part = metaObjectC::createNew("PART");
    m3dPartItemsC items = part.child<m3dPartItemsC>();
    mzComStringC lastSketch;
};

// All rounds share one sample, so the work must leave a list on which it can succeed again.
template<bool (*Work)(sampleS&)>
void onList(benchmark::State& state) {
    sampleS sample(state.range());
    for (auto _ : state)
        if (!Work(sample)) std::abort();
}

// A factor so close to 1 keeps the sizes in range over many rounds: 10,000 of them enlarge the
// part about 2.7 times.
bool scale(sampleS& sample) { return sample.items.scale(1.0001); }
bool move(sampleS& sample) { return sample.items.transform(makeRotation({1, 2, 3}, {1, 1, 1}, 10)); }
// Unlike the rotation in move, a reflection turns a right-handed placement into a left-handed one.
bool reflect(sampleS& sample) { return sample.items.transform(makeReflection({1, 2, 3}, {1, 1, 1})); }
bool findByName(sampleS& sample) { return sample.items.findByName(sample.lastSketch).isValid(); }

bool renameFeature(sampleS& sample) {
    // The new name is chosen before the exchange, so it differs from the old: "Sketch 399" becomes
    // "A", then "B", then "A" again. The member follows the list, and the next round finds the
    // sketch under its latest name.
    const mzComStringC oldName = std::exchange(sample.lastSketch, sample.lastSketch == "A" ? "B" : "A");
    return sample.items.renameFeature(oldName, sample.lastSketch);
}

bool collectCylinders(sampleS& sample) {
    m3dCylinderListC cylinders;
    // Each group yields three cylinders, so 2000 features must give 1200.
    return sample.items.collectCylinders(cylinders) == sample.items.count() / 5 * 3;
}

void appendSuffix(benchmark::State& state, bool withDetailLevel) {
    sampleS sample(state.range());
    m3dNameListC excluded;
    // The names are gathered before the level is added, so it lists every feature but not itself.
    sample.items.forEach([&](const m3dFeatGenC& item) { excluded.pushBack(item.getName()); });
    if (withDetailLevel) addDetailLevel(sample.items, "Coarse", excluded);
    const auto rename = [](const metaObjectC& part) {
        if (!part.findChild<m3dPartItemsC>().appendSuffixToNames("_X")) std::abort();
    };
    // Each round starts from the names without the suffix; on one and the same part they would
    // grow by "_X" every time.
    onNewData(
        state, [&] { return sample.part; }, rename);
}

BENCHMARK_TEMPLATE(onList, scale)->Apply(twoSizes<2'000>);
BENCHMARK_TEMPLATE(onList, move)->Apply(twoSizes<2'000>);
BENCHMARK_TEMPLATE(onList, reflect)->Apply(twoSizes<2'000>);
BENCHMARK_TEMPLATE(onList, findByName)->Apply(twoSizes<2'000>);
BENCHMARK_TEMPLATE(onList, renameFeature)->Apply(twoSizes<2'000>);
BENCHMARK_TEMPLATE(onList, collectCylinders)->Apply(twoSizes<2'000>);
BENCHMARK_CAPTURE(appendSuffix, alone, false)->Apply(twoSizes<2'000>);
BENCHMARK_CAPTURE(appendSuffix, withADetailLevelOfAll, true)->Apply(twoSizes<2'000>);

} // namespace
