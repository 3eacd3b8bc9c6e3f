/*
 * Registers the annotation sets and searches them by the record that an annotation carries. Both
 * searches within a set go through `findByRecord`, which parses the records anew on every call and
 * keeps the order of the set; the search over all sets joins the results set by set.
 */
#include "model/3d/annotations/annotationSets.h"

#include "model/3d/annotations/cosmeticSketch.h"
#include "model/core/classes/classInstance.h"
#include "model/core/registry.h"
#include "model/docmeta/classification.h"

namespace {

// ANNOTATIONSETFEAT is not listed: it inherits the base's scale and transform, which would look up
// the same class again until the depth limit.
const bool annotationSetsRegistered =
    registerClasses<m3dGeomOpBaseC, m3dAnnotationSetsC, m3dAnnotationSetPointC, m3dAnnotationSetEdgeC,
                    m3dAnnotationSetFaceC, m3dAnnotationSetCustomDimC, m3dAnnotationSetThreadC,
                    m3dAnnotationSetCosmeticDrawsC>();

m3dAnnotationListC findByRecord(const m3dAnnotationSetC& set, auto&& test) {
    m3dAnnotationListC found;
    set.forEach([&](const m3dAnnotationC& annotation) {
        // The test also gets the unbound record of an annotation without readable text; that is
        // how the empty class name finds anything.
        if (mRCClassInstanceC record = annotation.readRecord(); test(record)) found.pushBack(annotation);
    });
    return found;
}

} // namespace

m3dAnnotationListC m3dAnnotationSetC::findByClassName(const char* className) const {
    const mzComStringC name = className;
    return findByRecord(*this, [&](const mRCClassInstanceC& record) { return record.getName() == name; });
}

m3dAnnotationListC m3dAnnotationSetC::findByClassReference(const char* className,
                                                           const mDocClassifyIdInfoC& classifyId) const {
    return findByRecord(*this, [&](mRCClassInstanceC& record) {
        const auto text = [&](const char* property) {
            return viewAs<mRCClassInstanceStringPropertyC>(record.findProperty(property)).getValue();
        };
        // The name is tested first, so properties are looked up only in an ECLASSREF.
        return record.getName() == keyText<"ECLASSREF">() && text("CLASSNAME") == className &&
               text("CLASSID") == classifyId.getClassId() && text("INSTID") == classifyId.getInstId();
    });
}

m3dAnnotationListC m3dAnnotationSetsC::findByClassName(const char* className) const {
    m3dAnnotationListC found;
    forEach([&](const m3dAnnotationSetC& set) { found.appendAll(set.findByClassName(className)); });
    return found;
}

metaBlockArrayT<m3dAnnotationCosSketchC> m3dAnnotationSetCosmeticDrawsC::getCosmeticSketches() const {
    metaBlockArrayT<m3dAnnotationCosSketchC> sketches;
    // Scaling goes by the tag ANNOTATIONCOSSKETCH, so it may reach fewer entries than are listed
    // here.
    forEachChild<m3dAnnotationCosSketchC>([&](const m3dAnnotationCosSketchC& sketch) { sketches.pushBack(sketch); });
    return sketches;
}
