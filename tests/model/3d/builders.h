// Builds features for tests and benchmarks. Each function appends to a list or a sketch and answers with what it made.
#pragma once

#include "model/3d/base/placement.h"
#include "model/3d/features/body.h"
#include "model/3d/features/detailLevels.h"
#include "model/3d/features/drilling.h"
#include "model/3d/features/mirrorFeature.h"
#include "model/3d/features/pattern.h"
#include "model/3d/features/plane.h"
#include "model/3d/features/sweep.h"

#include <vector>

// In the plane through the point that has this normal.
inline mMatrixT<4> makeReflection(const mVectorT<3>& point, mVectorT<3> normal) {
    // The formula below holds only for a normal of length one, so callers may pass any length but
    // zero.
    normal.setLength(1.0);
    const auto image = [&](const mVectorT<3>& vector) { return vector - normal * (2 * vector.dot(normal)); };
    // The image function reflects in the parallel plane through the origin, and the translation
    // makes up for that. With the point (0, 0, 5) and the normal z, the translation is (0, 0, 10),
    // so 5 stays 5 and 0 goes to 10. A reflection is left-handed, so its z axis is not the cross
    // product of the other two and has to be set separately.
    return makePlacement(point - image(point), image({1, 0, 0}), image({0, 1, 0})).setZAxis(image({0, 0, 1}));
}

inline m3dAbsPlaneC addPlane(m3dFeatureBaseCollectionC& list, const mzComStringC& name,
                             const mMatrixT<4>& frame = makePlacement({})) {
    return viewAs<m3dAbsPlaneC>(list.insert(m3dAbsPlaneC::create(name, frame, false)));
}

// The plane is only named and is not compared with the placement. A caller who passes a plane
// other than one through the origin has to pass a placement that lies in it.
inline m3dSketchC addSketch(m3dFeatureBaseCollectionC& list, const mzComStringC& name, const mzComStringC& plane,
                            const mMatrixT<4>& placement = makePlacement({})) {
    auto sketch = list.add<m3dSketchC>();
    sketch.setName(name);
    sketch.setMatrix(placement);
    sketch.getSketchOn().setPlaneName(plane);
    return sketch;
}

inline m3dSketchC addSketchOnFace(m3dFeatureBaseCollectionC& list, const mzComStringC& name,
                                  const mzComStringC& feature, const mMatrixT<4>& placement = makePlacement({})) {
    auto sketch = list.add<m3dSketchC>();
    sketch.setName(name);
    sketch.setMatrix(placement);
    m3dSketchOnFaceParamC face = sketch.getSketchOn().getFaceParam();
    face.setName(feature);
    // Point and direction of the face come from the sketch's own placement, so the two agree from
    // the start.
    face.setPoint(placement.getTranslation());
    face.setDirection(placement.getZAxis());
    return sketch;
}

// A LINE, an ARC or a CENTER by its points, under a loop or a sketch.
inline metaObjectC addShape(const metaObjectVirtualDataBaseC& parent, const char* key,
                            const std::vector<mVectorT<2>>& points) {
    // The node is created under its parent first and then filled, so the points go straight into
    // the parent's tree.
    metaObjListPoint2dContainerC shape(parent.getNode().createChild(key));
    for (const mVectorT<2>& point : points) shape.append(point);
    return viewAs<metaObjectC>(shape);
}

inline m3dLoopC addCircleLoop(const m3dSketchBaseC& sketch, const mVectorT<2>& center, double radius) {
    m3dLoopC loop = sketch.getLoops().add();
    // A circle is its center as the only point, with the radius as a number beside it.
    addShape(loop, "CIRCLE", {center}).setNumber<"RAD">(radius);
    return loop;
}

// Of lines, closed from the last corner to the first.
inline m3dLoopC addPolygonLoop(const m3dSketchBaseC& sketch, const std::vector<mVectorT<2>>& corners) {
    m3dLoopC loop = sketch.getLoops().add();
    for (std::size_t i = 0; i < corners.size(); ++i)
        addShape(loop, "LINE", {corners[i], corners[(i + 1) % corners.size()]});
    return loop;
}

inline void addCenterLine(const m3dSketchBaseC& sketch, const mVectorT<2>& start, const mVectorT<2>& end) {
    // This goes under the sketch itself and not into a loop, since it bounds no area. Rotations on
    // the sketch turn about it.
    addShape(sketch, "CENTER", {start, end});
}

// The key is "BASE" or "CUT", the kind "EXTRUDE" or "ROTATE".
inline m3dFeatBodyC addBody(m3dFeatureBaseCollectionC& list, const char* key, const char* kind,
                            const mzComStringC& name, const mzComStringC& sketch, double value, int mode) {
    auto body = viewAs<m3dFeatBodyC>(list.add(key));
    body.setName(name);
    body.setType(kind);
    // Nothing here looks the sketch up, so a test can name one that does not exist or something
    // that is no sketch.
    body.setUsedSketchName(sketch);
    body.getParam().setValue(value);
    body.setMode(mode);
    return body;
}

