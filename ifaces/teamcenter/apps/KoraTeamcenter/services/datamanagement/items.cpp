// Finding items by id and by attributes, and ids for new ones.
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Query_SavedqueryService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/scriptInput.h"

mzComPtrT<prx_TcItem> datamanagementProxyC::getItemById(const mzComStringC& searchId) {
    const auto operation = enter("getItemById(searchId)");
    const mzComVariantArrayC items = getItemsByIds(mzComVariantArrayC::of(searchId));
    return items.count() == 1 ? variantToProxyPtr<prx_TcItem>(items[0]) : makeProxy<prx_TcItem>({}, api());
}

mzComVariantArrayC datamanagementProxyC::getItemsByIds(const mzComVariantArrayC& searchIds) {
    const auto operation = enter("getItemsByIds(searchIds)");
    mzComStringC ids;
    const char* separator = "";
    for (const scriptInputC& id : scriptInputC(searchIds, operation, "searchIds").list())
        ids += std::exchange(separator, ";") + id.text();

    const scriptDictionaryC parameters = dictionaryWith({{"ItemId_EQUAL", ids}});
    const mzComVariantArrayC uids = stubs().getSavedqueryService()->executeSavedQuery("__TVX_GET_ITEM", parameters);
    return uids.count() > 0 ? getObjectsByUID(uids) : uids;
}

mzComVariantArrayC datamanagementProxyC::getItemsByAttributes(const mzComVariantArrayC& searchAttrs) {
    const auto operation = enter("getItemsByAttributes(searchAttrs)");
    const std::vector<std::string> texts = tcTextsOf(scriptInputC(searchAttrs, operation, "searchAttrs").list());
    if (texts.size() % 2 != 0) operation.fail("The attribute <", texts.back(), "> in <searchAttrs> has no value !");
    std::vector<Teamcenter::Services::Core::ItemSearch> searches;
    for (size_t i = 0; i < texts.size(); i += 2) searches.emplace_back().attributes[texts[i]] = texts[i + 1];

    const auto search = named("getItemByAttributes");
    const auto response = service().findByAttributes(searches, 0, {});
    checkPartialErrors(search, response.serviceData);
    if (response.output.empty()) {
        search.trace("found no items.");
        return {};
    }

    search.trace("found ", response.output.size(), " Items.");
    mzComVariantArrayC items;
    for (const auto& found : response.output) {
        const auto item = makeProxy<prx_TcItem>(found.item, api());
        if (isTracing()) search.trace("adding to retArray : ", item->nameForTrace(), ".");
        items << item;
    }
    operation.log(logTrace, " -> OK");
    return items;
}

mzComVariantArrayC datamanagementProxyC::generateItemIdsAndInitialRevisionIds(const mzComStringC& itemType,
                                                                              int32_t count) {
    const auto operation = enter("generateItemIdsAndInitialRevisionIds(itemType, count)");
    auto response = service().generateIds({{.itemType = comToTcString(itemType), .count = count}});
    checkPartialErrors(operation, response.serviceData);
    if (response.output.empty()) {
        operation.error("got an empty ItemIdsAndInitialRevisionIds vector. Throwing ExecuteException.");
        operation.raise("generateItemIdsAndInitialRevisionIds failed. (empty response) !");
    }

    operation.trace("got a ItemIdsAndInitialRevisionIds vector.");
    mzComVariantArrayC ids;
    for (const auto& generated : response.output[0]) {
        ids << tcToComString(generated.itemId) << tcToComString(generated.revisionId);
        operation.trace("adding itemid=", generated.itemId);
        operation.trace("adding revisionid=", generated.revisionId);
    }
    operation.trace("OK !");
    return ids;
}
