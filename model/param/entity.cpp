#include "model/param/entity.h"

#include "model/core/registry.h"
#include "model/param/document.h"

namespace {

const bool paramEntitiesRegistered =
    registerClasses<m3dParamEntityC, m3dParamModelC, m3dParamModelInstanceC, m3dParamAttributeC,
                    m3dParamAttributeInstanceC, m3dParamFeatureC, m3dParamFeatureInstanceC, m3dParamLocationC,
                    m3dParamFeatureVectorC, m3dParamFeatureVectorDescC, m3dParamFeatureVectorDoubleElementDescC,
                    m3dParamFeatureVectorVector2dElementDescC, m3dParamFeatureVectorVector3dElementDescC,
                    m3dParamClassificationC, m3dParamClassificationEntryC, m3dParamClassificationValueC,
                    m3dParamClassificationEntryInstanceC, m3dParamClassificationValueInstanceC, m3dParamAnnotationC,
                    m3dParamAnnotationInstanceC, m3dParamAttachmentC, m3dParamAttachmentInstanceC>();

// Not under the entities' interface: a plain entity view changes no part and no assembly.
const bool paramModelsRegistered = registerClasses<m3dParamModelC, m3dParamPartC, m3dParamAssemblyC>();
const bool paramModelInstancesRegistered =
    registerClasses<m3dParamModelInstanceC, m3dParamPartInstanceC, m3dParamAssemblyInstanceC>();

} // namespace

int m3dParamEntityC::scale(double factor) {
    if (metaObjectInterfaceBindingT<m3dParamEntityC> entity{*this}) return entity->scale(factor);
    return 1;
}

int m3dParamEntityC::transform(const mMatrixT<4>& matrix) {
    if (metaObjectInterfaceBindingT<m3dParamEntityC> entity{*this}) return entity->transform(matrix);
    return 1;
}

m3dParamDocumentC m3dParamEntityC::getDocument() const { return findParent<m3dParamDocumentC>(); }

metaTreePtrT m3dParamEntityC::documentChild(const mzComStringC& key) const {
    return getDocument().getOrCreateChild(key);
}

void m3dParamEntityC::setPosition(const mzComStringC& key, int32_t position) {
    const metaTreePtrT field = getOrCreateChild(key);
    // A value of another kind would refuse the number, and go on leading to the first element.
    if (!field.firstChild().isNumber()) field.deleteChildren();
    writeField<int32_t>(field, position);
}
