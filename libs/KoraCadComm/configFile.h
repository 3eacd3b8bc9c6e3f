// A settings file of sections, keys and text values. The host's component "tvxtools.config" owns the format; this is
// its client. A call that fails gives 0 or the empty text and leaves its error as the thread's last exception.
// One that works may give the same, so `ok` tells the two apart.
#pragma once

#include "libs/KoraCadComm/hostCalls.h"

namespace KoraCadComm {

class configFileC : public mzIDispatchC {
public:
    using mzIDispatchC::mzIDispatchC;

    int32_t SetConfigName(const mzComStringC& fileName, bool* ok = nullptr) const {
        return number(ok, "SetConfigName", fileName);
    }
    int32_t LoadConfig(bool* ok = nullptr) const { return number(ok, "LoadConfig"); }
    int32_t LoadConfig(const mzComStringC& fileName, bool* ok = nullptr) const {
        return number(ok, "LoadConfig", fileName);
    }
    int32_t SaveConfig(bool* ok = nullptr) const { return number(ok, "SaveConfig"); }

    // Replaces the value of an entry that exists.
    int32_t AddEntry(const mzComStringC& section, const mzComStringC& key, const mzComStringC& value,
                     bool* ok = nullptr) const {
        return number(ok, "AddEntry", section, key, value);
    }
    int32_t EntryExists(const mzComStringC& section, const mzComStringC& key, bool* ok = nullptr) const {
        return number(ok, "EntryExists", section, key);
    }
    mzComStringC GetEntry(const mzComStringC& section, const mzComStringC& key, bool* ok = nullptr) const {
        return text(ok, "GetEntry", section, key);
    }
    mzComStringC GetEntry(const mzComStringC& section, const mzComStringC& key, const mzComStringC& defaultValue,
                          bool* ok = nullptr) const {
        return text(ok, "GetEntry", section, key, defaultValue);
    }

private:
    int32_t number(bool* ok, const char* member, const auto&... args) const {
        return convertedBy(&mzComVariantC::toInt, _invoke(member, mzComVariantArrayC::of(args...), ok));
    }
    mzComStringC text(bool* ok, const char* member, const auto&... args) const {
        return convertedBy(&mzComVariantC::toString, _invoke(member, mzComVariantArrayC::of(args...), ok));
    }
};

// Empty when the host has no such component. The server need not be running.
inline configFileC createConfigFile() { return configFileC("tvxtools.config"); }

} // namespace KoraCadComm
