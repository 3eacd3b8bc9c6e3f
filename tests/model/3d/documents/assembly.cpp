/*
 * Checks how assemblies list, place, scale, convert and clean up their documents and mates. The
 * fixture builds one small tree and runs its tests three ways, with repeated members as copies, as
 * references, or as references written and read back, so counting a shared document twice shows as
 * a wrong result. Geometry is compared with that of a new pin put at the expected placements. The
 * tests after the fixture's own build trees of their own.
 */
#include "model/3d/recognition/holeProfile.h"
#include "tests/model/3d/documents/fixtures.h"

namespace {

using testing::ElementsAre;
using testing::Pointwise;

std::string endsOf(m3dMateC mate) { return joined(mate.getMateMembers().getAll()); }

std::string documentNamesOf(const metaNodeListC& nodes) {
    m3dNameListC names;
    for (const metaTreePtrT node : nodes) names.pushBack(m3dDocumentC(node).getName());
    return joined(names);
}

template<class Document>
Document named(Document document, const char* name) {
    document.template setString<"NAME">(name);
    return document;
}

m3dPartC makeNegative(m3dPartC part) {
    part.setKeyValue<"MTYP">("NEG");
    return part;
}

enum class sharingE { copies, references, referencesReadBack };

// top(pin, sub(pin, pin), sub again), in which what comes again is a copy or a reference. No test can tell which.
class assemblyTest : public standInTestC, public testing::WithParamInterface<sharingE> {
protected:
    // The pin is complete before it goes into sub, and sub holds both its pins before it is added
    // again, since a copy takes only what is there at that moment.
    assemblyTest() {
        top.setString<"NAME">("top");
        const m3dPartC pin = named(makePin(addMember(top, shift).getPart()), "pin");
        m3dAsmC sub = named(addMember(top, turn).getAssembly(), "sub");
        addAgain(sub, pin, shift);
        addAgain(sub, pin, flip);
        addAgain(top, sub, flip);
        writeAndRead();
    }

    void addAgain(const m3dAsmC& assembly, const m3dDocumentC& document,
                  const mMatrixT<4>& placement = makePlacement({})) {
        if (GetParam() == sharingE::copies)
            addMember(assembly, placement).setDocument(document.getNode(), true);
        else
            addReferringMember(assembly, document, placement);
    }
    void writeAndRead() {
        if (GetParam() == sharingE::referencesReadBack) top = writtenAndRead<m3dAsmC>(top);
    }
    // Paths count members from 1, outermost first: "2@1" is the first member of the assembly in
    // top's second member. The name before the first "@" stays empty.
    m3dMemberC memberAt(const char* path) const { return top.findMemberByReference(mzComStringC("@") + path); }
    m3dMateTransZC mate(const char* first, const char* second) { return addMate(viewAs<m3dAsmC>(top), first, second); }

