// Shapes that are only drawn on a part, such as the lines of a thread: ANNOTATIONCOSSKETCH(MAT COSSHAPES CENTER).
// The point (x, y) of a shape lies at MAT * (x, y, 0); about CENTER, if it has one, it may be turned towards a view.
#pragma once

#include "model/3d/annotations/annotation.h"
#include "model/3d/shapes/loops.h"
#include "model/core/geometry/storedMatrix.h"

class m3dAnnotationCosSketchC : public m3dAnnotationC {
public:
    using m3dAnnotationC::m3dAnnotationC;
    static constexpr const char* classKey = "ANNOTATIONCOSSKETCH";

    mMatrixT<4> getMatrix() { return child<mObjMatrix4x4C>().toMatrix4x4(); }
    void setMatrix(const mMatrixT<4>& placement) { child<mObjMatrix4x4C>().set(placement); }
    m3dCosShapesC getCosShapes() { return child<m3dCosShapesC>(); }

    bool hasCenterLine() const { return hasChild<m3dCenterLineC>(); }
    // These three create a missing one.
    m3dCenterLineC getCenterLine() { return child<m3dCenterLineC>(); }
    int getCenterLinePoints(mVectorT<2>& start, mVectorT<2>& end) { return getCenterLine().getEndPoints(start, end); }
    int getCenterLinePoints3d(mVectorT<3>& start, mVectorT<3>& end);

    int scale(double factor) override;
    // The placement stays right-handed: under a reflection the shapes are mirrored in it.
    int transform(const mMatrixT<4>& matrix) override;
};

// A copy that a document hands out for a view.
class m3dCosSketchRetC : public m3dAnnotationCosSketchC {
public:
    using m3dAnnotationCosSketchC::m3dAnnotationCosSketchC;

    void setOwnerPartNr(int32_t documentNumber) { setInt<"COSSKETCHOWNERPARTNR">(documentNumber); }
};
