#include "peers/host/errorReport.h"

#include "peers/script/luaErrors.h"

#include <sstream>
#include <vector>

namespace {

// "file:line: " out of the chain's last error, if that tells where the first was raised.
std::string takePlace(std::vector<errorFieldsS>& chain) {
    if (chain.size() < 2 || chain.back().source != luaSource || !chain.back().description.startsWith(placePrefix))
        return {};
    const mzComStringC place = chain.back().description.mid(mzComStringC(placePrefix).length());
    chain.pop_back();
    return place.toStdString() + ": ";
}

} // namespace

std::string errorReport(const mzComPtrT<mzIException>& error) {
    std::vector<errorFieldsS> chain;
    for (mzComPtrT<mzIException> each = error; each; each = chain.back().inner) chain.push_back(fieldsOf(each));
    std::string report = takePlace(chain);

    std::stringstream lines;
    for (errorFieldsS& each : chain) {
        if (each.source == luaSource) each.source.clear();
        // The cause is the first description; but that a member is missing stands in the source.
        if (&each == &chain.front() && each.code != mzNoMember) std::swap(each.source, each.description);
        lines << each.source.toStdString() << '\n' << each.description.toStdString() << '\n';
    }

    const char* lead = "";
    for (std::string line; std::getline(lines, line);)
        if (!line.empty()) report.append(std::exchange(lead, "\n    ")).append(line);
    return report;
}
