/*
 * Finds the class registered for a node's tag and lets it do the scaling or transforming. Parents
 * that forward to their children come back through here, one level of `m3dDescentC` deeper each
 * time.
 */
#include "model/3d/base/geomOp.h"

#include "model/3d/base/descent.h"
#include "model/core/registry.h"

namespace {

void forEachTagged(const m3dGeomOpBaseC& parent, const mzComStringC& tag, auto&& action) {
    const bool all = tag.isEmpty();
    parent.forEachChild<m3dGeomOpBaseC>([&](m3dGeomOpBaseC& each) {
        if (all || each.hasKey(tag)) action(each);
    });
}

} // namespace

int m3dGeomOpBaseC::scale(double factor) {
    const m3dDescentC descent;
    if (descent.isTooDeep()) return 0;
    // A registered class must override this, or the call returns here until the depth limit ends
    // it with 0.
    if (const metaObjectInterfaceBindingT<m3dGeomOpBaseC> object{*this}) return object->scale(factor);
    return 0;
}

int m3dGeomOpBaseC::transform(const mMatrixT<4>& matrix) {
    const m3dDescentC descent;
    if (descent.isTooDeep()) return 0;
    if (const metaObjectInterfaceBindingT<m3dGeomOpBaseC> object{*this}) return object->transform(matrix);
    return 0;
}

void m3dGeomOpBaseC::scaleChildren(double factor, const mzComStringC& tag) {
    // The answer is dropped: a child without a registered class gives 0, and its siblings are
    // still scaled.
    forEachTagged(*this, tag, [&](m3dGeomOpBaseC& each) { each.scale(factor); });
}

void m3dGeomOpBaseC::transformChildren(const mMatrixT<4>& matrix, const mzComStringC& tag) {
    forEachTagged(*this, tag, [&](m3dGeomOpBaseC& each) { each.transform(matrix); });
}
