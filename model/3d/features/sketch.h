// The flat profiles that bodies are built from: SKETCH(NAME MAT SKETCHON LOOP ... CENTER SKETCHSHAPECOL). The point
// (x, y) of a shape lies at MAT * (x, y, 0) in the part; CENTER is the axis of a rotation.
#pragma once

#include "model/3d/annotations/cosmeticSketch.h"
#include "model/3d/features/featureList.h"
#include "model/3d/shapes/loops.h"
#include "model/core/geometry/storedMatrix.h"

class m3dFeatBodyC;

// Unbound unless the loop is one CIRCLE and nothing else.
mBaseCircle2dC wholeCircleOf(const m3dLoopC& loop);
// False for a shape that is no ARC, and for an arc whose points lie on one line.
bool findArcCenter(mBaseArc2dC& arc, mVectorT<2>& center);

class m3dSketchOnPlaneParamC : public metaObjStrC {
public:
    using metaObjStrC::metaObjStrC;
    static constexpr const char* classKey = "PLANE";
};

// A face of the named feature, by a point on it and its direction there, both in the part's coordinates.
class m3dSketchOnFaceParamC : public m3dBaseObjC {
public:
    using m3dBaseObjC::m3dBaseObjC;
    static constexpr const char* classKey = "FACE";

    static m3dSketchOnFaceParamC create(bool owner) { return createNew<m3dSketchOnFaceParamC>(owner); }

    mzComStringC getName(bool* found = nullptr) const { return getString<"NAME">(found); }
    void setName(const mzComStringC& name) { setString<"NAME">(name); }
    mObjPoint3dC getPointObject() { return child<mObjPoint3dC>(); }
    mVectorT<3> getPoint() { return getPointObject().getVector(); }
    void setPoint(const mVectorT<3>& point) { getPointObject().set(point); }
    mObjVec3dC getDirectionObject() { return child<mObjVec3dC>(); }
    mVectorT<3> getDirection() { return getDirectionObject().getVector(); }
    void setDirection(const mVectorT<3>& direction) { getDirectionObject().set(direction); }
};

// What a sketch was drawn on: a plane, by its name, or a face.
class m3dSketchOnC : public m3dGeomOpBaseC {
public:
    using m3dGeomOpBaseC::m3dGeomOpBaseC;
    static constexpr const char* classKey = "SKETCHON";

    bool hasPlaneParam() const { return hasChild<m3dSketchOnPlaneParamC>(); }
    m3dSketchOnPlaneParamC getPlaneParam() { return child<m3dSketchOnPlaneParamC>(); }
    mzComStringC getPlaneName() const { return findChild<m3dSketchOnPlaneParamC>().getValue(); }
    // Removes the face.
    void setPlaneName(const mzComStringC& name);

    bool hasFaceParam() const { return hasChild<m3dSketchOnFaceParamC>(); }
    m3dSketchOnFaceParamC getFaceParam() { return child<m3dSketchOnFaceParamC>(); }
    void setFaceParam(const m3dSketchOnFaceParamC& face) { getFaceParam().copyFrom(face.getNode()); }
    mVectorT<3> getFacePoint() { return findChild<m3dSketchOnFaceParamC>().getPoint(); }
    mVectorT<3> getFaceDirection() { return findChild<m3dSketchOnFaceParamC>().getDirection(); }

    int scale(double factor) override;
    int transform(const mMatrixT<4>& matrix) override;
};

// What the sketch of a pattern has too.
class m3dSketchBaseC : public m3dGeomOpBaseC {
public:
    using m3dGeomOpBaseC::m3dGeomOpBaseC;

    mObjMatrix4x4C getMatrixObject() { return child<mObjMatrix4x4C>(); }
    mMatrixT<4> getMatrix() { return getMatrixObject().toMatrix4x4(); }
    void setMatrix(const mMatrixT<4>& placement) { getMatrixObject().set(placement); }
    m3dSketchOnC getSketchOn() { return child<m3dSketchOnC>(); }
    // The name of its plane, or of the feature whose face it lies on. Answers how many it has changed.
    int renamePlaneReference(const mzComStringC& oldName, const mzComStringC& newName);

    m3dLoopsC getLoops() const { return viewAs<m3dLoopsC>(*this); }
    int32_t getLoopCount() const { return getLoops().getCount(); }
    m3dLoopC getLoop(int32_t index) const { return getLoops().getAt(index); }
    // Those of the loops, then the centre line, in place of what the list held. Answers with their number.
    int getAllShapes(metaBlockArrayT<mBaseShape2dC>& shapes) const;
    // Around the loops. False, with nothing delivered, when none of them has a box.
    bool getBoundingBox2d(mVectorT<2>& low, mVectorT<2>& high) const;
    // Whether its only loop is a circle, whole or as two arcs.
    bool isSingleCircle(mVectorT<2>* center = nullptr, double* radius = nullptr) const;
    void mergeCollinearLines();
    int splitCircles() { return getLoops().splitCircles(); }
    // In its plane: the loops, the shape collection and the centre line.
    int transformShapes(const mMatrixT<3>& matrix);

    // The centre line has no ends where a distance is measured, and nothing lies on one of no length.

    bool hasCenterLine() const { return hasChild<m3dCenterLineC>(); }
    m3dCenterLineC getCenterLine() { return child<m3dCenterLineC>(); }
    // False, with nothing delivered, when there is none.
    bool getCenterLinePoints(mVectorT<2>& start, mVectorT<2>& end) const;
    bool getCenterLinePoints3d(mVectorT<3>& start, mVectorT<3>& end);
    bool isOnCenterLine(const m3dLineC& line) const;
    metaBlockArrayT<m3dLineC> getLinesOnCenterLine() const;
    // The ends of lines that are nearer to it than the tolerance move onto it.
    int snapToCenterLine(double tolerance);
    // Each loop begins with the last of its lines that is nearer to it than the tolerance, if it has one.
    int startLoopsAtCenterLine(double tolerance);

    // The placement, the centre line and the support.
    int scale(double factor) override;
    // The placement and the centre line.
    int transform(const mMatrixT<4>& matrix) override {
        movePlacement(matrix);
        return 1;
    }

protected:
    // True when it had to reverse the y axis to stay right-handed: all else that is drawn then needs `sketchMirror`.
    bool movePlacement(const mMatrixT<4>& matrix);
    // The loops and the shape collection.
    void transformProfile(const mMatrixT<3>& matrix);
};

class m3dSketchC : public m3dSketchBaseC, public m3dFeatGenC {
public:
    using m3dSketchBaseC::m3dSketchBaseC;
    static constexpr const char* classKey = "SKETCH";

    bool isSketch() const { return hasKey<m3dSketchC>(); }

    // The shapes that belong to no loop.
    bool hasShapeCollection() const { return hasChild<m3dSketchShapeCollectionC>(); }
    m3dSketchShapeCollectionC getShapeCollection() { return child<m3dSketchShapeCollectionC>(); }
    metaBlockArrayT<m3dAnnotationCosSketchC> getCosmeticSketches() {
        return getAnnotationSets().child<m3dAnnotationSetCosmeticDrawsC>().getCosmeticSketches();
    }
    // The one item of a part that is built on it; unbound when there are none or several.
    m3dFeatBodyC getUsingBodyFeature() const;
    bool isUsedByPatternedBody() const;

    int scale(double factor) override;
    int transform(const mMatrixT<4>& matrix) override;
    int getReferencedNames(m3dNameListC& names) override;
    int renameReference(const mzComStringC& oldName, const mzComStringC& newName) override;
};
