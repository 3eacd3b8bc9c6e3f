// The Core Datamanagement service: loading, reading, creating, relating, revising and deleting objects.
// Property values are texts, which the server reads by the property's kind.
#pragma once

#include "peers/teamcenter/client/filemanagementService.h"

namespace Teamcenter::Services::Core {

using PropertyValues = std::map<std::string, Texts>;

struct OwnershipInput {
    AutoPtr<ModelObject> object{};
    AutoPtr<Model::User> user{};
    AutoPtr<Model::Group> group{};
    TC_FIELDS(object, user, group)
};

// Finding items

struct ItemSearch {
    std::map<std::string, std::string> attributes{};
    Texts revisionIds{};
    TC_FIELDS(attributes, revisionIds)
};

struct FoundItem {
    AutoPtr<Model::Item> item{};
    TC_FIELDS(item)
};

struct IdInput {
    AutoPtr<ModelObject> object{};
    std::string itemType{};
    int32_t count = 0;
    TC_FIELDS(object, itemType, count)
};

struct GeneratedIds {
    std::string itemId{};
    std::string revisionId{};
    TC_FIELDS(itemId, revisionId)
};

struct ItemFilter {
    std::string clientId{};
    bool byAttributes = false;
    std::string uid{};
    std::vector<NameValue> attributes{};
    TC_FIELDS(clientId, byAttributes, uid, attributes)
};

struct RevisionFilter {
    std::string clientId{};
    int32_t mode = 0;
    bool byId = false;
    std::string uid{};
    std::string revisionId{};
    int32_t limit = 0;
    std::string rule{};
    TC_FIELDS(clientId, mode, byId, uid, revisionId, limit, rule)
};

struct RelationFilter {
    std::string relationTypeName{};
    std::string datasetTypeName{};
    TC_FIELDS(relationTypeName, datasetTypeName)
};

struct DatasetFilter {
    bool byName = false;
    int32_t mode = 0;
    Texts uids{};
    std::string name{};
    std::vector<RelationFilter> relations{};
    TC_FIELDS(byName, mode, uids, name, relations)
};

struct NamedReferenceFilter {
    std::string namedReference{};
    bool ticket = false;
    TC_FIELDS(namedReference, ticket)
};

struct DatasetQuery {
    std::string clientId{};
    std::string uid{};
    DatasetFilter filter{};
    std::vector<NamedReferenceFilter> namedReferences{};
    TC_FIELDS(clientId, uid, filter, namedReferences)
};

// An empty list of filters or type names, or an empty text in one, lets everything pass.
struct ItemAndRelatedInput {
    std::string clientId{};
    ItemFilter item{};
    RevisionFilter revision{};
    DatasetQuery dataset{};
    Texts bvrTypeNames{};
    TC_FIELDS(clientId, item, revision, dataset, bvrTypeNames)
};

struct RelatedReference {
    AutoPtr<ModelObject> object{};
    std::string namedReferenceName{};
    std::string ticket{};
    TC_FIELDS(object, namedReferenceName, ticket)
};

struct RelatedDataset {
    AutoPtr<Model::Dataset> dataset{};
    std::string relationTypeName{};
    std::vector<RelatedReference> namedReferences{};
    TC_FIELDS(dataset, relationTypeName, namedReferences)
};

struct RelatedView {
    AutoPtr<Model::PSBOMViewRevision> bvr{};
    std::string viewTypeName{};
    TC_FIELDS(bvr, viewTypeName)
};

struct RelatedRevision {
    AutoPtr<Model::ItemRevision> revision{};
    std::vector<RelatedView> bvrs{};
    std::vector<RelatedDataset> datasets{};
    TC_FIELDS(revision, bvrs, datasets)
};

struct RelatedItem {
    AutoPtr<Model::Item> item{};
    std::vector<RelatedRevision> revisions{};
    TC_FIELDS(item, revisions)
};

// Creating

// The attributes go to the item, the revision or one of their master forms: the one whose type the key names.
struct ExtendedAttributes {
    std::string key{};
    std::map<std::string, std::string> attributes{};
    TC_FIELDS(key, attributes)
};

struct ItemInput {
    std::string clientId{};
    std::string itemId{};
    std::string name{};
    std::string type{};
    std::string revisionId{};
    std::string uom{};
    std::string description{};
    std::vector<ExtendedAttributes> extendedAttributes{};
    TC_FIELDS(clientId, itemId, name, type, revisionId, uom, description, extendedAttributes)
};

struct ItemOutput {
    std::string clientId{};
    AutoPtr<Model::Item> item{};
    AutoPtr<Model::ItemRevision> revision{};
    TC_FIELDS(clientId, item, revision)
};

struct FormInput {
    std::string clientId{};
    AutoPtr<ModelObject> object{};
    AutoPtr<ModelObject> parentObject{};
    std::string relationName{};
    bool save = false;
    std::string name{};
    std::string description{};
    std::string type{};
    PropertyValues attributes{};
    TC_FIELDS(clientId, object, parentObject, relationName, save, name, description, type, attributes)
};

struct FormOutput {
    std::string clientId{};
    AutoPtr<ModelObject> form{};
    TC_FIELDS(clientId, form)
};

struct NamedReferenceInput {
    std::string clientId{};
    AutoPtr<ModelObject> object{};
    std::string name{};
    std::string type{};
    TC_FIELDS(clientId, object, name, type)
};

struct DatasetInput {
    std::string clientId{};
    std::string name{};
    std::string description{};
    std::string type{};
    std::string datasetId{};
    std::string datasetRevision{};
    std::string tool{};
    std::vector<NameValues> attributes{};
    std::vector<FileInput> files{};
    std::vector<NamedReferenceInput> namedReferences{};
    AutoPtr<ModelObject> container{};
    std::string relationName{};
    TC_FIELDS(clientId, name, description, type, datasetId, datasetRevision, tool, attributes, files, namedReferences,
              container, relationName)
};

namespace _2010_04::Datamanagement {

struct CommitDatasetFileInfo {
    AutoPtr<Model::Dataset> dataset{};
    bool createNewVersion = false;
    std::vector<FileTicket> tickets{};
    TC_FIELDS(dataset, createNewVersion, tickets)
};

} // namespace _2010_04::Datamanagement

struct DatasetOutput {
    std::string clientId{};
    AutoPtr<Model::Dataset> dataset{};
    std::vector<_2010_04::Datamanagement::CommitDatasetFileInfo> commits{};
    TC_FIELDS(clientId, dataset, commits)
};

struct ObjectDescription {
    std::string typeName{};
    std::map<std::string, std::string> stringProps{};
    std::map<std::string, Texts> stringArrayProps{};
    std::map<std::string, double> doubleProps{};
    std::map<std::string, std::vector<double>> doubleArrayProps{};
    std::map<std::string, float> floatProps{};
    std::map<std::string, std::vector<float>> floatArrayProps{};
    std::map<std::string, int32_t> intProps{};
    std::map<std::string, std::vector<int32_t>> intArrayProps{};
    std::map<std::string, bool> boolProps{};
    std::map<std::string, std::vector<bool>> boolArrayProps{};
    std::map<std::string, DateTime> dateProps{};
    std::map<std::string, std::vector<DateTime>> dateArrayProps{};
    std::map<std::string, AutoPtr<ModelObject>> tagProps{};
    std::map<std::string, ModelObjects> tagArrayProps{};
    std::map<std::string, std::string> otherProps{};
    TC_FIELDS(typeName, stringProps, stringArrayProps, doubleProps, doubleArrayProps, floatProps, floatArrayProps,
              intProps, intArrayProps, boolProps, boolArrayProps, dateProps, dateArrayProps, tagProps, tagArrayProps,
              otherProps)
};

struct ObjectInput {
    std::string clientId{};
    ObjectDescription description{};
    TC_FIELDS(clientId, description)
};

// An item comes with its first revision.
struct ObjectOutput {
    std::string clientId{};
    ModelObjects objects{};
    TC_FIELDS(clientId, objects)
};

// Relating

// With a folder as the primary object, an empty type means its contents.
struct RelationInput {
    std::string clientId{};
    std::string relationType{};
    AutoPtr<ModelObject> primaryObject{};
    AutoPtr<ModelObject> secondaryObject{};
    AutoPtr<ModelObject> userData{};
    TC_FIELDS(clientId, relationType, primaryObject, secondaryObject, userData)
};

struct RelationOutput {
    std::string clientId{};
    AutoPtr<ModelObject> relation{};
    TC_FIELDS(clientId, relation)
};

struct MoveInput {
    AutoPtr<Model::Folder> sourceFolder{};
    AutoPtr<Model::Folder> destinationFolder{};
    ModelObjects objects{};
    TC_FIELDS(sourceFolder, destinationFolder, objects)
};

struct ExpandFilter {
    std::string relationTypeName{};
    Texts objectTypeNames{};
    TC_FIELDS(relationTypeName, objectTypeNames)
};

struct ExpandPreferences {
    bool expandRevisions = false;
    std::vector<ExpandFilter> filters{};
    TC_FIELDS(expandRevisions, filters)
};

struct ExpandedRelation {
    ModelObjects objects{};
    std::string relationName{};
    TC_FIELDS(objects, relationName)
};

struct ExpandOutput {
    AutoPtr<ModelObject> object{};
    std::vector<ExpandedRelation> relations{};
    TC_FIELDS(object, relations)
};

// Revising

// The action is 0 for a copy of the object, 1 for the same object and 2 for nothing, which is also what becomes of
// an object that is not listed.
struct DeepCopyInput {
    AutoPtr<ModelObject> otherSideObject{};
    std::string relationTypeName{};
    std::string newName{};
    int32_t action = 0;
    bool isTargetPrimary = false;
    bool isRequired = false;
    bool copyRelations = false;
    TC_FIELDS(otherSideObject, relationTypeName, newName, action, isTargetPrimary, isRequired, copyRelations)
};

struct MasterFormInput {
    AutoPtr<Model::Form> form{};
    std::vector<NameValues> properties{};
    TC_FIELDS(form, properties)
};

struct ReviseInput {
    std::string clientId{};
    AutoPtr<Model::ItemRevision> baseRevision{};
    std::string revisionId{};
    std::string name{};
    std::string description{};
    std::vector<DeepCopyInput> deepCopies{};
    MasterFormInput masterForm{};
    TC_FIELDS(clientId, baseRevision, revisionId, name, description, deepCopies, masterForm)
};

struct RevisedObject {
    AutoPtr<ModelObject> object{};
    int32_t action = 0;
    bool isSecondary = false;
    TC_FIELDS(object, action, isSecondary)
};

struct ReviseOutput {
    AutoPtr<Model::ItemRevision> newRevision{};
    std::vector<RevisedObject> relatedObjects{};
    TC_FIELDS(newRevision, relatedObjects)
};

// Translations

struct LocalizedValue {
    std::string name{};
    Texts values{};
    std::string locale{};
    int32_t sequenceNumber = 0;
    Texts status{};
    Texts statusDescription{};
    bool master = false;
    TC_FIELDS(name, values, locale, sequenceNumber, status, statusDescription, master)
};

struct LocalizedValues {
    AutoPtr<ModelObject> object{};
    std::vector<LocalizedValue> values{};
    TC_FIELDS(object, values)
};

struct LocalizedProperty {
    std::string name{};
    Texts locales{};
    TC_FIELDS(name, locales)
};

struct LocalizedQuery {
    AutoPtr<ModelObject> object{};
    std::vector<LocalizedProperty> properties{};
    TC_FIELDS(object, properties)
};

class DatamanagementService : public ServiceOf<DatamanagementService> {
public:
    // `load` and `getProperties` answer plain objects. A name that an object's type lacks is passed over.
    ServiceData load(const Texts& uids);
    ServiceData unload(const ModelObjects& objects);
    ServiceData getProperties(const ModelObjects& objects, const Texts& names);
    ServiceData setProperties(const ModelObjects& objects, const PropertyValues& values);
    ServiceData changeOwnership(const std::vector<OwnershipInput>& inputs);

