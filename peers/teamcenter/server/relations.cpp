// Relating objects, filing them in folders, and deleting them.
#include "peers/teamcenter/server/call.h"

#include <algorithm>

namespace Teamcenter {
namespace {

messageC createRelations(callC& call) {
    return call.each(call.in["inputs"], [&](const messageC& input) {
        objectS& primary = call.database.get(input["primaryObject"]);
        objectS& secondary = call.database.get(input["secondaryObject"]);
        const std::size_t before = call.created.size();
        const objectS& relation = call.relate(primary, input["relationType"].text(), secondary);
        if (call.created.size() == before)
            throw refusalS{refusalE::duplicate, "The objects are already related.", secondary.uid};
        call.updated.push_back(primary.uid);
        return messageC{{"clientId", input["clientId"]}, {"relation", relation.uid}};
    });
}

objectS& relationOf(callC& call, const objectS& primary, const std::string& type, const messageC& secondary) {
    if (objectS* relation = call.database.relation(primary, type, call.database.get(secondary))) return *relation;
    throw refusalS{refusalE::noSuchObject, "The objects are not related.", secondary.text()};
}

messageC deleteRelations(callC& call) {
    return call.each(call.in["inputs"], [&](const messageC& input) {
        const objectS& primary = call.database.get(input["primaryObject"]);
        objectS& relation =
            relationOf(call, primary, textOr(input["relationType"], "contents"), input["secondaryObject"]);
        call.updated.push_back(primary.uid);
        call.deleted.push_back(relation.uid);
        call.database.remove(relation);
        return messageC();
    });
}

messageC moveObjects(callC& call) {
    return call.each(call.in["inputs"], [&](const messageC& input) {
        objectS& source = call.database.get(input["sourceFolder"], "Folder");
        objectS& destination = call.database.get(input["destinationFolder"], "Folder");
        objectSetS left;
        for (const messageC& uid : input["objects"].list()) {
            objectS& relation = relationOf(call, source, "contents", uid);
            if (&call.relate(destination, {}, call.database.get(uid)) != &relation) left.insert(&relation);
        }
        for (objectS* relation : left) call.database.remove(*relation);
        call.updated.insert(call.updated.end(), {source.uid, destination.uid});
        return messageC();
    });
}

bool isWanted(const messageC& filters, const objectS& relation, const objectS& other) {
    const auto isOfType = [&](const messageC& type) { return other.isA(type.text()); };
    const auto fits = [&](const messageC& filter) {
        const messageC::listS& types = filter["objectTypeNames"].list();
        return relation.isA(textOr(filter["relationTypeName"], "ImanRelation")) &&
               (types.empty() || std::any_of(types.begin(), types.end(), isOfType));
    };
    return !other.inaccessible &&
           (filters.list().empty() || std::any_of(filters.list().begin(), filters.list().end(), fits));
}

messageC expand(callC& call, const std::string& ownSide, const std::string& otherSide) {
    return call.each(call.in["objects"], [&](const messageC& uid) {
        messageC byType;
        for (const objectS* relation : call.database.get(uid).referrersBy(ownSide)) {
            const objectS* other = call.database.target(*relation, otherSide);
            if (other && isWanted(call.in["preferences"]["filters"], *relation, *other))
                byType.field(relation->type->name).append(other->uid);
        }
        messageC output{{"object", uid}};
        for (const auto& [type, objects] : byType.record())
            output.field("relations").append({{"objects", objects}, {"relationName", type}});
        return output;
    });
}

messageC expandForPrimary(callC& call) { return expand(call, "primary_object", "secondary_object"); }
messageC expandForSecondary(callC& call) { return expand(call, "secondary_object", "primary_object"); }

// The object with all that cannot be without it.
void collectParts(databaseC& database, objectS& object, objectSetS& parts) {
    if (!parts.insert(&object).second) return;
    for (const char* name : {"items_tag", "primary_object"}) {
        for (objectS* part : object.referrersBy(name)) collectParts(database, *part, parts);
    }
    for (const char* name :
         {"item_master_tag", "bom_view_tags", "structure_revisions", "bvr_occurrences", "release_status_list"}) {
        for (objectS* part : database.targets(object, name)) collectParts(database, *part, parts);
    }
    for (objectS* file : database.targets(object, "ref_list")) {
        if (file->isA("ImanFile") && file->referrersBy("ref_list").size() == 1) parts.insert(file);
    }
}

// One after the other: an object that only a later one refers to is refused.
messageC deleteObjects(callC& call) {
    std::set<std::string> gone;
    return call.each(call.in["objects"], [&](const messageC& uid) {
        if (gone.erase(uid.text()) == 0) {
            objectSetS parts;
            collectParts(call.database, call.database.get(uid), parts);
            for (const objectS* part : parts) {
                for (const auto& [property, referrers] : part->referrers) {
                    if (!std::all_of(referrers.begin(), referrers.end(),
                                     [&](objectS* other) { return parts.contains(other); }))
                        throw refusalS{refusalE::referenced, "The object is referenced."};
                }
            }
            for (objectS* part : objectsS(parts.begin(), parts.end())) {
                if (part->uid != uid.text()) gone.insert(part->uid);
                call.database.remove(*part);
            }
        }
        call.deleted.push_back(uid.text());
        return messageC();
    });
}

constexpr operationS operations[] = {
    {"createRelations", createRelations},
    {"deleteRelations", deleteRelations},
    {"moveObjects", moveObjects},
    {"expandGRMRelationsForPrimary", expandForPrimary},
    {"expandGRMRelationsForSecondary", expandForSecondary},
    {"deleteObjects", deleteObjects},
};

} // namespace

constinit const std::span<const operationS> relationOperations = operations;

} // namespace Teamcenter
