/*
 * Checks how parts, and documents in general, respond to scaling, moving and unit changes, what
 * they hand out as cylinders and cosmetic sketches, and how a container swaps its document. The
 * fixture holds one pin; its tests often call through a plain document view and then look at the
 * same tree through the part or its items. Later tests grow small trees from text and compare
 * their shape, so nodes that a call adds or loses also show.
 */
#include "model/3d/annotations/customDimension.h"
#include "model/core/registry.h"
#include "tests/model/3d/documents/fixtures.h"

namespace {

using testing::ElementsAre;
using testing::Pointwise;

class partDocumentTest : public standInTestC {
protected:
    // The items are a handle into this part's tree, so the part has to be declared first: members
    // are initialised in the order of their declaration.
    m3dPartC part = metaObjectC::createNew<m3dPartC>();
    m3dPartItemsC items = makePin(viewAs<m3dPartC>(part)).getItems();

    m3dPartC addTool() { return makePin(part.getToolDocuments().add().getPart()); }
};

// One point of everything that follows the part.
std::vector<mVectorT<3>> landmarksOf(m3dPartC part) {
    const auto pointIn = [&](const char* key) { return m3dAnnotationPointC(nodeOf(part, key)).getPoint().getVector(); };
    std::vector<mVectorT<3>> points{pointIn("ANNOTATIONPOINT"), pointIn("ANNOCUSTDIMREFPOINT"),
                                    part.getConnections().findByName("p").getMatrix().getTranslation()};
    m3dAnnotationCosSketchC sketch = part.gatherCosmeticSketches()[0];
    points.push_back(sketch.getMatrix().transformPoint2d(m3dLineC(sketch.getCosShapes().getFirst()).getEndPoint()));
    // The middle of a cylinder is the same whichever end comes first, so a change that swaps start
    // and end makes no difference. The part must have a tool.
    for (const m3dDocumentC& each : {plain(part), part.getToolDocuments().getAt(0).getDocument()}) {
        const m3dCylinderInfoS cylinder = allCylindersOf(each).at(0);
        points.push_back((cylinder.start + cylinder.end) / 2);
    }
    return points;
}

TEST_F(partDocumentTest, allOfItFollowsAChangeAndItsOpposite) {
    addTool();
    part.getToolDocuments().getAt(0).transformPlacement(obliquePlacement());
    part.getAnnotationSets().child<m3dAnnotationSetPointC>().add<m3dAnnotationPointC>().getPoint().set({7, 8, 9});
    auto dimension = part.getAnnotationSets().child<m3dAnnotationSetCustomDimC>().add<m3dAnnotationCustomDimP2PC>();
    dimension.getRefPoints().add().getPoint().set({-1, 5, 2});
    part.getBoundingBox().getPoints().appendPoints({{0, 1, 3}, {2, 3, 7}});

    using change = std::function<void(m3dDocumentC&)>;
    const auto move = [](const mMatrixT<4>& by) -> change {
        return [=](auto& each) { EXPECT_EQ(each.transform(by), 1); };
    };
    const auto scale = [](double by) -> change { return [=](auto& each) { EXPECT_EQ(each.scale(by), 1); }; };
    const auto convert = [](double unit) -> change { return [=](auto& each) { each.setUnitBase(unit, true); }; };
    const mMatrixT<4> still = makePlacement({}), turn = obliquePlacement(),
                      mirror = makeReflection({1, 1, 1}, {1, 2, 2});
    // Points are scaled first and moved after. An unset unit counts as 1, so converting to 25.4
    // divides lengths by 25.4, and converting to 1 undoes that. A reflection is its own opposite.
    const struct {
        change there, back;
        mMatrixT<4> matrix;
        double factor;
    } cases[] = {{scale(2.5), scale(0.4), still, 2.5},
                 {convert(25.4), convert(1), still, 1 / 25.4},
                 {move(turn), move(turn.getInverse()), turn, 1},
                 {move(mirror), move(mirror), mirror, 1}};

    const auto before = landmarksOf(viewAs<m3dPartC>(part));
    for (const auto& each : cases) {
        auto document = writtenAndRead<m3dDocumentC>(part);
        const auto read = viewAs<m3dPartC>(document);
        auto images = before;
        for (mVectorT<3>& point : images) point = each.matrix * (point * each.factor);
        each.there(document);
        EXPECT_THAT(landmarksOf(read), Pointwise(areClose(), images));
        // Mirroring alone would turn a right-handed placement into a left-handed one, so the axes
        // have to be put right again while the origin goes to its mirror image.
        EXPECT_FALSE(document.getConnections().getAt(0).getMatrix().isLeftHanded());
        // Turning can change how the corners lie, so only the middle is compared: (0, 1, 3) and
        // (2, 3, 7) give (1, 2, 5).
        const auto corners = document.getBoundingBox().getPoints().getPoints();
        EXPECT_THAT((corners[0] + corners[1]) / 2, isCloseTo(each.matrix * (mVectorT<3>(1, 2, 5) * each.factor)));
        // The tool's placement stays as it was; it is the tool's contents that follow the change.
        EXPECT_THAT(read.findChild<m3dToolDocumentsC>().getAt(0).getMatrix(), isCloseTo(turn));
        each.back(document);
        EXPECT_THAT(landmarksOf(read), Pointwise(areClose(), before));
    }
}

TEST_F(partDocumentTest, constructionItemsAreScaledButNotMoved) {
    m3dPartConstructionItemsC construction = part.getConstructionItems();
    m3dSketchC sketch = addSketch(construction, "guide", "", makePlacement({1, 1, 1}));
    plain(part).scale(3);
    plain(part).transform(obliquePlacement());
    EXPECT_THAT(sketch.getMatrix(), isCloseTo(makePlacement({3, 3, 3})));
}

TEST_F(partDocumentTest, aDocumentThatSeveralToolsLeadToChangesOnce) {
    const m3dPartC tool = addTool();
    // From here the tool is listed twice, refers to the part and refers to itself. Scaling by 2
    // and converting from 1 to 0.5 must still give 4, with a single move, for both documents.
    addReferringTool(viewAs<m3dPartC>(part), tool);
    addReferringTool(tool, part);
    addReferringTool(tool, tool);
    plain(part).scale(2);
    plain(part).setUnitBase(0.5, true);
    plain(part).transform(obliquePlacement());
    EXPECT_TRUE(sameCylinders(allCylindersOf(part), pinsAt({obliquePlacement()}, 4)));
    EXPECT_TRUE(sameCylinders(allCylindersOf(tool), allCylindersOf(part)));
    // The tool's lengths were converted along with the part, but no unit is stored in it.
    EXPECT_EQ(plain(tool).getPreferences().getUnitBase(), 0);

    // The move is undone before the factor, the reverse of how they came. The tool is then a new
    // pin again, and the part's change from 0.5 to 1 must leave it so, as false keeps tools out.
    auto tools = viewAs<m3dGeomOpBaseC>(part.getToolDocuments());
    tools.transform(obliquePlacement().getInverse());
    tools.scale(0.25);
    plain(part).setUnitBase(1, false);
    EXPECT_TRUE(sameCylinders(allCylindersOf(tool), pinsAt({makePlacement({})})));
}

TEST_F(partDocumentTest, aDocumentAstrayAmongTheItemsLeadsBackToNothing) {
    // Whatever lies among the items changes with them, a document too, even when the unit is set
    // with false. The references lead to documents that the change reaches anyway. The member's
    // offset of 1 becomes 1 * 2 / 0.5 = 4 before the move.
    const m3dPartC stray = makePin(items.add<m3dPartC>());
    addReferringTool(stray, part);
    items.add<m3dToolDocumentC>().setDocumentReference(stray.getNode());
    m3dAsmC assembly = items.add<m3dAsmC>();
    m3dMemberC member = addMember(assembly, makePlacement({1, 0, 0}));
    assembly.getMates().add<m3dToolDocumentC>().setDocumentReference(assembly.getNode());

    plain(part).scale(2);
    plain(part).setUnitBase(0.5, false);
    plain(part).transform(obliquePlacement());
    EXPECT_TRUE(sameCylinders(allCylindersOf(part), pinsAt({obliquePlacement()}, 4)));
    EXPECT_TRUE(sameCylinders(allCylindersOf(stray), allCylindersOf(part)));
    EXPECT_THAT(member.getMatrix(), isCloseTo(obliquePlacement() * makePlacement({4, 0, 0})));
}

TEST_F(partDocumentTest, whatIsNoUnitIsIgnoredAndAStoredOneCountsAs1) {
    const double wrong[] = {0, -2, std::nan(""), HUGE_VAL};
    const mzComStringC before = part.getNode().treeText();
    for (const double unit : wrong) plain(part).setUnitBase(unit, true);
    EXPECT_EQ(part.getNode().treeText(), before);

    double factor = 1;
    // Each round stores a bad unit and converts to 2. As the stored one counts as 1, lengths are
    // halved each time, down to 1/16.
    for (const double unit : wrong) {
        part.getPartPrefs().setUnitBase(unit);
        plain(part).setUnitBase(2, true);
        EXPECT_TRUE(sameCylinders(allCylindersOf(part), pinsAt({makePlacement({})}, factor /= 2)));
    }
    // This unit is positive and finite, but 2 / 1e-320 overflows to infinity, so the conversion
    // has to be refused and the 2 stays.
    plain(part).setUnitBase(1e-320, true);
    EXPECT_EQ(part.getPartPrefs().getUnitBase(), 2);
}

TEST_F(partDocumentTest, cylindersAreThoseAlongOrAcrossTheView) {
    part.setDocNr(7);
    m3dCylinderListC cylinders;
    // The oblique view adds nothing while the last argument is 0. With 1 it adds the cylinder with
    // orientation 0, so four calls give three entries.
    for (const mMatrixT<4>& view : {makePlacement({}), obliquePlacement(), viewAlongY()})
        plain(part).collectCylinders(view, cylinders, 0);
    plain(part).collectCylinders(obliquePlacement(), cylinders, 1);
    std::vector<std::pair<int, int>> marks;
    for (const m3dCylinderInfoS& each : cylinders) marks.emplace_back(each.orientation, each.documentNumber);
    EXPECT_THAT(marks, ElementsAre(std::pair(1, 7), std::pair(2, 7), std::pair(0, 7)));
}

TEST_F(partDocumentTest, cosmeticSketchesTurnAboutTheirCentreLineToFaceTheView) {
    const mMatrixT<4> foot = makePlacement({1, 2, 3});
    EXPECT_THAT(sketchPlacementsOf(part, makePlacement({}, {-1, 0, 0})), ElementsAre(isCloseTo(foot)));
    // This view looks along x, the direction of the centre line, and no turn about that line can
    // make the sketch face it.
    EXPECT_THAT(sketchPlacementsOf(part, makePlacement({}, {0, 1, 0}, {0, 0, 1})), ElementsAre());
    // The centre line runs through (1, 3, 3), one unit along the sketch's y axis from its origin.
    // Once that axis points to -z, the origin must be at (1, 3, 4) for the line to stay in place.
    const mMatrixT<4> turned = makePlacement({1, 3, 4}, {1, 0, 0}, {0, 0, -1});
    EXPECT_THAT(sketchPlacementsOf(part, viewAlongY()), ElementsAre(isCloseTo(turned)));

    // Without a centre line, or with one of no length, there is nothing to turn about and the
    // sketch is left out. The third faces the view already and stays; it belongs to the part
    // itself and comes before the pin's.
    addCosmeticSketch(part.getAnnotationSets(), foot).removeChild<m3dCenterLineC>();
    addCosmeticSketch(part.getAnnotationSets(), foot).getCenterLine().setEndPoints({1, 1}, {1, 1});
    addCosmeticSketch(part.getAnnotationSets(), viewAlongY());
    EXPECT_THAT(sketchPlacementsOf(part, viewAlongY()), ElementsAre(isCloseTo(viewAlongY()), isCloseTo(turned)));
}

TEST_F(partDocumentTest, patternsRepeatCosmeticSketchesAndStayInThePart) {
    part.setDocNr(7);
    addPattern(items, "row", "pin", {{10, 0}});
    addPattern(items, "rows", "row", {{0, 20}});
    addPattern(items, "lost", "nothing", {{1, 1}});
    const mzComStringC before = part.getNode().treeText();
    // The pin's own sketch, its repeat by "row" and the repeat of that one by "rows" make three. A
    // pattern that names a missing feature adds none.
    EXPECT_THAT(sketchPlacementsOf(part, makePlacement({})), testing::SizeIs(3));

    // Results go after what the target already holds: FIRST is child 0, the pin's sketch child 1
    // and its repeat child 2, at 1 + 10 = 11 in x.
    auto target = grow<metaObjKeyContainerC>("VIEW(FIRST)");
    plain(part).collectCosmeticSketches(makePlacement({}), target);
    m3dCosSketchRetC repeated(target.getChildAt(2));
    EXPECT_THAT(repeated.getMatrix(), isCloseTo(makePlacement({11, 2, 3})));
    EXPECT_EQ(repeated.getInt<"COSSKETCHOWNERPARTNR">(), 7);
    EXPECT_EQ(part.getNode().treeText(), before);
}

// "B" is the pattern in the drilling, and to the pattern beside the body the body.
TEST_F(partDocumentTest, patternsThatNameEachOtherOutsideOfTheirHistoriesComeToAnEnd) {
    m3dFeatAlternateHistoryC outer =
        addDrilling(items, "hole", "hole sketch", "", makePlacement({}), 1, 1).getHistory();
    addPattern(outer, "B", "Q", {{1, 2}});
    m3dFeatAlternateHistoryC inner = addExtrusion(outer, "BASE", "block", "", 3).getAlternateHistory();
    addPattern(inner, "Q", "B", {{3, 4}});
    m3dFeatAlternateHistoryC innermost = addExtrusion(inner, "CUT", "slot", "", 5).getAlternateHistory();
    addExtrusion(innermost, "BASE", "B", "", 6);
    // From here the names lead to the pattern in the drilling, on to "Q" and back to a "B", so a
    // search without an end to it would go round. No sketch lies on the way, which leaves only the
    // pin's.
    addPattern(items, "row", "B", {{7, 8}});
    EXPECT_THAT(sketchPlacementsOf(part, makePlacement({})), testing::SizeIs(1));
}

TEST_F(partDocumentTest, aDetailLevelTakesItsFeaturesAndAllLevelsAway) {
    addDrilling(items, "hole", "hole sketch", "", makePlacement({}), 1, 1);
    addDetailLevel(items, "fine", {"circle"});
    // Names count inside histories as well: "hole cut" goes from within the hole while its sketch
    // stays. "nothing" matches no feature and is passed over. The circle stays because only the
    // other level names it.
    addDetailLevel(items, "coarse", {"nothing", "pin", "hole cut"});
    EXPECT_EQ(part.applyDetailLevel("unknown"), 0);
    EXPECT_EQ(part.applyDetailLevel("coarse"), 1);
    EXPECT_EQ(namesOf(items), "circle hole");
    EXPECT_EQ(namesOf(items.findByName("hole").getAlternateHistory()), "hole sketch");
    EXPECT_EQ(shapeOf(part.getDetailLevel()), "PARTLOD(PARTLODENTS)");
}

TEST_F(partDocumentTest, anExpressionReferenceIsFoundByItsTarget) {
    auto references = part.child<m3dPartExprRefListC, "EXPRESSIONS">();
    for (const int32_t index : {0, 1}) references.add().getReference().storeTargetPointer(items.getNodeAt(index));
    EXPECT_EQ(references.findByTarget(items.getNodeAt(1)).getNode(), references.getAt(1).getNode());
    EXPECT_FALSE(references.findByTarget(items.getNode()).isValid());
}

TEST_F(partDocumentTest, baseAndCutChangePlaces) {
    part.swapBaseAndCut();
    EXPECT_EQ(items.getKeyAt(1), "CUT");
}

// It lists what it is asked to do.
class notingRepresentationC : public mGeomRepresentationC {
public:
    using mGeomRepresentationC::mGeomRepresentationC;
    static constexpr const char* classKey = "NOTING";

