#include "libs/KoraCore/loader/values/file.h"

#include "libs/KoraCore/loader/engine/serviceCalls.h"

mzIFileService* fileService() { return engineService<mzIFileService>(); }
mzITextStreamService* textStreamService() { return engineService<mzITextStreamService>(); }

mzComFileC::mzComFileC() { fileService()->create(&handle_); }
mzComFileC::mzComFileC(const mzComStringC& name) { fileService()->createNamed(name, &handle_); }
mzComFileC::~mzComFileC() { fileService()->releaseHandle(&handle_); }

bool mzComFileC::exists() const { return askService<bool>(&mzIFileService::exists, handle_); }
bool mzComFileC::open(mzFileModeE mode) { return askService<bool>(&mzIFileService::open, mode, handle_); }
mzResult mzComFileC::close() { return fileService()->close(handle_); }
bool mzComFileC::isOpen() const { return askService<bool>(&mzIFileService::isOpen, handle_); }
bool mzComFileC::isWritable() const { return askService<bool>(&mzIFileService::isWritable, handle_); }

mzComTextStreamC::mzComTextStreamC(const mzComFileC& file) { textStreamService()->create(file.handle(), &handle_); }
mzComTextStreamC::~mzComTextStreamC() { textStreamService()->releaseHandle(&handle_); }

void mzComTextStreamC::write(const mzComStringC& text) { textStreamService()->write(text, handle_); }
void mzComTextStreamC::writeLine(const mzComStringC& text) { textStreamService()->writeLine(text, handle_); }

mzComStringC mzComTextStreamC::read(uint32_t count) {
    return askService<mzComStringC>(&mzITextStreamService::read, count, handle_);
}

mzComStringC mzComTextStreamC::readAll() { return askService<mzComStringC>(&mzITextStreamService::readAll, handle_); }

mzComStringC mzComTextStreamC::readLine(uint32_t longest) {
    return askService<mzComStringC>(&mzITextStreamService::readLine, longest, handle_);
}

bool mzComTextStreamC::atEnd() const { return askService<bool>(&mzITextStreamService::atEnd, handle_); }
int32_t mzComTextStreamC::status() const { return askService<int32_t>(&mzITextStreamService::status, handle_); }
