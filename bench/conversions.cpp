// Rewriting a part's history, for n bodies or points and for twice as many.

#include "bench/scaling.h"
#include "model/3d/conversions/listConversions.h"
#include "model/3d/conversions/mirror.h"
#include "model/3d/recognition/drillingDetection.h"
#include "tests/model/3d/builders.h"

namespace {

// Every round works on a new copy of the part.
void convertCopies(benchmark::State& state, const metaObjectC& part, bool (*convert)(m3dPartItemsC)) {
    // A conversion that reports false ends the whole run, so a round that had nothing to convert
    // can't pass for a fast one. The converter comes as a plain function pointer, which is why the
    // lambdas handed in below have no captures.
    const auto convertItems = [&](const metaObjectC& copy) {
        if (!convert(copy.findChild<m3dPartItemsC>())) std::abort();
    };
    onNewData(
        state, [&] { return part; }, convertItems);
}

// Every third is drafted, and every tenth has a pattern.
void convertSymmetricBodies(benchmark::State& state, bool sharedSketch) {
    metaObjectC part = metaObjectC::createNew("PART");
    auto items = part.child<m3dPartItemsC>();
    addPlane(items, "XY");
    for (int32_t i = 0; i < state.range(); ++i) {
        // With a shared sketch every body refers to the one named "Sketch". Otherwise body 12
        // refers to "Sketch 12", so the list holds as many sketches as bodies.
        const mzComStringC number = mzComStringC::number(i), sketch = sharedSketch ? "Sketch" : "Sketch " + number;
        // The shared sketch is made in the first round alone, and the later bodies find it by its
        // name. Sketches of their own have their circles 3 apart: body 4 has its centre at x = 12.
        if (i == 0 || !sharedSketch) addCircleLoop(addSketch(items, sketch, "XY"), {3.0 * i, 0}, 1);
        m3dFeatExtrudeC body = addExtrusion(items, "CUT", "Body " + number, sketch, 5, m3dFeatParamFieldC::symmetric);
        // Draft and pattern fall together on every thirtieth body: 0, 30, 60 and so on. The list
        // therefore has bodies with one of them, with both and with neither.
        if (i % 3 == 0) body.setNumber<"EXTDFTANGLE">(2);
        if (i % 10 == 0) addPattern(items, "Pattern " + number, body.getName(), {{0, 3}, {0, 6}});
    }
    // The copies are taken from the finished part, so everything must be in it before this call.
    convertCopies(state, part, [](m3dPartItemsC list) { return convertBodyFeatures(list, allBodies); });
}
BENCHMARK_CAPTURE(convertSymmetricBodies, ownSketches, false)->Apply(twoSizes<1000>);
BENCHMARK_CAPTURE(convertSymmetricBodies, oneSketch, true)->Apply(twoSizes<1000>);

// Every other hole is a turned profile, every tenth has a pattern, and a detail level leaves out every third.
void recogniseHoles(benchmark::State& state, bool sharedSketch) {
    metaObjectC part = metaObjectC::createNew("PART");
    auto items = part.child<m3dPartItemsC>();
    addPlane(items, "XY");
    m3dNameListC excluded;
    for (int32_t i = 0; i < state.range(); ++i) {
        const mzComStringC number = mzComStringC::number(i), sketch = sharedSketch ? "Sketch" : "Sketch " + number;
        const mzComStringC body = "Body " + number;
        // Turned profiles need a sketch of their own. With the shared sketch this branch is not
        // taken, and every hole extrudes the same circle.
        if (i % 2 == 1 && !sharedSketch) {
            const m3dSketchC profile = addSketch(items, sketch, "XY", makePlacement({20.0 * i, 0, 0}));
            // Turned about the line along x, this gives a stepped hole: radius 6 to a depth of 3,
            // radius 4 down to 13, then a cone that closes at 15. Both ends of the outline lie on
            // the axis.
            addPolygonLoop(profile, {{0, 0}, {0, 6}, {3, 6}, {3, 4}, {13, 4}, {15, 0}});
            addCenterLine(profile, {0, 0}, {1, 0});
            addRotation(items, "CUT", body, sketch);
        } else {
            if (i == 0 || !sharedSketch) addCircleLoop(addSketch(items, sketch, "XY"), {20.0 * i, 0}, 1);
            addExtrusion(items, "CUT", body, sketch, 5);
        }
        // Holes 0, 3, 6 and so on go into the detail level, so some of the excluded names belong
        // to turned holes, some to extruded ones, and every thirtieth to one with a pattern.
        if (i % 3 == 0) excluded.pushBack(body);
        if (i % 10 == 0) addPattern(items, "Pattern " + number, body, {{0, 3}, {0, 6}});
    }
    // The level comes last, when the list of names is complete.
    addDetailLevel(items, "Coarse", excluded);
    convertCopies(state, part, [](m3dPartItemsC list) {
        m3dHoleDescriptionS hole;
        detectDrillingsInList(hole, list, false);
        // The test is on what is left, not on what the detection returns: one cut that was not
        // recognised, patterned or excluded ones included, makes the round fail.
        return !list.hasChild<m3dFeatCutC>();
    });
}
BENCHMARK_CAPTURE(recogniseHoles, ownSketches, false)->Apply(twoSizes<1000>);
BENCHMARK_CAPTURE(recogniseHoles, oneSketch, true)->Apply(twoSizes<1000>);

// Along the normal every copy needs a plane of its own.
void explodeStraightPattern(benchmark::State& state, bool alongNormal) {
    metaObjectC part = metaObjectC::createNew("PART");
    auto items = part.child<m3dPartItemsC>();
    addPlane(items, "XY");
    addCircleLoop(addSketch(items, "Sketch", "XY"), {}, 1);
    addExtrusion(items, "BASE", "Pin", "Sketch", 2);
    // The points start at 3 and not at 0, so no copy falls on the pin itself. They differ in the
    // first coordinate alone, and the placement of the pattern decides whether the row stays in
    // the plane or leaves it.
    std::vector<mVectorT<2>> points;
    for (int32_t i = 1; i <= state.range(); ++i) points.emplace_back(3.0 * i, 0);
    addPattern(items, "Row", "Pin", points, alongNormal ? makePlacement({}, {0, 0, 1}) : makePlacement({}));
    // The pattern was added last, and getLast() relies on that. An item added after it would be
    // exploded in its place.
    convertCopies(state, part, [](m3dPartItemsC list) { return list.getLast().explode() != 0; });
}
BENCHMARK_CAPTURE(explodeStraightPattern, inThePlane, false)->Apply(twoSizes<2000>);
BENCHMARK_CAPTURE(explodeStraightPattern, alongTheNormal, true)->Apply(twoSizes<2000>);

// Bodies on sketches of their own, each with a history, and as many drillings.
metaObjectC partWithHistories(int64_t count) {
    // Each round adds a sketch, an extrusion and a drilling after the one plane, so 500 rounds
    // give a list of 1501 items, not counting those inside the histories.
    metaObjectC part = metaObjectC::createNew("PART");
    auto items = part.child<m3dPartItemsC>();
    addPlane(items, "XY");
    for (int32_t i = 0; i < count; ++i) {
        const mzComStringC number = mzComStringC::number(i);
        addCircleLoop(addSketch(items, "Sketch " + number, "XY"), {3.0 * i, 0}, 1);
        m3dFeatExtrudeC body = addExtrusion(items, "CUT", "Body " + number, "Sketch " + number, 5);
        body.setNumber<"EXTDFTANGLE">(2);
        // What follows is added to the history and not to the part's list. The names "Profile" and
        // "Solid" recur in every body, so they tell items apart within one history but not across
        // the part.
        m3dFeatAlternateHistoryC history = body.getAlternateHistory();
        addCircleLoop(addSketch(history, "Profile", "XY"), {3.0 * i, 0}, 1);
        addExtrusion(history, "CUT", "Solid", "Profile", 5);
        addDrilling(items, "Drilling " + number, "Bore", "XY", makePlacement({3.0 * i, 9, 0}), 5, 2);
    }
    return part;
}

// Both cases below start from the same part and differ in which half of it they explode. The other
// half stays in the list and has to be passed over.
void explodeHistories(benchmark::State& state, bool (*explode)(m3dPartItemsC)) {
    convertCopies(state, partWithHistories(state.range()), explode);
}
// The lambda turns the result into the yes or no that convertCopies checks: zero counts as a
// failure.
BENCHMARK_CAPTURE(explodeHistories, ofDraftedExtrusions, [](m3dPartItemsC list) {
    return explodeDraftedExtrusions(list) != 0;
})->Apply(twoSizes<500>);
BENCHMARK_CAPTURE(explodeHistories, ofDrillings, [](m3dPartItemsC list) {
    return explodeByTags(list, 0, {"DRILLING"});
})->Apply(twoSizes<500>);

void explodeWithinAHistory(benchmark::State& state) {
    // This part only supplies the items. They are put into the history of a single block, so that
    // the explosion has to work on a nested list instead of the part's own.
    const metaObjectC inner = partWithHistories(state.range());
    metaObjectC part = metaObjectC::createNew("PART");
    auto items = part.child<m3dPartItemsC>();
    // The outer list has no "Sketch 0". The sketch of that name arrives with the items inserted
    // into the history below.
    m3dFeatAlternateHistoryC history = addExtrusion(items, "BASE", "Block", "Sketch 0", 9).getAlternateHistory();
    inner.findChild<m3dPartItemsC>().forEach([&](const m3dFeatGenC& item) { history.insert(item, true); });
    convertCopies(state, part, [](m3dPartItemsC list) {
        // The block is the one item at the top, so getLast() finds it, and the drillings to
        // explode are in its history.
        return explodeByTags(list.getLast().getAlternateHistory(), 0, {"DRILLING"});
    });
}
BENCHMARK(explodeWithinAHistory)->Apply(twoSizes<500>);

// The patterns that come out stay unexpanded, for no name needs their copies.
void explodeHistoriesWithPatterns(benchmark::State& state) {
    const metaObjectC part = partWithHistories(state.range());
    // With 200 points for each of 50 bodies, expanding the patterns would make 10,000 copies, far
    // more than there are items.
    const std::vector<mVectorT<2>> points(200);
    // The pattern goes in after "Solid", the item it repeats. The part is const just as a handle:
    // the list found in it still leads to the same tree, so the copies made below have the
    // patterns.
    part.findChild<m3dPartItemsC>().forEachChildByKey<m3dFeatCutC>([&](m3dFeatCutC& body) {
        m3dFeatAlternateHistoryC history = body.getAlternateHistory();
        addPattern(history, "Row", "Solid", points);
    });
    convertCopies(state, part, [](m3dPartItemsC list) { return explodeDraftedExtrusions(list) != 0; });
}
BENCHMARK(explodeHistoriesWithPatterns)->Apply(twoSizes<50>);

// The number of mirrored bodies is n in both cases: either one mirror names them all, or n mirrors
// name one each.
void convertMirrors(benchmark::State& state, bool oneOfAllBodies) {
    const metaObjectC part = partWithHistories(state.range());
    auto items = part.findChild<m3dPartItemsC>();
    m3dNameListC bodies;
    for (int32_t i = 0; i < state.range(); ++i) {
        bodies.pushBack("Body " + mzComStringC::number(i));
        // All these mirrors name the same body, so what each has to mirror stays the same and just
        // the list around it grows with n.
        if (!oneOfAllBodies) addMirror(items, "Mirror " + mzComStringC::number(i), "XY", {"Body 0"});
    }
    if (oneOfAllBodies) addMirror(items, "Mirror", "XY", bodies);
    convertCopies(state, part, [](m3dPartItemsC list) {
        bool converted = true;
        list.forEach([&](m3dFeatGenC& item) {
            // The call stands to the right of &=, which doesn't short-circuit, so the mirrors
            // after a failed one are still converted.
            if (item.hasKey("MIRROR")) converted &= convertMirrorFeature(item) != 0;
        });
        return converted;
    });
}
BENCHMARK_CAPTURE(convertMirrors, ofAllBodies, true)->Apply(twoSizes<500>);
// Each call reads the list.
BENCHMARK_CAPTURE(convertMirrors, ofOneBodyEach, false)->Apply(twoSizes<500>);

// As a detail level leaves them.
void explodePatternsWithoutBase(benchmark::State& state) {
    // The bodies that these patterns name are not in the list. The conversion must nevertheless
    // report success, or the round aborts.
    metaObjectC part = metaObjectC::createNew("PART");
    auto items = part.child<m3dPartItemsC>();
    for (int32_t i = 0; i < state.range(); ++i)
        addPattern(items, "Pattern " + mzComStringC::number(i), "Body " + mzComStringC::number(i), {{0, 3}});
    convertCopies(state, part, [](m3dPartItemsC list) { return explodeFeaturePatterns(list); });
}
BENCHMARK(explodePatternsWithoutBase)->Apply(twoSizes<500>);

} // namespace
