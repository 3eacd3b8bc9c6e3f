/*
 * Checks annotations of a 3D model in two respects: how they follow when the model is scaled or
 * moved, and how they are found again by the record they carry. The first tests grow whole trees,
 * change them from the top and compare the text or the stored matrix. The search tests fill sets
 * through annotate and compare the keys of what is found, in order.
 */
#include "model/3d/annotations/annotationSets.h"
#include "model/3d/annotations/customDimension.h"
#include "model/3d/base/placement.h"
#include "model/core/geometry/storedMatrix.h"
#include "model/docmeta/classification.h"
#include "tests/model/core/shapes.h"

namespace {

// Each annotation is reached from the top, as a document does it. In its shape P is a point, V a direction, L a length.
TEST(annotations, pointsDirectionsAndLengthsFollowTheModel) {
    const std::string thread = "(THDIA(#L) THLEN(#L) THPITCH(#L) THFEATDIA(#L) ANNOTHAXISDIR(#V) ANNOTHAXISPNT(#P) "
                               "ANNOTHDIASTARTPNT(#P) ANNOTHDIAENDPNT(#P) ANNOFTDIASTARTPNT(#P) ANNOFTDIAENDPNT(#P))";
    // Numbers written out as 1 2 3 mark points that must stay put, such as an ANNOTATIONPOINT
    // inside a set for cosmetic drawings or features.
    const std::string cases[] = {
        "ANNOTATIONSETPOINT(ANNOTATIONPOINT(FACD('x') POINT3D(#P)) ANNOTATIONPOINT(POINT3D(#P)))",
        "ANNOTATIONSETEDGE(ANNOTATIONEDGE(POINT3D(#P)) ANNOTATIONFEAT(POINT3D(1 2 3)))",
        "ANNOTATIONSETFACE(ANNOTATIONFACE(POINT3D(#P) VEC3D(#V)))",
        "ANNOTATIONSETTHREAD(ANNOTATIONTHREAD(ANNOTATIONTHREADSPEC(ANNOTATIONCYLTHREADSPEC" + thread + " SECOND)))",
        "ANNOTATIONSETTHREAD(ANNOTATIONTHREAD(ANNOTATIONTHREADSPEC) ANNOTATIONCONTHREADSPEC" + thread + ")",
        std::string("ANNOTATIONSETCUSTOMDIM(ANNOCUSTDIMP2P(ANNOCUSTDIMREFPOINTS(ANNOCUSTDIMREFPOINT(POINT3D(#P)) ") +
            "ANNOTATIONPOINT(POINT3D(#P))) ANNOCUSTDIMVIEWLIST(ANNOCUSTDIMVIEW(VIEWNR(2) "
            "ANNOCUSTOMDIMVIEWTEXTPOST(#P)))))",
        "ANNOTATIONSETCOSDRAWS(ANNOTATIONPOINT(POINT3D(1 2 3)))",
        "ANNOTATIONSETFEAT(ANNOTATIONPOINT(POINT3D(1 2 3)))",
    };
    for (const std::string& set : cases) {
        const auto with = [&](const char* point, const char* direction, const char* length) {
            std::string shape = "ANNOTATIONSETS(" + set + ")";
            // Each turn replaces a '#' and its letter, two characters in all. The search restarts
            // at the front and ends because the inserted numbers contain no '#'.
            for (std::size_t at; (at = shape.find('#')) != std::string::npos;)
                shape.replace(at, 2, shape[at + 1] == 'P' ? point : shape[at + 1] == 'V' ? direction : length);
            return shape;
        };
        auto sets = grow<m3dGeomOpBaseC>(with("1 2 3", "4 5 6", "7"));
        EXPECT_EQ(sets.scale(2), 1);
        // Scaling doubles points and lengths, but a direction keeps its numbers.
        EXPECT_EQ(shapeOf(sets), with("2 4 6", "4 5 6", "14"));
        // The new x axis is (0 1 0) and the new y axis (-1 0 0), so (2 4 6) turns into (-4 2 6)
        // and moves to (6 22 36). The direction (4 5 6) is turned to (-5 4 6) without the shift,
        // and the length stays 14.
        EXPECT_EQ(sets.transform(makePlacement({10, 20, 30}, {0, 1, 0}, {-1, 0, 0})), 1);
        EXPECT_EQ(shapeOf(sets), with("6 22 36", "-5 4 6", "14"));
    }
}

TEST(annotations, aReflectedCosmeticSketchIsRightHandedWithItsShapesMirrored) {
    auto set = grow<m3dGeomOpBaseC>("ANNOTATIONSETCOSDRAWS(ANNOTATIONCOSSKETCH(MAT(1 0 0 0 0 1 0 0 0 0 1 0 1 2 3 1) "
                                    "COSSHAPES(CIRCLE(POINT(1 2) RAD(3))) CENTER(POINT(1 1) POINT(2 3))))");
    set.scale(2);
    // Flipping z alone would leave the sketch left-handed, so its y axis is turned round and the y
    // of its shapes negated. The circle's centre, (2 4) after scaling, becomes (2 -4); from the
    // origin (2 4 -6) along the new axes that is still (4 8 -6), the reflected place.
    set.transform(makePlacement({}).setZAxis({0, 0, -1}));
    EXPECT_THAT(shapeOf(set),
                testing::MatchesRegex(".*COSSHAPES.CIRCLE.POINT.2 -4. RAD.6... CENTER.POINT.2 -2. POINT.4 -6.*"));
    const mMatrixT<4> placement = mObjMatrix4x4C(nodeOf(set, "MAT")).toMatrix4x4();
    EXPECT_TRUE(placement.isEqual(makePlacement({2, 4, -6}, {1, 0, 0}, {0, -1, 0}), 0));
}

TEST(annotations, theViewsOfADimensionLookAlongTheAxes) {
    // Expected z axes for the numbers -1 to 6, hence the index number + 1. Both -1 and 6 lie
    // outside the known views and give the same as 0.
    const mVectorT<3> looks[] = {{0, 0, 1},  {0, 0, 1}, {0, 0, -1}, {1, 0, 0},
                                 {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}};
    for (int number = -1; number <= 6; ++number) {
        const auto view = grow<m3dAnnotationCustomDimViewC>("ANNOCUSTDIMVIEW(VIEWNR(" + std::to_string(number) + "))");
        const mMatrixT<4> matrix = view.getViewMatrix();
        EXPECT_TRUE(matrix.getZAxis().isEqual(looks[number + 1], 0)) << number;
        // Views 4 and 5 look along y, so y cannot be their upright axis and x is checked instead.
        EXPECT_EQ(number == 4 || number == 5 ? matrix.getXAxis().x() : matrix.getYAxis().y(), 1) << number;
    }
}

// The set is passed by value yet the caller's tree gains the annotation, since the view refers to
// the same data. The record is parsed and stored as its text.
void annotate(m3dAnnotationSetC set, const char* key, const std::string& record) {
    set.add(key).setFacd(grow(record).toString());
}

std::string annotationKeys(const m3dAnnotationListC& annotations) {
    std::string keys;
    for (const m3dAnnotationC& each : annotations) keys += each.getKey().toStdString();
    return keys;
}

TEST(annotations, areFoundByTheClassOfTheirRecord) {
    auto sets = metaObjectC::createNew<m3dAnnotationSetsC>();
    annotate(sets.getSet("FIRST"), "A", "RCCINS(NAME('Colour'))");
    annotate(sets.getSet("SECOND"), "B", "RCCINS(NAME('Colour'))");
    annotate(sets.getSet("FIRST"), "C", "RCCINS(NAME('Colours') NOTE('Colour'))");
    annotate(sets.getSet("FIRST"), "D", "RCCINS(NAME('Colour'))");
    // E holds text that is no complete record, and F gets none. The search must cope with both.
    sets.getSet("SECOND").add("E").setFacd("((\"");
    sets.getSet("SECOND").add("F");
    const std::string before = shapeOf(sets);
    // The result goes set by set and not by time of adding, so D comes before B. C is left out
    // because the whole name has to match, and its NOTE does not count.
    EXPECT_EQ(annotationKeys(sets.findByClassName("Colour")), "ADB");
    EXPECT_EQ(annotationKeys(sets.findByClassName("")), "EF");
    // Searching reads the records without altering the sets.
    EXPECT_EQ(shapeOf(sets), before);
}

TEST(annotations, areFoundByWhatTheirRecordRefersTo) {
    const auto property = [](const std::string& name, const std::string& value) {
        return "RCIPS(NAME('" + name + "') VALUE('" + value + "'))";
    };
    // The class name and id sit on the record itself, but the instance id sits one level deeper,
    // in its 'Base' part.
    const auto record = [&](const std::string& kind, const char* className, const char* classId, const char* instance) {
        return "RCCINS(NAME('" + kind + "') RCIPL(" + property("CLASSNAME", className) + " " +
               property("CLASSID", classId) + ") RCCIBC(RCCINS(NAME('Base') RCIPL(" + property("INSTID", instance) +
               "))))";
    };
    const auto owner = metaObjectC::createNew<m3dAnnotationSetPointC>();
    const auto set = viewAs<m3dAnnotationSetC>(owner);
    // Each of A, B, D and E differs from C in one thing: kind, class name, class id or instance
    // id. Only C may be found, so dropping any one comparison would show.
    annotate(set, "A", record("OTHER", "Bolt", "c", "i"));
    annotate(set, "B", record("ECLASSREF", "Nut", "c", "i"));
    annotate(set, "C", record("ECLASSREF", "Bolt", "c", "i"));
    annotate(set, "D", record("ECLASSREF", "Bolt", "x", "i"));
    annotate(set, "E", record("ECLASSREF", "Bolt", "c", "x"));
    const auto id = grow<mDocClassifyIdInfoC>("DOCCLASSIFYIDINFO(CLASSID('c') INSTID('i'))");
    EXPECT_EQ(annotationKeys(set.findByClassReference("Bolt", id)), "C");
}

} // namespace
