// The one place that counts the requests, remembers the latest and plays the faults that control.h describes.
#pragma once

#include "peers/teamcenter/server/call.h"

#include <deque>

namespace Teamcenter {

class faultsC {
public:
    void add(const messageC& fault);
    void mend() { faults_.clear(); }

    // Counts the request and gives the faults that strike it.
    messageC::listS receive(const std::string& operation, const messageC& arguments);

    // Of all operations where none is named.
    int64_t count(const std::string& operation) const;
    messageC::listS requests(const std::string& operation) const;
    messageC latestRequest(const std::string& operation) const;

private:
    struct faultS {
        messageC description;
        int64_t first, times;
    };
    struct seenS {
        int64_t count = 0;
        std::shared_ptr<const messageC> latest;
    };

    std::vector<faultS> faults_;
    std::map<std::string, seenS> seen_;
    std::deque<std::shared_ptr<const messageC>> requests_;
};

// Throws the failure of a fault that is one. Gives false when the request is not to be carried out.
bool playBefore(const messageC::listS& faults, callC& call, messageC& output);
void playAfter(const messageC::listS& faults, messageC& answer);

} // namespace Teamcenter
