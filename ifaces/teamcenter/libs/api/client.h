// The classes of the Teamcenter client that the whole interface speaks of, under their short names.
#pragma once

#include "peers/teamcenter/client/connection.h"
#include "peers/teamcenter/client/model.h"

namespace tcModel = Teamcenter::Soa::Client::Model;
namespace tcExceptions = Teamcenter::Schemas::Soa::_2006_03::Exceptions;

using Teamcenter::Soa::Client::Connection;
using Teamcenter::Soa::Client::ErrorStack;
using Teamcenter::Soa::Client::ModelObject;
using Teamcenter::Soa::Client::Property;
using Teamcenter::Soa::Client::ServiceData;
using Teamcenter::Soa::Common::AutoPtr;

using modelObjectC = AutoPtr<ModelObject>;
using modelObjectsC = std::vector<modelObjectC>;
