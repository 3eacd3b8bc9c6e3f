#include "libs/KoraCore/loader/values/path.h"

#include "libs/KoraCore/interfaces/fileServices.h"
#include "libs/KoraCore/loader/engine/serviceCalls.h"
#include "libs/platform/platform.h"

#include <random>

mzIPathService* pathService() { return engineService<mzIPathService>(); }

namespace {

// An engine without the extension has no way to release a path, and leaves copies and temporary names to us.
mzComPtrT<mzIPathService2> extension() { return queryAs<mzIPathService2>(pathService()); }

} // namespace

mzComPathC::mzComPathC(const mzComStringC& text) { pathService()->create(text, &handle_); }

mzComPathC::mzComPathC(const mzComPathC& other) {
    if (const auto service = extension())
        service->copy(other.handle_, &handle_);
    else
        pathService()->create(other.toString(), &handle_);
}

mzComPathC::~mzComPathC() {
    if (const auto service = extension()) service->releaseHandle(handle_);
}

mzComPathC& mzComPathC::operator=(const mzComPathC& other) {
    if (const auto service = extension())
        service->assign(handle_, other.handle_);
    else
        pathService()->create(other.toString(), &handle_);
    return *this;
}

bool mzComPathC::exists() const { return askService<bool>(&mzIPathService::exists, handle_); }
bool mzComPathC::isFile() const { return askService<bool>(&mzIPathService::isFile, handle_); }
bool mzComPathC::isDirectory() const { return askService<bool>(&mzIPathService::isFolder, handle_); }
mzComStringC mzComPathC::toString() const { return askService<mzComStringC>(&mzIPathService::text, handle_); }

mzComPathC mzComPathC::join(const mzComStringC& name) const {
    return mzComPathC(askService<mzPathHandle>(&mzIPathService::join, handle_, name));
}

bool mzComPathC::remove() const { return askService<bool>(&mzIPathService::remove, handle_); }

bool mzComPathC::copyTo(const mzComStringC& destination) const {
    return askService<bool>(&mzIPathService::copyTo, handle_, destination);
}

void mzComPathC::tempDirectory() {
    if (const auto service = extension()) {
        service->tempFolder(handle_);
        return;
    }
    auto folder = platform::environmentVariable(u"TMP");
    if (!folder) folder = platform::environmentVariable(u"TEMP");
    *this = mzComPathC(mzComStringC(folder.value_or(u"")));
}

void mzComPathC::tempFileName(const mzComStringC& prefix, const mzComStringC& suffix) {
    if (const auto service = extension()) {
        service->tempFileName(handle_, prefix, suffix);
        return;
    }
    tempDirectory();
    *this = join(randomFileName(prefix));
    pathService()->addSuffix(handle_, suffix);
}

mzResult mzComPathC::operation2() { return pathService()->operation2(&handle_); }
bool mzComPathC::test6() const { return askService<bool>(&mzIPathService::test6, handle_); }
bool mzComPathC::test7() const { return askService<bool>(&mzIPathService::test7, handle_); }
bool mzComPathC::test14() const { return askService<bool>(&mzIPathService::test14, handle_); }
mzComStringC mzComPathC::text10() const { return askService<mzComStringC>(&mzIPathService::text10, handle_); }
mzComStringC mzComPathC::text16() const { return askService<mzComStringC>(&mzIPathService::text16, handle_); }
mzComStringC mzComPathC::text17() const { return askService<mzComStringC>(&mzIPathService::text17, handle_); }
mzComPathC mzComPathC::path15() const { return mzComPathC(askService<mzPathHandle>(&mzIPathService::path15, handle_)); }
mzComPathC mzComPathC::path18() const { return mzComPathC(askService<mzPathHandle>(&mzIPathService::path18, handle_)); }

mzComStringC randomFileName(const mzComStringC& prefix) {
    std::random_device random;
    std::u16string digits(16, u'0');
    for (char16_t& digit : digits) digit = u"0123456789abcdef"[random() % 16];
    return prefix + mzComStringC(digits);
}
