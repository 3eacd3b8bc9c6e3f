#include "tests/model/whole/gearbox.h"

#include "model/core/storage/checksum.h"
#include "tests/model/3d/documents/builders.h"
#include "tests/model/core/shapes.h"

namespace {

void growInto(const metaObjectVirtualDataBaseC& parent, std::string_view shape) {
    takeNode(shape).appendTo(parent.getNode());
}

// A block, and on it a countersunk hole that has yet to be recognised.
void addBodies(m3dPartItemsC& items) {
    growInto(items, "PLANE(NAME('top') TYP(OFF_TO_PLANE) PARAM(0 4 'ground'))");
    addCircleLoop(addSketch(items, "outline", "top", makePlacement({0, 0, 4})), {1, 2}, 30);
    addExtrusion(items, "BASE", "block", "outline", 4, m3dFeatParamFieldC::symmetric).setNumber<"EXTDFTANGLE">(2);

    const m3dSketchC profile = addSketchOnFace(items, "profile", "block", makePlacement({0, 0, 8}, {0, 0, -1}));
    addPolygonLoop(profile, {{0, 0}, {0, 2}, {1, 1}, {8, 1}, {8, 0}});
    addCenterLine(profile, {0, 0}, {8, 0});
    m3dAnnotationSetsC sets = addRotation(items, "CUT", "hole", "profile").getAnnotationSets();
    growInto(sets, "ANNOTATIONSETTHREAD(ANNOTATIONTHREAD(ANNOTATIONTHREADSPEC(ANNOTATIONCYLTHREADSPEC(THDIA(2.5) "
                   "THLEN(6) THPITCH(0.5) THFEATDIA(2) ANNOTHAXISDIR(0 0 -1) ANNOTHAXISPNT(0 0 8)))))");
    addCosmeticSketch(sets, makePlacement({0, 0, 8}));
    addPattern(items, "holes", "hole", {{0, 10}}).getPatternSketch().getRotCenterPoint().set({5, 5});
}

void addOtherFeatures(m3dPartItemsC& items) {
    growInto(items, "SKETCH(NAME('rim') LOOP(ARC(POINT(1 0) POINT(0 1) POINT(-1 0))))");
    addSweep(items, "rib", {"outline", "rim", "outline"});
    growInto(items, "BLEND(NAME('edge') BLENDROUND(BLENDROUNDRAD(1)) "
                    "BLENDSEL(BLENDFACES(BLENDSURREF(POINT3D(1 2 8) VEC3D(0 0 1)))))");
    growInto(items, "MIRROR(NAME('twin') MIRRORPLANENAME('top') FPBASEFEATS(FPBASEFEAT(NAME('block'))))");
    addDetailLevel(items, "coarse", {"hole"});
}

void addRecords(m3dPartC& part) {
    growInto(part, "CONNECT(CONNPOINT(NAME('p')))");
    growInto(part, "BBOX3D(POINTS3D(POINT3D(-29 -28 0) POINT3D(31 32 8)))");
    growInto(part, "ANNOTATIONSETS(ANNOTATIONSETFACE(ANNOTATIONFACE(POINT3D(1 2 8) VEC3D(0 0 1))) "
                   "ANNOTATIONSETCUSTOMDIM(ANNOCUSTDIMP2P(ANNOCUSTDIMREFPOINTS(ANNOCUSTDIMREFPOINT(POINT3D(1 2 0))) "
                   "ANNOCUSTDIMVIEWLIST(ANNOCUSTDIMVIEW(VIEWNR(2) ANNOCUSTOMDIMVIEWTEXTPOST(3 4 5))))))");
    growInto(part, "EXTATTRLIST(EXTATTRSTR(NAME('material') VALUE('steel')) EXTATTRVAL(NAME('mass') VALUE(2.5)))");
    growInto(part,
             "GEOMREPS(MESHREPCONTENT(MESHASM(MESHMEMS(MESHMEM(POOLID(0))) MESHDOCPOOL(MESHPART("
             "MESH3DPKS(POINT3D(1 0 0) POINT3D(0 2 0) POINT3D(0 0 3)) MESH3DNORS(POINT3D(0 0 1)) "
             "MESHPATCHES(MESHPATCH(MPKNRS(0 1 2) MNORNRS(0))) "
             "MESHPARTTHRS(MESHPARTTHR(MPTS(0 0 8) MPTE(0 0 2) MPTD(2.5))) MESHSIZE(MINPK(0 0 0) MAXPK(1 2 3)))))))");
    auto file = part.getGeomReps().add<mGeomRepAltFormatC>().child<mGeomRepAltFormatContentC>();
    file.writeBinaryAsText("solid", 5);
    file.setFormatName("STL");
}

} // namespace

m3dAsmC buildGearbox() {
    auto gearbox = grow<m3dAsmC>("ASSEMBLY(NAME('gearbox') ASMPREFS(UNITBASE(1)))");
    m3dPartC housing = addMember(gearbox, makePlacement({10, 0, 0})).getPart();
    m3dPartItemsC items = housing.getItems();
    addBodies(items);
    addOtherFeatures(items);
    addRecords(housing);

    gearbox.getMembers().add().getAssembly().getMembers().add().setDocumentReference(housing.getNode());

    m3dPartC clearance = gearbox.getMembers().add().getPart();
    clearance.setKeyValue<"MTYP">("NEG");
    m3dPartItemsC tool = clearance.getToolDocuments().add().getPart().getItems();
    addDrilling(tool, "bore", "circle", "", makePlacement({1, 1, 0}), 5, 2);
    viewAs<m3dFeatGenC>(tool.getLast()).setFaceColor({1, 0.5, 0});

    addMate(viewAs<m3dAsmC>(gearbox), "p@1", "p@2@1").setValue(6);
    gearbox.child<metaObjectCRCC>();
    return gearbox;
}
