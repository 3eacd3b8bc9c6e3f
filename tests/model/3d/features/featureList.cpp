/*
 * Exercises a part's feature list by finding, renaming, suffixing, counting and placing features,
 * and then what a single feature keeps, such as its history, annotations and foreign data. A name
 * is searched depth first, so a feature inside an earlier item's history hides a later one of that
 * name. The renaming tests therefore record the nodes that references lead to and compare them
 * after the change; where a rename is refused, the tree's text must stay the same. Some calls
 * build histories on demand, so the order of reading and comparing matters.
 */
#include "model/3d/features/foreignData.h"
#include "model/core/classes/classInstance.h"
#include "model/core/registry.h"
#include "tests/libs/platform/fixtures.h"
#include "tests/model/3d/fixtures.h"

namespace {

using feature = partTestC;

// Builds its history when it is asked for it, as a pattern does.
class lateHistoryC : public m3dFeatGenC {
public:
    using m3dFeatGenC::m3dFeatGenC;
    static constexpr const char* classKey = "LATEHISTORY";

    bool hasAlternateHistory() override { return true; }
    m3dFeatAlternateHistoryC getAlternateHistory() override {
        // The check of the count keeps a second call from adding a second plane.
        if (auto history = child<m3dFeatAlternateHistoryC>(); history.count() == 0) addPlane(history, "Late");
        return child<m3dFeatAlternateHistoryC>();
    }
};
const bool lateHistoryRegistered = registerClass<lateHistoryC, m3dFeatGenC>();

class featureNames : public partTestC {
protected:
    // Every kind of reference, and histories with and without a feature of an outer name.
    void buildReferences() {
        const m3dAbsPlaneC plane = addPlane(items, "P");
        items.insert(m3dOffsetPlaneC::create("Off", plane, true, 2, false));
        viewAs<m3dRotPlaneC>(addPlane(items, "Rot")).setParams(30, "Off", 1);
        addSketch(items, "S", "P");
        // E names the outer extrusion and one in its own history. Lid and Twin, which stand
        // inside, lead to the inner one, while Top and M lead to the outer.
        auto drafted = addExtrusion(items, "BASE", "E", "S", 5).getAlternateHistory();
        addSketch(drafted, "Half", "Rot");
        addExtrusion(drafted, "BASE", "E", "Half", 5);
        addSketchOnFace(drafted, "Lid", "E");
        addDrilling(drafted, "Inner", "Half", "P", makePlacement({}), 1, 1);
        addSketchOnFace(items, "Top", "E");
        addDrilling(items, "D1", "S", "P", makePlacement({}), 5, 1);
        addDrilling(items, "D2", "Own", "Off", makePlacement({}), 5, 1);
        addSketchOnFace(items, "Bottom", "D2 cut");
        addSweep(items, "W", {"S", "Top", "S"});
        // The empty name leads nowhere and gives the single null node among the targets.
        addExtrusion(items, "CUT", "Absent", "", 1);
        addMirror(drafted, "Twin", "Rot", {"E"});
        addMirror(items, "M", "Off", {"E", "D2 cut"});
        addDetailLevel(items, "coarse", {"S", "E", "D2 cut", "Half"});
        addDetailLevel(items, "fine", {"P", "Rot", "Own", "W"});
    }

    static void forEachFeature(const m3dFeatureBaseCollectionC& list, const std::function<void(m3dFeatGenC&)>& action) {
        list.forEach([&](m3dFeatGenC& item) {
            action(item);
            forEachFeature(item.findChild<m3dFeatAlternateHistoryC>(), action);
        });
    }

