// Loading objects, and reading and writing their properties and translations.
#include "peers/teamcenter/server/structures.h"

#include <algorithm>

namespace Teamcenter {
namespace {

messageC load(callC& call) {
    call.each(call.in["uids"], [&](const messageC& uid) {
        call.plain.push_back(call.database.get(uid).uid);
        return messageC();
    });
    return {};
}

// It is the client that forgets.
messageC unload(callC&) { return {}; }

messageC getProperties(callC& call) {
    for (const messageC& name : call.in["names"].list()) call.wanted.push_back(name.text());
    const bool wantsLines = std::count(call.wanted.begin(), call.wanted.end(), "bl_all_child_lines") != 0;
    return call.each(call.in["objects"], [&](const messageC& uid) {
        objectS& object = call.database.get(uid);
        if (wantsLines && object.isA("BOMLine")) expandLine(call, object);
        call.plain.push_back(object.uid);
        return messageC();
    });
}

messageC setProperties(callC& call) {
    return call.each(call.in["objects"], [&](const messageC& uid) {
        objectS& object = call.database.get(uid);
        call.touch(object);
        for (const auto& [name, values] : call.in["values"].record()) call.write(object, name, values);
        return messageC();
    });
}

messageC changeOwnership(callC& call) {
    return call.each(call.in["inputs"], [&](const messageC& input) {
        objectS& object = call.database.get(input["object"], "WorkspaceObject");
        call.database.set(object, "owning_user", call.database.get(input["user"], "User").uid);
        call.database.set(object, "owning_group", call.database.get(input["group"], "Group").uid);
        call.touch(object);
        return messageC();
    });
}

messageC assignOrRemoveObjects(callC& call) {
    return call.each(call.in["inputs"], [&](const messageC& input) {
        const auto change = [&](const messageC& uid, bool assigned) {
            objectS& object = call.database.get(uid, "WorkspaceObject");
            textsS projects = uidsOf(call.database.targets(object, "project_list"));
            for (const messageC& project : input["projects"].list()) {
                std::erase(projects, call.database.get(project, "TC_Project").uid);
                if (assigned) projects.push_back(project.text());
            }
            call.database.set(object, "project_list", listOf(projects));
            call.updated.push_back(object.uid);
        };
        for (const messageC& uid : input["objectsToAssign"].list()) change(uid, true);
        for (const messageC& uid : input["objectsToRemove"].list()) change(uid, false);
        return messageC();
    });
}

std::pair<std::string, std::string> translationKey(callC& call, const objectS& object, const messageC& name,
                                                   const messageC& locale) {
    for (const messageC& code : call.site.settings.languagesByContext["localizationLanguages"].list()) {
        if (code.text() == locale.text()) return {object.type->property(name.text()).name, locale.text()};
    }
    throw refusalS{refusalE::badValue, "There is no locale '" + locale.text() + "'.", object.uid};
}

messageC getLocalizedProperties(callC& call) {
    return call.each(call.in["inputs"], [&](const messageC& input) {
        const objectS& object = call.database.get(input["object"]);
        messageC output{{"object", object.uid}};
        for (const messageC& property : input["properties"].list()) {
            for (const messageC& locale : property["locales"].list()) {
                const auto found = object.translations.find(translationKey(call, object, property["name"], locale));
                if (found != object.translations.end()) output.field("values").append(found->second);
            }
        }
        return output;
    });
}

messageC setLocalizedProperties(callC& call) {
    objectS& object = call.database.get(call.in["input"]["object"]);
    auto translations = object.translations;
    for (const messageC& value : call.in["input"]["values"].list())
        translations[translationKey(call, object, value["name"], value["locale"])] = value;
    object.translations = std::move(translations);
    call.updated.push_back(object.uid);
    return {};
}

constexpr operationS operations[] = {
    {"load", load},
    {"unload", unload},
    {"getProperties", getProperties},
    {"setProperties", setProperties},
    {"changeOwnership", changeOwnership},
    {"assignOrRemoveObjects", assignOrRemoveObjects},
    {"getLocalizedProperties", getLocalizedProperties},
    {"setLocalizedProperties", setLocalizedProperties},
};

} // namespace

constinit const std::span<const operationS> propertyOperations = operations;

} // namespace Teamcenter
