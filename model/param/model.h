// A model is the definition of a catalogue part or assembly, and a model instance one of its sizes. Both are a NAME and
// lists of references: to definitions in PMODEL, to their instances in PMODELI, whose PMODELREF leads back.
// A search answers with the first match in its list; an unbound argument matches nothing.
#pragma once

#include "model/docmeta/classification.h"
#include "model/param/attachment.h"
#include "model/param/attribute.h"
#include "model/param/classification.h"
#include "model/param/feature.h"

class m3dParamModelC : public m3dParamEntityC {
public:
    using m3dParamEntityC::m3dParamEntityC;
    static constexpr const char* classKey = "PMODEL";

    mzComStringC getName(bool* found = nullptr) const { return getString<"NAME">(found); }
    // That of the first instance.
    mzComStringC getModelIdent();

    // Of each instance, once.
    int scale(double factor) override;
    int transform(const mMatrixT<4>& matrix) override;

    auto getModelInstanceReferences() { return references<m3dParamModelInstanceC>(); }
    int32_t getModelInstanceCount() { return count<m3dParamModelInstanceC>(); }
    template<class E = m3dParamModelInstanceC>
    E getModelInstanceAt(int32_t index) {
        return at<E>(index);
    }
    int addModelInstanceReference(int32_t position) { return addReference<m3dParamModelInstanceC>(position); }
    template<class E = m3dParamModelInstanceC>
    E findModelInstance(const mzComStringC& name) {
        return findListedWith<E, "NAME">(name);
    }

    auto getAttributeReferences() { return references<m3dParamAttributeC>(); }
    int32_t getAttributeCount() { return count<m3dParamAttributeC>(); }
    m3dParamAttributeC getAttributeAt(int32_t index) { return at<m3dParamAttributeC>(index); }
    int addAttributeReference(int32_t position) { return addReference<m3dParamAttributeC>(position); }
    m3dParamAttributeC findAttribute(const mzComStringC& name) {
        return findListedWith<m3dParamAttributeC, "NAME">(name);
    }

    auto getFeatureReferences() { return references<m3dParamFeatureC>(); }
    int32_t getFeatureCount() { return count<m3dParamFeatureC>(); }
    m3dParamFeatureC getFeatureAt(int32_t index) { return at<m3dParamFeatureC>(index); }
    int addFeatureReference(int32_t position) { return addReference<m3dParamFeatureC>(position); }
    m3dParamFeatureC findFeature(const mzComStringC& name) { return findListedWith<m3dParamFeatureC, "NAME">(name); }

    auto getClassificationEntryReferences() { return references<m3dParamClassificationEntryC>(); }
    int32_t getClassificationEntryCount() { return count<m3dParamClassificationEntryC>(); }
    m3dParamClassificationEntryC getClassificationEntryAt(int32_t index) {
        return at<m3dParamClassificationEntryC>(index);
    }
    int addClassificationEntryReference(int32_t position) {
        return addReference<m3dParamClassificationEntryC>(position);
    }
    m3dParamClassificationEntryC findClassificationEntry(const m3dParamClassificationC& classification,
                                                         const mzComStringC& classId);

    auto getAnnotationReferences() { return references<m3dParamAnnotationC>(); }
    int32_t getAnnotationCount() { return count<m3dParamAnnotationC>(); }
    m3dParamAnnotationC getAnnotationAt(int32_t index) { return at<m3dParamAnnotationC>(index); }
    int addAnnotationReference(int32_t position) { return addReference<m3dParamAnnotationC>(position); }

    auto getAttachmentReferences() { return references<m3dParamAttachmentC>(); }
    int32_t getAttachmentCount() { return count<m3dParamAttachmentC>(); }
    m3dParamAttachmentC getAttachmentAt(int32_t index) { return at<m3dParamAttachmentC>(index); }
    int addAttachmentReference(int32_t position) { return addReference<m3dParamAttachmentC>(position); }
};

using m3dParamPartC = metaObjTaggedT<m3dParamModelC, "PPART">;
using m3dParamAssemblyC = metaObjTaggedT<m3dParamModelC, "PASM">;

class m3dParamModelInstanceC : public m3dParamEntityC {
public:
    using m3dParamEntityC::m3dParamEntityC;
    static constexpr const char* classKey = "PMODELI";