    // Where each reference leads, looked up from its own list outwards.
    std::vector<metaTreePtrT> targets() {
        std::vector<metaTreePtrT> found;
        forEachFeature(items, [&](m3dFeatGenC& user) {
            m3dNameListC names;
            if (const m3dFeatPatternC pattern(user.getNode()); pattern.isPattern())
                found.push_back(viewAs<m3dFeatPatternC>(user).getBaseFeature().getNode());
            else
                user.getReferencedNames(names);
            if (user.hasKey("MIRROR")) {
                names.pushBack(getMirrorPlaneName(user));
                getMirrorBaseFeats(user).forEach(
                    [&](const m3dFeatMirrorBaseFeatC& base) { names.pushBack(base.getName()); });
            }
            for (const mzComStringC& name : names) {
                // Climbs one list at a time while a history lacks the name. The outermost list
                // ends the climb even without a match, and a null node is then recorded.
                m3dFeatureBaseCollectionC list = user.getOwningList();
                while (list.hasKey<m3dFeatAlternateHistoryC>() && !list.findByName(name).isValid())
                    list = m3dFeatGenC(list.getParent()).getOwningList();
                found.push_back(list.findByName(name).getNode());
            }
        });
        part.child<m3dPartDetailLevelC>().getEntries().forEach([&](m3dPartDetailLevelEntryC& level) {
            for (const mzComStringC& name : level.getExcludeList().getAll())
                found.push_back(items.findByName(name).getNode());
        });
        return found;
    }
};

TEST_F(featureNames, areSearchedDepthFirst) {
    const auto drilling = addDrilling(items, "D", "S", "P", makePlacement({}), 5, 1);
    addSketch(items, "S", "P");
    items.add("BLEND");
    const auto late = items.add<lateHistoryC>();
    const auto last = addPlane(items, "Z");

    EXPECT_EQ(items.findByName("S").getOwningList().getParent(), drilling.getNode());
    EXPECT_FALSE(items.findByName("").isValid());
    // The stored search passes late without building its history. The failed search below has to
    // look inside and does build it, so the order of these checks matters.
    EXPECT_EQ(items.findStoredByName("Z").getNode(), last.getNode());
    EXPECT_FALSE(late.hasChild("HISTORY"));
    EXPECT_FALSE(items.findByName("missing").isValid());
    EXPECT_TRUE(late.hasChild("HISTORY"));
}

TEST_F(featureNames, leadToTheSameSketchesWhenTheWholeListIsAskedForItsCylinders) {
    addCircleLoop(addSketch(items, "", "P"), {}, 9);
    addDrilling(items, "D", "S", "P", makePlacement({}), 5, 1);
    addCircleLoop(addSketch(items, "S", "P"), {}, 7);
    items.add<lateHistoryC>();
    addCircleLoop(addSketch(items, "Late", "P"), {}, 8);
    // S finds the bore's sketch of radius 1, not the later one of 7. Case counts, so s finds
    // nothing; Late meets the plane in the late history before the sketch of 8; the empty name
    // does not find the unnamed sketch of 9. That leaves the drilling and one extrusion.
    for (const char* name : {"S", "s", "Late", "", "missing"}) addExtrusion(items, "BASE", "E", name, 2);

    EXPECT_TRUE(sameCylinders(cylindersOf(items), {{{}, {0, 0, 5}, 1}, {{}, {0, 0, 2}, 1}}));
}

TEST_F(featureNames, leadToTheSameNodesWhicheverFeatureIsRenamed) {
    buildReferences();
    const std::vector<metaTreePtrT> before = targets();
    ASSERT_EQ(std::count(before.begin(), before.end(), metaTreePtrT()), 1);

    forEachFeature(items, [&](m3dFeatGenC& each) {
        const mzComStringC name = each.getName();
        SCOPED_TRACE(name.toStdString());
        // The rename is tried from the outer list and from the feature's own. For a name that
        // occurs twice these can pick different features, such as the outer and the inner E.
        for (m3dFeatureBaseCollectionC list : {viewAs<m3dFeatureBaseCollectionC>(items), each.getOwningList()}) {
            const m3dFeatGenC renamed = list.findByName(name);
            ASSERT_TRUE(list.renameFeature(name, "New"));
            EXPECT_EQ(renamed.getName(), "New");
            EXPECT_EQ(targets(), before);
            ASSERT_TRUE(list.renameFeature("New", name));
            EXPECT_EQ(targets(), before);
        }
    });
}

TEST_F(featureNames, stayWhenARenamingWouldLeadReferencesAstray) {
    buildReferences();
    const mzComStringC text = part.getNode().treeText();
    // The first three lack a feature or have an empty name, and in the next two the new name is
    // taken. Half stands in E's history ahead of Top, so W would find it there instead of Top.
    const std::pair<const char*, const char*> cases[] = {
        {"missing", "New"}, {"", "New"}, {"S", ""}, {"S", "Top"}, {"Top", "S"}, {"Top", "Half"},
    };
    for (const auto& [from, to] : cases) EXPECT_FALSE(items.renameFeature(from, to)) << from << " to " << to;
    EXPECT_TRUE(items.renameFeature("S", "S"));
    EXPECT_EQ(part.getNode().treeText(), text);
}

// The bore's sketch in a drilling's history comes before a later item, and an item before a pattern's copy.
TEST_F(featureNames, areTakenOnlyWhereNoReferenceStrays) {
    const auto addDrillings = [&] {
        addDrilling(items, "D", "Bore", "XY", makePlacement({}), 5, 2);
        addSketch(items, "Plate", "XY");
    };
    const struct {
        const char *from, *to;
        std::function<void()> addRest;
        bool isRenamed;
    } cases[] = {
        {"Bore", "Plate", [&] { addExtrusion(items, "BASE", "Slab", "Plate", 3); }, false},
        {"Bore", "Plate", [] {}, true},
        {"Bore", "Plate",
         [&] {
             // No feature uses Plate here, but the level's entry would go over to the bore's
             // sketch.
             addDetailLevel(items, "coarse", {"Plate", "Lost"});
         },
         false},
        {"D", "Hole",
         [&] {
             addDetailLevel(items, "coarse", {"D", "Plate", "D"});
         },
         true},
        {"Plate", "Later",
         [&] {
             // Deep finds Plate outside its own list. If that became Later, the bore's sketch
             // beside Deep would be found first.
             auto history = addDrilling(items, "D2", "Later", "XY", makePlacement({}), 4, 1).getHistory();
             addExtrusion(history, "CUT", "Deep", "Plate", 2);
         },
         false},
        {"Pin_1", "Peg",
         [&] {
             // Row's copy is built and stands ahead of the extrusion of the same name, so Pin_1
             // means the copy for the rename, for Row2 and for Top.
             addExtrusion(items, "BASE", "Pin", "Plate", 3);
             addPattern(items, "Row", "Pin", {{7, 0}}).getAlternateHistory();
             addExtrusion(items, "CUT", "Pin_1", "Plate", 9);
             addPattern(items, "Row2", "Pin_1", {{0, 8}});
             addSketchOnFace(items, "Top", "Pin_1");
         },
         true},
        {"Plate", "Pin_1",
         [&] {
             // Row2 relies on a copy that Row, standing behind it, has not built yet. A sketch
             // called Pin_1 would be found before that copy.
             addExtrusion(items, "BASE", "Pin", "Plate", 3);
             addPattern(items, "Row2", "Pin_1", {{0, 8}});
             addPattern(items, "Row", "Pin", {{7, 0}});
         },
         false},
        {"Peg", "Inner",
         [&] {
             // Inner stands behind Peg within Pin, but Row stands ahead of Peg and its copy of Pin
             // brings an Inner along, which OnPeg would meet first.
             m3dFeatAlternateHistoryC history = addExtrusion(items, "BASE", "E", "Plate", 6).getAlternateHistory();
             addPattern(history, "Row", "Pin", {{7, 0}});
             addSketch(history, "Peg", "XY");
             addExtrusion(history, "CUT", "OnPeg", "Peg", 3);
             m3dFeatAlternateHistoryC copied = addExtrusion(history, "BASE", "Pin", "Plate", 4).getAlternateHistory();
             addSketch(copied, "Inner", "XY");
         },
         false},
    };
    for (const auto& [from, to, addRest, isRenamed] : cases) {
        SCOPED_TRACE(std::string(from) + " to " + to);
        items.clear();
        // Clearing the items leaves the part's detail levels, so those of the round before are
        // removed separately.
        part.removeChild("PARTLOD");
        addDrillings();
        addRest();
        // `targets` builds the expansions, which this copy lacks. It has no detail levels either.
        m3dPartItemsC untouched(items.cloneNode(), true);
        const mzComStringC untouchedText = untouched.getNode().treeText();
        // Without its levels the clone also accepts the rename that a level alone forbids, which
        // is Bore to Plate with Plate excluded.
        EXPECT_EQ(untouched.renameFeature(from, to), isRenamed || part.hasChild("PARTLOD"));
        EXPECT_EQ(untouched.getNode().treeText() != untouchedText, isRenamed || part.hasChild("PARTLOD"));
        const std::vector<metaTreePtrT> before = targets();
        const mzComStringC text = part.getNode().treeText();
        EXPECT_EQ(items.renameFeature(from, to), isRenamed);
        EXPECT_EQ(part.getNode().treeText() != text, isRenamed);
        EXPECT_EQ(targets(), before);
        // A suffix changes the names of the whole list together, so it goes through even where the
        // single rename was refused.
        EXPECT_TRUE(items.appendSuffixToNames("_X"));
        EXPECT_EQ(targets(), before);
    }
}

TEST_F(featureNames, getNoSuffixThatLeadsAReferenceAstray) {
    addSketch(items, "S", "P");
    const auto history = addDrilling(items, "D", "S", "P", makePlacement({}), 5, 2).getHistory();
    // With the suffix, the bore's S in D would become S_X as well and stand ahead of this one, so
    // Slab would change its sketch.
    addSketch(items, "S_X", "P");
    addExtrusion(items, "BASE", "Slab", "S_X", 3);
    const mzComStringC text = part.getNode().treeText();
    EXPECT_FALSE(viewAs<m3dFeatureBaseCollectionC>(history).appendSuffixToNames("_X"));
    EXPECT_EQ(part.getNode().treeText(), text);
}

TEST_F(featureNames, keepTheirReferencesUnderASuffix) {
    buildReferences();
    // The name of this one stands for the sketch in an earlier history.
    addSketch(items, "Own", "P");
    addExtrusion(items, "CUT", "Shadowed", "Own", 1);
    const std::vector<metaTreePtrT> before = targets();
    // A suffix on the inner list must also reach references from outside, such as the coarse
    // level's entry for Half.
    EXPECT_TRUE(items.findByName("E").getAlternateHistory().appendSuffixToNames("_ALT"));
    EXPECT_EQ(namesOf(items.findByName("E").getAlternateHistory()), "Half_ALT E_ALT Lid_ALT Inner_ALT Twin_ALT");
    EXPECT_EQ(targets(), before);
    EXPECT_TRUE(items.appendSuffixToNames("_X"));
    EXPECT_EQ(targets(), before);
}

// "Hole 2" could be one of the row's copies, which are not there yet.
TEST_F(featureNames, getASuffixBeforeAPatternMakesItsCopies) {
    const mMatrixT<4> frame = obliquePlacement();
    addPlane(items, "Top", frame);
    addCircleLoop(addSketch(items, "S", "Top", frame), {1, 2}, 3);
    addExtrusion(items, "CUT", "Hole", "S", 5);
    addPattern(items, "Row", "Hole", {{6, 0}}, frame).getPatternSketch().getSketchOn().getFaceParam().setName("Hole");
    addCircleLoop(addSketch(items, "Hole 2", "Top", frame), {7, 4}, 8);
    addExtrusion(items, "CUT", "B", "Hole 2", 9);
    const cylinderVectorC expected = cylindersOf(m3dPartItemsC(items.cloneNode(), true));

    for (const bool isCopyExcluded : {false, true}) {
        const metaObjectC copy(part.cloneNode(), true);
        auto list = copy.findChild<m3dPartItemsC>();
        if (isCopyExcluded) addDetailLevel(list, "Coarse", {"Hole_1"});
        const mzComStringC text = copy.getNode().treeText();
        EXPECT_FALSE(list.renameFeature("Hole 2", "Row"));
        // Hole_1 is what the row's copy will be called. S may take that name as long as nothing
        // refers to the copy, but an exclusion entry does, and it would then lead to the sketch.
        EXPECT_EQ(list.renameFeature("S", "Hole_1"), !isCopyExcluded);
        EXPECT_EQ(copy.getNode().treeText() == text, isCopyExcluded);

        EXPECT_TRUE(list.appendSuffixToNames("_X"));
        EXPECT_EQ(list.findStoredByName("Row_X").explode(), 1);
        EXPECT_TRUE(sameCylinders(cylindersOf(list), expected));
        list.forEachChildByKey<m3dSketchC>(
            [&](m3dSketchC& sketch) { EXPECT_EQ(sketch.getSketchOn().getPlaneName(), "Top_X"); });
    }
}

// The column is only found by way of the row's copy.
TEST_F(featureNames, areNotTakenFromCopiesAroundAHistory) {
    addSketch(items, "S", "P");
    addExtrusion(items, "CUT", "Pin", "S", 5);
    addPattern(items, "Row", "Pin", {{6, 0}});
    addPattern(items, "Column", "Pin_1", {{0, 7}});
    m3dFeatAlternateHistoryC history = addExtrusion(items, "BASE", "E", "S", 8).getAlternateHistory();
    addSketch(history, "Inner", "P");
    addSketchOnFace(history, "OnPin", "Pin_1");
    addSketchOnFace(history, "OnColumn", "Column_SKETCH_1");
    // Inner under its new name would hide the row's copy from OnPin. Finding this out means
    // looking at copies, and the text shows that none is left in the tree.
    const mzComStringC text = part.getNode().treeText();
    EXPECT_FALSE(history.renameFeature("Inner", "Pin_1"));
    EXPECT_EQ(part.getNode().treeText(), text);
}

TEST_F(featureNames, getASuffixOnceEvenWhereAnotherHasItAlready) {
    EXPECT_FALSE(items.appendSuffixToNames("_X"));
    for (const char* name : {"A", "A_X", "A", ""}) addSketch(items, name, "P");
    auto sweep = addSweep(items, "W", {"A_X", "A", ""});
    EXPECT_TRUE(items.appendSuffixToNames("_X"));
    // Changed one after another, A would become A_X and then be caught by the change from A_X to
    // A_X_X. The suffix is added once, and the sweep's empty reference stays empty although the
    // unnamed sketch becomes _X.
    EXPECT_EQ(namesOf(items), "A_X A_X_X A_X _X W_X");
    EXPECT_EQ(joined(sweep.getSketchList().getAll()), "A_X_X A_X ");
}

TEST_F(featureNames, areCountedOnceForEachReference) {
    buildReferences();
    const auto late = items.add<lateHistoryC>();
    // P has 4 from Off, S, D1 and Inner inside E's history, and S has 3 because W names it twice.
    // Half has 0, since its user inside E has a nearer Half, and W has 0, as entries of detail
    // levels do not count.
    const std::pair<const char*, int> cases[] = {{"P", 4}, {"Off", 3}, {"S", 3}, {"E", 2}, {"Half", 0}, {"W", 0}};
    for (const auto& [name, count] : cases) {
        EXPECT_EQ(items.renameReferences(name, name), count) << name;
        EXPECT_EQ(items.renameReferences(name, "New"), count) << name;
        EXPECT_EQ(items.renameReferences(name, "New"), 0) << name;
    }
    EXPECT_FALSE(late.hasChild("HISTORY"));
}

TEST_F(featureNames, tellWhoIsBuiltOnWhom) {
    buildReferences();
    addSweep(items, "Mixed", {"S", "P", "Top"});
    EXPECT_EQ(joined(items.getReferencingNames("S")), "E W W Mixed");
    EXPECT_EQ(joined(items.getReferencingNames("E")), "Top");
    EXPECT_EQ(joined(items.getReferencingNames("")), "");
    // With true, the plane P is left out and the sketches remain.
    EXPECT_EQ(joined(items.getReferencedNamesOf("Mixed", false)), "S P Top");
    EXPECT_EQ(joined(items.getReferencedNamesOf("Mixed", true)), "S Top");
    EXPECT_EQ(joined(items.getReferencedNamesOf("missing", true)), "");
}

TEST_F(feature, isInsertedWhereItIsWanted) {
    EXPECT_FALSE(items.getLast().isValid());
    const auto middle = addPlane(items, "B");
    items.insert(m3dAbsPlaneC::create("A", {}, false), false, middle.getNode());
    addSketch(items, "D", "B");
    // The third argument is the node to go in front of and the fourth the one to go behind, so C
    // lands between B and D.
    items.insert(m3dAbsPlaneC::create("C", {}, true), true, {}, middle.getNode());
    EXPECT_EQ(namesOf(items), "A B C D");
    EXPECT_EQ(items.findByKey("SKETCH").getNode(), items.getLast().getNode());
}

TEST_F(feature, withoutAClassGivesTheDefaults) {
    auto unknown = grow<m3dFeatGenC>("X");
    m3dCylinderListC cylinders{{}};
    m3dNameListC names;
    EXPECT_EQ(unknown.collectCylinders(cylinders), 0);
    EXPECT_EQ(unknown.explode(), 1);
    EXPECT_EQ(unknown.getReferencedNames(names), 1);
    EXPECT_FALSE(unknown.isAlignedWith({0, 0, 1}));
    EXPECT_EQ(unknown.scale(2), 1);
    EXPECT_FALSE(unknown.getThreadAnnotationSet().isValid());
    EXPECT_FALSE(unknown.hasAlternateHistory());
    EXPECT_EQ(shapeOf(unknown), "X");

    unknown.getAlternateHistory();
    unknown.getAnnotationSets();
    // The thread set is made here because the annotation sets now exist. Asking for it earlier
    // gave nothing and left the node a bare X.
    unknown.getThreadAnnotationSet();
    EXPECT_TRUE(unknown.hasAlternateHistory());
    EXPECT_EQ(shapeOf(unknown), "X(HISTORY ANNOTATIONSETS(ANNOTATIONSETTHREAD))");
    EXPECT_FALSE(m3dFeatGenC().getAlternateHistory().isValid());
}

TEST_F(feature, tellsWhatItDoesToTheSolid) {
    // BASE gives 0, CUT gives 1, and kinds that do neither, the unknown X included, give 2. For a
    // sweep SOLIDOP decides: 0.9 is cut down to 0 instead of being rounded, and 2 counts as 1.
    const std::pair<const char*, int> cases[] = {
        {"BASE", 0},
        {"CUT", 1},
        {"DRILLING", 1},
        {"SWEEP", 0},
        {"SWEEP(SOLIDOP(0.9))", 0},
        {"SWEEP(SOLIDOP(2))", 1},
        {"PLANE", 2},
        {"SKETCH", 2},
        {"BLEND", 2},
        {"X", 2},
    };
    for (const auto& [shape, operation] : cases)
        EXPECT_EQ(grow<m3dFeatGenC>(shape).getSolidOperation(), operation) << shape;
}

TEST_F(feature, isLeftOutByDetailLevels) {
    auto first = addDetailLevel(items, "coarse", {"A", "B", "A"});
    auto second = addDetailLevel(items, "coarse", {"C"});
    addDetailLevel(items, "fine", {"D"});
    auto levels = m3dPartDetailLevelC::ofPartAbove(items);
    EXPECT_EQ(joined(levels.getEntryNames()), "coarse coarse fine");
    EXPECT_EQ(levels.getEntry("coarse").getNode(), first.getNode());
    EXPECT_FALSE(levels.getEntry("missing").isValid());
    // Two entries share this name. getEntry gives the first, while the exclusion test also reaches
    // C in the second.
    EXPECT_TRUE(levels.isFeatureExcluded("coarse", "C"));
    EXPECT_FALSE(levels.isFeatureExcluded("coarse", "D"));

    // A occurs twice and the later one gives way, so A B A becomes A B X Y. The empty replacement
    // below simply removes C.
    levels.replaceExcludedFeature("A", {"X", "Y"});
    levels.replaceExcludedFeature("C", {});
    EXPECT_EQ(joined(first.getExcludeList().getAll()), "A B X Y");
    EXPECT_EQ(second.getExcludeList().count(), 0);
}

TEST_F(feature, hasOneFaceColorAndKeepsItsOtherAnnotations) {
    m3dFeatGenC body = items.add("BASE");
    mVectorT<3> color(7, 7, 7);
    EXPECT_FALSE(body.getFaceColor(color));
    EXPECT_FALSE(body.removeFaceColor());
    EXPECT_EQ(shapeOf(body), "BASE");

    auto set = body.getAnnotationSets().getSet("ANNOTATIONSETFEAT");
    auto remark = mRCClassInstanceC::create();
    // The name merely contains that of the colour record, so this annotation must not be read,
    // replaced or removed as a colour.
    remark.setName("About SYS_FaceAttributeColor");
    set.add("ANNOTATIONFEAT").setFacd(remark.toString());
    body.setFaceColor({1, 0, 0});
    body.setFaceColor({0.1, 0.25, 1});
    EXPECT_EQ(shapeOf(set.getAt(1).readRecord()),
              "RCCINS(NAME('SYS_FaceAttributeColor') RCIPL(RCIPD(NAME('R') VALUE(0.1)) "
              "RCIPD(NAME('G') VALUE(0.25)) RCIPD(NAME('B') VALUE(1))))");
    EXPECT_TRUE(body.getFaceColor(color));
    EXPECT_THAT(color, isCloseTo(mVectorT<3>(0.1, 0.25, 1)));

    // With a colour in two sets, none is given. Removal takes the one in the feature's set, after
    // which the copy in the face set is the single colour left and is read again.
    body.getAnnotationSets().getSet("ANNOTATIONSETFACE").append(set.getLast(), true);
    EXPECT_FALSE(body.getFaceColor(color));
    EXPECT_TRUE(body.removeFaceColor());
    EXPECT_FALSE(body.removeFaceColor());
    EXPECT_EQ(set.count(), 1);
    EXPECT_TRUE(body.getFaceColor(color));
}

TEST_F(feature, keepsItsForeignDataUntilAnotherFileIsRead) {
    const scratchFolderC folder;
    m3dFeatGenC body = items.add("BASE");
    const mzComStringC copy(folder / u"copy");
    EXPECT_EQ(saveForeignData(body, copy), 0);

    EXPECT_EQ(loadForeignData(body, "OLD", "1", mzComStringC(folder.write(u"old.dat", "first"))), 1);
    EXPECT_EQ(loadForeignData(body, "NEW", "2", mzComStringC(folder.write(u"new.dat", "second"))), 1);
    // A file that is missing gives 0 and leaves what NEW stored.
    EXPECT_EQ(loadForeignData(body, "LOST", "3", mzComStringC(folder / u"missing")), 0);
    EXPECT_EQ(shapeOf(getForeignInfo(body)), "FEATINFO(FMTNAME('NEW') FMTVERSION('2') FILENAME('new.dat'))");
    // The information and the data are the two children, and a second load replaces them instead
    // of adding more.
    EXPECT_EQ(body.getChildCount(), 2);
    EXPECT_EQ(getForeignDataText(body), "second");
    EXPECT_EQ(saveForeignData(body, copy), 1);
    EXPECT_EQ(platform::readFile(folder / u"copy"), "second");
}

} // namespace
