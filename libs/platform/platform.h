// Everything that differs between operating systems. posix.cpp and windows.cpp are the two bodies of this header;
// no file outside this folder includes a system header. Paths and other texts are UTF-16, and a path may hold
// separators of either kind.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

namespace platform {

// Processes and threads

uint32_t threadId();
uint32_t processId();
bool isThreadAlive(uint32_t id);
bool isProcessAlive(uint32_t id);
void sleep(uint32_t milliseconds);
int64_t wallClockMilliseconds();

// Every handle is closed once; the thread runs on without any.
using threadHandle = void*;
using threadFunction = int64_t (*)(void* argument);
// Null, and `id` 0, when the system made no thread. The low 32 bits of the function's result are the exit code.
threadHandle startThread(threadFunction function, void* argument, uint32_t& id);
threadHandle currentThread();
threadHandle duplicateThread(threadHandle thread);
void closeThread(threadHandle thread);
bool isThreadRunning(threadHandle thread);
// Gives the exit code.
uint32_t waitForThread(threadHandle thread);
// With exit code 0: at once on Windows, elsewhere when the thread next blocks.
void terminateThread(threadHandle thread);
// Windows drops the thread's stack as it is. Other systems unwind it, as they do for terminateThread.
[[noreturn]] void exitThread(uint32_t exitCode);
// For a `catch (...)`, which ends the process if it throws another error in place of that unwinding, or swallows the
// one of terminateThread: throws it on, and returns for anything else.
void rethrowThreadExit();

// Not recursive. All zeros is a free lock, and there is nothing to destroy.
class lockC {
public:
    void lock();
    void unlock();

private:
    void* native_[6]{};
};

// One pointer for each thread, null at first.
using threadSlot = uint32_t;
threadSlot allocateThreadSlot();
void freeThreadSlot(threadSlot slot);
void* threadSlotValue(threadSlot slot);
void setThreadSlotValue(threadSlot slot, void* value);

// Modules

using moduleHandle = void*;
// The modules that `path` depends on are searched in its own folder first. Null when it cannot be loaded.
moduleHandle loadModule(std::u16string_view path);
// The same with `folder` as the current folder meanwhile, for every thread.
moduleHandle loadModuleInFolder(std::u16string_view folder, std::u16string_view path);
void* findSymbol(moduleHandle module, const char* name);
std::u16string_view moduleSuffix();

struct moduleImageS {
    uintptr_t base;
    std::size_t size;
};
std::vector<moduleImageS> loadedModules();
// The full name of the module that holds `address`; empty when none does.
std::u16string moduleFileName(const void* address);
std::u16string hostExecutable();

// Environment and settings

// The arguments of `main`, the program's name first.
std::vector<std::u16string> commandLine(int argc, const char* const* argv);

// The name is matched in any case.
std::optional<std::u16string> environmentVariable(std::u16string_view name);
void setEnvironmentVariable(std::u16string_view name, std::u16string_view value);
void removeEnvironmentVariable(std::u16string_view name);
// What stands between the folders of PATH.
char16_t pathListSeparator();

enum class settingRootE { user, machine };
// A value of the registry; the empty name is the key's default value. Other systems have none.
std::optional<std::u16string> readSystemSetting(settingRootE root, std::u16string_view key, std::u16string_view name);
// What callers use, so that a test can put settings of its own in the system's place.
inline constinit auto* readSetting = &readSystemSetting;

// Files and folders

// Each is empty where the system has no such folder. The temporary folder ends in a separator.
std::u16string systemFolder();
std::u16string temporaryFolder();
std::u16string userDataFolder();

std::u16string currentFolder();
bool setCurrentFolder(std::u16string_view path);
// `path` with the separators that this system's calls expect.
std::u16string nativePath(std::u16string_view path);

bool pathExists(std::u16string_view path);
bool isSameFile(std::u16string_view first, std::u16string_view second);
std::optional<std::string> readFile(std::u16string_view path);
// The bytes take the old file's place only when all are written. A link stays a link, a file keeps its permissions.
bool replaceFile(std::u16string_view path, std::string_view bytes);
// Creates a missing file. Fails without waiting while somebody else is appending.
bool appendExclusively(std::u16string_view path, std::string_view bytes);

// In the current time zone; January is month 1.
struct localTimeS {
    int32_t year, month, day, hour, minute, second, milliseconds;
};
// When a file was last written, also while somebody has it open. Nothing for a folder.
std::optional<localTimeS> modificationTime(std::u16string_view path);

// Text

// What is malformed becomes U+FFFD.
std::u16string fromUtf8(std::string_view text);
std::string toUtf8(std::u16string_view text);

// Local 8-bit text is the ANSI code page on Windows and UTF-8 elsewhere.
std::u16string fromLocal(std::string_view text);
std::string toLocal(std::u16string_view text);
uint32_t localCodePage();

// `encoding` is a name such as "cp1252", "UTF-8" or "Shift_JIS", in any case. There is no result for an unknown name,
// for text that the encoding cannot hold and for bytes that are not in it.
std::optional<std::string> encode(std::u16string_view encoding, std::u16string_view text);
std::optional<std::u16string> decode(std::u16string_view encoding, std::string_view bytes);

// The qualified name of a type as it is written in source code.
std::string readableTypeName(const std::type_info& type);

// Messages and windows

// For a `catch (...)`: when what was caught is Windows' _com_error, its message and what its error information adds.
std::optional<std::u16string> caughtComErrorMessage();

void fatalBox(const char* caption, const char* text);
void debugOutput(const char* text);

struct rectangleS {
    int32_t left, top, right, bottom;
};
// Of the foreground window, or of the desktop when there is none.
rectangleS foregroundRectangle();

// A pop-up without a caption that shows one text. Where there are no windows it only remembers the text.
using windowHandle = void*;
// Null when it cannot be created; the other three need a window.
windowHandle createBusyWindow(std::u16string_view text, const rectangleS& place);
std::u16string busyWindowText(windowHandle window);
// Also brings the window to the front and repaints it.
void setBusyWindowText(windowHandle window, std::u16string_view text);
void destroyBusyWindow(windowHandle window);

} // namespace platform
