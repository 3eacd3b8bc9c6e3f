/*
 * Checks how planes, bodies, drillings and blends answer to scaling, moving and mirroring, and
 * which cylinders are read out of them. The tests build a small feature tree from text or with the
 * fixture's helpers, change it in place and compare its text or its cylinders with values worked
 * out beforehand. One fixture instead fills a list with linked features, records its points and
 * cylinders, transforms the list and demands the image of each record. Views made with viewAs
 * share the feature's node, so a change through one shows in the other. Mirrored placements must
 * stay right-handed, with sketch coordinates and turning senses making up for it.
 */
#include "model/3d/features/blend.h"
#include "tests/model/3d/fixtures.h"

namespace {

using modeE = m3dFeatParamFieldC::modeE;

using plane = partTestC;
using body = partTestC;
using drilling = partTestC;
using blend = partTestC;

// A list with every kind of feature, and all that it places in space.
class wholeList : public partTestC {
protected:
    // Features refer to each other by name: E extrudes the sketch Plate, Profile lies on a face of
    // E, R turns Profile, and W runs through Plate and Profile. With uneven coordinates and tilted
    // placements, a swapped axis or a lost sign shows up in the compared points.
    wholeList() {
        const mMatrixT<4> tilted = obliquePlacement();
        items.insert(m3dBasicPlaneC::create("ZX", false));
        // This plane hangs on P by name and distance, so moving the list has to keep P and its
        // dependent in step.
        items.insert(m3dOffsetPlaneC::create("Off", addPlane(items, "P", tilted), true, 2, false));

        auto plate = addSketch(items, "Plate", "P", tilted);
        addPolygonLoop(plate, {{0, 0}, {9, 1}, {2, 7}});
        addCircleLoop(plate, {3, 2}, 1);
        addShape(plate.getShapeCollection(), "ARC", {{1, 1}, {2, 3}, {4, 4}});
        auto extrusion = addExtrusion(items, "BASE", "E", "Plate", 4, modeE::reversed);
        auto mark = extrusion.getAnnotationSets().child<m3dAnnotationSetPointC>().add<m3dAnnotationPointC>();
        mark.getPoint().set({1, 2, 3});
        // The extrusion gets a history of its own with a plane and a drilling in it, so a
        // transformation has to go down into nested features as well. A nested node that stays
        // behind is noticed because points() walks the whole tree.
        auto history = extrusion.getAlternateHistory();
        addPlane(history, "Inner", tilted * tilted);
        addDrilling(history, "Nested", "Bore", "Inner", tilted * tilted, 3, 2);

        auto profile = addSketchOnFace(items, "Profile", "E", makeRotation({1, 1, 1}, {0, 1, 0}, 70));
        addPolygonLoop(profile, {{1, 2}, {5, 2}, {4, 6}});
        addCenterLine(profile, {0, 1}, {3, 1});
        auto drawn = profile.getAnnotationSets().child<m3dAnnotationSetCosmeticDrawsC>().add<m3dAnnotationCosSketchC>();
        // The annotation has a matrix besides that of its sketch. The points of its line are
        // measured in this nearer frame.
        drawn.setMatrix(tilted);
        addShape(drawn.getCosShapes(), "LINE", {{1, 2}, {3, 5}});
        addRotation(items, "CUT", "R", "Profile", 90);
        addSweep(items, "W", {"Plate", "Profile"}).getAnnotationSets().copyFrom(extrusion.findChild("ANNOTATIONSETS"));
        // The drilling's inner sketch repeats the name Plate, which a sketch of the list already
        // has.
        addDrilling(items, "D", "Plate", "P", tilted * makePlacement({1, 5, 0}), 6, 3);

        auto surface = items.add<m3dFeatBlendC>().getSelection().child<m3dFeatBlendFacesC>().add();
        surface.getPointObject().set({4, 5, 6});
        surface.getDirectionObject().set({0, 1, 0});
    }

