// Moving a large mesh beside the plain ways of doing it; assemblies and normals for n and for twice as many.

#include "bench/scaling.h"
#include "model/mesh/assembly.h"
#include "model/mesh/part.h"

namespace {

// Shared by the three ways of moving a mesh, so that their times can be compared directly.
constexpr int32_t manyPoints = 1'000'000;
const mMatrixT<4> turn(1, 2, 3, 30);

// A strip: any three in a row make a triangle.
mVectorT<3> stripPoint(int32_t index) { return {double(index), double(index % 2), 0}; }

mMeshPartC strip(int32_t count) {
    auto part = metaObjectC::createNew<mMeshPartC>();
    mMeshPartPointsC points = part.getPoints();
    // The points zigzag between y = 0 and y = 1: (0, 0), (1, 1), (2, 0), (3, 1) and so on.
    for (int32_t i = 0; i < count; ++i) points.append(stripPoint(i));
    return part;
}

void transformMesh(benchmark::State& state) {
    auto part = viewAs<mMeshDocC>(strip(manyPoints));
    // The same part is turned again and again, each round starting from the result of the one
    // before.
    for (auto _ : state) part.transform(turn);
}
BENCHMARK(transformMesh)->Unit(benchmark::kMillisecond);

void transformBareNodes(benchmark::State& state) {
    mMeshPartC part = strip(manyPoints);
    for (auto _ : state) {
        // Goes through the tree by hand and takes the first three children of a point as x, y and
        // z, so it depends on their order.
        for (metaTreePtrT point = part.getPoints().getNode().firstChild(); point; point = point.nextSibling()) {
            const metaTreePtrT x = point.firstChild(), y = x.nextSibling(), z = y.nextSibling();
            // All three numbers are read before one is written, because each coordinate of the
            // image depends on all of them.
            const mVectorT<3> image = turn * mVectorT<3>(x.getDouble(), y.getDouble(), z.getDouble());
            x.setDouble(image.x());
            y.setDouble(image.y());
            z.setDouble(image.z());
        }
    }
}
BENCHMARK(transformBareNodes)->Unit(benchmark::kMillisecond);

void transformPlainArray(benchmark::State& state) {
    // The coordinates lie side by side here, without nodes, which shows what the arithmetic alone
    // costs.
    std::vector<mVectorT<3>> points;
    for (int32_t i = 0; i < manyPoints; ++i) points.push_back(stripPoint(i));
    for (auto _ : state) {
        for (mVectorT<3>& point : points) point = turn * point;
        benchmark::DoNotOptimize(points.data());
    }
}
BENCHMARK(transformPlainArray)->Unit(benchmark::kMillisecond);

// Every member has a document of its own.
mMeshAsmC assemblyOf(int64_t count) {
    auto assembly = metaObjectC::createNew<mMeshAsmC>();
    mMeshPartC part = strip(3);
    // The box fits the three points of the strip, (0, 0), (1, 1) and (2, 0).
    part.getSize().setBox(mBoxT<3>{{0, 0, 0}, {2, 1, 0}});
    for (int32_t i = 0; i < count; ++i) {
        assembly.getDocumentPool().append(part.getNode(), true);
        mMeshMemberC member = assembly.getMembers().add();
        // Document and member are added in the same round, so the member's number i is the place
        // of its document in the pool, counted from 0.
        member.setPoolId(i);
        member.setMatrix(turn);
    }
    return assembly;
}

void updateSize(benchmark::State& state) {
    mMeshAsmC assembly = assemblyOf(state.range());
    for (auto _ : state) assembly.updateSize();
}
BENCHMARK(updateSize)->Apply(twoSizes<10'000>);

void setUnitBase(benchmark::State& state) {
    mMeshAsmC assembly = assemblyOf(state.range());
    // Sets a known unit before the timing starts. The rounds then go to 1, to 25.4 and back, so
    // each has a real change to make and the sizes don't drift.
    assembly.setUnitBase(25.4, true);
    for (auto _ : state) assembly.setUnitBase(assembly.getPreferences().getUnitBase() == 1 ? 25.4 : 1, true);
}
BENCHMARK(setUnitBase)->Apply(twoSizes<10'000>);

void patchNormals(benchmark::State& state) {
    const auto count = int32_t(state.range());
    // Triangle i uses the points i to i + 2, so n triangles need n + 2 points.
    mMeshPartC part = strip(count + 2);
    for (int32_t i = 0; i < count; ++i) {
        const int32_t corners[] = {i, i + 1, i + 2};
        mMeshPatchC patch = part.getPatches().add();
        patch.getPointNumbers().appendValues(corners, 3);
        // The patch refers to normal i, which is appended just below. Both lists must grow in
        // step, one entry a round.
        patch.getNormalNumbers().append(i);
        part.getNormals().append({0, 0, 1});
    }
    for (auto _ : state) {
        const mMeshPartPointsC points = part.getPoints();
        const mMeshPartNormalsC normals = part.getNormals();
        part.getPatches().forEach([&](mMeshPatchC& patch) {
            // Corners 0, 1 and 2 run clockwise, so a normal worked out from them by the right-hand
            // rule would have z = -1. The test thus holds for every patch only if the stored
            // normals are used.
            if (patch.getNormal(points, normals).z() != 1) std::abort();
        });
    }
}
BENCHMARK(patchNormals)->Apply(twoSizes<100'000>);

} // namespace
