// The file-client cache, which moves files between the local disk and the server's volume by ticket.
// It belongs to no connection: its texts are in the encoding that was last set on any.
#pragma once

#include <map>
#include <stdexcept>
#include <string>

namespace Teamcenter::Soa::Client {

class FccException : public std::runtime_error {
public:
    using runtime_error::runtime_error;
    std::string msg() const { return what(); }
};

// `files` holds a local path, or a name, under each ticket; `failures` gets a code for each file that was not moved.
class FccProxy {
public:
    enum ErrorCode { UnknownTicket = 1, CannotRead, CannotWrite };

    void uploadFiles(const std::map<std::string, std::string>& files, std::map<std::string, int>& failures);
    // The folder must exist. The names are joined to it as they are.
    void downloadFilesToLocation(const std::map<std::string, std::string>& files, const std::string& folder,
                                 std::map<std::string, int>& failures);
};

} // namespace Teamcenter::Soa::Client
