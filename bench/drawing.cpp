// The operations of a drawing, for n shapes and for twice as many; the change of unit and the merging of lines also
// beside the plain way of doing as much.

#include "model/2d/drawings/drawing.h"

#include "bench/scaling.h"
#include "model/2d/shapes/arcs.h"
#include "model/2d/shapes/polar.h"

namespace {

// The order of the points matters, as each becomes the next child of the shape.
void addThrough(metaObjectC shape, std::initializer_list<mVectorT<2>> points) {
    for (const mVectorT<2>& point : points) shape.createChild<mObjPoint2dC>().set(point);
}

// Lines, arcs and circles in turn, of which every tenth is classified.
m2dDrawingC drawingOf(int64_t shapes) {
    auto drawing = metaObjectC::createNew<m2dDrawingC>();
    // All shapes go into the items of one figure, the first of the drawing, which is where filter
    // looks for them.
    m2dFigurItemsC items = drawing.getItems().add().getItems();
    for (int64_t i = 0; i < shapes; ++i) {
        // The shapes lie in rows of 300: shape 301 is at x = 1 and y = 1.003.
        const double x = double(i % 300), y = double(i) / 300;
        const metaTreePtrT node = items.addChild(i % 3 == 0 ? "LINE" : i % 3 == 1 ? "ARC" : "CIRCLE");
        const metaObjectC shape(node);
        if (i % 3 == 0) addThrough(shape, {{x, y}, {x + 1, y + 2}});
        // All three points are 5 away from (x, y), as 4 and 3 make 5, so they lie on a quarter of
        // one circle.
        if (i % 3 == 1) addThrough(shape, {{x + 5, y}, {x + 4, y + 3}, {x, y + 5}});
        // The comma keeps the radius under the same condition as the centre.
        if (i % 3 == 2) addThrough(shape, {{x, y}}), mBaseCircle2dC(node).setRadius(2);
        // Ten is no multiple of three, so the classified shapes take turns too: 0 is a line, 10 an
        // arc and 20 a circle.
        if (i % 10 != 0) continue;
        auto attribute = m2dShapeBaseC(node).getExtAttrList().add<mExtAttrStrC>();
        attribute.setName("TVX_CLASSIFICATION");
        attribute.setValue("OUTLINE");
    }
    return drawing;
}

void onNewDrawings(benchmark::State& state, auto work) {
    onNewData(
        state, [&] { return drawingOf(state.range()); }, work);
}

void changeUnit(benchmark::State& state) {
    m2dDrawingC drawing = drawingOf(state.range());
    double unit = 2;
    // The unit goes 0.5, 2, 0.5 and so on. Every round after the first thus has a real change to
    // make, and the numbers neither grow nor shrink over a long run.
    for (auto _ : state) viewAs<m2dDocumentC>(drawing).setUnitBase(unit = 1 / unit);
}
BENCHMARK(changeUnit)->Apply(twoSizes<50'000>);

void multiplyEveryNumber(benchmark::State& state) {
    const m2dDrawingC drawing = drawingOf(state.range());
    double factor = 2;
    for (auto _ : state) {
        // Halving and doubling in turn bring every number back exactly after two rounds, because
        // both factors are powers of two.
        factor = 1 / factor;
        walkTree(drawing.getNode(), true, [&](metaTreePtrT node, std::size_t) {
            if (node.isNumber()) node.setDouble(node.getDouble() * factor);
            return walkE::descend;
        });
    }
}
BENCHMARK(multiplyEveryNumber)->Apply(twoSizes<50'000>);

void boundingBox(benchmark::State& state) {
    m2dDrawingC drawing = drawingOf(state.range());
    mVectorT<2> min, max;
    for (auto _ : state) benchmark::DoNotOptimize(drawing.getBoundingBox(min, max));
}
BENCHMARK(boundingBox)->Apply(twoSizes<50'000>);

void filter(benchmark::State& state) {
    // Filtering changes the list, so a second round on the same drawing would have other work to
    // do than the first.
    onNewDrawings(state,
                  [](m2dDrawingC& drawing) { drawing.getItems().getAt(0).getItems().filterByClassification("A,OUT"); });
}
BENCHMARK(filter)->Apply(twoSizes<50'000>)->Iterations(3);

void convert(benchmark::State& state) {
    onNewDrawings(state, [&](m2dDrawingC& drawing) {
        // The count must equal the number of shapes, so a shape left out or counted twice aborts
        // the run.
        if (drawing.toLinesAndArcs(mBaseShapes2dC::convertUnlisted, {}) != state.range()) std::abort();
    });
}
BENCHMARK(convert)->Apply(twoSizes<50'000>);

// Half of it is one straight run and the other half a spiral.
void fitOneCurve(benchmark::State& state) {
    auto curve = metaObjectC::createNew<mBaseIntCrv2dC>();
    // For 50,000 points t runs from -250 to 249.99. The straight run climbs along x = 10 and the
    // spiral begins at (10, 0), just where it would go on; its radius grows from 10 to about 35.
    for (int64_t i = -state.range() / 2; i < state.range() / 2; ++i) {
        const double t = double(i) / 100;
        curve.appendPoint(i < 0 ? mVectorT<2>(10, t) : directionAtRadians(t) * (10 + t / 10));
    }
    for (auto _ : state) {
        // A new list for every round, or the results would pile up in it.
        auto out = metaObjectC::createNew<m2dFigurItemsC>();
        benchmark::DoNotOptimize(curve.fitLinesAndArcs(1e-5, &out));
    }
}
BENCHMARK(fitOneCurve)->Apply(twoSizes<50'000>);

// No two of them lie on one line, so all pairs are compared.
std::vector<std::array<mVectorT<2>, 2>> separateLines() {
    std::vector<std::array<mVectorT<2>, 2>> lines;
    for (int i = 0; i < 10'000; ++i) lines.push_back({mVectorT<2>(i, 0), mVectorT<2>(i + i % 7, 5)});
    return lines;
}

void mergeLines(benchmark::State& state) {
    auto drawing = metaObjectC::createNew<m2dDrawingC>();
    m2dFigurItemsC items = drawing.getItems().add().getItems();
    items.add<m2dShapeAttrC>().setInt<"SHAPETYP">(2);
    for (const auto& line : separateLines()) items.add<m2dLineC>().setEndPoints(line[0], line[1]);
    // Nothing can be merged, so the drawing stays as it is and each round meets the same lines.
    for (auto _ : state) drawing.mergeCollinearLines();
}
BENCHMARK(mergeLines)->Unit(benchmark::kMillisecond);

void compareAllPairs(benchmark::State& state) {
    const auto lines = separateLines();
    for (auto _ : state) {
        int collinear = 0;
        for (std::size_t i = 0; i < lines.size(); ++i) {
            // A unit vector across line i makes each dot product below the distance of a point
            // from that line. Both ends of line j must be within the limit. Each pair is taken
            // once, which for 10,000 lines makes 49,995,000.
            const mVectorT<2> start = lines[i][0], across = (lines[i][1] - start).setLength(1).perpendicular();
            for (std::size_t j = i + 1; j < lines.size(); ++j)
                if (std::abs((lines[j][1] - start).dot(across)) < 1e-8 &&
                    std::abs((lines[j][0] - start).dot(across)) < 1e-8)
                    ++collinear;
        }
        // Without a use of the count the compiler could drop the loops.
        benchmark::DoNotOptimize(collinear);
    }
}
BENCHMARK(compareAllPairs)->Unit(benchmark::kMillisecond);

} // namespace
