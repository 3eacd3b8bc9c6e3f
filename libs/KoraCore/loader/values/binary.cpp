#include "libs/KoraCore/loader/values/binary.h"

#include "libs/KoraCore/loader/engine/serviceCalls.h"

mzIBinaryService* binaryService() { return engineService<mzIBinaryService>(); }
mzIDataStreamService* dataStreamService() { return engineService<mzIDataStreamService>(); }

mzComBinaryC& mzComBinaryC::operator=(const mzComBinaryC& other) {
    binaryService()->assign(handle_, other.handle_);
    return *this;
}

uint32_t mzComBinaryC::size() const { return askService<uint32_t>(&mzIBinaryService::size, handle_); }
const uint8_t* mzComBinaryC::data() const { return askService<const uint8_t*>(&mzIBinaryService::data, handle_); }

mzComBinaryC mzComDataStreamC::toBinary() const {
    return mzComBinaryC(askService<mzBinaryHandle>(&service::toBinary, handle_));
}

uint32_t mzComDataStreamC::size() const { return askService<uint32_t>(&service::size, handle_); }
uint32_t mzComDataStreamC::position() const { return askService<uint32_t>(&service::position, handle_); }
uint32_t mzComDataStreamC::status() const { return askService<uint32_t>(&service::status, handle_); }
