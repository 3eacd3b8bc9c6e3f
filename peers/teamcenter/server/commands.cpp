// The commands of control.h. They run as a call without a session, to which nothing is inaccessible.
#include "peers/teamcenter/server/creation.h"
#include "peers/teamcenter/server/server.h"
#include "peers/teamcenter/server/structures.h"

#include <algorithm>

namespace Teamcenter {
namespace {

messageC reset(serverS& server, callC&) {
    siteS& site = server.site;
    site.database.reset();
    site.settings = {};
    site.sessions.clear();
    site.writeTickets.clear();
    // The counter goes back before the sample data is added, so a number drawn there starts again
    // at 001001.
    site.lastItemId = 0;
    server.faults = {};
    addSampleData(server);
    return {};
}

messageC addServer(serverS& server, callC& call) {
    const messageC& encoding = call.in["encoding"];
    server.site.settings.encodingByHost[call.in["host"].text()] = encoding.isNothing() ? "UTF-8" : encoding.text();
    return {};
}

// Compares the text of `key` on each object of the type and gives the first match; a new object
// gets nothing but that key from here.
objectS& foundOrNew(callC& call, const char* type, const char* key, const messageC& name) {
    for (objectS* object : call.database.search(type)) {
        if (call.database.text(*object, key) == name.text()) return *object;
    }
    return call.create(type, {}, {{key, name}});
}

messageC addUser(serverS& server, callC& call) {
    databaseC& database = call.database;
    const messageC& id = call.in["id"];
    objectS& user = foundOrNew(call, "User", "user_id", id);
    const auto optional = [&](const char* type, const char* key, const messageC& name) {
        // An argument left out gives an empty UID, and no object is made for it.
        return name.isNothing() ? "" : foundOrNew(call, type, key, name).uid;
    };
    const std::string group = optional("Group", "name", call.in["group"]);
    const std::string role = optional("Role", "role_name", call.in["role"]);
    // The home folder marks a user that is already set up. Adding the same id with group Design
    // and then with group Test makes a second membership, but the default group stays Design.
    if (!user.values.contains("home_folder")) {
        const objectS& home =
            call.create("Folder", {}, {{"object_name", "Home"}, {"owning_user", user.uid}, {"owning_group", group}});
        database.setAll(user, {{"user_name", id}, {"default_group", group}, {"home_folder", home.uid}});
    }
    // Parts left out keep their slashes: the id ann alone gives //ann.
    const std::string name = call.in["group"].text() + '/' + call.in["role"].text() + '/' + id.text();
    call.create("GroupMember", {}, {{"user", user.uid}, {"group", group}, {"role", role}, {"object_name", name}});
    // Without a password the one from an earlier call stays.
    if (!call.in["password"].isNothing()) server.site.settings.passwordByUser[id.text()] = call.in["password"].text();
    return user.uid;
}

messageC addSignOn(serverS& server, callC& call) {
    server.site.settings.signOns.push_back(call.in);
    return {};
}

messageC setPreference(serverS& server, callC& call) {
    // Replaces the whole list of that name; values from an earlier call are not merged in.
    server.site.settings.preferences.field(call.in["scope"].text()).field(call.in["name"].text()) =
        call.in["values"].list();
    return {};
}

messageC setLanguages(serverS& server, callC& call) {
    server.site.settings.languagesByContext.field(call.in["context"].text()) = call.in["codes"];
    return {};
}

messageC addType(serverS&, callC& call) {
    call.database.types.add(call.in["name"].text(), call.in["parent"].text(), call.in["properties"]);
    return {};
}

messageC describeType(serverS&, callC& call) { return call.database.types.get(call.in.text()).describe(); }

objectS& existing(callC& call, const messageC& uid) {
    objectS* object = call.database.find(uid.text());
    return object ? *object : call.database.get(uid);
}

messageC fill(callC& call, objectS& object) {
    call.database.setAll(object, call.in["properties"]);
    // Left out, the flag keeps its value, so a change of properties does not make an object
    // accessible again.
    if (call.in["inaccessible"].is<bool>()) object.inaccessible = call.in["inaccessible"].flag();
    // A file without content gets some even if the argument has none, so a new one is stored as an
    // empty text. Later, content is replaced only where the argument gives it.
    if (object.isA("ImanFile") && (object.content.empty() || !call.in["content"].isNothing())) {
        // The old content goes first, as its name is lost once the next line overwrites it.
        if (!object.content.empty()) call.database.volume.remove(object.content);
        object.content = call.database.volume.store(call.in["content"].text());
    }
    return object.uid;
}

messageC addObject(serverS&, callC& call) { return fill(call, call.create(call.in["type"].text(), {})); }

messageC changeObject(serverS&, callC& call) { return fill(call, existing(call, call.in["uid"])); }

messageC removeObject(serverS&, callC& call) {
    call.database.remove(existing(call, call.in));
    return {};
}

messageC addItem(serverS&, callC& call) {
    objectS& item = makeItem(call, call.in["type"].text(), call.in["id"].text(), call.in["name"].text(), {});
    // Left out, `revisions` means one revision with the first letter, A. An empty list means an
    // item with no revision, since neither line then makes one.
    if (call.in["revisions"].isNothing()) makeRevision(call, item, {});
    for (const messageC& id : call.in["revisions"].list()) makeRevision(call, item, id.text());
    return item.uid;
}

messageC addStructure(serverS&, callC& call) {
    // `writeStructure` takes the parent and a list of {child} records, so each plain child is
    // wrapped. The parent is the whole argument, which carries `precise` along.
    messageC input{{"parent", call.in}};
    for (const messageC& child : call.in["children"].list()) input.field("children").append({{"child", child}});
    messageC::recordS outputs;
    return writeStructure(call, input, {}, outputs).uid;
}

messageC object(serverS&, callC& call) {
    const objectS* found = call.database.find(call.in.text());
    // An unknown UID gives nothing instead of a refusal, so a caller can test whether an object is
    // still there.
    if (!found) return {};
    messageC fields{{"uid", found->uid}, {"type", found->type->name}};
    if (!found->content.empty()) fields.field("content") = call.database.volume.read(found->content);
    for (const auto& [name, property] : found->type->properties)
        fields.field(name) = plainForm(property, call.database.values(*found, name));
    return fields;
}

messageC find(serverS&, callC& call) {
    return listOf(uidsOf(call.database.search(call.in["type"].text(), call.in["properties"])));
}

// Writes texts in quotes and integers bare, so that '1' and 1 differ. Field names are left out:
// {a: x, b: [1, 2]} adds 'x' 1 2.
void appendTexts(std::string& text, const messageC& message) {
    if (message.is<std::string>()) text += " '" + message.text() + "'";
    if (message.is<int64_t>()) text += ' ' + std::to_string(message.integer());
    for (const messageC& element : message.list()) appendTexts(text, element);
    for (const messageC::fieldS& field : message.record()) appendTexts(text, field.value);
}

// The bytes under a name in the volume never change, so the name stands for them.
messageC snapshot(serverS&, callC& call) {
    std::string text;
    for (const auto& [uid, object] : call.database.all()) {
        // Objects tied to a session are left out, so they do not make two snapshots differ.
        if (object.session != 0) continue;
        text += uid + ' ' + object.type->name + ' ' + object.content;
        for (const auto& [name, values] : object.values) appendTexts(text += "\n  " + name, listOf(values));
        for (const auto& [key, translation] : object.translations) appendTexts(text += "\n  translation", translation);
        text += '\n';
    }
    return text;
}

messageC sessions(serverS& server, callC& call) {
    messageC::listS open;
    for (const auto& [id, session] : server.site.sessions) {
        const objectS* member = call.database.find(session.member);
        // A session whose member is no longer found is left out of the list.
        if (!member) continue;
        // Starts from a copy of the connection, and the fields below are added to it or replace
        // its own.
        messageC& described = open.emplace_back(session.connection);
        for (const char* what : {"user", "group", "role"}) {
            if (const objectS* named = call.database.target(*member, what))
                described.field(what) = call.database.text(*named, "object_name");
        }
        described.field("discriminator") = session.discriminator;
        described.field("options") = session.connection["options"].record();
        described.field("state") = session.state.record();
    }
    return open;
}

// A misspelt name would count 0 for ever.
std::string operationOrAll(const messageC& name) {
    return name.isNothing() ? "" : std::string(operationNamed(name.text()).name);
}

messageC count(serverS& server, callC& call) { return server.faults.count(operationOrAll(call.in)); }
messageC request(serverS& server, callC& call) {
    return server.faults.latestRequest(std::string(operationNamed(call.in.text()).name));
}
messageC requests(serverS& server, callC& call) { return server.faults.requests(operationOrAll(call.in)); }

messageC fault(serverS& server, callC& call) {
    // The result is not used: the call is there to refuse an unknown name before the fault is
    // added.
    operationNamed(call.in["operation"].text());
    server.faults.add(call.in);
    return {};
}

messageC mend(serverS& server, callC&) {
    server.faults.mend();
    return {};
}

// `keys` lists the fields that a command takes, parted by spaces. A command without keys reads its
// argument as a whole, such as a UID, or not at all.
constexpr struct {
    std::string_view name;
    messageC (*run)(serverS&, callC&);
    const char* keys = "";
} commands[] = {
    {"reset", reset},
    {"addServer", addServer, "host encoding"},
    {"addUser", addUser, "id password group role"},
    {"addSignOn", addSignOn, "url appId user token"},
    {"setPreference", setPreference, "scope name values"},
    {"setLanguages", setLanguages, "context codes"},
    {"addType", addType, "name parent properties"},
    {"describeType", describeType},
    {"addObject", addObject, "type properties content inaccessible"},
    {"changeObject", changeObject, "uid properties content inaccessible"},
    {"removeObject", removeObject},
    {"addItem", addItem, "id name type revisions"},
    {"addStructure", addStructure, "parent children precise"},
    {"object", object},
    {"find", find, "type properties"},
    {"snapshot", snapshot},
    {"sessions", sessions},
    {"count", count},
    {"request", request},
    {"requests", requests},
    {"fault", fault, "operation kind call times text code level uid carriedOut field value"},
    {"mend", mend},
};

} // namespace

messageC runCommand(serverS& server, const std::string& name, const messageC& argument) {
    for (const auto& command : commands) {
        if (command.name != name) continue;
        const textsS keys = split(command.keys, ' ');
        // Only the outermost names are checked, not those inside nested records. An argument that
        // is a plain text has no fields and passes.
        for (const messageC::fieldS& field : argument.record()) {
            if (std::count(keys.begin(), keys.end(), field.name) == 0)
                throw refusalS{refusalE::badValue, name + " takes no '" + field.name + "'."};
        }
        callC call(server.site, argument);
        messageC result;
        // The whole command is one attempt of the database. It is called directly and not through
        // `callC::attempt`, so a refusal goes on to the caller and does not become a partial
        // error.
        call.database.attempt([&] { result = command.run(server, call); });
        return result;
    }
    throw refusalS{refusalE::badValue, "There is no command '" + name + "'."};
}

} // namespace Teamcenter
