#include "model/3d/recognition/patternGeometry.h"

#include "model/2d/shapes/polar.h"
#include "tests/model/3d/fixtures.h"

namespace {

using instancePointsC = std::vector<mVectorT<2>>;

class anyArrangementC : public featPatternGeomDetectionBaseC {
public:
    using featPatternGeomDetectionBaseC::featPatternGeomDetectionBaseC;

    void prepare() override { angularTolerance = 0.01; }
    bool detect() override {
        prepare();
        return detectCircularPattern() || detectGridPattern();
    }

    std::vector<int32_t> indices() const {
        indexListC list;
        EXPECT_TRUE(isCircular ? getCircularIndices(list) : getGridIndices(list));
        return {list.begin(), list.end()};
    }
};

class patternGeometryTestC : public partTestC {
protected:
    // The first point is the base's, and is an instance as well.
    anyArrangementC detectorOf(const instancePointsC& points, bool withBasePoint = true, bool turned = false) {
        m3dFeatPatternC pattern = addPattern(items, "Pattern", "Base", points, obliquePlacement());
        pattern.getPatternBaseFeat().setPoint(obliquePlacement().transformPoint2d(points[0]));
        if (turned) pattern.getPatternSketch().getRotCenterPoint().set({});
        return {pattern, withBasePoint};
    }

    static mVectorT<2> towards(double degrees) { return directionAtRadians(degreesToRadians(degrees)); }
    static instancePointsC onCircle(double step, const std::vector<int32_t>& positions) {
        instancePointsC points;
        for (const int32_t n : positions) points.push_back(mVectorT<2>(3, -2) + towards(20 + n * step) * 9);
        return points;
    }
};

TEST_F(patternGeometryTestC, aCircleGivesItsStepBack) {
    const struct {
        double step;
        std::vector<int32_t> positions;
        bool complete;
    } cases[] = {{90, {0, 1, 2, 3}, true}, {120, {0, 1, 2}, true}, {360. / 7, {0, 1, 2, 3, 4, 5, 6}, true},
                 {60, {0, 1, 3}, false},   {-25, {0, 1, 2}, true}, {17.3, {0, 2, 5, 6}, false}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.step);
        anyArrangementC found = detectorOf(onCircle(each.step, each.positions));
        ASSERT_TRUE(found.detect() && found.isCircular);
        EXPECT_THAT(found.centre, isCloseTo(mVectorT<2>(3, -2)));
        EXPECT_NEAR(found.radius, 9, 1e-9);
        EXPECT_NEAR(found.counterClockwise ? found.angularStep : -found.angularStep, each.step, 1e-7);
        EXPECT_EQ(found.indices(), each.positions);
        EXPECT_EQ(found.isCompleteCircularPattern(), each.complete);
        EXPECT_EQ(found.getCircularPositionCount(), each.positions.back() + 1);
    }
}

TEST_F(patternGeometryTestC, withoutItsBasePointACircleHasNoIndices) {
    instancePointsC points = onCircle(30, {0, 1, 2});
    points.emplace_back(0, 0);
    anyArrangementC found = detectorOf(points, false);
    EXPECT_TRUE(found.detect());
    anyArrangementC::indexListC indices{0, 1};
    EXPECT_TRUE(found.isCompleteCircularPattern(&indices));
    EXPECT_FALSE(found.getCircularIndices(indices));
    EXPECT_TRUE(indices.empty());
    EXPECT_FALSE(found.isCompleteCircularPattern());
    EXPECT_EQ(found.getCircularPositionCount(), 0);
}

