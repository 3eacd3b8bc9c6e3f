// The way of every request to the server and back, with the resends and the new login that a connection may need.
// All exceptions of the client are thrown on this side of the server's module.
#pragma once

#include "peers/teamcenter/client/codec.h"
#include "peers/teamcenter/client/service.h"

#include <typeindex>

namespace Teamcenter::Soa::Client {

// For what needs no connection. Gives the output or throws the failure.
messageC sendAlone(const char* operation, messageC arguments, const Codec& codec);
// For the encoding that was last set on any connection.
Codec latestCodec();

class Channel {
public:
    Channel(messageC description, CredentialManager* credentials)
        : description_(std::move(description)), credentials_(credentials) {}

    void setOption(int option, const std::string& value);

    // `names` lists the arguments as TC_FIELDS does. The result is a Response, its service data or its output.
    template<class Result, class... Arguments>
    Result call(const char* operation, std::string_view names, const Arguments&... arguments) {
        const messageC answer = send(operation, codec_.writeNamed(names, arguments...));
        if constexpr (std::is_same_v<Result, ServiceData>)
            return codec_.read<Result>(answer["serviceData"]);
        else if constexpr (Record<Result>)
            return codec_.read<Result>(answer);
        else
            return codec_.read<Result>(answer["output"]);
    }

    Services::Response<AutoPtr<Model::User>> login(bool singleSignOn, const CredentialManager::Credentials& given);

    ObjectStore objects;
    std::map<std::type_index, std::shared_ptr<Service>> services;
    ExceptionHandler* handler = nullptr;

private:
    messageC send(const char* operation, messageC arguments);
    void loginAgain(const std::string& reason);

    messageC description_;
    CredentialManager* credentials_;
    Codec codec_{{}, &objects};
};

} // namespace Teamcenter::Soa::Client
