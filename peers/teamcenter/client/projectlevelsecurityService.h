// The Projectlevelsecurity service puts objects into projects and takes them out.
#pragma once

#include "peers/teamcenter/client/service.h"

namespace Teamcenter::Services::Core {

struct ProjectInput {
    std::vector<AutoPtr<Model::TC_Project>> projects{};
    ModelObjects objectsToAssign{};
    ModelObjects objectsToRemove{};
    TC_FIELDS(projects, objectsToAssign, objectsToRemove)
};

class ProjectlevelsecurityService : public ServiceOf<ProjectlevelsecurityService> {
public:
    ServiceData assignOrRemoveObjects(const std::vector<ProjectInput>& inputs);
};

} // namespace Teamcenter::Services::Core