    // Their order matters. A pin's sketch turns about its x axis, which all ways keep across `viewAlongY`.
    const mMatrixT<4> shift = makePlacement({10, 0, 0}), turn = makePlacement({0, 5, -3}, {0, 0, 1}, {1, 0, 0}),
                      flip = makeRotation({1, 2, 4}, {0, 1, 0}, 180);
    // One placement for each pin, in the order of the walk through the tree. In turn * shift the
    // pin is moved within sub first, then sub within top. flip * flip is a full turn and leaves a
    // pin where it was made.
    const std::vector<mMatrixT<4>> ways{shift, turn* shift, turn* flip, flip* shift, flip* flip};
    m3dAsmC top = metaObjectC::createNew<m3dAsmC>();
};

INSTANTIATE_TEST_SUITE_P(sharing, assemblyTest,
                         testing::Values(sharingE::copies, sharingE::references, sharingE::referencesReadBack));

// The walk enters a document before it goes on to the next member. Eight documents numbered from 5
// end at 12, and the second sub, sixth in line, gets 10. The member added here has no document and
// does not count.
TEST_P(assemblyTest, listsItsDocumentsOnceForEachWayToThem) {
    addMember(top);
    EXPECT_EQ(documentNamesOf(plain(top).getDocumentNodes()), "top pin sub pin pin sub pin pin");
    EXPECT_EQ(documentNamesOf(plain(top).getPartNodes()), "pin pin pin pin pin");
    EXPECT_EQ(plain(top).numberDocuments(5), 12);
    EXPECT_EQ(plain(top).findDocumentNode(10), memberAt("3").getDocument().getNode());
    EXPECT_FALSE(plain(top).findDocumentNode(4));
}

TEST_P(assemblyTest, itsGeometryIsThatOfItsPartsAsTheyArePlaced) {
    EXPECT_TRUE(sameCylinders(allCylindersOf(top), pinsAt(ways)));
    m3dCylinderListC seen;
    // With 0 only cylinders along or across the view are collected. Under turn a pin's z axis
    // points along y, so two pins lie across the view and give 2; flip merely reverses z, which
    // still gives 1.
    plain(top).collectCylinders(makePlacement({}), seen, 0);
    std::vector<int> orientations;
    for (const m3dCylinderInfoS& each : seen) orientations.push_back(each.orientation);
    EXPECT_THAT(orientations, ElementsAre(1, 2, 2, 1, 1));

    std::vector<mMatrixT<4>> expected;
    // The inverse of a way brings the view into the pin's own frame, and the way then brings the
    // pin's answer back out.
    for (const mMatrixT<4>& way : ways)
        expected.push_back(way *
                           sketchPlacementsOf(memberAt("1").getDocument(), way.getInverse() * viewAlongY()).at(0));
    EXPECT_THAT(sketchPlacementsOf(top, viewAlongY()), Pointwise(areClose(), expected));
    for (const mMatrixT<4>& placement : expected) EXPECT_NEAR(std::abs(placement.getZAxis().y()), 1, 1e-9);
}

TEST_P(assemblyTest, isScaledAndMovedAsAWhole) {
    // A mate that has a value keeps its free value: in bound 5 becomes 10 and -1 becomes -2, but
    // the 3 stays. The other has no value, so there 3 becomes 6. Moving changes none of them.
    m3dMateTransZC bound = mate("p@1", "p@2@1"), free = mate("p@1", "p@2@2");
    bound.setValue(5);
    bound.setFreeValue(3);
    bound.setMinValue(-1);
    free.setFreeValue(3);
    free.setMaxValue(4);
    top.getConnections().add().setMatrix(shift);

    EXPECT_EQ(plain(top).scale(2), 1);
    EXPECT_EQ(plain(top).transform(obliquePlacement()), 1);
    EXPECT_TRUE(sameCylinders(allCylindersOf(top), imagesOf(pinsAt(ways), obliquePlacement(), 2)));
    EXPECT_THAT(top.getConnections().getAt(0).getMatrix(), isCloseTo(obliquePlacement() * shift * shift));
    EXPECT_EQ(shapeOf(top.getMates()), "MATES(TRANSZ(MEMBER('p@1' 'p@2@1') VALUE(10) FREEVAL(3) MINVAL(-2)) "
                                       "TRANSZ(MEMBER('p@1' 'p@2@2') FREEVAL(6) MAXVAL(8)))");
}

TEST_P(assemblyTest, itsMembersAreScaledAndMovedOneByOneOrAsAList) {
    // A referenced pin is reached through several members, each scaled by a call of its own, and
    // must still end up twice as large, not four times.
    top.getMembers().forEach([&](m3dGeomOpBaseC& member) {
        member.scale(2);
        member.transform(obliquePlacement());
    });
    top.getMembers().scale(3);
    top.getMembers().transform(turn);
    const auto moved = imagesOf(pinsAt(ways), obliquePlacement(), 2);
    EXPECT_TRUE(sameCylinders(allCylindersOf(top), imagesOf(moved, turn, 3)));
}

TEST_P(assemblyTest, aMemberDoesNotScaleItsOwnAssemblyAsATool) {
    // The tool leads from the pin back to top. Were it followed, scaling member 1 would also scale
    // the offset at 2@1, which has to stay 10 here.
    addReferringTool(memberAt("1").getPart(), top);
    memberAt("1").scale(2);
    // Member 2's assembly can now be reached as a tool too. The offset inside it must go from 10
    // to 30, not 90, while member 1 goes from 20 to 60.
    addReferringTool(memberAt("1").getPart(), memberAt("2").getDocument());
    top.getMembers().scale(3);
    EXPECT_THAT(memberAt("1").getMatrix(), isCloseTo(makePlacement({60, 0, 0})));
    EXPECT_THAT(memberAt("2@1").getMatrix(), isCloseTo(makePlacement({30, 0, 0})));
}

TEST_P(assemblyTest, eachDocumentConvertsFromItsOwnUnit) {
    plain(top).setUnitBase(10, false);
    EXPECT_THAT(memberAt("1").getMatrix(), isCloseTo(makePlacement({1, 0, 0})));
    EXPECT_THAT(memberAt("2@1").getMatrix(), isCloseTo(shift));
    memberAt("1").getDocument().setUnitBase(4, false);

    // Top now starts from unit 10, the first pin from 4 and sub from an unset one, which counts as
    // 1. Top's offset becomes 1 * 10 / 0.5 = 20 and the pin's diameter 0.5 * 4 / 0.5 = 4, both
    // twice the original.
    plain(top).setUnitBase(0.5, true);
    EXPECT_TRUE(sameCylinders(allCylindersOf(top), imagesOf(pinsAt(ways), makePlacement({}), 2)));
    for (const metaTreePtrT node : top.getDocumentNodes())
        EXPECT_EQ(m3dDocumentC(node).getPreferences().getUnitBase(), 0.5);
}

TEST_P(assemblyTest, aMembersDocumentIsNotScaledOnceMoreAsATool) {
    const m3dPartC tool = makePin(memberAt("1").getPart().getToolDocuments().add().getPart());
    addReferringTool(memberAt("1").getPart(), memberAt("3").getDocument());
    // This closes a loop through top, and member 3's assembly is both a member's document and a
    // tool. Scaling by 2 and converting from 1 to 0.5 must still make 4 and no more.
    addReferringTool(tool, top);
    plain(top).scale(2);
    plain(top).setUnitBase(0.5, true);
    EXPECT_TRUE(sameCylinders(allCylindersOf(top), imagesOf(pinsAt(ways), makePlacement({}), 4)));
    EXPECT_TRUE(sameCylinders(allCylindersOf(tool), pinsAt({makePlacement({})}, 4)));
}

TEST_P(assemblyTest, aDocumentThatIsReachedFromInsideItselfContributesNothing) {
    // Both new members lead back to top, so a walk that did not stop at a document it is already
    // inside would not end.
    addReferringMember(top, top);
    addReferringMember(memberAt("2").getAssembly(), top);
    EXPECT_EQ(top.getDocumentNodes().size(), 8u);
    EXPECT_EQ(sketchPlacementsOf(top, viewAlongY()).size(), ways.size());
    plain(top).explodeFeaturePatterns(true);
    plain(top).setUnitBase(0.5, true);
    EXPECT_EQ(top.removeNegativeMembers(), 0);
    EXPECT_TRUE(sameCylinders(allCylindersOf(top), imagesOf(pinsAt(ways), makePlacement({}), 2)));
}

TEST_P(assemblyTest, aPathLeadsBackToItsMember) {
    m3dMemberC member = memberAt("2").getAssembly().getMembers().getAt(0);
    m3dMemberPathC path = top.getMemberPath(member);
    EXPECT_EQ(path.getText(), "2@1");
    EXPECT_EQ(top.findMemberByPath(path).getNode(), member.getNode());
    path.reset();
    for (const int32_t index : {1, 2, 0}) EXPECT_EQ(path.popLastIndex(), index);

    EXPECT_EQ(top.buildConnPointReference(member, "p"), "p@2@1");
    EXPECT_EQ(top.findConnPointByReference("p@2@1").getNode(), member.getPart().getConnections().getAt(0).getNode());
    mMatrixT<4> placement;
    EXPECT_TRUE(member.getMatrixInAssembly(top, placement));
    EXPECT_THAT(placement, isCloseTo(turn * shift));
    EXPECT_EQ(member.getOwnerAssembly().getRootAssembly().getNode(), top.getNode());
    EXPECT_FALSE(memberAt("1").getMatrixInAssembly(member.getOwnerAssembly(), placement));
    EXPECT_FALSE(member.getOwnerAssembly().buildMemberPath(path, memberAt("1")));

    const mzComStringC before = top.getNode().treeText();
    // Top has three members, sub two and a pin none. The last text is the smallest 32-bit integer,
    // whose sign cannot be turned without overflow. A lookup that fails must not add nodes, hence
    // the comparison of the tree's text.
    for (const char* nowhere : {"", "0", "-1", "4", "x", "1@1", "2@3", "-2147483648"})
        EXPECT_FALSE(memberAt(nowhere).isValid()) << nowhere;
    EXPECT_EQ(top.getNode().treeText(), before);
}

TEST_P(assemblyTest, aMateTakesOnlyEndsThatCanBeNamed) {
    memberAt("1").getPart().getConnections().add().setString<"NAME">("q@2");
    m3dMateTransZC joint = mate("old@3", "old");
    // The "@" in a name would be read as the start of a path, so the point "q@2" exists but cannot
    // be an end.
    EXPECT_FALSE(joint.setMembers(memberAt("1"), "p", memberAt("1"), "q@2"));
    EXPECT_FALSE(joint.setMembers(memberAt("1"), "unknown", memberAt("1"), "p"));
    EXPECT_FALSE(joint.setMembers(memberAt("1"), "p", memberAt("2"), "p"));
    EXPECT_FALSE(joint.getMateMembers().setConnPointNames("p", "q@2"));
    // These names are taken although the pins have no such points. The "@3" that is still there
    // shows that the refused calls left the paths alone.
    EXPECT_TRUE(joint.getMateMembers().setConnPointNames("a", "b"));
    EXPECT_EQ(endsOf(joint), "a@3 b@");
    EXPECT_TRUE(joint.setMembers(memberAt("2@2"), "p", memberAt("1"), "p"));
    EXPECT_EQ(endsOf(joint), "p@2@2 p@1");

    m3dMemberPathC paths[2];
    m3dConnPointC points[2];
    EXPECT_TRUE(joint.getMemberPaths(paths[0], paths[1]) && joint.getConnPoints(points[0], points[1]));
    EXPECT_EQ(paths[0].getText() + " " + paths[1].getText(), "2@2 1");
    EXPECT_EQ(points[0].getConnections().getParent(), memberAt("2@2").getDocument().getNode());
    EXPECT_FALSE(mate("p@1", "p@2").getConnPoints(points[0], points[1]));
}

TEST_P(assemblyTest, aMatesOrientationFollowsThePlacementsAlongItsPaths) {
    // In the pin the point's z axis is (-0.6, 0, 0.8). At p@2@1 turn makes it (0, 0.8, -0.6),
    // whose dot product with the one at p@1 is -0.48, and opposed axes give 1. Axes that agree
    // give 2. An end without a point gives 0, such as p@2, which leads to an assembly.
    const std::tuple<const char*, const char*, int> cases[] = {
        {"p@1", "p@3@1", 1}, {"p@1", "p@3@2", 2},     {"p@2@1", "p@2@2", 1}, {"p@1", "p@1", 2},
        {"p@1", "p@2@1", 1}, {"p@1", "unknown@1", 0}, {"p@2", "p@1", 0},     {"p@9", "p@1", 0}};
    for (const auto& [first, second, orientation] : cases)
        EXPECT_EQ(mate(first, second).getOrientation(), orientation) << first << ' ' << second;
}

TEST_P(assemblyTest, matesAreGrouped) {
    // Swapped ends make another connection, so mate 1 stands apart from 0 and 2. The pin has
    // neither x nor y, and mates 3 and 4 fall together although these names differ.
    const char* ends[][2] = {{"p@1", "p@2@1"}, {"p@2@1", "p@1"}, {"p@1", "p@2@1"}, {"x@1", "p@2@1"}, {"y@1", "p@2@1"}};
    for (const auto& each : ends) mate(each[0], each[1]);
    const m3dMatesC mates = top.getMates();
    const auto positions = [&](const metaBlockArrayT<m3dMateListC>& groups) {
        std::string text;
        for (const m3dMateListC& group : groups) {
            for (const m3dMateC& each : group) text += std::to_string(mates.indexOf(each.getNode()));
            text += ';';
        }
        return text;
    };
    EXPECT_EQ(positions(mates.groupByConnection()), "02;1;34;");
    EXPECT_EQ(positions(mates.groupBySecondPath()), "0234;1;");
    EXPECT_EQ(positions({mates.findByFirstPath(m3dMemberPathC("1")), mates.findBySecondPath(m3dMemberPathC("1"))}),
              "0234;1;");
}

TEST_P(assemblyTest, negativeMembersGoAndMatesKeepTheirMembers) {
    top = metaObjectC::createNew<m3dAsmC>();
    const m3dPartC negative = makeNegative(makePin(addMember(top).getPart()));
    m3dAsmC sub = addMember(top, turn).getAssembly();
    addAgain(sub, negative);
    makePin(addMember(sub, shift).getPart());
    addMate(sub, "p@1", "p@2");
    addAgain(top, negative);
    addAgain(top, sub, flip);
    const m3dPartC last = makeNegative(addMember(top).getPart());
    addAgain(sub, last);
    mate("p@2@2", "p@4@2");
    mate("p@3", "p@4@1");
    mate("p@4@9", "no path");
    writeAndRead();

    // Top loses members 1, 3 and 5 and sub loses 1 and 3, which makes 5. A copied sub has a
    // negative member of its own, but only one, since it was copied before the last part went into
    // sub.
    EXPECT_EQ(top.removeNegativeMembers(), GetParam() == sharingE::copies ? 6 : 5);
    writeAndRead();
    EXPECT_TRUE(sameCylinders(allCylindersOf(top), pinsAt({turn * shift, flip * shift})));
    EXPECT_EQ(top.getDocumentNodes().size(), 5u);
    // The subs move from 2 and 4 to 1 and 2, and the pin in them from 2 to 1, so p@4@2 becomes
    // p@2@1. An end at a removed member keeps its name and loses its path. There is no member for
    // the 9, so it stays.
    EXPECT_EQ(shapeOf(top.getMates()),
              "MATES(TRANSZ(MEMBER('p@1@1' 'p@2@1')) TRANSZ(MEMBER('p@' 'p@')) TRANSZ(MEMBER('p@2@9' 'no path')))");
    EXPECT_EQ(endsOf(memberAt("2").getAssembly().getMates().getAt(0)), "p@ p@1");
}

// The negative part goes from sub, but another part uses it as a tool, and a member of sub refers
// to the tool inside it; both must keep their documents, even through writing and reading. The
// mate lies in top, not in the assembly that is cleaned, and its path still has to follow the
// block.
TEST(assemblies, cleaningASubAssemblyKeepsWhatOthersNeedOfIt) {
    auto top = metaObjectC::createNew<m3dAsmC>();
    m3dAsmC sub = addMember(top).getAssembly();
    m3dPartC negative = named(makeNegative(addMember(sub).getPart()), "negative");
    const m3dPartC tool = named(negative.getToolDocuments().add().getPart(), "tool");
    m3dPartC block = addMember(sub).getPart();
    addReferringMember(sub, tool);
    addReferringTool(addMember(top).getPart(), negative);
    const m3dMateTransZC mate = addMate(viewAs<m3dAsmC>(top), "p@1@2", "p@2");

    EXPECT_EQ(sub.removeNegativeMembers(), 1);
    EXPECT_EQ(endsOf(mate), "p@1@1 p@2");
    EXPECT_EQ(top.findMemberByReference("p@1@1").getDocument().getNode(), block.getNode());
    const auto read = writtenAndRead<m3dAsmC>(top);
    EXPECT_EQ(read.findMemberByReference("@1@2").getDocumentName(), "tool");
    m3dPartC kept = read.findMemberByReference("@2").getPart().getToolDocuments().getAt(0).getPart();
    EXPECT_EQ(kept.getName(), "negative");
    EXPECT_EQ(kept.getToolDocuments().getAt(0).getDocumentName(), "tool");
}

TEST(assemblies, conversionsReachMembersAndToolsOnlyWhenAsked) {
    const struct {
        void (m3dDocumentC::*convert)(bool);
        bool inTools;
    } cases[] = {{&m3dDocumentC::explodeFeaturePatterns, true},
                 {&m3dDocumentC::convertBodyFeatures, true},
                 {&m3dDocumentC::convertSweepFeatures, true},
                 {&m3dDocumentC::explodeDraftedExtrusions, false}};
    // Parts filled this way start with the same names, so one list before and one after serve for
    // all of them. Each conversion must find something to change here, or the check that the lists
    // differ fails.
    const auto fill = [](m3dPartC part) {
        m3dPartItemsC items = makePin(part).getItems();
        addPattern(items, "row", "pin", {{10, 0}});
        for (const int z : {1, 2, 3})
            addCircleLoop(addSketch(items, mzComStringC::number(z), "", makePlacement({0, 0, 1.0 * z})), {}, z);
        addSweep(items, "sweep", {"1", "2", "3"});
        addExtrusion(items, "BASE", "both ways", "2", 4, m3dFeatParamFieldC::symmetric);
        m3dFeatExtrudeC drafted = addExtrusion(items, "BASE", "drafted", "3", 4);
        drafted.setNumber<"EXTDFTANGLE">(1);
        m3dFeatAlternateHistoryC history = drafted.getAlternateHistory();
        addExtrusion(history, "BASE", "straight", "3", 4);
        return items;
    };
    for (const auto& each : cases) {
        const auto top = metaObjectC::createNew<m3dAsmC>();
        m3dPartC part = addMember(addMember(top).getAssembly()).getPart();
        const m3dPartItemsC items = fill(part), toolItems = fill(part.getToolDocuments().add().getPart());
        const std::string before = namesOf(items);
        (plain(top).*each.convert)(false);
        EXPECT_EQ(namesOf(items), before);
        (plain(part).*each.convert)(false);
        const std::string after = namesOf(items);
        EXPECT_NE(after, before);
        EXPECT_EQ(namesOf(toolItems), before);

        const m3dPartItemsC otherItems = fill(addMember(top).getPart());
        (plain(top).*each.convert)(true);
        EXPECT_EQ(namesOf(otherItems), after);
        EXPECT_EQ(namesOf(toolItems), each.inTools ? after : before);
    }
}

TEST(assemblies, thePatternsOfASharedPartAreExplodedOnce) {
    const auto top = metaObjectC::createNew<m3dAsmC>();
    m3dPartC part = makePin(addMember(top).getPart());
    addReferringMember(top, part);
    m3dPartItemsC items = part.getItems();
    addPattern(items, "row", "pin", {{10, 0}});
    addPattern(items, "rows", "row", {{0, 20}});
    // Two patterns are exploded and one is left, so exploding yields a pattern anew. A second
    // visit through the referring member would show in these numbers.
    EXPECT_EQ(explodePatterns(top), 2);
    EXPECT_EQ(items.countChildrenByKey("FEATPATTERN"), 1);
}

TEST(assemblies, drillingsAreTheCutsOfAPartAndTheBodiesOfANegativeOne) {
    const auto top = metaObjectC::createNew<m3dAsmC>();
    const m3dAsmC sub = addMember(top).getAssembly();
    m3dPartC parts[] = {makePin(addMember(top).getPart()), makeNegative(makePin(addMember(sub).getPart()))};
    addReferringMember(sub, parts[0]);
    addReferringMember(sub, top);
    for (m3dPartC& part : parts) {
        m3dPartItemsC items = part.getItems();
        addCircleLoop(addSketch(items, "small", ""), {1, 2}, 0.5);
        addExtrusion(items, "CUT", "bore", "small", 9);
    }
    const cylinderVectorC before = allCylindersOf(top);

    m3dHoleDescriptionS hole;
    detectDrillingsInAssembly(hole, top);
    // Both parts listed "circle pin small bore" before. In the ordinary one the cut and its sketch
    // become the drilling; in the negative one the body and its circle do, and the cut stays. Each
    // part numbers its drillings from 1.
    EXPECT_EQ(namesOf(parts[0].getItems()), "circle pin Drilling 1");
    EXPECT_EQ(namesOf(parts[1].getItems()), "Drilling 1 small bore");
    EXPECT_TRUE(sameCylinders(allCylindersOf(top), before));
}

} // namespace
