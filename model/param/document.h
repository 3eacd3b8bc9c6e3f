// A document of catalogue parts: no tree of features, but one flat container for each kind of entity.
// PDOC(PDOCPREFS(UNITBASE ROOTMODEL SELECTEDINSTANCE) PMODELS(...) PMODELIS(...) PLOCS(...) ...)
// Asking for a container creates it. Nothing may be removed from one or moved in it: references are positions.
#pragma once

#include "model/3d/documents/document.h"
#include "model/param/model.h"

#include <map>

using m3dParamModelsC = m3dParamContainerT<m3dParamModelC>;
using m3dParamModelInstancesC = m3dParamContainerT<m3dParamModelInstanceC>;
using m3dParamAttributesC = m3dParamContainerT<m3dParamAttributeC>;
using m3dParamAttributeInstancesC = m3dParamContainerT<m3dParamAttributeInstanceC>;
using m3dParamFeaturesC = m3dParamContainerT<m3dParamFeatureC>;
using m3dParamFeatureInstancesC = m3dParamContainerT<m3dParamFeatureInstanceC>;
using m3dParamLocationsC = m3dParamContainerT<m3dParamLocationC>;
using m3dParamFeatureVectorsC = m3dParamContainerT<m3dParamFeatureVectorC>;
using m3dParamFeatureVectorDescsC = m3dParamContainerT<m3dParamFeatureVectorDescC>;
using m3dParamClassificationsC = m3dParamContainerT<m3dParamClassificationC>;
using m3dParamClassificationEntriesC = m3dParamContainerT<m3dParamClassificationEntryC>;
using m3dParamClassificationEntryInstancesC = m3dParamContainerT<m3dParamClassificationEntryInstanceC>;
using m3dParamClassificationValuesC = m3dParamContainerT<m3dParamClassificationValueC>;
using m3dParamClassificationValueInstancesC = m3dParamContainerT<m3dParamClassificationValueInstanceC>;
using m3dParamAnnotationsC = m3dParamContainerT<m3dParamAnnotationC>;
using m3dParamAnnotationInstancesC = m3dParamContainerT<m3dParamAnnotationInstanceC>;
using m3dParamRuntimeClassesC = m3dParamContainerT<m3dParamRuntimeClassC>;
using m3dParamRuntimeClassPropertiesC = m3dParamContainerT<m3dParamRuntimeClassPropertyC>;
using m3dParamAttachmentsC = m3dParamContainerT<m3dParamAttachmentC>;
using m3dParamAttachmentInstancesC = m3dParamContainerT<m3dParamAttachmentInstanceC>;

// Root model and selected instance are stored by name and not by position, unlike the references
// between entities.
class m3dParamDocumentPreferencesC : public m3dDocPrefsC {
public:
    using m3dDocPrefsC::m3dDocPrefsC;
    static constexpr const char* classKey = "PDOCPREFS";

    mzComStringC getRootModelName(bool* found = nullptr) const { return getString<"ROOTMODEL">(found); }
    // A name within the root model, not within the whole document.
    mzComStringC getSelectedInstanceName(bool* found = nullptr) const { return getString<"SELECTEDINSTANCE">(found); }
};

// Five templates do the work for each kind of entity: container, count, at, add and findWith. The
// named functions below them mostly fix the kind. Since asking for a container may create it, even
// the counting functions are not const.
class m3dParamDocumentC : public m3dDocumentC {
public:
    using m3dDocumentC::m3dDocumentC;
    static constexpr const char* classKey = "PDOC";

    // Of every location and feature vector, in place.
    int scale(double factor) override;
    // Of the root model.
    int transform(const mMatrixT<4>& matrix) override;
    // The document has no further document nodes below it, so the list consists of its own node.
    metaNodeListC getDocumentNodes() const override { return {getNode()}; }
    // The flag makes no difference here: the whole document is converted either way.
    void setUnitBase(double unitBase, bool recursive) override;
    // The same PDOCPREFS node as getParamPreferences gives, seen through the base view, so that
    // code written for any document reads and writes the same preferences.
    m3dDocPrefsC getPreferences() override { return viewAs<m3dDocPrefsC>(getParamPreferences()); }

    m3dParamDocumentPreferencesC getParamPreferences() { return child<m3dParamDocumentPreferencesC>(); }
    // Searched anew by name at each call. Whoever renames the root model must also change
    // ROOTMODEL, or neither this nor transform will find it.
    m3dParamModelC getRootModel() { return findModelByName(getParamPreferences().getRootModelName()); }
    // Two names have to match: that of the root model, then that of the instance among those of
    // this model. An instance of another model is not found, even if it has the name.
    m3dParamModelInstanceC getSelectedInstance() {
        return getRootModel().findModelInstance(getParamPreferences().getSelectedInstanceName());
    }

