/*
 * Grows small trees from text, runs one operation on them and compares the resulting tree, again
 * as text. The document, figure and item objects work on nodes of the tree, so a change made
 * through one of them shows in the text of the whole. The expected texts therefore also pin down
 * which empty nodes an operation adds and in which order children end up.
 */
#include "model/2d/drawings/drawing.h"

#include "model/core/registry.h"
#include "tests/model/2d/drawings/richDrawing.h"
#include "tests/model/2d/plane.h"

namespace {

std::string lineOf(const char* start, const char* end) {
    return std::string("LINE(POINT(") + start + ") POINT(" + end + "))";
}

// Leaves a recognisable trace in each hook, the arrow size plus 1 and the point at (1, 1), so that
// a test can tell whether the hook ran before or after the common work.
class tiltedDimensionC : public m2dDimBaseC {
public:
    using m2dDimBaseC::m2dDimBaseC;
    static constexpr const char* classKey = "TILTED";

    bool scale(double) override {
        setArrowSize(getArrowSize() + 1);
        return false;
    }
    bool transform(const mMatrixT<3>&) override {
        getPoint().set({1, 1});
        return false;
    }
};
// Initialised before main runs the tests, so the kind is known by its key when a tree is grown.
const bool tiltedDimensionRegistered = registerClass<tiltedDimensionC, m2dDimBaseC>();

} // namespace

TEST(document2d, anUnknownTagGetsTheDefaults) {
    const char* const tree = "OTHER(FIGURITEMS(LINE(POINT(0 0) POINT(1 1))))";
    auto document = grow<m2dDocumentC>(tree);
    document.scale(2);
    document.setUnitBase(2);
    EXPECT_EQ(document.toLinesAndArcs(1, {}), 0);
    EXPECT_EQ(boxOf(document), "none");
    EXPECT_TRUE(document.getDocumentNodes().empty());
    EXPECT_FALSE(document.getAttributes().isValid() || document.getPreferences().isValid());
    EXPECT_EQ(shapeOf(document), tree);
}

TEST(document2d, eachKindHasItsOwnRecords) {
    for (const auto& [tree, filled] :
         {std::pair{"DRAWING", "DRAWING(DRWATTR DRAWINGPREFS)"}, {"FIGURE", "FIGURE(FGRATTR FIGUREPREFS)"}}) {
        auto document = grow<m2dDocumentC>(tree);
        EXPECT_TRUE(document.getAttributes().isValid() && document.getPreferences().isValid());
        EXPECT_EQ(shapeOf(document), filled);
    }
}

TEST(drawing, aNewUnitChangesEveryLengthAndNothingElse) {
    auto drawing = grow<m2dDocumentC>(richDrawing("4"));
    // Lengths are divided by the new unit over the old one: 4 becomes 1 here, and going back to
    // unit 1 multiplies by 4. A power of two keeps the numbers exact, so the texts can be
    // compared.
    drawing.setUnitBase(4);
    EXPECT_EQ(shapeOf(drawing), richDrawing("1"));
    drawing.setUnitBase(1);
    EXPECT_EQ(shapeOf(drawing), richDrawing("4"));
}

TEST(drawing, ignoresWhatWouldDestroyItsGeometry) {
    auto drawing = grow<m2dDocumentC>(richDrawing("4"));
    for (const metaTreePtrT node : drawing.getDocumentNodes()) {
        m2dDocumentC document(node);
        // 1e-320 is positive and finite, but its reciprocal overflows to infinity.
        for (const double unit : {0.0, -2.0, double(NAN), double(INFINITY), 1e-320}) document.setUnitBase(unit);
        for (const double factor : {0.0, double(NAN), double(INFINITY)}) document.scale(factor);
    }
    EXPECT_EQ(shapeOf(drawing), richDrawing("4"));
}

