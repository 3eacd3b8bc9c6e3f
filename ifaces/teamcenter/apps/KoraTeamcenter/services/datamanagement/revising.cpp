// Revising an item, and reading in one request all that belongs to its revisions.
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "ifaces/teamcenter/libs/api/scriptInput.h"

using namespace Teamcenter::Services::Core;

namespace {

constexpr int32_t ignoredReviseError = 214124;

[[noreturn]] void refuseItemFilters(const operationC& operation, const char* rule) {
    operation.error("parameter <itemFiltersDict> ", rule);
    operation.raise("The parameter <itemFiltersDict> ", rule);
}

ItemAndRelatedInput relatedInputOf(const scriptDictionaryC& data, const operationC& operation) {
    ItemAndRelatedInput input{.item = {.byAttributes = true},
                              .revision = {.mode = 1, .byId = true, .limit = 1000},
                              .dataset = {.filter = {.byName = false, .mode = 1}}};
    const auto read = [&](const auto& require, const char* key) {
        return require(dictionaryValue(data, key), operation, key);
    };

    input.bvrTypeNames = tcTextsOf(read(requireList, "bvrTypeNames"));
    for (const scriptDictionaryC& filter : read(requireDictionaries, "DatasetFilters"))
        input.dataset.filter.relations.push_back({dictionaryTcText(filter, "relationTypeName", operation),
                                                  dictionaryTcText(filter, "datasetTypeName", operation)});
    for (const scriptDictionaryC& filter : read(requireDictionaries, "NamedReferenceFilters"))
        input.dataset.namedReferences.push_back(
            {dictionaryTcText(filter, "namedReference", operation), variantGetBool(dictionaryValue(filter, "ticket"))});

    if (!dictionaryExists(data, "ItemFilters")) refuseItemFilters(operation, "is mandatory!");
    for (const auto& [name, value] : read(requireEntries, "ItemFilters"))
        input.item.attributes.push_back({tcTextOf(name), tcTextOf(value)});
    if (input.item.attributes.empty()) refuseItemFilters(operation, "must contain at least one entry!");

    input.revision.revisionId =
        dictionaryTcText(read(requireDictionary, "ItemRevisionFilter"), "itemRevisonId", operation);
    return input;
}

// Turns each kind of record in an answer into its dictionary.
struct resultWriterS {
    const prx_TcAPI& api;

    scriptDictionaryC operator()(const RelatedReference& output) const {
        scriptDictionaryC result = dictionaryWith({{"NamedReference", makeProxy<prx_TcModelObject>(output.object, api)},
                                                   {"namedReferenceName", tcToComString(output.namedReferenceName)}},
                                                  textCompare);
        if (!output.ticket.empty()) dictionaryAdd(result, "ticket", tcToComString(output.ticket));
        return result;
    }

    scriptDictionaryC operator()(const RelatedDataset& output) const {
        return dictionaryWith({{"Dataset", makeProxy<prx_TcDataset>(output.dataset, api)},
                               {"relationTypeName", tcToComString(output.relationTypeName)},
                               {"NamedReferences", arrayWith(output.namedReferences, *this)}},
                              textCompare);
    }

    scriptDictionaryC operator()(const RelatedView& output) const {
        return dictionaryWith({{"BVR", makeProxy<prx_TcPSBOMViewRevision>(output.bvr, api)},
                               {"viewTypeName", tcToComString(output.viewTypeName)}},
                              textCompare);
    }

    scriptDictionaryC operator()(const RelatedRevision& output) const {
        return dictionaryWith({{"ItemRevision", makeProxy<prx_TcItemRevision>(output.revision, api)},
                               {"BVRS", arrayWith(output.bvrs, *this)},
                               {"Datasets", arrayWith(output.datasets, *this)}},
                              textCompare);
    }

    scriptDictionaryC operator()(const RelatedItem& output) const {
        return dictionaryWith(
            {{"Item", makeProxy<prx_TcItem>(output.item, api)}, {"ItemRevisions", arrayWith(output.revisions, *this)}},
            textCompare);
    }

    scriptDictionaryC operator()(const RevisedObject& output) const {
        return dictionaryWith({{"Action", output.action},
                               {"IsSecondary", int32_t(output.isSecondary)},
                               {"RelatedObject", makeProxy<prx_TcModelObject>(output.object, api)}});
    }

