#include "model/core/lists.h"

#include "model/core/geometry/box.h"
#include "model/core/geometry/points.h"
#include "model/core/geometry/storedMatrix.h"
#include "tests/libs/KoraCadSystem/concurrently.h"
#include "tests/model/core/shapes.h"

using testing::ElementsAre, testing::IsEmpty;

namespace {

class listDocumentC : public diamondC, public metaObjListContainerC {
public:
    using diamondC::diamondC;
};

template<std::size_t N>
std::vector<double> numbersOf(const mVectorT<N>& vector) {
    return {vector.data(), vector.data() + N};
}

} // namespace

TEST(lists, answerForTheTreeAsItIsNow) {
    auto list = grow<metaObjListObjectCommonBaseTemplateC<metaObjIntC>>("R(A(1) B(2) C(3))");
    bool found = true;
    EXPECT_FALSE(list.getAt(5, &found).isValid() || found || list.getAt(-1).isValid());
    EXPECT_EQ(list.getAt(1, &found).getValue(), 2);
    EXPECT_TRUE(found);
    EXPECT_EQ(list.count(), 3);

    viewAs<metaObjectC>(list).removeChild("A");
    list.add("D") = 4;
    list.setKeyAt(0, "E");
    EXPECT_EQ(shapeOf(list), "R(E(2) C(3) D(4))");
    EXPECT_EQ(list.getKeyAt(1), "C");
    EXPECT_EQ(list.indexOf(list.getLast()), 2);
    EXPECT_EQ(list.indexOf(list.getNode()), -1);
}

TEST(lists, followTheViewToAnotherNodeWithoutAnyChange) {
    const auto tree = grow("R(A(1 2) B(3) C)");
    listDocumentC list(nodeOf(tree, "A"));
    EXPECT_EQ(list.count(), 2);
    list.attach(nodeOf(tree, "B"));
    EXPECT_EQ(list.count(), 1);
    EXPECT_EQ(listDocumentC(list).count(), 1);
    list = listDocumentC(nodeOf(tree, "C"));
    EXPECT_FALSE(list.getLast());
    EXPECT_EQ((list = {}).count(), 0);
}

TEST(lists, aKeyedOneSeesOnlyTheKeyThatItIsAskedFor) {
    auto list = grow<metaObjKeyContainerC>("R(X K(1) Y K(2) X(3))");
    EXPECT_EQ(shapeOf(list.getAtByKey(1, "K")), "K(2)");
    EXPECT_EQ(shapeOf(list.getAtByKey(1, "X")), "X(3)");
    EXPECT_EQ(list.countByKey("Y"), 1);
    EXPECT_EQ(list.indexOfByKey("K", list.getLastByKey("K")), 1);
    EXPECT_EQ(list.indexOfByKey("K", list.getFirstByKey("Y")), -1);
    metaNodeListC all{list.getNode()};
    EXPECT_EQ(list.getAllByKey("K", all), 2);
    EXPECT_THAT(all, ElementsAre(list.getChildAt(1), list.getChildAt(3)));

    list.ensureCountByKey("Y", 3);
    list.ensureCountByKey("Y", 2);
    EXPECT_FALSE(list.getOrCreateAtByKey(-1, "Z"));
    EXPECT_EQ(shapeOf(list), "R(X K(1) Y K(2) X(3) Y Y)");
    EXPECT_EQ(list.removeAllByKey("Y"), 3);
    EXPECT_TRUE(list.removeAtByKey(1, "K"));
    EXPECT_EQ(shapeOf(list), "R(X K(1) X(3))");
}

TEST(lists, oneContainerServesSeveralThreads) {
    auto list = grow<metaObjListValContainerT<int32_t>>("R");
    for (int32_t i = 0; i < 100; ++i) list.append(i);
    concurrently(4, [&] {
        // Another tree changes meanwhile, which drops the cache too.
        auto own = grow("OWN");
        for (int32_t i = 0; i < list.count(); ++i) {
            own.setInt<"I">(i);
            EXPECT_EQ(list.getAt(i), i);
        }
    });
}

TEST(lists, ofTexts) {
    auto list = grow<metaObjListStrContainerC>("R('old')");
    list.setAll({"a", "b"});
    list.ensureCount(4, "c");
    list.ensureCount(1, "d");
    bool found = true;
    list.setAt(4, "e", &found);
    EXPECT_FALSE(found);
    list.setAt(0, "f");
    EXPECT_THAT(list.getAll(), ElementsAre("f", "b", "c", "c"));
    EXPECT_EQ(list.getAt(4), "");
    EXPECT_EQ(list.indexOf("c"), 2);
    EXPECT_EQ(list.indexOf("a"), -1);
}

