// Blocks of bytes, and streams that turn values into bytes and back, held by the engine's services.
// Both always have a handle, and a copy is independent of its source.
#pragma once

#include "libs/KoraCore/interfaces/binaryServices.h"
#include "libs/KoraCore/loader/values/text.h"

mzIBinaryService* binaryService();
mzIDataStreamService* dataStreamService();

class mzComBinaryC {
public:
    mzComBinaryC() { binaryService()->create(&handle_); }
    mzComBinaryC(const void* bytes, uint32_t count) { binaryService()->fromBytes(bytes, count, &handle_); }
    mzComBinaryC(const mzComBinaryC& other) { binaryService()->duplicate(other.handle_, &handle_); }
    ~mzComBinaryC() { binaryService()->releaseHandle(&handle_); }
    mzComBinaryC& operator=(const mzComBinaryC& other);

    uint32_t size() const;
    // Holds until the block is changed.
    const uint8_t* data() const;
    mzResult append(const void* bytes, uint32_t count) { return binaryService()->append(handle_, bytes, count); }

private:
    friend class mzComDataStreamC;
    explicit mzComBinaryC(mzBinaryHandle issued) : handle_(issued) {}

    mzBinaryHandle handle_ = nullptr;
};

// Values are read in the order in which they were written.
class mzComDataStreamC {
    using service = mzIDataStreamService;

public:
    mzComDataStreamC() { dataStreamService()->create(&handle_); }
    mzComDataStreamC(const mzComDataStreamC& other) { dataStreamService()->duplicate(other.handle_, &handle_); }
    mzComDataStreamC& operator=(const mzComDataStreamC&) = delete;
    ~mzComDataStreamC() { dataStreamService()->releaseHandle(&handle_); }

    mzComDataStreamC& operator<<(const mzComStringC& value) { return pass(&service::writeString, value.handle()); }
    mzComDataStreamC& operator>>(mzComStringC& value) { return pass(&service::readString, value.ensureHandle()); }
    mzComDataStreamC& operator<<(const mzComBinaryC& value) { return pass(&service::writeBinary, value.handle_); }
    mzComDataStreamC& operator>>(mzComBinaryC& value) { return pass(&service::readBinary, value.handle_); }
    mzComDataStreamC& operator<<(const mzComDataStreamC& value) { return pass(&service::writeStream, value.handle_); }
    mzComDataStreamC& operator>>(mzComDataStreamC& value) { return pass(&service::readStream, value.handle_); }
    mzComDataStreamC& operator<<(uint8_t value) { return pass(&service::writeByte, &value); }
    mzComDataStreamC& operator>>(uint8_t& value) { return pass(&service::readByte, &value); }
    mzComDataStreamC& operator<<(int32_t value) { return pass(&service::writeInt, &value); }
    mzComDataStreamC& operator>>(int32_t& value) { return pass(&service::readInt, &value); }
    mzComDataStreamC& operator<<(uint32_t value) { return pass(&service::writeUnsigned, &value); }
    mzComDataStreamC& operator>>(uint32_t& value) { return pass(&service::readUnsigned, &value); }
    mzComDataStreamC& operator<<(int64_t value) { return pass(&service::writeInt64, &value); }
    mzComDataStreamC& operator>>(int64_t& value) { return pass(&service::readInt64, &value); }
    mzComDataStreamC& operator<<(double value) { return pass(&service::writeDouble, &value); }
    mzComDataStreamC& operator>>(double& value) { return pass(&service::readDouble, &value); }

    mzComBinaryC toBinary() const;
    uint32_t size() const;
    // Of the next read.
    uint32_t position() const;
    // 0 until a read has found too little; no read succeeds after that.
    uint32_t status() const;

private:
    template<class Operation, class Argument>
    mzComDataStreamC& pass(Operation operation, Argument argument) {
        (dataStreamService()->*operation)(handle_, argument);
        return *this;
    }

    mzDataStreamHandle handle_ = nullptr;
};
