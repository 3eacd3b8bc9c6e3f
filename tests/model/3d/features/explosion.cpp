/*
 * Replaces a drafted feature by the features of its alternate history and checks what that does to
 * the rest of the part. The fixture sets up the list, the tests add users of its names, explode E
 * and compare names, references, detail levels and cylinders. The history's features come out at
 * E's place with "_ALT_" and E's name as a suffix, and references to E pass to the last of them.
 * Expected cylinders are read before the explosion, because E leaves the list with it.
 */
#include "tests/model/3d/fixtures.h"

namespace {

// The drafted extrusion E of the sketch S on the plane P, whose history is another pair on the plane Q.
class explosionTestC : public partTestC {
protected:
    explosionTestC() {
        addPlane(items, "P");
        addPlane(items, "Q");
        // S gets no loop here, so E brings no cylinder of its own. The one of radius 1 in the
        // history joins the list's cylinders when E is exploded.
        sketch = addSketch(items, "S", "P");
        drafted = addExtrusion(items, "BASE", "E", "S", 5);
        drafted.setNumber<"EXTDFTANGLE">(-2);
        history = drafted.getAlternateHistory();
        addCircleLoop(addSketch(history, "S2", "Q"), {}, 1);
        addExtrusion(history, "BASE", "E2", "S2", 5);
    }

