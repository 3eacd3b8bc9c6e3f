/*
 * Checks how a pattern repeats a body, a drilling or a sweep on the points of its sketch, and how
 * features are found and renamed around it. A pattern names its base and builds the copies into
 * its own history when they are first needed; they stay there until the expansion is dropped or
 * the pattern is exploded into the list. The fixture supplies one pin as the base, and the tests
 * compare the copies' names, supporting planes and cylinders. The later tests do the same for an
 * index of names that has to agree with the list while it is edited.
 */
#include "model/3d/features/featureNames.h"
#include "model/3d/features/patternExpansion.h"
#include "tests/model/3d/fixtures.h"

namespace {

// A pin of diameter 2 and height 5 on the origin.
class patternTestC : public partTestC {
protected:
    patternTestC() {
        addPlane(items, "XY");
        addCircleLoop(addSketch(items, "Sk", "XY"), {}, 1);
        addExtrusion(items, "CUT", "Ext", "Sk", 5);
    }

    static m3dCylinderInfoS pinAt(double x, double y) { return {{x, y, 0}, {x, y, 5}, 2}; }
    // Looks for the stored child without asking for the history, since getAlternateHistory() would
    // build the very expansion that is being tested for.
    static bool isExpanded(const m3dFeatGenC& pattern) { return pattern.hasChild<"HISTORY">(); }
    static std::string supportOf(const m3dFeatGenC& sketch) {
        return viewAs<m3dSketchC>(sketch).getSketchOn().getPlaneName().toStdString();
    }