TEST(lists, ofNumbersKeepTheirNodesWhileTheLengthStays) {
    auto list = grow<metaObjListValContainerT<double>>("R(7 8)");
    const metaTreePtrT first = list.getFirst();
    const double values[] = {1, 2, 3};
    list.setValues(values, 2);
    list.appendValues(values + 1, 2);
    list.scaleValues(1.5);
    EXPECT_THAT(list.getValues(), ElementsAre(1.5, 3, 3, 4.5));
    EXPECT_THAT(viewAs<metaObjListValContainerT<int32_t>>(list).getValues(), ElementsAre(1, 3, 3, 4));
    EXPECT_EQ(list.getFirst(), first);

    list.setValues(values, 3);
    EXPECT_EQ(shapeOf(list), "R(1 2 3)");
    EXPECT_EQ(shapeOf(first), "none");
    list.setValues(values, 0);
    EXPECT_THAT(list.getValues(), IsEmpty());
}

TEST(points, ofAnotherShapeReadAsZeroAndAreMendedByWriting) {
    mMatrixT<4> shift;
    shift.setIdentity();
    shift.setTranslation({10, 20, 30});
    for (const char* shape : {"P", "P(1 2)", "P(1 2 3 4)", "P(1 2 'x')"}) {
        auto point = grow<mObjPoint3dC>(shape);
        bool found = true;
        EXPECT_THAT(numbersOf(point.getVector(&found)), ElementsAre(0, 0, 0)) << shape;
        EXPECT_FALSE(found);
        EXPECT_EQ(shapeOf(point.transform(shift).scale(2).transform(shift)), "P(30 60 90)") << shape;
    }
}

TEST(points, a2dListCreatesWhatIsAskedForAndA3dListDoesNot) {
    auto flat = grow<metaObjListPoint2dContainerC>("R(POINT(1 2) TEXT)");
    flat.getAt(2).set({3, 4});
    EXPECT_EQ(shapeOf(flat), "R(POINT(1 2) TEXT POINT POINT(3 4))");
    EXPECT_THAT(numbersOf(flat.getLast().getVector()), ElementsAre(3, 4));

    const auto spatial = viewAs<metaObjListPoint3dContainerC>(flat);
    EXPECT_FALSE(spatial.getAt(0).isValid() || spatial.getLast().isValid() || isPoint3dNode(flat.getLast()));
}

TEST(points, aListChangesItsPointsAndNothingElse) {
    auto flat = grow<metaObjListPoint2dContainerC>("R(POINT(1 2) TEXT(5) POINT(1 2 3))");
    flat.append({3, 4});
    flat.setAt(0, {2, 1});
    flat.setAt(3, {9, 9});
    EXPECT_FALSE(flat.getExistingAt(3).isValid());
    flat.scale(2);
    flat.transform(mMatrixT<3>().setIdentity().setTranslation({10, 0}));
    EXPECT_EQ(shapeOf(flat), "R(POINT(14 2) TEXT(5) POINT(10 0) POINT(16 8))");

    auto spatial = grow<mObjPoints3dC>("R(VEC3D(0 0 1))");
    const double xyz[] = {1, 2, 3, 4, 5, 6};
    spatial.appendPoints(xyz, 2).appendPoints(nullptr, 2).appendPoints(spatial.getPoints());
    spatial.setAt(1, {0, 0, 0});
    spatial.transform(mMatrixT<4>().setIdentity().setTranslation({1, 0, 0}));
    EXPECT_EQ(shapeOf(spatial), "R(VEC3D(0 0 1) POINT3D(2 2 3) POINT3D(1 0 0) POINT3D(2 2 3) POINT3D(5 5 6))");
}

TEST(points, aDirectionTurnsButDoesNotMove) {
    auto direction = grow<mObjVec3dC>("VEC3D(0 0 1)");
    direction.transform(mMatrixT<4>().setIdentity().setZAxis({0, 2, 0}).setTranslation({5, 0, 0}));
    EXPECT_EQ(shapeOf(direction), "VEC3D(0 2 0)");
}

TEST(storedMatrix, scalesItsTranslationAndReadsAnotherShapeAsTheIdentity) {
    auto matrix = grow<mObjMatrix4x4C>("MAT(1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16)");
    matrix.scale(2);
    EXPECT_EQ(shapeOf(matrix), "MAT(1 2 3 4 5 6 7 8 9 10 11 12 26 28 30 16)");

    matrix.removeAt(0);
    bool found = true;
    EXPECT_TRUE(matrix.toMatrix4x4(&found).isEqual(mMatrixT<4>().setIdentity(), 0));
    EXPECT_FALSE(found);
}

TEST(box, stillEnclosesAllCornersWhenItIsTurned) {
    const mBoxT<3> turned = mBoxT<3>{{-1, -1, 0}, {1, 1, 2}}.transformed(mMatrixT<4>(0, 0, 1, 45));
    EXPECT_TRUE(turned.low.isEqual({-std::sqrt(2), -std::sqrt(2), 0}, 1e-12));
    EXPECT_TRUE(turned.high.isEqual({std::sqrt(2), std::sqrt(2), 2}, 1e-12));
}
