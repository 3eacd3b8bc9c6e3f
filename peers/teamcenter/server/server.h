// The stand-in Teamcenter server as a whole. It serves one request at a time.
#pragma once

#include "peers/teamcenter/server/faults.h"

namespace Teamcenter {

struct serverS {
    siteS site;
    faultsC faults;
};

// Refuses an unknown name.
const operationS& operationNamed(const std::string& name);
// One of control.h.
messageC runCommand(serverS& server, const std::string& name, const messageC& argument = {});
// What control.h lists for the state after a reset.
void addSampleData(serverS& server);

} // namespace Teamcenter
