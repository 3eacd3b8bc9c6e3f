// Product structure: the occurrences below a revision, and the BOM lines through which a session sees them.
#pragma once

#include "peers/teamcenter/server/call.h"

namespace Teamcenter {

// For a StructureInput. Adds a ChildOutput to `outputs` for each child, and gives the BOM view revision.
objectS& writeStructure(callC& call, const messageC& input, const messageC& preferences, messageC::recordS& outputs);
// Child lines are made when they are first asked for, so that a structure may be of any depth or contain itself.
void expandLine(callC& call, objectS& line);
// An empty date passes.
void refuseIfChangedSince(databaseC& database, const objectS& object, const messageC& date);

} // namespace Teamcenter
