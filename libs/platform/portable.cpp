#include "libs/platform/newFile.h"
#include "libs/platform/platform.h"

#include <chrono>
#include <cstdlib>
#include <cxxabi.h>
#include <exception>
#include <memory>
#include <thread>

namespace platform {

void sleep(uint32_t milliseconds) { std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds)); }

int64_t wallClockMilliseconds() {
    const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::milliseconds>(sinceEpoch).count();
}

void rethrowThreadExit() {
    // It is no C++ exception, so there is none to point to.
    if (!std::current_exception()) throw;
}

bool replaceFile(std::u16string_view path, std::string_view bytes) {
    namespace fs = std::filesystem;
    // The system would take a name with a NUL in it for the file that its first part names.
    if (path.find(u'\0') != path.npos) return false;
    const std::string name = toUtf8(nativePath(path));
    fs::path target = std::u8string(name.begin(), name.end());
    std::error_code error;
    if (fs::is_symlink(target, error)) target = fs::canonical(target, error);
    const fs::file_status old = fs::status(target, error);
    const bool writable = (old.permissions() & fs::perms::owner_write) != fs::perms::none;
    if (target.empty() || !writable || fs::is_other(old)) return false;

    // Short, because the target's name may be as long as one can be. What has the name already is somebody else's.
    fs::path fresh;
    std::FILE* file = nullptr;
    for (uint32_t number = threadId(), end = number + 100; !file && number != end; ++number) {
        fresh = target.parent_path() / (std::to_string(number) + ".tmp");
        file = createFile(fresh);
    }
    if (!file) return false;

    if (fs::exists(old)) fs::permissions(fresh, old.permissions(), error);
    const bool whole = bytes.empty() || std::fwrite(bytes.data(), 1, bytes.size(), file) == bytes.size();
    const bool written = std::fclose(file) == 0 && whole;
    if (written) fs::rename(fresh, target, error);
    if (written && !error) return true;
    fs::remove(fresh, error);
    return false;
}

std::string readableTypeName(const std::type_info& type) {
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                      std::free);
    return name ? name.get() : type.name();
}

} // namespace platform
