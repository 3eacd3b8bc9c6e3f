#include "libs/platform/platform.h"

#include <chrono>
#include <cstdlib>
#include <cxxabi.h>
#include <exception>
#include <filesystem>
#include <fstream>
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

    const fs::path fresh = fs::path(target) += ".new" + std::to_string(processId()) + '-' + std::to_string(threadId());
    std::ofstream stream(fresh, std::ios::binary);
    if (!stream) return false;
    if (fs::exists(old)) fs::permissions(fresh, old.permissions(), error);
    stream.write(bytes.data(), std::ssize(bytes));
    stream.close();
    if (stream) fs::rename(fresh, target, error);
    if (stream && !error) return true;
    fs::remove(fresh, error);
    return false;
}

std::string readableTypeName(const std::type_info& type) {
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                      std::free);
    return name ? name.get() : type.name();
}

} // namespace platform