    // Points in the part's coordinates, in the order of the tree.
    std::vector<mVectorT<3>> points() const {
        std::vector<mVectorT<3>> found;
        walkTree(items.getNode(), true, [&](metaTreePtrT node, std::size_t) {
            // These nodes hold coordinates of the part, so their values are taken as they stand.
            if (carriesKey(node, "POINT3D") || carriesKey(node, "STARTPOINT")) {
                found.push_back(metaObjPoint3dC(node).getVector());
            } else if (carriesKey(node, "MAT")) {
                const mMatrixT<4> placement = mObjMatrix4x4C(node).toMatrix4x4();
                // A mirror applied directly to a matrix would leave it left-handed. The features
                // have to reverse an axis and adjust the coordinates measured in that frame
                // instead.
                EXPECT_FALSE(placement.isLeftHanded()) << shapeOf(node.getParent());
                // Of a placement just the origin is compared. After a mirror one axis is reversed
                // to keep the frame right-handed, so the axes are not plain images of the old
                // ones.
                found.push_back(placement.getTranslation());
            } else if (carriesKey(node, "POINT")) {
                // A POINT is flat and has a place in space only through the nearest ancestor with
                // a MAT. The climb has no other end, so each POINT in the tree must lie below such
                // a node.
                m3dSketchBaseC holder(node);
                while (!holder.hasChild("MAT")) holder.attach(holder.getParent());
                found.push_back(holder.getMatrix().transformPoint2d(mObjPoint2dC(node).getVector()));
            }
            return walkE::descend;
        });
        return found;
    }

    // Where the rotation has taken a point of its profile.
    mVectorT<3> turnedPoint() {
        auto rotation = viewAs<m3dFeatRotateC>(items.findByName("R"));
        m3dSketchC profile = rotation.getSketch();
        mVectorT<3> a, b;
        profile.getCenterLinePoints3d(a, b);
        // The mode supplies the sign, so 90 degrees in reversed mode count as -90. Since a mirror
        // turns the sense of rotation round, the feature must make up for it, or this point would
        // land on the wrong side of the profile.
        const double degrees = rotation.getAngleNode() * (rotation.getMode() == modeE::reversed ? -1 : 1);
        const mVectorT<2> corner = mBaseLine2dC(profile.getLoop(0).getFirst()).getStartPoint();
        return makeRotation(a, b - a, degrees) * profile.getMatrix().transformPoint2d(corner);
    }

