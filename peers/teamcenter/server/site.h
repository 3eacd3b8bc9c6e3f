// All that the server holds: the database, and beside it who may log in where, and who has.
#pragma once

#include "peers/teamcenter/server/database.h"

namespace Teamcenter {

struct sessionS {
    int64_t id = 0;
    // The UID of the group member who is logged in; empty while the session is lost.
    std::string member{};
    std::string discriminator{};
    // As the client last described it.
    messageC connection{};
    messageC state{};
    // The names of the properties that come loaded, by type.
    std::map<std::string, textsS> policy{};
    textsS bomLines{};
};

struct settingsS {
    std::map<std::string, std::string> encodingByHost;
    std::map<std::string, std::string> passwordByUser;
    // Each {url, appId, user, token}.
    messageC::listS signOns;
    // Values by scope and name.
    messageC preferences;
    messageC languagesByContext;
};

struct siteS {
    databaseC database;
    settingsS settings;
    std::map<int64_t, sessionS> sessions;
    // True once the bytes are there. A ticket is also their name in the volume.
    std::map<std::string, bool> writeTickets;
    int64_t lastSession = 0;
    int32_t lastItemId = 0;
};

} // namespace Teamcenter
