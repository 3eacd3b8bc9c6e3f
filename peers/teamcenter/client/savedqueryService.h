// The query services: the searches that a site has saved on its server, and the Finder, which has no operation here.
#pragma once

#include "peers/teamcenter/client/service.h"

namespace Teamcenter::Services::Query {

struct SavedQuery {
    AutoPtr<Model::ImanQuery> query{};
    TC_FIELDS(query)
};

// In a value ';' separates alternatives and '*' stands for any text. A `maxResults` of 0 is no limit.
struct QueryInput {
    AutoPtr<Model::ImanQuery> query{};
    Texts entries{};
    Texts values{};
    int32_t maxResults = 0;
    int32_t resultsType = 0;
    ModelObjects limitList{};
    std::string requestId{};
    std::string clientId{};
    TC_FIELDS(query, entries, values, maxResults, resultsType, limitList, requestId, clientId)
};

struct QueryResult {
    Texts uids{};
    TC_FIELDS(uids)
};

class SavedqueryService : public ServiceOf<SavedqueryService> {
public:
    Response<std::vector<SavedQuery>> getSavedQueries();
    Response<std::vector<QueryResult>> executeSavedQueries(const std::vector<QueryInput>& inputs);
};

class FinderService : public ServiceOf<FinderService> {};

} // namespace Teamcenter::Services::Query
