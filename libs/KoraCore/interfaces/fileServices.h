// The engine's services behind mzComPathC, mzComFileC and mzComTextStreamC.
// A test, and an operation that may not succeed, answers through its last argument.
#pragma once

#include "libs/KoraCore/interfaces/handles.h"
#include "libs/KoraCore/interfaces/objects.h"

struct mzIPathService : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIPathService");
    static constexpr const char* getter = "getPathService";

    virtual mzResult create(const mzComStringC& text, mzPathHandle* out) = 0;
    virtual mzResult operation2(mzPathHandle*) { return mzFailed; }
    virtual mzResult exists(mzPathHandle path, bool* out) = 0;
    virtual mzResult isFile(mzPathHandle path, bool* out) = 0;
    virtual mzResult isFolder(mzPathHandle path, bool* out) = 0;
    virtual mzResult test6(mzPathHandle, bool*) { return mzFailed; }
    virtual mzResult test7(mzPathHandle, bool*) { return mzFailed; }
    virtual mzResult text(mzPathHandle path, mzComStringC& out) = 0;
    virtual mzResult join(mzPathHandle path, const mzComStringC& name, mzPathHandle* out) = 0;
    virtual mzResult text10(mzPathHandle, mzComStringC&) { return mzFailed; }
    virtual mzResult addSuffix(mzPathHandle path, const mzComStringC& suffix) = 0;
    virtual mzResult remove(mzPathHandle path, bool* out) = 0;
    virtual mzResult copyTo(mzPathHandle path, const mzComStringC& destination, bool* out) = 0;
    virtual mzResult test14(mzPathHandle, bool*) { return mzFailed; }
    virtual mzResult path15(mzPathHandle, mzPathHandle*) { return mzFailed; }
    virtual mzResult text16(mzPathHandle, mzComStringC&) { return mzFailed; }
    virtual mzResult text17(mzPathHandle, mzComStringC&) { return mzFailed; }
    virtual mzResult path18(mzPathHandle, mzPathHandle*) { return mzFailed; }
};

// Not every engine has it.
struct mzIPathService2 : mzIPathService {
    static constexpr mzIIDS iid = iidFromName("mzIPathService2");

    virtual mzResult releaseHandle(mzPathHandle path) = 0;
    virtual mzResult copy(mzPathHandle source, mzPathHandle* out) = 0;
    virtual mzResult assign(mzPathHandle path, mzPathHandle source) = 0;
    virtual mzResult tempFileName(mzPathHandle path, const mzComStringC& prefix, const mzComStringC& suffix) = 0;
    virtual mzResult tempFolder(mzPathHandle path) = 0;
};

// Writing empties the file first; writing and appending create a missing one.
enum class mzFileModeE : uint32_t { read, write, append };

struct mzIFileService : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIFileService");
    static constexpr const char* getter = "getFileService";

    virtual mzResult create(mzFileHandle* out) = 0;
    virtual mzResult createNamed(const mzComStringC& name, mzFileHandle* out) = 0;
    virtual mzResult releaseHandle(mzFileHandle* file) = 0;
    virtual mzResult exists(mzFileHandle file, bool* out) = 0;
    virtual mzResult open(mzFileModeE mode, mzFileHandle file, bool* out) = 0;
    virtual mzResult close(mzFileHandle file) = 0;
    virtual mzResult isOpen(mzFileHandle file, bool* out) = 0;
    virtual mzResult isWritable(mzFileHandle file, bool* out) = 0;
};

struct mzITextStreamService : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzITextStreamService");
    static constexpr const char* getter = "getTextStreamService";

    virtual mzResult create(mzFileHandle file, mzTextStreamHandle* out) = 0;
    virtual mzResult releaseHandle(mzTextStreamHandle* stream) = 0;
    virtual mzResult write(const mzComStringC& text, mzTextStreamHandle stream) = 0;
    virtual mzResult read(uint32_t count, mzTextStreamHandle stream, mzComStringC& out) = 0;
    virtual mzResult readAll(mzTextStreamHandle stream, mzComStringC& out) = 0;
    virtual mzResult readLine(uint32_t longest, mzTextStreamHandle stream, mzComStringC& out) = 0;
    virtual mzResult writeLine(const mzComStringC& text, mzTextStreamHandle stream) = 0;
    virtual mzResult status(mzTextStreamHandle stream, int32_t* out) = 0;
    virtual mzResult atEnd(mzTextStreamHandle stream, bool* out) = 0;
};
