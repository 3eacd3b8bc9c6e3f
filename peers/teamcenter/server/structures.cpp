#include "peers/teamcenter/server/structures.h"

#include "peers/teamcenter/server/creation.h"

namespace Teamcenter {
namespace {

// Of an item the latest.
objectS* revisionOf(databaseC& database, objectS& part) {
    return part.isA("ItemRevision") ? &part : findRevision(database, part);
}

objectS* itemOf(databaseC& database, objectS& part) {
    return part.isA("Item") ? &part : database.target(part, "items_tag");
}

objectS& required(objectS* object, const messageC& uid) {
    if (!object) throw refusalS{refusalE::badValue, "The object is neither an item nor a revision.", uid.text()};
    return *object;
}

objectS& viewOf(callC& call, objectS& item, const std::string& viewType) {
    databaseC& database = call.database;
    for (objectS* view : database.targets(item, "bom_view_tags")) {
        if (database.text(*view, "view_type") == viewType) return *view;
    }
    objectS& view = call.create(
        "PSBOMView", {}, {{"object_name", database.text(item, "item_id") + '-' + viewType}, {"view_type", viewType}});
    database.append(item, "bom_view_tags", view.uid);
    return view;
}

objectS& structureOf(callC& call, const messageC& parent, const messageC& preferences) {
    databaseC& database = call.database;
    objectS& revision = required(revisionOf(database, database.get(parent["parent"])), parent["parent"]);
    const std::string viewType = textOr(parent["bomViewTypeName"], textOr(preferences["bomViewTypeName"], "view"));
    const objectS& view = viewOf(call, required(itemOf(database, revision), parent["parent"]), viewType);
    for (objectS* structure : database.targets(revision, "structure_revisions")) {
        if (database.text(*structure, "bom_view") != view.uid) continue;
        if (!preferences["overwriteForLastModDate"].flag())
            refuseIfChangedSince(database, *structure, parent["lastModifiedofBVR"]);
        call.touch(*structure);
        return *structure;
    }
    const std::string name =
        database.text(revision, "item_id") + '/' + database.text(revision, "item_revision_id") + '-' + viewType;
    objectS& structure = call.create("PSBOMViewRevision", {}, {{"object_name", name}, {"bom_view", view.uid}});
    database.append(revision, "structure_revisions", structure.uid);
    return structure;
}

// Each as "name=value".
messageC pairTexts(const messageC& pairs) {
    messageC::listS texts;
    for (const messageC& pair : pairs.list()) texts.emplace_back(pair["name"].text() + '=' + pair["value"].text());
    return texts;
}

objectS& writeOccurrence(callC& call, objectS* known, const messageC& child, bool precise) {
    databaseC& database = call.database;
    objectS& given = database.get(child["child"]);
    const objectS& part = required(precise ? revisionOf(database, given) : itemOf(database, given), child["child"]);
    const messageC& input = child["occurrence"];
    objectS& occurrence = known ? *known : call.create("PSOccurrence", {});
    database.setAll(occurrence, {{"child_item", part.uid},
                                 {"cad_occ_id", child["cadOccId"]},
                                 {"as_required", input["asRequired"]},
                                 {"transform", input["occTransform"]},
                                 {"attributes", pairTexts(input["attributes"])},
                                 {"notes", pairTexts(input["occNotes"])}});
    return occurrence;
}

messageC createOrUpdateRelativeStructure(callC& call) {
    messageC::recordS outputs;
    call.each(call.in["inputs"], [&](const messageC& input) {
        messageC::recordS written;
        writeStructure(call, input, call.in["preferences"], written);
        std::move(written.begin(), written.end(), std::back_inserter(outputs));
        return messageC();
    });
    return outputs;
}

objectS& makeLine(callC& call, objectS* part) {
    databaseC& database = call.database;
    objectS& line = database.create(database.types.get("BOMLine"), call.session->id);
    call.session->bomLines.push_back(line.uid);
    if (const objectS* item = part ? itemOf(database, *part) : nullptr)
        database.setAll(line, {{"bl_item", item->uid}, {"bl_item_item_id", database.text(*item, "item_id")}});
    const objectS* revision = part ? revisionOf(database, *part) : nullptr;
    const objectS* structure = revision ? database.target(*revision, "structure_revisions") : nullptr;
    database.setAll(line, {{"bl_revision", revision ? revision->uid : ""},
                           {"bl_is_precise", structure && database.text(*structure, "is_precise") == "true"},
                           {"bl_has_children", structure && structure->values.contains("bvr_occurrences")}});
    return line;
}

messageC openStructure(callC& call) {
    return call.each(call.in["inputs"], [&](const messageC& input) {
        const objectS& line = makeLine(call, &call.database.get(input["itemRevision"], "ItemRevision"));
        return messageC{{"clientId", input["clientId"]}, {"topLine", line.uid}};
    });
}

constexpr operationS operations[] = {
    {"createOrUpdateRelativeStructure", createOrUpdateRelativeStructure},
    {"openStructure", openStructure},
};

} // namespace

constinit const std::span<const operationS> structureOperations = operations;

objectS& writeStructure(callC& call, const messageC& input, const messageC& preferences, messageC::recordS& outputs) {
    databaseC& database = call.database;
    const messageC& parent = input["parent"];
    objectS& structure = structureOf(call, parent, preferences);
    const objectsS before = database.targets(structure, "bvr_occurrences");
    std::map<std::string, objectS*> byCadId;
    for (objectS* occurrence : before) byCadId[database.text(*occurrence, "cad_occ_id")] = occurrence;
    byCadId.erase("");

    objectsS after = parent["complete"].flag() ? objectsS() : before;
    objectSetS listed(after.begin(), after.end());
    for (const messageC& child : input["children"].list()) {
        const auto write = [&] {
            const auto known = byCadId.find(child["cadOccId"].text());
            objectS& occurrence = writeOccurrence(call, known != byCadId.end() ? known->second : nullptr, child,
                                                  parent["precise"].flag());
            if (listed.insert(&occurrence).second) after.push_back(&occurrence);
            outputs.push_back({child["clientId"].text(),
                               {{"bvr", structure.uid}, {"child", child["child"]}, {"occurrence", occurrence.uid}}});
        };
        if (preferences["continueOnError"].flag())
            call.attempt(write);
        else
            write();
    }
    database.setAll(structure, {{"is_precise", parent["precise"].flag()}, {"bvr_occurrences", listOf(uidsOf(after))}});
    for (objectS* occurrence : objectSetS(before.begin(), before.end())) {
        if (!listed.contains(occurrence)) database.remove(*occurrence);
    }
    return structure;
}

void expandLine(callC& call, objectS& line) {
    databaseC& database = call.database;
    const objectS* revision = database.target(line, "bl_revision");
    const objectS* structure = revision ? database.target(*revision, "structure_revisions") : nullptr;
    if (!structure || line.values.contains("bl_all_child_lines")) return;
    objectsS children;
    for (const objectS* occurrence : database.targets(*structure, "bvr_occurrences")) {
        children.push_back(&makeLine(call, database.target(*occurrence, "child_item")));
        database.setAll(*children.back(), {{"bl_parent", line.uid}, {"bl_occurrence", occurrence->uid}});
    }
    database.set(line, "bl_all_child_lines", listOf(uidsOf(children)));
}

// ISO dates of one form compare as texts.
void refuseIfChangedSince(databaseC& database, const objectS& object, const messageC& date) {
    if (!date.text().empty() && database.text(object, "last_mod_date") > date.text())
        throw refusalS{refusalE::outOfDate, "The object has changed since " + date.text() + ".", object.uid};
}

} // namespace Teamcenter
