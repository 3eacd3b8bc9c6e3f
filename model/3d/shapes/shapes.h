// The shapes of a sketch: the plane shapes as objects of the 3D model, in the sketch's coordinates. They add no
// geometry.
#pragma once

#include "model/2d/shapes/arcs.h"
#include "model/2d/shapes/lines.h"
#include "model/3d/base/geomOp.h"

// Of any kind.
class m3dShapeBaseC : public m3dBaseObjC {
public:
    using m3dBaseObjC::m3dBaseObjC;
};

class m3dLineC : public m3dShapeBaseC, public mBaseLine2dC {
public:
    using m3dShapeBaseC::m3dShapeBaseC;

    static m3dLineC create(const mVectorT<2>& start, const mVectorT<2>& end, bool owner = true);
};

// The axis of a sketch.
class m3dCenterLineC : public m3dLineC {
public:
    using m3dLineC::m3dLineC;
    static constexpr const char* classKey = "CENTER";
};

class m3dArcC : public m3dShapeBaseC, public mBaseArc2dC {
public:
    using m3dShapeBaseC::m3dShapeBaseC;

    static m3dArcC create(const mVectorT<2>& start, const mVectorT<2>& middle, const mVectorT<2>& end,
                          bool owner = true);

    bool isArc() const { return hasKey<m3dArcC>(); }
};

class m3dCircleC : public m3dShapeBaseC, public mBaseCircle2dC {
public:
    using m3dShapeBaseC::m3dShapeBaseC;

    bool isCircle() const { return hasKey<m3dCircleC>(); }
};

// A centre line is none.
inline bool isLineShape(metaTreePtrT node) { return carriesKey(node, classKeyOf<m3dLineC>()); }
inline bool isLineShape(const metaObjectVirtualDataBaseC& shape) { return isLineShape(shape.getNode()); }

// From its start to its end.
inline mVectorT<2> lineDirection(const metaObjectVirtualDataBaseC& shape) {
    auto line = viewAs<m3dLineC>(shape);
    return line.getEndPoint() - line.getStartPoint();
}