    // The one place where a container is fetched; the element type alone decides which.
    template<class E>
    m3dParamContainerT<E> container() {
        return child<m3dParamContainerT<E>>();
    }
    // Also the position that the next element added will get: with 3 models at 0 to 2, the next
    // one is at 3. Read it before adding, to have the number for the references.
    template<class E>
    int32_t count() {
        return container<E>().getChildCount();
    }
    // The tree reaches a position by walking, so a loop over all positions is slow for a large
    // container; forEach on the container walks only once. The cast turns a reference of -1, which
    // came in as 4294967295, back into -1.
    template<class E>
    E at(uint32_t position) {
        return E(container<E>().getChildAt(int32_t(position)));
    }
    // The element's own node goes to the end, and is the document's from then on. False for one that has a parent.
    template<class E>
    bool add(E& element) {
        // Puts the node into its container and nothing more: no definition or holder lists it
        // until a reference is added there.
        return takeOver(container<E>().getNode(), element);
    }
    // Gives the first element whose Field holds the text. The field is fixed at compile time, and
    // the search goes through the container of this kind.
    template<class E, keyS Field>
    E findWith(const mzComStringC& text) {
        return container<E>().template findChildWith<E, Field>(text);
    }

    // The functions for models set the pattern for the kinds that follow: the container, the
    // count, access by position, and adding at the end.
    auto getModelsContainer() { return container<m3dParamModelC>(); }
    int32_t getModelCount() { return count<m3dParamModelC>(); }
    auto getModelAt(uint32_t position) { return at<m3dParamModelC>(position); }
    // A temporary can be passed too: inside, the parameter has a name and so binds to the
    // reference that add expects. The temporary's end does not delete the node, because a
    // successful add has taken ownership from the view.
    bool addModel(auto&& element) { return add<m3dParamModelC>(element); }
    // If several models have the name, the first is given and the later ones can be reached only
    // by position.
    m3dParamModelC findModelByName(const mzComStringC& name) { return findWith<m3dParamModelC, "NAME">(name); }

    auto getModelInstancesContainer() { return container<m3dParamModelInstanceC>(); }
    int32_t getModelInstanceCount() { return count<m3dParamModelInstanceC>(); }
    auto getModelInstanceAt(uint32_t position) { return at<m3dParamModelInstanceC>(position); }
    bool addModelInstance(auto&& element) { return add<m3dParamModelInstanceC>(element); }
    // Searches what the given model lists and not the document's container, since instance names
    // are looked up per model.
    auto findModelInstance(m3dParamModelC model, const mzComStringC& name) { return model.findModelInstance(name); }

    auto getAttributesContainer() { return container<m3dParamAttributeC>(); }
    int32_t getAttributeCount() { return count<m3dParamAttributeC>(); }
    auto getAttributeAt(uint32_t position) { return at<m3dParamAttributeC>(position); }
    // The attribute's own PMODELREF and the model's list of attributes are left as they are; the
    // caller has to set both for the two to find each other.
    bool addAttribute(auto&& element) { return add<m3dParamAttributeC>(element); }
    auto findAttribute(m3dParamModelC model, const mzComStringC& name) { return model.findAttribute(name); }

    auto getAttributeInstancesContainer() { return container<m3dParamAttributeInstanceC>(); }
    int32_t getAttributeInstanceCount() { return count<m3dParamAttributeInstanceC>(); }
    auto getAttributeInstanceAt(uint32_t position) { return at<m3dParamAttributeInstanceC>(position); }
    bool addAttributeInstance(auto&& element) { return add<m3dParamAttributeInstanceC>(element); }
    // The name is that of the attribute, as the instance stores only its value; the search covers
    // what the given model instance has.
    auto findAttributeInstance(m3dParamModelInstanceC instance, const mzComStringC& name) {
        return instance.findAttributeInstanceByName(name);
    }

    auto getFeaturesContainer() { return container<m3dParamFeatureC>(); }
    int32_t getFeatureCount() { return count<m3dParamFeatureC>(); }
    auto getFeatureAt(uint32_t position) { return at<m3dParamFeatureC>(position); }
    bool addFeature(auto&& element) { return add<m3dParamFeatureC>(element); }
    // Looks only among the features of the given model, so equal names in different models do not
    // clash.
    auto findFeature(m3dParamModelC model, const mzComStringC& name) { return model.findFeature(name); }

