#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Cad_DatamanagementService.h"

#include "ifaces/teamcenter/apps/KoraTeamcenter/services/localFiles.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/rollback.h"
#include "ifaces/teamcenter/libs/api/scriptInput.h"
#include "libs/KoraCore/loader/proxy/proxyFactory.h"

using namespace Teamcenter::Services::Cad;

namespace {

ExtraObject extraObjectOf(const scriptRecordC& extra) {
    return {.object = objectIn(extra, "object"),
            .clientId = extra.text("clientId"),
            .relationTypeName = extra.text("relationTypeName"),
            .typeName = extra.text("typeName"),
            .attributes = extra.attributes("attributes")};
}

ItemInput itemOf(const scriptRecordC& item) {
    return {.item = objectIn<tcModel::Item>(item, "itemObject"),
            .itemId = item.text("itemId"),
            .itemType = item.text("itemType"),
            .name = item.text("name"),
            .description = item.text("description"),
            .attributes = item.attributes("attributes"),
            .extraObjects = item.records("extraObjects", extraObjectOf),
            .folder = objectIn<tcModel::Folder>(item, "folder")};
}

RevisionInput revisionOf(const scriptRecordC& revision) {
    return {.itemRevision = objectIn<tcModel::ItemRevision>(revision, "itemRevisionObject"),
            .revisionId = revision.text("revisionId"),
            .attributes = revision.attributes("attributes"),
            .extraObjects = revision.records("extraObjects", extraObjectOf)};
}

BoundingBox boxOf(const scriptRecordC& box) {
    return {box.number("xMin"), box.number("yMin"), box.number("zMin"),
            box.number("xMax"), box.number("yMax"), box.number("zMax")};
}

FileInput fileOf(const scriptRecordC& file, localFilesC& localFiles) {
    localFiles.add(file.dictionary());
    return {.clientId = file.text("clientId"),
            .fileName = file.text("fileName"),
            .namedReferencedName = file.text("namedReferencedName"),
            .isText = file.keyword("isText"),
            .allowReplace = file.keyword("allowReplace"),
            .boundingBoxesAvailable = file.keyword("boundingBoxesAvailable"),
            .destinationVolume = objectIn<tcModel::ImanVolume>(file, "destinationVolume"),
            .boundingBoxes = file.records("boundingBoxes", boxOf)};
}

NamedReferenceInput namedReferenceOf(const scriptRecordC& reference) {
    return {.clientId = reference.text("clientId"),
            .object = objectIn(reference, "object"),
            .namedReferenceName = reference.text("namedReferenceName"),
            .namedReferenceType = reference.text("namedReferenceType"),
            .typeName = reference.text("typeName"),
            .attributes = reference.attributes("attributes")};
}

DatasetInput datasetOf(const scriptRecordC& dataset, localFilesC& localFiles) {
    return {.clientId = dataset.text("clientId"),
            .dataset = objectIn<tcModel::Dataset>(dataset, "datasetObject"),
            .name = dataset.text("name"),
            .basisName = dataset.text("basisName"),
            .description = dataset.text("description"),
            .type = dataset.text("type"),
            .lastModifiedDate = dateIn(dataset, "lastModifiedofDataset"),
            .id = dataset.text("id"),
            .datasetRev = dataset.text("datasetRev"),
            .itemRevRelationName = dataset.text("itemRevRelationName"),
            .createNewVersion = dataset.keyword("createNewVersion"),
            .mapAttributesWithoutDataset = dataset.keyword("mapAttributesWithoutDataset"),
            .namedReferencePreference = dataset.text("namedReferencePreference"),
            .attributes = dataset.attributes("attributes"),
            .mappingAttributes = dataset.attributes("mappingAttributes"),
            .extraObjects = dataset.records("extraObjects", extraObjectOf),
            .files = dataset.records("datasetFileInfos", fileOf, localFiles),
            .namedReferences = dataset.records("namedReferenceObjectInfos", namedReferenceOf),
            .datasetTool = dataset.text("datasetTool")};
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
    for (const scriptDictionaryC& dataset : requireDictionaries(datasetData, operation, "datasetData"))
        part.datasets.push_back(datasetOf({dataset, operation}, localFiles));

    const auto response = service().createOrUpdateParts({std::move(part)}, overwriteDatasetLastModDate);
    checkPartialErrors(operation, response.serviceData);
    KoraTeamcenterRollback rollback(api(), response.serviceData.getCreatedObjs());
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
