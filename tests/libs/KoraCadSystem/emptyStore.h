// The fixture of the environment's tests: a store without values and a registry that holds only what the test puts in.
#pragma once

#include "libs/KoraCadSystem/environment.h"
#include "libs/KoraCadSystem/expansion.h"
#include "tests/libs/platform/fixtures.h"

#include <map>

class emptyStoreC : public testing::Test {
protected:
    emptyStoreC() {
        mzSysTables::teardown();
        registry_.clear();
        platform::readSetting = [](platform::settingRootE root, std::u16string_view key, std::u16string_view name) {
            const std::string rootName = root == platform::settingRootE::user ? "HKCU\\" : "HKLM\\";
            const auto found = registry_.find(rootName + platform::toUtf8(key) + ":" + platform::toUtf8(name));
            return found == registry_.end() ? std::nullopt : std::optional(found->second);
        };
    }
    ~emptyStoreC() override {
        mzSysTables::teardown();
        platform::readSetting = platform::readSystemSetting;
    }

    // In UTF-8, which a failed comparison prints readably.
    static std::string expanded(std::string_view text, uint32_t flags = fromEverySource) {
        return platform::toUtf8(expandLocked(platform::fromUtf8(text), flags));
    }

    // By "root\key:name".
    static inline std::map<std::string, std::u16string> registry_;
};
