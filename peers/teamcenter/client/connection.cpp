#include "peers/teamcenter/client/connection.h"

#include "peers/teamcenter/client/channel.h"

namespace Teamcenter::Soa::Client {

void SsoCredentials::setUserPassword(const std::string& user, const std::string& password,
                                     const std::string& discriminator) {
    credentials_.user = user;
    credentials_.password = password;
    credentials_.discriminator = discriminator;
}

void SsoCredentials::setGroupRole(const std::string& group, const std::string& role) {
    credentials_.group = group;
    credentials_.role = role;
}

CredentialManager::Credentials SsoCredentials::signOn() {
    const Codec codec;
    const messageC answer = sendAlone("signOn", codec.writeNamed("url, appId", url_, appId_), codec);
    credentials_.user = answer["user"].text();
    credentials_.password = answer["token"].text();
    return credentials_;
}

Connection::Connection(const std::string& host, CredentialManager* credentials, int protocol, int binding,
                       bool compression)
    : channel_(std::make_unique<Channel>(
          Codec().writeNamed("host, protocol, binding, compression", host, protocol, binding, compression),
          credentials)) {}

Connection::~Connection() = default;

void Connection::setOption(int option, const std::string& value) { channel_->setOption(option, value); }

void Connection::setExceptionHandler(ExceptionHandler* handler) { channel_->handler = handler; }

} // namespace Teamcenter::Soa::Client
