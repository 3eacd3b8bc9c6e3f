// Locations and feature vectors.

#include "tests/model/param/catalogue.h"

namespace {

m3dParamLocationC growLocation(int kind, const std::string& values) {
    return grow<m3dParamLocationC>("PLOC(TYPE(" + std::to_string(kind) + ") PLOCVALS(" + values + "))");
}

// Angles are in degrees. The matrices act on column vectors, so the factor on the right comes
// first: a point turns about x by c, then about y by b, then about z by a.
mMatrixT<4> turnZYX(double a, double b, double c) {
    return mMatrixT<4>(0, 0, 1, a) * mMatrixT<4>(0, 1, 0, b) * mMatrixT<4>(1, 0, 0, c);
}

// Starts from a shift by nothing, so the origin stays at zero. The axes are taken as given and
// need not have length 1.
mMatrixT<4> withAxes(const mVectorT<3>& x, const mVectorT<3>& y, const mVectorT<3>& z) {
    return shiftBy({}).setXAxis(x).setYAxis(y).setZAxis(z);
}

TEST(paramLocation, buildsTheMatrixOfItsKind) {
    // Kind 0 holds a position and three angles, 1 a position and a direction, 2 a position, 3 a
    // direction, 4 three angles. Missing values count as zero, and surplus ones are passed over,
    // like the last three of kind 2. Other kinds give a default matrix.
    const struct {
        int kind;
        const char* values;
        // A direction becomes the z axis with its length kept, x is a unit vector across it, and y
        // is z cross x. For 3 4 12, x is (0.8, -0.6, 0) and y is (0 + 7.2, 9.6 - 0, -1.8 - 3.2) =
        // (7.2, 9.6, -5). A direction as short as 1e-9 makes no turn.
        mMatrixT<4> matrix;
    } cases[] = {
        {0, "1 2 3 10 20 30", shiftBy({1, 2, 3}) * turnZYX(10, 20, 30)},
        {0, "1 2", shiftBy({1, 2, 0})},
        {1, "1 2 3 0 0 2", shiftBy({1, 2, 3}) * withAxes({0, -1, 0}, {2, 0, 0}, {0, 0, 2})},
        {1, "1 2 3", shiftBy({1, 2, 3})},
        {2, "1 2 3 4 5 6", shiftBy({1, 2, 3})},
        {3, "0 1 0", withAxes({0, 0, -1}, {-1, 0, 0}, {0, 1, 0})},
        {3, "1 0 0", withAxes({0, -1, 0}, {0, 0, -1}, {1, 0, 0})},
        {3, "0 3 4", withAxes({0, 0.8, -0.6}, {-5, 0, 0}, {0, 3, 4})},
        {3, "3 4 12", withAxes({0.8, -0.6, 0}, {7.2, 9.6, -5}, {3, 4, 12})},
        {3, "1e-9 0 0", shiftBy({})},
        {4, "10 20 30", turnZYX(10, 20, 30)},
        {5, "1 2 3", {}},
        {-1, "1 2 3", {}},
    };
    for (const auto& [kind, values, matrix] : cases)
        EXPECT_THAT(growLocation(kind, values).getMatrix(), isCloseTo(matrix)) << kind << ": " << values;

    mMatrixT<4> matrix;
    // With x leftmost a point turns about z first, the reverse of turnZYX.
    EXPECT_THAT(setRotationXYZ(matrix, 10, 20, 30),
                isCloseTo(mMatrixT<4>(1, 0, 0, 10) * mMatrixT<4>(0, 1, 0, 20) * mMatrixT<4>(0, 0, 1, 30)));
}

TEST(paramLocation, tellsPositionAndAnglesWithinOneTurn) {
    // Without a TYPE the location counts as position and angles. The getters bring angles into the
    // range from 0 to below 360, so -90 becomes 270. The last value must come out as 0, though
    // -1e-15 + 360 would round to a full 360.
    auto location = grow<m3dParamLocationC>("PLOC(PLOCVALS(1 2 3 -90 -20))");
    location.appendValue(-1e-15);
    EXPECT_TRUE(location.isPositionAngles());
    EXPECT_EQ(location.getValueCount(), 6);
    EXPECT_THAT(mVectorT<3>(location.getX(), location.getY(), location.getZ()), isCloseTo(mVectorT<3>(1, 2, 3)));
    EXPECT_THAT(mVectorT<3>(location.getAngleZ(), location.getAngleY(), location.getAngleX()),
                isCloseTo(mVectorT<3>(270, 340, 0)));
    EXPECT_EQ(growLocation(3, "1 2 3").getX(), 0);
}

TEST(paramLocation, keepsOfAChangeWhatItsKindCanHold) {
    const mMatrixT<4> move = shiftBy({10, 20, 30}) * turnZYX(90, 0, 0), still = shiftBy({});
    // A transform fills up missing values, while scaling adds none: "1 2" becomes six values when
    // moved and stays two when scaled. Scaling leaves angles and directions alone. Kind 5 and a
    // matrix with NAN change nothing, yet the calls still return 1.
    const struct {
        int kind;
        const char* values;
        mMatrixT<4> matrix;
        // The move turns 1 2 3 into -2 1 3 and shifts that to 8 21 33. The angle 100 becomes 190,
        // written as -170. With the middle angle at 90 only the last minus the first counts, so 10
        // 90 30 becomes 0 90 20; at -90 it is their sum, 40.
        std::vector<double> moved, scaled;
    } cases[] = {
        {0, "1 2 3 100 20 30", move, {8, 21, 33, -170, 20, 30}, {2, 4, 6, 100, 20, 30}},
        {0, "1 2", move, {8, 21, 30, 90, 0, 0}, {2, 4}},
        {1, "1 2 3 2 0 0", move, {8, 21, 33, 0, 2, 0}, {2, 4, 6, 2, 0, 0}},
        {1, "1 2 3", shiftBy({1, 1, 1}), {2, 3, 4, 0, 0, 0}, {2, 4, 6}},
        {1, "1 2 3", turnZYX(360, 0, 0), {1, 2, 3, 0, 0, 0}, {2, 4, 6}},
        {2, "1 2 3 7", move, {8, 21, 33, 7}, {2, 4, 6, 7}},
        {2, "1 2 3", shiftBy({NAN, 0, 0}), {1, 2, 3}, {2, 4, 6}},
        {3, "2 0 0", move, {0, 2, 0}, {2, 0, 0}},
        {3, "0 0 0", turnZYX(0, 90, 0), {1, 0, 0}, {0, 0, 0}},
        {4, "10 90 30", still, {0, 90, 20}, {10, 90, 30}},
        {4, "10 -90 30", still, {0, -90, 40}, {10, -90, 30}},
        {5, "1 2 3", move, {1, 2, 3}, {1, 2, 3}},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(std::to_string(each.kind) + ": " + each.values);
        // The expected values of both start from the row's own, so the copy must not share its
        // node with the original.
        m3dParamLocationC moved = growLocation(each.kind, each.values), scaled = moved;
        EXPECT_EQ(viewAs<m3dParamEntityC>(moved).transform(each.matrix), 1);
        EXPECT_THAT(moved.getValues().getValues(), testing::Pointwise(testing::DoubleNear(1e-9), each.moved));
        EXPECT_EQ(viewAs<m3dParamEntityC>(scaled).scale(2), 1);
        EXPECT_THAT(scaled.getValues().getValues(), testing::ElementsAreArray(each.scaled));
    }
}

TEST(paramFeatureVector, findsElementsAndTheirFlagsByName) {
    auto document = growCatalogue();
    m3dParamFeatureVectorC hole = document.getFeatureVectorAt(0);
    EXPECT_EQ(hole.getLongElement("turns"), 4);
    EXPECT_EQ(hole.getDoubleElement("tip"), 118);
    EXPECT_EQ(hole.getStringElement("pitch"), "fine");
    EXPECT_THAT(hole.getVector2dElement("across"), isCloseTo(mVectorT<2>(1, 0)));
    EXPECT_THAT(hole.getVector3dElement("label"), isCloseTo(mVectorT<3>(1, 2, 3)));
    EXPECT_EQ(hole.getDoubleElementName(1), "tip");
    EXPECT_EQ(hole.getLongElementName(0), "turns");
    EXPECT_TRUE(hole.isDoubleElementScaleInvariant("tip"));
    EXPECT_FALSE(hole.isDoubleElementScaleInvariant(2));
    // The flags come back as the stored number, here 2, and not as a mere yes or no.
    EXPECT_EQ(hole.isVector2dElementScaleInvariant("across"), 2);
    EXPECT_EQ(hole.isVector2dElementTranslationInvariant(0), 3);
    EXPECT_FALSE(hole.isVector2dElementRotationInvariant(1));
    EXPECT_EQ(hole.isVector3dElementScaleInvariant(1), 4);
    EXPECT_FALSE(hole.isVector3dElementTranslationInvariant("label"));
    EXPECT_FALSE(hole.isVector3dElementRotationInvariant("axis"));
    EXPECT_EQ(hole.isVector3dElementRotationInvariant("label"), 5);

    // An unknown name or a position past the end yields -1 or zeros and adds no element, so the
    // count below is still 2.
    EXPECT_EQ(hole.findDoubleElement("depth"), -1);
    EXPECT_EQ(hole.getDoubleElement("depth"), 0);
    EXPECT_THAT(hole.getVector2dElement(9), isCloseTo(mVectorT<2>()));
    EXPECT_EQ(hole.getVector2dElementCount(), 2);
    EXPECT_EQ(document.getFeatureVectorAt(1).getDoubleElementName(0), "");
}

TEST(paramFeatureVector, scalesInPlaceWhatIsNotInvariant) {
    auto document = growCatalogue();
    auto hole = viewAs<m3dParamEntityC>(document.getFeatureVectorAt(0));
    EXPECT_EQ(hole.transform(shiftBy({1, 2, 3})), 1);
    // The tip keeps its 118 and the label its 1 2 3, as both are scale invariant. The long element
    // stays 4 as well.
    EXPECT_EQ(hole.scale(2), 1);
    EXPECT_EQ(shapeOf(hole), "PFEATVEC(TYPE('hole') PLELS(4) PDELS(12 118 40) PSELS('fine') "
                             "PV2ELS(POINT(1 0) POINT(4 6)) PV3ELS(POINT3D(0 0 1) POINT3D(1 2 3) POINT3D(8 10 12)))");
}

TEST(paramFeatureVector, isDescribedElementByElement) {
    auto desc = metaObjectC::createNew<m3dParamFeatureVectorDescC>();
    desc.addLongElementDesc("n");
    desc.addDoubleElementDesc("d", 1);
    desc.addStringElementDesc("s");
    desc.addVector2dElementDesc("p", 2, 3, 4);
    desc.addVector2dElementDesc("u", 0, 0, 0);
    desc.addVector3dElementDesc("q", 5, 6, 7);
    desc.addVector3dElementDesc("v", 0, 0, 0);
    desc.setDoubleElementDescScaleInvariant(0, 0);
    desc.setVector2dElementDescScaleInvariant("u", 8);
    desc.setVector2dElementDescTranslationInvariant(1, 9);
    desc.setVector2dElementDescRotationInvariant("u", 10);
    desc.setVector3dElementDescScaleInvariant(1, 11);
    desc.setVector3dElementDescTranslationInvariant("v", 12);
    desc.setVector3dElementDescRotationInvariant(1, 13);
    // Neither this call nor the next finds a target: p is a 2D element, and 2 is past the last of
    // the two 3D ones. The expected text shows no trace of them.
    desc.setVector3dElementDescRotationInvariant("p", 1);
    desc.setVector3dElementDescRotationInvariant(2, 1);
    EXPECT_EQ(shapeOf(desc), "PFEATVECDESC(PFEATELDESCSL('n') PFEATELDESCSD(PFEATVECDDESC(NAME('d') SCALEINV(0))) "
                             "PFEATELDESCSS('s') "
                             "PFEATELDESCSV2(PFEAETVECV2DESC(NAME('p') SCALEINV(2) TRANSINV(3) ROTINV(4)) "
                             "PFEAETVECV2DESC(NAME('u') SCALEINV(8) TRANSINV(9) ROTINV(10))) "
                             "PFEATELDESCSV3(PFEAETVECV3DESC(NAME('q') SCALEINV(5) TRANSINV(6) ROTINV(7)) "
                             "PFEAETVECV3DESC(NAME('v') SCALEINV(11) TRANSINV(12) ROTINV(13))))");
}

} // namespace
