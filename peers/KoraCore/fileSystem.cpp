// The components for paths and folders: "tvxtools.pathname" and "Scripting.FileSystemObject".
#include "peers/KoraCore/collections.h"
#include "peers/KoraCore/systemPath.h"

#include <filesystem>
#include <set>

namespace {

using std::filesystem::path;

path pathOf(const mzComStringC& text) {
    if (text.contains('\0')) proxyThrowExecuteException("A path cannot hold a NUL character", "path");
    return systemPath(text.toStdWString());
}

mzComStringC textOf(const path& location) { return mzComStringC(location.u16string()); }

class pathnameC : public componentT<pathnameC> {
public:
    static constexpr namesS names{"pathnameC", "tvxtools.pathname"};
    static const proxyMethodEntry members[];

    explicit pathnameC(path held = {}) : path_(std::move(held)) {}

private:
    void append(const mzComStringC& piece) { path_ /= pathOf(piece); }
    mzIDispatchC folder() const { return new pathnameC(path_.parent_path()); }
    mzIDispatchC name() const { return new pathnameC(path_.filename()); }
    mzComStringC native() const { return textOf(path_); }

    // A file that is not there is no failure.
    void unlink() const {
        std::error_code error;
        if (std::filesystem::is_directory(path_, error) || (!std::filesystem::remove(path_, error) && error))
            proxyThrowExecuteException("Cannot delete '" + native() + "'", names.publicName);
    }

    path path_;
};

const proxyMethodEntry pathnameC::members[] = {
    method<&pathnameC::append>("append"),
    property<&pathnameC::folder>("Path"),
    property<&pathnameC::name>("Name"),
    method<&pathnameC::native>("native"),
    method<&pathnameC::unlink>("unlink"),
    member<&pathnameC::native>("", callMethod | callPropertyGet),
    {},
};

class folderFileC : public componentT<folderFileC> {
public:
    static constexpr namesS names{"folderFileC"};
    static const proxyMethodEntry members[];

    explicit folderFileC(mzComStringC name) : name_(std::move(name)) {}

private:
    mzComStringC name() const { return name_; }

    const mzComStringC name_;
};

const proxyMethodEntry folderFileC::members[] = {property<&folderFileC::name>("Name"), {}};

class folderC : public componentT<folderC> {
public:
    static constexpr namesS names{"folderC"};
    static const proxyMethodEntry members[];

    explicit folderC(path location) : path_(std::move(location)) {}

private:
    // In the order of their names, and without the folders.
    mzIDispatchC files() const {
        std::error_code error;
        const std::filesystem::directory_iterator entries(path_, error);
        if (error) proxyThrowExecuteException("Cannot read '" + textOf(path_) + "'", names.name);
        std::set<mzComStringC> sorted;
        for (const auto& entry : entries)
            if (entry.is_regular_file(error)) sorted.insert(textOf(entry.path().filename()));
        mzComVariantArrayC list;
        for (const mzComStringC& name : sorted) list << new folderFileC(name);
        return makeScriptList(std::move(list));
    }

    const path path_;
};

const proxyMethodEntry folderC::members[] = {property<&folderC::files>("Files"), {}};

class fileSystemC : public componentT<fileSystemC> {
public:
    static constexpr namesS names{"fileSystemC", "Scripting.FileSystemObject"};
    static const proxyMethodEntry members[];

private:
    mzIDispatchC getFolder(const mzComStringC& location) const {
        if (std::error_code error; !std::filesystem::is_directory(pathOf(location), error))
            proxyThrowExecuteException("There is no folder '" + location + "'", names.publicName);
        return new folderC(pathOf(location));
    }
};

const proxyMethodEntry fileSystemC::members[] = {method<&fileSystemC::getFolder>("GetFolder"), {}};

const bool pathnameAdded = addComponent<pathnameC>();
const bool fileSystemAdded = addComponent<fileSystemC>();

} // namespace
