// What a test borrows from the system and gives back when it ends: a folder and a variable of the environment.
#pragma once

#include "libs/platform/platform.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

class scratchFolderC {
public:
    scratchFolderC() {
        static int count = 0;
        const std::string name = "kora-" + std::to_string(platform::processId()) + "-" + std::to_string(++count);
        const auto folder = std::filesystem::temp_directory_path() / name;
        std::filesystem::create_directories(folder);
        path_ = std::filesystem::canonical(folder).generic_u16string();
    }
    scratchFolderC(const scratchFolderC&) = delete;
    ~scratchFolderC() { std::filesystem::remove_all(path_); }

    // With forward slashes.
    const std::u16string& path() const { return path_; }
    std::u16string operator/(std::u16string_view name) const { return (path_ + u'/').append(name); }

    std::u16string write(std::u16string_view name, std::string_view bytes) const {
        const std::filesystem::path file = *this / name;
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file, std::ios::binary) << bytes;
        return *this / name;
    }

private:
    std::u16string path_;
};

class scopedVariableC {
public:
    scopedVariableC(std::u16string name, const std::optional<std::u16string>& value)
        : name_(std::move(name)), before_(platform::environmentVariable(name_)) {
        set(value);
    }
    scopedVariableC(const scopedVariableC&) = delete;
    ~scopedVariableC() { set(before_); }

    void set(const std::optional<std::u16string>& value) const {
        value ? platform::setEnvironmentVariable(name_, *value) : platform::removeEnvironmentVariable(name_);
    }

private:
    std::u16string name_;
    std::optional<std::u16string> before_;
};

// For what another thread or the system brings about in its own time.
template<class Condition>
bool eventually(Condition condition) {
    for (int tries = 0; tries < 20000 && !condition(); ++tries) platform::sleep(1);
    return condition();
}

// Has the death tests of this test start the program anew instead of forking it.
inline void useFreshProcess() { GTEST_FLAG_SET(death_test_style, "threadsafe"); }
