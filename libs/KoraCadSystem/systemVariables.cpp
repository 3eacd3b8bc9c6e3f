#include "libs/KoraCadSystem/systemVariables.h"

#include "libs/platform/platform.h"

using platform::settingRootE;

namespace {

constexpr std::u16string_view userEnvironmentKey = u"Environment";
constexpr std::u16string_view machineEnvironmentKey =
    uR"(SYSTEM\CurrentControlSet\Control\Session Manager\Environment)";
constexpr std::u16string_view shellFoldersKey = uR"(Software\Microsoft\Windows\CurrentVersion\Explorer\Shell Folders)";
constexpr std::u16string_view pathKeys[] = {uR"(Software\TALVERO\PATH\)", uR"(Software\Wow6432Node\TALVERO\PATH\)"};

bool take(std::optional<std::u16string> value, mzSysStringC& out) {
    if (!value || value->empty()) return false;
    out = std::move(*value);
    return true;
}

bool readRegistryString(settingRootE root, std::u16string_view key, std::u16string_view name, mzSysStringC& out) {
    return take(platform::readSetting(root, key, name), out);
}

bool builtInLookup(std::u16string_view name, mzSysStringC& out) {
    const auto is = [&](std::u16string_view builtIn) { return mzSysStringC::compare(name, builtIn, false) == 0; };
    if (is(u"SystemRoot")) return take(platform::systemFolder(), out);
    if (is(u"SystemTemp")) return take(platform::temporaryFolder(), out);
    return is(u"UserAppData") && (take(platform::userDataFolder(), out) ||
                                  readRegistryString(settingRootE::user, shellFoldersKey, u"AppData", out));
}

bool installPathLookup(settingRootE root, std::u16string_view name, mzSysStringC& out) {
    std::u16string key;
    key.reserve(pathKeys[1].size() + name.size());
    for (const std::u16string_view prefix : pathKeys) {
        if (readRegistryString(root, key.assign(prefix).append(name), u"", out)) return true;
    }
    return false;
}

} // namespace

bool systemVariableLookup(std::u16string_view name, mzSysStringC& out) {
    return take(platform::environmentVariable(name), out) ||
           readRegistryString(settingRootE::user, userEnvironmentKey, name, out) ||
           readRegistryString(settingRootE::machine, machineEnvironmentKey, name, out) || builtInLookup(name, out);
}

bool installPathLookupUser(std::u16string_view name, mzSysStringC& out) {
    return installPathLookup(settingRootE::user, name, out);
}

bool installPathLookupMachine(std::u16string_view name, mzSysStringC& out) {
    return installPathLookup(settingRootE::machine, name, out);
}
