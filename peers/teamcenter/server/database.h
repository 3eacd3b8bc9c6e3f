// The server's objects. Every reference is known at both ends, so that what follows from others (a folder's contents,
// an item's revisions) is never stored twice, and no request has to look through all objects.
#pragma once

#include "peers/teamcenter/server/types.h"
#include "peers/teamcenter/server/volume.h"

#include <functional>

namespace Teamcenter {

struct objectS;
using objectsS = std::vector<objectS*>;

struct olderS {
    bool operator()(const objectS* first, const objectS* second) const;
};
using objectSetS = std::set<objectS*, olderS>;

struct objectS {
    bool isA(std::string_view kind) const { return type->isA(kind); }
    // Those whose stored property of that name holds this object.
    const objectSetS& referrersBy(const std::string& property) const;

    std::string uid;
    const typeS* type;
    // The session with which a BOM line ends, or 0. Such an object keeps no other from being deleted.
    int64_t session = 0;
    bool inaccessible = false;
    // The name of a file's bytes in the volume.
    std::string content{};
    std::map<std::string, textsS> values{};
    std::map<std::string, objectSetS> referrers{};
    // By property and locale.
    std::map<std::pair<std::string, std::string>, messageC> translations{};
};

class databaseC {
public:
    void reset();

    objectS& create(const typeS& type, int64_t session = 0);
    // What refers to it is left with an empty reference.
    void remove(objectS& object);
    objectS* find(const std::string& uid);
    // Refuses what is missing, inaccessible or not of the wanted kind.
    objectS& get(const messageC& uid, std::string_view kind = {});
    objectS* itemWithId(const std::string& id) const;
    const std::map<std::string, objectS>& all() const { return objects_; }
    // The objects of a type and its subtypes that match a pattern under each property's name, oldest first.
    objectsS search(const std::string& type, const messageC& patterns = {});

    textsS values(const objectS& object, const std::string& name);
    // The first value, or the empty text.
    std::string text(const objectS& object, const std::string& name);
    // Without the references that lead nowhere.
    objectsS targets(const objectS& object, const std::string& name);
    objectS* target(const objectS& object, const std::string& name);
    // True for a property that follows from others.
    bool isDerived(const objectS& object, const std::string& name) const;

    void set(objectS& object, const std::string& name, const messageC& value);
    void setAll(objectS& object, const messageC& properties);
    void append(objectS& object, const std::string& name, const std::string& value);

    objectS* relation(const objectS& primary, const std::string& type, const objectS& secondary);
    objectS& relate(objectS& primary, const std::string& type, objectS& secondary);

    // A refusal takes back what `change` created and set. Removals are for good, so they come last.
    void attempt(const std::function<void()>& change);

    typesC types;
    volumeC volume;

private:
    bool isRelation(const std::string& name) const;
    // Null leaves no value stored.
    void store(objectS& object, const std::string& name, const textsS* texts);
    void link(objectS& object, const std::string& name, bool linked);

    std::map<std::string, objectS> objects_;
    std::map<const typeS*, objectSetS> byType_;
    std::multimap<std::string, objectS*> byItemId_;
    std::vector<std::function<void()>>* undo_ = nullptr;
    // Relations that `set` has replaced. They are removed when no refusal can tie them again.
    textsS untied_;
    uint64_t created_ = 0;
};

textsS uidsOf(const objectsS& objects);

} // namespace Teamcenter
