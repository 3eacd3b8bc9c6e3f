// A settings file of sections, keys and text values. The host's component "tvxtools.config" owns the format; this is
// its client. A call that fails gives 0 or the empty text and leaves its error as the thread's last exception.
#pragma once

#include "libs/KoraCadComm/hostCalls.h"

namespace KoraCadComm {

class configFileC : public mzIDispatchC {
public:
    using mzIDispatchC::mzIDispatchC;

    int32_t SetConfigName(const mzComStringC& fileName) const { return number("SetConfigName", fileName); }
    int32_t LoadConfig() const { return number("LoadConfig"); }
    int32_t LoadConfig(const mzComStringC& fileName) const { return number("LoadConfig", fileName); }
    int32_t SaveConfig() const { return number("SaveConfig"); }

    // Replaces the value of an entry that exists.
    int32_t AddEntry(const mzComStringC& section, const mzComStringC& key, const mzComStringC& value) const {
        return number("AddEntry", section, key, value);
    }
    int32_t EntryExists(const mzComStringC& section, const mzComStringC& key) const {
        return number("EntryExists", section, key);
    }
    mzComStringC GetEntry(const mzComStringC& section, const mzComStringC& key) const {
        return text("GetEntry", section, key);
    }
    mzComStringC GetEntry(const mzComStringC& section, const mzComStringC& key,
                          const mzComStringC& defaultValue) const {
        return text("GetEntry", section, key, defaultValue);
    }

private:
    int32_t number(const char* member, const auto&... args) const {
        return convertedBy(&mzComVariantC::toInt, invokeWithArgsT(*this, member, args...));
    }
    mzComStringC text(const char* member, const auto&... args) const {
        return convertedBy(&mzComVariantC::toString, invokeWithArgsT(*this, member, args...));
    }
};

// Empty when the host has no such component. The server need not be running.
inline configFileC createConfigFile() { return configFileC("tvxtools.config"); }

} // namespace KoraCadComm