    auto getFeatureInstancesContainer() { return container<m3dParamFeatureInstanceC>(); }
    int32_t getFeatureInstanceCount() { return count<m3dParamFeatureInstanceC>(); }
    auto getFeatureInstanceAt(uint32_t position) { return at<m3dParamFeatureInstanceC>(position); }
    // The feature has to be told as well, by addInstanceReference with the position of the new
    // instance, or it will not list it.
    bool addFeatureInstance(auto&& element) { return add<m3dParamFeatureInstanceC>(element); }
    auto findFeatureInstance(m3dParamModelInstanceC instance, const mzComStringC& name) {
        return instance.findFeatureInstanceByName(name);
    }

    // Locations are shared by position. A change made to one through this container shows in all
    // instances that refer to it; to move just one instance, use the functions of the instance,
    // which work on a copy.
    auto getLocationsContainer() { return container<m3dParamLocationC>(); }
    int32_t getLocationCount() { return count<m3dParamLocationC>(); }
    auto getLocationAt(uint32_t position) { return at<m3dParamLocationC>(position); }
    // Appends even if an equal location exists. To share one, search with findLocation first and
    // add only when the answer is -1.
    bool addLocation(auto&& element) { return add<m3dParamLocationC>(element); }
    // The first position, or -1. A location may hold more values than are asked for.
    int32_t findLocation(int32_t type, const mMatrixT<4>& matrix);
    // Compares the stored numbers, where findLocation compares the matrix that results from them.
    // An empty list of values asks for the type alone.
    int32_t findLocationByValues(int32_t type, const std::vector<double>& values);

    // Shared in the same way as locations, so a vector changed in place changes for each instance
    // that refers to it.
    auto getFeatureVectorsContainer() { return container<m3dParamFeatureVectorC>(); }
    int32_t getFeatureVectorCount() { return count<m3dParamFeatureVectorC>(); }
    auto getFeatureVectorAt(uint32_t position) { return at<m3dParamFeatureVectorC>(position); }
    // Does not look for an equal vector; findFeatureVector can be asked beforehand.
    bool addFeatureVector(auto&& element) { return add<m3dParamFeatureVectorC>(element); }
    // The first position, or -1. A vector may hold more elements than are asked for.
    int32_t findFeatureVector(const mzComStringC& type, const m3dParamElementsS& elements);

    // A description belongs to a type of vector and says which invariances its elements have when
    // they are scaled or transformed.
    auto getFeatureVectorDescsContainer() { return container<m3dParamFeatureVectorDescC>(); }
    int32_t getFeatureVectorDescCount() { return count<m3dParamFeatureVectorDescC>(); }
    auto getFeatureVectorDescAt(uint32_t position) { return at<m3dParamFeatureVectorDescC>(position); }
    bool addFeatureVectorDesc(auto&& element) { return add<m3dParamFeatureVectorDescC>(element); }
    // The first description of the type, the same one that getInvariancesByType keeps when there
    // are several.
    auto findFeatureVectorDesc(const mzComStringC& type) { return findWith<m3dParamFeatureVectorDescC, "TYPE">(type); }
    // For a call that changes many vectors.
    std::map<mzComStringC, m3dParamInvariancesS> getInvariancesByType() const;

    auto getClassificationsContainer() { return container<m3dParamClassificationC>(); }
    int32_t getClassificationCount() { return count<m3dParamClassificationC>(); }
    auto getClassificationAt(uint32_t position) { return at<m3dParamClassificationC>(position); }
    bool addClassification(auto&& element) { return add<m3dParamClassificationC>(element); }
    // Classifications are looked up in the whole document, as no other entity stands above them.
    auto findClassificationByName(const mzComStringC& name) { return findWith<m3dParamClassificationC, "NAME">(name); }

    // Holds the entries of all classifications side by side, so a position here differs from the
    // index that getEntryAt of a classification takes.
    auto getClassificationEntriesContainer() { return container<m3dParamClassificationEntryC>(); }
    int32_t getClassificationEntryCount() { return count<m3dParamClassificationEntryC>(); }
    auto getClassificationEntryAt(uint32_t position) { return at<m3dParamClassificationEntryC>(position); }
    bool addClassificationEntry(auto&& element) { return add<m3dParamClassificationEntryC>(element); }
    // Of a classification, or of any other entity that lists entries.
    auto findClassificationEntry(m3dParamEntityC holder, const mzComStringC& classId) {
        // The view of the base class is enough, because the search needs only the holder's list of
        // entry references.
        return holder.findListedWith<m3dParamClassificationEntryC, "CLASSID">(classId);
    }

