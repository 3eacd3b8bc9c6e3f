#include "model/3d/annotations/thread.h"
#include "model/3d/conversions/listConversions.h"
#include "model/3d/recognition/drillingDetection.h"
#include "tests/model/3d/fixtures.h"

namespace {

// Along the axis, then away from it.
using holeCornersC = std::vector<mVectorT<2>>;

const holeCornersC plainHole{{0, 0}, {0, 4}, {10, 4}, {10, 0}};
const holeCornersC blindHole{{0, 0}, {0, 4}, {10, 4}, {12, 0}};
const holeCornersC taperedHole{{0, 0}, {0, 4}, {10, 3}, {10, 0}};
const holeCornersC counterboredHole{{0, 0}, {0, 6}, {3, 6}, {3, 4}, {13, 4}, {13, 0}};

class holeRecognitionTestC : public partTestC {
protected:
    void detect(bool negative = false) {
        m3dHoleDescriptionS hole;
        detectDrillingsInList(hole, items, negative);
    }

    m3dFeatRotateC addTurnedHole(const holeCornersC& corners, double sense = 1) {
        sketch = addSketch(items, "Profile", "XY", obliquePlacement());
        addPolygonLoop(sketch, corners);
        addCenterLine(sketch, {2, 0}, {2 + 3 * sense, 0});
        return addRotation(items, "CUT", "Hole", "Profile");
    }

    m3dFeatExtrudeC addRoundHole(const mzComStringC& name, const mVectorT<2>& center = {5, 0}) {
        sketch = addSketch(items, name + "Sketch", "XY", makePlacement({1, 2, 3}, {0, 1, 0}, {0, 0, 1}));
        addCircleLoop(sketch, center, 3);
        return addExtrusion(items, "CUT", name, name + "Sketch", 10);
    }

    static void addThread(m3dFeatGenC& body, double diameter, const mVectorT<3>& direction) {
        auto thread = body.getAnnotationSets().child<m3dAnnotationSetThreadC>().add<m3dAnnotationThreadC>();
        auto measures = thread.getSpecificationContainer().child<m3dAnnotationCylinderThreadSpecificationC>();
        measures.setFeatureDiameter(diameter);
        measures.setAxisDirection(direction);
    }

    m3dFeatDrillingC drilling() const { return items.findChild<m3dFeatDrillingC>(); }

    m3dSketchC sketch;
};

// What may widen one end of a bore of radius 4.
struct holeMouthS {
    // From the face inwards.
    holeCornersC corners;
    double boreDepth, boreDiameter, sinkDepth, sinkAngle;
};

double coneDegrees(double radius, double length) { return std::atan2(radius, length) * 360 / std::numbers::pi; }

const holeMouthS holeMouths[] = {
    {{{0, 4}}, 0, 0, 0, 0},
    {{{0, 5}, {1, 4}}, 0, 0, 1, 90},
    {{{0, 7}, {3, 7}, {3, 4}}, 3, 14, 0, 0},
    {{{0, 6}, {2.5, 6}, {4, 4}}, 2.5, 12, 1.5, coneDegrees(2, 1.5)},
    {{{0, 8}, {2, 8}, {2, 4.5}, {4, 4}}, 2, 16, 2, coneDegrees(0.5, 2)},
};

// The sizes of a hole from x = 0 to x = 20 in an oblique sketch.
struct holeSizesS {
    holeCornersC corners() const {
        holeCornersC all{{0, 0}};
        all.insert(all.end(), start.corners.begin(), start.corners.end());
        if (sinkAngle != 0) all.emplace_back(17, 4);
        if (coneAngle != 0) all.emplace_back(20, 3);
        if (sinkAngle == 0 && coneAngle == 0)
            for (auto each = end.corners.rbegin(); each != end.corners.rend(); ++each)
                all.emplace_back(20 - each->x(), each->y());
        all.emplace_back(20, 0);
        return all;
    }

    void expectIn(m3dFeatDrillingC drilling) const {
        const mMatrixT<4> placement = obliquePlacement();
        EXPECT_THAT(drilling.getStartPoint(), isCloseTo(placement.getTranslation()));
        EXPECT_THAT(drilling.getDirection(), isCloseTo(placement.getXAxis()));
        EXPECT_TRUE(drilling.getOrientation().isParallel(placement.getZAxis()));
        const std::pair<const char*, double> fields[] = {{"DEPTH", 20},
                                                         {"DIAMETER", 8},
                                                         {"CONIC", coneAngle != 0},
                                                         {"CONEANGLE", coneAngle},
                                                         {"SINKANGLE", sinkAngle},
                                                         {"COUNTERBOREDEPTH", start.boreDepth},
                                                         {"COUNTERBOREDIAMETER", start.boreDiameter},
                                                         {"COUNTERSINKDEPTH", start.sinkDepth},
                                                         {"COUNTERSINKANGLE", start.sinkAngle},
                                                         {"ENDCOUNTERBOREDEPTH", end.boreDepth},
                                                         {"ENDCOUNTERBOREDIAMETER", end.boreDiameter},
                                                         {"ENDCOUNTERSINKDEPTH", end.sinkDepth},
                                                         {"ENDCOUNTERSINKANGLE", end.sinkAngle}};
        for (const auto& [key, size] : fields) EXPECT_NEAR(drilling.getField<double>(key), size, 1e-9) << key;
    }