    // Each call leaves a child, so the children and their order tell what the document asked for.
    bool scale(double) override { return createChild("SCALED").isValid(); }
    bool transform(const mMatrixT<4>&) override { return createChild("MOVED").isValid(); }
    void setUnitBase(double, bool) override { createChild("CONVERTED"); }
};
const bool notingRegistered = registerClass<notingRepresentationC, mGeomRepresentationC>();

TEST(documents, representationsFollowAPartInAllButAnAssemblyOnlyInItsUnit) {
    for (const std::string kind : {"PART", "ASSEMBLY"}) {
        auto document = grow<m3dDocumentC>(kind + "(GEOMREPS(NOTING))");
        document.scale(2);
        document.transform(obliquePlacement());
        document.setUnitBase(2, false);
        EXPECT_EQ(shapeOf(nodeOf(document, "NOTING")),
                  kind == "PART" ? "NOTING(SCALED MOVED CONVERTED)" : "NOTING(CONVERTED)");
    }
}

TEST(documents, aChangeLeavesOnlyTheListsThatItAsksFor) {
    for (const auto& [kind, byOne, moved, scaled] :
         {std::array{"PART", "PART(TOOLDOCS)", "PART(ITEMS)", "PART(ITEMS TOOLDOCS)"},
          std::array{"ASSEMBLY", "ASSEMBLY", "ASSEMBLY(MATES)", "ASSEMBLY(MATES)"}}) {
        // Each change needs a new document, since a missing list is created when it is asked for.
        // The shapes thus show that scaling by 1 asks only for a part's tools, and moving only for
        // its items or an assembly's mates.
        m3dDocumentC documents[] = {grow<m3dDocumentC>(kind), grow<m3dDocumentC>(kind), grow<m3dDocumentC>(kind)};
        documents[0].scale(1);
        documents[1].transform(obliquePlacement());
        documents[2].scale(2);
        EXPECT_EQ(shapeOf(documents[0]), byOne);
        EXPECT_EQ(shapeOf(documents[1]), moved);
        EXPECT_EQ(shapeOf(documents[2]), scaled);
    }
}

TEST(documents, theKindOfDocumentTellsWhereItsRecordsLie) {
    auto part = grow<m3dDocumentC>("PART(PARTATTR(DOCNAMEPRE('a' 'b')))");
    auto assembly = grow<m3dDocumentC>("ASSEMBLY"), drawing = grow<m3dDocumentC>("DRAWING");
    EXPECT_EQ(joined(viewAs<m3dPartC>(part).getDocumentNamePrefixes()), "a b");
    for (m3dDocumentC* each : {&part, &assembly, &drawing}) {
        // Asking for the prefix creates its node in the assembly, while the part keeps the one it
        // has. The same calls on a drawing must leave nothing behind.
        each->getAttributes().getDocumentNamePrefix();
        each->getPreferences().setUnitBase(2);
        each->numberDocuments(5);
    }
    EXPECT_EQ(shapeOf(part), "PART(PARTATTR(DOCNAMEPRE('a' 'b')) PARTPREFS(UNITBASE(2)) DOCNR(5))");
    EXPECT_EQ(shapeOf(assembly), "ASSEMBLY(ASMATTR(DOCNAMEPRE) ASMPREFS(UNITBASE(2)) DOCNR(5))");
    EXPECT_EQ(shapeOf(drawing), "DRAWING");
}

TEST(documentContainer, aNewDocumentMayComeFromTheOldOne) {
    const std::string old = "MEMBER(ASSEMBLY(MEMBER(PART(A))))";
    // The new document can lie inside the old one, so it has to be taken out or copied before the
    // old one goes. Setting the document that is already there changes nothing, and neither does a
    // node that is no document, such as the member itself.
    const struct {
        const char* key;
        bool copy;
        std::string after;
    } cases[] = {{"PART", false, "MEMBER(PART(A))"},
                 {"PART", true, "MEMBER(PART(A))"},
                 {"ASSEMBLY", false, old},
                 {"ASSEMBLY", true, old},
                 {"MEMBER", false, old},
                 {"NONE", false, old}};
    for (const auto& each : cases) {
        auto member = grow<m3dMemberC>(old);
        member.setDocument(nodeOf(member, each.key), each.copy);
        EXPECT_EQ(shapeOf(member), each.after) << each.key;
    }
    // A reference to the member's own document, or to one inside it, would lose its target when
    // the old document goes, so the member stays as it is.
    for (const char* key : {"ASSEMBLY", "PART", "NONE"}) {
        auto member = grow<m3dMemberC>(old);
        member.setDocumentReference(nodeOf(member, key));
        EXPECT_EQ(shapeOf(member), old) << key;
    }
}

TEST(documentContainer, aCopyThatReplacesItsOriginalKeepsItsSharedParts) {
    for (const bool nested : {false, true}) {
        auto holder = metaObjectC::createNew<m3dMemberC>();
        const m3dAsmC assembly = nested ? addMember(holder.getAssembly()).getAssembly() : holder.getAssembly();
        addReferringMember(assembly, makePin(addMember(assembly).getPart()));
        // The second member refers to the pin in the first. In the copy it has to lead to the
        // copied pin, as the original goes with the old document; otherwise fewer than two parts
        // would be found. When nested, the copy comes from inside the document it replaces.
        holder.setDocument(assembly.getNode(), true);
        EXPECT_EQ(holder.getDocument().getPartNodes().size(), 2u) << nested;
    }
}

TEST(documentContainer, aReferenceTakesTheOldDocumentsPlaceAndGoesWithoutItsTarget) {
    const auto assembly = grow<m3dAsmC>("ASSEMBLY(MEMBER(ASSEMBLY) MEMBER(PART(NAME('pin'))))");
    m3dMemberC member = assembly.getMembers().getAt(0);
    member.setDocumentReference(nodeOf(assembly, "PART"));
    EXPECT_TRUE(member.isReference() && member.hasPart() && !member.hasAssembly());
    EXPECT_EQ(member.getDocumentName(), "pin");
    // Only the reference goes; the part belongs to the other member and stays there.
    member.removeDocument();
    EXPECT_EQ(shapeOf(assembly), "ASSEMBLY(MEMBER MEMBER(PART(NAME('pin'))))");
}

} // namespace
