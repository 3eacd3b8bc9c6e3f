// Builds documents for tests and benchmarks.
#pragma once

#include "model/3d/documents/assembly.h"
#include "model/3d/documents/part.h"
#include "tests/model/3d/builders.h"

// Its centre line runs along its x axis, through (0, 1).
inline m3dAnnotationCosSketchC addCosmeticSketch(m3dAnnotationSetsC sets, const mMatrixT<4>& placement) {
    auto sketch = sets.child<m3dAnnotationSetCosmeticDrawsC>().add<m3dAnnotationCosSketchC>();
    sketch.setMatrix(placement);
    addShape(sketch.getCosShapes(), "LINE", {{1, 2}, {3, 4}});
    addShape(sketch, "CENTER", {{0, 1}, {5, 1}});
    return sketch;
}

// Makes the part a pin of diameter 2 from (1, 2, 3) to (1, 2, 7). At its foot it has a cosmetic sketch and the
// connection point "p", whose z axis leans towards -x.
inline m3dPartC makePin(m3dPartC part) {
    const mMatrixT<4> foot = makePlacement({1, 2, 3});
    m3dPartItemsC items = part.getItems();
    addCircleLoop(addSketch(items, "circle", "", foot), {}, 1);
    addCosmeticSketch(addExtrusion(items, "BASE", "pin", "circle", 4).getAnnotationSets(), foot);
    m3dConnPointC point = part.getConnections().add();
    point.setString<"NAME">("p");
    point.setMatrix(makePlacement(foot.getTranslation(), {0.8, 0, 0.6}));
    return part;
}

inline m3dMemberC addMember(const m3dAsmC& assembly, const mMatrixT<4>& placement = makePlacement({})) {
    m3dMemberC member = assembly.getMembers().add();
    member.transformPlacement(placement);
    return member;
}

inline m3dMemberC addReferringMember(const m3dAsmC& assembly, const m3dDocumentC& document,
                                     const mMatrixT<4>& placement = makePlacement({})) {
    m3dMemberC member = addMember(assembly, placement);
    member.setDocumentReference(document.getNode());
    return member;
}

inline void addReferringTool(m3dPartC part, const m3dDocumentC& document) {
    part.getToolDocuments().add().setDocumentReference(document.getNode());
}

inline m3dMateTransZC addMate(m3dAsmC assembly, const mzComStringC& first, const mzComStringC& second) {
    auto mate = assembly.getMates().add<m3dMateTransZC>();
    mate.getMateMembers().setEntries(first, second);
    return mate;
}
