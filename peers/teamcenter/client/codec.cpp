#include "peers/teamcenter/client/codec.h"

#include "libs/platform/platform.h"

#include <algorithm>
#include <cstdlib>

namespace Teamcenter::Soa::Client {
namespace {

bool isAscii(const std::string& text) {
    return std::all_of(text.begin(), text.end(), [](unsigned char byte) { return byte < 0x80; });
}

} // namespace

std::string Codec::toServer(const std::string& text) const {
    if (isAscii(text)) return text;
    auto characters = platform::decode(encoding.empty() ? u"UTF-8" : platform::fromUtf8(encoding), text);
    if (!characters && encoding.empty()) characters = platform::decode(u"cp1252", text);
    if (!characters) throw RuntimeException("A text of the request is not in the encoding '" + encoding + "'.");
    return platform::toUtf8(*characters);
}

std::string Codec::fromServer(const std::string& text) const {
    if (isAscii(text) || encoding.empty()) return text;
    auto bytes = platform::encode(platform::fromUtf8(encoding), platform::fromUtf8(text));
    if (!bytes) throw RuntimeException("A text of the answer does not fit into the encoding '" + encoding + "'.");
    return std::move(*bytes);
}

// As the key of a map a number is a text.
void Codec::read(const messageC& message, int32_t& number) const {
    number = int32_t(message.integer(std::strtol(message.text().c_str(), nullptr, 10)));
}

void Codec::read(const messageC& message, double& number) const {
    number = message.is<double>() ? std::get<double>(message.value) : double(message.integer());
}

} // namespace Teamcenter::Soa::Client
