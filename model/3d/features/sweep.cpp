/*
 * Renames the sketches that a sweep runs through: each section with the old name is changed and
 * counted, so a sketch listed twice counts 2, and the changes in the history are added.
 */
#include "model/3d/features/sweep.h"

#include "model/core/registry.h"

namespace {

const bool sweepRegistered =
    registerClass<m3dFeatSweepC, m3dGeomOpBaseC>() && registerClass<m3dFeatSweepC, m3dFeatGenC>();

} // namespace

int m3dFeatSweepC::renameReference(const mzComStringC& oldName, const mzComStringC& newName) {
    int renamed = 0;
    getSketchList().forEachChild<metaObjStrNodeC>([&](metaObjStrNodeC& section) {
        if (section.getValue() != oldName) return;
        section.setValue(newName);
        ++renamed;
    });
    return renamed + renameInHistory(oldName, newName);
}