    scriptDictionaryC operator()(const ReviseOutput& output) const {
        return dictionaryWith({{"NewItemRevision", makeProxy<prx_TcItemRevision>(output.newRevision, api)},
                               {"RelatedObjects", arrayWith(output.relatedObjects, *this)}});
    }
};

DeepCopyInput deepCopyOf(const scriptDictionaryC& data, const operationC& operation) {
    const auto mandatory = [&](const char* key) { return mandatoryValue(data, key, operation, "DeepCopyInfo"); };
    DeepCopyInput copy;
    if (mandatory("Action").toInt(copy.action) != mzOk) refuseParameter(operation, "DeepCopyInfo.Action", "an integer");
    copy.copyRelations = variantGetBool(mandatory("CopyRelations"));
    copy.isRequired = variantGetBool(mandatory("IsRequired"));
    copy.isTargetPrimary = variantGetBool(mandatory("IsTargetPrimary"));
    copy.newName = dictionaryTcText(data, "NewName", operation);
    copy.otherSideObject = requireObject(mandatory("OtherSideObject"), operation, "DeepCopyInfo.OtherSideObject");
    copy.relationTypeName = tcTextOf(mandatory("RelationTypeName"));
    return copy;
}

MasterFormInput masterFormOf(const mzComVariantC& value, const operationC& operation) {
    const scriptDictionaryC data = requireDictionary(value, operation, "MasterFormData");
    MasterFormInput master;
    if (dictionaryExists(data, "FormReference"))
        master.form = std::dynamic_pointer_cast<tcModel::Form>(
            requireProxy(dictionaryItem(data, "FormReference"), operation, "MasterFormData.FormReference")
                ->getModelObjectAutoPtr());
    const char* const path = "MasterFormData.Properties";
    for (const auto& [name, values] : requireEntries(dictionaryValue(data, "Properties"), operation, path))
        master.properties.push_back(
            {tcTextOf(name), requireTcTexts(values, operation, messageOf(path, ".", textOf(name)))});
    return master;
}

ReviseInput reviseInputOf(const scriptDictionaryC& data, const operationC& operation) {
    const modelObjectC base = requireObject(mandatoryValue(data, "ItemRevision", operation), operation, "ItemRevision");
    ReviseInput input{.clientId = comToTcString(operation.source()),
                      .baseRevision = std::dynamic_pointer_cast<tcModel::ItemRevision>(base)};
    for (const auto& copy : requireDictionaries(dictionaryValue(data, "DeepCopyInfo"), operation, "DeepCopyInfo"))
        input.deepCopies.push_back(deepCopyOf(copy, operation));
    readTextFields(data, operation, input,
                   {{"Description", &ReviseInput::description},
                    {"Name", &ReviseInput::name},
                    {"RevisionId", &ReviseInput::revisionId}});
    input.masterForm = masterFormOf(dictionaryValue(data, "MasterFormData"), operation);
    return input;
}

} // namespace

mzComVariantArrayC datamanagementProxyC::getItemAndRelatedObjects(const scriptArrayC& data) {
    const auto operation = enter("getItemAndRelatedObjects(data)");
    std::vector<ItemAndRelatedInput> inputs;
    for (const scriptDictionaryC& filter : requireDictionaries(data, operation, "data"))
        inputs.push_back(relatedInputOf(filter, operation));

    const auto response = service().itemAndRelated(inputs);
    checkPartialErrors(operation, response.serviceData);
    const resultWriterS write{api()};
    mzComVariantArrayC items;
    for (const RelatedItem& output : response.output) items << write(output);
    return items;
}

scriptDictionaryC datamanagementProxyC::revise(const scriptDictionaryC& reviseData) {
    const auto operation = enter("revise(reviseData)");
    const ReviseInput input = reviseInputOf(reviseData, operation);

    const auto response = service().revise({input});
    checkPartialErrors(operation, response.serviceData, throwMode, true, {ignoredReviseError});
    const auto entry = response.output.find(input.clientId);
    if (response.output.size() != 1 || entry == response.output.end() || !entry->second.newRevision)
        operation.fail("Teamcenter did not return a valid revise response!");
    return resultWriterS{api()}(entry->second);
}
