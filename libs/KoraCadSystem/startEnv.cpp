#include "libs/KoraCadSystem/startEnv.h"

#include "libs/KoraCadSystem/expansion.h"
#include "libs/KoraCadSystem/modules.h"
#include "libs/platform/platform.h"

#include <algorithm>
#include <cstdlib>
#include <optional>

namespace {

using view = std::u16string_view;

valueSet& startEnvValues() { return mzSysTables::instance()->startEnvValues; }

// A file that is being parsed, and the one that included it.
struct openFileS {
    view path;
    const openFileS* includer;
};

void parseStartEnv(const openFileS& file, std::string_view bytes);

mzSysStringC readStartEnvLine(std::string_view& bytes) {
    std::string line(bytes.substr(0, bytes.find('\n')));
    bytes.remove_prefix(std::min(line.size() + 1, bytes.size()));
    std::erase(line, '\r');
    return platform::fromLocal(line);
}

bool opensWith(view line, view opening) {
    return mzSysStringC::compare(line.substr(0, opening.size()), opening, false) == 0;
}

// What stands between `opening` and ")]", as written. Nothing for another header, an unclosed or an empty one.
std::optional<view> headerArgument(view line, view opening) {
    const std::size_t end = line.find(u")]");
    if (!opensWith(line, opening) || end == line.npos || end == opening.size()) return std::nullopt;
    return line.substr(opening.size(), end - opening.size());
}

bool matches(view value, view pattern) {
    const bool anyStart = pattern.starts_with(u'*');
    if (anyStart) pattern.remove_prefix(1);
    const bool anyEnd = pattern.ends_with(u'*');
    if (anyEnd) pattern.remove_suffix(1);

    if (anyStart) return anyEnd ? mzSysStringC::contains(value, pattern) : mzSysStringC::endsWith(value, pattern);
    return anyEnd ? mzSysStringC::startsWith(value, pattern) : value == pattern;
}

// NAME=PATTERN, tested on the process environment alone.
bool holds(view condition) {
    const std::size_t equals = condition.find(u'=');
    if (equals == condition.npos || equals == 0) return false;
    const std::u16string value = platform::environmentVariable(condition.substr(0, equals)).value_or(u"");
    return matches(mzSysStringC::toLower(value), mzSysStringC::toLower(condition.substr(equals + 1)));
}

void include(view path, const openFileS& includer) {
    for (const openFileS* open = &includer; open; open = open->includer) {
        if (open->path == path || platform::isSameFile(open->path, path)) return;
    }
    if (const auto bytes = platform::readFile(path)) parseStartEnv({path, &includer}, *bytes);
}

// Whether the lines below the header are definitions.
bool enterSection(view header, const openFileS& file) {
    if (opensWith(header, u"[environs]")) return true;
    if (const auto condition = headerArgument(header, u"[environs(")) return holds(*condition);
    if (const auto path = headerArgument(header, u"[exists("))
        return platform::pathExists(expandReferences(*path, fromEverySource));
    if (const auto path = headerArgument(header, u"[include(")) include(expandReferences(*path, fromEverySource), file);
    return false;
}

void parseStartEnv(const openFileS& file, std::string_view bytes) {
    // These are text files in the sense of Windows, which end at a Ctrl+Z.
    bytes = bytes.substr(0, bytes.find('\x1A'));
    bool active = false;
    while (!bytes.empty()) {
        const mzSysStringC line = readStartEnvLine(bytes);
        if (line.starts_with(u'[')) {
            active = enterSection(line, file);
        } else if (active && !line.starts_with(u';') && !line.starts_with(u'#')) {
            if (const std::size_t equals = line.find(u'='); equals != line.npos)
                setStoreValue(startEnvValues(), view(line).substr(0, equals), view(line).substr(equals + 1));
        }
    }
}

void searchStartEnv(view path) {
    for (const mzSysStringC& folder : startEnvFolders(path)) {
        const std::u16string file = folder + u"/start.env";
        if (const auto bytes = platform::readFile(file)) {
            setStoreValue(startEnvValues(), u"DirOfThisFile", folder);
            parseStartEnv({file, nullptr}, *bytes);
            return;
        }
    }
}

bool isSwitchedOff() {
    const std::string value = platform::toLocal(platform::environmentVariable(u"TALVERO_NOSTARTENV").value_or(u""));
    return std::strtol(value.c_str(), nullptr, 10) == 1;
}

} // namespace

std::vector<mzSysStringC> startEnvFolders(view path) {
    // The server of a network path is no folder.
    const bool onNetwork = path.starts_with(uR"(\\)");
    mzSysStringC folder = path;
    std::replace(folder.begin() + (onNetwork ? 2 : 0), folder.end(), u'\\', u'/');
    const std::size_t limit = onNetwork ? folder.find(u'/') : folder.npos;

    std::vector<mzSysStringC> folders;
    for (std::size_t slash = folder.rfind(u'/'); slash != folder.npos && slash != limit; slash = folder.rfind(u'/')) {
        folder.resize(slash);
        folders.push_back(folder);
    }
    return folders;
}

void loadStartEnv(view moduleFile) {
    // Set first: the paths in headers are expanded with the values read so far.
    if (std::exchange(mzSysTables::instance()->startEnvLoaded, true) || isSwitchedOff()) return;
    searchStartEnv(moduleFile);
    if (mzSysStringC folder; getStoreValue(startEnvValues(), u"TALVERO_INSTALLDIR", folder)) searchStartEnv(folder);
}

bool startEnvVariableLookup(view name, mzSysStringC& out) {
    if (!mzSysTables::instance()->startEnvLoaded) loadStartEnv(thisModuleFileName());
    return getStoreValue(startEnvValues(), name, out);
}
