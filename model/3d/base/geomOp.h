// The bases of all 3D objects.
#pragma once

#include "model/core/view.h"

class m3dBaseObjC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
};

class m3dGeomOpBaseC : public m3dBaseObjC {
public:
    using m3dBaseObjC::m3dBaseObjC;
};
