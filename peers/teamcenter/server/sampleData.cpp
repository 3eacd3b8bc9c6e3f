#include "peers/teamcenter/server/creation.h"
#include "peers/teamcenter/server/server.h"

namespace Teamcenter {
namespace {

messageC addObject(serverS& server, const char* type, const messageC& properties) {
    return runCommand(server, "addObject", {{"type", type}, {"properties", properties}});
}

void addSettings(serverS& server) {
    const auto prefer = [&](const char* scope, const char* name, const textsS& values) {
        runCommand(server, "setPreference", {{"scope", scope}, {"name", name}, {"values", listOf(values)}});
    };
    const auto addQuery = [&](const char* name, const char* type, const char* entry, const char* attribute) {
        addObject(
            server, "ImanQuery",
            {{"query_name", name}, {"query_class", type}, {"query_entries", entry}, {"query_attributes", attribute}});
    };
    runCommand(server, "addServer", {{"host", "http://teamcenter.example/tc"}});
    runCommand(
        server, "addSignOn",
        {{"url", "https://sso.example/login"}, {"appId", "Teamcenter"}, {"user", "alice"}, {"token", "alice-token"}});
    runCommand(server, "setLanguages",
               {{"context", "localizationLanguages"}, {"codes", listOf({"en_US", "de_DE", "fr_FR"})}});
    prefer("site", "SiteName", {"Example"});
    prefer("site", "ExportFormats", {"STEP", "JT", "PDF"});
    prefer("user", "Units", {"mm"});
    addQuery("__TVX_GET_ITEM", "Item", "ItemId_EQUAL", "item_id");
    addQuery("__TVX_GET_USER", "User", "UserId_EQUAL", "user_id");
    addQuery("__TVX_GET_GROUP", "Group", "GroupName_EQUAL", "name");
    addQuery("Projects", "TC_Project", "Name", "project_name");
    addObject(server, "POM_imc", {{"name", "Example"}});
    addObject(server, "ImanVolume", {{"volume_name", "volume"}});
    addObject(server, "TC_Project", {{"project_id", "Apollo"}, {"project_name", "Apollo"}});
    addObject(server, "EPMTaskTemplate", {{"template_name", "Review"}});
}

void addParts(serverS& server, const objectS& owner) {
    databaseC& database = server.site.database;
    const auto addItem = [&](const char* id, const char* name, const textsS& revisions) {
        return runCommand(server, "addItem", {{"id", id}, {"name", name}, {"revisions", listOf(revisions)}}).text();
    };
    const std::string bolt = addItem("000100", "Bolt", {"A", "B"});
    const std::string nut = addItem("000200", "Nut", {"A"});
    const std::string fastener = addItem("000300", "Fastener", {"A"});
    runCommand(server, "addStructure", {{"parent", fastener}, {"children", listOf({bolt, nut, nut})}});

    const messageC file = runCommand(server, "addObject",
                                     {{"type", "ImanFile"},
                                      {"content", "M8 x 40\n"},
                                      {"properties", {{"original_file_name", "notes.txt"}, {"is_text", true}}}});
    database.set(*findRevision(database, database.get(bolt)), "IMAN_specification",
                 addObject(server, "Text", {{"object_name", "Bolt notes"}, {"ref_list", file}, {"ref_names", "Text"}}));
    database.set(*database.target(owner, "home_folder"), "contents",
                 addObject(server, "Folder", {{"object_name", "Parts"}, {"contents", listOf({bolt, nut, fastener})}}));

    for (objectS* object : database.search("WorkspaceObject")) {
        if (!object->values.contains("owning_user"))
            database.setAll(*object,
                            {{"owning_user", owner.uid}, {"owning_group", database.text(owner, "default_group")}});
    }
}

} // namespace

void addSampleData(serverS& server) {
    const auto addUser = [&](const char* id, const char* password, const char* group, const char* role) {
        return runCommand(server, "addUser", {{"id", id}, {"password", password}, {"group", group}, {"role", role}});
    };
    addSettings(server);
    const messageC alice = addUser("alice", "wonderland", "Engineering", "Designer");
    addUser("alice", "wonderland", "Quality", "Reviewer");
    addUser("bob", "builder", "Quality", "Reviewer");
    addParts(server, server.site.database.get(alice));
}

} // namespace Teamcenter
