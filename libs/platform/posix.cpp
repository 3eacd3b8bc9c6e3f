#include "libs/platform/codePages.h"
#include "libs/platform/newFile.h"
#include "libs/platform/platform.h"

#include <algorithm>
#include <atomic>
#include <bit>
#include <cerrno>
#include <condition_variable>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <memory>
#include <mutex>

#include <dlfcn.h>
#include <fcntl.h>
#include <iconv.h>
#include <link.h>
#include <pthread.h>
#include <strings.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>
#include <unwind.h>

namespace platform {
namespace {

// The system would cut a path at a NUL and reach another file; the empty path names none.
std::string systemPath(std::u16string_view path) {
    return path.find(u'\0') == path.npos ? toUtf8(nativePath(path)) : "";
}

class fileC {
public:
    fileC(std::u16string_view path, int flags) : descriptor_(open(systemPath(path).c_str(), flags | O_CLOEXEC, 0666)) {}
    fileC(const fileC&) = delete;
    ~fileC() {
        if (isOpen()) close(descriptor_);
    }

    bool isOpen() const { return descriptor_ >= 0; }
    int descriptor() const { return descriptor_; }

private:
    int descriptor_;
};

} // namespace

// Processes and threads

namespace {

constinit thread_local uint32_t knownThreadId = 0;

[[gnu::noinline]] uint32_t learnThreadId() {
    [[maybe_unused]] static const int forgottenInChildren = pthread_atfork(nullptr, nullptr, [] { knownThreadId = 0; });
    return knownThreadId = static_cast<uint32_t>(gettid());
}

// Whoever learns that a thread has ended goes on to destroy what that thread left in its slots. The kernel orders
// the two; this counter says so in terms that the language and the thread sanitizer know.
constinit std::atomic<uint32_t> endedSlotOwners{0};

struct threadS {
    std::mutex mutex;
    std::condition_variable changed;
    threadFunction function = nullptr;
    void* argument = nullptr;
    pthread_t native{};
    uint32_t id = 0;
    uint32_t exitCode = 0;
    bool ended = false;
};

// A handle is one of these on the heap.
using threadReference = std::shared_ptr<threadS>;

threadS& threadOf(threadHandle handle) { return **static_cast<threadReference*>(handle); }

// Holds a thread's handle to itself, so that its end is noticed however it comes about.
pthread_key_t ownHandleKey() {
    static const pthread_key_t key = [] {
        pthread_key_t created{};
        pthread_key_create(&created, [](threadHandle handle) {
            threadS& thread = threadOf(handle);
            {
                const std::lock_guard guard(thread.mutex);
                thread.ended = true;
            }
            thread.changed.notify_all();
            closeThread(handle);
        });
        return created;
    }();
    return key;
}

threadHandle adoptOwnHandle(threadHandle handle) {
    pthread_setspecific(ownHandleKey(), handle);
    threadS& thread = threadOf(handle);
    const std::lock_guard guard(thread.mutex);
    thread.native = pthread_self();
    thread.id = threadId();
    thread.changed.notify_all();
    return handle;
}

threadHandle ownHandle() {
    const threadHandle handle = pthread_getspecific(ownHandleKey());
    return handle ? handle : adoptOwnHandle(new threadReference(std::make_shared<threadS>()));
}

void* runThread(threadHandle handle) {
    threadS& thread = threadOf(adoptOwnHandle(handle));
    thread.exitCode = static_cast<uint32_t>(thread.function(thread.argument));
    return nullptr;
}

_Unwind_Reason_Code exitAtEndOfStack(int, _Unwind_Action actions, _Unwind_Exception_Class, _Unwind_Exception*,
                                     _Unwind_Context*, void*) {
    if (actions & _UA_END_OF_STACK) pthread_exit(nullptr);
    return _URC_NO_REASON;
}

// pthread_exit unwinds too, but ends the process at a `catch (...)` that does not throw on, and Lua's never does. This
// unwinding starts anew when such a handler disposes of it. No locals: the address sanitizer would not see them go.
[[noreturn]] void unwindAndExit(_Unwind_Reason_Code = _URC_NO_REASON, _Unwind_Exception* = nullptr) {
    static constinit thread_local _Unwind_Exception unwinding{};
    unwinding.exception_cleanup = unwindAndExit;
    _Unwind_ForcedUnwind(&unwinding, exitAtEndOfStack, nullptr);
    std::abort();
}

} // namespace

uint32_t threadId() { return knownThreadId != 0 ? knownThreadId : learnThreadId(); }

uint32_t processId() { return static_cast<uint32_t>(getpid()); }

// Threads and processes share one range of ids.
bool isThreadAlive(uint32_t id) {
    const bool alive = isProcessAlive(id);
    endedSlotOwners.load(std::memory_order_acquire);
    return alive;
}

bool isProcessAlive(uint32_t id) {
    const auto pid = static_cast<pid_t>(id);
    if (pid <= 0 || (kill(pid, 0) != 0 && errno == ESRCH)) return false;

    // A process that has ended takes signals until its parent collects it. Its state stands after its name.
    const std::string status = readFile(fromUtf8("/proc/" + std::to_string(pid) + "/stat")).value_or("");
    const std::size_t nameEnd = status.rfind(')');
    return nameEnd == std::string::npos || status.compare(nameEnd, 3, ") Z") != 0;
}

threadHandle startThread(threadFunction function, void* argument, uint32_t& id) {
    id = 0;
    const auto thread = std::make_shared<threadS>();
    thread->function = function;
    thread->argument = argument;

    const threadHandle its = new threadReference(thread);
    pthread_t native{};
    if (pthread_create(&native, nullptr, runThread, its) != 0) {
        closeThread(its);
        return nullptr;
    }
    pthread_detach(native);

    std::unique_lock guard(thread->mutex);
    thread->changed.wait(guard, [&] { return thread->id != 0; });
    id = thread->id;
    return new threadReference(thread);
}

threadHandle currentThread() { return duplicateThread(ownHandle()); }

threadHandle duplicateThread(threadHandle thread) {
    return new threadReference(*static_cast<threadReference*>(thread));
}

void closeThread(threadHandle thread) { delete static_cast<threadReference*>(thread); }

bool isThreadRunning(threadHandle handle) {
    threadS& thread = threadOf(handle);
    const std::lock_guard guard(thread.mutex);
    return !thread.ended;
}

uint32_t waitForThread(threadHandle handle) {
    threadS& thread = threadOf(handle);
    std::unique_lock guard(thread.mutex);
    thread.changed.wait(guard, [&] { return thread.ended; });
    return thread.exitCode;
}

void terminateThread(threadHandle handle) {
    threadS& thread = threadOf(handle);
    const std::lock_guard guard(thread.mutex);
    if (!thread.ended) pthread_cancel(thread.native);
}

void exitThread(uint32_t exitCode) {
    threadOf(ownHandle()).exitCode = exitCode;
    unwindAndExit();
}

// PTHREAD_MUTEX_INITIALIZER is all zeros on Linux.
static_assert(sizeof(pthread_mutex_t) <= sizeof(lockC) && alignof(pthread_mutex_t) <= alignof(lockC));

void lockC::lock() { pthread_mutex_lock(reinterpret_cast<pthread_mutex_t*>(native_)); }

void lockC::unlock() { pthread_mutex_unlock(reinterpret_cast<pthread_mutex_t*>(native_)); }

threadSlot allocateThreadSlot() {
    pthread_key_t key = ~0u;
    pthread_key_create(&key, [](void*) { endedSlotOwners.fetch_add(1, std::memory_order_release); });
    return key;
}

void freeThreadSlot(threadSlot slot) { pthread_key_delete(slot); }

void* threadSlotValue(threadSlot slot) { return pthread_getspecific(slot); }

void setThreadSlotValue(threadSlot slot, void* value) { pthread_setspecific(slot, value); }

// Modules

// The search order is the module's own affair here: one with dependencies beside it has $ORIGIN in its run path.
moduleHandle loadModule(std::u16string_view path) {
    // Absolute, because the loader keeps the name as given and moduleFileName hands it out.
    std::error_code error;
    const auto file = std::filesystem::absolute(systemPath(path), error);
    return error ? nullptr : dlopen(file.c_str(), RTLD_NOW | RTLD_LOCAL);
}

moduleHandle loadModuleInFolder(std::u16string_view folder, std::u16string_view path) {
    // The way back is not by name: a name may hold what our paths cannot, such as a backslash or any byte.
    const fileC before(u".", O_PATH | O_DIRECTORY);
    const bool left = before.isOpen() && setCurrentFolder(folder);
    const moduleHandle module = loadModule(path);
    if (left && fchdir(before.descriptor()) != 0) debugOutput("cannot return to the current folder\n");
    return module;
}

void* findSymbol(moduleHandle module, const char* name) { return module ? dlsym(module, name) : nullptr; }

std::u16string_view moduleSuffix() { return u".so"; }

std::vector<moduleImageS> loadedModules() {
    std::vector<moduleImageS> modules;
    const auto addImage = [](dl_phdr_info* module, std::size_t, void* list) {
        uintptr_t begin = UINTPTR_MAX;
        uintptr_t end = 0;
        for (const auto* segment = module->dlpi_phdr; segment != module->dlpi_phdr + module->dlpi_phnum; ++segment) {
            if (segment->p_type != PT_LOAD) continue;
            begin = std::min<uintptr_t>(begin, segment->p_vaddr);
            end = std::max<uintptr_t>(end, segment->p_vaddr + segment->p_memsz);
        }
        if (begin < end) static_cast<decltype(modules)*>(list)->push_back({module->dlpi_addr + begin, end - begin});
        return 0;
    };
    dl_iterate_phdr(addImage, &modules);
    return modules;
}

std::u16string moduleFileName(const void* address) {
    Dl_info symbol{};
    void* module = nullptr;
    if (dladdr1(address, &symbol, &module, RTLD_DL_LINKMAP) == 0) return {};
    const char* name = static_cast<link_map*>(module)->l_name;
    return *name ? fromUtf8(name) : hostExecutable();
}

std::u16string hostExecutable() {
    std::error_code error;
    return fromUtf8(std::filesystem::read_symlink("/proc/self/exe", error).native());
}

// Environment and settings

std::vector<std::u16string> commandLine(int argc, const char* const* argv) {
    std::vector<std::u16string> arguments;
    for (int i = 0; i < argc; ++i) arguments.push_back(fromUtf8(argv[i]));
    return arguments;
}

std::optional<std::u16string> environmentVariable(std::u16string_view name) {
    const std::string prefix = toUtf8(name) + '=';
    const char* inOtherCase = nullptr;
    for (char** entry = environ; entry && *entry; ++entry) {
        // Bit 5 is all that the two cases of a letter differ in; this spares nearly every entry the call.
        if ((**entry | 0x20) != (prefix[0] | 0x20) || strncasecmp(*entry, prefix.c_str(), prefix.size()) != 0) continue;
        const std::string_view found = *entry;
        if (found.find('=') != prefix.size() - 1) continue;
        if (found.starts_with(prefix)) return fromUtf8(found.substr(prefix.size()));
        if (!inOtherCase) inOtherCase = *entry + prefix.size();
    }
    if (inOtherCase) return fromUtf8(inOtherCase);
    return std::nullopt;
}

void setEnvironmentVariable(std::u16string_view name, std::u16string_view value) {
    setenv(toUtf8(name).c_str(), toUtf8(value).c_str(), 1);
}

void removeEnvironmentVariable(std::u16string_view name) { unsetenv(toUtf8(name).c_str()); }

char16_t pathListSeparator() { return u':'; }

std::optional<std::u16string> readSystemSetting(settingRootE, std::u16string_view, std::u16string_view) {
    return std::nullopt;
}

// Files and folders

std::u16string systemFolder() { return {}; }

std::u16string temporaryFolder() {
    std::u16string folder = environmentVariable(u"TMPDIR").value_or(u"");
    if (folder.empty()) folder = u"/tmp";
    if (!folder.ends_with(u'/')) folder += u'/';
    return folder;
}

std::u16string userDataFolder() {
    if (auto folder = environmentVariable(u"XDG_CONFIG_HOME").value_or(u""); !folder.empty()) return folder;
    const std::u16string home = environmentVariable(u"HOME").value_or(u"");
    return home.empty() ? home : home + u"/.config";
}

std::u16string currentFolder() {
    std::error_code error;
    return fromUtf8(std::filesystem::current_path(error).native());
}

bool setCurrentFolder(std::u16string_view path) { return chdir(systemPath(path).c_str()) == 0; }

std::u16string nativePath(std::u16string_view path) {
    std::u16string native(path);
    std::replace(native.begin(), native.end(), u'\\', u'/');
    return native;
}

bool pathExists(std::u16string_view path) { return access(systemPath(path).c_str(), F_OK) == 0; }

bool isSameFile(std::u16string_view first, std::u16string_view second) {
    std::error_code error;
    return std::filesystem::equivalent(systemPath(first), systemPath(second), error);
}

std::optional<std::string> readFile(std::u16string_view path) {
    const fileC file(path, O_RDONLY);
    if (!file.isOpen()) return std::nullopt;
    std::string bytes;
    char block[4096];
    while (const ssize_t count = TEMP_FAILURE_RETRY(read(file.descriptor(), block, sizeof block))) {
        if (count < 0) return std::nullopt;
        bytes.append(block, static_cast<std::size_t>(count));
    }
    return bytes;
}

std::FILE* createFile(const std::filesystem::path& path) { return std::fopen(path.c_str(), "wbxe"); }

bool appendExclusively(std::u16string_view path, std::string_view bytes) {
    const fileC file(path, O_WRONLY | O_APPEND | O_CREAT);
    if (!file.isOpen() || flock(file.descriptor(), LOCK_EX | LOCK_NB) != 0) return false;
    return TEMP_FAILURE_RETRY(write(file.descriptor(), bytes.data(), bytes.size())) == std::ssize(bytes);
}

std::optional<localTimeS> modificationTime(std::u16string_view path) {
    struct stat status {};
    std::tm local{};
    if (stat(systemPath(path).c_str(), &status) != 0 || S_ISDIR(status.st_mode) ||
        !localtime_r(&status.st_mtim.tv_sec, &local))
        return std::nullopt;
    const auto milliseconds = int32_t(status.st_mtim.tv_nsec / 1'000'000);
    return localTimeS{local.tm_year + 1900, local.tm_mon + 1, local.tm_mday, local.tm_hour,
                      local.tm_min,         local.tm_sec,     milliseconds};
}

// Text

namespace {

constexpr const char* nativeUtf16 = std::endian::native == std::endian::little ? "UTF-16LE" : "UTF-16BE";

std::string iconvName(uint32_t codePage) {
    if (codePage > iso8859CodePages && codePage <= iso8859CodePages + 16)
        return "ISO-8859-" + std::to_string(codePage - iso8859CodePages);
    switch (codePage) {
    case 20127: return "US-ASCII";
    case 20866: return "KOI8-R";
    case 20932: return "EUC-JP";
    case 54936: return "GB18030";
    default: return "CP" + std::to_string(codePage);
    }
}

template<class Result, class View>
std::optional<Result> convert(const char* from, const char* to, View text) {
    // No encoding takes more units for one unit of another, nor for going back to its first shift state.
    constexpr std::size_t mostUnits = 4;
    Result result((text.size() + 1) * mostUnits, 0);
    auto* in = const_cast<char*>(reinterpret_cast<const char*>(text.data()));
    auto* out = reinterpret_cast<char*>(result.data());
    std::size_t inLeft = text.size() * sizeof text[0];
    std::size_t outLeft = result.size() * sizeof result[0];

    const iconv_t converter = iconv_open(to, from);
    if (reinterpret_cast<intptr_t>(converter) == -1) return std::nullopt;
    const bool converted = iconv(converter, &in, &inLeft, &out, &outLeft) != SIZE_MAX &&
                           iconv(converter, nullptr, nullptr, &out, &outLeft) != SIZE_MAX;
    iconv_close(converter);
    if (!converted) return std::nullopt;
    result.resize(result.size() - outLeft / sizeof result[0]);
    return result;
}

} // namespace

std::u16string fromLocal(std::string_view text) { return fromUtf8(text); }

std::string toLocal(std::u16string_view text) { return toUtf8(text); }

uint32_t localCodePage() { return utf8CodePage; }

std::optional<std::string> toCodePage(uint32_t codePage, std::u16string_view text) {
    return convert<std::string>(nativeUtf16, iconvName(codePage).c_str(), text);
}

std::optional<std::u16string> fromCodePage(uint32_t codePage, std::string_view bytes) {
    return convert<std::u16string>(iconvName(codePage).c_str(), nativeUtf16, bytes);
}

// Messages and windows

std::optional<std::u16string> caughtComErrorMessage() { return std::nullopt; }

void fatalBox(const char* caption, const char* text) { std::fprintf(stderr, "%s: %s\n", caption, text); }

void debugOutput(const char* text) { std::fputs(text, stderr); }

rectangleS foregroundRectangle() { return {}; }

windowHandle createBusyWindow(std::u16string_view text, const rectangleS&) { return new std::u16string(text); }

std::u16string busyWindowText(windowHandle window) { return *static_cast<std::u16string*>(window); }

void setBusyWindowText(windowHandle window, std::u16string_view text) { *static_cast<std::u16string*>(window) = text; }

void destroyBusyWindow(windowHandle window) { delete static_cast<std::u16string*>(window); }

} // namespace platform

#ifdef __SANITIZE_ADDRESS__
// GCC 12's leak check guesses the bounds of a module's thread-local block from its address, and crashes at exit when
// the block happens to lie 16 bytes into a page. It finds those blocks without the guess as well.
extern "C" [[gnu::visibility("default")]] const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }
#endif
