#include "libs/KoraCore/interfaces/fileServices.h"

#include "libs/KoraCore/loader/values/path.h"
#include "libs/platform/export.h"
#include "libs/platform/platform.h"
#include "peers/KoraCore/permanent.h"
#include "peers/KoraCore/services/cells.h"
#include "peers/KoraCore/systemPath.h"

#include <filesystem>
#include <fstream>

namespace fs = std::filesystem;

struct fileStateS {
    bool isWritable() const { return stream.is_open() && mode != mzFileModeE::read; }

    fs::path path;
    std::fstream stream;
    mzFileModeE mode = mzFileModeE::read;
};

// Files hold UTF-8. One that is open for reading is read whole when its stream is made.
struct textStreamStateS {
    std::u16string_view rest() const { return std::u16string_view(text).substr(position); }

    std::shared_ptr<fileStateS> file;
    std::u16string text;
    size_t position = 0;
    bool writeFailed = false;
};

struct mzPathCellS : cellT<sharedTextC> {};
struct mzFileCellS : cellT<std::shared_ptr<fileStateS>> {};
struct mzTextStreamCellS {
    textStreamStateS content;
};

namespace {

fs::file_status statusOf(const fs::path& path) {
    std::error_code ignored;
    return fs::status(path, ignored);
}

sharedTextC joined(std::u16string_view folder, std::u16string_view name) {
    sharedTextC path(folder);
    if (!folder.empty() && !folder.ends_with(u'/') && !folder.ends_with(u'\\')) path.append(platform::nativePath(u"/"));
    path.append(name);
    return path;
}

class pathServiceC final : public permanentObjectT<mzIPathService2> {
    using handle = mzPathHandle;

    static std::u16string_view nameOf(handle path) { return viewOf(contentOf(path).items()); }
    static fs::file_status status(handle path) { return statusOf(systemPath(nameOf(path))); }

    mzResult queryInterface(const mzIIDS& wanted, mzComPtrC& out) override {
        return answerAs<mzIPathService>(this, wanted, out) ? mzOk : permanentObjectT::queryInterface(wanted, out);
    }

    mzResult create(const mzComStringC& text, handle* out) override { return issue(out, contentOf(text.handle())); }
    mzResult copy(handle source, handle* out) override { return issue(out, contentOf(source)); }
    mzResult assign(handle path, handle source) override { return store(path, contentOf(source)); }
    mzResult releaseHandle(handle path) override { return discard(&path); }

    mzResult text(handle path, mzComStringC& out) override { return deliver(out, contentOf(path)); }
    mzResult join(handle path, const mzComStringC& name, handle* out) override {
        return issue(out, joined(nameOf(path), viewOf(name.handle())));
    }
    mzResult addSuffix(handle path, const mzComStringC& suffix) override {
        return extend(path, viewOf(suffix.handle()));
    }
    mzResult tempFolder(handle path) override { return store(path, sharedTextC(platform::temporaryFolder())); }
    mzResult tempFileName(handle path, const mzComStringC& prefix, const mzComStringC& suffix) override {
        const mzComStringC name = randomFileName(prefix) + suffix;
        return store(path, joined(platform::temporaryFolder(), viewOf(name.handle())));
    }

    mzResult exists(handle path, bool* out) override { return answer(out, fs::exists(status(path))); }
    mzResult isFile(handle path, bool* out) override { return answer(out, fs::is_regular_file(status(path))); }
    mzResult isFolder(handle path, bool* out) override { return answer(out, fs::is_directory(status(path))); }

    // A file or an empty folder.
    mzResult remove(handle path, bool* out) override {
        std::error_code ignored;
        return answer(out, fs::remove(systemPath(nameOf(path)), ignored));
    }
    // Nothing is overwritten.
    mzResult copyTo(handle path, const mzComStringC& destination, bool* out) override {
        std::error_code ignored;
        return answer(out, fs::copy_file(systemPath(nameOf(path)), systemPath(viewOf(destination.handle())), ignored));
    }
};

class fileServiceC final : public permanentObjectT<mzIFileService> {
    using handle = mzFileHandle;

    mzResult create(handle* out) override { return issue(out, std::make_shared<fileStateS>()); }
    mzResult createNamed(const mzComStringC& name, handle* out) override {
        create(out);
        return answer(&(*out)->content->path, systemPath(viewOf(name.handle())));
    }
    mzResult releaseHandle(handle* file) override { return discard(file); }

    mzResult open(mzFileModeE mode, handle file, bool* out) override {
        if (!file || file->content->stream.is_open() || fs::is_directory(statusOf(file->content->path)))
            return answer(out, false);
        const auto access = mode == mzFileModeE::write    ? std::ios::out
                            : mode == mzFileModeE::append ? std::ios::app
                                                          : std::ios::in;
        file->content->mode = mode;
        file->content->stream.open(file->content->path, access | std::ios::binary);
        return isOpen(file, out);
    }
    mzResult close(handle file) override { return file && file->content->stream.rdbuf()->close() ? mzOk : mzFailed; }

    mzResult exists(handle file, bool* out) override {
        return answer(out, file && fs::is_regular_file(statusOf(file->content->path)));
    }
    mzResult isOpen(handle file, bool* out) override { return answer(out, file && file->content->stream.is_open()); }
    mzResult isWritable(handle file, bool* out) override { return answer(out, file && file->content->isWritable()); }
};

class textStreamServiceC final : public permanentObjectT<mzITextStreamService> {
    using handle = mzTextStreamHandle;

    mzResult create(mzFileHandle file, handle* out) override {
        if (!file) return mzFailed;
        std::string bytes;
        if (!file->content->isWritable()) bytes.assign(std::istreambuf_iterator<char>(file->content->stream), {});
        return issue(out, {file->content, platform::fromUtf8(bytes)});
    }
    mzResult releaseHandle(handle* stream) override { return discard(stream); }

    mzResult write(const mzComStringC& text, handle stream) override {
        if (!stream) return mzFailed;
        fileStateS& file = *stream->content.file;
        if (file.isWritable() && file.stream << text.toStdString() << std::flush) return mzOk;
        stream->content.writeFailed = true;
        return mzFailed;
    }
    mzResult writeLine(const mzComStringC& text, handle stream) override { return write(text + u"\n", stream); }

    mzResult read(uint32_t count, handle stream, mzComStringC& out) override {
        if (!stream) return mzFailed;
        const auto taken = stream->content.rest().substr(0, count);
        stream->content.position += taken.size();
        return deliver(out, sharedTextC(taken));
    }
    mzResult readAll(handle stream, mzComStringC& out) override { return read(mzComStringC::all, stream, out); }
    mzResult readLine(uint32_t longest, handle stream, mzComStringC& out) override {
        if (!stream) return mzFailed;
        read(uint32_t(std::min<size_t>(longest, stream->content.rest().find_first_of(u"\r\n"))), stream, out);
        for (const char16_t lineEnd : {u'\r', u'\n'}) {
            if (stream->content.rest().starts_with(lineEnd)) ++stream->content.position;
        }
        return mzOk;
    }

    mzResult status(handle stream, int32_t* out) override { return answer(out, stream && stream->content.writeFailed); }
    mzResult atEnd(handle stream, bool* out) override { return answer(out, !stream || stream->content.rest().empty()); }
};

} // namespace

KORA_EXPORT void getPathService(void** slot) { handOutService(permanent<pathServiceC>(), slot); }
KORA_EXPORT void getFileService(void** slot) { handOutService(permanent<fileServiceC>(), slot); }
KORA_EXPORT void getTextStreamService(void** slot) { handOutService(permanent<textStreamServiceC>(), slot); }