    // Applies one operation per call: a factor of 1 selects transform, another factor selects
    // scale, for which the matrix must be the identity. Both cases can then be checked with the
    // same formula, matrix * (point * factor).
    void expectImages(const mMatrixT<4>& matrix, double factor) {
        // The features are changed in place, so the points, the cylinders and the turned corner
        // have to be recorded first.
        const std::vector<mVectorT<3>> before = points();
        const cylinderVectorC cylinders = cylindersOf(items);
        const mVectorT<3> turned = turnedPoint();
        // Stops here if the list yields too few cylinders, because two empty lists would agree
        // further down and prove nothing.
        ASSERT_EQ(cylinders.size(), 3u);

        auto list = viewAs<m3dGeomOpBaseC>(items);
        EXPECT_EQ(factor == 1 ? list.transform(matrix) : list.scale(factor), 1);

        const std::vector<mVectorT<3>> after = points();
        // Points are matched by their position in the tree, which requires that the operation
        // neither adds, drops nor reorders nodes that hold them.
        ASSERT_EQ(after.size(), before.size());
        for (std::size_t i = 0; i < after.size(); ++i)
            EXPECT_THAT(after[i], isCloseTo(matrix * (before[i] * factor))) << i;
        EXPECT_TRUE(sameCylinders(cylindersOf(items), imagesOf(cylinders, matrix, factor)));
        EXPECT_THAT(turnedPoint(), isCloseTo(matrix * (turned * factor)));

        // A drilling describes its hole twice, in its own fields and in its history, which the
        // generic view reads. After the operation, start, direction times depth and diameter must
        // still give the history's cylinder, and the orientation must still be the X axis of the
        // sketch there.
        auto hole = viewAs<m3dFeatDrillingC>(items.findByName("D"));
        const mVectorT<3> start = hole.getStartPoint(), end = start + hole.getDirection() * hole.getDepth();
        EXPECT_TRUE(sameCylinders(cylindersOf(viewAs<m3dFeatGenC>(hole)), {{start, end, hole.getDiameter()}}));
        const mMatrixT<4> bore = viewAs<m3dSketchC>(hole.getHistory().getAt(0)).getMatrix();
        EXPECT_THAT(hole.getOrientation(), isCloseTo(bore.getXAxis()));
    }
};

TEST_F(wholeList, isScaledThereAndBack) {
    // 2.5 * 0.4 is 1, so the second pass starts from the enlarged list and brings it back to its
    // first size.
    for (const double factor : {2.5, 0.4}) expectImages(makePlacement({}), factor);
}

TEST_F(wholeList, isMovedAndReflectedThereAndBack) {
    const mMatrixT<4> reflection = makeReflection({1, 2, 3}, {2, -1, 1});
    for (const mMatrixT<4>& matrix : {obliquePlacement(), reflection, obliquePlacement() * reflection}) {
        // The inverse follows at once, so each matrix starts from the original placement. The
        // third matrix mirrors and moves in a single step.
        expectImages(matrix, 1);
        expectImages(matrix.getInverse(), 1);
    }
}

TEST_F(wholeList, leavesAFeatureItsOwnGeometryUnderAGenericView) {
    m3dFeatGenC hole = items.findByName("D");
    // Which scale runs depends on the type of the view, not on the node. The generic one enlarges
    // the history, whose cylinder grows from 3 to 6, and leaves the drilling's own diameter at 3.
    // To change both, go through the drilling's type or m3dGeomOpBaseC.
    hole.scale(2);
    EXPECT_EQ(viewAs<m3dFeatDrillingC>(hole).getDiameter(), 3);
    EXPECT_EQ(cylindersOf(hole).at(0).diameter, 6);
}

TEST_F(plane, comesInThreeDefaults) {
    // Names are matched with their case: xy yields a bare PLANE without name, type or matrix. It
    // is the one entry that begins with a small x, which the loop uses to expect that it is no
    // basic plane.
    const std::pair<const char*, const char*> cases[] = {
        {"XY", "PLANE(NAME('Plane XY') TYP(XY) MAT(1 0 0 0 0 1 0 0 0 0 1 0 0 0 0 1))"},
        {"ZX", "PLANE(NAME('Plane ZX') TYP(ZX) MAT(1 0 0 0 0 0 -1 0 0 1 0 0 0 0 0 1))"},
        {"YZ", "PLANE(NAME('Plane YZ') TYP(YZ) MAT(0 0 -1 0 0 1 0 0 1 0 0 0 0 0 0 1))"},
        {"xy", "PLANE"},
    };
    for (const auto& [name, shape] : cases) {
        const m3dBasicPlaneC made = m3dBasicPlaneC::create(name, true);
        EXPECT_EQ(shapeOf(made), shape);
        EXPECT_EQ(m3dPlaneC::isBasicPlaneObject(made), name[0] != 'x');
    }
    // The type XY is not enough, the node must be a PLANE too.
    EXPECT_FALSE(m3dPlaneC::isBasicPlaneObject(grow("CUT(TYP(XY))")));
}

TEST_F(plane, keepsItsOffsetUntilItIsMoved) {
    // A reference that is no plane, here a SKETCH node, gives an invalid result.
    EXPECT_FALSE(m3dOffsetPlaneC::create("Off", grow<m3dPlaneC>("SKETCH"), false, 5, true).isValid());
    auto offset = m3dOffsetPlaneC::create("Off", m3dBasicPlaneC::create("XY", true), true, 5, true);
    // Scaling changes the stored distance from 5 to 10 and the matrix with it. The leading 1 in
    // PARAM puts the plane on the negative side of its reference, hence z = -10.
    viewAs<m3dGeomOpBaseC>(offset).scale(2);
    EXPECT_TRUE(m3dPlaneC::isOffsetPlaneObject(offset));
    EXPECT_EQ(shapeOf(offset.getParam()), "PARAM(1 10 'Plane XY')");
    EXPECT_THAT(offset.getMatrix(), isCloseTo(makePlacement({0, 0, -10})));
    const auto tilted = m3dAbsPlaneC::create("Tilted", obliquePlacement(), true);
    // The distance runs along the Z axis of the reference, not of the part, so the step of 3 is
    // multiplied on the right.
    EXPECT_THAT(m3dOffsetPlaneC::create("Above", tilted, false, 3, true).getMatrix(),
                isCloseTo(obliquePlacement() * makePlacement({0, 0, 3})));

    // The transformation turns the offset plane into an absolute one that no longer names Plane
    // XY, so the renaming below changes nothing and returns 0. X is mirrored to (-1, 0, 0) and Z
    // stays, so Y has to become (0, -1, 0) to keep the frame right-handed.
    viewAs<m3dGeomOpBaseC>(offset).transform(makeReflection({}, {1, 0, 0}));
    EXPECT_THAT(offset.getMatrix(), isCloseTo(makePlacement({0, 0, -10}, {-1, 0, 0}, {0, -1, 0})));
    EXPECT_TRUE(offset.isAbsPlane());
    EXPECT_EQ(offset.renameReference("Plane XY", "B"), 0);
    // A plane without a node has nothing to transform and reports 0.
    EXPECT_EQ(m3dPlaneC().transform(obliquePlacement()), 0);
}

TEST_F(plane, changesOnlyParametersThatItCanRead) {
    // Scaling by 3 takes the distance from 2 to 6 but leaves the flag before it and the angle of
    // 30 alone. A list that is too short, or text where a number belongs, stays untouched and
    // gives no name. With the unknown axis PA_W the name A is still reported, yet not replaced.
    const struct {
        std::string kind, before, referenced, after;
    } cases[] = {
        {"OFF_TO_PLANE", "0 2 'A'", "A", "0 6 'B'"},
        {"OFF_TO_PLANE", "2 'A'", "", "2 'A'"},
        {"ROT_TO_PLANE", "30 'A' PA_Z", "A", "30 'B' PA_Z"},
        {"ROT_TO_PLANE", "30 'A' PA_W", "A", "30 'A' PA_W"},
        {"ROT_TO_PLANE", "'30' 'A' PA_X", "", "'30' 'A' PA_X"},
    };
    for (const auto& each : cases) {
        auto derived = grow<m3dFeatGenC>("PLANE(TYP(" + each.kind + ") PARAM(" + each.before + "))");
        m3dNameListC names;
        derived.getReferencedNames(names);
        // There is one entry even when the parameters cannot be read. It is then empty, so users
        // of the list must expect an empty name.
        EXPECT_THAT(names, testing::ElementsAre(mzComStringC(each.referenced.c_str()))) << each.before;
        viewAs<m3dGeomOpBaseC>(derived).scale(3);
        EXPECT_EQ(derived.renameReference("A", "B"), each.before != each.after);
        EXPECT_EQ(shapeOf(derived.findChild("PARAM")), "PARAM(" + each.after + ")");
    }
    auto mended = grow<m3dOffsetPlaneC>("PLANE(PARAM(1 2))");
    // The old parameters are replaced as a whole, and the missing type is added.
    mended.setParams(true, 2.5, "A");
    EXPECT_EQ(shapeOf(mended), "PLANE(PARAM(1 2.5 'A') TYP(OFF_TO_PLANE))");
}

TEST_F(body, readsItsModeFromExactFlags) {
    // The last flag wins over the middle one: 10 1 1 gives 2 just as 10 0 1 does. A flag must be
    // exactly 1, so 0.5 counts as unset, and a list of four values gives 0 whatever its flags say.
    const std::pair<const char*, int> cases[] = {
        {"PARAM(10 0 1)", 2}, {"PARAM(10 1 1)", 2}, {"PARAM(10 1 0)", 1}, {"PARAM(10 0.5 0)", 0}, {"PARAM(1 1 1 1)", 0},
    };
    for (const auto& [shape, mode] : cases) EXPECT_EQ(grow<m3dFeatParamFieldC>(shape).getMode(), mode) << shape;
}

TEST_F(body, extrudesCirclesInEveryMode) {
    addCircleLoop(addSketch(items, "S", "P", obliquePlacement()), {5, 0}, 3);
    // Symmetric means the full length to both sides: a length of 10 runs from -10 to 10, a
    // cylinder 20 long. The cut's single loop is not passed over.
    const struct {
        int mode;
        double from, to;
    } cases[] = {{modeE::forward, 0, 10}, {modeE::reversed, 0, -10}, {modeE::symmetric, -10, 10}};
    for (const auto& each : cases) {
        const cylinderVectorC found =
            cylindersOf(viewAs<m3dFeatGenC>(addExtrusion(items, "CUT", "E", "S", 10, each.mode)));
        ASSERT_EQ(found.size(), 1u);
        EXPECT_THAT(found[0].start, isCloseTo(obliquePlacement() * mVectorT<3>(5, 0, each.from)));
        EXPECT_THAT(found[0].end, isCloseTo(obliquePlacement() * mVectorT<3>(5, 0, each.to)));
        EXPECT_EQ(found[0].diameter, 6);
        EXPECT_EQ(found[0].documentNumber, 0);
    }
}

TEST_F(body, thatCutsPassesOverTheFirstOfSeveralLoops) {
    const auto sketch = addSketch(items, "S", "P");
    for (const double radius : {1, 2, 3}) addCircleLoop(sketch, {}, radius);
    // The fourth loop mixes a circle with a line, so it is not round and gives no cylinder to
    // either body.
    addShape(addCircleLoop(sketch, {}, 4), "LINE", {{0, 0}, {1, 1}});
    addExtrusion(items, "BASE", "B", "S", 1);
    addExtrusion(items, "CUT", "C", "S", 1);
    addExtrusion(items, "BASE", "Lost", "missing", 1);

    // The blank entry at the start shows that collecting appends. The result is the new total: 1
    // blank, 3 from the base and 2 from the cut. The extrusion on a missing sketch adds none.
    m3dCylinderListC cylinders{{}};
    EXPECT_EQ(items.collectCylinders(cylinders), 6);
    std::vector<double> diameters;
    for (const m3dCylinderInfoS& each : cylinders) diameters.push_back(each.diameter);
    EXPECT_THAT(diameters, testing::ElementsAre(0, 2, 4, 6, 4, 6));
}

TEST_F(body, thatRotatesIsEnclosedByOneCylinder) {
    const auto sketch = addSketch(items, "S", "P", obliquePlacement());
    // An empty loop ahead of the profile must not hide the loop after it.
    sketch.getLoops().add();
    addPolygonLoop(sketch, {{1, 0}, {4, 0}, {4, 10}, {1, 10}});
    // The centre line gives the axis but not the extent. The profile runs from 0 to 10 along it
    // and reaches 4 away from it, so the cylinder is 10 long with diameter 8. A turn of 90 degrees
    // is enclosed like a full one, in each mode.
    addCenterLine(sketch, {0, 3}, {0, 4});
    const cylinderVectorC expected = imagesOf({{{0, 0, 0}, {0, 10, 0}, 8}}, obliquePlacement());
    for (const int mode : {modeE::forward, modeE::reversed, modeE::symmetric}) {
        auto rotation = addRotation(items, "BASE", "R", "S", 90, mode);
        EXPECT_TRUE(sameCylinders(cylindersOf(viewAs<m3dFeatGenC>(rotation)), expected));
        m3dCylinderInfoS asked;
        EXPECT_TRUE(rotation.getCylinder(asked.start, asked.end, asked.diameter));
        EXPECT_TRUE(sameCylinders({asked}, expected));
    }
}

TEST_F(body, thatRotatesAboutASlantedAxisIsEnclosedFromCornerToCorner) {
    const auto sketch = addSketch(items, "S", "P");
    addPolygonLoop(sketch, {{1, 1}, {3, 1}, {3, 3}});
    addCenterLine(sketch, {0, 0}, {1, 1});
    addRotation(items, "BASE", "R", "S");
    // The profile's box goes from (1, 1) to (3, 3), and the axis is its diagonal. The corner (3,
    // 1) lies 2 / sqrt(2) = 1.414 from the axis, which doubled gives sqrt(8).
    const cylinderVectorC rising{{{1, 1, 0}, {3, 3, 0}, std::sqrt(8)}};
    EXPECT_TRUE(sameCylinders(cylindersOf(items), rising));

    // In the sketch it now falls, along the other diagonal of the box.
    const mMatrixT<4> reflection = makeReflection({}, {1, 0, 0});
    items.transform(reflection);
    EXPECT_TRUE(sameCylinders(cylindersOf(items), imagesOf(rising, reflection)));
}

// A half circle is a whole number of the steps at which arcs are sampled, so rounding must not add a step.
TEST_F(body, thatRotatesABeadKeepsItsCylinderWhenScaledOrReflected) {
    const mMatrixT<4> reflection = makeReflection({}, {1, 0, 0});
    for (int n = 1; n <= 40; ++n) {
        items.clear();
        // The vectors out and across are perpendicular and both 5 long, so the arc is a half
        // circle of radius 5, turned a little further in each round. Its centre stays more than 20
        // from the axis, so the bead never touches it.
        const mVectorT<2> center(20 + 0.3 * n, 1.7 * n), out(5 * std::cos(n), 5 * std::sin(n)),
            across(-out.y(), out.x());
        const auto sketch = addSketch(items, "S", "P");
        addShape(sketch.getLoops().add(), "ARC", {center - across, center + out, center + across});
        addCenterLine(sketch, {0, 0}, {0, 1});
        addRotation(items, "BASE", "R", "S");
        const cylinderVectorC before = cylindersOf(items);
        ASSERT_EQ(before.size(), 1u);
        // Both operations round the coordinates of the arc's points, which may push its computed
        // angle just past or below the half circle.
        items.scale(25.4);
        items.transform(reflection);
        EXPECT_TRUE(sameCylinders(cylindersOf(items), imagesOf(before, reflection, 25.4))) << n;
    }
}

TEST_F(body, thatRotatesHasNoCylinderWithoutAnAxisOrABoxOrAsASphere) {
    const std::string axis = "CENTER(POINT(0 0) POINT(0 1))", line = "LINE(POINT(0 2) POINT(0 -2))";
    // The first two entries differ in the arc's middle point alone. Through (1, 0) the arc is flat
    // and the body has a cylinder; through (2, 0) it is a half circle about the axis, a sphere.
    // The others lack an axis with a length or a loop with corners.
    const std::pair<std::string, std::size_t> cases[] = {
        {axis + " LOOP(" + line + " ARC(POINT(0 -2) POINT(1 0) POINT(0 2)))", 1},
        {axis + " LOOP(" + line + " ARC(POINT(0 -2) POINT(2 0) POINT(0 2)))", 0},
        {"CENTER(POINT(1 1) POINT(1 1)) LOOP(" + line + ")", 0},
        {"LOOP(" + line + ")", 0},
        {axis + " LOOP", 0},
        {axis, 0},
    };
    for (const auto& [content, count] : cases) {
        auto list = grow<m3dFeatureBaseCollectionC>("ITEMS(SKETCH(NAME('S') " + content + "))");
        addRotation(list, "BASE", "R", "S");
        EXPECT_EQ(cylindersOf(list).size(), count) << content;
    }
}

TEST_F(body, thatRotatesPartlyTurnsTheOtherWayInAMirror) {
    // The texts close TYP and open PARAM inside the string built below. A mirror flips the middle
    // flag of a partial turn, in both directions. A symmetric or full turn is its own mirror
    // image, and an extrusion follows the mirrored normal of its sketch, so these keep their
    // flags.
    const std::pair<std::string, std::string> cases[] = {
        {"ROTATE) PARAM(90 0 0", "90 1 0"},   {"ROTATE) PARAM(90 1 0", "90 0 0"},  {"ROTATE) PARAM(90 0 1", "90 0 1"},
        {"ROTATE) PARAM(360 0 0", "360 0 0"}, {"EXTRUDE) PARAM(90 0 0", "90 0 0"},
    };
    for (const auto& [before, after] : cases) {
        auto made = grow<m3dGeomOpBaseC>("BASE(TYP(" + before + "))");
        made.transform(makeReflection({}, {1, 0, 0}));
        EXPECT_EQ(shapeOf(made.findChild("PARAM")), "PARAM(" + after + ")") << before;
    }
}

TEST_F(body, isAlignedAlongTheAxisOfWhatIsRound) {
    const mMatrixT<4> placement = obliquePlacement();
    addCircleLoop(addSketch(items, "Disc", "P", placement), {}, 1);
    const auto triangle = addSketch(items, "Triangle", "P", placement);
    addPolygonLoop(triangle, {{0, 0}, {1, 0}, {0, 1}});
    addCenterLine(triangle, {0, 0}, {2, 0});
    // An extruded disc is round about the sketch's normal, a rotation about its centre line, here
    // along X. A rotated disc has no centre line, and an unknown kind or a missing sketch gives no
    // axis.
    const struct {
        const char *kind, *sketch;
        bool alongX, alongZ;
    } cases[] = {
        {"EXTRUDE", "Disc", false, true}, {"EXTRUDE", "Triangle", false, false}, {"ROTATE", "Triangle", true, false},
        {"ROTATE", "Disc", false, false}, {"ROTATE", "missing", false, false},   {"OTHER", "Triangle", false, false},
    };
    for (const auto& each : cases) {
        auto made = viewAs<m3dFeatGenC>(addBody(items, "CUT", each.kind, "B", each.sketch, 1, 0));
        EXPECT_EQ(made.isAlignedWith(placement.getXAxis()), each.alongX) << each.kind << each.sketch;
        // The factor -2 shows that neither the sense nor the length of the direction matters.
        EXPECT_EQ(made.isAlignedWith(placement.getZAxis() * -2), each.alongZ) << each.kind << each.sketch;
    }
}

TEST_F(drilling, scalesItsLengthsButNoAngles) {
    const std::string axes = "DRILLING(DIRECTION(0 0 1) ORIENTATION(1 0 0) COUNTERSINKANGLE(90) ";
    const std::pair<const char*, const char*> cases[] = {
        {"COUNTERBOREDEPTH(3) COUNTERSINKDEPTH(1) ENDCOUNTERBOREDIAMETER(7))",
         "COUNTERBOREDEPTH(6) COUNTERSINKDEPTH(2) ENDCOUNTERBOREDIAMETER(14))"},
        {"COUNTERBOREDIAMETER(8) ENDCOUNTERSINKDEPTH(1.5) ENDCOUNTERBOREDEPTH(4))",
         "COUNTERBOREDIAMETER(16) ENDCOUNTERSINKDEPTH(3) ENDCOUNTERBOREDEPTH(8))"},
    };
    for (const auto& [before, after] : cases) {
        const std::string small = axes + "STARTPOINT(1 2 3) DEPTH(10) DIAMETER(5) " + before;
        const std::string large = axes + "STARTPOINT(2 4 6) DEPTH(20) DIAMETER(10) " + after;
        // The three must change independently: the second still has to hold the small values after
        // the first has been doubled.
        auto scaled = grow<m3dGeomOpBaseC>(small), byElement = scaled, byAxes = scaled;
        scaled.scale(2);
        EXPECT_EQ(shapeOf(scaled), large);
        // A 2 in the last diagonal element is taken as a scale factor, so the result equals
        // scale(2), lengths included.
        byElement.transform(makePlacement({}).setElement(3, 3, 2));
        EXPECT_EQ(shapeOf(byElement), large);
        // Axes of length 2 move the start point from 1 2 3 to 2 4 6, but depths and diameters
        // stay, and the directions remain unit vectors.
        byAxes.transform(makePlacement({}, {2, 0, 0}, {0, 2, 0}).setZAxis({0, 0, 2}));
        EXPECT_EQ(shapeOf(byAxes), std::string(small).replace(small.find("1 2 3"), 5, "2 4 6"));
    }
}

TEST_F(drilling, leavesAnAxisOfNoLength) {
    auto hole = grow<m3dFeatDrillingC>("DRILLING(DIRECTION(0 0 0))");
    // A zero direction cannot be normalised. It must come through as zero, without an invented
    // orientation, and be aligned with nothing.
    hole.transform(obliquePlacement());
    EXPECT_EQ(shapeOf(hole.getDirectionObject()), "DIRECTION(0 0 0)");
    EXPECT_EQ(shapeOf(hole.getOrientationObject()), "ORIENTATION");
    EXPECT_FALSE(hole.isAlignedWith({0, 0, 1}));
}

TEST_F(drilling, isTheSameHoleFromItsOtherEnd) {
    const mMatrixT<4> placement = obliquePlacement();
    auto hole = addDrilling(items, "D", "S", "P", placement, 8, 2);
    hole.setCounterboreDepth(1);
    hole.setCounterboreDiameter(2);
    hole.setEndCountersinkDepth(3);
    hole.setEndCountersinkAngle(4);
    // Fields that were not set read as 0. The first four values belong to the start of the hole
    // and the last four to its end, so reversing swaps the two halves.
    const auto ends = [&] {
        return std::vector{hole.getCounterboreDepth(),    hole.getCounterboreDiameter(),
                           hole.getCountersinkDepth(),    hole.getCountersinkAngle(),
                           hole.getEndCounterboreDepth(), hole.getEndCounterboreDiameter(),
                           hole.getEndCountersinkDepth(), hole.getEndCountersinkAngle()};
    };

    hole.reverse();
    // The start moves 8 along the bore to the other end. Reversing X while Y stays also reverses
    // Z, so the hole is bored back towards the old start.
    EXPECT_THAT(hole.getPlacement(), isCloseTo(placement * makePlacement({0, 0, 8}, {-1, 0, 0})));
    EXPECT_THAT(ends(), testing::ElementsAre(0, 0, 3, 4, 1, 2, 0, 0));
    EXPECT_EQ(hole.getInverted(), 1);
    // The depth at the end is now 0, but its field is still there. Having the field and having a
    // countersink are different things.
    EXPECT_TRUE(hole.hasEndCountersinkDepth());
    EXPECT_TRUE(viewAs<m3dFeatGenC>(hole).isAlignedWith(placement.getZAxis()));
    EXPECT_FALSE(viewAs<m3dFeatGenC>(hole).isAlignedWith(placement.getXAxis()));

    hole.reverse();
    EXPECT_THAT(hole.getPlacement(), isCloseTo(placement));
    EXPECT_THAT(ends(), testing::ElementsAre(1, 2, 0, 0, 0, 0, 3, 4));
    EXPECT_EQ(hole.getInverted(), 0);
}

TEST_F(blend, scalesItsSizeAndSelectionButNoHistory) {
    // With a chamfer its offsets are scaled and the radius stays 2; without one the radius is
    // scaled. Scaling also adds what it finds missing, so a bare BLEND gains a radius of 0 and an
    // empty selection. Directions keep their length.
    const std::pair<const char*, const char*> cases[] = {
        {"BLEND", "BLEND(BLENDROUND(BLENDROUNDRAD(0)) BLENDSEL)"},
        {"BLEND(BLENDROUND(BLENDROUNDRAD(2)) BLENDSEL(BLENDFACESINTER(BLENDSURREF(POINT3D(1 2 3) VEC3D(0 0 1)))))",
         "BLEND(BLENDROUND(BLENDROUNDRAD(4)) BLENDSEL(BLENDFACESINTER(BLENDSURREF(POINT3D(2 4 6) VEC3D(0 0 1)))))"},
        {"BLEND(BLENDROUND(BLENDROUNDRAD(2)) BLENDCHAMFER(BLENDCHAMFEROFF1(1) BLENDCHAMFEROFF2(3)) HISTORY(PLANE))",
         "BLEND(BLENDROUND(BLENDROUNDRAD(2)) BLENDCHAMFER(BLENDCHAMFEROFF1(2) BLENDCHAMFEROFF2(6)) HISTORY(PLANE) "
         "BLENDSEL)"},
    };
    for (const auto& [before, after] : cases) {
        auto made = grow<m3dGeomOpBaseC>(before);
        made.scale(2);
        EXPECT_EQ(shapeOf(made), after);
    }
}

TEST_F(blend, turnsTheDirectionsOfItsSurfaces) {
    auto made =
        grow<m3dGeomOpBaseC>("BLEND(BLENDROUND(BLENDROUNDRAD(2)) BLENDSEL(BLENDSURREF(POINT3D(1 0 0) VEC3D(2 0 0))))");
    // The matrix takes X to Y and then moves by 5. The point goes from (1, 0, 0) to (5, 6, 5),
    // while the direction is turned without being moved and keeps its length of 2.
    made.transform(makePlacement({5, 5, 5}, {0, 1, 0}, {-1, 0, 0}));
    EXPECT_EQ(shapeOf(made), "BLEND(BLENDROUND(BLENDROUNDRAD(2)) BLENDSEL(BLENDSURREF(POINT3D(5 6 5) VEC3D(0 2 0))))");
}

} // namespace
