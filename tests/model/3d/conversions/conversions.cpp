/*
 * Tests the conversions that replace features of a part by simpler ones: exploding patterns,
 * drillings and drafted extrusions, splitting symmetric bodies and sweeps, swapping base and cut,
 * and resolving mirrors. The fixture starts each test with one plane and one sketch, to which the
 * tests add features with the builders. A conversion changes the list in place, so expected
 * cylinders, texts and clones are taken before it runs. Afterwards the tests compare cylinders for
 * the geometry, and names, references or the whole tree text for the structure.
 */
#include "model/3d/conversions/listConversions.h"
#include "model/3d/conversions/mirror.h"
#include "model/3d/conversions/splitting.h"
#include "model/3d/documents/part.h"
#include "model/3d/features/patternExpansion.h"
#include "tests/model/3d/fixtures.h"

namespace {

// In this mode a value counts to each side of the sketch: a depth of 5 reaches from -5 to 5.
// Replacing it by a one-sided body therefore takes a depth of 10 and a sketch moved by -5.
constexpr int bothSides = m3dFeatParamFieldC::symmetric;

class conversionTestC : public partTestC {
protected:
    conversionTestC() {
        addPlane(items, "XY");
        sketch = addSketch(items, "Sk", "XY");
        // The circle lies off the origin so that shifts, turns and reflections all show. Its
        // radius of 1 appears as the diameter 2 in the expected cylinders.
        addCircleLoop(sketch, {5, 0}, 1);
    }

    // The angle makes the body one that explodeDraftedExtrusions takes apart, and the mode makes
    // it one that convertBodyFeatures splits. Which of the two a test is about depends on whether
    // it fills the history.
    m3dFeatExtrudeC addDrafted(const char* name) {
        m3dFeatExtrudeC body = addExtrusion(items, "BASE", name, "Sk", 5, bothSides);
        body.setNumber<"EXTDFTANGLE">(2);
        return body;
    }

    // Shared sketches, names that the conversions would choose, and two patterns on each feature.
    void addOneOfEach() {
        // The axis for "Groove".
        addCenterLine(sketch, {0, -1}, {1, 4});
        // A conversion that copies "Sk" would pick this name and the next one, so it has to find
        // others.
        addPlane(items, "Sk_CPY", obliquePlacement());
        addCircleLoop(addSketch(items, "Sk_CPY_CPY", "Sk_CPY", obliquePlacement()), {1, 2}, 3);
        addExtrusion(items, "BASE", "Boss", "Sk", 5, bothSides);
        addRotation(items, "CUT", "Groove", "Sk", 30, bothSides);
        addExtrusion(items, "CUT", "Plain", "Sk", 2);
        addExtrusion(items, "CUT", "Alone", "Sk_CPY_CPY", 4, bothSides);
        // The sketch in the drilling's history is called "Sk" like the shared one outside. A
        // reference resolved in the wrong place would find the wrong circle.
        addDrilling(items, "Hole", "Sk", "XY", obliquePlacement(), 6, 2);
        addSketchOnFace(items, "InHole", "Hole");
        // The same sketch at both ends, with a sketch between them that stands on the drilling.
        addSweep(items, "Sweep", {"Sk", "InHole", "Sk"});
        for (const mzComStringC base : {"Boss", "Groove", "Alone", "Hole", "Sweep"}) {
            addPattern(items, base + " row", base, {{10, 0}, {20, 5}});
            // The row only shifts its copies. The ring lies in an oblique plane and has a center
            // of rotation as well.
            addPattern(items, base + " ring", base, {{3, 9}}, obliquePlacement())
                .getPatternSketch()
                .getRotCenterPoint()
                .set({-4, 1});
        }
    }

    // Checks that each name used by an item, at any depth, can still be found. The look-up starts
    // from the outermost list even for items in a history, because these may name features outside
    // it.
    static void expectWhole(const m3dFeatureBaseCollectionC& list, const m3dFeatureBaseCollectionC& within) {
        within.forEach([&](m3dFeatGenC& item) {
            m3dNameListC used;
            item.getReferencedNames(used);
            for (const mzComStringC& name : used)
                EXPECT_TRUE(list.findByName(name).isValid()) << item.getName().toStdString();
            expectWhole(list, item.findChild<m3dFeatAlternateHistoryC>());
        });
    }

    // Checks that each sketch, at any depth, lies in the plane it names. The two z axes must agree
    // and the offset between the origins must have no part along them, so a sketch may be shifted
    // within its plane: for a plane at the origin (8, 9, 0) passes and (8, 9, 6) does not.
    static void expectSketchesInTheirPlanes(const m3dFeatureBaseCollectionC& list,
                                            const m3dFeatureBaseCollectionC& within) {
        within.forEach([&](const m3dFeatGenC& item) {
            // Comes before the return below, so that the histories of items that are no sketches
            // are searched too.
            expectSketchesInTheirPlanes(list, item.findChild<m3dFeatAlternateHistoryC>());
            auto drawn = viewAs<m3dSketchC>(item);
            if (!drawn.isSketch()) return;
            const mMatrixT<4> placement = drawn.getMatrix();
            const mMatrixT<4> plane =
                viewAs<m3dPlaneC>(list.findByName(drawn.getSketchOn().getPlaneName())).getMatrix();
            EXPECT_THAT(plane.getZAxis(), isCloseTo(placement.getZAxis())) << item.getName().toStdString();
            EXPECT_NEAR(plane.getZAxis().dot(plane.getTranslation() - placement.getTranslation()), 0, 1e-7)
                << item.getName().toStdString();
        });
    }

    // Lists the operations on the solid in the order in which they take effect. An item with a
    // history counts as what its history does and not as itself, so the result is the same for a
    // feature and for the items that an explosion puts in its place.
    static std::vector<int> solidOperationsOf(const m3dFeatureBaseCollectionC& list) {
        std::vector<int> operations;
        list.forEach([&](m3dFeatGenC& item) {
            if (item.getSolidOperation() == m3dFeatGenC::noSolidOperation) return;
            const auto inner = item.hasAlternateHistory() ? solidOperationsOf(item.getAlternateHistory())
                                                          : std::vector<int>{item.getSolidOperation()};
            operations.insert(operations.end(), inner.begin(), inner.end());
        });
        return operations;
    }

