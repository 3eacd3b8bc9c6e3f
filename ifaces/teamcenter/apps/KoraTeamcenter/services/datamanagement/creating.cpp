// Creating items, forms and datasets, each from a dictionary of its own kind.
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/localFiles.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/rollback.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/scriptInput.h"

using namespace Teamcenter::Services::Core;

namespace {

void requireTextCompare(const scriptDictionaryC& dictionary, const operationC& operation, const char* parameter) {
    if (hasTextCompare(dictionary)) return;
    const mzComStringC text =
        messageOf("The CompareMode of the dictionary provided in parameter <", parameter, "> must be set to 1 !");
    setTcLastErrorText(text);
    operation.error("<", parameter, "> compareMode must be set to 1 !");
    operation.raise(text);
}

// The object of the answer's first entry.
template<class Output, class Object>
Object createdIn(const std::vector<Output>& output, Object Output::*object, const operationC& operation) {
    if (output.empty() || !(output.front().*object))
        operation.failAsLastError(operation.name(), " failed. (empty response) !");
    return output.front().*object;
}

ItemInput itemInputOf(const scriptRecordC& item) {
    ItemInput input;
    input.clientId = item["clientId"].tcText();
    input.itemId = item["itemId"].tcText();
    input.name = item["name"].tcText();
    input.type = item["type"].tcText();
    input.revisionId = item["revisionId"].tcText();
    input.uom = item["uom"].tcText();
    input.description = item["description"].tcText();
    for (const auto& type : item["extAttrs"].record().entries()) {
        ExtendedAttributes& extended = input.extendedAttributes.emplace_back(ExtendedAttributes{type.tcKey()});
        for (auto& [name, value] : type.value.record().pairs())
            extended.attributes.emplace(std::move(name), std::move(value));
    }
    return input;
}

FormInput formInputOf(const scriptRecordC& form) {
    FormInput input{.save = true};
    input.clientId = form["clientId"].tcText();
    input.name = form["name"].tcText();
    input.type = form["type"].tcText();
    input.description = form["description"].tcText();
    for (auto& [name, values] : form["attributes"].record().attributes())
        input.attributes.emplace(std::move(name), std::move(values));
    if (form.has("ParentObject")) {
        input.parentObject = form["ParentObject"].object();
        input.relationName = form.has("parentRelation") ? form["parentRelation"].tcText() : "IMAN_reference";
    }
    return input;
}

DatasetInput datasetInputOf(const scriptRecordC& dataset, localFilesC& localFiles) {
    DatasetInput input{.clientId = "CreatedByTalvero"};
    input.type = dataset["type"].tcText();
    input.name = dataset["name"].tcText();
    input.description = dataset["description"].tcText();
    input.tool = dataset["tool"].tcText();
    input.datasetId = dataset["datasetId"].tcText();
    input.datasetRevision = dataset["datasetRevision"].tcText();
    input.attributes = dataset["attributes"].record().attributes();
    for (const auto& reference : dataset["namedReferences"].record().entries())
        input.namedReferences.push_back(
            {.object = reference.value.object(), .name = reference.tcKey(), .type = "AE_PART_OF"});
    for (const scriptRecordC& file : dataset["fileInfos"].records()) {
        input.files.push_back({.clientId = file["clientId"].tcText(),
                               .fileName = file["fileName"].tcText(),
                               .namedReferenceName = file["namedReferenceName"].tcText(),
                               .isText = file["isText"].flag(trueText),
                               .allowReplace = file["allowReplace"].flag(trueText)});
        localFiles.add(file);
    }
    return input;
}

// To the query an id with `;` or `*` is a list or a pattern, whose only hit may be another item.
bool isThatItem(const mzComPtrT<prx_TcItem>& item, const mzComStringC& itemId) {
    if (!item || !item->isValid()) return false;
    const bool ambiguous = itemId.contains(";") || itemId.contains("*");
    return !ambiguous || item->getProperty("item_id").compare(itemId, ignoreCase) == 0;
}

modelObjectC requireRevision(datamanagementProxyC& datamanagement, const mzComStringC& itemId,
                             const mzComStringC& revisionId, const operationC& operation) {
    const mzComPtrT<prx_TcItem> item = datamanagement.getItemById(itemId);
    if (!isThatItem(item, itemId)) operation.failAsLastError("Failed to retrieve the Teamcenter Item <", itemId, "> !");
    const mzComPtrT<prx_TcItemRevision> revision = item->getRevision(revisionId);
    if (!revision->isValid())
        operation.failAsLastError("Failed to retrieve the Teamcenter ItemRevision <", itemId, "><", revisionId, "> !");
    return revision->getModelObjectAutoPtr();
}

} // namespace

mzComPtrT<prx_TcItem> datamanagementProxyC::createItem(const scriptDictionaryC& itemProps) {
    const auto operation = enter("createItem(itemProps)");
    requireTextCompare(itemProps, operation, "itemProps");
    const ItemInput input = itemInputOf({itemProps, operation});

    const auto response = service().createItems({input}, {}, "");
    checkPartialErrors(operation, response.serviceData);
    return makeProxy<prx_TcItem>(createdIn(response.output, &ItemOutput::item, operation), api());
}

mzComPtrT<prx_TcModelObject> datamanagementProxyC::createForm(const scriptDictionaryC& formProps) {
    const auto operation = enter("createForm(formProps)");
    requireTextCompare(formProps, operation, "formProps");
    if (!dictionaryExists(formProps, "name") || !dictionaryExists(formProps, "type")) {
        const char* const text = "The parameters <name> and <type> are mandatory !";
        setTcLastErrorText(text);
        named("createFrom").error("parameters <name> and <type> are mandatory !");
        operation.raise(text);
    }
    const FormInput input = formInputOf({formProps, operation});

    const auto response = service().createForms({input});
    checkPartialErrors(operation, response.serviceData);
    return makeProxy<prx_TcModelObject>(createdIn(response.output, &FormOutput::form, operation), api());
}

mzComPtrT<prx_TcDataset> datamanagementProxyC::createDataset(const scriptDictionaryC& createDatasetInput) {
    const auto operation = enter("createDataset(createDatasetInput)");
    requireTextCompare(createDatasetInput, operation, "createDatasetInput");
    const scriptRecordC data(createDatasetInput, operation);
    if (!data.has("type") || !data.has("name"))
        operation.failAsLastError("The parameters <type> and <name> are mandatory !");

    localFilesC localFiles(operation, operation);
    DatasetInput input = datasetInputOf(data, localFiles);
    const mzComStringC itemId = data["ItemId"].text();
    const mzComStringC revisionId = data["ItemRevisionId"].text();
    const std::string relation = data["relation"].tcText();
    if (!itemId.isEmpty() && !revisionId.isEmpty() && !relation.empty()) {
        input.container = requireRevision(*this, itemId, revisionId, operation);
        input.relationName = relation;
    }

    const auto response = service().createDatasets({input});
    KoraTeamcenterRollback rollback(api(), response.serviceData.getCreatedObjs());
    if (!input.namedReferences.empty()) rollback.onlyLogWhatStays();
    checkPartialErrors(operation, response.serviceData);
    const auto dataset =
        makeProxy<prx_TcDataset>(createdIn(response.output, &DatasetOutput::dataset, operation), api());
    if (!localFiles.empty())
        localFiles.storeInNewDataset(*stubs().getFilemanagementService(), response.output.front().commits);
    rollback.commit();
    return dataset;
}
