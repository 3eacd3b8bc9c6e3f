// What the services have in common: a connection owns one of each, and most operations answer an output together with
// service data. An input that the server refuses gives a partial error and no entry in the output.
#pragma once

#include "peers/teamcenter/client/connection.h"
#include "peers/teamcenter/client/model.h"

#include <typeinfo>

namespace Teamcenter::Soa::Client {

class Service {
protected:
    // Throws a RuntimeException without a connection.
    static std::shared_ptr<Service>& slotOf(Connection* connection, const std::type_info& service);
    void attach(Connection& connection) { channel_ = connection.channel_.get(); }

    Channel* channel_ = nullptr;
};

template<class Derived>
class ServiceOf : public Service {
public:
    // Lives as long as the connection.
    static Derived* getService(Connection* connection) {
        std::shared_ptr<Service>& slot = slotOf(connection, typeid(Derived));
        if (!slot) {
            const auto service = std::make_shared<Derived>();
            service->attach(*connection);
            slot = service;
        }
        return static_cast<Derived*>(slot.get());
    }
};

} // namespace Teamcenter::Soa::Client

namespace Teamcenter::Services {

namespace Model = Soa::Client::Model;
using Soa::Client::ModelObject;
using Soa::Client::ModelObjects;
using Soa::Client::ServiceData;
using Soa::Client::ServiceOf;
using Soa::Common::AutoPtr;
using Soa::Common::DateTime;

using Texts = std::vector<std::string>;

template<class Output>
struct Response {
    Output output{};
    ServiceData serviceData{};
    TC_FIELDS(output, serviceData)
};

struct NameValue {
    std::string name{};
    std::string value{};
    TC_FIELDS(name, value)
};

struct NameValues {
    std::string name{};
    Texts values{};
    TC_FIELDS(name, values)
};

} // namespace Teamcenter::Services
