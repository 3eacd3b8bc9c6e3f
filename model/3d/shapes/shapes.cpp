#include "model/3d/shapes/shapes.h"

#include "model/core/registry.h"

namespace {

const bool centerLineRegistered = registerClass<m3dCenterLineC, mBaseShape2dC>();

} // namespace

m3dLineC m3dLineC::create(const mVectorT<2>& start, const mVectorT<2>& end, bool owner) {
    auto line = createNew<m3dLineC>(owner);
    line.setEndPoints(start, end);
    return line;
}

m3dArcC m3dArcC::create(const mVectorT<2>& start, const mVectorT<2>& middle, const mVectorT<2>& end, bool owner) {
    auto arc = createNew<m3dArcC>(owner);
    for (const mVectorT<2>& point : {start, middle, end}) arc.append(point);
    return arc;
}
