/*
 * Carries out the platform calls through Win32 and the C runtime. Text comes in as UTF-16 in
 * char16_t, is copied to wchar_t for the system's wide calls and copied back on the way out; file
 * and module paths first pass through systemPath. Files are opened through openFile, whose handle
 * closes itself, while the thread handles given out are raw and end with closeThread. Calls that
 * return text share wholeText, which grows its buffer until the answer fits, and code page
 * conversions share convert, which asks for the length first.
 */
#include "libs/platform/codePages.h"
#include "libs/platform/newFile.h"
#include "libs/platform/platform.h"

#include <algorithm>
#include <climits>
#include <memory>

#define WIN32_LEAN_AND_MEAN
#define PSAPI_VERSION 2 // The module calls are kernel32's, so that no further library is imported.
#include <windows.h>

#include <comdef.h>
#include <fcntl.h>
#include <io.h>
#include <process.h>
#include <psapi.h>
#include <shellapi.h>
#include <shlobj.h>
#include <sys/stat.h>

namespace platform {
namespace {

// A plain copy of units is enough, because wchar_t has 16 bits on Windows; surrogate pairs pass
// through unchanged.
std::wstring wide(std::u16string_view text) { return {text.begin(), text.end()}; }

std::u16string fromWide(std::wstring_view text) { return {text.begin(), text.end()}; }

// The system would cut a path at a NUL and reach another file; the empty path names none.
std::wstring systemPath(std::u16string_view path) {
    return path.find(u'\0') == path.npos ? wide(nativePath(path)) : L"";
}

// For the calls that fill a buffer and answer with the length, or with no less than the capacity when it is too small.
template<class Call>
std::u16string wholeText(Call call) {
    std::wstring buffer(MAX_PATH, 0);
    for (;;) {
        const auto length = static_cast<std::size_t>(call(buffer.data(), static_cast<DWORD>(buffer.size())));
        // On success the length leaves out the terminator, so it is below the capacity. A failed
        // call answers 0 and so yields empty text.
        if (length < buffer.size()) return fromWide({buffer.data(), length});
        // Some calls answer with the size they need, others just with the capacity, so doubling
        // guarantees progress. From 260, an answer of 260 leads to 520, and an answer of 700 leads
        // to 701.
        buffer.resize(std::max(length + 1, 2 * buffer.size()));
    }
}

using ownedHandle = std::unique_ptr<void, decltype(&CloseHandle)>;

// CreateFileW reports failure as INVALID_HANDLE_VALUE, the Open calls as null. Folding both into
// null lets callers test the pointer, and unique_ptr never closes a null.
ownedHandle own(HANDLE handle) { return {handle == INVALID_HANDLE_VALUE ? nullptr : handle, CloseHandle}; }

ownedHandle openFile(std::u16string_view path, DWORD access, DWORD sharing, DWORD creation) {
    return own(
        CreateFileW(systemPath(path).c_str(), access, sharing, nullptr, creation, FILE_ATTRIBUTE_NORMAL, nullptr));
}

} // namespace

// Processes and threads

namespace {

// A wait, because the exit code that stands for "still active" is also one that can be returned.
bool isRunning(HANDLE handle) { return WaitForSingleObject(handle, 0) == WAIT_TIMEOUT; }

// What we may not open is there nevertheless.
bool isAlive(HANDLE opened) { return opened ? isRunning(own(opened).get()) : GetLastError() == ERROR_ACCESS_DENIED; }

// Takes both values through the single pointer that _beginthreadex passes on. The new thread owns
// the block once it has been started; until then startThread does.
struct startBlockS {
    threadFunction function;
    void* argument;
};

unsigned __stdcall runThread(void* block) {
    // Freed first: the function may leave through exitThread.
    const startBlockS start = *static_cast<startBlockS*>(block);
    delete static_cast<startBlockS*>(block);
    return static_cast<unsigned>(start.function(start.argument));
}

} // namespace

uint32_t threadId() { return GetCurrentThreadId(); }

uint32_t processId() { return GetCurrentProcessId(); }

// SYNCHRONIZE is the one right that the wait in isRunning needs. Asking for more would have more
// threads refuse to be opened.
bool isThreadAlive(uint32_t id) { return isAlive(OpenThread(SYNCHRONIZE, FALSE, id)); }

bool isProcessAlive(uint32_t id) { return isAlive(OpenProcess(SYNCHRONIZE, FALSE, id)); }

threadHandle startThread(threadFunction function, void* argument, uint32_t& id) {
    auto* block = new startBlockS{function, argument};
    const auto thread = reinterpret_cast<HANDLE>(_beginthreadex(nullptr, 0, runThread, block, 0, &id));
    // After success the block must not be touched here: the new thread may already have deleted
    // it. After failure no thread will, so it is deleted on the spot.
    if (!thread) {
        delete block;
        id = 0;
    }
    return thread;
}

// GetCurrentThread gives a pseudo handle that means whichever thread uses it. The duplicate is a
// real handle, which keeps meaning this thread when passed to another and has to be closed.
threadHandle currentThread() { return duplicateThread(GetCurrentThread()); }

threadHandle duplicateThread(threadHandle thread) {
    HANDLE duplicate = nullptr;
    DuplicateHandle(GetCurrentProcess(), thread, GetCurrentProcess(), &duplicate, THREAD_ALL_ACCESS, FALSE, 0);
    return duplicate;
}

void closeThread(threadHandle thread) { CloseHandle(thread); }

bool isThreadRunning(threadHandle thread) { return isRunning(thread); }

uint32_t waitForThread(threadHandle thread) {
    DWORD exitCode = 0;
    WaitForSingleObject(thread, INFINITE);
    // Asked only after the wait, since a thread that still runs would report the "still active"
    // code instead of its own.
    GetExitCodeThread(thread, &exitCode);
    return exitCode;
}

void terminateThread(threadHandle thread) { TerminateThread(thread, 0); }

void exitThread(uint32_t exitCode) {
    // The locks that the thread holds keep its id. A handle that stays open has Windows give that to no other thread.
    currentThread();
    // Ends the thread at once, without running the destructors of objects on its stack. Unlike
    // _endthread it leaves the handle from startThread open, so waitForThread can still fetch the
    // exit code.
    _endthreadex(exitCode);
}

static_assert(sizeof(SRWLOCK) <= sizeof(lockC));

// The system's lock lives in lockC's own storage. It is not recursive: a thread that locks it
// twice waits for itself, and the thread that locked it has to unlock it.
void lockC::lock() { AcquireSRWLockExclusive(reinterpret_cast<SRWLOCK*>(native_)); }

void lockC::unlock() { ReleaseSRWLockExclusive(reinterpret_cast<SRWLOCK*>(native_)); }

// A new slot reads as null in every thread. The system does nothing with the values when a thread
// ends or the slot is freed, so whatever they point to is for the slot's user to release.
threadSlot allocateThreadSlot() { return TlsAlloc(); }

void freeThreadSlot(threadSlot slot) { TlsFree(slot); }

void* threadSlotValue(threadSlot slot) { return TlsGetValue(slot); }

void setThreadSlotValue(threadSlot slot, void* value) { TlsSetValue(slot, value); }

// Modules

namespace {

std::u16string fileNameOf(HMODULE module) {
    return wholeText([&](wchar_t* buffer, DWORD capacity) { return GetModuleFileNameW(module, buffer, capacity); });
}

} // namespace

moduleHandle loadModule(std::u16string_view path) {
    // With this flag and an absolute path, the search for the module's own dependencies starts in
    // the module's folder instead of the executable's.
    return LoadLibraryExW(systemPath(path).c_str(), nullptr, LOAD_WITH_ALTERED_SEARCH_PATH);
}

moduleHandle loadModuleInFolder(std::u16string_view folder, std::u16string_view path) {
    const std::u16string before = currentFolder();
    setCurrentFolder(folder);
    const moduleHandle module = loadModule(path);
    // The current folder belongs to the whole process, so it is put back whether or not the module
    // was loaded.
    setCurrentFolder(before);
    return module;
}

void* findSymbol(moduleHandle module, const char* name) {
    return module ? reinterpret_cast<void*>(GetProcAddress(static_cast<HMODULE>(module), name)) : nullptr;
}

std::u16string_view moduleSuffix() { return u".dll"; }

std::vector<moduleImageS> loadedModules() {
    const HANDLE process = GetCurrentProcess();
    std::vector<HMODULE> handles(256);
    for (bool complete = false; !complete;) {
        const auto capacity = static_cast<DWORD>(handles.size() * sizeof(HMODULE));
        DWORD needed = 0;
        // The call reports the bytes it needs even when the array is too small. On 64 bits, 256
        // handles make 2048 bytes; if 2400 are needed, the array grows to 300 handles and the loop
        // asks again, as more modules may have been loaded meanwhile. The last round cuts the
        // array to the handles really filled in.
        if (!EnumProcessModules(process, handles.data(), capacity, &needed)) return {};
        complete = needed <= capacity;
        handles.resize(needed / sizeof(HMODULE));
    }

    std::vector<moduleImageS> modules;
    for (const HMODULE handle : handles) {
        MODULEINFO image{};
        // A module for which the system gives no information, such as one unloaded since the
        // listing, is left out.
        if (GetModuleInformation(process, handle, &image, sizeof image))
            modules.push_back({reinterpret_cast<uintptr_t>(image.lpBaseOfDll), image.SizeOfImage});
    }
    return modules;
}

std::u16string moduleFileName(const void* address) {
    constexpr DWORD flags = GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS | GET_MODULE_HANDLE_EX_FLAG_UNCHANGED_REFCOUNT;
    HMODULE module = nullptr;
    // Any address inside the module will do. Null is turned away first, because the call would
    // take it for the executable. The reference count stays unchanged, so there is nothing to free
    // afterwards.
    if (!address || !GetModuleHandleExW(flags, static_cast<const wchar_t*>(address), &module)) return {};
    return fileNameOf(module);
}

std::u16string hostExecutable() { return fileNameOf(nullptr); }

// Environment and settings

// The arguments of `main` have lost whatever the ANSI code page cannot hold.
std::vector<std::u16string> commandLine(int, const char* const*) {
    int count = 0;
    // The pointers and the strings lie in one block, so a single LocalFree releases them all. It
    // is null when parsing fails, and the list then stays empty.
    const std::unique_ptr<wchar_t*[], decltype(&LocalFree)> texts(CommandLineToArgvW(GetCommandLineW(), &count),
                                                                  LocalFree);
    std::vector<std::u16string> arguments;
    for (int i = 0; texts && i < count; ++i) arguments.push_back(fromWide(texts[i]));
    return arguments;
}

std::optional<std::u16string> environmentVariable(std::u16string_view name) {
    const std::wstring wideName = wide(name);
    // With no room at all, even an empty value asks for its terminator.
    if (GetEnvironmentVariableW(wideName.c_str(), nullptr, 0) == 0) return std::nullopt;
    // A value "abc" answers 4 to the question above and 3 here. An empty value answers 1 and then
    // 0, and so comes back as empty text, distinct from a variable that is not set.
    return wholeText(
        [&](wchar_t* buffer, DWORD capacity) { return GetEnvironmentVariableW(wideName.c_str(), buffer, capacity); });
}

void setEnvironmentVariable(std::u16string_view name, std::u16string_view value) {
    SetEnvironmentVariableW(wide(name).c_str(), wide(value).c_str());
}

// A null value deletes the variable, whereas empty text would leave it defined.
void removeEnvironmentVariable(std::u16string_view name) { SetEnvironmentVariableW(wide(name).c_str(), nullptr); }

char16_t pathListSeparator() { return u';'; }

std::optional<std::u16string> readSystemSetting(settingRootE root, std::u16string_view key, std::u16string_view name) {
    HKEY opened = nullptr;
    const HKEY rootKey = root == settingRootE::user ? HKEY_CURRENT_USER : HKEY_LOCAL_MACHINE;
    if (RegOpenKeyExW(rootKey, wide(key).c_str(), 0, KEY_READ, &opened) != ERROR_SUCCESS) return std::nullopt;
    const std::unique_ptr<HKEY__, decltype(&RegCloseKey)> closer(opened, RegCloseKey);

    std::u16string value;
    DWORD type = REG_NONE;
    DWORD byteCount = MAX_PATH * sizeof(char16_t);
    LSTATUS status = ERROR_MORE_DATA;
    while (status == ERROR_MORE_DATA) {
        // Rounded up, as a value may have an odd number of bytes: 7 bytes need 4 units. When the
        // room is too small, the query puts the size it needs into byteCount, and the loop goes
        // round again even if the value has grown in between.
        value.resize((byteCount + 1) / sizeof(char16_t));
        status = RegQueryValueExW(opened, wide(name).c_str(), nullptr, &type, reinterpret_cast<BYTE*>(value.data()),
                                  &byteCount);
    }
    if (status != ERROR_SUCCESS) return std::nullopt;

    value.resize(byteCount / sizeof(char16_t));
    // Stored strings may end with no NUL, one or several, so all trailing ones go. If nothing else
    // is there, npos + 1 wraps to 0 and the whole text is erased. Other types come back as their
    // raw bytes, a REG_DWORD as two units, and variables in a REG_EXPAND_SZ are not expanded.
    if (type == REG_SZ || type == REG_EXPAND_SZ) value.erase(value.find_last_not_of(u'\0') + 1);
    return value;
}

// Files and folders

std::u16string systemFolder() { return wholeText(GetWindowsDirectoryW); }

std::u16string temporaryFolder() {
    // GetTempPathW takes the capacity before the buffer, hence the lambda that swaps them. The
    // folder it returns ends with a backslash.
    return wholeText([](wchar_t* buffer, DWORD capacity) { return GetTempPathW(capacity, buffer); });
}

std::u16string userDataFolder() {
    wchar_t folder[MAX_PATH];
    // The call takes no capacity and relies on a buffer of MAX_PATH units. Anything but S_OK,
    // including S_FALSE for a folder that does not exist, gives empty text.
    if (SHGetFolderPathW(nullptr, CSIDL_APPDATA, nullptr, SHGFP_TYPE_CURRENT, folder) != S_OK) return {};
    return fromWide(folder);
}

std::u16string currentFolder() {
    return wholeText([](wchar_t* buffer, DWORD capacity) { return GetCurrentDirectoryW(capacity, buffer); });
}

bool setCurrentFolder(std::u16string_view path) { return SetCurrentDirectoryW(systemPath(path).c_str()); }

std::u16string nativePath(std::u16string_view path) {
    std::u16string native(path);
    std::replace(native.begin(), native.end(), u'/', u'\\');
    return native;
}

bool pathExists(std::u16string_view path) {
    return GetFileAttributesW(systemPath(path).c_str()) != INVALID_FILE_ATTRIBUTES;
}

bool isSameFile(std::u16string_view first, std::u16string_view second) {
    // Both stay open until they are compared: some file systems number a file only while it is open.
    const ownedHandle files[] = {openFile(first, 0, FILE_SHARE_READ | FILE_SHARE_WRITE, OPEN_EXISTING),
                                 openFile(second, 0, FILE_SHARE_READ | FILE_SHARE_WRITE, OPEN_EXISTING)};
    BY_HANDLE_FILE_INFORMATION a{}, b{};
    // Volume number and file index together identify a file, so two hard links to it count as the
    // same. A file that could not be opened has a null handle, for which the query fails, so two
    // missing files are not the same.
    return GetFileInformationByHandle(files[0].get(), &a) && GetFileInformationByHandle(files[1].get(), &b) &&
           a.dwVolumeSerialNumber == b.dwVolumeSerialNumber && a.nFileIndexHigh == b.nFileIndexHigh &&
           a.nFileIndexLow == b.nFileIndexLow;
}

std::optional<std::string> readFile(std::u16string_view path) {
    const ownedHandle file = openFile(path, GENERIC_READ, FILE_SHARE_READ | FILE_SHARE_WRITE, OPEN_EXISTING);
    if (!file) return std::nullopt;
    std::string bytes;
    char block[4096];
    // A successful read of 0 bytes marks the end of the file and returns from the body. The loop
    // ends by itself only when a read fails, and what was read until then is dropped.
    for (DWORD count = 0; ReadFile(file.get(), block, sizeof block, &count, nullptr); bytes.append(block, count)) {
        if (count == 0) return bytes;
    }
    return std::nullopt;
}

std::FILE* createFile(const std::filesystem::path& path) {
    // _O_EXCL makes the call fail if the name is taken, which replaceFile relies on to move to its
    // next number. _O_NOINHERIT keeps child processes from holding the file open.
    constexpr int flags = _O_CREAT | _O_EXCL | _O_WRONLY | _O_BINARY | _O_NOINHERIT;
    const int descriptor = _wopen(path.c_str(), flags, _S_IREAD | _S_IWRITE);
    return descriptor < 0 ? nullptr : _fdopen(descriptor, "wb");
}

bool appendExclusively(std::u16string_view path, std::string_view bytes) {
    // Sharing nothing makes the open fail while somebody else has the file open, and keeps others
    // out until the handle closes. The append right without the general write right puts the bytes
    // at the end of the file.
    const ownedHandle file = openFile(path, FILE_APPEND_DATA, 0, OPEN_ALWAYS);
    DWORD written = 0;
    return file && WriteFile(file.get(), bytes.data(), static_cast<DWORD>(bytes.size()), &written, nullptr) &&
           written == bytes.size();
}

std::optional<localTimeS> modificationTime(std::u16string_view path) {
    const ownedHandle file = openFile(path, 0, FILE_SHARE_READ | FILE_SHARE_WRITE | FILE_SHARE_DELETE, OPEN_EXISTING);
    FILETIME written{};
    SYSTEMTIME utc{}, local{};
    if (!file || !GetFileTime(file.get(), nullptr, nullptr, &written) || !FileTimeToSystemTime(&written, &utc) ||
        !SystemTimeToTzSpecificLocalTime(nullptr, &utc, &local))
        return std::nullopt;
    return localTimeS{local.wYear,   local.wMonth,  local.wDay,         local.wHour,
                      local.wMinute, local.wSecond, local.wMilliseconds};
}

// Text

namespace {

// `call` is asked for the length first and then fills the result. The system's calls take empty input for an error.
template<class Result, class Call>
std::optional<Result> convert(uint32_t codePage, std::size_t inputLength, Call call) {
    // The system's calls take lengths as int, so longer input is refused rather than cut off by
    // the casts.
    if (!IsValidCodePage(codePage) || inputLength > INT_MAX) return std::nullopt;
    if (inputLength == 0) return Result();
    // The units that the first call announces are the size of the result; "é" to UTF-8 announces
    // 2. A count of 0 means an error, as empty input has already been dealt with. Input lengths
    // are passed explicitly, so no terminator is counted.
    Result result(static_cast<std::size_t>(call(nullptr, 0)), 0);
    if (result.empty() || call(result.data(), static_cast<int>(result.size())) == 0) return std::nullopt;
    return result;
}

std::optional<std::u16string> widen(uint32_t codePage, DWORD flags, std::string_view bytes) {
    return convert<std::u16string>(codePage, bytes.size(), [&](char16_t* buffer, int capacity) {
        return MultiByteToWideChar(codePage, flags, bytes.data(), static_cast<int>(bytes.size()),
                                   reinterpret_cast<wchar_t*>(buffer), capacity);
    });
}

} // namespace

// Without flags, invalid bytes do not fail the conversion, whereas fromCodePage refuses them.
std::u16string fromLocal(std::string_view text) { return widen(GetACP(), 0, text).value_or(u""); }

std::string toLocal(std::u16string_view text) { return toCodePage(GetACP(), text).value_or(""); }

uint32_t localCodePage() { return GetACP(); }

std::optional<std::string> toCodePage(uint32_t codePage, std::u16string_view text) {
    return convert<std::string>(codePage, text.size(), [&](char* buffer, int capacity) {
        // The last two arguments have to be null for UTF-8. With no default character named, what
        // the code page lacks is replaced by the system's own substitute and not reported.
        return WideCharToMultiByte(codePage, 0, reinterpret_cast<const wchar_t*>(text.data()),
                                   static_cast<int>(text.size()), buffer, capacity, nullptr, nullptr);
    });
}

std::optional<std::u16string> fromCodePage(uint32_t codePage, std::string_view bytes) {
    return widen(codePage, MB_ERR_INVALID_CHARS, bytes);
}

// Messages and windows

std::optional<std::u16string> caughtComErrorMessage() {
    try {
        // Throws the exception being handled once more to learn its type, so this may only be
        // called from within a handler; with no exception in flight, it would end the process.
        throw;
    } catch (const _com_error& error) {
        const char* system = error.ErrorMessage();
        std::u16string message = system && *system ? fromLocal(system) : u"unknown";
        if (IErrorInfo* information = error.ErrorInfo()) {
            // ErrorInfo hands over a reference of its own. Only its presence matters here, so it
            // is released at once.
            information->Release();
            message += u'-';
            for (const _bstr_t& part : {error.Description(), error.Source()})
                if (const wchar_t* text = part) message += fromWide(text);
        }
        return message;
    } catch (...) {
        return std::nullopt;
    }
}

void fatalBox(const char* caption, const char* text) { MessageBoxA(nullptr, text, caption, MB_OK); }

void debugOutput(const char* text) { OutputDebugStringA(text); }

rectangleS foregroundRectangle() {
    const HWND foreground = GetForegroundWindow();
    RECT place{};
    // There may be no foreground window, for instance while activation passes from one to another;
    // the desktop's rectangle then stands in.
    GetWindowRect(foreground ? foreground : GetDesktopWindow(), &place);
    return {place.left, place.top, place.right, place.bottom};
}

windowHandle createBusyWindow(std::u16string_view text, const rectangleS& place) {
    // The system's button class draws its text itself, so no window class has to be registered.
    // Win32 wants a width and height: edges at 100 and 500 make 400.
    return CreateWindowExW(0, L"button", wide(text).c_str(), WS_POPUP | WS_VISIBLE | BS_FLAT, place.left, place.top,
                           place.right - place.left, place.bottom - place.top, GetDesktopWindow(), nullptr,
                           GetModuleHandleW(nullptr), nullptr);
}

std::u16string busyWindowText(windowHandle window) {
    // One unit more for the terminator. The announced length may exceed the real one, so the text
    // is cut at the terminator below.
    std::wstring text(static_cast<std::size_t>(GetWindowTextLengthW(static_cast<HWND>(window))) + 1, 0);
    GetWindowTextW(static_cast<HWND>(window), text.data(), static_cast<int>(text.size()));
    return fromWide(text.c_str());
}

void setBusyWindowText(windowHandle window, std::u16string_view text) {
    SetWindowTextW(static_cast<HWND>(window), wide(text).c_str());
    SetForegroundWindow(static_cast<HWND>(window));
    // Paints at once instead of waiting for the message loop, so that the new text shows even if
    // the thread goes straight on working.
    UpdateWindow(static_cast<HWND>(window));
}

// Has to run on the thread that created the window, since DestroyWindow refuses windows of other
// threads.
void destroyBusyWindow(windowHandle window) {
    ShowWindow(static_cast<HWND>(window), SW_HIDE);
    DestroyWindow(static_cast<HWND>(window));
}

} // namespace platform