TEST(figure, aStoredUnitThatIsNoneCountsAsOne) {
    // No unit, zero, a negative number and a text all count as 1, so unit 2 turns the point (4, 8)
    // into (2, 4). The second call finds 2 already stored and changes nothing.
    for (const std::string stored : {"", "(UNITBASE(0))", "(UNITBASE(-3))", "(UNITBASE('mm'))"}) {
        auto figure = grow<m2dDocumentC>("FIGURE(FIGUREPREFS" + stored + " INSERTPOINT(POINT(4 8)))");
        figure.setUnitBase(2);
        figure.setUnitBase(2);
        EXPECT_EQ(shapeOf(figure),
                  "FIGURE(FIGUREPREFS(UNITBASE(2)) INSERTPOINT(POINT(2 4)) EXPLDIMS DIMS FIGURITEMS CONNPOINTS2D)");
    }
}

TEST(drawing, takesAForeignItemForAFigureOnlyToScaleAndBoundIt) {
    auto drawing = grow<m2dDocumentC>("DRAWING(DRAWINGITEMS(OTHER(FIGURITEMS(ICRV2D(POINT(5 5) POINT(6 7)))) "
                                      "DRAWING(DRAWINGITEMS(FIGURE(FIGURITEMS(LINE)))) "
                                      "FIGURE(FIGURITEMS(LINE(POINT(1 2) POINT(2 2)) TEXT(POINT(9 9))))))");
    // Just the outer drawing and its own figure are listed, neither OTHER nor the nested drawing.
    const metaNodeListC nodes = drawing.getDocumentNodes();
    ASSERT_EQ(nodes.size(), 2u);
    EXPECT_EQ(nodes[0], drawing.getNode());
    EXPECT_EQ(boxOf(m2dDocumentC(nodes[1])), "1 2 2 2");

    drawing.scale(2);
    // The line contributes (2, 4) to (4, 4) and the curve under OTHER (10, 10) to (12, 14). The
    // text, now at (18, 18), does not widen the box.
    EXPECT_EQ(boxOf(drawing), "2 4 12 14");
    // The lines of the figure and of the nested drawing account for the 2; the curve under OTHER
    // stays a curve.
    EXPECT_EQ(drawing.toLinesAndArcs(1, {}), 2);
    EXPECT_TRUE(nodeOf(drawing, "ICRV2D"));
    EXPECT_EQ(boxOf(grow<m2dDocumentC>("DRAWING")), "none");
}

TEST(drawing, convertsDrawingsThatAreNestedToAnyDepth) {
    metaTreePtrT inner = grow("FIGURE(FIGURITEMS(LINE))").cloneNode();
    // Each round puts the tree so far into a new drawing. A conversion that called itself for
    // every level could run out of stack at this depth.
    for (int depth = 0; depth < 20'000; ++depth) {
        auto outer = metaObjectC::createNew<m2dDrawingC>(false);
        inner.appendTo(outer.getItems().getNode());
        inner = outer.getNode();
    }
    EXPECT_EQ(m2dDocumentC(inner, true).toLinesAndArcs(1, {}), 1);
}

TEST(drawing, keepsItsGeometryThroughAConversionAWriteAndARead) {
    auto drawing = grow<m2dDocumentC>(richDrawing("4"));
    // Neither 0 with an empty list nor the value 2 converts anything.
    EXPECT_EQ(drawing.toLinesAndArcs(0, {}), 0);
    EXPECT_EQ(drawing.toLinesAndArcs(2, {}), 0);
    EXPECT_EQ(shapeOf(drawing), richDrawing("4"));

    mBoxT<2> before, after;
    // Taken before the conversion, which replaces the shapes it measures.
    drawing.getBoundingBox(before.low, before.high);
    EXPECT_EQ(drawing.toLinesAndArcs(1, {"TEXT"}), 6);
    auto read = writtenAndRead<m2dDocumentC>(drawing);
    read.getBoundingBox(after.low, after.high);
    // The box of an arc is that of its samples.
    EXPECT_TRUE(after.low.isEqual(before.low, 1e-3) && after.high.isEqual(before.high, 1e-3));
    std::string tags;
    mBaseShapes2dC(nodeOf(read, "FIGURITEMS")).forEach([&](auto& item) { tags += item.getKey().toStdString() + ' '; });
    EXPECT_EQ(tags, "LINE ARC CIRCLE CIRCLE ARC LINE TEXT ");
}