    auto getClassificationEntryInstancesContainer() { return container<m3dParamClassificationEntryInstanceC>(); }
    int32_t getClassificationEntryInstanceCount() { return count<m3dParamClassificationEntryInstanceC>(); }
    auto getClassificationEntryInstanceAt(uint32_t position) {
        return at<m3dParamClassificationEntryInstanceC>(position);
    }
    // The model instance that is to be classified must list the new position; adding alone
    // classifies nothing.
    bool addClassificationEntryInstance(auto&& element) { return add<m3dParamClassificationEntryInstanceC>(element); }

    auto getClassificationValuesContainer() { return container<m3dParamClassificationValueC>(); }
    int32_t getClassificationValueCount() { return count<m3dParamClassificationValueC>(); }
    auto getClassificationValueAt(uint32_t position) { return at<m3dParamClassificationValueC>(position); }
    // Joins no entry by itself: the entry needs addValueReference with the position, and the value
    // a reference to its entry.
    bool addClassificationValue(auto&& element) { return add<m3dParamClassificationValueC>(element); }

    auto getClassificationValueInstancesContainer() { return container<m3dParamClassificationValueInstanceC>(); }
    int32_t getClassificationValueInstanceCount() { return count<m3dParamClassificationValueInstanceC>(); }
    auto getClassificationValueInstanceAt(uint32_t position) {
        return at<m3dParamClassificationValueInstanceC>(position);
    }
    // To take effect it must be listed by an entry instance, through addValueInstanceReference.
    bool addClassificationValueInstance(auto&& element) { return add<m3dParamClassificationValueInstanceC>(element); }

    auto getAnnotationsContainer() { return container<m3dParamAnnotationC>(); }
    int32_t getAnnotationCount() { return count<m3dParamAnnotationC>(); }
    auto getAnnotationAt(uint32_t position) { return at<m3dParamAnnotationC>(position); }
    bool addAnnotation(auto&& element) { return add<m3dParamAnnotationC>(element); }

    // An annotation instance may be listed by several holders. Scaling or moving it directly
    // changes it for all of them, while a feature instance or model instance lists a changed copy
    // instead.
    auto getAnnotationInstancesContainer() { return container<m3dParamAnnotationInstanceC>(); }
    int32_t getAnnotationInstanceCount() { return count<m3dParamAnnotationInstanceC>(); }
    auto getAnnotationInstanceAt(uint32_t position) { return at<m3dParamAnnotationInstanceC>(position); }
    bool addAnnotationInstance(auto&& element) { return add<m3dParamAnnotationInstanceC>(element); }

    // Runtime classes have no tag of their own, so it is the container that tells what such a node
    // is.
    auto getRuntimeClassesContainer() { return container<m3dParamRuntimeClassC>(); }
    int32_t getRuntimeClassCount() { return count<m3dParamRuntimeClassC>(); }
    auto getRuntimeClassAt(uint32_t position) { return at<m3dParamRuntimeClassC>(position); }
    bool addRuntimeClass(auto&& element) { return add<m3dParamRuntimeClassC>(element); }

    // The properties of all runtime classes together; a class picks its own by listing their
    // positions.
    auto getRuntimeClassPropertiesContainer() { return container<m3dParamRuntimeClassPropertyC>(); }
    int32_t getRuntimeClassPropertyCount() { return count<m3dParamRuntimeClassPropertyC>(); }
    auto getRuntimeClassPropertyAt(uint32_t position) { return at<m3dParamRuntimeClassPropertyC>(position); }
    bool addRuntimeClassProperty(auto&& element) { return add<m3dParamRuntimeClassPropertyC>(element); }

    // There is no search by identifier here; a caller who needs one can use findWith with the
    // field IDENT.
    auto getAttachmentsContainer() { return container<m3dParamAttachmentC>(); }
    int32_t getAttachmentCount() { return count<m3dParamAttachmentC>(); }
    auto getAttachmentAt(uint32_t position) { return at<m3dParamAttachmentC>(position); }
    bool addAttachment(auto&& element) { return add<m3dParamAttachmentC>(element); }

    auto getAttachmentInstancesContainer() { return container<m3dParamAttachmentInstanceC>(); }
    int32_t getAttachmentInstanceCount() { return count<m3dParamAttachmentInstanceC>(); }
    auto getAttachmentInstanceAt(uint32_t position) { return at<m3dParamAttachmentInstanceC>(position); }
    // Needs a reference to its attachment, from which it gets its identifier.
    bool addAttachmentInstance(auto&& element) { return add<m3dParamAttachmentInstanceC>(element); }

private:
    // No template, so one function serves all kinds: it needs just the container's node and the
    // base view of the element. Being static, it touches nothing else of the document.
    static bool takeOver(metaTreePtrT container, m3dParamEntityC& element);
};
