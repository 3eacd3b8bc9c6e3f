// The bytes of the server's files, in a temporary folder that goes with the volume. Transfers are streamed.
#pragma once

#include <filesystem>
#include <iosfwd>
#include <string>

namespace Teamcenter {

class volumeC {
public:
    volumeC() = default;
    volumeC(const volumeC&) = delete;
    ~volumeC() { clear(); }

    // Never one that was given before.
    std::string newName() { return "file_" + std::to_string(++named_); }
    std::filesystem::path pathOf(const std::string& name);

    // Both give the name of a new file.
    std::string store(const std::string& bytes);
    std::string duplicate(const std::string& name);

    std::string read(const std::string& name);
    void remove(const std::string& name);
    void clear();

private:
    std::filesystem::path folder_;
    uint64_t named_ = 0;
};

// 0, or the code that FccProxy reports. The bytes take the place of an older file only when all are written.
int copyFile(const std::filesystem::path& from, const std::filesystem::path& to);
int writeFile(std::istream& source, const std::filesystem::path& to);

} // namespace Teamcenter
