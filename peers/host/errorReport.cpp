#include "peers/host/errorReport.h"

#include "peers/script/luaErrors.h"

#include <sstream>
#include <vector>

namespace {

struct linkS {
    std::string source, description;
    uint32_t code = mzFailed;
};

std::vector<linkS> linksOf(mzComPtrT<mzIException> error) {
    std::vector<linkS> links;
    while (error) {
        mzComStringC source, description;
        uint32_t code = mzFailed;
        mzComPtrT<mzIException> inner;
        error->getSource(source);
        error->getDescription(description);
        error->getCode(code);
        error->getInnerException(inner);
        links.push_back({source.toStdString(), description.toStdString(), code});
        error = inner;
    }
    return links;
}

// "file:line: " out of the last link, if that tells where the error was raised.
std::string takePlace(std::vector<linkS>& links) {
    const std::string_view prefix = placePrefix;
    if (links.size() < 2 || links.back().source != luaSource || !links.back().description.starts_with(prefix))
        return {};
    std::string place = links.back().description.substr(prefix.size()) + ": ";
    links.pop_back();
    return place;
}

} // namespace

std::string errorReport(const mzComPtrT<mzIException>& error) {
    std::vector<linkS> links = linksOf(error);
    std::string report = takePlace(links);

    std::stringstream lines;
    for (linkS& link : links) {
        if (link.source == luaSource) link.source.clear();
        // The cause is the first description; but that a member is missing stands in the source.
        if (&link == &links.front() && link.code != mzNoMember) std::swap(link.source, link.description);
        lines << link.source << '\n' << link.description << '\n';
    }

    const char* lead = "";
    for (std::string line; std::getline(lines, line);)
        if (!line.empty()) report.append(std::exchange(lead, "\n    ")).append(line);
    return report;
}