    holeMouthS start, end;
    double sinkAngle = 0, coneAngle = 0;
};

TEST_F(holeRecognitionTestC, everyFormGivesItsSizesBackInEitherSense) {
    std::vector<holeSizesS> holes;
    for (const holeMouthS& start : holeMouths) {
        for (const holeMouthS& end : holeMouths) holes.push_back({start, end});
        holes.push_back({start, holeMouths[0], coneDegrees(4, 3), 0});
        holes.push_back({start, holeMouths[0], 0, coneDegrees(1, 20 - start.corners.back().x())});
    }
    for (const holeSizesS& hole : holes) {
        for (const double sense : {1, -1}) {
            SCOPED_TRACE(testing::PrintToString(hole.corners()) + (sense > 0 ? " forwards" : " backwards"));
            items.clear();
            addTurnedHole(hole.corners(), sense);
            const cylinderVectorC before = cylindersOf(items);
            detect();
            ASSERT_EQ(namesOf(items), "Drilling 1");
            EXPECT_TRUE(sameCylinders(cylindersOf(items), before));

            const bool fromOtherEnd = drilling().getDirection().dot(obliquePlacement().getXAxis()) < 0;
            EXPECT_EQ(drilling().getInverted(), fromOtherEnd == (sense > 0));
            if (fromOtherEnd && hole.sinkAngle == 0 && hole.coneAngle == 0) drilling().reverse();
            hole.expectIn(drilling());
        }
    }
}

TEST_F(holeRecognitionTestC, aProfileMayBeDrawnInPiecesAndOnEitherSide) {
    addTurnedHole({{20, -4}, {9, -4}, {0, -4}, {0, 0}, {5, 0}, {20, 0}});
    const mzComStringC loop = sketch.getLoop(0).getNode().treeText();
    detect();
    holeSizesS{holeMouths[0], holeMouths[0]}.expectIn(drilling());
    EXPECT_EQ(namesOf(drilling().getHistory()), "Profile Hole");
    EXPECT_EQ(viewAs<m3dSketchC>(drilling().getHistory().getAt(0)).getLoop(0).getNode().treeText(), loop);
}

TEST_F(holeRecognitionTestC, anExtrudedCircleIsAPlainHole) {
    addRoundHole("A").setNumber<"EXTDFTANGLE">(0);
    addRoundHole("B").setMode(m3dFeatParamFieldC::reversed);
    detect();
    ASSERT_EQ(namesOf(items), "Drilling 1 Drilling 2");
    EXPECT_THAT(shapeOf(drilling().getNode()),
                testing::StartsWith("DRILLING(NAME('Drilling 1') DEPTH(10) DIAMETER(6) STARTPOINT(1 7 3) "
                                    "DIRECTION(1 0 0) ORIENTATION(0 1 0) CONIC(0) CONEANGLE(0) COUNTERBOREDEPTH(0)"));
    EXPECT_EQ(shapeOf(drilling().getAnnotationSets().getNode()), "ANNOTATIONSETS(ANNOTATIONSETTHREAD)");
    EXPECT_THAT(viewAs<m3dFeatDrillingC>(items.getLast()).getDirection(), isCloseTo(mVectorT<3>(-1, 0, 0)));
}

TEST_F(holeRecognitionTestC, whatIsNoHoleStays) {
    const auto turned = [&](const holeCornersC& corners) { return [this, corners] { addTurnedHole(corners); }; };
    const auto shape = [&](int32_t index) { return metaObjectC(sketch.getLoop(0).getChildAt(index)); };
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"drafted", [&] { addRoundHole("A").setNumber<"EXTDFTANGLE">(0.5); }},
        {"symmetric", [&] { addRoundHole("A").setMode(m3dFeatParamFieldC::symmetric); }},
        {"depth no number", [&] { addRoundHole("A").setDepth(NAN); }},
        {"another kind", [&] { addRoundHole("A").setType("LOFT"); }},
        {"no sketch", [&] { addRoundHole("A").setUsedSketchName("Gone"); }},
        {"two circles", [&] { addRoundHole("A"), addCircleLoop(sketch, {}, 1); }},
        {"two shapes",
         [&] {
             addRoundHole("A"), addShape(sketch.getLoop(0), "LINE", {{0, 0}, {1, 1}});
         }},
        {"ellipse", [&] { addRoundHole("A"), shape(0).setKey("ELLIPSE"); }},
        {"no radius", [&] { addRoundHole("A"), shape(0).setNumber<"RAD">(0); }},
        {"not a full turn", [&] { addTurnedHole(plainHole).setAngle(359.9); }},
        {"no axis", [&] { addTurnedHole(plainHole), sketch.removeChild<m3dCenterLineC>(); }},
        {"axis of no length", [&] { addTurnedHole(plainHole, 0); }},
        {"two loops",
         [&] {
             addTurnedHole(plainHole), addCircleLoop(sketch, {5, 2}, 1);
         }},
        {"open on the axis", [&] { addTurnedHole(plainHole), sketch.getLoop(0).removeAt(3); }},
        {"open at the bottom",
         [&] {
             addTurnedHole(plainHole), viewAs<m3dLineC>(shape(2)).setEndPoints({10, 4}, {10, 2});
         }},
        {"ball end",
         [&] {
             addTurnedHole(blindHole);
             metaObjListPoint2dContainerC arc(shape(2).getNode());
             arc.setKey("ARC");
             arc.setAt(1, {11.5, 2.5});
             arc.append({12, 0});
         }},
        {"ring", turned({{0, 1}, {0, 4}, {10, 4}, {10, 1}})},
        {"waist on the axis", turned({{0, 0}, {0, 4}, {5, 0}, {10, 4}, {10, 0}})},
        {"both sides", turned({{0, 0}, {0, 4}, {10, -4}, {10, 0}})},
        {"beyond its ends", turned({{0, 0}, {0, 4}, {12, 4}, {10, 0}})},
        {"undercut", turned({{0, 0}, {0, 6}, {3, 6}, {3 - 2e-6, 4}, {13, 4}, {13, 0}})},
        {"cone", turned({{0, 0}, {0, 4}, {10, 0}})},
        {"groove", turned({{0, 0}, {0, 4}, {3, 4}, {3, 6}, {5, 6}, {5, 4}, {9, 4}, {9, 0}})},
        {"corner no number", turned({{0, 0}, {0, 4}, {10, NAN}, {10, 0}})},
        {"two threads",
         [&] {
             m3dFeatExtrudeC body = addRoundHole("A");
             for (int n = 0; n < 2; ++n) addThread(body, 6, {0, 0, 1});
         }},
        {"thread of another size",
         [&] {
             m3dFeatExtrudeC body = addRoundHole("A");
             addThread(body, 6.00001, {0, 0, 1});
         }},
    };
    for (const auto& [what, build] : cases) {
        items.clear();
        build();
        const mzComStringC before = items.getNode().treeText();
        detect();
        EXPECT_EQ(items.getNode().treeText(), before) << what;
    }
}

