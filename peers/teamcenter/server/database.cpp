/*
 * Keeps the objects in a map by UID, together with indexes by type, by item ID and by what refers
 * to an object. `set` and `append` write through `store`, which unlinks the old value, puts in the
 * new one and links that, so indexes and values change together. Reading goes through `values`,
 * which prefers a stored value, then a derived one, then the relations of that name. Within
 * `attempt`, `create` and `store` also leave steps that undo them, played backwards when the
 * change throws. The indexes hold plain pointers into the map, so an object has to leave them
 * before it is erased.
 */
#include "peers/teamcenter/server/database.h"

#include <algorithm>
#include <utility>

namespace Teamcenter {
namespace {

using deriveFunction = textsS(databaseC&, const objectS&);

textsS typeName(databaseC&, const objectS& object) { return {object.type->name}; }

// The type decides, not the value: a WorkspaceObject whose type has object_name but which stores
// none gives no text, rather than its type.
textsS displayName(databaseC& database, const objectS& object) {
    return database.values(object, object.type->properties.contains("object_name") ? "object_name" : "object_type");
}

// What is named by a property of its own.
textsS ownName(databaseC& database, const objectS& object) {
    // The order is the precedence: an object that stores both `name` and `user_id` goes by `name`.
    for (const char* name : {"name", "user_id", "role_name", "query_name", "project_name", "template_name"}) {
        if (object.values.contains(name)) return database.values(object, name);
    }
    return {};
}

// Read from the back references that `link` keeps under items_tag. The set is ordered by UID, so
// the oldest revision comes first.
textsS revisionList(databaseC&, const objectS& item) {
    const objectSetS& revisions = item.referrersBy("items_tag");
    return uidsOf({revisions.begin(), revisions.end()});
}

textsS itemId(databaseC& database, const objectS& revision) {
    const objectS* item = database.target(revision, "items_tag");
    return item ? database.values(*item, "item_id") : textsS();
}

// One entry for each occurrence, so a child used twice is listed twice, and an occurrence without
// a child gives an empty text. Only the first structure of the revision is followed.
textsS children(databaseC& database, const objectS& revision) {
    textsS uids;
    if (const objectS* structure = database.target(revision, "structure_revisions")) {
        for (const objectS* occurrence : database.targets(*structure, "bvr_occurrences"))
            uids.push_back(database.text(*occurrence, "child_item"));
    }
    return uids;
}

// The oldest relation whose primary object is a revision wins. Others, such as one from a folder,
// are passed over.
textsS owningRevision(databaseC& database, const objectS& dataset) {
    for (const objectS* relation : dataset.referrersBy("secondary_object")) {
        const objectS* primary = database.target(*relation, "primary_object");
        if (primary && primary->isA("ItemRevision")) return {primary->uid};
    }
    return {};
}

// Null means that nothing is derived. An Item's own item_id is such a case: the row for item_id
// applies to an ItemRevision, which takes the ID from its item.
deriveFunction* derivation(const objectS& object, const std::string& name) {
    static constexpr struct {
        std::string_view type, name;
        deriveFunction* derive;
    } derived[] = {
        {"POM_object", "object_type", typeName},      {"POM_object", "object_string", displayName},
        {"Item", "revision_list", revisionList},      {"ItemRevision", "item_id", itemId},
        {"ItemRevision", "view", children},           {"ItemRevision", "ps_children", children},
        {"Dataset", "item_revision", owningRevision},
    };
    if (name == "object_name" && !object.isA("WorkspaceObject")) return ownName;
    for (const auto& property : derived) {
        if (property.name == name && object.isA(property.type)) return property.derive;
    }
    return nullptr;
}

// The text before the first star and after the last is fixed; the parts between must follow in
// order. With "A*1*Z" and "A-21-Z", "-21-" remains between head and tail, and "1" is found in it.
bool matches(std::string_view pattern, std::string_view text) {
    const std::size_t first = pattern.find('*'), last = pattern.rfind('*');
    if (first == pattern.npos) return pattern == text;
    const std::string_view head = pattern.substr(0, first), tail = pattern.substr(last + 1);
    // The length is checked too, as head and tail may not share characters: "aba" starts with "ab"
    // and ends with "ba", yet does not match "ab*ba".
    if (text.size() < head.size() + tail.size() || !text.starts_with(head) || !text.ends_with(tail)) return false;
    text = text.substr(head.size(), text.size() - head.size() - tail.size());
    for (const std::string& part : split(pattern.substr(first, last - first), '*')) {
        const std::size_t place = text.find(part);
        if (place == text.npos) return false;
        // Going on behind the place found keeps the next part from matching the same characters
        // again.
        text.remove_prefix(place + part.size());
    }
    return true;
}

} // namespace

// Reads both objects, so a pointer must be taken out of such a set while its object still lives.
bool olderS::operator()(const objectS* first, const objectS* second) const { return first->uid < second->uid; }

const objectSetS& objectS::referrersBy(const std::string& property) const {
    // Shared by all lookups that find nothing, and never destroyed, so the returned reference
    // stays valid.
    static const objectSetS& none = *new objectSetS;
    const auto found = referrers.find(property);
    return found != referrers.end() ? found->second : none;
}

// The indexes and objects point to types, so they go before `types` is replaced. `created_` goes
// on counting, so a UID from before the reset is not given out again.
void databaseC::reset() {
    byItemId_.clear();
    byType_.clear();
    objects_.clear();
    types = {};
    volume.clear();
}

objectS& databaseC::create(const typeS& type, int64_t session) {
    // Of one length, so that the order of the UIDs is that of creation.
    const std::string uid = "uid" + std::to_string(1'000'000'000 + ++created_);
    // The new UID is greater than all before it, so the end is the right hint. Nodes of a map stay
    // in place, which keeps the pointers in the indexes valid as more objects come.
    objectS& object = objects_.emplace_hint(objects_.end(), uid, objectS{uid, &type, session})->second;
    byType_[&type].insert(&object);
    if (undo_) {
        // Holds the UID and not the reference, because the object may have been removed by the
        // time this step is played.
        undo_->push_back([this, uid] {
            if (objectS* made = find(uid)) remove(*made);
        });
    }
    return object;
}

void databaseC::remove(objectS& object) {
    // Must come while the values are still there, as `link` reads from them what to take out of
    // the indexes.
    for (const auto& [name, texts] : object.values) link(object, name, false);
    if (!object.content.empty()) volume.remove(object.content);
    byType_[object.type].erase(&object);
    objects_.erase(objects_.find(object.uid));
}

objectS* databaseC::find(const std::string& uid) {
    const auto found = objects_.find(uid);
    return found != objects_.end() ? &found->second : nullptr;
}

// An inaccessible object is refused in the same words as a missing one. Without a kind, an object
// of any type will do.
objectS& databaseC::get(const messageC& uid, std::string_view kind) {
    objectS* object = find(uid.text());
    if (!object || object->inaccessible)
        throw refusalS{refusalE::noSuchObject, "There is no object '" + uid.text() + "'."};
    if (!kind.empty() && !object->isA(kind))
        throw refusalS{refusalE::badValue, "The object is no " + std::string(kind) + ".", object->uid};
    return *object;
}

// Several items can share an ID. This gives one of them, while `search` looks at the whole range.
objectS* databaseC::itemWithId(const std::string& id) const {
    const auto found = byItemId_.find(id);
    return found != byItemId_.end() ? found->second : nullptr;
}

objectsS databaseC::search(const std::string& type, const messageC& patterns) {
    const typeS& wanted = types.get(type);
    const messageC& ids = patterns["item_id"];
    // The index by ID serves only exact IDs of items. A star, or a type that is no Item, means
    // going through the objects by type.
    const bool byId = wanted.isA("Item") && ids.is<std::string>() && ids.text().find('*') == std::string::npos;
    objectSetS candidates;
    if (byId) {
        for (const std::string& id : split(ids.text(), ';')) {
            for (auto [item, end] = byItemId_.equal_range(id); item != end; ++item) {
                if (item->second->isA(type)) candidates.insert(item->second);
            }
        }
    } else {
        for (const auto& [ofType, objects] : byType_) {
            if (ofType->isA(type)) candidates.insert(objects.begin(), objects.end());
        }
    }

    objectsS found(candidates.begin(), candidates.end());
    for (const messageC::fieldS& criterion : patterns.record()) {
        const propertyS& property = wanted.property(criterion.name);
        if (byId && criterion.name == "item_id") continue;
        const textsS alternatives = criterion.value.is<std::string>() ? split(criterion.value.text(), ';')
                                                                      : storedForm(property, criterion.value);
        // An object stays if one of its texts matches one alternative: "bolt*;nut" keeps "bolt M8"
        // and "nut" but drops "nut M8". One without a value is dropped even for "*". The criteria
        // narrow the list in turn, so all must hold. The alternatives come first in the call
        // because `matches` takes the pattern first.
        std::erase_if(found, [&](const objectS* object) {
            const textsS texts = values(*object, criterion.name);
            return std::find_first_of(alternatives.begin(), alternatives.end(), texts.begin(), texts.end(), matches) ==
                   alternatives.end();
        });
    }
    return found;
}

// A stored value hides a derived one. For a relation's name the type must be exactly that one;
// relations of a subtype do not count.
textsS databaseC::values(const objectS& object, const std::string& name) {
    if (const auto stored = object.values.find(name); stored != object.values.end()) return stored->second;
    if (deriveFunction* derive = derivation(object, name)) return derive(*this, object);
    textsS related;
    if (!isRelation(name)) return related;
    for (const objectS* relation : object.referrersBy("primary_object")) {
        if (relation->type->name == name) related.push_back(text(*relation, "secondary_object"));
    }
    return related;
}

std::string databaseC::text(const objectS& object, const std::string& name) {
    textsS texts = values(object, name);
    return texts.empty() ? std::string() : std::move(texts.front());
}

objectsS databaseC::targets(const objectS& object, const std::string& name) {
    objectsS objects;
    for (const std::string& uid : values(object, name)) {
        if (objectS* found = find(uid)) objects.push_back(found);
    }
    return objects;
}

objectS* databaseC::target(const objectS& object, const std::string& name) { return find(text(object, name)); }

bool databaseC::isDerived(const objectS& object, const std::string& name) const { return derivation(object, name); }

bool databaseC::isRelation(const std::string& name) const {
    const typeS* type = types.find(name);
    return type && type->isA("ImanRelation");
}

void databaseC::set(objectS& object, const std::string& name, const messageC& value) {
    const propertyS& property = object.type->property(name);
    const textsS texts = storedForm(property, value);
    // All references are checked before the first change, so a missing one leaves the object as it
    // was.
    for (const std::string& uid : texts) {
        if (property.type == propertyS::Object && !find(uid))
            throw refusalS{refusalE::noSuchObject, "There is no object '" + uid + "' for " + name + "."};
    }
    // An empty value is normally erased, but for a derived property the empty list itself is
    // stored. Otherwise the derivation would bring the old texts back.
    if (!isRelation(name)) return store(object, name, texts.empty() && !isDerived(object, name) ? nullptr : &texts);

    // Walks a copy, because clearing primary_object takes the relation out of the very set that is
    // being read.
    for (objectS* relation : objectSetS(object.referrersBy("primary_object"))) {
        if (relation->type->name != name) continue;
        for (const char* side : {"primary_object", "secondary_object"}) store(*relation, side, nullptr);
        untied_.push_back(relation->uid);
    }
    for (const std::string& uid : texts) relate(object, name, *find(uid));
}

void databaseC::setAll(objectS& object, const messageC& properties) {
    for (const auto& [name, value] : properties.record()) set(object, name, value);
}

// Starts from what `values` gives, so the first append to a derived property stores the derived
// texts too, and from then on they no longer follow from others. Unlike `set`, it does not check
// that a reference leads anywhere.
void databaseC::append(objectS& object, const std::string& name, const std::string& value) {
    textsS texts = values(object, name);
    texts.push_back(value);
    store(object, name, &texts);
}

void databaseC::store(objectS& object, const std::string& name, const textsS* texts) {
    // The old value has to be unlinked before it is taken out, since `link` works from what is
    // stored.
    link(object, name, false);
    auto before = object.values.extract(name);
    if (texts) object.values.emplace(name, *texts);
    link(object, name, true);
    if (!undo_) return;
    undo_->push_back(
        [this, uid = object.uid, name, old = before ? std::optional(std::move(before.mapped())) : std::nullopt] {
            // `attempt` clears `undo_` before it plays this, so the call adds no step of its own.
            if (objectS* changed = find(uid)) store(*changed, name, old ? &*old : nullptr);
        });
}

void databaseC::link(objectS& object, const std::string& name, bool linked) {
    const auto stored = object.values.find(name);
    // What belongs to a session is left out of these indexes, so its references are unknown at the
    // other end.
    if (stored == object.values.end() || object.session != 0) return;
    if (name == "item_id" && object.isA("Item")) {
        const auto [first, end] = byItemId_.equal_range(stored->second.front());
        // Items with the same ID have entries of their own, so the one to erase is found by its
        // pointer.
        if (linked)
            byItemId_.emplace(stored->second.front(), &object);
        else
            byItemId_.erase(std::find_if(first, end, [&](const auto& entry) { return entry.second == &object; }));
    }
    if (object.type->property(name).type != propertyS::Object) return;
    for (const std::string& uid : stored->second) {
        objectS* other = find(uid);
        if (other && linked) other->referrers[name].insert(&object);
        if (other && !linked) other->referrers[name].erase(&object);
    }
}

objectS* databaseC::relation(const objectS& primary, const std::string& type, const objectS& secondary) {
    for (objectS* relation : secondary.referrersBy("secondary_object")) {
        if (relation->type->name == type && text(*relation, "primary_object") == primary.uid) return relation;
    }
    return nullptr;
}

// Makes a new relation even if the same two objects are already tied by one; `relation` tells
// whether they are.
objectS& databaseC::relate(objectS& primary, const std::string& type, objectS& secondary) {
    objectS& relation = create(types.get(type, "ImanRelation"));
    setAll(relation, {{"primary_object", primary.uid}, {"secondary_object", secondary.uid}});
    return relation;
}

void databaseC::attempt(const std::function<void()>& change) {
    std::vector<std::function<void()>> steps;
    auto* const outer = std::exchange(undo_, &steps);
    try {
        change();
    } catch (...) {
        undo_ = nullptr;
        // Latest first, so that a name changed from A to B to C goes back to B and then to A, and
        // a new object loses its values before it is removed.
        std::for_each(steps.rbegin(), steps.rend(), [](const auto& step) { step(); });
        undo_ = outer;
        throw;
    }
    undo_ = outer;
    if (outer) {
        // The outer attempt may still be refused and must then take back the inner changes too.
        std::move(steps.begin(), steps.end(), std::back_inserter(*outer));
        return;
    }
    // Reached only by the outermost attempt. A relation that an inner refusal tied again has its
    // primary_object back and is kept.
    for (const std::string& uid : std::exchange(untied_, {})) {
        if (objectS* relation = find(uid); relation && !relation->values.contains("primary_object")) remove(*relation);
    }
}

textsS uidsOf(const objectsS& objects) {
    textsS uids;
    for (const objectS* object : objects) uids.push_back(object->uid);
    return uids;
}

} // namespace Teamcenter
