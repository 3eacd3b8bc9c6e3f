// The engine's services behind mzComBinaryC and mzComDataStreamC.
// A stream is written at its end and read from its front; a read that finds too little leaves its output alone.
#pragma once

#include "libs/KoraCore/interfaces/handles.h"
#include "libs/KoraCore/interfaces/unknown.h"

struct mzIBinaryService : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIBinaryService");
    static constexpr const char* getter = "getBinaryService";

    virtual mzResult create(mzBinaryHandle* out) = 0;
    virtual mzResult duplicate(mzBinaryHandle binary, mzBinaryHandle* out) = 0;
    virtual mzResult fromBytes(const void* bytes, uint32_t count, mzBinaryHandle* out) = 0;
    virtual mzResult releaseHandle(mzBinaryHandle* binary) = 0;
    virtual mzResult size(mzBinaryHandle binary, uint32_t* out) = 0;
    virtual mzResult append(mzBinaryHandle binary, const void* bytes, uint32_t count) = 0;
    virtual mzResult data(mzBinaryHandle binary, const uint8_t** out) = 0;
    virtual mzResult unused8() { return mzFailed; }
    virtual mzResult unused9() { return mzFailed; }
    virtual mzResult assign(mzBinaryHandle binary, mzBinaryHandle source) = 0;
};

struct mzIDataStreamService : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIDataStreamService");
    static constexpr const char* getter = "getDataStreamService";

    virtual mzResult create(mzDataStreamHandle* out) = 0;
    virtual mzResult duplicate(mzDataStreamHandle stream, mzDataStreamHandle* out) = 0;
    virtual mzResult releaseHandle(mzDataStreamHandle* stream) = 0;
    virtual mzResult toBinary(mzDataStreamHandle stream, mzBinaryHandle* out) = 0;
    virtual mzResult readString(mzDataStreamHandle stream, mzStringHandle value) = 0;
    virtual mzResult writeString(mzDataStreamHandle stream, mzStringHandle value) = 0;
    virtual mzResult readBinary(mzDataStreamHandle stream, mzBinaryHandle value) = 0;
    virtual mzResult writeBinary(mzDataStreamHandle stream, mzBinaryHandle value) = 0;
    virtual mzResult readStream(mzDataStreamHandle stream, mzDataStreamHandle value) = 0;
    virtual mzResult writeStream(mzDataStreamHandle stream, mzDataStreamHandle value) = 0;
    virtual mzResult readByte(mzDataStreamHandle stream, uint8_t* value) = 0;
    virtual mzResult writeByte(mzDataStreamHandle stream, const uint8_t* value) = 0;
    virtual mzResult readInt(mzDataStreamHandle stream, int32_t* value) = 0;
    virtual mzResult writeInt(mzDataStreamHandle stream, const int32_t* value) = 0;
    virtual mzResult readUnsigned(mzDataStreamHandle stream, uint32_t* value) = 0;
    virtual mzResult writeUnsigned(mzDataStreamHandle stream, const uint32_t* value) = 0;
    virtual mzResult readInt64(mzDataStreamHandle stream, int64_t* value) = 0;
    virtual mzResult writeInt64(mzDataStreamHandle stream, const int64_t* value) = 0;
    virtual mzResult readDouble(mzDataStreamHandle stream, double* value) = 0;
    virtual mzResult writeDouble(mzDataStreamHandle stream, const double* value) = 0;
    virtual mzResult size(mzDataStreamHandle stream, uint32_t* out) = 0;
    virtual mzResult position(mzDataStreamHandle stream, uint32_t* out) = 0;
    virtual mzResult status(mzDataStreamHandle stream, uint32_t* out) = 0;
};
