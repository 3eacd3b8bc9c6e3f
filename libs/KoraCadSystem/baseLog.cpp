#include "libs/KoraCadSystem/baseLog.h"

#include "libs/KoraCadSystem/modules.h"
#include "libs/platform/platform.h"

#include <cstring>
#include <exception>
#include <string>

namespace {

constexpr std::size_t longestMessage = 4070;
constexpr std::size_t longestTypeName = 2047;
constexpr std::size_t longestModuleName = 259;

std::u16string logFile() { return platform::environmentVariable(u"ENABLE_BASELOG").value_or(u""); }

template<class Write>
void whenEnabled(Write write) noexcept {
    try {
        if (const std::u16string file = logFile(); !file.empty()) write(file);
    } catch (const std::exception&) {
        // Out of memory: the line is lost.
    }
}

std::u16string bracketed(int64_t number, std::size_t width) {
    const std::string digits = std::to_string(number);
    return u'[' + std::u16string(width - digits.size(), u' ') + platform::fromUtf8(digits) + u']';
}

void appendLine(const std::u16string& file, std::u16string_view message) {
    std::u16string line = bracketed(platform::processId(), 10) + bracketed(platform::threadId(), 10) + u' ';
    line += message.size() > longestMessage ? u"baselog_message(): LOG FAILURE" : message;
    line += u'\n';

    const std::string_view bytes(reinterpret_cast<const char*>(line.data()), line.size() * sizeof(char16_t));
    for (const uint32_t pause : {500, 400, 300, 200, 100, 0}) {
        if (platform::appendExclusively(file, bytes)) return;
        platform::sleep(pause);
    }
}

const char16_t* eventText(singletonEventE event) {
    switch (event) {
    case singletonEventE::instantiated: return u" SINGLETON INSTANTIATED ";
    case singletonEventE::destroying: return u" SINGLETON DESTROYING ";
    default: return u" SINGLETON DESTROYED    ";
    }
}

} // namespace

bool baselog_enabled() noexcept {
    bool enabled = false;
    whenEnabled([&](const std::u16string&) { enabled = true; });
    return enabled;
}

void baselog_message(std::u16string_view text) noexcept {
    whenEnabled([&](const std::u16string& file) { appendLine(file, text); });
}

void baselog_singleton_changed(const char* typeName, const void* address, int32_t priority,
                               singletonEventE event) noexcept {
    whenEnabled([&](const std::u16string& file) {
        if (std::strlen(typeName) > longestTypeName) appendLine(file, u"baselog_singleton_changed(): LOG FAILURE");
        // Not through the module cache, which is a singleton itself.
        const std::u16string module(baseNameOf(platform::moduleFileName(address)));
        appendLine(file, bracketed(priority, 11) + eventText(event) + platform::fromLocal(typeName) + u" [" +
                             platform::hostExecutable() + u", " + module + u']');
    });
}

void baselog_global_cleanup(std::u16string_view moduleFileName) noexcept {
    whenEnabled([&](const std::u16string& file) {
        if (moduleFileName.size() > longestModuleName) appendLine(file, u"baselog_global_cleanup(): LOG FAILURE");
        appendLine(file, std::u16string(u"[           ] GLOBAL CLEANUP OF      ").append(moduleFileName));
    });
}
