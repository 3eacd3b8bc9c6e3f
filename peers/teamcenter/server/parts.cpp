// A CAD part in one request: item, revision and datasets are each found or made, then brought up to date.
#include "peers/teamcenter/server/creation.h"
#include "peers/teamcenter/server/files.h"
#include "peers/teamcenter/server/structures.h"

namespace Teamcenter {
namespace {

// An empty text leaves a property as it is.
void update(callC& call, objectS& object, const messageC& texts) {
    for (const auto& [name, text] : texts.record()) {
        if (!text.text().empty()) call.database.set(object, name, text);
    }
}

// A given object may be of any type, and its typeName is then not read. The attributes are written
// in both cases.
objectS& givenOrNew(callC& call, const messageC& input) {
    objectS& object =
        input["object"].isNothing() ? call.create(input["typeName"].text(), {}) : call.database.get(input["object"]);
    call.writeAttributes(object, input["attributes"]);
    return object;
}

// An extra object gets its own attributes in `givenOrNew` before it is tied to the owner. Without
// a relation name, IMAN_reference is used.
void writeAttributesAndExtras(callC& call, objectS& owner, const messageC& input) {
    call.writeAttributes(owner, input["attributes"]);
    for (const messageC& extra : input["extraObjects"].list())
        call.relate(owner, textOr(extra["relationTypeName"], "IMAN_reference"), givenOrNew(call, extra));
}

// The first source that is given decides: the item itself, then the item of the given revision,
// then a known item with that ID. Only when none of them applies is an item made, so a repeated
// request with the same ID updates instead of adding.
objectS& itemFor(callC& call, const messageC& input, const messageC& givenRevision) {
    databaseC& database = call.database;
    if (!input["item"].isNothing()) return database.get(input["item"], "Item");
    if (!givenRevision.isNothing())
        return database.get(database.text(database.get(givenRevision), "items_tag"), "Item");
    // The known item is fetched again through `get`, so that an inaccessible one is refused
    // instead of being changed or made a second time.
    if (objectS* known = database.itemWithId(input["itemId"].text())) return database.get(known->uid);
    return makeItem(call, input["itemType"].text(), input["itemId"].text(), input["name"].text(),
                    input["description"].text());
}

// A given revision comes first, then one that the item already has under this ID; otherwise a new
// one is made.
objectS& revisionFor(callC& call, objectS& item, const messageC& input) {
    if (!input["itemRevision"].isNothing()) return call.database.get(input["itemRevision"], "ItemRevision");
    objectS* known = findRevision(call.database, item, input["revisionId"].text());
    return known ? *known : makeRevision(call, item, input["revisionId"].text());
}

// Without a given dataset, goes through the revision's relations of every type, oldest first, and
// takes the first dataset with exactly this type and name. A relation whose target no longer
// exists is passed over.
objectS* knownDataset(databaseC& database, const objectS& revision, const messageC& input) {
    if (!input["dataset"].isNothing()) return &database.get(input["dataset"], "Dataset");
    for (const objectS* relation : revision.referrersBy("primary_object")) {
        objectS* dataset = database.target(*relation, "secondary_object");
        if (dataset && dataset->type->name == input["type"].text() &&
            database.text(*dataset, "object_name") == input["name"].text())
            return dataset;
    }
    return nullptr;
}

messageC writeDataset(callC& call, objectS& revision, const messageC& input) {
    databaseC& database = call.database;
    objectS* const known = knownDataset(database, revision, input);
    // Stands before the first write, so a dataset that is refused here has not been touched. A new
    // one has no earlier state to compare.
    if (known && !call.in["overwriteForLastModDate"].flag())
        refuseIfChangedSince(database, *known, input["lastModifiedDate"]);
    objectS& dataset = known ? *known : call.create(input["type"].text(), "Dataset");
    update(call, dataset,
           {{"object_name", input["name"]},
            {"object_desc", input["description"]},
            {"dataset_id", input["id"]},
            {"dataset_rev", input["datasetRev"]},
            {"tool", input["datasetTool"]}});
    // A named relation is asked for each time. Without a name, the dataset is tied only if its
    // item_revision is not this revision, so a repeated request does not ask for another
    // IMAN_specification. A new dataset has no item_revision yet and is therefore tied.
    if (!input["itemRevRelationName"].text().empty() || database.text(dataset, "item_revision") != revision.uid)
        call.relate(revision, textOr(input["itemRevRelationName"], "IMAN_specification"), dataset);
    writeAttributesAndExtras(call, dataset, input);
    for (const messageC& reference : input["namedReferences"].list())
        addNamedReference(database, dataset, reference["namedReferenceName"].text(), givenOrNew(call, reference));

    messageC files;
    for (const messageC& file : input["files"].list()) {
        // Copied field by field because the input says namedReferencedName, while `attachFile`
        // looks for namedReferenceName when the files are committed.
        files.append({{"clientId", file["clientId"]},
                      {"fileName", file["fileName"]},
                      {"namedReferenceName", file["namedReferencedName"]},
                      {"isText", file["isText"]},
                      {"allowReplace", file["allowReplace"]}});
    }
    messageC output{{"clientId", input["clientId"]}, {"dataset", dataset.uid}};
    // A dataset made by this request gets no further version, even if one is asked for. The
    // tickets are only issued here; the number rises and the files are attached in
    // `commitDatasetFiles`.
    output.field("commits").append(issueTickets(call, dataset, known && input["createNewVersion"].flag(), files));
    return output;
}

messageC createOrUpdateParts(callC& call) {
    return call.each(call.in["inputs"], [&](const messageC& input) {
        const messageC& itemInput = input["item"];
        // The revision's own reference is passed along, so an input that names just a revision
        // still finds its item. The order below is fixed: a revision needs its item, and a dataset
        // needs its revision.
        objectS& item = itemFor(call, itemInput, input["revision"]["itemRevision"]);
        // Runs for found and new items alike; this is what brings the name and description of a
        // known item up to date.
        update(call, item, {{"object_name", itemInput["name"]}, {"object_desc", itemInput["description"]}});
        writeAttributesAndExtras(call, item, itemInput);
        if (!itemInput["folder"].isNothing()) call.relate(call.database.get(itemInput["folder"], "Folder"), {}, item);

        objectS& revision = revisionFor(call, item, input["revision"]);
        writeAttributesAndExtras(call, revision, input["revision"]);

        messageC output{{"clientId", input["clientId"]}, {"item", item.uid}, {"revision", revision.uid}};
        // The results keep the order of the input. Without datasets, the output has no such field.
        for (const messageC& dataset : input["datasets"].list())
            output.field("datasets").append(writeDataset(call, revision, dataset));
        return output;
    });
}

constexpr operationS operations[] = {{"createOrUpdateParts", createOrUpdateParts}};

} // namespace

constinit const std::span<const operationS> partOperations = operations;

} // namespace Teamcenter
