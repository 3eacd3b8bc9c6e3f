#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Cad_DatamanagementService.h"

#include "ifaces/teamcenter/apps/KoraTeamcenter/services/localFiles.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/rollback.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/scriptInput.h"
#include "libs/KoraCore/loader/proxy/proxyFactory.h"

using namespace Teamcenter::Services::Cad;

namespace {

ExtraObject extraObjectOf(const scriptRecordC& extra) {
    return {.object = extra.optionalObject("object"),
            .clientId = extra["clientId"].tcText(),
            .relationTypeName = extra["relationTypeName"].tcText(),
            .typeName = extra["typeName"].tcText(),
            .attributes = extra["attributes"].record().attributes()};
}

ItemInput itemOf(const scriptRecordC& item) {
    return {.item = item.optionalObject<tcModel::Item>("itemObject"),
            .itemId = item["itemId"].tcText(),
            .itemType = item["itemType"].tcText(),
            .name = item["name"].tcText(),
            .description = item["description"].tcText(),
            .attributes = item["attributes"].record().attributes(),
            .extraObjects = convertRecords(item["extraObjects"], extraObjectOf),
            .folder = item.optionalObject<tcModel::Folder>("folder")};
}

RevisionInput revisionOf(const scriptRecordC& revision) {
    return {.itemRevision = revision.optionalObject<tcModel::ItemRevision>("itemRevisionObject"),
            .revisionId = revision["revisionId"].tcText(),
            .attributes = revision["attributes"].record().attributes(),
            .extraObjects = convertRecords(revision["extraObjects"], extraObjectOf)};
}

BoundingBox boxOf(const scriptRecordC& box) {
    return {box["xMin"].number(), box["yMin"].number(), box["zMin"].number(),
            box["xMax"].number(), box["yMax"].number(), box["zMax"].number()};
}

FileInput fileOf(const scriptRecordC& file, localFilesC& localFiles) {
    localFiles.add(file);
    return {.clientId = file["clientId"].tcText(),
            .fileName = file["fileName"].tcText(),
            .namedReferencedName = file["namedReferencedName"].tcText(),
            .isText = file["isText"].flag(trueText),
            .allowReplace = file["allowReplace"].flag(trueText),
            .boundingBoxesAvailable = file["boundingBoxesAvailable"].flag(trueText),
            .destinationVolume = file.optionalObject<tcModel::ImanVolume>("destinationVolume"),
            .boundingBoxes = convertRecords(file["boundingBoxes"], boxOf)};
}

NamedReferenceInput namedReferenceOf(const scriptRecordC& reference) {
    return {.clientId = reference["clientId"].tcText(),
            .object = reference.optionalObject("object"),
            .namedReferenceName = reference["namedReferenceName"].tcText(),
            .namedReferenceType = reference["namedReferenceType"].tcText(),
            .typeName = reference["typeName"].tcText(),
            .attributes = reference["attributes"].record().attributes()};
}

DatasetInput datasetOf(const scriptRecordC& dataset, localFilesC& localFiles) {
    return {.clientId = dataset["clientId"].tcText(),
            .dataset = dataset.optionalObject<tcModel::Dataset>("datasetObject"),
            .name = dataset["name"].tcText(),
            .basisName = dataset["basisName"].tcText(),
            .description = dataset["description"].tcText(),
            .type = dataset["type"].tcText(),
            .lastModifiedDate = dataset["lastModifiedofDataset"].date(),
            .id = dataset["id"].tcText(),
            .datasetRev = dataset["datasetRev"].tcText(),
            .itemRevRelationName = dataset["itemRevRelationName"].tcText(),
            .createNewVersion = dataset["createNewVersion"].flag(trueText),
            .mapAttributesWithoutDataset = dataset["mapAttributesWithoutDataset"].flag(trueText),
            .namedReferencePreference = dataset["namedReferencePreference"].tcText(),
            .attributes = dataset["attributes"].record().attributes(),
            .mappingAttributes = dataset["mappingAttributes"].record().attributes(),
            .extraObjects = convertRecords(dataset["extraObjects"], extraObjectOf),
            .files = convertRecords(dataset["datasetFileInfos"], fileOf, localFiles),
            .namedReferences = convertRecords(dataset["namedReferenceObjectInfos"], namedReferenceOf),
            .datasetTool = dataset["datasetTool"].tcText()};
}

bool hasExistingReference(const PartInput& part) {
    for (const DatasetInput& dataset : part.datasets)
        for (const NamedReferenceInput& reference : dataset.namedReferences)
            if (reference.object) return true;
    return false;
}

std::vector<commit2008C> commitsWithFiles(const std::vector<PartOutput>& parts) {
    std::vector<commit2008C> commits;
    for (const PartOutput& part : parts)
        for (const DatasetOutput& dataset : part.datasets)
            for (const commit2008C& commit : dataset.commits)
                if (!commit.tickets.empty()) commits.push_back(commit);
    return commits;
}

} // namespace

const proxyMethodEntry cadDatamanagementProxyC::members[] = {
    method<&cadDatamanagementProxyC::createOrUpdatePart>("createOrUpdatePart"),
    {},
};
const proxyAutoRegisterT<cadDatamanagementProxyC> cadDatamanagementRegistration;

scriptDictionaryC cadDatamanagementProxyC::createOrUpdatePart(const scriptDictionaryC& itemData,
                                                              const scriptDictionaryC& itemRevisionData,
                                                              const scriptArrayC& datasetData,
                                                              bool overwriteDatasetLastModDate) {
    const auto operation =
        enter("createOrUpdatePart(itemData, itemRevisionData, datasetData, overwriteDatasetLastModDate)");
    const auto raisedAs = named("createOrUpdateParts");
    if (!hasTextCompare(itemData) || !hasTextCompare(itemRevisionData)) {
        const mzComStringC text = "The CompareMode of the provided dictionaries must be set to 1 !";
        setTcLastErrorText(text);
        operation.error(text);
        raisedAs.raise(text);
    }

    localFilesC localFiles(operation, raisedAs);
    PartInput part{.clientId = "TVX_CreateOrUpdatePart"};
    part.item = itemOf({itemData, operation});
    part.revision = revisionOf({itemRevisionData, operation});
    part.datasets = convertRecords({datasetData, operation, "datasetData"}, datasetOf, localFiles);

    const bool refersToExisting = hasExistingReference(part);
    const auto response = service().createOrUpdateParts({std::move(part)}, overwriteDatasetLastModDate);
    checkPartialErrors(operation, response.serviceData);
    KoraTeamcenterRollback rollback(api(), response.serviceData.getCreatedObjs());
    if (refersToExisting) rollback.onlyLogWhatStays();
    if (response.output.empty() || !response.output.front().item)
        operation.failAsLastError("createOrUpdatePart failed. (empty response) !");
    localFiles.storeInParts(*stubs().getFilemanagementService(), commitsWithFiles(response.output));
    rollback.commit();

    const scriptArrayC created = arrayWith(response.serviceData.getCreatedObjs(), [this](const modelObjectC& object) {
        return makeProxy<prx_TcModelObject>(object, api());
    });
    const auto item = makeProxy<prx_TcItem>(response.output.front().item, api());
    return dictionaryWith({{"CreatedObjects", created}, {"Item", item}}, textCompare);
}