TEST(figure, convertsASmallEllipseLikeALargerOne) {
    // Both ellipses are grown at size 1 and then scaled, so each radius gives the same figure at
    // another size.
    const auto ellipsesOf = [](double radius) {
        auto figure = grow<m2dFigureC>("FIGURE(FIGURITEMS(ELLIPSE(POINT(3 -2) ANGLE(20) RAD1(1) RAD2(0.5)) "
                                       "ELLIPSEARC(POINT(-7 4) ANGLE(50) RAD1(0.4) RAD2(1) ANGLE1(80) ANGLE2(310))))");
        figure.scale(radius);
        return figure;
    };
    for (const double radius : {5.0, 0.1, 0.003, 0.0001}) {
        // Below 0.1 the result is compared with a conversion at 0.1. For 0.003 the figure is
        // converted small and then enlarged by 0.1 / 0.003, about 33, and must yield the same arcs
        // as the larger one.
        const double comparedRadius = std::max(radius, 0.1);
        auto expected = grow<mBaseShapes2dC>("FIGURITEMS");
        ellipsesOf(comparedRadius).getItems().toLinesAndArcs(1, {}, 0.01, 1e-5, &expected);

        m2dFigureC figure = ellipsesOf(radius);
        figure.toLinesAndArcs(1, {});
        figure.scale(comparedRadius / radius);
        EXPECT_EQ(shapeOf(figure.getItems()), shapeOf(expected)) << radius;
    }
}

TEST(figure, convertsItsHatchLoopsAndDropsTheirReferences) {
    const std::string curve = "ICRV2D(POINT(0 0) POINT(1 1))", line = lineOf("0 0", "1 1");
    auto figure = grow<m2dDocumentC>("FIGURE(FIGURITEMS(" + curve +
                                     ") M2DHATCHES(M2DHATCH(M2DHATCHLOOPS(M2DHATCHLOOP(M2DHATCHLOOPGEOM(" + curve +
                                     " ARC) M2DHATCHLOOPSHREFS(MOREF) A)))))");
    // The curve in the hatch loop is converted as well but not counted. The converted containers
    // end up last among their siblings, which is why FIGURITEMS now follows M2DHATCHES and the
    // geometry follows A.
    EXPECT_EQ(figure.toLinesAndArcs(0, {"ICRV2D"}), 1);
    EXPECT_EQ(shapeOf(figure), "FIGURE(M2DHATCHES(M2DHATCH(M2DHATCHLOOPS(M2DHATCHLOOP(A M2DHATCHLOOPGEOM(" + line +
                                   " ARC))))) FIGURITEMS(" + line + "))");
}

TEST(figure, referencesSurviveAWriteAndARead) {
    auto figure = grow<m2dFigureC>("FIGURE(FIGURITEMS(LINE ARC CIRCLE) M2DHATCHES(OTHER))");
    EXPECT_FALSE(figure.getRefShape().isValid() || figure.isGroup());
    figure.setRefShape(nodeOf(figure, "CIRCLE"));
    figure.setGroup(true);
    // ARC bounds both hatches and ends up with the later index, 2, while LINE keeps 1. The
    // reference to MISSING has no target and marks nothing.
    for (const auto& bounds : {std::array{"LINE", "ARC"}, {"ARC", "MISSING"}}) {
        m2dHatchLoopRefListC references = figure.getHatches().add().getLoops().add().getShapeRefs();
        for (const char* tag : bounds) references.add().storeTargetPointer(nodeOf(figure, tag));
    }

    auto read = writtenAndRead<m2dFigureC>(figure);
    EXPECT_EQ(read.getHatches().setHatchIndices(), 3);
    EXPECT_EQ(shapeOf(read.getItems()), "FIGURITEMS(LINE(HATCHIDX(1)) ARC(HATCHIDX(2)) CIRCLE)");
    // The reference has to lead to the circle of the tree that was read, not to the one it was
    // written from.
    EXPECT_EQ(read.getRefShape().getNode(), nodeOf(read, "CIRCLE"));
    EXPECT_TRUE(read.isGroup());
    read.setGroup(false);
    // Switching the group off stores 'NO' instead of removing the node.
    EXPECT_EQ(shapeOf(nodeOf(read, "GROUP")), "GROUP('NO')");
}

