/*
 * Checks assemblies of meshes, whose members hold a matrix and the position of a document in a
 * pool, so that several members can share one document. Scaling, moving and changing the unit go
 * from a list of representations through the assembly to its members and documents, and differ in
 * what they touch. Further tests cover boxes, deep nesting, the placing of documents in the pool
 * and the content of a representation.
 */
#include "tests/model/mesh/meshes.h"

namespace {

const std::string meshCube = "MESHPART(MESH3DPKS(POINT3D(1 1 1)) MESHSIZE(MINPK(0 0 0) MAXPK(1 1 1)))";

mMeshMemberC place(mMeshAsmC& assembly, const std::string& shape, const mMatrixT<4>& matrix) {
    mMeshMemberC member = assembly.getMembers().add();
    member.setDocument(grow(shape).getNode(), true);
    member.setMatrix(matrix);
    return member;
}

std::string firstPointOf(metaTreePtrT part) { return shapeOf(nodeOf(metaObjectC(part), "POINT3D")); }

// A list of representations whose mesh places a nested assembly of a unit of its own with a cube, then a cube of twice
// the unit in two places. A last cube in the pool has no member.
class meshAssembly : public testing::Test {
protected:
    meshAssembly() {
        turned_.getExplosionMatrix().set(shiftBy({0, 0, 8}));
        twice_.getDocument().getPreferences().setUnitBase(2);
        nested_.getPreferences().setUnitBase(3);
        top_.getMembers().add().setPoolId(twice_.getPoolId());
        top_.getDocumentPool().add(grow(meshCube).getNode(), true);
        // The nested box must be ready first, as the outer one is built from it.
        nested_.updateSize();
        top_.updateSize();
    }

