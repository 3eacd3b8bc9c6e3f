// The CAD Datamanagement service creates or updates an item, its revision and their datasets in one request.
// Each is the given object, else the one that is found by its id (a dataset by name and type), else a new one.
#pragma once

#include "peers/teamcenter/client/filemanagementService.h"

namespace Teamcenter::Services::Cad {

using Attributes = std::vector<NameValues>;

// Is related to its owner; without an object, a new one of the named type is.
struct ExtraObject {
    AutoPtr<ModelObject> object{};
    std::string clientId{};
    std::string relationTypeName{};
    std::string typeName{};
    Attributes attributes{};
    TC_FIELDS(object, clientId, relationTypeName, typeName, attributes)
};

struct ItemInput {
    AutoPtr<Model::Item> item{};
    std::string itemId{};
    std::string itemType{};
    std::string name{};
    std::string description{};
    Attributes attributes{};
    std::vector<ExtraObject> extraObjects{};
    AutoPtr<Model::Folder> folder{};
    TC_FIELDS(item, itemId, itemType, name, description, attributes, extraObjects, folder)
};

struct RevisionInput {
    AutoPtr<Model::ItemRevision> itemRevision{};
    std::string revisionId{};
    Attributes attributes{};
    std::vector<ExtraObject> extraObjects{};
    TC_FIELDS(itemRevision, revisionId, attributes, extraObjects)
};

struct BoundingBox {
    double xMin = 0;
    double yMin = 0;
    double zMin = 0;
    double xMax = 0;
    double yMax = 0;
    double zMax = 0;
    TC_FIELDS(xMin, yMin, zMin, xMax, yMax, zMax)
};

struct FileInput {
    std::string clientId{};
    std::string fileName{};
    std::string namedReferencedName{};
    bool isText = false;
    bool allowReplace = false;
    bool boundingBoxesAvailable = false;
    AutoPtr<Model::ImanVolume> destinationVolume{};
    std::vector<BoundingBox> boundingBoxes{};
    TC_FIELDS(clientId, fileName, namedReferencedName, isText, allowReplace, boundingBoxesAvailable, destinationVolume,
              boundingBoxes)
};

struct NamedReferenceInput {
    std::string clientId{};
    AutoPtr<ModelObject> object{};
    std::string namedReferenceName{};
    std::string namedReferenceType{};
    std::string typeName{};
    Attributes attributes{};
    TC_FIELDS(clientId, object, namedReferenceName, namedReferenceType, typeName, attributes)
};

struct DatasetInput {
    std::string clientId{};
    AutoPtr<Model::Dataset> dataset{};
    std::string name{};
    std::string basisName{};
    std::string description{};
    std::string type{};
    DateTime lastModifiedDate{};
    std::string id{};
    std::string datasetRev{};
    std::string itemRevRelationName{};
    bool createNewVersion = false;
    bool mapAttributesWithoutDataset = false;
    std::string namedReferencePreference{};
    Attributes attributes{};
    Attributes mappingAttributes{};
    std::vector<ExtraObject> extraObjects{};
    std::vector<FileInput> files{};
    std::vector<NamedReferenceInput> namedReferences{};
    std::string datasetTool{};
    TC_FIELDS(clientId, dataset, name, basisName, description, type, lastModifiedDate, id, datasetRev,
              itemRevRelationName, createNewVersion, mapAttributesWithoutDataset, namedReferencePreference, attributes,
              mappingAttributes, extraObjects, files, namedReferences, datasetTool)
};

struct PartInput {
    std::string clientId{};
    ItemInput item{};
    RevisionInput revision{};
    std::vector<DatasetInput> datasets{};
    TC_FIELDS(clientId, item, revision, datasets)
};

struct FileTicket {
    Core::FileInput file{};
    std::string ticket{};
    std::vector<BoundingBox> boundingBoxes{};
    TC_FIELDS(file, ticket, boundingBoxes)
};

namespace _2008_06::Datamanagement {

struct CommitDatasetFileInfo {
    AutoPtr<Model::Dataset> dataset{};
    bool createNewVersion = false;
    std::vector<FileTicket> tickets{};
    TC_FIELDS(dataset, createNewVersion, tickets)
};

} // namespace _2008_06::Datamanagement

struct DatasetOutput {
    std::string clientId{};
    AutoPtr<Model::Dataset> dataset{};
    std::vector<_2008_06::Datamanagement::CommitDatasetFileInfo> commits{};
    TC_FIELDS(clientId, dataset, commits)
};

struct PartOutput {
    std::string clientId{};
    AutoPtr<Model::Item> item{};
    AutoPtr<Model::ItemRevision> revision{};
    std::vector<DatasetOutput> datasets{};
    TC_FIELDS(clientId, item, revision, datasets)
};

class DatamanagementService : public ServiceOf<DatamanagementService> {
public:
    // A dataset that has changed since the date of its input is refused unless it may be overwritten.
    Response<std::vector<PartOutput>> createOrUpdateParts(const std::vector<PartInput>& inputs,
                                                          bool overwriteForLastModDate);
};

} // namespace Teamcenter::Services::Cad
