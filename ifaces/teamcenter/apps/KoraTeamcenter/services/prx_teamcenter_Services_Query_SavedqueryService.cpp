#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Query_SavedqueryService.h"

#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/scriptInput.h"
#include "ifaces/teamcenter/libs/api/exceptions.h"
#include "ifaces/teamcenter/libs/api/settings.h"
#include "libs/KoraCore/loader/proxy/proxyFactory.h"

using Teamcenter::Services::Query::QueryInput;

// Under the names that the site has for it.
struct savedSearchS {
    mzComStringC queryName;
    std::vector<std::pair<mzComStringC, mzComStringC>> criteria;
};

namespace {

const proxyAutoRegisterT<savedqueryProxyC> registration;

constexpr const char* executeCallText = "executeSavedQueries(queryParameters)";

// A criterion that got lost would widen the search without a word, so whatever would lose one is refused.
savedSearchS searchOf(const mzComStringC& key, const mzComStringC& queryName, const scriptInputC& criteria,
                      const operationC& operation) {
    savedSearchS search{readTcCoreIfaceSetting(queryName, "SearchName", queryName), {}};
    std::set<mzComStringC> entries;
    for (const auto& [given, criterion] : criteria.record().entries()) {
        const mzComStringC entry = readTcCoreIfaceSetting(queryName, "Entry__" + given, given);
        if (!entries.insert(entry).second) operation.fail("The search <", key, "> has the entry <", entry, "> twice !");
        const mzComStringC value = criterion.text();
        KORA_LOG(logTrace, messageOf(key, " :: ", entry, " :: ", value));
        search.criteria.emplace_back(entry, value);
    }
    return search;
}

std::string uniqueText(const char* prefix) {
    mzIIDS id{};
    makeUniqueId(prefix, id);
    return iidToText(id);
}

QueryInput inputOf(const savedSearchS& search, AutoPtr<tcModel::ImanQuery> query,
                   KoraTeamcenterExceptionInfoHelper& description) {
    QueryInput input{.query = std::move(query), .requestId = uniqueText("TCQ"), .clientId = uniqueText("TCC")};
    for (const auto& [entry, value] : search.criteria) {
        description.appendToLastEntry(messageOf(input.entries.empty() ? "<" : ", <", entry, ">=<", value, ">"));
        input.entries.push_back(comToTcString(entry));
        input.values.push_back(comToTcString(value));
    }
    description.appendToLastEntry("}");
    return input;
}

} // namespace

const proxyMethodEntry savedqueryProxyC::members[] = {
    method<&savedqueryProxyC::executeSavedQuery>("executeSavedQuery"),
    method<&savedqueryProxyC::executeSavedQueries>("executeSavedQueries"),
    {},
};

mzComVariantArrayC savedqueryProxyC::executeSavedQuery(const mzComStringC& queryName,
                                                       const scriptDictionaryC& queryParameters) {
    const auto single = enter("executeSavedQuery(queryName, queryParameters)");
    const auto operation = enter(executeCallText);
    const scriptInputC criteria(queryParameters, operation, "queryParameters");
    return scriptTextsOf(execute({searchOf("Search#0", queryName, criteria, operation)}, operation)[0].uids);
}

scriptDictionaryC savedqueryProxyC::executeSavedQueries(const scriptDictionaryC& queryParameters) {
    const auto operation = enter(executeCallText);
    std::vector<savedSearchS> searches;
    for (const auto& [key, search] : scriptInputC(queryParameters, operation, "queryParameters").record().entries()) {
        const std::vector<scriptInputC> pair = search.list();
        if (pair.size() < 2) search.refuse("a list of a query name and its criteria");
        searches.push_back(searchOf(key, pair[0].text(), pair[1], operation));
    }
    // The answer has them as they were given: a number stays a number.
    const scriptArrayC keys = dictionaryKeys(queryParameters);

    const resultsC results = execute(searches, operation);
    const scriptDictionaryC found = createScriptingDictionary();
    for (size_t i = 0; i < results.size(); ++i)
        dictionaryAdd(found, collectionItemAt(keys, int32_t(i)), arrayWith(results[i].uids, tcToComString));
    return found;
}

savedqueryProxyC::resultsC savedqueryProxyC::execute(const std::vector<savedSearchS>& searches,
                                                     const operationC& operation) {
    KoraTeamcenterExceptionInfoHelper description;
    description.addEntry("SavedSearch(es):");
    std::vector<QueryInput> inputs;
    for (const savedSearchS& search : searches) {
        description.addEntry("{" + search.queryName + ", ");
        inputs.push_back(inputOf(search, getSavedQuery(search.queryName), description));
    }

    Teamcenter::Services::Response<resultsC> answer;
    try {
        answer = service().executeSavedQueries(inputs);
    } catch (...) {
        operation.error("catched (...) throwing ExecuteException !");
        operation.raiseInstead("executeSavedQuery on ", names.name, " failed (...) !");
    }
    checkPartialErrors(named("executeSavedQuery"), answer.serviceData);
    if (answer.output.size() != searches.size()) {
        const mzComStringC text = messageOf("Got ", answer.output.size(), " results - expected ", searches.size());
        operation.error(text, "!");
        operation.raise(text, " !");
    }
    description.clear(true);
    return std::move(answer.output);
}

AutoPtr<tcModel::ImanQuery> savedqueryProxyC::getSavedQuery(const mzComStringC& queryName) {
    const auto operation = enter("getSavedQuery(queryName)");
    AutoPtr<tcModel::ImanQuery> found;
    try {
        auto list = service().getSavedQueries();
        if (list.output.empty()) {
            KORA_LOG(logError, "[#76735] Got empty query list >> repeating call ...");
            list = service().getSavedQueries();
        }
        checkPartialErrors(operation, list.serviceData);
        for (const auto& [query] : list.output)
            if (query && tcToComString(query->get_query_name()).compare(queryName, ignoreCase) == 0)
                found = std::dynamic_pointer_cast<tcModel::ImanQuery>(
                    stubs().getDatamanagementService()->reloadModelObject(query));
    } catch (const tcExceptions::ServiceException& thrown) {
        operation.error("catched ServiceException throwing ExecuteException ! ServiceException: ", thrown.getMessage());
        operation.raise("getSavedQuery on ", names.name, " failed (ServiceException : ", thrown.getMessage(), ") !");
    } catch (...) {
        operation.error("catched (...) throwing ExecuteException !");
        operation.raiseInstead("getSavedQuery on ", names.name, " failed (...) !");
    }
    if (found) return found;
    operation.error("Couldn't find query throwing ExecuteException !");
    operation.raise("Couldn't find the saved query <", queryName, "> !");
}