TEST(figure, filtersItsItemsByClassification) {
    // The list ends at its first empty entry, so "AB,,CD" looks for AB alone. With nothing before
    // that entry, only items without a classification stay. Case and blanks count: "ab" finds just
    // the ARC, and " CD" finds nothing.
    const std::pair<const char*, const char*> cases[] = {
        {"", "TEXT"},    {",AB", "TEXT"}, {"AB,CD", "SHAPEATTRLINE"}, {"AB,,CD", "SHAPEATTR"},
        {"CD,", "LINE"}, {"ab", "ARC"},   {"none, CD", ""},
    };
    for (const auto& [filter, kept] : cases) {
        // An item's own CLASSIFICATION goes before its extended attribute, so "CD," drops the
        // SHAPEATTR although its attribute says CD. The attribute's name is matched in any case,
        // and its value need only contain the entry, as 'xxCDyy' does.
        auto items = grow<m2dFigurItemsC>("FIGURITEMS(SHAPEATTR(CLASSIFICATION('AB') "
                                          "EXTATTRLIST(EXTATTRSTR(NAME('TVX_CLASSIFICATION') VALUE('CD')))) "
                                          "LINE(EXTATTRLIST(EXTATTRSTR(NAME('tvx_classification') VALUE('xxCDyy')))) "
                                          "ARC(EXTATTRLIST(EXTATTRSTR(NAME('TVX_CLASSIFICATION') VALUE('ab')))) TEXT)");
        items.filterByClassification(filter);
        std::string tags;
        items.forEach([&](auto& item) { tags += item.getKey().toStdString(); });
        EXPECT_EQ(tags, kept) << filter;
        // Looking for a classification must not add empty nodes to an item that has none.
        EXPECT_FALSE(nodeOf(items, "TEXT").firstChild());
    }
}

TEST(drawing, mergesTheLinesThatOverlap) {
    // Merging is switched on by the SHAPEATTR before the lines. 2.7 does so like the 2 in the next
    // test, while 1 does not.
    const std::string on = "SHAPEATTR(SHAPETYP(2.7)) ", first = lineOf("0 0", "5 0") + ' ';
    // An empty second text means that the items stay as they are. A merged line keeps the
    // direction of the first one: (4, 5) to (1, 1) joined with (-2, -3) to (7, 9) runs from (7, 9)
    // to (-2, -3). Touching ends suffice, but a gap, an end that is off by 0.001 or another
    // SHAPEATTR in between prevents the merge.
    const std::pair<std::string, std::string> cases[] = {
        {on + first + lineOf("8 0", "3 0"), on + lineOf("0 0", "8 0")},
        {on + first + lineOf("5 0", "8 0") + ' ' + lineOf("-2 0", "0 0"), on + lineOf("-2 0", "8 0")},
        {on + lineOf("4 5", "1 1") + ' ' + lineOf("-2 -3", "7 9"), on + lineOf("7 9", "-2 -3")},
        {on + first + lineOf("2 0", "2 0"), on + lineOf("0 0", "5 0")},
        // One pass: the line that closes the gap comes too late.
        {on + first + lineOf("6 0", "8 0") + ' ' + lineOf("5 0", "6 0"),
         on + lineOf("0 0", "6 0") + ' ' + lineOf("6 0", "8 0")},
        {on + first + lineOf("3 0", "8 0.001"), ""},
        {on + first + lineOf("3 0.001", "8 0"), ""},
        {on + first + lineOf("-4 0", "-2 0"), ""},
        {on + lineOf("0 0", "0 0") + ' ' + first + "ARC", ""},
        {on + lineOf("1 1", "1e+300 1") + ' ' + first + "ARC", ""},
        {first + first + "ARC", ""},
        {on + first + on + first + "ARC", ""},
        {on + first + "SHAPEATTR(SHAPETYP(1)) " + first + "ARC", ""},
    };
    for (const auto& [items, merged] : cases) {
        auto drawing = grow<m2dDrawingC>("DRAWING(DRAWINGITEMS(FIGURE(FIGURITEMS(" + items + "))))");
        drawing.mergeCollinearLines();
        EXPECT_EQ(shapeOf(nodeOf(drawing, "FIGURITEMS")), "FIGURITEMS(" + (merged.empty() ? items : merged) + ')');
    }
}