TEST_F(holeRecognitionTestC, aDrillingRunsTheWayOfItsThreadWhereItCan) {
    const mVectorT<3> axis = obliquePlacement().getXAxis();
    const struct {
        holeCornersC corners;
        double thread, drilling;
    } cases[] = {{counterboredHole, 1, 1}, {counterboredHole, -1, -1}, {blindHole, -1, 1}, {taperedHole, -1, 1}};
    for (const auto& each : cases) {
        items.clear();
        m3dFeatRotateC body = addTurnedHole(each.corners);
        addThread(body, 8, axis * each.thread);
        const mzComStringC thread = body.getThreadAnnotationSet().getNode().treeText();
        detect();
        EXPECT_EQ(drilling().getThreadAnnotationSet().getNode().treeText(), thread);
        EXPECT_THAT(drilling().getDirection(), isCloseTo(axis * each.drilling));
        EXPECT_EQ(drilling().getInverted(), each.drilling < 0);
        EXPECT_NEAR(drilling().getEndCounterboreDepth(), each.drilling < 0 ? 3 : 0, 1e-9);
    }
}

TEST_F(holeRecognitionTestC, cosmeticDrawingsFollowTheDrilling) {
    addRoundHole("A");
    sketch.getAnnotationSets().child<m3dAnnotationSetCosmeticDrawsC>().add<m3dAnnotationCosSketchC>();
    detect();
    drilling().transform(obliquePlacement());
    auto drawings = drilling().getAnnotationSets().findChild<m3dAnnotationSetCosmeticDrawsC>().getCosmeticSketches();
    ASSERT_EQ(drawings.size(), 1u);
    EXPECT_THAT(drawings[0].getMatrix(), isCloseTo(obliquePlacement()));
}