TEST_F(patternGeometryTestC, aGridGivesItsSpacingsBack) {
    const struct {
        double degrees1, degrees2, spacing1, spacing2;
        int32_t count1, count2;
        std::vector<int32_t> positions;
    } cases[] = {{0, 90, 10, 5, 3, 2, {0, 1, 2, 3, 4, 5}},
                 {33.3, 100.1, 0.7, 12, 4, 3, {0, 2, 3, 4, 5, 11}},
                 {40, 310, 2, 3, 3, 2, {0, 1, 2, 3, 4, 5}},
                 {200.5, 290.5, 10, 0, 4, 1, {0, 1, 2, 3}}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.degrees1);
        instancePointsC points;
        for (const int32_t n : each.positions) {
            const std::div_t place = std::div(n, each.count1);
            points.push_back(mVectorT<2>(4, 1) + towards(each.degrees1) * each.spacing1 * place.rem +
                             towards(each.degrees2) * each.spacing2 * place.quot);
        }
        anyArrangementC found = detectorOf(points);
        ASSERT_TRUE(found.detectGridPattern());
        EXPECT_THAT(found.direction1, isCloseTo(towards(each.degrees1)));
        EXPECT_THAT(found.direction2, isCloseTo(towards(each.degrees2)));
        EXPECT_NEAR(found.spacing1, each.spacing1, 1e-7);
        EXPECT_NEAR(found.spacing2, each.spacing2, 1e-7);
        EXPECT_EQ(std::pair(found.count1, found.count2), std::pair(each.count1, each.count2));
        EXPECT_EQ(found.indices(), each.positions);
        EXPECT_EQ(found.isCompleteGridPattern(), std::ssize(points) == each.count1 * each.count2);
    }
}

TEST_F(patternGeometryTestC, aRowMayDipJustBelowTheXAxis) {
    anyArrangementC found = detectorOf({{0, 0}, {10, 0}, {20, -1e-9}, {30, 0}});
    ASSERT_TRUE(found.detectGridPattern());
    EXPECT_NEAR(found.spacing1, 10, 1e-7);
    EXPECT_EQ(std::pair(found.count1, found.count2), std::pair(4, 1));
}

TEST_F(patternGeometryTestC, irregularPointsAreNeitherCircleNorGrid) {
    instancePointsC offTheCircle = onCircle(72, {0, 1, 2, 3, 4});
    offTheCircle[1].x() += 1e-4;
    const std::pair<const char*, instancePointsC> cases[] = {
        {"only the base", {{1, 1}}},
        {"off the circle", offTheCircle},
        {"too fine a step", onCircle(0.007, {0, 10000, 20001, 30000, 40000})},
        {"base within its row", {{0, 0}, {-10, 0}, {10, 0}}},
        {"too fine a grid", {{0, 0}, {1, 0}, {50, 0}}},
        {"no number", {{0, 0}, {1, 0}, {NAN, 1}, {0, 1}}},
        {"huge", {{0, 0}, {1e-5, 0}, {1e150, 0}}},
    };
    for (const auto& [what, points] : cases) {
        anyArrangementC found = detectorOf(points);
        EXPECT_FALSE(found.detect()) << what;
        EXPECT_FALSE(found.isCompleteCircularPattern() || found.isCompleteGridPattern()) << what;
    }
    const instancePointsC row{{1, 0}, {2, 0}, {3, 0}};
    EXPECT_TRUE(detectorOf(row).detect());
    EXPECT_FALSE(detectorOf(row, false).detect());
    EXPECT_FALSE(detectorOf(row, true, true).detect());
}

TEST(commonDivisors, areFoundWithinTheToleranceAndTheSearchEnds) {
    EXPECT_NEAR(gcdRealOfArray({30, 90, 150}), 30, 1e-9);
    EXPECT_NEAR(gcdRealOfArray({0, 0.5, 0.75}), 0.25, 1e-9);
    EXPECT_EQ(gcdRealOfArray({0, 1e-8, -4}), 0);
    EXPECT_EQ(gcdReal(0, 3) + gcdReal(4, 0), 7);
    EXPECT_EQ(gcdReal(1, 1e-6), 1e-6);
    EXPECT_EQ(gcdReal(HUGE_VAL, 2), 2);
    EXPECT_EQ(fmodSnapped(0.3, 0.1), 0);
}

} // namespace
