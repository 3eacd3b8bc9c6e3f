/*
 * Creates items, revisions, forms, datasets and other objects, and makes new revisions out of old
 * ones. The operations pass their inputs through `call.each`, so one refused input is undone
 * without stopping the rest. `makeItem` and `makeRevision` are the shared base: each also adds a
 * master form, on which `writeExtended` and `revise` rely. In `revise`, values that are set first
 * win, since `copyValues` fills in just what is still lacking, and `deepCopy` then carries over
 * related objects.
 */
#include "peers/teamcenter/server/creation.h"

#include "peers/teamcenter/server/files.h"

namespace Teamcenter {
namespace {

// The counter moves on with each id, so ids handed out by `generateIds` are not given twice even
// though no item has them yet. Adding 1,001,000 and dropping the first digit pads the number:
// counter 1 gives 1001001 and so 001001.
std::string nextItemId(callC& call) {
    std::string id;
    while (id.empty() || call.database.itemWithId(id))
        id = std::to_string(1'001'000 + ++call.site.lastItemId).substr(1);
    return id;
}

// A to Z, then AA.
std::string revisionId(std::size_t index) {
    // There is no zero digit, hence the minus one: 25 gives Z, 26 gives 26 / 26 - 1 = 0 and so AA,
    // 52 gives BA and 702 gives AAA.
    return (index < 26 ? "" : revisionId(index / 26 - 1)) + char('A' + index % 26);
}

void addMaster(callC& call, objectS& owner, const char* type, const std::string& name) {
    call.database.set(owner, "item_master_tag", call.create(type, {}, {{"object_name", name}}).uid);
}

messageC generateIds(callC& call) {
    messageC output;
    std::size_t position = 0;
    call.each(call.in["inputs"], [&](const messageC& input) {
        // Counted before the checks, so a refused input still uses up its position and the keys of
        // the later ones match their inputs.
        const std::string key = std::to_string(position++);
        call.database.types.get(textOr(input["itemType"], "Item"), "Item");
        if (input["count"].integer() > 100'000) throw refusalS{refusalE::badValue, "These are too many ids."};
        for (int64_t i = 0; i < input["count"].integer(); ++i)
            output.field(key).append({{"itemId", nextItemId(call)}, {"revisionId", revisionId(0)}});
        return messageC();
    });
    return output;
}

void writeExtended(callC& call, objectS& item, objectS& revision, const messageC& extended) {
    // The first part that fits takes all the attributes, so a key naming a parent type shared by
    // several parts lands on the earliest in this order. Both master forms are there because the
    // item and revision come from `makeItem` and `makeRevision`.
    for (objectS* object : {&item, &revision, call.database.target(item, "item_master_tag"),
                            call.database.target(revision, "item_master_tag")}) {
        if (!object->isA(extended["key"].text())) continue;
        for (const auto& [name, value] : extended["attributes"].record()) call.write(*object, name, value);
        return;
    }
    throw refusalS{refusalE::noSuchType, "No part of the item is a '" + extended["key"].text() + "'."};
}

messageC createItems(callC& call) {
    return call.each(call.in["inputs"], [&](const messageC& input) {
        objectS& item = makeItem(call, input["type"].text(), input["itemId"].text(), input["name"].text(),
                                 input["description"].text());
        call.database.set(item, "uom", input["uom"]);
        objectS& revision = makeRevision(call, item, input["revisionId"].text());
        for (const messageC& extended : input["extendedAttributes"].list())
            writeExtended(call, item, revision, extended);
        // Container and relation type are those of the request, so each new item goes to the same
        // place.
        if (!call.in["container"].isNothing())
            call.relate(call.database.get(call.in["container"]), call.in["relationType"].text(), item);
        return messageC{{"clientId", input["clientId"]}, {"item", item.uid}, {"revision", revision.uid}};
    });
}

objectS& createNamed(callC& call, const messageC& input, std::string_view kind, const messageC& parent) {
    objectS& object = call.create(input["type"].text(), kind,
                                  {{"object_name", input["name"]}, {"object_desc", input["description"]}});
    if (!parent.isNothing()) call.relate(call.database.get(parent), input["relationName"].text(), object);
    return object;
}

messageC createForms(callC& call) {
    return call.each(call.in["inputs"], [&](const messageC& input) {
        objectS& form = createNamed(call, input, "Form", input["parentObject"]);
        for (const auto& [name, values] : input["attributes"].record()) call.write(form, name, values);
        return messageC{{"clientId", input["clientId"]}, {"form", form.uid}};
    });
}

messageC createDatasets(callC& call) {
    databaseC& database = call.database;
    return call.each(call.in["inputs"], [&](const messageC& input) {
        objectS& dataset = createNamed(call, input, "Dataset", input["container"]);
        database.setAll(
            dataset,
            {{"dataset_id", input["datasetId"]}, {"dataset_rev", input["datasetRevision"]}, {"tool", input["tool"]}});
        call.writeAttributes(dataset, input["attributes"]);
        for (const messageC& reference : input["namedReferences"].list())
            addNamedReference(database, dataset, reference["name"].text(), database.get(reference["object"]));
        messageC output{{"clientId", input["clientId"]}, {"dataset", dataset.uid}};
        // Comes last, so an input that is refused in the steps above gets no tickets.
        output.field("commits").append(issueTickets(call, dataset, false, input["files"]));
        return output;
    });
}

messageC createObjects(callC& call) {
    return call.each(call.in["inputs"], [&](const messageC& input) {
        const messageC& description = input["description"];
        const messageC& texts = description["stringProps"];
        const typeS& type = call.database.types.get(description["typeName"].text());
        objectsS objects{type.isA("Item")
                             ? &makeItem(call, type.name, texts["item_id"].text(), texts["object_name"].text(), "")
                             : &call.create(type.name, {})};
        // Goes through each group of properties, not just the texts. `typeName` is a text with no
        // fields, so it adds nothing.
        for (const messageC::fieldS& group : description.record()) {
            for (const auto& [name, value] : group.value.record()) call.write(*objects.front(), name, value);
        }
        // Made after the values are written, because `makeRevision` takes name and description
        // from the item.
        if (type.isA("Item")) objects.push_back(&makeRevision(call, *objects.front(), {}));
        return messageC{{"clientId", input["clientId"]}, {"objects", listOf(uidsOf(objects))}};
    });
}

objectS& copyOf(callC& call, const objectS& original);

// Fills in what the copy does not have yet. Files and structures are copied along, other objects shared.
void copyValues(callC& call, const objectS& original, objectS& copy) {
    databaseC& database = call.database;
    for (const auto& [name, texts] : original.values) {
        // What `create` or the caller has set stays, such as a new name or id. The copy does not
        // take over the release status, and does not share the master form of the original.
        if (copy.values.contains(name) || name == "release_status_list" || name == "item_master_tag") continue;
        if (original.type->property(name).type != propertyS::Object) {
            database.set(copy, name, listOf(texts));
            continue;
        }
        objectsS targets = database.targets(original, name);
        for (objectS*& target : targets) {
            // Sharing these would let a change to the copy alter the original.
            if (target->isA("ImanFile") || name == "structure_revisions" || name == "bvr_occurrences")
                target = &copyOf(call, *target);
        }
        database.set(copy, name, listOf(uidsOf(targets)));
    }
}

objectS& copyOf(callC& call, const objectS& original) {
    objectS& copy = call.create(original.type->name, {});
    if (!original.content.empty()) copy.content = call.database.volume.duplicate(original.content);
    copyValues(call, original, copy);
    return copy;
}

// The new revision stands on the same side of the relation as its base.
messageC deepCopy(callC& call, const objectS& base, objectS& revision, const messageC& input) {
    enum { copy, reference, nothing };
    objectS* object = &call.database.get(input["otherSideObject"]);
    // Asked before any copying, since a copy has no relations yet. If the other object points to
    // the base it is the primary, otherwise it counts as the secondary.
    const bool isSecondary = !call.database.relation(*object, input["relationTypeName"].text(), base);
    const int64_t action = input["action"].integer();
    if (action == nothing) return {};
    if (action != copy && action != reference)
        throw refusalS{refusalE::badValue, "There is no such action.", object->uid};
    if (action == copy) {
        if (object->isA("Item") || object->isA("ItemRevision"))
            throw refusalS{refusalE::badValue, "The object cannot be copied.", object->uid};
        object = &copyOf(call, *object);
        if (!input["newName"].text().empty()) call.write(*object, "object_name", input["newName"]);
    }
    call.relate(isSecondary ? revision : *object, input["relationTypeName"].text(), isSecondary ? *object : revision);
    return {{"object", object->uid}, {"action", action}, {"isSecondary", isSecondary}};
}

messageC revise(callC& call) {
    databaseC& database = call.database;
    messageC::recordS outputs;
    call.each(call.in["inputs"], [&](const messageC& input) {
        const objectS& base = database.get(input["baseRevision"], "ItemRevision");
        objectS& revision =
            makeRevision(call, database.get(database.text(base, "items_tag"), "Item"), input["revisionId"].text());
        // Set here, ahead of `copyValues`, so that the given texts stand; an empty one falls back
        // on the base.
        database.setAll(revision, {{"object_name", textOr(input["name"], database.text(base, "object_name"))},
                                   {"object_desc", textOr(input["description"], database.text(base, "object_desc"))}});
        // `makeRevision` picks the type by the item, so the base may have another, whose
        // properties need not exist on the new revision.
        if (base.type == revision.type) copyValues(call, base, revision);

        objectS& master = *database.target(revision, "item_master_tag");
        const objectS* model =
            database.find(textOr(input["masterForm"]["form"], database.text(base, "item_master_tag")));
        // The master form already has its name, such as 001001/B, and `copyValues` keeps it. The
        // properties of the input are written afterwards so that they win over the copied ones.
        if (model && model->type == master.type) copyValues(call, *model, master);
        call.writeAttributes(master, input["masterForm"]["properties"]);

        messageC output{{"newRevision", revision.uid}};
        for (const messageC& copy : input["deepCopies"].list()) {
            if (messageC related = deepCopy(call, base, revision, copy); !related.isNothing())
                output.field("relatedObjects").append(std::move(related));
        }
        // Added at the very end, so a refused input leaves no output. The results are keyed by
        // client id, which is why the function gives nothing to `each`.
        outputs.push_back({input["clientId"].text(), std::move(output)});
        return messageC();
    });
    return outputs;
}

constexpr operationS operations[] = {
    {"generateIds", generateIds},       {"createItems", createItems},     {"createForms", createForms},
    {"createDatasets", createDatasets}, {"createObjects", createObjects}, {"revise", revise},
};

} // namespace

constinit const std::span<const operationS> creationOperations = operations;

objectS& makeItem(callC& call, const std::string& type, const std::string& id, const std::string& name,
                  const std::string& description) {
    // A command has no session, and may set up what no user could.
    if (call.session && call.database.itemWithId(id))
        throw refusalS{refusalE::duplicate, "The item id " + id + " is in use."};
    const std::string itemId = id.empty() ? nextItemId(call) : id;
    objectS& item =
        call.create(type.empty() ? "Item" : type, "Item",
                    {{"item_id", itemId}, {"object_name", name.empty() ? itemId : name}, {"object_desc", description}});
    addMaster(call, item, "ItemMaster", itemId);
    return item;
}

objectS& makeRevision(callC& call, objectS& item, const std::string& id) {
    databaseC& database = call.database;
    // The refusal carries the item's UID, so `attempt` reports it on the item and not on the
    // input.
    if (!id.empty() && findRevision(database, item, id))
        throw refusalS{refusalE::duplicate, "The revision id " + id + " is in use.", item.uid};
    std::string chosen = id;
    // Runs at least once if no id was given, and not at all for a given one, which is free by now.
    // The count of revisions is the first guess: with A and C present, index 2 gives C, which is
    // taken, so D is chosen.
    for (std::size_t index = item.referrersBy("items_tag").size();
         chosen.empty() || findRevision(database, item, chosen); ++index)
        chosen = revisionId(index);

    // A Part gets a PartRevision if that type exists, and otherwise an ItemRevision.
    const std::string ownType = item.type->name + "Revision";
    objectS& revision = call.create(database.types.find(ownType) ? ownType : "ItemRevision", "ItemRevision",
                                    {{"items_tag", item.uid},
                                     {"item_revision_id", chosen},
                                     {"object_name", database.text(item, "object_name")},
                                     {"object_desc", database.text(item, "object_desc")}});
    addMaster(call, revision, "ItemRevisionMaster", database.text(item, "item_id") + '/' + chosen);
    return revision;
}

objectS* findRevision(databaseC& database, const objectS& item, const std::string& id) {
    // Walked from the back, as the latest revision stands last. An empty id matches at once, and
    // an item without revisions gives null.
    const objectSetS& revisions = item.referrersBy("items_tag");
    for (auto revision = revisions.rbegin(); revision != revisions.rend(); ++revision) {
        if (id.empty() || database.text(**revision, "item_revision_id") == id) return *revision;
    }
    return nullptr;
}

} // namespace Teamcenter
