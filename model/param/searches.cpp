// The searches that go from a listed instance on to its definition.

#include "model/param/document.h"

namespace {

// A test for instances: whether that field of their definition reads as the text.
template<class Definition, keyS Field>
auto definitionHas(const mzComStringC& text) {
    // The test holds its own copy of the text, so it stays usable after the argument is gone.
    return [text](const m3dParamEntityC& each) {
        return each.referenced<Definition>().template getString<Field>() == text;
    };
}

// A test for entities: whether they refer to this very one.
template<class Definition>
auto definitionIs(const Definition& definition) {
    // Compares nodes, not contents, so a definition that merely reads the same does not count.
    // Without the check for a null node, a definition that has none would match each entity whose
    // own reference yields none either.
    return [node = definition.getNode()](const m3dParamEntityC& each) {
        return node && each.referenced<Definition>().getNode() == node;
    };
}

} // namespace

m3dParamClassificationValueInstanceC
m3dParamClassificationEntryInstanceC::findValueInstance(const mzComStringC& valueId) {
    return findListed<m3dParamClassificationValueInstanceC>(
        definitionHas<m3dParamClassificationValueC, "VALUEID">(valueId));
}

// Goes by name, not by node: an instance whose definition is another attribute of the same NAME
// counts as well.
metaBlockArrayT<m3dParamModelInstanceC> m3dParamAttributeInstanceC::getModelInstances() const {
    return foundBy<m3dParamModelInstanceC, m3dParamAttributeInstanceC>(
        definitionHas<m3dParamAttributeC, "NAME">(getName()));
}

metaBlockArrayT<m3dParamModelInstanceC> m3dParamFeatureInstanceC::getModelInstances() const {
    return foundBy<m3dParamModelInstanceC, m3dParamFeatureInstanceC>(
        definitionHas<m3dParamFeatureC, "NAME">(getFeatureName()));
}

// A model has its identifier from its instances; the first one speaks for all of them.
mzComStringC m3dParamModelC::getModelIdent() { return getModelInstanceAt(0).getModelIdent(); }

// Both conditions are needed, as entries of different classifications may share a class ID. A
// classification without a node finds nothing.
m3dParamClassificationEntryC m3dParamModelC::findClassificationEntry(const m3dParamClassificationC& classification,
                                                                     const mzComStringC& classId) {
    const auto isOfClassification = definitionIs(classification);
    return findListed<m3dParamClassificationEntryC>([&](const m3dParamClassificationEntryC& entry) {
        return entry.getClassId() == classId && isOfClassification(entry);
    });
}

// An invalid attribute gives an empty instance without any search. Of a valid one only the name is
// used, so an attribute of another model finds its namesake here.
m3dParamAttributeInstanceC m3dParamModelInstanceC::findAttributeInstance(const m3dParamAttributeC& attribute) {
    return attribute.isValid() ? findAttributeInstanceByName(attribute.getName()) : m3dParamAttributeInstanceC();
}

m3dParamAttributeInstanceC m3dParamModelInstanceC::findAttributeInstanceByName(const mzComStringC& name) {
    return findListed<m3dParamAttributeInstanceC>(definitionHas<m3dParamAttributeC, "NAME">(name));
}

m3dParamFeatureInstanceC m3dParamModelInstanceC::findFeatureInstance(const m3dParamFeatureC& feature) {
    return feature.isValid() ? findFeatureInstanceByName(feature.getName()) : m3dParamFeatureInstanceC();
}

m3dParamFeatureInstanceC m3dParamModelInstanceC::findFeatureInstanceByName(const mzComStringC& name) {
    return findListed<m3dParamFeatureInstanceC>(definitionHas<m3dParamFeatureC, "NAME">(name));
}

// Needs no validity check, unlike the searches by name: for an entry without a node the test
// matches nothing.
m3dParamClassificationEntryInstanceC
m3dParamModelInstanceC::findClassificationEntryInstance(const m3dParamClassificationEntryC& entry) {
    return findListed<m3dParamClassificationEntryInstanceC>(definitionIs(entry));
}

// Takes two steps, from the model's entry to the instance that refers to it. If the first step
// yields an entry without a node, the second finds nothing.
m3dParamClassificationEntryInstanceC
m3dParamModelInstanceC::findClassificationEntryInstance(const m3dParamClassificationC& classification,
                                                        const mzComStringC& classId) {
    return findClassificationEntryInstance(getModel().findClassificationEntry(classification, classId));
}

// Adds a step in front: the document turns the name into a classification, from which the overload
// above goes on.
m3dParamClassificationEntryInstanceC
m3dParamModelInstanceC::findClassificationEntryInstance(const mzComStringC& classificationName,
                                                        const mzComStringC& classId) {
    return findClassificationEntryInstance(getDocument().findClassificationByName(classificationName), classId);
}

m3dParamAnnotationInstanceC m3dParamModelInstanceC::findAnnotationInstance(const m3dParamAnnotationC& annotation) {
    return findListed<m3dParamAnnotationInstanceC>(definitionIs(annotation));
}

// Matched by IDENT, whereas annotations are matched by node, so an attachment from elsewhere with
// the same IDENT is good enough.
m3dParamAttachmentInstanceC m3dParamModelInstanceC::findAttachmentInstance(const m3dParamAttachmentC& attachment) {
    return attachment.isValid() ? findAttachmentInstanceByIdent(attachment.getIdent()) : m3dParamAttachmentInstanceC();
}

m3dParamAttachmentInstanceC m3dParamModelInstanceC::findAttachmentInstanceByIdent(const mzComStringC& ident) {
    return findListed<m3dParamAttachmentInstanceC>(definitionHas<m3dParamAttachmentC, "IDENT">(ident));
}
