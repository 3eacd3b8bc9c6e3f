/*
 * Runs the changes of one request against the database and gathers what they did for the answer.
 * Inputs go through `each` to `attempt`, which turns a refusal into a partial error and lets the
 * other inputs go on. `create`, `relate` and `touch` note UIDs in the lists that `serviceData`
 * later reports. `describeObjects` starts from the plain objects and the UIDs in the answer, and
 * follows object properties from there.
 */
#include "peers/teamcenter/server/call.h"

#include <algorithm>
#include <unordered_set>

namespace Teamcenter {
namespace {

// The UIDs that a query found and those of deleted objects are only texts.
void forEachText(const messageC& message, const std::function<void(const std::string&)>& visit) {
    if (message.is<std::string>()) visit(message.text());
    for (const messageC& element : message.list()) forEachText(element, visit);
    for (const auto& [name, value] : message.record()) {
        if (name.starts_with("uid")) visit(name);
        if (name != "uids" && name != "deleted") forEachText(value, visit);
    }
}

} // namespace

void callC::attempt(const std::function<void()>& change, const std::string& uid) {
    // These lists lie outside the database, so `database.attempt` cannot take back what the change
    // adds to them. The sizes taken here let a refusal cut both to their earlier length.
    const std::size_t createdBefore = created.size(), updatedBefore = updated.size();
    try {
        database.attempt(change);
    } catch (const refusalS& refusal) {
        created.resize(createdBefore);
        updated.resize(updatedBefore);
        addError(refusal.uid.empty() ? uid : refusal.uid, int64_t(refusal.code), 3, refusal.text);
    }
}

messageC callC::each(const messageC& inputs, const std::function<messageC(const messageC&)>& change) {
    messageC::listS results;
    for (const messageC& input : inputs.list()) {
        messageC result;
        attempt([&] { result = change(input); }, input.text());
        // A refused input leaves `result` as nothing and is dropped, so positions here need not
        // match the inputs: three inputs with the second refused give two results.
        if (!result.isNothing()) results.push_back(std::move(result));
    }
    return results;
}

void callC::addError(const std::string& uid, int64_t code, int64_t level, const std::string& text) {
    const std::string object = database.find(uid) ? uid : "";
    // Only the latest entry is compared, so errors of one object share an entry just when they
    // come in a row: A, A, B, A gives three entries.
    if (errors_.empty() || errors_.back()["object"].text() != object) errors_.push_back({{"object", object}});
    errors_.back().field("values").append({{"code", code}, {"level", level}, {"message", text}});
}

objectS& callC::create(const std::string& type, std::string_view kind, const messageC& properties) {
    objectS& object = database.create(database.types.get(type, kind));
    if (object.isA("WorkspaceObject")) {
        const std::string now = Soa::Common::DateTime::now().toString();
        database.setAll(object, {{"owning_user", own("user")},
                                 {"owning_group", own("group")},
                                 {"creation_date", now},
                                 {"last_mod_date", now},
                                 {"revision_number", 1}});
    }
    // These come after the defaults so that a caller's own values win, as where `addUser` gives
    // the home folder another owner.
    database.setAll(object, properties);
    created.push_back(object.uid);
    return object;
}

objectS& callC::relate(objectS& primary, const std::string& type, objectS& secondary) {
    const std::string name = type.empty() && primary.isA("Folder") ? "contents" : type;
    if (objectS* known = database.relation(primary, name, secondary)) return *known;
    objectS& relation = database.relate(primary, name, secondary);
    created.push_back(relation.uid);
    return relation;
}

void callC::write(objectS& object, const std::string& name, const messageC& value) {
    if (database.isDerived(object, name)) throw refusalS{refusalE::badValue, name + " cannot be written."};
    database.set(object, name, value);
}

void callC::writeAttributes(objectS& object, const messageC& attributes) {
    objectS* master = database.target(object, "item_master_tag");
    for (const messageC& attribute : attributes.list()) {
        const std::string& name = attribute["name"].text();
        // A name that the object's type has goes to the object even when the master form has it
        // too. Without a master form everything goes to the object.
        write(master && !object.type->properties.contains(name) ? *master : object, name, attribute["values"]);
    }
}

void callC::touch(objectS& object) {
    if (object.isA("WorkspaceObject")) database.set(object, "last_mod_date", Soa::Common::DateTime::now().toString());
    updated.push_back(object.uid);
}

std::string callC::own(const std::string& what) {
    const objectS* member = session ? database.find(session->member) : nullptr;
    return member ? database.text(*member, what) : "";
}

messageC callC::serviceData() {
    messageC data;
    // Moves the errors out, so this is to be called once, after the last `addError`.
    data.field("errors") = std::move(errors_);
    data.field("created") = listOf(created);
    data.field("updated") = listOf(updated);
    data.field("plain") = listOf(plain);
    data.field("deleted") = listOf(deleted);
    return data;
}

textsS callC::loadedNames(const objectS& object, bool isPlain) const {
    textsS names = isPlain ? wanted : textsS();
    if (object.isA("POM_user")) names.emplace_back("user_id");
    // Walks up to the root type, so a policy entry for a parent type also applies to its subtypes.
    for (const typeS* type = object.type; type && session; type = type->parent) {
        if (const auto listed = session->policy.find(type->name); listed != session->policy.end())
            names.insert(names.end(), listed->second.begin(), listed->second.end());
    }
    std::erase_if(names, [&](const std::string& name) { return !object.type->properties.contains(name); });
    return names;
}

messageC callC::describeObjects(const messageC& answer) {
    objectsS queue;
    std::unordered_set<const objectS*> queued;
    const auto enqueue = [&](const std::string& uid) {
        objectS* object = database.find(uid);
        if (!object || object->inaccessible) return false;
        if (queued.insert(object).second) queue.push_back(object);
        return true;
    };
    // The plain objects must come first: the loop below knows them by an index under `plainCount`.
    for (const std::string& uid : plain) enqueue(uid);
    const std::size_t plainCount = queue.size();
    forEachText(answer, enqueue);

    messageC::listS objects;
    // The queue grows while it is walked, which an index survives and an iterator would not. Each
    // object enters once, so references in a circle come to an end.
    for (std::size_t i = 0; i < queue.size(); ++i) {
        const objectS& object = *queue[i];
        messageC described{{"uid", object.uid}, {"type", object.type->name}};
        for (const std::string& name : loadedNames(object, i < plainCount)) {
            textsS texts = database.values(object, name);
            // The predicate also enqueues the target. One that is missing or inaccessible becomes
            // an empty text, which keeps the other values at their positions.
            if (object.type->property(name).type == propertyS::Object)
                std::replace_if(texts.begin(), texts.end(), std::not_fn(enqueue), "");
            described.field("properties").field(name) = listOf(texts);
        }
        objects.push_back(std::move(described));
    }
    return objects;
}

std::string textOr(const messageC& text, const std::string& otherwise) {
    return text.text().empty() ? otherwise : text.text();
}

} // namespace Teamcenter
