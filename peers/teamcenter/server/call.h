// One request while the server carries it out: its arguments, its session and the service data that it gathers.
// The operations are functions of a call that give the output; each file of them ends with their table.
#pragma once

#include "peers/teamcenter/server/site.h"

#include <span>

namespace Teamcenter {

// Thrown where the whole request fails; `kind` is that of the fault which plays the same.
struct failureS {
    std::string kind;
    std::string text;
};

class callC {
public:
    callC(siteS& site, const messageC& arguments) : site(site), database(site.database), in(arguments) {}

    // A refusal leaves nothing of `change` and becomes a partial error, of `uid` unless it names another object.
    void attempt(const std::function<void()>& change, const std::string& uid = {});
    // Attempts each input on its own, and lists the results that are not nothing.
    messageC each(const messageC& inputs, const std::function<messageC(const messageC&)>& change);
    void addError(const std::string& uid, int64_t code, int64_t level, const std::string& text);

    // A workspace object belongs to the session's user and group.
    objectS& create(const std::string& type, std::string_view kind, const messageC& properties = {});
    // Gives the relation, which may have been there. An empty type means a folder's contents.
    objectS& relate(objectS& primary, const std::string& type, objectS& secondary);
    // As a user may, which is not for what follows from others.
    void write(objectS& object, const std::string& name, const messageC& value);
    // `attributes` is a list of {name, values}. What an item or a revision lacks goes to its master form.
    void writeAttributes(objectS& object, const messageC& attributes);
    void touch(objectS& object);
    // The session's "user", "group" or "role".
    std::string own(const std::string& what);

    messageC serviceData();
    // The objects that `answer` names, and those that these refer to, with the properties that come loaded.
    messageC describeObjects(const messageC& answer);

    siteS& site;
    databaseC& database;
    const messageC& in;
    sessionS* session = nullptr;
    textsS created, updated, plain, deleted;
    // Loaded of the plain objects besides those of the policy.
    textsS wanted;

private:
    textsS loadedNames(const objectS& object, bool isPlain) const;

    messageC::listS errors_;
};

struct operationS {
    enum class needsE { session, host, nothing };

    std::string_view name;
    messageC (*run)(callC& call);
    needsE needs = needsE::session;
};

extern const std::span<const operationS> sessionOperations, propertyOperations, queryOperations, creationOperations,
    relationOperations, fileOperations, workflowOperations, partOperations, structureOperations;

// The text, or `otherwise` in the place of an empty one.
std::string textOr(const messageC& text, const std::string& otherwise);

} // namespace Teamcenter
