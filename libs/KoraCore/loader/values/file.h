// A file, and the text in it, held by the engine's file and text-stream services.
// A stream is made for a file that is open, and may outlive the mzComFileC.
#pragma once

#include "libs/KoraCore/interfaces/fileServices.h"
#include "libs/KoraCore/loader/values/text.h"

mzIFileService* fileService();
mzITextStreamService* textStreamService();

class mzComFileC {
public:
    mzComFileC();
    explicit mzComFileC(const mzComStringC& name);
    mzComFileC(const mzComFileC&) = delete;
    mzComFileC& operator=(const mzComFileC&) = delete;
    ~mzComFileC();

    mzFileHandle handle() const { return handle_; }

    bool exists() const;
    bool open(mzFileModeE mode);
    mzResult close();
    bool isOpen() const;
    bool isWritable() const;

private:
    mzFileHandle handle_ = nullptr;
};

class mzComTextStreamC {
public:
    explicit mzComTextStreamC(const mzComFileC& file);
    mzComTextStreamC(const mzComTextStreamC&) = delete;
    mzComTextStreamC& operator=(const mzComTextStreamC&) = delete;
    ~mzComTextStreamC();

    void write(const mzComStringC& text);
    void writeLine(const mzComStringC& text);

    mzComStringC read(uint32_t count);
    mzComStringC readAll();
    // Without its line end. Of a longer line the rest is left for the next read.
    mzComStringC readLine(uint32_t longest = mzComStringC::all);
    bool atEnd() const;

    // 0 until a write has failed.
    int32_t status() const;

private:
    mzTextStreamHandle handle_ = nullptr;
};
