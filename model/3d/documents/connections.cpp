/*
 * Moves a connection point by a matrix while keeping its placement right-handed, and registers the
 * point and its list.
 */
#include "model/3d/documents/connections.h"

#include "model/3d/base/placement.h"
#include "model/core/registry.h"

namespace {

const bool connectionsRegistered = registerClasses<m3dGeomOpBaseC, m3dConnPointC, m3dConnectionsC>();

} // namespace

int m3dConnPointC::transform(const mMatrixT<4>& matrix) {
    moveRightHanded(child<mObjMatrix4x4C>(), matrix);
    return 1;
}