    // X is the part's X and Y is the part's Z, so a pattern point (a, b) lies at (a, 0, b) and
    // copies can be stacked in height.
    const mMatrixT<4> upright = makePlacement({}, {1, 0, 0}, {0, 0, 1});
};

TEST_F(patternTestC, placesEachCopyOnItsPointAndTurnsItAboutTheCentre) {
    // Without a centre the copy is just moved. With one it turns by the angle between base point
    // and pattern point: from (3, 3) to (5, 1) about (3, 1) is -90 degrees, so X becomes (0, -1,
    // 0). A point 1e-5 from the centre gives no direction and no turn. A base point on the centre
    // counts as lying along X, so (1, -7) turns the copy by 180 degrees.
    const struct {
        mVectorT<3> reference;
        std::optional<mVectorT<2>> center;
        mVectorT<2> point;
        mVectorT<3> xAxis;
    } cases[] = {
        {{1, 0, 0}, {}, {0, 1}, {1, 0, 0}},          {{1, 0, 0}, {{0, 0}}, {0, 1}, {0, 1, 0}},
        {{3, 3, 7}, {{3, 1}}, {5, 1}, {0, -1, 0}},   {{1, 0, 0}, {{0, 0}}, {4, 0}, {1, 0, 0}},
        {{1, 0, 0}, {{0, 0}}, {0, 1e-5}, {1, 0, 0}}, {{3, -7, 0}, {{3, -7}}, {1, -7}, {-1, 0, 0}},
    };
    for (const mMatrixT<4>& frame : {makePlacement({}), obliquePlacement()})
        for (const auto& each : cases) {
            m3dFeatPatternC pattern = addPattern(items, "Pat", "Ext", {}, frame);
            pattern.getPatternBaseFeat().setPoint(frame * each.reference);
            if (each.center) pattern.getPatternSketch().getRotCenterPoint().set(*each.center);
            const mMatrixT<4> motion = computeInstancePlacement(pattern, each.point);
            // The base point lands on the pattern point itself, so a height such as 7 above the
            // sketch is taken away by the motion.
            EXPECT_THAT(motion * (frame * each.reference), isCloseTo(frame.transformPoint2d(each.point)));
            EXPECT_THAT((motion * frame).getXAxis(), isCloseTo(frame.transformDirection(each.xAxis)));
            EXPECT_THAT((motion * frame).getZAxis(), isCloseTo(frame.getZAxis()));
        }
}

TEST_F(patternTestC, repeatsABodyOnThePlaneBeforeIt) {
    m3dFeatPatternC pattern = addPattern(items, "Pat", "Ext", {{10, 0}, {20, 3}});
    // A child that is no point must neither get a copy nor take a number.
    pattern.getPatternSketch().getPoints().createChild("NOTE");
    EXPECT_TRUE(sameCylinders(cylindersOf(viewAs<m3dFeatGenC>(pattern)), {pinAt(10, 0), pinAt(20, 3)}));
    // The copied sketches come before the bodies that refer to them, and both are numbered from 1.
    EXPECT_EQ(namesOf(pattern.getAlternateHistory()), "Pat_SKETCH_1 Pat_SKETCH_2 Ext_1 Ext_2");
    EXPECT_EQ(supportOf(items.findByName("Pat_SKETCH_2")), "XY");
    EXPECT_EQ(viewAs<m3dFeatGenC>(pattern).getSolidOperation(), 1);
}

TEST_F(patternTestC, makesAPlaneWhereNoneBeforeItFits) {
    // This plane has the right height, but its normal points down, so it cannot carry a copy at z
    // = 4.
    addPlane(items, "Flipped", makePlacement({0, 0, 4}, {1, 0, 0}, {0, -1, 0}));
    // The heights are 4, 4, 8 and 0. Copy 1 needs a new plane, which copy 2 shares, and copy 3
    // needs another, named after its own number. Copy 4 lies on XY. The plane Later would fit copy
    // 3, but it stands behind the pattern, and a sketch can refer only to what comes before it.
    m3dFeatPatternC pattern = addPattern(items, "Pat", "Ext", {{0, 4}, {9, 4}, {0, 8}, {5, 0}}, upright);
    addPlane(items, "Later", makePlacement({0, 0, 8}));
    const m3dFeatAlternateHistoryC expansion = pattern.getAlternateHistory();
    EXPECT_THAT(namesOf(expansion), testing::StartsWith("Pat Plane 1 Pat Plane 3 Pat_SKETCH_1"));
    EXPECT_EQ(supportOf(expansion.getAt(3)), "Pat Plane 1");
    EXPECT_EQ(supportOf(expansion.getAt(4)), "Pat Plane 3");
    EXPECT_EQ(supportOf(expansion.getAt(5)), "XY");
}

// Among the copies "XY" means the plane in their histories.
TEST_F(patternTestC, makesAPlaneWhereTheCopiesHideTheOneBeforeIt) {
    m3dFeatAlternateHistoryC history = items.findByName("Ext").getAlternateHistory();
    // Height 6 differs from the 0 of the list's XY, so a copied sketch that named XY would be put
    // on the wrong plane.
    addPlane(history, "XY", makePlacement({0, 0, 6}));
    const m3dFeatAlternateHistoryC expansion = addPattern(items, "Pat", "Ext", {{10, 3}}).getAlternateHistory();
    EXPECT_EQ(namesOf(expansion), "Pat Plane 1 Pat_SKETCH_1 Ext_1");
    EXPECT_EQ(supportOf(expansion.getAt(1)), "Pat Plane 1");
}

TEST_F(patternTestC, repeatsADrillingWithItsHistory) {
    addDrilling(items, "Hole", "Bore", "XY", makePlacement({}), 5, 2);
    m3dFeatPatternC pattern = addPattern(items, "Pat", "Hole", {{6, 0}, {0, 4}}, upright);
    // Copies of a drilling are numbered from 0. The first lies on XY, and the second, at (0, 0,
    // 4), needs the new plane, which has to stand ahead of both.
    EXPECT_EQ(namesOf(pattern.getAlternateHistory()), "Pat_PLANE_1 Pat_DRILLING_0 Pat_DRILLING_1");
    auto second = viewAs<m3dFeatDrillingC>(items.findByName("Pat_DRILLING_1"));
    EXPECT_EQ(namesOf(second.getHistory()), "Pat_Bore_1 Pat_Hole cut_1");
    EXPECT_EQ(supportOf(second.getHistory().getAt(0)), "Pat_PLANE_1");
    EXPECT_THAT(second.getStartPoint(), isCloseTo(mVectorT<3>(0, 0, 4)));
    EXPECT_TRUE(sameCylinders(cylindersOf(pattern), {pinAt(6, 0), {{0, 0, 4}, {0, 0, 9}, 2}}));

    items.findByName("Hole").removeChild("HISTORY");
    // An expansion that has been built is kept, so after a change to the base it must be dropped
    // before the copies can follow. A drilling without a history has no sketch, hence no plane is
    // made this time.
    pattern.dropExpansion();
    EXPECT_EQ(namesOf(pattern.getAlternateHistory()), "Pat_DRILLING_0 Pat_DRILLING_1");
}

// The first sketch of that name is another hole's.
TEST_F(patternTestC, repeatsACutOfAHistoryOnTheSketchThere) {
    addDrilling(items, "A", "Bore", "XY", makePlacement({3, 4, 0}), 5, 2);
    addDrilling(items, "B", "Bore", "XY", makePlacement({-6, 7, 0}), 8, 6);
    // Without a base point of its own the pattern measures from the origin: the point (1, 2) takes
    // the hole from (-6, 7) to (-5, 9). Using the sketch in A would give (4, 6).
    m3dFeatPatternC pattern = addPattern(items, "Pat", "B cut", {{1, 2}});
    EXPECT_THAT(pattern.getBaseSketch().getMatrix(), isCloseTo(makePlacement({-6, 7, 0})));
    EXPECT_TRUE(sameCylinders(cylindersOf(pattern), {{{-5, 9, 0}, {-5, 9, 8}, 6}}));
}

// It is copied as it stands, though no end of holes would come out of it.
TEST_F(patternTestC, repeatsADrillingThatHoldsAPatternOfItself) {
    m3dFeatAlternateHistoryC history = addDrilling(items, "Hole", "Bore", "XY", makePlacement({}), 5, 2).getHistory();
    // Inner stands in the history of the very drilling that it repeats. Expanding it again in each
    // copy would never end, so the copy contributes its own hole and nothing at (10, 3).
    addPattern(history, "Inner", "Hole", {{4, 2}});
    addPattern(items, "Pat", "Hole", {{6, 1}});
    EXPECT_TRUE(sameCylinders(cylindersOf(items.getLast()), {pinAt(6, 1)}));
}

TEST_F(patternTestC, repeatsASweepWithItsSections) {
    addSketch(items, "Top", "XY", makePlacement({0, 0, 9}));
    // Numbers advance by the count of sections, the missing one included: section s of copy c gets
    // 3 * c + s. Lost would be 2 and 5, so the sketches are 0, 1, 3 and 4, and the sweeps are 0
    // and 3. The one plane at height 9 serves Top in both copies.
    addSweep(items, "Sw", {"Sk", "Top", "Lost"});
    m3dFeatPatternC pattern = addPattern(items, "P", "Sw", {{1, 0}, {2, 0}});
    EXPECT_EQ(namesOf(pattern.getAlternateHistory()),
              "P_PLANE_1 P_SKETCH_0 P_SKETCH_1 P_SKETCH_3 P_SKETCH_4 P_SWEEP_0 P_SWEEP_3");
    EXPECT_EQ(joined(items.getReferencedNamesOf("P_SWEEP_3", false)), "P_SKETCH_3 P_SKETCH_4 ");
    EXPECT_THAT(viewAs<m3dSketchC>(items.findByName("P_SKETCH_4")).getMatrix(), isCloseTo(makePlacement({2, 0, 9})));
    EXPECT_EQ(pattern.getBaseSketch().getName(), "Sk");
}

TEST_F(patternTestC, followsAScaleAMoveAndAReflection) {
    m3dFeatPatternC pattern = addPattern(items, "Pat", "Ext", {{10, 2}, {-3, 7}}, upright);
    pattern.getPatternSketch().getRotCenterPoint().set({1, 5});
    m3dSketchOnFaceParamC face = pattern.getPatternSketch().getSketchOn().getFaceParam();
    // The face point, the annotation and the sketch corner (1, 2) in the upright frame are the
    // same point (1, 0, 2). A single expected value can therefore follow three ways of storing it.
    face.setPoint({1, 0, 2});
    auto mark = pattern.getAnnotationSets().child<m3dAnnotationSetPointC>().add<m3dAnnotationPointC>();
    mark.getPoint().set({1, 0, 2});
    const auto corner = addPolygonLoop(pattern.getPatternSketch(), {{1, 2}, {3, 4}}).getChildAt(0).firstChild();
    cylinderVectorC expected = cylindersOf(items);
    mVectorT<3> point = face.getPoint();

    // The passes build on each other without going back, so the expected cylinders and point are
    // carried along from one to the next.
    for (const mMatrixT<4>& matrix : {obliquePlacement(), makeReflection({1, 2, 3}, {2, -1, 2})}) {
        m3dGeomOpBaseC(items.getNode()).scale(2);
        m3dGeomOpBaseC(items.getNode()).transform(matrix);
        expected = imagesOf(expected, matrix, 2);
        point = matrix * (point * 2);
        EXPECT_TRUE(sameCylinders(cylindersOf(items), expected));
        EXPECT_THAT(face.getPoint(), isCloseTo(point));
        EXPECT_THAT(mark.getPoint().getVector(), isCloseTo(point));
        auto copy = viewAs<m3dSketchC>(items.findByName("Pat_SKETCH_2"));
        // The plane made for a copy and the sketch on it are stored separately, and they must
        // still coincide after the operation.
        EXPECT_THAT(viewAs<m3dPlaneC>(items.findByName(copy.getSketchOn().getPlaneName())).getMatrix(),
                    isCloseTo(copy.getMatrix()));
        EXPECT_THAT(pattern.getPatternSketch().getMatrix().transformPoint2d(mObjPoint2dC(corner).getVector()),
                    isCloseTo(point));
    }
}

TEST_F(patternTestC, explodesInItsPlaceAndOnlyInAPart) {
    addPattern(items, "Pat", "Ext", {{0, 4}}, upright);
    addPattern(items, "None", "Ext", {});
    addPlane(items, "Last");
    // The clone belongs to no part. Exploding there must return 0 and leave the tree as it was.
    m3dPartItemsC detached(items.cloneNode(), true);
    EXPECT_EQ(detached.findByName("Pat").explode(), 0);
    EXPECT_EQ(detached.getNode().treeText(), items.getNode().treeText());

    EXPECT_EQ(items.findByName("Pat").explode(), 1);
    // A pattern without points explodes into nothing: it succeeds and simply disappears from the
    // list.
    EXPECT_EQ(items.findByName("None").explode(), 1);
    EXPECT_EQ(namesOf(items), "XY Sk Ext Pat Plane 1 Pat_SKETCH_1 Ext_1 Last");
}

TEST_F(patternTestC, staysWhenItHasNoBase) {
    // The bases are a missing feature, the pattern itself, and a circle of A and B that Into
    // enters from outside. The search for a base has to end in each case.
    const char* const bases[][2] = {{"Lost", "Nothing"}, {"Self", "Self"}, {"Into", "A"}, {"A", "B"}, {"B", "A"}};
    for (const auto& each : bases) addPattern(items, each[0], each[1], {{1, 1}});
    for (const auto& each : bases) {
        m3dFeatGenC pattern = items.findByName(each[0]);
        EXPECT_EQ(pattern.getSolidOperation(), 2) << each[0];
        EXPECT_EQ(pattern.explode(), 0) << each[0];
        // The history is there although it holds no copies, so an expansion without result is
        // recorded as well.
        EXPECT_TRUE(isExpanded(pattern));
    }
    EXPECT_EQ(namesOf(items), "XY Sk Ext Lost Self Into A B");
    EXPECT_EQ(items.getReferencedNamesOf("Lost", false)[0], "");
}

TEST_F(patternTestC, followsARenamingWithOrWithoutItsExpansion) {
    m3dFeatPatternC built = addPattern(items, "Built", "Ext", {{10, 0}});
    m3dFeatPatternC lazy = addPattern(items, "Lazy", "Ext", {{20, 0}});
    lazy.getPatternSketch().getSketchOn().setPlaneName("XY");
    const metaTreePtrT expansion = built.getAlternateHistory().getNode();
    // Lazy is renamed first by itself, which shows that a pattern answers for its base name
    // without being expanded.
    EXPECT_EQ(viewAs<m3dFeatGenC>(lazy).renameReference("Ext", "Pin"), 1);
    items.renameFeature("Ext", "Pin");
    items.renameFeature("XY", "Floor");

    // The same node means that renaming edits the existing expansion in place and does not build
    // it anew.
    EXPECT_EQ(built.getAlternateHistory().getNode(), expansion);
    EXPECT_EQ(supportOf(items.findByName("Built_SKETCH_1")), "Floor");
    EXPECT_EQ(lazy.getPatternSketch().getSketchOn().getPlaneName(), "Floor");
    // Lazy is expanded here at the latest, and it must find its base and plane under their new
    // names.
    EXPECT_TRUE(sameCylinders(cylindersOf(items), {pinAt(0, 0), pinAt(10, 0), pinAt(20, 0)}));
}

TEST_F(patternTestC, isFoundFromItsBaseAndHasItsColour) {
    const auto sketch = viewAs<m3dSketchC>(items.findByName("Sk"));
    // The base name is empty, and so is the name of the CUT added below. Two empty names must not
    // count as a reference.
    addPattern(items, "Baseless", "", {});
    EXPECT_FALSE(sketch.isUsedByPatternedBody());
    EXPECT_FALSE(items.add("CUT").getReferencingPattern().isValid());
    m3dFeatPatternC first = addPattern(items, "First", "Ext", {});
    addPattern(items, "Second", "Ext", {});
    EXPECT_TRUE(sketch.isUsedByPatternedBody());
    // With several patterns on one base, the first in the list is reported.
    EXPECT_EQ(items.findByName("Ext").getReferencingPattern().getName(), "First");

    mVectorT<3> color;
    EXPECT_FALSE(first.getFaceColor(color));
    // The pattern first shows the colour of its base. Once it gets a colour of its own, which
    // differs by the added step, that one takes precedence.
    for (m3dFeatGenC owner : {items.findByName("Ext"), items.findByName("First")}) {
        const mVectorT<3> next = color + mVectorT<3>(0.25, 0.5, 0);
        owner.setFaceColor(next);
        EXPECT_TRUE(first.getFaceColor(color));
        EXPECT_THAT(color, isCloseTo(next));
    }
}

TEST_F(patternTestC, comparesItsSketchWithThatOfItsBase) {
    // The flags stand in the order of the calls below. A shift within the plane changes nothing,
    // and a shift along the normal loses coplanarity and the base point. A reversed normal loses
    // just the common direction, and an upright sketch through the origin keeps the base point
    // alone besides being perpendicular.
    const std::pair<mMatrixT<4>, std::vector<bool>> cases[] = {
        {makePlacement({4, 4, 0}), {true, true, false, true, true, true}},
        {makePlacement({0, 0, 1}), {true, false, false, true, false, true}},
        {makePlacement({}, {1, 0, 0}, {0, -1, 0}), {true, true, false, false, true, true}},
        {upright, {false, false, true, false, true, false}},
        {obliquePlacement(), {false, false, false, false, false, false}},
    };
    for (const auto& [frame, expected] : cases) {
        m3dFeatPatternC pattern = addPattern(items, "Pat", "Ext", {}, frame);
        pattern.getPatternBaseFeat().setPoint({});
        EXPECT_EQ((std::vector<bool>{pattern.isBaseSketchParallel(), pattern.isBaseSketchCoplanar(),
                                     pattern.isBaseSketchPerpendicular(), pattern.isBaseSketchCodirectional(),
                                     pattern.isBasePointOnSketchPlane(), pattern.isBaseFeatureAligned()}),
                  expected);
    }
}

using featureNamesTestC = patternTestC;

TEST_F(featureNamesTestC, findsWhatASearchFindsAndExpandsOnlyWhenItMust) {
    addDrilling(items, "Hole", "Twice", "XY", makePlacement({}), 5, 2);
    const m3dSketchC later = addSketch(items, "Twice", "XY");
    const m3dFeatPatternC pattern = addPattern(items, "Pat", "Ext", {{1, 1}});
    const m3dFeatGenC last = addPlane(items, "Last");
    // This feature has no name, and a search for the empty name must not return it.
    items.add("BLEND");
    m3dFeatureNamesC names(items);

    EXPECT_FALSE(names.findItem("").isValid());
    // Twice names a sketch inside Hole and another in the list. The wide search must agree with
    // findByName, while findItem looks at the list's own items.
    EXPECT_EQ(names.find("Twice").getNode(), items.findByName("Twice").getNode());
    EXPECT_EQ(names.findItem("Twice").getNode(), later.getNode());
    EXPECT_EQ(names.find("Last").getNode(), last.getNode());
    EXPECT_FALSE(names.find("").isValid());
    // Names found outside the copies leave the pattern unexpanded. Ext_1 exists only among the
    // copies, so the next search has to build them.
    EXPECT_FALSE(isExpanded(pattern));
    EXPECT_EQ(names.find("Ext_1").getName(), "Ext_1");
}

TEST_F(featureNamesTestC, staysTrueThroughEdits) {
    addDrilling(items, "Hole", "Sk", "Missing", makePlacement({}), 5, 2);
    addPattern(items, "Pat", "Ext", {{1, 1}}).getAlternateHistory();
    addSketchOnFace(items, "Top", "Ext");
    m3dFeatureNamesC names(items);
    const m3dFeatGenC body = names.find("Ext");
    EXPECT_TRUE(names.isUsed("Sk"));
    // The second argument leaves one user out, here the body that is the only one to use Sk.
    EXPECT_FALSE(names.isUsed("Sk", body));
    // No feature is called Missing, but one refers to it. A new feature of that name would be
    // picked up by accident, so the name counts as taken.
    EXPECT_EQ(names.makeFree("Missing"), "Missing2");

    for (const char* expected : {"Sk2", "Sk3"}) {
        EXPECT_EQ(names.makeFree("Sk"), expected);
        // Each plane goes directly behind the body, so Sk3 ends up ahead of Sk2. The index must
        // learn of the insertion, or makeFree would offer Sk2 twice.
        names.insertAfter(body, m3dAbsPlaneC::create(expected, {}, false).getNode());
    }
    // References have to move to Hole before the body goes, or Pat and Top would be left naming a
    // feature that is no longer there.
    names.redirect(body, "Hole");
    names.remove(body);
    EXPECT_EQ(namesOf(items), "XY Sk Sk3 Sk2 Hole Pat Top");
    // Removing the body also frees Ext_1, the name of its former copy, and ends the use of Sk.
    EXPECT_FALSE(names.isTaken("Ext") || names.isTaken("Ext_1") || names.isUsed("Sk"));
    EXPECT_EQ(names.getPatternsOf(names.find("Hole")).size(), 1u);
    EXPECT_EQ(joined(items.getReferencingNames("Hole")), "Pat Top");
}

// As a detail level leaves them, and more than a search may nest.
TEST_F(featureNamesTestC, areFoundPastAnyNumberOfPatternsWithoutABase) {
    const mMatrixT<4> aside = makePlacement({3, 4, 0});
    for (int32_t i = 0; i < 210; ++i) addPattern(items, "Left " + mzComStringC::number(i), "Gone", {{1, 1}});
    addDrilling(items, "Hole", "Bore", "XY", aside, 5, 4);
    // OnBore lies on a sketch inside Hole's history, and OfCopy below repeats a body that exists
    // only in the expansion of Pat. Both names must be found behind the 210 patterns.
    addExtrusion(items, "CUT", "OnBore", "Bore", 7);
    addSweep(items, "Sw", {"Bore", "Sk"});
    addPattern(items, "Pat", "Ext", {{10, 0}});
    addPattern(items, "Deep", "OnBore", {{0, 20}});
    addPattern(items, "OfCopy", "Ext_1", {{0, 30}});
    addPattern(items, "Sweeps", "Sw", {{0, 40}});

    // The last entry is a copy of a copy: Ext_1 stands at (10, 0) and moves by (0, 30). Deep moves
    // the hole from (3, 4) to (3, 24), and the sweeps add no cylinders.
    const cylinderVectorC expected{pinAt(0, 0),  {{3, 4, 0}, {3, 4, 5}, 4},   {{3, 4, 0}, {3, 4, 7}, 4},
                                   pinAt(10, 0), {{3, 24, 0}, {3, 24, 7}, 4}, pinAt(10, 30)};
    EXPECT_TRUE(sameCylinders(cylindersOf(items), expected));
    // OfCopy is exploded ahead of Pat, while its base still lies in Pat's expansion. The cylinders
    // must come out the same as before.
    for (const char* name : {"OfCopy", "Sweeps", "Deep", "Pat"}) EXPECT_EQ(items.findByName(name).explode(), 1) << name;
    EXPECT_TRUE(sameCylinders(cylindersOf(items), expected));
    // The first section is the sketch in Hole's history, so (3, 4) moves by (0, 40) to (3, 44).
    EXPECT_THAT(viewAs<m3dSketchC>(items.findByName("Sweeps_SKETCH_0")).getMatrix().getTranslation(),
                isCloseTo(mVectorT<3>(3, 44, 0)));
}

} // namespace
