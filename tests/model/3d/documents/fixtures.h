// What the tests of parts and assemblies share. They ask through a plain view, as users do.
#pragma once

#include "tests/model/3d/documents/builders.h"
#include "tests/model/3d/fixtures.h"

inline m3dDocumentC plain(const metaObjectVirtualDataBaseC& document) { return viewAs<m3dDocumentC>(document); }

inline cylinderVectorC allCylindersOf(const m3dDocumentC& document) {
    m3dCylinderListC cylinders;
    plain(document).collectCylinders(makePlacement({}), cylinders, 1);
    return {cylinders.begin(), cylinders.end()};
}

// Those of a new pin, scaled and then placed.
inline cylinderVectorC pinsAt(const std::vector<mMatrixT<4>>& placements, double factor = 1) {
    cylinderVectorC cylinders;
    for (const mMatrixT<4>& each : placements)
        cylinders.push_back(imagesOf({{{1, 2, 3}, {1, 2, 7}, 2}}, each, factor)[0]);
    return cylinders;
}

inline std::vector<mMatrixT<4>> sketchPlacementsOf(const m3dDocumentC& document, const mMatrixT<4>& view) {
    auto target = viewAs<metaObjKeyContainerC>(metaObjectC::createNew("VIEW"));
    plain(document).collectCosmeticSketches(view, target);
    std::vector<mMatrixT<4>> placements;
    target.forEachChild<m3dCosSketchRetC>([&](m3dCosSketchRetC& sketch) { placements.push_back(sketch.getMatrix()); });
    return placements;
}

// It looks along y, so a pin's sketch has to turn about x.
inline mMatrixT<4> viewAlongY() { return makePlacement({}, {1, 0, 0}, {0, 0, -1}); }