    // The items that any of the searches finds, each once.
    Response<std::vector<FoundItem>> findByAttributes(const std::vector<ItemSearch>& inputs, int32_t revisionCount,
                                                      const Texts& relations);
    // By the position of the input.
    Response<std::map<int32_t, std::vector<GeneratedIds>>> generateIds(const std::vector<IdInput>& inputs);
    Response<std::vector<RelatedItem>> itemAndRelated(const std::vector<ItemAndRelatedInput>& inputs);

    Response<std::vector<ItemOutput>> createItems(const std::vector<ItemInput>& inputs,
                                                  const AutoPtr<ModelObject>& container,
                                                  const std::string& relationType);
    Response<std::vector<FormOutput>> createForms(const std::vector<FormInput>& inputs);
    Response<std::vector<DatasetOutput>> createDatasets(const std::vector<DatasetInput>& inputs);
    Response<std::vector<ObjectOutput>> createObjects(const std::vector<ObjectInput>& inputs);
    // By client id.
    Response<std::map<std::string, ReviseOutput>> revise(const std::vector<ReviseInput>& inputs);
    // Refuses an object that another, which stays, refers to.
    ServiceData deleteObjects(const ModelObjects& objects);

    Response<std::vector<RelationOutput>> createRelations(const std::vector<RelationInput>& inputs);
    ServiceData deleteRelations(const std::vector<RelationInput>& inputs);
    // The two folders are the updated objects.
    ServiceData moveObjects(const std::vector<MoveInput>& inputs);
    // The objects on the other side of the relations in which the given ones are the primary, or the secondary.
    Response<std::vector<ExpandOutput>> expandGRMRelationsForPrimary(const ModelObjects& objects,
                                                                     const ExpandPreferences& preferences);
    Response<std::vector<ExpandOutput>> expandGRMRelationsForSecondary(const ModelObjects& objects,
                                                                       const ExpandPreferences& preferences);

    Response<std::vector<LocalizedValues>> getLocalizedProperties(const std::vector<LocalizedQuery>& inputs);
    ServiceData setLocalizedProperties(const LocalizedValues& input);
};

} // namespace Teamcenter::Services::Core
