// Logging in and out, and what a session asks about itself and the site.
#include "peers/teamcenter/server/call.h"

#include <algorithm>
#include <utility>

namespace Teamcenter {
namespace {

using needsE = operationS::needsE;

bool isNamed(databaseC& database, const objectS& member, const std::string& what, const messageC& name) {
    const objectS* object = database.target(member, what);
    return name.text().empty() || (object && database.text(*object, "object_name") == name.text());
}

const objectS* findMember(callC& call) {
    for (const objectS* member : call.database.search("GroupMember")) {
        const auto fits = [&](const char* what) { return isNamed(call.database, *member, what, call.in[what]); };
        if (fits("user") && fits("group") && fits("role")) return member;
    }
    return nullptr;
}

// A connection that logs in again keeps its session, and with it the policy.
messageC openSession(callC& call, bool proven) {
    if (!proven) throw failureS{"credentials", "The user or the password is wrong."};
    const objectS* member = findMember(call);
    if (!member) throw failureS{"credentials", "The user is not in this group with this role."};
    if (!call.session) {
        const int64_t id = ++call.site.lastSession;
        call.session = &call.site.sessions.emplace(id, sessionS{id}).first->second;
    }
    call.session->member = member->uid;
    call.session->discriminator = call.in["discriminator"].text();
    return call.own("user");
}

messageC login(callC& call) {
    const auto& passwords = call.site.settings.passwordByUser;
    const auto known = passwords.find(call.in["user"].text());
    return openSession(call, known != passwords.end() && known->second == call.in["password"].text());
}

const messageC* findSignOn(callC& call, const char* first, const char* second) {
    const messageC::listS& signOns = call.site.settings.signOns;
    const auto found = std::find_if(signOns.rbegin(), signOns.rend(), [&](const messageC& signOn) {
        return signOn[first].text() == call.in[first].text() && signOn[second].text() == call.in[second].text();
    });
    return found != signOns.rend() ? &*found : nullptr;
}

messageC loginSSO(callC& call) { return openSession(call, findSignOn(call, "user", "token")); }

messageC signOn(callC& call) {
    if (const messageC* known = findSignOn(call, "url", "appId")) return *known;
    throw failureS{"runtime", "No sign-on server knows this application."};
}

messageC logout(callC& call) {
    if (!call.session) return {};
    for (const std::string& uid : call.session->bomLines) {
        if (objectS* line = call.database.find(uid)) call.database.remove(*line);
    }
    call.site.sessions.erase(int64_t(std::exchange(call.session, nullptr)->id));
    return {};
}

// The server has no cache that could grow stale.
messageC refreshPomCache(callC&) { return {}; }

messageC installPolicy(callC& call) {
    call.session->policy.clear();
    for (const messageC& type : call.in["policy"]["types"].list()) {
        for (const messageC& name : type["properties"].list())
            call.session->policy[type["name"].text()].push_back(name.text());
    }
    return "policy" + std::to_string(call.session->id);
}

messageC getPreferences(callC& call) {
    messageC found;
    for (const messageC& name : call.in["names"].list()) {
        const messageC& values = call.site.settings.preferences[call.in["scope"].text()][name.text()];
        if (!values.isNothing()) found.field(name.text()) = values;
    }
    return {{"preferences", found}};
}

messageC availableServices(callC&) {
    return listOf({"Core-Session", "Core-Datamanagement", "Core-Filemanagement", "Core-Projectlevelsecurity",
                   "Core-Languageinformation", "Query-Savedquery", "Query-Finder", "Workflow-Workflow",
                   "Cad-Datamanagement", "Cad-Structuremanagement"});
}

messageC sessionInfo(callC& call) {
    const auto first = [&](const char* type) {
        const objectsS objects = call.database.search(type);
        return objects.empty() ? messageC() : objects.front()->uid;
    };
    messageC info{{"user", call.own("user")}, {"group", call.own("group")},       {"role", call.own("role")},
                  {"site", first("POM_imc")}, {"tcVolume", first("ImanVolume")},  {"serverVersion", "11.2"},
                  {"moduleNumber", 1},        {"isSubscriptionMgrEnabled", true}, {"transientVolRootDir", "transient"}};
    info.field("textInfos").append({{"first", "en_US"}, {"second", "locale"}});
    const std::string& encoding = call.site.settings.encodingByHost.at(call.session->connection["host"].text());
    if (!encoding.empty()) info.field("extraInfo").field("TcServerEncoding") = encoding;
    return info;
}

messageC setUserSessionState(callC& call) {
    for (const messageC& pair : call.in["pairs"].list()) call.session->state.field(pair["name"].text()) = pair["value"];
    return {};
}

messageC groupMembership(callC& call) {
    return listOf(uidsOf(call.database.search("GroupMember", {{"user", call.own("user")}})));
}

messageC sessionGroupMember(callC& call) { return call.session->member; }

messageC getLanguages(callC& call) {
    return call.each(call.site.settings.languagesByContext[call.in["context"].text()], [](const messageC& code) {
        return messageC{{"code", code}, {"name", "Language " + code.text()}};
    });
}

constexpr operationS operations[] = {
    {"login", login, needsE::host},       {"loginSSO", loginSSO, needsE::host},
    {"signOn", signOn, needsE::nothing},  {"logout", logout, needsE::host},
    {"refreshPomCache", refreshPomCache}, {"installPolicy", installPolicy},
    {"getPreferences", getPreferences},   {"availableServices", availableServices},
    {"sessionInfo", sessionInfo},         {"setUserSessionState", setUserSessionState},
    {"groupMembership", groupMembership}, {"sessionGroupMember", sessionGroupMember},
    {"getLanguages", getLanguages},
};

} // namespace

constinit const std::span<const operationS> sessionOperations = operations;

} // namespace Teamcenter
