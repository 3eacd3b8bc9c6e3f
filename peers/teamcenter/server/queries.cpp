// Finding objects: saved queries, items by their attributes, and items together with what hangs on them.
#include "peers/teamcenter/server/files.h"

#include <algorithm>

namespace Teamcenter {
namespace {

objectsS accessible(objectsS objects) {
    std::erase_if(objects, [](const objectS* object) { return object->inaccessible; });
    return objects;
}

messageC getSavedQueries(callC& call) {
    messageC::listS queries;
    for (const objectS* query : accessible(call.database.search("ImanQuery")))
        queries.push_back({{"query", query->uid}});
    return queries;
}

messageC executeSavedQueries(callC& call) {
    databaseC& database = call.database;
    return call.each(call.in["inputs"], [&](const messageC& input) {
        const objectS& query = database.get(input["query"], "ImanQuery");
        const textsS entries = database.values(query, "query_entries");
        const textsS attributes = database.values(query, "query_attributes");
        const messageC::listS &given = input["entries"].list(), &values = input["values"].list();
        messageC patterns;
        for (std::size_t i = 0; i < given.size(); ++i) {
            const std::size_t place = std::find(entries.begin(), entries.end(), given[i].text()) - entries.begin();
            if (place >= std::min(entries.size(), attributes.size()) || i >= values.size())
                throw refusalS{refusalE::noSuchProperty, "The query has no entry '" + given[i].text() + "'.",
                               query.uid};
            patterns.field(attributes[place]) = values[i];
        }
        objectsS found = accessible(database.search(database.text(query, "query_class"), patterns));
        if (const int64_t limit = input["maxResults"].integer(); limit > 0 && limit < std::ssize(found))
            found.resize(limit);
        return messageC{{"uids", listOf(uidsOf(found))}};
    });
}

messageC findByAttributes(callC& call) {
    messageC::listS items;
    objectSetS seen;
    call.each(call.in["inputs"], [&](const messageC& input) {
        for (objectS* item : accessible(call.database.search("Item", input["attributes"]))) {
            if (seen.insert(item).second) items.push_back({{"item", item->uid}});
        }
        return messageC();
    });
    return items;
}

bool passes(const messageC& filter, const std::string& text) { return filter.text().empty() || filter.text() == text; }

template<class Test>
bool passesAny(const messageC& filters, Test test) {
    return filters.list().empty() || std::any_of(filters.list().begin(), filters.list().end(), test);
}

messageC relatedReferences(databaseC& database, const objectS& dataset, const messageC& filters) {
    messageC::listS references;
    for (const namedReferenceS& reference : namedReferences(database, dataset)) {
        const auto named = [&](const messageC& filter) { return passes(filter["namedReference"], reference.name); };
        if (reference.object->inaccessible || !passesAny(filters, named)) continue;
        references.push_back({{"object", reference.object->uid}, {"namedReferenceName", reference.name}});
        for (const messageC& filter : filters.list()) {
            if (named(filter) && filter["ticket"].flag() && reference.object->isA("ImanFile"))
                references.back().field("ticket") = readTicket(*reference.object);
        }
    }
    return references;
}

messageC relatedRevision(databaseC& database, const objectS& revision, const messageC& input) {
    messageC output{{"revision", revision.uid}};
    for (const objectS* structure : accessible(database.targets(revision, "structure_revisions"))) {
        const objectS* view = database.target(*structure, "bom_view");
        const std::string viewType = view ? database.text(*view, "view_type") : "";
        if (passesAny(input["bvrTypeNames"], [&](const messageC& name) { return passes(name, viewType); }))
            output.field("bvrs").append({{"bvr", structure->uid}, {"viewTypeName", viewType}});
    }
    for (const objectS* relation : revision.referrersBy("primary_object")) {
        const objectS* dataset = database.target(*relation, "secondary_object");
        const auto fits = [&](const messageC& filter) {
            return passes(filter["relationTypeName"], relation->type->name) &&
                   passes(filter["datasetTypeName"], dataset->type->name);
        };
        if (!dataset || dataset->inaccessible || !dataset->isA("Dataset") ||
            !passesAny(input["dataset"]["filter"]["relations"], fits))
            continue;
        output.field("datasets")
            .append({{"dataset", dataset->uid},
                     {"relationTypeName", relation->type->name},
                     {"namedReferences", relatedReferences(database, *dataset, input["dataset"]["namedReferences"])}});
    }
    return output;
}

messageC itemAndRelated(callC& call) {
    databaseC& database = call.database;
    messageC::listS items;
    call.each(call.in["inputs"], [&](const messageC& input) {
        messageC patterns;
        for (const messageC& pair : input["item"]["attributes"].list())
            patterns.field(pair["name"].text()) = pair["value"];
        for (const objectS* item : accessible(database.search("Item", patterns))) {
            items.push_back({{"item", item->uid}});
            for (const objectS* revision : accessible(database.targets(*item, "revision_list"))) {
                if (passes(input["revision"]["revisionId"], database.text(*revision, "item_revision_id")))
                    items.back().field("revisions").append(relatedRevision(database, *revision, input));
            }
        }
        return messageC();
    });
    return items;
}

constexpr operationS operations[] = {
    {"getSavedQueries", getSavedQueries},
    {"executeSavedQueries", executeSavedQueries},
    {"findByAttributes", findByAttributes},
    {"itemAndRelated", itemAndRelated},
};

} // namespace

constinit const std::span<const operationS> queryOperations = operations;

} // namespace Teamcenter
