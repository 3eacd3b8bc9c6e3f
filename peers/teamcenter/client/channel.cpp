#include "peers/teamcenter/client/channel.h"

#include "libs/KoraCadSystem/environment.h"
#include "libs/KoraCadSystem/expansion.h"
#include "libs/platform/platform.h"
#include "peers/teamcenter/client/fccProxy.h"
#include "peers/teamcenter/control.h"

#include <atomic>
#include <mutex>

namespace Teamcenter::Soa::Client {
namespace {

constinit std::atomic<serveFunction*> server{nullptr};

constinit platform::lockC latestEncodingLock;

// Never destroyed: a session may be closed while the process ends.
std::string& latestEncoding() {
    static auto* const name = new std::string;
    return *name;
}

messageC exchange(const messageC& request) {
    if (!server) {
        std::u16string path = expandLocked(u"$TALVERO/libs/x86/64/custom/teamcenter/112/teamcenter", fromEverySource);
        path += platform::moduleSuffix();
        server = reinterpret_cast<serveFunction*>(platform::findSymbol(platform::loadModule(path), "serveTeamcenter"));
        if (!server) throw RuntimeException("Cannot load " + platform::toLocal(path));
    }
    messageC answer;
    server.load()(request, answer);
    return answer;
}

template<class Exception>
[[noreturn]] void raise(const std::string& text) {
    throw Exception(text);
}

struct ForeignException {
    explicit ForeignException(const std::string&) {}
};

[[noreturn]] void raiseFailure(const messageC& answer, const Codec& codec) {
    using namespace Exceptions;
    static constexpr std::pair<std::string_view, void (*)(const std::string&)> failures[] = {
        {"connection", raise<ConnectionException>},
        {"protocol", raise<ProtocolException>},
        {"internal", raise<InternalServerException>},
        {"cancel", raise<CanceledOperationException>},
        {"lostSession", raise<InvalidUserException>},
        {"credentials", raise<InvalidCredentialsException>},
        {"service", raise<ServiceException>},
        {"notLoaded", raise<NotLoadedException>},
        {"fcc", raise<FccException>},
        {"foreign", raise<ForeignException>},
    };
    const std::string text = codec.fromServer(answer["text"].text());
    for (const auto& [failure, raiser] : failures) {
        if (failure == answer["failure"].text()) raiser(text);
    }
    throw RuntimeException(text);
}

messageC outputOf(messageC answer, const Codec& codec) {
    if (!answer["failure"].isNothing()) raiseFailure(answer, codec);
    return std::move(answer.field("output"));
}

messageC requestFor(const char* operation, messageC arguments) {
    messageC request{{"operation", operation}};
    request.field("arguments") = std::move(arguments);
    return request;
}

} // namespace

messageC sendAlone(const char* operation, messageC arguments, const Codec& codec) {
    return outputOf(exchange(requestFor(operation, std::move(arguments))), codec);
}

Codec latestCodec() {
    const std::lock_guard guard(latestEncodingLock);
    return Codec(latestEncoding());
}

void Channel::setOption(int option, const std::string& value) {
    description_.field("options").field(std::to_string(option)) = value;
    if (option != Connection::Encoding) return;
    codec_.encoding = value;
    const std::lock_guard guard(latestEncodingLock);
    latestEncoding() = value;
}

messageC Channel::send(const char* operation, messageC arguments) {
    messageC request = requestFor(operation, std::move(arguments));
    for (bool mayLogin = credentials_ && !std::string_view(operation).starts_with("login");;) {
        request.field("connection") = description_;
        messageC answer = exchange(request);
        if (answer["failure"].isNothing()) {
            if (!answer["session"].isNothing()) description_.field("session") = answer["session"];
            if (handler) handler->handleSuccess();
            objects.load(answer["objects"].list(), codec_);
            for (const messageC& uid : answer["serviceData"]["deleted"].list()) objects.forget(uid.text());
            return answer;
        }
        try {
            raiseFailure(answer, codec_);
        } catch (Exceptions::InternalServerException& exception) {
            if (!handler) throw;
            handler->handleException(exception);
        } catch (CanceledOperationException& exception) {
            if (!handler) throw;
            handler->handleException(exception);
        } catch (const Exceptions::InvalidUserException& exception) {
            if (!std::exchange(mayLogin, false)) throw;
            loginAgain(exception.getMessage());
        }
    }
}

Services::Response<AutoPtr<Model::User>> Channel::login(bool singleSignOn,
                                                        const CredentialManager::Credentials& given) {
    auto response = call<Services::Response<AutoPtr<Model::User>>>(
        singleSignOn ? "loginSSO" : "login",
        singleSignOn ? "user, token, group, role, discriminator" : "user, password, group, role, discriminator",
        given.user, given.password, given.group, given.role, given.discriminator);
    if (credentials_ && response.output) {
        credentials_->setUserPassword(given.user, given.password, given.discriminator);
        credentials_->setGroupRole(given.group, given.role);
    }
    return response;
}

void Channel::loginAgain(const std::string& reason) {
    const bool singleSignOn = credentials_->getLoginType() != 0;
    const auto loginWith = [&](CredentialManager::Credentials given) {
        // The sign-on server knows nothing of this connection's encoding.
        if (singleSignOn) given.user = codec_.fromServer(given.user);
        login(singleSignOn, given);
    };
    try {
        loginWith(credentials_->getCredentials(Exceptions::InvalidUserException(reason)));
    } catch (const Exceptions::InvalidCredentialsException& refusal) {
        loginWith(credentials_->getCredentials(refusal));
    }
}

} // namespace Teamcenter::Soa::Client

Teamcenter::messageC Teamcenter::control(const std::string& command, const messageC& argument) {
    using namespace Soa::Client;
    return outputOf(exchange({{"command", command}, {"argument", argument}}), Codec());
}
