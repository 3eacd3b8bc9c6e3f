// A fresh server, and a connection to it on which alice is logged in.
#pragma once

#include "peers/teamcenter/client/datamanagementService.h"
#include "peers/teamcenter/client/sessionService.h"
#include "peers/teamcenter/control.h"

#include <gmock/gmock.h>

using namespace Teamcenter;
using namespace Teamcenter::Services;
using namespace Teamcenter::Soa::Client;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

inline constexpr const char* sampleHost = "http://teamcenter.example/tc";

// Both callbacks of a connection, noting what they are called for.
class ownerC : public CredentialManager, public ExceptionHandler {
public:
    struct gaveUpS {};

    int getLoginType() override { return 0; }
    Credentials getCredentials(Exceptions::InvalidUserException) override { return ask("user"); }
    Credentials getCredentials(Exceptions::InvalidCredentialsException) override { return ask("credentials"); }
    void setUserPassword(const std::string&, const std::string&, const std::string&) override {}
    void setGroupRole(const std::string&, const std::string&) override {}

    void handleException(CanceledOperationException&) override { throw gaveUpS(); }
    void handleException(Exceptions::InternalServerException& exception) override {
        calls.push_back(exception.getMessage());
    }
    void handleSuccess() override { ++successes; }

    Texts calls;
    int successes = 0;

private:
    Credentials ask(const char* reason) {
        calls.emplace_back(reason);
        return {"alice", "wonderland"};
    }
};

class serverTestC : public testing::Test {
protected:
    serverTestC() {
        control("reset");
        session.login("alice", "wonderland", "", "", "");
    }

    static std::string uidOf(const char* type, const char* name) {
        return control("find", {{"type", type}, {"properties", {{"object_name", name}}}}).list().at(0).text();
    }
    template<class Class = ModelObject>
    AutoPtr<Class> load(const std::string& uid) {
        return std::dynamic_pointer_cast<Class>(data.load({uid}).plain.at(0));
    }
    Property& read(const AutoPtr<ModelObject>& object, const std::string& name) {
        return *data.getProperties({object}, {name}).plain.at(0)->getProperty(name);
    }
    static std::string snapshot() { return control("snapshot").text(); }
    static Texts errorsOf(const ServiceData& serviceData) {
        Texts messages;
        for (const ErrorStack& stack : serviceData.errors) {
            for (const ErrorValue& value : stack.values) messages.push_back(value.message);
        }
        return messages;
    }

    ownerC owner;
    Connection connection{sampleHost, &owner, Connection::Http, 0, false};
    Core::SessionService& session = *Core::SessionService::getService(&connection);
    Core::DatamanagementService& data = *Core::DatamanagementService::getService(&connection);
};