    mzComStringC getName(bool* found = nullptr) const { return getString<"NAME">(found); }
    int32_t getModelRef(bool* found = nullptr) const { return reference<m3dParamModelC>(found); }
    m3dParamModelC getModel() const { return referenced<m3dParamModelC>(); }
    mzComStringC getModelIdent() { return findAttributeInstanceByName("MIDENT").getValue(); }
    // A new list, which the view does not own: the caller links or deletes it.
    mDocClassifyListC getClassifyList();

    // Of this model instance alone. The feature and annotation instances that it lists stay as they are, for others
    // may list them too: its lists come to name changed ones, which are appended if their definition has none.
    int scale(double factor) override;
    int transform(const mMatrixT<4>& matrix) override;

    auto getAttributeInstanceReferences() { return references<m3dParamAttributeInstanceC>(); }
    int32_t getAttributeInstanceCount() { return count<m3dParamAttributeInstanceC>(); }
    m3dParamAttributeInstanceC getAttributeInstanceAt(int32_t index) { return at<m3dParamAttributeInstanceC>(index); }
    int addAttributeInstanceReference(int32_t position) { return addReference<m3dParamAttributeInstanceC>(position); }
    // By the name alone: the instance of another attribute of that name matches too. So for features and attachments.
    m3dParamAttributeInstanceC findAttributeInstance(const m3dParamAttributeC& attribute);
    m3dParamAttributeInstanceC findAttributeInstanceByName(const mzComStringC& name);

    auto getFeatureInstanceReferences() { return references<m3dParamFeatureInstanceC>(); }
    int32_t getFeatureInstanceCount() { return count<m3dParamFeatureInstanceC>(); }
    m3dParamFeatureInstanceC getFeatureInstanceAt(int32_t index) { return at<m3dParamFeatureInstanceC>(index); }
    int addFeatureInstanceReference(int32_t position) { return addReference<m3dParamFeatureInstanceC>(position); }
    m3dParamFeatureInstanceC findFeatureInstance(const m3dParamFeatureC& feature);
    m3dParamFeatureInstanceC findFeatureInstanceByName(const mzComStringC& name);

    auto getClassificationEntryInstanceReferences() { return references<m3dParamClassificationEntryInstanceC>(); }
    int32_t getClassificationEntryInstanceCount() { return count<m3dParamClassificationEntryInstanceC>(); }
    m3dParamClassificationEntryInstanceC getClassificationEntryInstanceAt(int32_t index) {
        return at<m3dParamClassificationEntryInstanceC>(index);
    }
    int addClassificationEntryInstanceReference(int32_t position) {
        return addReference<m3dParamClassificationEntryInstanceC>(position);
    }
    m3dParamClassificationEntryInstanceC findClassificationEntryInstance(const m3dParamClassificationEntryC& entry);
    m3dParamClassificationEntryInstanceC findClassificationEntryInstance(const m3dParamClassificationC& classification,
                                                                         const mzComStringC& classId);
    m3dParamClassificationEntryInstanceC findClassificationEntryInstance(const mzComStringC& classificationName,
                                                                         const mzComStringC& classId);

    auto getAnnotationInstanceReferences() { return references<m3dParamAnnotationInstanceC>(); }
    int32_t getAnnotationInstanceCount() { return count<m3dParamAnnotationInstanceC>(); }
    m3dParamAnnotationInstanceC getAnnotationInstanceAt(int32_t index) {
        return at<m3dParamAnnotationInstanceC>(index);
    }
    int addAnnotationInstanceReference(int32_t position) { return addReference<m3dParamAnnotationInstanceC>(position); }
    m3dParamAnnotationInstanceC findAnnotationInstance(const m3dParamAnnotationC& annotation);

    auto getAttachmentInstanceReferences() { return references<m3dParamAttachmentInstanceC>(); }
    int32_t getAttachmentInstanceCount() { return count<m3dParamAttachmentInstanceC>(); }
    m3dParamAttachmentInstanceC getAttachmentInstanceAt(int32_t index) {
        return at<m3dParamAttachmentInstanceC>(index);
    }
    int addAttachmentInstanceReference(int32_t position) { return addReference<m3dParamAttachmentInstanceC>(position); }
    m3dParamAttachmentInstanceC findAttachmentInstance(const m3dParamAttachmentC& attachment);
    m3dParamAttachmentInstanceC findAttachmentInstanceByIdent(const mzComStringC& ident);
};

using m3dParamPartInstanceC = metaObjTaggedT<m3dParamModelInstanceC, "PPARTI">;
using m3dParamAssemblyInstanceC = metaObjTaggedT<m3dParamModelInstanceC, "PASMI">;
