// Creating items, forms and datasets, each from a dictionary of its own kind.
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/localFiles.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/rollback.h"
#include "ifaces/teamcenter/libs/api/scriptInput.h"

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

ItemInput itemInputOf(const scriptDictionaryC& itemProps, const operationC& operation) {
    ItemInput input;
    readTextFields(itemProps, operation, input,
                   {{"clientId", &ItemInput::clientId},
                    {"itemId", &ItemInput::itemId},
                    {"name", &ItemInput::name},
                    {"type", &ItemInput::type},
                    {"revisionId", &ItemInput::revisionId},
                    {"uom", &ItemInput::uom},
                    {"description", &ItemInput::description}});
    for (const auto& [key, attributes] :
         requireEntries(dictionaryValue(itemProps, "extAttrs"), operation, "extAttrs")) {
        const mzComStringC path = "extAttrs." + textOf(key);
        ExtendedAttributes& record = input.extendedAttributes.emplace_back(ExtendedAttributes{tcTextOf(key)});
        for (const auto& [name, value] : requireEntries(attributes, operation, path))
            record.attributes.emplace(tcTextOf(name),
                                      comToTcString(requireText(value, operation, path + "." + textOf(name))));
    }
    return input;
}

FormInput formInputOf(const scriptDictionaryC& formProps, const operationC& operation) {
    FormInput input{.save = true};
    readTextFields(formProps, operation, input,
                   {{"clientId", &FormInput::clientId},
                    {"name", &FormInput::name},
                    {"type", &FormInput::type},
                    {"description", &FormInput::description}});
    for (auto& [name, values] :
         convertDictionaryToNameValueList(dictionaryValue(formProps, "attributes"), operation, "attributes"))
        input.attributes.emplace(std::move(name), std::move(values));
    if (dictionaryExists(formProps, "ParentObject")) {
        input.parentObject = requireObject(dictionaryItem(formProps, "ParentObject"), operation, "ParentObject");
        input.relationName = dictionaryExists(formProps, "parentRelation")
                                 ? dictionaryTcText(formProps, "parentRelation", operation)
                                 : "IMAN_reference";
    }
    return input;
}

DatasetInput datasetInputOf(const scriptDictionaryC& data, const operationC& operation, localFilesC& localFiles) {
    DatasetInput input{.clientId = "CreatedByTalvero"};
    readTextFields(data, operation, input,
                   {{"type", &DatasetInput::type},
                    {"name", &DatasetInput::name},
                    {"description", &DatasetInput::description},
                    {"tool", &DatasetInput::tool},
                    {"datasetId", &DatasetInput::datasetId},
                    {"datasetRevision", &DatasetInput::datasetRevision}});
    input.attributes = convertDictionaryToNameValueList(dictionaryValue(data, "attributes"), operation, "attributes");
    for (const auto& [name, object] :
         requireEntries(dictionaryValue(data, "namedReferences"), operation, "namedReferences"))
        input.namedReferences.push_back({.object = requireObject(object, operation, "namedReferences." + textOf(name)),
                                         .name = tcTextOf(name),
                                         .type = "AE_PART_OF"});
    for (const auto& file : requireDictionaries(dictionaryValue(data, "fileInfos"), operation, "fileInfos")) {
        input.files.push_back({.clientId = dictionaryTcText(file, "clientId", operation),
                               .fileName = dictionaryTcText(file, "fileName", operation),
                               .namedReferenceName = dictionaryTcText(file, "namedReferenceName", operation),
                               .isText = keywordFlag(file, "isText"),
                               .allowReplace = keywordFlag(file, "allowReplace")});
        localFiles.add(file);
    }
    return input;
}

modelObjectC requireRevision(datamanagementProxyC& datamanagement, const mzComStringC& itemId,
                             const mzComStringC& revisionId, const operationC& operation) {
    const mzComPtrT<prx_TcItem> item = datamanagement.getItemById(itemId);
    if (!item || !item->isValid()) operation.failAsLastError("Failed to retrieve the Teamcenter Item <", itemId, "> !");
    const mzComPtrT<prx_TcItemRevision> revision = item->getRevision(revisionId);
    if (!revision->isValid())
        operation.failAsLastError("Failed to retrieve the Teamcenter ItemRevision <", itemId, "><", revisionId, "> !");
    return revision->getModelObjectAutoPtr();
}

} // namespace

mzComPtrT<prx_TcItem> datamanagementProxyC::createItem(const scriptDictionaryC& itemProps) {
    const auto operation = enter("createItem(itemProps)");
    requireTextCompare(itemProps, operation, "itemProps");
    const ItemInput input = itemInputOf(itemProps, operation);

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
    const FormInput input = formInputOf(formProps, operation);

    const auto response = service().createForms({input});
    checkPartialErrors(operation, response.serviceData);
    return makeProxy<prx_TcModelObject>(createdIn(response.output, &FormOutput::form, operation), api());
}

mzComPtrT<prx_TcDataset> datamanagementProxyC::createDataset(const scriptDictionaryC& createDatasetInput) {
    const auto operation = enter("createDataset(createDatasetInput)");
    requireTextCompare(createDatasetInput, operation, "createDatasetInput");
    if (!dictionaryExists(createDatasetInput, "type") || !dictionaryExists(createDatasetInput, "name"))
        operation.failAsLastError("The parameters <type> and <name> are mandatory !");

    localFilesC localFiles(operation, operation);
    DatasetInput input = datasetInputOf(createDatasetInput, operation, localFiles);
    const mzComStringC itemId = requireText(dictionaryValue(createDatasetInput, "ItemId"), operation, "ItemId");
    const mzComStringC revisionId =
        requireText(dictionaryValue(createDatasetInput, "ItemRevisionId"), operation, "ItemRevisionId");
    const std::string relation = dictionaryTcText(createDatasetInput, "relation", operation);
    if (!itemId.isEmpty() && !revisionId.isEmpty() && !relation.empty()) {
        input.container = requireRevision(*this, itemId, revisionId, operation);
        input.relationName = relation;
    }

    const auto response = service().createDatasets({input});
    KoraTeamcenterRollback rollback(api(), response.serviceData.getCreatedObjs());
    checkPartialErrors(operation, response.serviceData);
    const auto dataset =
        makeProxy<prx_TcDataset>(createdIn(response.output, &DatasetOutput::dataset, operation), api());
    if (!localFiles.empty())
        localFiles.storeInNewDataset(*stubs().getFilemanagementService(), response.output.front().commits);
    rollback.commit();
    return dataset;
}