    // Covers the whole part and not just the list, so changes to the detail levels show as well.
    mzComStringC text() const { return part.getNode().treeText(); }

    m3dSketchC sketch;
};

TEST_F(conversionTestC, keepsCylindersAndReferencesWhetherOrNotPatternsWereExpanded) {
    using listC = const m3dFeatureBaseCollectionC&;
    // Each conversion answers whether it did its work. Those in two steps need both to succeed.
    const std::pair<const char*, bool (*)(listC)> conversions[] = {
        {"patterns", explodeFeaturePatterns},
        {"drillings", [](listC list) { return explodeByTags(list, 0, {"DRILLING"}); }},
        {"everything", [](listC list) { return explodeByTags(list, 1, {}); }},
        {"patterns, then drillings",
         [](listC list) { return explodeFeaturePatterns(list) && explodeByTags(list, 1, {}); }},
        {"bodies", [](listC list) { return convertBodyFeatures(list, allBodies); }},
        {"patterns, then bodies",
         [](listC list) { return explodeFeaturePatterns(list) && convertBodyFeatures(list, 1); }},
        {"sweeps", convertSweepFeatures},
        {"swap",
         [](listC list) {
             // This one gives no answer that could be checked, so the entry supplies one.
             swapBaseAndCut(list);
             return true;
         }},
    };
    addOneOfEach();
    // Has to be cloned before the cylinders are collected, because looking through the items fills
    // in the copies of the patterns. From then on the part itself stands for the expanded case.
    const metaObjectC unexpanded(part.cloneNode(), true);
    const cylinderVectorC cylinders = cylindersOf(items);
    // Comparing two empty lists would pass for any conversion, so the number is fixed first.
    ASSERT_EQ(cylinders.size(), 17u);

    for (const auto& [name, convert] : conversions) {
        SCOPED_TRACE(name);
        std::vector<std::vector<int>> operations;
        for (const metaObjectC& copy : {unexpanded, part}) {
            const auto list = copy.findChild<m3dPartItemsC>();
            EXPECT_TRUE(convert(list));
            EXPECT_TRUE(sameCylinders(cylindersOf(list), cylinders));
            expectWhole(list, list);
            operations.push_back(solidOperationsOf(list));
        }
        // The first entry comes from the unexpanded part, the second from the expanded one. The
        // cylinders do not tell adding from removing, nor in which order it happens, but this
        // does.
        EXPECT_EQ(operations[0], operations[1]);
    }
}

TEST_F(conversionTestC, explodesWhatComesOutOfAnExplosion) {
    addOneOfEach();
    items.insert(items.findByName("Hole"));
    // Exploding the patterns of "Hole" puts further drillings into the list, and these have to be
    // exploded in the same call.
    EXPECT_TRUE(explodeByTags(items, 0, {"FEATPATTERN", "DRILLING"}));
    EXPECT_FALSE(items.hasChild<m3dFeatPatternC>() || items.hasChild<m3dFeatDrillingC>());
}

// The first "Q" lies in the history of A, and so it does when A and B have come out of the history of E.
TEST_F(conversionTestC, keepsTheOrderOfNamesakesInNestedHistories) {
    m3dFeatAlternateHistoryC outer = addDrafted("E").getAlternateHistory();
    for (const char* name : {"A", "B"}) {
        m3dFeatExtrudeC body = addExtrusion(outer, "BASE", name, "Sk", 4);
        body.setNumber<"EXTDFTANGLE">(3);
        m3dFeatAlternateHistoryC inner = body.getAlternateHistory();
        addSketchOnFace(inner, "Face", "E");
        addCircleLoop(addSketch(inner, "Q", "XY"), {}, *name == 'A' ? 6 : 7);
        addExtrusion(inner, "BASE", "Solid", "Q", 8);
    }
    // "K" stands outside and means the first "Q" that a search through the histories meets.
    const m3dFeatBodyC user = addExtrusion(items, "CUT", "K", "Q", 9);
    explodeDraftedExtrusions(items);
    // What comes out of a feature gets "_ALT_" and the name of that feature added. The result thus
    // tells which sketch was followed: the one from A, which was itself in E. A wrong order would
    // give the one from B.
    EXPECT_EQ(user.getUsedSketchName(), "Q_ALT_A_ALT_E");
}

// More features come out in front of both than there are numbers between two neighbours.
TEST_F(conversionTestC, keepsTheOrderOfNamesakesBehindManyOthers) {
    m3dFeatAlternateHistoryC outer = addDrafted("E").getAlternateHistory();
    // These only take up places in front of the sketches that matter.
    for (int32_t i = 0; i < 60; ++i) addSketch(outer, "P" + mzComStringC::number(i), "XY");
    m3dFeatAlternateHistoryC history = outer;
    for (const char* name : {"U", "X"}) {
        m3dFeatExtrudeC body = addExtrusion(history, "CUT", name, "Sk", 4);
        body.setNumber<"EXTDFTANGLE">(3);
        // Goes one level down each time, so "X" lies in the history of "U" and the sketch below in
        // that of "X".
        history = body.getAlternateHistory();
    }
    addSketch(history, "Q", "XY");
    // A second "Q", later in the order but less deeply nested. "K" must follow the first one,
    // three levels down, however the explosions rearrange the list.
    m3dFeatAlternateHistoryC later = addExtrusion(outer, "CUT", "V", "Sk", 6).getAlternateHistory();
    addSketch(later, "Q", "XY");
    const m3dFeatBodyC user = addExtrusion(items, "CUT", "K", "Q", 9);
    explodeDraftedExtrusions(items);
    EXPECT_EQ(user.getUsedSketchName(), "Q_ALT_X_ALT_U_ALT_E");
}

// The row's copy lies on "Low", the first plane that fits. It is only made because E's pattern repeats it.
TEST_F(conversionTestC, keepsThePlaneOfACopyThatAnExplosionNeeded) {
    const mMatrixT<4> frame = obliquePlacement();
    // Both planes have the same frame, so either would fit the copy of a sketch. The original
    // stands on "Top", which makes "Low" a real choice and not just a copied name.
    for (const char* name : {"Low", "Top"}) addPlane(items, name, frame);
    addCircleLoop(addSketch(items, "Round", "Top", frame), {2, 3}, 4);
    addExtrusion(items, "CUT", "Hole", "Round", 5);
    addPattern(items, "Row", "Hole", {{20, 0}}, frame);
    for (const char* name : {"E", "F"}) {
        // Both bodies have sketches on "Low" too, so the plane is in use by what the explosions
        // replace.
        addCircleLoop(addSketch(items, name + mzComStringC(" sketch"), "Low", frame), {}, 1);
        m3dFeatExtrudeC body = addExtrusion(items, "BASE", name, name + mzComStringC(" sketch"), 6);
        body.setNumber<"EXTDFTANGLE">(2);
        m3dFeatAlternateHistoryC history = body.getAlternateHistory();
        addExtrusion(history, "BASE", "Solid", "Sk", 7);
        // "Hole_1" is the name of the row's copy, so the column can only be resolved once the row
        // has been filled in. F comes after E and has no such pattern, and its explosion must
        // leave alone what the copy has come to need.
        if (*name == 'E') addPattern(history, "Column", "Hole_1", {{0, 30}}, frame);
    }
    explodeDraftedExtrusions(items);
    const m3dSketchC copy = viewAs<m3dSketchC>(items.findByName("Row_SKETCH_1"));
    EXPECT_EQ(copy.findChild<m3dSketchOnC>().getPlaneName(), "Low");
    // Fails if "Low" is still named by the copy but no longer in the list.
    expectWhole(items, items);
}

// What is known of the names must stay true from one explosion to the next.
TEST_F(conversionTestC, explodesAWholeListAsItExplodesOneAfterTheOther) {
    addOneOfEach();
    // The first body holds a solid "E", which would come out as "E_ALT_E". That name already
    // belongs to the second body, so the explosion of one changes what names are free for the
    // other.
    for (const char* name : {"E", "E_ALT_E"}) {
        m3dFeatAlternateHistoryC history = addDrafted(name).getAlternateHistory();
        addDrilling(history, "Hole", "Bore", "XY", obliquePlacement(), 3, 4);
        addCircleLoop(addSketch(history, "Own", "Sk_CPY", obliquePlacement()), {2, 7}, 5);
        for (const char* solid : {"E", "F"}) addExtrusion(history, "CUT", solid, "Own", 6);
        // Both patterns are called "Row", and both sketches on faces below are called "Face".
        addPattern(items, "Row", name, {{-7, 8}});
        addSketchOnFace(items, "Face", name);
    }
    // "Own" exists only inside the two histories, so this reference has to be carried along when
    // they are dissolved.
    addExtrusion(items, "CUT", "Inside", "Own", 9);
    addMirror(items, "M", "Sk_CPY", {"E", "Boss", "E_ALT_E"});
    addDetailLevel(items, "Coarse", {"E", "Row", "Own", "Hole", "E_ALT_E"});
    // Taken before any explosion: one part is converted by the calls for whole lists, the other
    // feature by feature.
    const metaObjectC other(part.cloneNode(), true);
    const auto others = other.findChild<m3dPartItemsC>();

    explodeDraftedExtrusions(items);
    for (const char* name : {"E", "E_ALT_E"}) viewAs<m3dFeatExtrudeC>(others.findStoredByName(name)).explodeIfDrafted();
    // The texts must match exactly, so names, order, references and detail levels are all
    // compared.
    EXPECT_EQ(text(), other.getNode().treeText());

    EXPECT_TRUE(explodeByTags(items, 0, {"FEATPATTERN", "DRILLING"}));
    expandPatterns(others);
    const auto isLeft = [](const m3dFeatGenC& item) {
        return item.hasKey<m3dFeatPatternC>() || item.hasKey<m3dFeatDrillingC>();
    };
    // The search starts afresh after each explosion, because what comes out may be a pattern or a
    // drilling again. The assertion also ends the loop: an item that fails to explode would be
    // found again and again.
    for (m3dFeatGenC item; (item = others.findChildIf<m3dFeatGenC>(isLeft)).isValid();) ASSERT_EQ(item.explode(), 1);
    EXPECT_EQ(text(), other.getNode().treeText());
}

TEST_F(conversionTestC, explodesAPatternOfAPatternAlikeAfterALookUp) {
    addExtrusion(items, "BASE", "Pin", "Sk", 5);
    addPattern(items, "Row", "Pin", {{10, 0}});
    addPattern(items, "Rows", "Row", {{0, 10}});
    const metaObjectC unexpanded(part.cloneNode(), true);
    // Finds nothing, but the search makes the patterns fill in their copies. The clone above stays
    // without them, and both states must give the same result.
    items.findByName("Nothing");
    for (const auto& list : {items, unexpanded.findChild<m3dPartItemsC>()}) {
        EXPECT_TRUE(explodeFeaturePatterns(list));
        // One call explodes the patterns that were there. The copy of "Row" that comes out of
        // "Rows" is itself a pattern and stays.
        EXPECT_EQ(list.findByKey("FEATPATTERN").getName(), "Row_1");
        // The pin, its copy in the row, and the copy of that copy.
        EXPECT_EQ(cylindersOf(list).size(), 3u);
    }
}

// "Pin_1" is a copy, or else the cut of that name; and two rows have such a copy.
TEST_F(conversionTestC, explodesPatternsOfWhatHasNamesakes) {
    // Three ways to explode all patterns, which must agree on what "Pin_1" means.
    const std::function<void(m3dPartC&)> explosions[] = {
        [](m3dPartC& part) { explodeFeaturePatterns(part.getItems()); },
        [](m3dPartC& part) { explodeByTags(part.getItems(), 0, {"FEATPATTERN"}); },
        [](m3dPartC& part) { explodePatterns(part); },
    };
    addCircleLoop(addSketch(items, "Other", "XY"), {4, 7}, 2);
    addExtrusion(items, "BASE", "Pin", "Sk", 5);
    addPattern(items, "Row", "Pin", {{10, 0}, {20, 3}});
    // The node marks the place at which the cut is put in below, since the order decides which of
    // the namesakes is meant.
    const metaTreePtrT again = addPattern(items, "Again", "Pin_1", {{0, 30}}).getNode();
    addPattern(items, "Row2", "Pin", {{-10, 0}});
    for (const bool hasItem : {false, true}) {
        if (hasItem) items.insert(addExtrusion(items, "CUT", "Pin_1", "Other", 9), false, again);
        const cylinderVectorC expected = cylindersOf(m3dPartItemsC(items.cloneNode(), true));
        // The pin, two copies in "Row", one in "Again" and one in "Row2" make five, and the cut is
        // the sixth. The cylinders are read from a clone of their own, so the part keeps its
        // patterns unexpanded for the explosions.
        EXPECT_EQ(expected.size(), hasItem ? 6u : 5u);
        for (const auto& explode : explosions) {
            m3dPartC copy(part.cloneNode(), true);
            explode(copy);
            EXPECT_FALSE(copy.getItems().hasChild<m3dFeatPatternC>());
            EXPECT_TRUE(sameCylinders(cylindersOf(copy.getItems()), expected));
        }
    }
}

// Both call their copy's sketch "Row_SKETCH_1".
TEST_F(conversionTestC, explodesPatternsOfOneNameOntoTheirOwnSketches) {
    // The second circle differs in place and radius, so a copy that ends up on the other row's
    // sketch gives a wrong cylinder.
    addCircleLoop(addSketch(items, "Other", "XY"), {4, 7}, 2);
    addExtrusion(items, "BASE", "Pin", "Sk", 5);
    addExtrusion(items, "BASE", "Peg", "Other", 6);
    addPattern(items, "Row", "Pin", {{10, 0}});
    addPattern(items, "Row", "Peg", {{0, 30}});
    const metaObjectC other(part.cloneNode(), true);
    const auto others = other.findChild<m3dPartItemsC>();
    const cylinderVectorC expected = cylindersOf(items);

    explodeFeaturePatterns(items);
    // The same work as the call above, one pattern at a time. As long as one row is left, its
    // sketch name is taken by the copy of the other.
    for (m3dFeatGenC row; (row = others.findByKey("FEATPATTERN")).isValid();) ASSERT_EQ(row.explode(), 1);
    for (const auto& list : {items, others}) {
        EXPECT_FALSE(list.hasChild<m3dFeatPatternC>());
        EXPECT_TRUE(sameCylinders(cylindersOf(list), expected));
    }
}

// A body on a pattern, a drilling that holds a pattern of itself, two that hold patterns of each other, and one whose
// pattern repeats a namesake of the drilling beside it.
TEST_F(conversionTestC, comesToAnEndWhereFeaturesRepeatThemselves) {
    // Each case has a part, the expected answer and the keys that remain. In the first, both
    // patterns give way to a plane and a cut each, although the cut names one of them as its
    // sketch. In the second and third a drilling would have to contain itself, so the answer is
    // false and the list keeps its features. In the last, "D" inside the drilling is the blend
    // next to the pattern, which makes it no circle at all.
    const std::tuple<const char*, bool, const char*> cases[] = {
        {"PART(ITEMS(CUT(NAME('M') USED('E')) FEATPATTERN(FPBASEFEAT(NAME('M')) FPSKETCH(FPSKETCHPOINTS(POINT))) "
         "FEATPATTERN(NAME('E') FPBASEFEAT(NAME('M')) FPSKETCH(FPSKETCHPOINTS(POINT)))))",
         true, "CUT PLANE CUT PLANE CUT"},
        {"PART(ITEMS(FEATPATTERN(NAME('K') FPBASEFEAT(NAME('D')) FPSKETCH(FPSKETCHPOINTS(POINT(4 0)))) "
         "DRILLING(NAME('D') HISTORY(FEATPATTERN(NAME('F') FPBASEFEAT(NAME('D')) "
         "FPSKETCH(FPSKETCHPOINTS(POINT(4 2))))))))",
         false, "FEATPATTERN DRILLING"},
        {"PART(ITEMS(FEATPATTERN(NAME('K') FPBASEFEAT(NAME('D')) FPSKETCH(FPSKETCHPOINTS(POINT(4 0)))) "
         "DRILLING(NAME('D') HISTORY(FEATPATTERN(FPBASEFEAT(NAME('G')) FPSKETCH(FPSKETCHPOINTS(POINT(1 3)))))) "
         "DRILLING(NAME('G') HISTORY(FEATPATTERN(FPBASEFEAT(NAME('D')) FPSKETCH(FPSKETCHPOINTS(POINT(5 2))))))))",
         false, "FEATPATTERN DRILLING DRILLING"},
        {"PART(ITEMS(FEATPATTERN(NAME('K') FPBASEFEAT(NAME('D')) FPSKETCH(FPSKETCHPOINTS(POINT(4 0)))) "
         "DRILLING(NAME('D') HISTORY(BLEND(NAME('D')) FEATPATTERN(FPBASEFEAT(NAME('D')) "
         "FPSKETCH(FPSKETCHPOINTS(POINT(1 3))))))))",
         true, "BLEND PLANE BLEND BLEND BLEND"},
    };
    for (const auto& [shape, isDone, keys] : cases) {
        auto circle = grow<m3dPartC>(shape);
        EXPECT_EQ(explodeByTags(circle.getItems(), 0, {"FEATPATTERN", "DRILLING"}), isDone);
        m3dNameListC left;
        circle.getItems().forEach([&](const m3dFeatGenC& item) { left.pushBack(item.getKey()); });
        EXPECT_EQ(joined(left), keys);
    }
}

TEST_F(conversionTestC, stopsAtWhatCannotBeExploded) {
    EXPECT_FALSE(explodeFeaturePatterns(items));
    addDrilling(items, "A", "S", "XY", makePlacement({}), 1, 1);
    // The base does not exist, so this pattern can never be exploded. It is still there at the
    // end, and so is the drilling "B" behind it.
    addPattern(items, "Lost", "Nothing", {{1, 1}});
    addDrilling(items, "B", "S", "XY", makePlacement({}), 1, 1);
    EXPECT_TRUE(explodeByTags(items, 2, {"DRILLING"}));
    EXPECT_TRUE(explodeByTags(items, 1, {"DRILLING", "FEATPATTERN"}));
    EXPECT_TRUE(explodeFeaturePatterns(items));
    EXPECT_FALSE(explodeByTags(items, 1, {}));
    EXPECT_EQ(namesOf(items), "XY Sk S_ALT_A A cut_ALT_A Lost B");
}

TEST_F(conversionTestC, explodesDraftedExtrusionsAtAnyDepthAndOfTheSameName) {
    // The nesting is E, then M, then the sketch "S" with the body "I". Only the innermost body may
    // be left in the end.
    m3dFeatAlternateHistoryC outer = addDrafted("E").getAlternateHistory();
    m3dFeatExtrudeC middle = addExtrusion(outer, "BASE", "M", "Sk", 5);
    middle.setNumber<"EXTDFTANGLE">(1);
    m3dFeatAlternateHistoryC inner = middle.getAlternateHistory();
    addCircleLoop(addSketch(inner, "S", "XY"), {}, 1);
    addExtrusion(inner, "BASE", "I", "S", 5);
    addPattern(items, "A", "E", {{10, 0}});
    addPattern(items, "B", "E", {{20, 0}});
    // Gives three drafted bodies with histories of the same content, so the names that come out
    // clash.
    explodeFeaturePatterns(items);

    EXPECT_EQ(explodeDraftedExtrusions(items), 1);
    // The circle of "S" is at the origin, and the copies are shifted by 10 and 20. A cylinder at x
    // = 5 would mean that the outline of E or M on "Sk" was still there.
    EXPECT_TRUE(sameCylinders(cylindersOf(items),
                              {{{0, 0, 0}, {0, 0, 5}, 2}, {{10, 0, 0}, {10, 0, 5}, 2}, {{20, 0, 0}, {20, 0, 5}, 2}}));
}

TEST_F(conversionTestC, startsASymmetricExtrusionFromItsFarSide) {
    // Replaces the plane from the fixture by a face of another feature. After the conversion the
    // sketch can no longer lie on that face and needs a plane of its own.
    sketch.removeChild<m3dSketchOnC>();
    sketch.getSketchOn().getFaceParam().setName("Other");
    m3dFeatExtrudeC body = addExtrusion(items, "BASE", "E", "Sk", 5, bothSides);
    m3dFeatPatternC pattern = addPattern(items, "Pat", "E", {{1, 1}});
    // Calls up the pattern's copy before the conversion, so that a stale copy of the symmetric
    // body would be noticed below.
    pattern.getAlternateHistory();
    EXPECT_TRUE(convertSymmetric(body));
    // The body is one-sided by now, so there is nothing left to do.
    EXPECT_FALSE(convertSymmetric(body));

    // "E" is the only user of the sketch, so the sketch itself is moved and not copied. The new
    // plane stands in front of it. The depth of 5 to each side becomes 10, starting at z = -5.
    EXPECT_EQ(namesOf(items), "XY Sk_CPY Sk E Pat");
    EXPECT_EQ(shapeOf(body.getParam()), "PARAM(10 0 0)");
    EXPECT_EQ(shapeOf(sketch.getSketchOn()), "SKETCHON(PLANE('Sk_CPY'))");
    EXPECT_THAT(viewAs<m3dPlaneC>(items.getAt(1)).getMatrix(), isCloseTo(makePlacement({0, 0, -5})));
    EXPECT_EQ(viewAs<m3dFeatBodyC>(items.findByName("E_1")).getMode(), 0);
}

TEST_F(conversionTestC, turnsTheSketchOfASymmetricRotationToItsEnd) {
    addCenterLine(sketch, {1, 0}, {1, 3});
    m3dFeatRotateC body = addRotation(items, "BASE", "R", "Sk", 90, bothSides);
    EXPECT_TRUE(convertSymmetric(body));
    EXPECT_EQ(shapeOf(body.getParam()), "PARAM(180 1 0)");
    // The axis is the line x = 1, from which the point (5, 2) is 4 away. Turned by 90 degrees
    // about it, the point arrives at x = 1 and z = -4, while y stays 2. The angle of 90 to each
    // side becomes 180.
    EXPECT_THAT(sketch.getMatrix().transformPoint2d({5, 2}), isCloseTo(mVectorT<3>(1, 2, -4)));
}

TEST_F(conversionTestC, movesNoSketchThatLiesInAHistoryOrIsUsedThere) {
    m3dFeatAlternateHistoryC history = addExtrusion(items, "BASE", "E", "Sk", 5, bothSides).getAlternateHistory();
    // "Sk" has a second user inside the history, so moving it for "E" would displace "Inner" as
    // well.
    addExtrusion(history, "BASE", "Inner", "Sk", 5, bothSides);
    addDrilling(items, "Hole", "Bore", "XY", obliquePlacement(), 6, 2);
    // Uses a sketch that lies in the history of the drilling.
    addExtrusion(items, "CUT", "OnBore", "Bore", 1, bothSides);
    const cylinderVectorC outside = cylindersOf(items);
    EXPECT_TRUE(convertBodyFeatures(items, allBodies));
    // In both cases a copy of the sketch is made in the main list and moved. The copy is "Sk_CPY",
    // and the plane in front of it is named after the copy, hence "Sk_CPY_CPY".
    EXPECT_EQ(namesOf(items), "XY Sk Sk_CPY_CPY Sk_CPY E Hole Bore_CPY_CPY Bore_CPY OnBore");
    EXPECT_THAT(sketch.getMatrix(), isCloseTo(makePlacement({})));
    EXPECT_TRUE(sameCylinders(cylindersOf(items), outside));
    // "Inner" is symmetric too, but the list of a history is not converted.
    EXPECT_FALSE(convertBodyFeatures(history, allBodies));
}

TEST_F(conversionTestC, splitsADraftedBodyAndAllItsPatterns) {
    addDrafted("E");
    // This pattern has its copies filled in before the split and the next one has not. Both must
    // follow it.
    addPattern(items, "A", "E", {{10, 0}}).getAlternateHistory();
    addPattern(items, "B", "E", {{20, 0}});
    // Takes the name that the second half of "B" would get, which becomes "B_CPY2".
    addPlane(items, "B_CPY");
    EXPECT_TRUE(convertBodyFeatures(items, draftedExtrusions));

    EXPECT_EQ(namesOf(items), "XY Sk Sk_CPY E E_CPY A A_CPY B B_CPY2 B_CPY");
    EXPECT_EQ(viewAs<m3dFeatExtrudeC>(items.findByName("E_CPY")).getDraftAngle(), 2);
    cylinderVectorC halves;
    // The circle at x = 5 and the shifts by 10 and 20 give the places. At each one there is a half
    // from the sketch down to -5 and one up to 5.
    for (const double x : {5, 15, 25})
        for (const double z : {-5, 5}) halves.push_back({{x, 0, 0}, {x, 0, z}, 2});
    EXPECT_TRUE(sameCylinders(cylindersOf(items), halves));
}

TEST_F(conversionTestC, selectsBodiesByTheFlags) {
    addCenterLine(sketch, {0, 0}, {0, 1});
    addDrafted("Drafted");
    // An angle that is stored but zero does not count as a draft.
    addExtrusion(items, "CUT", "Straight", "Sk", 5, bothSides).setNumber<"EXTDFTANGLE">(0);
    addRotation(items, "BASE", "Turned", "Sk", 30, bothSides);
    // The letters are the initials of the bodies to be converted. 1 takes all three, 2 the drafted
    // extrusion, 4 both extrusions and 8 the rotation. Flags add up, so 10 is 2 and 8 together,
    // and 0 and 16 select nothing here.
    const std::pair<uint32_t, const char*> cases[] = {{0, ""},  {1, "DST"}, {2, "D"}, {4, "DS"},
                                                      {8, "T"}, {10, "DT"}, {16, ""}};
    for (const auto& [flags, expected] : cases) {
        const m3dPartItemsC list(items.cloneNode(), true);
        EXPECT_EQ(convertBodyFeatures(list, flags), *expected != 0);
        std::string converted;
        for (const char* name : {"Drafted", "Straight", "Turned"})
            if (viewAs<m3dFeatBodyC>(list.findByName(name)).getMode() != bothSides) converted += *name;
        // The mode shows what was converted, because a converted body is no longer symmetric.
        EXPECT_EQ(converted, expected) << flags;
    }
}

TEST_F(conversionTestC, leavesBodiesThatItCannotConvert) {
    // A center line whose ends coincide, which gives no direction to turn about.
    addCenterLine(addSketch(items, "Dot", "XY"), {1, 1}, {1, 1});
    // Each body fails for one reason: it is not symmetric, its sketch is missing, its sketch is a
    // plane, the sketch has no center line, or the center line has no length.
    addExtrusion(items, "BASE", "OneSided", "Sk", 5, m3dFeatParamFieldC::reversed);
    addExtrusion(items, "BASE", "NoSketch", "Lost", 5, bothSides);
    addExtrusion(items, "BASE", "OnPlane", "XY", 5, bothSides);
    addRotation(items, "BASE", "NoAxis", "Sk", 30, bothSides);
    addRotation(items, "BASE", "AxisOfNoLength", "Dot", 30, bothSides);
    const mzComStringC before = text();
    EXPECT_FALSE(convertBodyFeatures(items, allBodies));
    // A refusal must not leave half of the work behind, such as a new plane or a copied sketch.
    EXPECT_EQ(text(), before);
}

TEST_F(conversionTestC, splitsASweepAndItsPatternsIntoPieces) {
    for (const char* name : {"A", "B", "C"}) addSketch(items, name, "XY");
    // Four sections give three pieces, each between two neighbours.
    addSweep(items, "Sw", {"Sk", "A", "B", "C"}).setInt<"SOLIDOP">(1);
    // With two sections this sweep is a single piece already and stays as it is. Its name is the
    // one that the third piece would get.
    addSweep(items, "Sw2_CPY", {"A", "C"});
    // The history made here shows the undivided sweep and is out of date after the split.
    addPattern(items, "Pat", "Sw", {{1, 1}}).getAlternateHistory();
    EXPECT_TRUE(convertSweepFeatures(items));
    EXPECT_FALSE(convertSweepFeatures(items));

    EXPECT_EQ(namesOf(items), "XY Sk A B C Sw Sw1_CPY Sw2_CPY2 Sw2_CPY Pat Pat_CPY Pat_CPY2");
    const char* const pieces[][3] = {
        {"Pat", "Sw", "Sk A"}, {"Pat_CPY", "Sw1_CPY", "A B"}, {"Pat_CPY2", "Sw2_CPY2", "B C"}};
    for (const auto& each : pieces) {
        auto pattern = viewAs<m3dFeatPatternC>(items.findByName(each[0]));
        EXPECT_EQ(pattern.getBaseName(), each[1]);
        EXPECT_EQ(joined(items.getReferencedNamesOf(each[1], false)), each[2]);
        // The operation set on the sweep has to reach all the pieces, and the patterns take it
        // from them.
        EXPECT_EQ(pattern.getSolidOperation(), 1);
        EXPECT_EQ(pattern.getAlternateHistory().countChildrenByKey("SKETCH"), 2);
    }

    // This sweep is in no list, so there is no place for further pieces. It must keep all its
    // sections rather than lose some.
    auto homeless = grow<m3dFeatSweepC>("SWEEP(SWEEPSKLIST('A' 'B' 'C'))");
    EXPECT_FALSE(splitSections(homeless));
    EXPECT_EQ(homeless.getSketchList().count(), 3);
}

TEST_F(conversionTestC, swapsInEveryHistoryThatIsThere) {
    m3dFeatAlternateHistoryC history = addDrafted("E").getAlternateHistory();
    addExtrusion(history, "CUT", "Inner", "Sk", 1);
    const m3dFeatPatternC pattern = addPattern(items, "Pat", "E", {{1, 1}});
    swapBaseAndCut(items);
    // The swap must not fill in a pattern that has no history yet. This has to be checked before
    // the look-ups below, which do fill it in.
    EXPECT_FALSE(pattern.hasChild<"HISTORY">());
    EXPECT_EQ(items.findByName("E").getKey(), "CUT");
    EXPECT_EQ(items.findByName("Inner").getKey(), "BASE");
    // The copy is made only now, from the base that has been swapped.
    EXPECT_EQ(items.findByName("E_1").getKey(), "CUT");
}

TEST_F(conversionTestC, resolvesAMirrorIntoTheImagesOfItsBodies) {
    const mMatrixT<4> frame = obliquePlacement();
    // Computed apart from the conversion, so the expected images do not depend on the code under
    // test.
    const mMatrixT<4> reflection = makeReflection(frame.getTranslation(), frame.getZAxis());
    addPlane(items, "Glass", frame);
    addExtrusion(items, "BASE", "E", "Sk", 5);
    const m3dSketchC profile = addSketchOnFace(items, "Side", "E", makePlacement({0, 0, 5}));
    // Only the edge from (4, 0) to (4, 9) is parallel to the axis, so it alone sweeps out a
    // cylinder, of radius 4. The other edges give a flat face and a cone.
    addPolygonLoop(profile, {{1, 0}, {4, 0}, {4, 9}});
    addCenterLine(profile, {0, 0}, {0, 1});
    addRotation(items, "CUT", "R", "Side", 90);
    cylinderVectorC expected = cylindersOf(items);
    for (const m3dCylinderInfoS& image : imagesOf(expected, reflection)) expected.push_back(image);

    m3dFeatGenC mirror = addMirror(items, "M", "Glass", {"E", "R"});
    // Already has the name that the image of "E" would get, so that becomes "E_MIOP82".
    addPlane(items, "E_MIOP8");
    EXPECT_EQ(convertMirrorFeature(mirror), 1);
    // The mirror has been taken out of the list, and the handle now owns its node.
    EXPECT_TRUE(mirror.isOwner());
    // The images stand where the mirror was, each after what it names: the plane, the sketch on
    // it, the body, the sketch on that body's face, and the rotation.
    EXPECT_EQ(namesOf(items), "XY Sk Glass E Side R XY_MIOP8 Sk_MIOP8 E_MIOP82 Side_MIOP8 R_MIOP8 E_MIOP8");
    EXPECT_TRUE(sameCylinders(cylindersOf(items), expected));
    // A reflection reverses the sense of a turn, so the image has to turn the other way.
    EXPECT_EQ(viewAs<m3dFeatBodyC>(items.getAt(10)).getMode(), m3dFeatParamFieldC::reversed);
    EXPECT_EQ(joined(items.getReferencingNames("XY_MIOP8")), "Sk_MIOP8");
    EXPECT_THAT(viewAs<m3dPlaneC>(items.getAt(6)).getMatrix(),
                isCloseTo(viewAs<m3dSketchC>(items.getAt(7)).getMatrix()));
    // The sketch stands on a face and gets no plane. The point that identifies the face has to be
    // reflected with it.
    EXPECT_THAT(viewAs<m3dSketchC>(items.getAt(9)).getSketchOn().getFacePoint(),
                isCloseTo(reflection * mVectorT<3>(0, 0, 5)));
}

TEST_F(conversionTestC, mirrorsAllThatHasTakenABodysPlace) {
    addDrafted("Split");
    m3dFeatExtrudeC exploded = addDrafted("Exploded");
    m3dFeatAlternateHistoryC history = exploded.getAlternateHistory();
    addCircleLoop(addSketch(history, "S", "XY"), {}, 3);
    for (const char* name : {"A", "B"}) addExtrusion(history, "BASE", name, "S", 1);
    // Added while both bodies are still whole. The explosion and the split then replace each by
    // two features, and the mirror has to follow its names to all of them.
    m3dFeatGenC mirror = addMirror(items, "M", "XY", {"Exploded", "Split"});
    exploded.explodeIfDrafted();
    convertBodyFeatures(items, allBodies);

    cylinderVectorC expected = cylindersOf(items);
    for (const m3dCylinderInfoS& image : imagesOf(expected, makeReflection({}, {0, 0, 1}))) expected.push_back(image);
    EXPECT_EQ(convertMirrorFeature(mirror), 1);
    // Two bodies from the history and two halves make four cylinders, and their images another
    // four.
    EXPECT_EQ(expected.size(), 8u);
    EXPECT_TRUE(sameCylinders(cylindersOf(items), expected));
}

// "Hole_1" is also what the row's copy is called as soon as there is one.
TEST_F(conversionTestC, mirrorsABodyAndNotTheCopyOfThatName) {
    addExtrusion(items, "CUT", "Hole", "Sk", 5);
    // Makes a copy called "Hole_1", the same name as the cut below.
    addPattern(items, "Row", "Hole", {{20, 3}});
    addCircleLoop(addSketch(items, "Wide", "XY"), {-7, 8}, 3);
    addExtrusion(items, "CUT", "Hole_1", "Wide", 4);
    addMirror(items, "M", "XY", {"Hole_1"});
    for (const bool isExpanded : {false, true}) {
        const metaObjectC copy(part.cloneNode(), true);
        const auto list = copy.findChild<m3dPartItemsC>();
        // A search that finds nothing but fills in the row, so that the namesake really exists in
        // this round.
        if (isExpanded) list.findByName("Nothing");
        m3dFeatGenC mirror = list.getLast();
        EXPECT_EQ(convertMirrorFeature(mirror), 1);
        // The mirror was last, so the image of its body is last now. The cut "Hole_1" has radius 3
        // and goes up to 4, so its image has diameter 6 and goes down to -4. The copy in the row
        // would give diameter 2.
        EXPECT_TRUE(sameCylinders(cylindersOf(list.getLast()), {{{-7, 8, 0}, {-7, 8, -4}, 6}})) << isExpanded;
    }
}

TEST_F(conversionTestC, mirrorsEachBodyOnItsOwnSketchAmongNamesakes) {
    for (const char* name : {"A", "B"}) addExtrusion(items, "BASE", name, "Sk", 5);
    // The sketch in the history is another "Sk". The mirror below names the cut from there between
    // two bodies on the outer sketch.
    addDrilling(items, "Hole", "Sk", "XY", obliquePlacement(), 6, 2);
    m3dFeatGenC mirror = addMirror(items, "Mirror", "XY", {"A", "Hole cut", "B"});
    cylinderVectorC expected = cylindersOf(items);
    for (const m3dCylinderInfoS& image : imagesOf(expected, makeReflection({}, {0, 0, 1}))) expected.push_back(image);

    EXPECT_EQ(convertMirrorFeature(mirror), 1);
    EXPECT_TRUE(sameCylinders(cylindersOf(items), expected));
    // The two bodies share one image of their sketch. The cut must not be among its users, since
    // its own sketch lies elsewhere.
    EXPECT_EQ(joined(items.getReferencingNames("Sk_MIOP6")), "A_MIOP6 B_MIOP6");
}

TEST_F(conversionTestC, copiesAHistoryWithAllThatItNamesOutside) {
    const mMatrixT<4> tilted = obliquePlacement();
    addPlane(items, "Ground");
    addPlane(items, "Tilted", tilted);
    addCircleLoop(addSketch(items, "Other", "Tilted", tilted), {2, 7}, 4);
    m3dFeatAlternateHistoryC history = addDrafted("E").getAlternateHistory();
    // The same name as the plane outside but 6 higher, so sketches in the history that name "XY"
    // mean this one.
    addPlane(history, "XY", makePlacement({0, 0, 6}));
    addCircleLoop(addSketch(history, "High", "XY", makePlacement({0, 0, 6})), {4, 1}, 5);
    // "Ground" lies outside the history, as does "Tilted" for the drilling below. A moved copy of
    // the history needs moved copies of these planes as well.
    addCircleLoop(addSketch(history, "Low", "Ground"), {-2, 3}, 6);
    addDrilling(history, "Hole", "Sk", "Tilted", tilted, 2, 3);
    addDrilling(history, "Pit", "Sk", "XY", makePlacement({8, 9, 6}), 1, 2);
    for (const mzComStringC sketchName : {"Sk", "Other", "High", "Low"})
        addExtrusion(history, "BASE", "On " + sketchName, sketchName, 7);

    // A clone with nothing but the body itself, exploded in place. Its cylinders are the pattern
    // for all expected images.
    const metaObjectC alone(part.cloneNode(), true);
    explodeDraftedExtrusions(alone.findChild<m3dPartItemsC>());
    const cylinderVectorC originals = cylindersOf(alone.findChild<m3dPartItemsC>());
    // The body where it stands and its reflection. The placements of the pattern copies are added
    // below.
    std::vector<mMatrixT<4>> motions{makePlacement({}), makeReflection(tilted.getTranslation(), tilted.getZAxis())};
    addPattern(items, "Row", "E", {{10, 0}, {20, 5}});
    addPattern(items, "Ring", "E", {{3, 9}, {8, -2}}, tilted).getPatternSketch().getRotCenterPoint().set({-4, 1});
    m3dFeatGenC mirror = addMirror(items, "M", "Tilted", {"E"});
    // Read before the conversions, which remove the patterns.
    items.forEachChildByKey<m3dFeatPatternC>([&](m3dFeatPatternC& pattern) {
        for (const mVectorT<2>& point : pattern.getPatternSketch().getPoints().getPoints())
            motions.push_back(computeInstancePlacement(pattern, point));
    });
    cylinderVectorC expected;
    for (const mMatrixT<4>& motion : motions)
        for (const m3dCylinderInfoS& image : imagesOf(originals, motion)) expected.push_back(image);

    // The copies come first and the drafted bodies are exploded last, so each copied history has
    // to be complete on its own.
    EXPECT_EQ(convertMirrorFeature(mirror), 1);
    explodeFeaturePatterns(items);
    explodeDraftedExtrusions(items);
    // Six cylinders, from two drillings and four bodies, times six motions: the body itself, the
    // mirror, two copies in the row and two in the ring.
    EXPECT_EQ(expected.size(), 36u);
    EXPECT_TRUE(sameCylinders(cylindersOf(items), expected));
    // The cylinders do not show on which plane a sketch claims to lie, so this is checked as well.
    expectSketchesInTheirPlanes(items, items);
}

TEST_F(conversionTestC, leavesAMirrorThatItCannotResolve) {
    addExtrusion(items, "BASE", "E", "Sk", 5);
    addExtrusion(items, "BASE", "NoSketch", "Lost", 5);
    addExtrusion(items, "BASE", "OnPlane", "XY", 5);
    addSweep(items, "Sweep", {"Sk"}).setString<"USED">("Sk");
    // "E" could be mirrored in each case, but one base that cannot be stops the whole mirror. "Sk"
    // is a sketch where a plane is needed, "Lost" does not exist, and the other three exist but
    // have no usable sketch or are no body of the right kind.
    const char* const cases[][2] = {{"", "E"},          {"Sk", "E"},       {"XY", "Lost"},
                                    {"XY", "NoSketch"}, {"XY", "OnPlane"}, {"XY", "Sweep"}};
    for (const auto& each : cases) {
        m3dFeatGenC mirror = addMirror(items, "M", each[0], {"E", each[1]});
        // Taken after the mirror was added, since a mirror that is refused stays in the list, and
        // so do those of the earlier rounds.
        const mzComStringC before = text();
        EXPECT_EQ(convertMirrorFeature(mirror), 0) << each[1];
        EXPECT_EQ(text(), before);
    }
}

} // namespace