TEST(drawing, mergesAcrossFiguresButEachBeginsSwitchedOff) {
    // The line up to 9 stands before the SHAPEATTR of its figure and so takes no part, though it
    // covers the others. The last line comes after it and is merged into the line of the first
    // figure, from (0, 0) to (8, 0).
    const auto drawingOf = [](const std::string& first, const std::string& last) {
        return "DRAWING(DRAWINGITEMS(FIGURE(FIGURITEMS(SHAPEATTR(SHAPETYP(2)) " + first + ")) FIGURE(FIGURITEMS(" +
               lineOf("0 0", "9 0") + " SHAPEATTR(SHAPETYP(2))" + last + "))))";
    };
    auto drawing = grow<m2dDrawingC>(drawingOf(lineOf("0 0", "5 0"), ' ' + lineOf("3 0", "8 0")));
    drawing.mergeCollinearLines();
    EXPECT_EQ(shapeOf(drawing), drawingOf(lineOf("0 0", "8 0"), ""));
}

TEST(text2d, movesItsPointAndGainsItsSizesWhenScaled) {
    // The missing point counts as (0, 0) and is created by the shift. Scaling doubles it and also
    // adds the two sizes as 0.
    auto text = grow<mBaseShape2dC>("TEXT");
    EXPECT_TRUE(text.transform(planeShift(1, 2)));
    EXPECT_EQ(shapeOf(text), "TEXT(POINT(1 2))");
    EXPECT_TRUE(text.scale(2));
    EXPECT_EQ(shapeOf(text), "TEXT(POINT(2 4) TEXTBH(0) HEIGHT(0))");
}

TEST(dimensions, moveTheirPointsAndShapesAndGainNoSizes) {
    auto dimensions = grow<m2dDimsC>("DIMS(A(DIMARSZ(3) DIMREFS(DIMREF(POINT(1 1) DIMRAD(3))) EXPLDIMS(TEXT)))");
    // The shift moves the reference point from (1, 1) to (2, 3) but leaves arrow size and radius
    // at 3. The dimension and its text have no point yet and get one at (1, 2).
    dimensions.transform(planeShift(1, 2));
    EXPECT_EQ(shapeOf(dimensions),
              "DIMS(A(DIMARSZ(3) DIMREFS(DIMREF(POINT(2 3) DIMRAD(3))) EXPLDIMS(TEXT(POINT(1 2))) POINT(1 2)))");

    dimensions = grow<m2dDimsC>("DIMS(A(DIMREFS(DIMREF)))");
    // Unlike a text, a dimension gets no size nodes from scaling when it has none.
    dimensions.scale(2);
    EXPECT_EQ(shapeOf(dimensions), "DIMS(A(DIMREFS(DIMREF(POINT)) EXPLDIMS))");
}

TEST(dimensions, aRegisteredKindRunsBeforeTheCommonWork) {
    // The hook turns the arrow size 3 into 4 and the common work doubles it to 8; the other order
    // would give 7. Likewise the point is set to (1, 1) first and then shifted to (2, 3). The
    // false that the hooks return does not reach the caller.
    auto dimension = grow<m2dDimBaseC>("TILTED(DIMARSZ(3))");
    EXPECT_TRUE(dimension.scale(2) && dimension.transform(planeShift(1, 2)));
    EXPECT_EQ(shapeOf(dimension), "TILTED(DIMARSZ(8) DIMREFS EXPLDIMS POINT(2 3))");
}

TEST(connections2d, turnTheirDirectionsWithoutShiftingThem) {
    auto connections = grow<m2dConnectionsC>("CONNPOINTS2D(CONNPOINT2D(POINT3D(1 2 3) VEC3D(1 0 0)) OTHER)");
    // A quarter turn takes (1, 2, 3) to (-2, 1, 3), and the shift by 5 makes it (3, 6, 8). The
    // direction is only turned, from the x axis to the y axis; shifted too, it would be (5, 6, 5).
    connections.transform(
        mMatrixT<4>().setIdentity().setXAxis({0, 1, 0}).setYAxis({-1, 0, 0}).setTranslation({5, 5, 5}));
    EXPECT_EQ(shapeOf(connections), "CONNPOINTS2D(CONNPOINT2D(POINT3D(3 6 8) VEC3D(0 1 0)) OTHER)");
}
