// Annotations of the 3D model.
#pragma once

#include "model/3d/base/geomOp.h"

class m3dAnnotationC : public m3dGeomOpBaseC {
public:
    using m3dGeomOpBaseC::m3dGeomOpBaseC;

    mzComStringC getFacd(bool* found = nullptr) const { return getString<"FACD">(found); }
};
