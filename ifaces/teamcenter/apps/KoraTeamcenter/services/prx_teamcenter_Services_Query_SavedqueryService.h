// The proxy of the Savedquery service: it runs the searches that a site has saved on its server, and gives UIDs.
// The settings may map the name of a query and of its entries to those that the site really has.
#pragma once

#include "ifaces/teamcenter/apps/KoraTeamcenter/session/stubContainer.h"
#include "peers/teamcenter/client/savedqueryService.h"

struct savedSearchS;

class prx_Teamcenter_Services_Query_SavedqueryService
    : public serviceProxyT<prx_Teamcenter_Services_Query_SavedqueryService,
                           Teamcenter::Services::Query::SavedqueryService> {
public:
    using serviceProxyT::serviceProxyT;
    static constexpr namesS names{"prx_Teamcenter_Services_Query_SavedqueryService"};
    static constexpr const char* loadingText = "prx_Teamcenter_Services_Query_SavedqueryService :: Loading the "
                                               "Teamcenter::Services::Query::SavedqueryService stub !";
    static const proxyMethodEntry members[];

    // The parameters lead from the name of an entry to its value.
    mzComVariantArrayC executeSavedQuery(const mzComStringC& queryName, const scriptDictionaryC& queryParameters);
    // From {key: [query name, its parameters]} to {key: UIDs}, in one request.
    scriptDictionaryC executeSavedQueries(const scriptDictionaryC& queryParameters);

private:
    using resultsC = std::vector<Teamcenter::Services::Query::QueryResult>;

    // One result for each search.
    resultsC execute(const std::vector<savedSearchS>& searches, const operationC& operation);
    AutoPtr<tcModel::ImanQuery> getSavedQuery(const mzComStringC& queryName);
};

using savedqueryProxyC = prx_Teamcenter_Services_Query_SavedqueryService;