inline m3dFeatExtrudeC addExtrusion(m3dFeatureBaseCollectionC& list, const char* key, const mzComStringC& name,
                                    const mzComStringC& sketch, double depth, int mode = m3dFeatParamFieldC::forward) {
    return viewAs<m3dFeatExtrudeC>(addBody(list, key, "EXTRUDE", name, sketch, depth, mode));
}

// The axis is no argument. It has to come from a center line in the sketch, see addCenterLine.
inline m3dFeatRotateC addRotation(m3dFeatureBaseCollectionC& list, const char* key, const mzComStringC& name,
                                  const mzComStringC& sketch, double degrees = 360,
                                  int mode = m3dFeatParamFieldC::forward) {
    return viewAs<m3dFeatRotateC>(addBody(list, key, "ROTATE", name, sketch, degrees, mode));
}

inline m3dFeatSweepC addSweep(m3dFeatureBaseCollectionC& list, const mzComStringC& name, const m3dNameListC& sections) {
    auto sweep = list.add<m3dFeatSweepC>();
    sweep.setName(name);
    // Sections are joined in the order of this list, and a name may occur in it more than once.
    sweep.getSketchList().setAll(sections);
    return sweep;
}

// Along the placement's z axis. Its history is a sketch of one circle on the plane, then the cut "<name> cut".
inline m3dFeatDrillingC addDrilling(m3dFeatureBaseCollectionC& list, const mzComStringC& name,
                                    const mzComStringC& sketch, const mzComStringC& plane, const mMatrixT<4>& placement,
                                    double depth, double diameter) {
    auto drilling = list.add<m3dFeatDrillingC>();
    drilling.setName(name);
    // The parameters and the history below describe the same hole twice. Both are derived from the
    // one placement, so a change to one of them needs the same change in the other.
    drilling.setStartPoint(placement.getTranslation());
    drilling.setDirection(placement.getZAxis());
    drilling.setOrientation(placement.getXAxis());
    drilling.setDepth(depth);
    drilling.setDiameter(diameter);
    m3dFeatAlternateHistoryC history = drilling.getHistory();
    // The circle sits at the sketch's origin, which the placement puts on the start point. The
    // sketch goes in before the cut that uses it. Its name may also occur outside the history,
    // which tests use to get namesakes.
    addCircleLoop(addSketch(history, sketch, plane, placement), {}, diameter / 2);
    addExtrusion(history, "CUT", name + " cut", sketch, depth);
    return drilling;
}

// The base's own point is the origin of the pattern's sketch.
inline m3dFeatPatternC addPattern(m3dFeatureBaseCollectionC& list, const mzComStringC& name, const mzComStringC& base,
                                  const std::vector<mVectorT<2>>& points,
                                  const mMatrixT<4>& placement = makePlacement({})) {
    auto pattern = list.add<m3dFeatPatternC>();
    pattern.setName(name);
    pattern.getPatternBaseFeat().setName(base);
    // Since the base's point and the sketch's origin coincide, a pattern point is the offset of
    // its copy: {10, 0} puts one copy 10 further along the placement's x axis. The base itself is
    // not among the points.
    pattern.getPatternBaseFeat().setPoint(placement.getTranslation());
    pattern.getPatternSketch().setMatrix(placement);
    m3dFeatPatternSketchPointsC stored = pattern.getPatternSketch().getPoints();
    for (const mVectorT<2>& point : points) stored.append(point);
    return pattern;
}

inline m3dFeatGenC addMirror(m3dFeatureBaseCollectionC& list, const mzComStringC& name, const mzComStringC& plane,
                             const m3dNameListC& bases) {
    m3dFeatGenC mirror = list.add("MIRROR");
    mirror.setName(name);
    mirror.setString<"MIRRORPLANENAME">(plane);
    // Each base gets an entry of its own, in the given order, and is known by its name only.
    for (const mzComStringC& base : bases) getMirrorBaseFeats(mirror).add().setName(base);
    return mirror;
}

// To the part that holds the list.
inline m3dPartDetailLevelEntryC addDetailLevel(const m3dFeatureBaseCollectionC& list, const mzComStringC& name,
                                               const m3dNameListC& excluded) {
    // The entry is not stored in the list but in the part found by going up from it, so the list
    // has to lie within a part.
    m3dPartDetailLevelEntryC level = m3dPartDetailLevelC::ofPartAbove(list).getEntries().add();
    level.setString<"NAME">(name);
    level.getExcludeList().setAll(excluded);
    return level;
}
