#include "peers/teamcenter/client/fccProxy.h"

#include "peers/teamcenter/client/channel.h"

namespace Teamcenter::Soa::Client {
namespace {

template<class... Arguments>
std::map<std::string, int> transfer(const char* operation, std::string_view names, const Arguments&... arguments) {
    const Codec codec = latestCodec();
    return codec.read<std::map<std::string, int>>(sendAlone(operation, codec.writeNamed(names, arguments...), codec));
}

} // namespace

void FccProxy::uploadFiles(const std::map<std::string, std::string>& files, std::map<std::string, int>& failures) {
    failures = transfer("uploadFiles", "files", files);
}

void FccProxy::downloadFilesToLocation(const std::map<std::string, std::string>& files, const std::string& folder,
                                       std::map<std::string, int>& failures) {
    failures = transfer("downloadFilesToLocation", "files, folder", files, folder);
}

} // namespace Teamcenter::Soa::Client