    m3dSketchC sketch;
    m3dFeatExtrudeC drafted;
    m3dFeatAlternateHistoryC history;
};

TEST_F(explosionTestC, handsAllThatLedToTheFeatureToItsSuccessor) {
    m3dSketchC onFace = addSketchOnFace(items, "K", "E", obliquePlacement());
    addPattern(items, "A", "E", {{10, 0}}).getAlternateHistory();
    addPattern(items, "B", "E", {{20, 0}});
    m3dPartDetailLevelEntryC level = addDetailLevel(items, "Coarse", {"K", "E", "A"});
    drafted.explodeIfDrafted();

    // S and its plane P go with E because nothing else uses them, while Q stays for S2.
    EXPECT_EQ(namesOf(items), "Q S2_ALT_E E2_ALT_E K A B");
    EXPECT_EQ(joined(items.getReferencingNames("E2_ALT_E")), "K A B");
    EXPECT_THAT(onFace.getSketchOn().getFacePoint(), isCloseTo(obliquePlacement().getTranslation()));
    EXPECT_EQ(joined(level.getExcludeList().getAll()), "K S2_ALT_E E2_ALT_E A");
    EXPECT_EQ(cylindersOf(items).size(), 3u);
}

TEST_F(explosionTestC, leavesWhatHasNoDraftOrNoHistory) {
    drafted.setNumber<"EXTDFTANGLE">(1e-13);
    m3dFeatGenC bare = items.add("DRILLING"), read = items.add("DRILLING");
    cylindersOf(read);
    // The text is taken after the cylinders are read, so whatever that reading adds to the tree is
    // already in it.
    const mzComStringC before = part.getNode().treeText();
    drafted.explodeIfDrafted();
    EXPECT_EQ(bare.explode(), 0);
    EXPECT_EQ(read.explode(), 0);
    EXPECT_EQ(part.getNode().treeText(), before);
}

TEST_F(explosionTestC, keepsThePlanesThatAnythingUses) {
    const std::function<void(m3dFeatureBaseCollectionC&)> users[] = {
        [](auto& list) { addSketch(list, "Other", "P"); },
        [](auto& list) { addDrilling(list, "Hole", "Bore", "P", makePlacement({}), 1, 1); },
        [](auto& list) { addPattern(list, "Pat", "E", {}).getPatternSketch().getSketchOn().setPlaneName("P"); },
        [](auto& list) { list.add("MIRROR").template setString<"MIRRORPLANENAME">("P"); },
    };
    for (const auto& addUser : users) {
        m3dPartItemsC list(items.cloneNode(), true);
        addUser(list);
        EXPECT_EQ(list.findByName("E").explodeIntoAlternateHistory(), 1);
        EXPECT_THAT(namesOf(list), testing::StartsWith("P Q S2_ALT_E E2_ALT_E "));
    }
}

TEST_F(explosionTestC, removesOnlyTheListsOwnSketchesAndPlanes) {
    m3dFeatDrillingC hole = addDrilling(items, "Hole", "S", "Q", makePlacement({}), 1, 1);
    items.insert(hole, false, sketch.getNode());
    items.insert(items.add("BLEND"), false, sketch.getNode()).setName("Round");
    // S now lies on a face of Round instead of on P. Round is no plane and S no longer names P, so
    // neither of them goes with the sketch.
    sketch.removeChild<m3dSketchOnC>();
    sketch.getSketchOn().getFaceParam().setName("Round");
    drafted.explodeIfDrafted();
    EXPECT_EQ(namesOf(items), "P Q Hole Round S2_ALT_E E2_ALT_E");
    EXPECT_EQ(namesOf(hole.getHistory()), "S Hole cut");
}

TEST_F(explosionTestC, keepsBodiesOnTheirSketches) {
    addExtrusion(items, "CUT", "OnHistory", "S2", 3);
    addCircleLoop(addSketch(items, "S2_ALT_E", "Q"), {}, 4);
    addExtrusion(items, "CUT", "OnTakenName", "S2_ALT_E", 7);
    cylinderVectorC expected = cylindersOf(items);
    expected.push_back(cylindersOf(history).at(0));
    drafted.explodeIfDrafted();
    // "_ALT_E" would give S2 a name that is taken, so the suffix gets a 2 for both features of the
    // history. OnHistory, which found S2 inside E, follows it to the new name.
    EXPECT_EQ(namesOf(items), "Q S2_ALT_E2 E2_ALT_E2 OnHistory S2_ALT_E OnTakenName");
    EXPECT_TRUE(sameCylinders(cylindersOf(items), expected));
}

// The pit's sketch would come behind S.
TEST_F(explosionTestC, keepsBodiesOnSketchesDeeperInTheHistory) {
    // The radii tell the sketches apart: OnPit cuts with the pit's 6 and would have 7 if its
    // reference led to this S.
    addCircleLoop(sketch, {4, 3}, 7);
    addDrilling(history, "Pit", "S", "Q", obliquePlacement(), 2, 6);
    addExtrusion(history, "CUT", "OnPit", "S", 8);
    const cylinderVectorC expected = cylindersOf(history);
    ASSERT_EQ(expected.size(), 3u);
    addExtrusion(items, "CUT", "Last", "S", 9);
    drafted.explodeIfDrafted();
    EXPECT_EQ(namesOf(items), "P Q S S2_ALT_E E2_ALT_E Pit_ALT_E OnPit_ALT_E Last");
    // Last was there to keep S in the list. Without it the cylinders must again be those of the
    // history.
    items.getLast().getNode().destroy();
    EXPECT_TRUE(sameCylinders(cylindersOf(items), expected));
}

// Coming out in front of E, the cut deeper in its history would be the first of that name.
TEST_F(explosionTestC, handsReferencesToNoNamesakeDeeperInTheHistory) {
    m3dFeatAlternateHistoryC inner = addDrilling(history, "Pit", "Bore", "Q", makePlacement({}), 3, 2).getHistory();
    addExtrusion(inner, "CUT", "E", "Bore", 4);
    addExtrusion(history, "BASE", "Last", "S2", 7);
    m3dSketchC onFace = addSketchOnFace(items, "K", "E");
    drafted.explodeIfDrafted();
    EXPECT_EQ(onFace.getSketchOn().getFaceParam().getName(), "Last_ALT_E");
}

// E2 would become "E2_ALT_1", which is what the row's copy is called as soon as there is one.
TEST_F(explosionTestC, takesNoNameOfACopyThatIsRepeated) {
    drafted.setName("1");
    addCircleLoop(addSketch(items, "S3", "Q"), {}, 3);
    addExtrusion(items, "CUT", "E2_ALT", "S3", 7);
    addPattern(items, "Row", "E2_ALT", {{10, 0}});
    addPattern(items, "Column", "E2_ALT_1", {{0, 20}});
    // A clone is read so that the row in items still lacks its copy when E is exploded. The three
    // cylinders are E2_ALT, the row's copy and the column's copy of that.
    cylinderVectorC expected = cylindersOf(m3dPartItemsC(items.cloneNode(), true));
    ASSERT_EQ(expected.size(), 3u);
    expected.push_back(cylindersOf(history).at(0));
    drafted.explodeIfDrafted();
    EXPECT_EQ(namesOf(items), "P Q S2_ALT_12 E2_ALT_12 S3 E2_ALT Row Column");
    EXPECT_TRUE(sameCylinders(cylindersOf(items), expected));
}

TEST_F(explosionTestC, repeatsEverySolidOfTheHistory) {
    addExtrusion(history, "CUT", "E3", "S2", 2);
    addPattern(items, "Pat", "E", {{10, 0}});
    cylinderVectorC expected = cylindersOf(history);
    for (const m3dCylinderInfoS& image : imagesOf(expected, makePlacement({10, 0, 0}))) expected.push_back(image);
    m3dPartDetailLevelEntryC level = addDetailLevel(items, "Coarse", {"Pat"});
    drafted.explodeIfDrafted();
    // The history has two solids, so a second pattern joins the first: two cylinders and their
    // images at 10 make four.
    EXPECT_EQ(namesOf(items), "Q S2_ALT_E E2_ALT_E E3_ALT_E Pat_CPY Pat");
    EXPECT_EQ(joined(level.getExcludeList().getAll()), "Pat_CPY Pat");
    EXPECT_TRUE(sameCylinders(cylindersOf(items), expected));
}

} // namespace