    // The views depend on each other in the order of declaration. Placing in this order puts the
    // nested assembly at pool position 0 and the cube of twice_ at 1; the constructor adds the
    // unused cube at 2.
    mGeomRepresentationsC list_ = grow<mGeomRepresentationsC>("GEOMREPS(ALTFMTREP MESHREPCONTENT(MESHASM))");
    mMeshAsmC top_ = viewAs<mMeshAsmC>(list_.findByContentKey("MESHASM").getContent());
    mMeshMemberC turned_ = place(top_, "MESHASM", quarterTurnAndShift());
    mMeshAsmC nested_ = viewAs<mMeshAsmC>(turned_.getDocument());
    mMeshMemberC inner_ = place(nested_, meshCube, shiftBy({4, 0, 0}));
    mMeshMemberC twice_ = place(top_, meshCube, shiftBy({0, -2, 0}));
};

TEST_F(meshAssembly, scalesItsPlacementsAndItsWholePool) {
    list_.scaleAll(2);
    EXPECT_TRUE(turned_.getMatrix().isEqual(quarterTurnAndShift().setTranslation({20, 0, 0}), 0));
    EXPECT_TRUE(turned_.getExplosionMatrix().toMatrix4x4().isEqual(shiftBy({0, 0, 16}), 0));
    EXPECT_TRUE(inner_.getMatrix().isEqual(shiftBy({8, 0, 0}), 0));
    // The shared cube is scaled once, to 2 and not 4, and the cube without a member is scaled too.
    for (const metaTreePtrT part :
         {inner_.getDocument().getNode(), twice_.getDocument().getNode(), top_.getDocumentPool().getLast()})
        EXPECT_EQ(firstPointOf(part), "POINT3D(2 2 2)");
    // Before scaling the box runs from (0, -2, 0) to (10, 5, 1): the nested cube at x 4 to 5 is
    // turned to x 9 to 10 and y 4 to 5. The explosion shift of 8 does not count.
    EXPECT_EQ(shapeOf(top_.getSize()), "MESHSIZE(MINPK(0 -4 0) MAXPK(20 10 2))");
}

TEST_F(meshAssembly, movesOnlyItsPlacementsAndItsBox) {
    const std::string pool = shapeOf(top_.getDocumentPool());
    list_.transformAll(quarterTurnAndShift());
    // The move is applied after the member's own matrix: (1, 0, 0) shifts to (1, -2, 0), turns to
    // (2, 1, 0) and moves by 10 to (12, 1, 0).
    EXPECT_TRUE((twice_.getMatrix() * mVectorT<3>(1, 0, 0)).isEqual({12, 1, 0}, 0));
    EXPECT_TRUE(top_.getMembers().getLast().getMatrix().isEqual(quarterTurnAndShift(), 0));
    EXPECT_TRUE(turned_.getExplosionMatrix().toMatrix4x4().isEqual(shiftBy({0, 0, 8}), 0));
    EXPECT_EQ(shapeOf(top_.getDocumentPool()), pool);
    EXPECT_EQ(shapeOf(top_.getSize()), "MESHSIZE(MINPK(5 0 0) MAXPK(12 10 1))");
}

TEST_F(meshAssembly, passesAUnitOnToTheDocumentsOfItsMembersWhenAsked) {
    const std::string pool = shapeOf(top_.getDocumentPool());
    list_.setUnitBaseAll(4, false);
    EXPECT_EQ(shapeOf(top_.getDocumentPool()), pool);

    list_.setUnitBaseAll(4, true);
    // Lengths change by their own old unit over 4: the outer shift from 1, the nested shift from 3
    // (4 * 3 / 4 = 3), the shared cube from 2. The spare cube stays, since the unit reaches
    // documents through members, unlike scaling.
    EXPECT_TRUE(twice_.getMatrix().isEqual(shiftBy({0, -0.5, 0}), 0));
    EXPECT_TRUE(inner_.getMatrix().isEqual(shiftBy({3, 0, 0}), 0));
    EXPECT_EQ(firstPointOf(inner_.getDocument().getNode()), "POINT3D(0.25 0.25 0.25)");
    EXPECT_EQ(firstPointOf(twice_.getDocument().getNode()), "POINT3D(0.5 0.5 0.5)");
    EXPECT_EQ(shapeOf(top_.getDocumentPool().getLast()), meshCube);
    EXPECT_EQ(nested_.getPreferences().getUnitBase(), 4);
}

TEST(meshAssemblies, endWhenEveryLevelPlacesTheNextTwice) {
    const std::string level = "MESHASM(MESHMEMS(MESHMEM MESHMEM))";
    auto top = grow<mMeshAsmC>(level);
    auto deepest = viewAs<mMeshAsmC>(top);
    // Two placements on each of 64 levels make 2^64 paths to the bottom, so the call ends in
    // reasonable time only if it does not follow every path.
    for (int depth = 0; depth < 64; ++depth)
        deepest.attach(deepest.getDocumentPool().append(grow(level).getNode(), true));
    top.setUnitBase(1, true);
    EXPECT_EQ(shapeOf(deepest.getPreferences()), "MESHASMPREFS(UNITBASE(1))");
}

TEST(meshAssemblies, areScaledAndConvertedAtAnyDepth) {
    const metaTreePtrT cube = grow(meshCube).cloneNode();
    metaTreePtrT top = cube;
    for (int depth = 0; depth < 20'000; ++depth) {
        auto outer = metaObjectC::createNew<mMeshAsmC>(false);
        // With false the node itself is placed, so cube is still the bottom of the tree at the
        // end: 1 * 6 / 2 = 3.
        outer.getMembers().add().setDocument(top, false);
        top = outer.getNode();
    }
    mMeshDocC document(top, true);
    document.scale(6);
    document.setUnitBase(2, true);
    EXPECT_EQ(firstPointOf(cube), "POINT3D(3 3 3)");
}

TEST(meshAssemblies, encloseTheMembersThatHaveABox) {
    auto assembly = grow<mMeshAsmC>("MESHASM(MESHSIZE(MINPK(7 7 7) MAXPK(8 8 8)))");
    place(assembly, "MESHPART", shiftBy({50, 0, 0}));
    for (const int32_t outside : {-1, 9}) place(assembly, "MESHPART", shiftBy({0, 50, 0})).setPoolId(outside);
    assembly.updateSize();
    EXPECT_EQ(shapeOf(assembly.getSize()), "MESHSIZE");

    place(assembly, meshCube, diagonalTurn().setTranslation({2e10, 0, 5}));
    assembly.updateSize();
    // Near 2e10 neighbouring float values are 2048 apart, so a bound of 1 to either side needs
    // double precision.
    EXPECT_TRUE(assembly.getSize().getMin().isEqual({2e10 - 1, 0, 5}, 0));
    EXPECT_TRUE(assembly.getSize().getMax().isEqual({2e10 + 1, 2, 6}, 0));
}

TEST_F(meshAssembly, keepsEveryDocumentAtItsPosition) {
    const std::string before = shapeOf(top_);
    // No document at all, and the assembly itself, which would then contain itself, are both
    // ignored.
    turned_.setDocument({}, false);
    turned_.setDocument(top_.getNode(), false);
    EXPECT_EQ(shapeOf(top_), before);
    EXPECT_EQ(mMeshDocPoolC().add(nested_.getNode(), false), -1);

    // The nested assembly is already in the pool and is used at position 0. The cube at 1 must
    // stay, as the last member still uses it.
    twice_.setDocument(nested_.getNode(), false);
    EXPECT_EQ(twice_.getPoolId(), 0);
    EXPECT_TRUE(turned_.isAssembly() && top_.getMembers().getLast().isPart());

    twice_.setDocument(nested_.getNode(), true);
    EXPECT_EQ(twice_.getPoolId(), 3);

    // This cube belongs to the pool of nested_, so both places must have it afterwards; the loose
    // node below has no parent and is used itself.
    twice_.setDocument(inner_.getDocument().getNode(), false);
    EXPECT_EQ(shapeOf(twice_.getDocument()), meshCube);
    EXPECT_EQ(shapeOf(inner_.getDocument()), meshCube);

    const metaTreePtrT loose = createKeyedNode("MESHPART");
    twice_.setDocument(loose, false);
    EXPECT_EQ(twice_.getDocument().getNode(), loose);
}

TEST(meshRepresentation, replacesItsContent) {
    auto representation = grow<mMeshGeomRepContentC>("MESHREPCONTENT(MESHASM OTHER MESHPART(A))");
    EXPECT_EQ(shapeOf(representation.getContent()), "MESHPART(A)");
    representation.setContent(viewAs<mMeshDocC>(representation.getContent()));
    representation.setContent({});
    EXPECT_EQ(shapeOf(representation), "MESHREPCONTENT(OTHER MESHPART(A))");

    auto assembly = grow<mMeshAsmC>("MESHASM(MESHDOCPOOL(MESHPART(B)))");
    representation.setContent(assembly);
    EXPECT_EQ(shapeOf(representation), "MESHREPCONTENT(OTHER MESHASM(MESHDOCPOOL(MESHPART(B))))");
    EXPECT_FALSE(assembly.getParent());

    // Both nodes are looked up before the first pass. The first lies inside the content being
    // replaced, so it has to outlast that content.
    for (const metaTreePtrT pooled : {nodeOf(representation, "MESHPART"), nodeOf(assembly, "MESHPART")}) {
        representation.setContent(mMeshDocC(pooled));
        EXPECT_EQ(shapeOf(representation), "MESHREPCONTENT(OTHER MESHPART(B))");
    }
    EXPECT_EQ(assembly.getDocumentPool().count(), 1);

    representation.setContent(grow<mMeshDocC>("DRAWING"));
    EXPECT_EQ(representation.getContentKey(), "MESHPART");
}

} // namespace
