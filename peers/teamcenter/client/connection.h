// The line to one Teamcenter server, with the two objects through which it calls its owner back.
// A connection, its services and its objects are used by one thread at a time; different connections share nothing.
#pragma once

#include "peers/teamcenter/client/exceptions.h"

#include <memory>

namespace Teamcenter::Soa::Client {

// When the server has lost the session, the connection asks for an invalid user, logs in again and repeats the request,
// once. If that login is refused it asks for invalid credentials, once too. A login that the owner sends never asks.
class CredentialManager {
public:
    struct Credentials {
        std::string user{}, password{}, group{}, role{}, discriminator{};
    };

    virtual ~CredentialManager() = default;
    // 0 for a password, anything else for single sign-on.
    virtual int getLoginType() = 0;
    virtual Credentials getCredentials(Exceptions::InvalidUserException reason) = 0;
    virtual Credentials getCredentials(Exceptions::InvalidCredentialsException reason) = 0;
    // These two are told of every login that succeeds.
    virtual void setUserPassword(const std::string& user, const std::string& password,
                                 const std::string& discriminator) = 0;
    virtual void setGroupRole(const std::string& group, const std::string& role) = 0;
    virtual void setSponsoredUser(const std::string&) {}
    virtual void setLocale(const std::string&) {}
};

// Asks the sign-on server for a user and, in the password's place, a token. May throw a CanceledOperationException.
class SsoCredentials : public CredentialManager {
public:
    SsoCredentials(std::string url, std::string appId) : url_(std::move(url)), appId_(std::move(appId)) {}

    int getLoginType() override { return 1; }
    Credentials getCredentials(Exceptions::InvalidUserException) override { return signOn(); }
    Credentials getCredentials(Exceptions::InvalidCredentialsException) override { return signOn(); }
    void setUserPassword(const std::string& user, const std::string& password,
                         const std::string& discriminator) override;
    void setGroupRole(const std::string& group, const std::string& role) override;

private:
    Credentials signOn();

    std::string url_, appId_;
    Credentials credentials_;
};

// Returning has the request sent again; what a handler throws leaves the service call.
class ExceptionHandler {
public:
    virtual ~ExceptionHandler() = default;
    virtual void handleException(CanceledOperationException& exception) = 0;
    virtual void handleException(Exceptions::InternalServerException& exception) = 0;
    virtual void handleSuccess() = 0;
};

class Channel;

// Owns neither the manager nor the handler. Its end is no logout: the session stays open on the server.
class Connection {
public:
    enum Protocol { Http, Tccs, Other };
    // Until the encoding is set, answers are UTF-8 and a request that is not is read as cp1252.
    enum Option { TccsEnvironment = 16, Encoding = 24 };

    Connection(const std::string& host, CredentialManager* credentials, int protocol, int binding, bool compression);
    ~Connection();

    void setOption(int option, const std::string& value);
    // Without one the transport errors are thrown.
    void setExceptionHandler(ExceptionHandler* handler);

private:
    friend class Service;

    const std::unique_ptr<Channel> channel_;
};

} // namespace Teamcenter::Soa::Client
