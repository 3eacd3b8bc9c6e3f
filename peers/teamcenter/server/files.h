// Datasets and their files: named references, tickets, and the transfers into the volume and out of it.
#pragma once

#include "peers/teamcenter/server/call.h"

namespace Teamcenter {

struct namedReferenceS {
    std::string name;
    objectS* object;
};

std::vector<namedReferenceS> namedReferences(databaseC& database, const objectS& dataset);
// Does nothing when the dataset has this one already.
void addNamedReference(databaseC& database, objectS& dataset, const std::string& name, const objectS& object);

std::string readTicket(const objectS& file);
// The commit record for a list of FileInput, with a write ticket for each.
messageC issueTickets(callC& call, const objectS& dataset, bool createNewVersion, const messageC& files);

} // namespace Teamcenter