TEST_F(holeRecognitionTestC, theHolesOfANegativePartAddMaterial) {
    addRoundHole("A");
    addRoundHole("B").setKey("BASE");
    detect(true);
    EXPECT_EQ(namesOf(items), "ASketch A Drilling 1");
}

TEST_F(holeRecognitionTestC, sketchesPatternsAndFacesStillFindTheirFeatures) {
    for (const bool expanded : {false, true}) {
        items.clear();
        addPlane(items, "XY");
        addRoundHole("A");
        addExtrusion(items, "CUT", "A2", "ASketch", 4, m3dFeatParamFieldC::reversed);
        addRoundHole("B", {0, 9});
        addExtrusion(items, "BASE", "Pin", "BSketch", 30);
        m3dFeatPatternC row = addPattern(items, "Row", "A", {{10, 0}, {20, 0}});
        m3dFeatPatternC column = addPattern(items, "Column", "A", {{0, 30}});
        m3dSketchC onFace = addSketchOnFace(items, "OnFace", "B");
        metaObjectC original = part;
        const cylinderVectorC before = cylindersOf(expanded ? items : original.child<m3dPartItemsC>());

        detect();
        EXPECT_EQ(namesOf(items), "XY Drilling 1 Drilling 2 BSketch Drilling 3 Pin Row Column OnFace");
        for (const m3dFeatPatternC& pattern : {row, column}) {
            EXPECT_EQ(pattern.getBaseName(), "Drilling 1");
            EXPECT_FALSE(pattern.hasChild<m3dFeatAlternateHistoryC>());
        }
        EXPECT_EQ(onFace.getSketchOn().getFaceParam().getName(), "Drilling 3");
        EXPECT_TRUE(sameCylinders(cylindersOf(items), before));

        const mzComStringC once = part.getNode().treeText();
        detect();
        EXPECT_EQ(part.getNode().treeText(), once);
    }
}

// The second row repeats the cut and not the copy of the pin that has its name, whoever has looked there before.
TEST_F(holeRecognitionTestC, aPatternRepeatsAnItemBeforeACopy) {
    const std::pair<int, std::function<void()>> conversions[] = {
        {m3dFeatParamFieldC::forward, [&] { detect(); }},
        {m3dFeatParamFieldC::symmetric, [&] { EXPECT_TRUE(convertBodyFeatures(items, allBodies)); }},
    };
    for (const auto& [mode, convert] : conversions)
        for (const bool expanded : {false, true}) {
            items.clear();
            addPlane(items, "XY");
            addRoundHole("Pin");
            addPattern(items, "Row", "Pin", {{20, 0}, {40, 0}});
            addRoundHole("Pin_1", {0, 60}).setMode(mode);
            addPattern(items, "Row2", "Pin_1", {{0, 30}});
            const double start = mode == m3dFeatParamFieldC::symmetric ? -9 : 1;
            const cylinderVectorC expected{{{1, 7, 3}, {11, 7, 3}, 6},
                                           {{21, 7, 3}, {31, 7, 3}, 6},
                                           {{41, 7, 3}, {51, 7, 3}, 6},
                                           {{start, 2, 63}, {11, 2, 63}, 6},
                                           {{start, 32, 63}, {11, 32, 63}, 6}};
            EXPECT_TRUE(sameCylinders(cylindersOf(m3dPartItemsC(items.cloneNode(), true)), expected));
            if (expanded) items.findByName("Missing");
            convert();
            EXPECT_TRUE(sameCylinders(cylindersOf(items), expected));
        }
}

TEST_F(holeRecognitionTestC, aLaterRunCountsOn) {
    addRoundHole("A");
    detect();
    addRoundHole("B");
    addPattern(items, "Row", "B", {{10, 0}});
    detect();
    EXPECT_EQ(namesOf(items), "Drilling 1 Drilling 2 Row");
    EXPECT_EQ(viewAs<m3dFeatPatternC>(items.getLast()).getBaseName(), "Drilling 2");
}

TEST_F(holeRecognitionTestC, detailLevelsLeaveOutTheDrillingInstead) {
    addRoundHole("A");
    addRoundHole("B");
    addExtrusion(items, "BASE", "Pin", "BSketch", 30);
    auto coarse = addDetailLevel(items, "Coarse", {"Pin", "A", "B", "Other", "ASketch"});
    auto medium = addDetailLevel(items, "Medium", {"ASketch", "BSketch", "B", "A"});
    detect();
    EXPECT_EQ(joined(coarse.getExcludeList().getAll()), "Pin Drilling 1 Drilling 2 Other");
    EXPECT_EQ(joined(medium.getExcludeList().getAll()), "Drilling 1 BSketch Drilling 2");
}

} // namespace
