// Which class answers for which tag, and that the module has them all.

#include "libs/KoraMetaApi/metaread/reader.h"
#include "libs/platform/platform.h"
#include "model/2d/drawings/drawing.h"
#include "model/2d/shapes/ellipses.h"
#include "model/3d/annotations/customDimension.h"
#include "model/3d/annotations/thread.h"
#include "model/3d/documents/assembly.h"
#include "model/3d/documents/part.h"
#include "model/3d/features/blend.h"
#include "model/3d/features/body.h"
#include "model/3d/features/drilling.h"
#include "model/3d/features/pattern.h"
#include "model/3d/features/plane.h"
#include "model/3d/features/sweep.h"
#include "model/3d/recognition/patternGeometry.h"
#include "model/core/registry.h"
#include "model/core/storage/checksum.h"
#include "model/dlliface/optionPage.h"
#include "model/docmeta/extAttributes.h"
#include "model/mesh/assembly.h"
#include "model/mesh/part.h"
#include "model/param/document.h"
#include "tests/standIn.h"

namespace {

struct tagRowS {
    const char* tag;
    const std::type_info& type;
};

struct interfaceRowsS {
    const std::type_info& type;
    const std::type_info& (*typeFor)(const char* tag);
    std::vector<tagRowS> rows;
};

template<class Interface>
interfaceRowsS under(std::vector<tagRowS> rows) {
    const auto typeFor = [](const char* tag) -> const std::type_info& {
        const Interface* prototype = metaObjectInterfacePtrT<Interface>::findPrototype(tag);
        return prototype ? typeid(*prototype) : typeid(void);
    };
    return {typeid(Interface), typeFor, std::move(rows)};
}

const interfaceRowsS registrations[] = {
    under<metaObjectCustomStorageC>({
        {"MOCRC", typeid(metaObjectCRCC)},
        {"MOREF", typeid(metaObjectRefC)},
    }),
    under<mExtAttrBaseC>({
        {"EXTATTRSTR", typeid(mExtAttrStrC)},
        {"EXTATTRVAL", typeid(mExtAttrValC)},
        {"EXTATTRVAR", typeid(mExtAttrVarC)},
    }),
    under<mGeomRepresentationC>({
        {"MESHREPCONTENT", typeid(mMeshGeomRepContentC)},
        {"ALTFMTREP", typeid(mGeomRepAltFormatC)},
    }),
    under<mMeshDocC>({
        {"MESHPART", typeid(mMeshPartC)},
        {"MESHASM", typeid(mMeshAsmC)},
    }),
    under<m2dDocumentC>({
        {"DRAWING", typeid(m2dDrawingC)},
        {"FIGURE", typeid(m2dFigureC)},
    }),
    under<mBaseShape2dC>({
        {"TEXT", typeid(m2dTextC)},
        {"ARC", typeid(mBaseArc2dC)},
        {"CIRCLE", typeid(mBaseCircle2dC)},
        {"ELLIPSE", typeid(mBaseEllipse2dC)},
        {"ELLIPSEARC", typeid(mBaseEllipseArc2dC)},
        {"ICRV2D", typeid(mBaseIntCrv2dC)},
        {"LINE", typeid(mBaseLine2dC)},
        {"SPOINT", typeid(mBasePoint2dC)},
        {"CENTER", typeid(m3dCenterLineC)},
    }),
    under<m3dGeomOpBaseC>({
        {"ASSEMBLY", typeid(m3dAsmC)},
        {"MEMBER", typeid(m3dMemberC)},
        {"TRANSZ", typeid(m3dMateTransZC)},
        {"MATES", typeid(m3dMatesC)},
        {"ANNOTATIONCYLTHREADSPEC", typeid(m3dAnnotationCylinderThreadSpecificationC)},
        {"ANNOTATIONCONTHREADSPEC", typeid(m3dAnnotationConicThreadSpecificationC)},
        {"ANNOTATIONTHREAD", typeid(m3dAnnotationThreadC)},
        {"ANNOTATIONSETTHREAD", typeid(m3dAnnotationSetThreadC)},
        {"ANNOTATIONTHREADSPEC", typeid(m3dAnnotationThreadSpecificationContainerC)},
        {"ANNOTATIONSETFACE", typeid(m3dAnnotationSetFaceC)},
        {"ANNOTATIONSETS", typeid(m3dAnnotationSetsC)},
        {"ANNOTATIONFACE", typeid(m3dAnnotationFaceC)},
        {"ANNOTATIONSETEDGE", typeid(m3dAnnotationSetEdgeC)},
        {"ANNOTATIONEDGE", typeid(m3dAnnotationEdgeC)},
        {"ANNOTATIONSETPOINT", typeid(m3dAnnotationSetPointC)},
        {"ANNOTATIONPOINT", typeid(m3dAnnotationPointC)},
        {"ANNOTATIONSETCUSTOMDIM", typeid(m3dAnnotationSetCustomDimC)},
        {"ANNOCUSTDIMP2P", typeid(m3dAnnotationCustomDimP2PC)},
        {"ANNOCUSTDIMREFPOINTS", typeid(m3dAnnotationCustomDimRefPointListC)},
        {"ANNOCUSTDIMREFPOINT", typeid(m3dAnnotationCustomDimRefPointC)},
        {"ANNOCUSTDIMVIEWLIST", typeid(m3dAnnotationCustomDimViewListC)},
        {"ANNOCUSTDIMVIEW", typeid(m3dAnnotationCustomDimViewC)},
        {"ANNOTATIONCOSSKETCH", typeid(m3dAnnotationCosSketchC)},
        {"ANNOTATIONSETCOSDRAWS", typeid(m3dAnnotationSetCosmeticDrawsC)},
        {"BASE", typeid(m3dFeatBaseC)},
        {"CUT", typeid(m3dFeatCutC)},
        {"SWEEP", typeid(m3dFeatSweepC)},
        {"BLEND", typeid(m3dFeatBlendC)},
        {"BLENDSURREF", typeid(m3dBlendRefSurfaceC)},
        {"BLENDFACES", typeid(m3dFeatBlendFacesC)},
        {"BLENDFACESINTER", typeid(m3dFeatBlendFacesIntersectionC)},
        {"ITEMS", typeid(m3dPartItemsC)},
        {"PLANE", typeid(m3dPlaneC)},
        {"FEATPATTERN", typeid(m3dFeatPatternC)},
        {"FPSKETCH", typeid(m3dFeatPatternSketchC)},
        {"FPBASEFEAT", typeid(m3dFeatPatternBaseFeatC)},
        {"PART", typeid(m3dPartC)},
        {"CONNPOINT", typeid(m3dConnPointC)},
        {"CONNECT", typeid(m3dConnectionsC)},
        {"SKETCH", typeid(m3dSketchC)},
        {"SKETCHON", typeid(m3dSketchOnC)},
        {"TOOLDOC", typeid(m3dToolDocumentC)},
        {"TOOLDOCS", typeid(m3dToolDocumentsC)},
        {"BBOX3D", typeid(m3dBoundingBoxC)},
        {"DRILLING", typeid(m3dFeatDrillingC)},
    }),
    under<m3dDocumentC>({
        {"ASSEMBLY", typeid(m3dAsmC)},
        {"PART", typeid(m3dPartC)},
        {"PDOC", typeid(m3dParamDocumentC)},
    }),
    under<m3dFeatGenC>({
        {"BASE", typeid(m3dFeatBaseC)},
        {"CUT", typeid(m3dFeatCutC)},
        {"SWEEP", typeid(m3dFeatSweepC)},
        {"BLEND", typeid(m3dFeatBlendC)},
        {"PLANE", typeid(m3dPlaneC)},
        {"FEATPATTERN", typeid(m3dFeatPatternC)},
        {"SKETCH", typeid(m3dSketchC)},
        {"DRILLING", typeid(m3dFeatDrillingC)},
    }),
    under<m3dParamEntityC>({
        {"PMODEL", typeid(m3dParamModelC)},
        {"PMODELI", typeid(m3dParamModelInstanceC)},
        {"PATTR", typeid(m3dParamAttributeC)},
        {"PATTRI", typeid(m3dParamAttributeInstanceC)},
        {"PFEAT", typeid(m3dParamFeatureC)},
        {"PFEATI", typeid(m3dParamFeatureInstanceC)},
        {"PLOC", typeid(m3dParamLocationC)},
        {"PFEATVEC", typeid(m3dParamFeatureVectorC)},
        {"PFEATVECDESC", typeid(m3dParamFeatureVectorDescC)},
        {"PFEATVECDDESC", typeid(m3dParamFeatureVectorDoubleElementDescC)},
        {"PFEAETVECV2DESC", typeid(m3dParamFeatureVectorVector2dElementDescC)},
        {"PFEAETVECV3DESC", typeid(m3dParamFeatureVectorVector3dElementDescC)},
        {"PCLASS", typeid(m3dParamClassificationC)},
        {"PCLASSENTRY", typeid(m3dParamClassificationEntryC)},
        {"PCLASSVALUE", typeid(m3dParamClassificationValueC)},
        {"PCLASSENTRYI", typeid(m3dParamClassificationEntryInstanceC)},
        {"PCLASSVALUEI", typeid(m3dParamClassificationValueInstanceC)},
        {"PANNO", typeid(m3dParamAnnotationC)},
        {"PANNOI", typeid(m3dParamAnnotationInstanceC)},
        {"PATTACH", typeid(m3dParamAttachmentC)},
        {"PATTACHI", typeid(m3dParamAttachmentInstanceC)},
    }),
    under<m3dParamModelC>({
        {"PPART", typeid(m3dParamPartC)},
        {"PASM", typeid(m3dParamAssemblyC)},
    }),
    under<m3dParamModelInstanceC>({
        {"PPARTI", typeid(m3dParamPartInstanceC)},
        {"PASMI", typeid(m3dParamAssemblyInstanceC)},
    }),
};

TEST(registrations, eachTagLeadsToItsClassAndThereAreNoOthers) {
    // Interfaces are numbered as they become known, so a new one tells how many there are.
    std::vector<std::size_t> rowCounts(std::size_t(getInterfaceIndex("the last")));
    for (const interfaceRowsS& each : registrations) {
        for (const tagRowS& row : each.rows) EXPECT_STREQ(each.typeFor(row.tag).name(), row.type.name()) << row.tag;
        rowCounts.at(std::size_t(getInterfaceIndex(each.type))) = each.rows.size();
    }
    for (int32_t index = 0; index < std::ssize(rowCounts); ++index)
        EXPECT_THAT(getInterfaceKeys(index), testing::SizeIs(rowCounts[std::size_t(index)]));
}

// The module exports nothing and no script reaches the model, so it can't be asked. But a file that holds the code of a
// class with virtual functions also holds that class's name for `typeid`, on both systems and even when it is stripped.
TEST(registrations, theModuleHoldsEveryFamily) {
    const std::u16string program = platform::moduleFileName(registrations);
    const auto module = platform::readFile(program.substr(0, program.find_last_of(u"/\\")) +
                                           u"/../bin/x86/64/KoraTeamcenter112" + platform::moduleSuffix().data());
    ASSERT_TRUE(module);
    const auto holds = [&](const std::type_info& type) { return module->find(type.name()) != std::string::npos; };

    // A folder is linked whole, so one class stands for it: the first of each interface, and one of each folder that
    // registers nothing.
    for (const interfaceRowsS& each : registrations) EXPECT_TRUE(holds(each.rows[0].type)) << each.rows[0].tag;
    EXPECT_TRUE(holds(typeid(featPatternGeomDetectionBaseC)));
    EXPECT_TRUE(holds(typeid(mDllIfaceOptionPageC)));
    EXPECT_TRUE(holds(typeid(metaReaderC)));
}

} // namespace
