// What the Teamcenter client throws. None of these is a kind of another, except the three transport errors.
#pragma once

#include <stdexcept>
#include <string>

namespace Teamcenter::Schemas::Soa::_2006_03::Exceptions {

class SoaException : public std::runtime_error {
public:
    explicit SoaException(const std::string& message) : runtime_error(message) {}
    std::string getMessage() const { return what(); }
};

struct InvalidUserException : SoaException {
    using SoaException::SoaException;
};
struct InvalidCredentialsException : SoaException {
    using SoaException::SoaException;
};
struct ServiceException : SoaException {
    using SoaException::SoaException;
};

struct InternalServerException : SoaException {
    using SoaException::SoaException;
};
struct ConnectionException : InternalServerException {
    using InternalServerException::InternalServerException;
};
struct ProtocolException : InternalServerException {
    using InternalServerException::InternalServerException;
};

struct CanceledOperationException : SoaException {
    using SoaException::SoaException;
};
struct NotLoadedException : SoaException {
    using SoaException::SoaException;
};
struct RuntimeException : SoaException {
    using SoaException::SoaException;
};

} // namespace Teamcenter::Schemas::Soa::_2006_03::Exceptions

namespace Teamcenter::Soa::Client {

namespace Exceptions = Schemas::Soa::_2006_03::Exceptions;

// These three arise in the client itself.
using Exceptions::CanceledOperationException;
using Exceptions::NotLoadedException;
using Exceptions::RuntimeException;

} // namespace Teamcenter::Soa::Client
