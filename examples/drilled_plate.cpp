// The document model from C++: a plate with a pattern of holes, twice in an assembly, through a file and back.
// MODEL.md tells the rest.

#include "model/3d/base/placement.h"
#include "model/3d/documents/assembly.h"
#include "model/3d/documents/part.h"
#include "model/3d/features/body.h"
#include "model/3d/features/pattern.h"
#include "model/3d/recognition/holeProfile.h"

#include <cstdio>

// Both are added to the items: a sketch in the part's xy plane, and the body that extrudes it. Answers with the
// profile.
template<class Body>
m3dLoopC addExtrusion(m3dPartItemsC& items, const mzComStringC& name, double depth) {
    auto sketch = items.add<m3dSketchC>();
    sketch.setName(name + " sketch");
    auto body = viewAs<m3dFeatExtrudeC>(items.add<Body>());
    body.setName(name);
    body.setExtrude();
    body.setUsedSketchName(sketch.getName());
    body.setDepth(depth);
    return sketch.getLoops().add();
}

// 100 by 50 by 10 millimetres, with three holes of 5 in a row.
void buildPlate(m3dPartC& plate) {
    m3dPartItemsC items = plate.getItems();

    m3dLoopC outline = addExtrusion<m3dFeatBaseC>(items, "plate", 10);
    const mVectorT<2> corners[] = {{0, 0}, {100, 0}, {100, 50}, {0, 50}};
    for (int i = 0; i < 4; ++i) outline.add<m3dLineC>().setEndPoints(corners[i], corners[(i + 1) % 4]);

    auto circle = addExtrusion<m3dFeatCutC>(items, "hole", 10).add<m3dCircleC>();
    circle.getCenterNode().set({20, 25});
    circle.setRadius(2.5);

    auto row = items.add<m3dFeatPatternC>();
    row.setName("row");
    row.getPatternBaseFeat().setName("hole");
    row.getPatternBaseFeat().setPoint({20, 25, 0});
    row.getPatternSketch().getPoints().append({50, 25});
    row.getPatternSketch().getPoints().append({80, 25});
}

int main(int count, char** arguments) {
    const mzComStringC file = count > 1 ? arguments[1] : "drilled_plates.txt";

    // This view owns the tree; all others only look at its nodes.
    auto assembly = metaObjectC::createNew<m3dAsmC>();
    m3dPartC plate = assembly.getMembers().add().getPart();
    buildPlate(plate);

    m3dHoleDescriptionS hole;
    detectDrillings(hole, plate);
    std::printf("The row repeats \"%s\"\n",
                plate.getItems().findChild<m3dFeatPatternC>().getBaseName().toStdString().c_str());

    m3dMemberC upper = assembly.getMembers().add();
    upper.setDocumentReference(plate.getNode());
    upper.transform(makePlacement({0, 0, 40}));

    // From now on a number of the document stands for ten of those above: centimetres.
    assembly.setUnitBase(10, true);

    // Whatever kind of 3D document a file holds, a plain view does what its class does.
    auto stored = assembly.writeToFile(file) ? metaObjectC::readFromFile<m3dDocumentC>(file) : m3dDocumentC();
    if (!stored.isValid()) {
        std::fprintf(stderr, "Cannot write and read %s\n", file.toStdString().c_str());
        return 1;
    }

    m3dCylinderListC cylinders;
    stored.collectCylinders(makePlacement({}), cylinders, true);
    for (const m3dCylinderInfoS& each : cylinders)
        std::printf("diameter %g from (%g, %g, %g) to (%g, %g, %g)\n", each.diameter, each.start.x(), each.start.y(),
                    each.start.z(), each.end.x(), each.end.y(), each.end.z());
}
