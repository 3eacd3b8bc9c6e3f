#include "libs/KoraCore/interfaces/binaryServices.h"

#include "libs/platform/export.h"
#include "peers/KoraCore/permanent.h"
#include "peers/KoraCore/services/cells.h"

using sharedBytes = sharedArrayT<uint8_t>;

// Numbers stand as they do in memory; a text or a block has the number of its items before it.
struct dataStreamS {
    sharedBytes bytes;
    uint32_t position = 0;
    bool failed = false;
};

struct mzBinaryCellS : cellT<sharedBytes> {};
struct mzDataStreamCellS : cellT<dataStreamS> {};

namespace {

std::span<const uint8_t> bytesAt(const void* bytes, size_t count) {
    return {static_cast<const uint8_t*>(bytes), bytes ? count : 0};
}

class binaryServiceC final : public permanentObjectT<mzIBinaryService> {
    using handle = mzBinaryHandle;

    mzResult create(handle* out) override { return issue(out, {}); }
    mzResult duplicate(handle binary, handle* out) override { return issue(out, contentOf(binary)); }
    mzResult fromBytes(const void* bytes, uint32_t count, handle* out) override {
        return issue(out, sharedBytes(bytesAt(bytes, count)));
    }
    mzResult releaseHandle(handle* binary) override { return discard(binary); }
    mzResult assign(handle binary, handle source) override { return store(binary, contentOf(source)); }
    mzResult append(handle binary, const void* bytes, uint32_t count) override {
        return extend(binary, bytesAt(bytes, count));
    }

    mzResult size(handle binary, uint32_t* out) override { return answer(out, uint32_t(contentOf(binary).size())); }
    mzResult data(handle binary, const uint8_t** out) override { return answer(out, contentOf(binary).items().data()); }
};

class dataStreamServiceC final : public permanentObjectT<mzIDataStreamService> {
    using handle = mzDataStreamHandle;

    template<class Item>
    static mzResult put(handle stream, const Item* items, size_t count = 1) {
        if (!stream) return mzFailed;
        stream->content.bytes.append(bytesAt(items, count * sizeof(Item)));
        return mzOk;
    }

    // By value, as the block may be the stream's own.
    static mzResult putBlock(handle stream, auto block) {
        const auto count = uint32_t(block.size());
        put(stream, &count);
        return put(stream, block.items().data(), count);
    }

    static bool holds(handle stream, size_t byteCount) {
        if (!stream) return false;
        dataStreamS& state = stream->content;
        if (byteCount > state.bytes.size() - state.position) state.failed = true;
        return !state.failed;
    }

    template<class Item>
    static mzResult take(handle stream, Item* items, size_t count = 1) {
        if (!holds(stream, count * sizeof(Item))) return mzFailed;
        const auto taken = partOf(stream->content.bytes.items(), stream->content.position, count * sizeof(Item));
        std::copy(taken.begin(), taken.end(), reinterpret_cast<uint8_t*>(items));
        stream->content.position += uint32_t(taken.size());
        return mzOk;
    }

    template<class Block, class Cell>
    static mzResult takeBlock(handle stream, Cell* into) {
        uint32_t count = 0;
        if (take(stream, &count) != mzOk || !holds(stream, count * sizeof(typename Block::itemSpan::value_type)))
            return mzFailed;
        Block block(count);
        take(stream, block.writable().data(), count);
        return store(into, {std::move(block)});
    }

    mzResult create(handle* out) override { return issue(out, {}); }
    mzResult duplicate(handle stream, handle* out) override { return issue(out, contentOf(stream)); }
    mzResult releaseHandle(handle* stream) override { return discard(stream); }
    mzResult toBinary(handle stream, mzBinaryHandle* out) override { return issue(out, contentOf(stream).bytes); }

    mzResult readString(handle stream, mzStringHandle value) override { return takeBlock<sharedTextC>(stream, value); }
    mzResult writeString(handle stream, mzStringHandle value) override { return putBlock(stream, contentOf(value)); }
    mzResult readBinary(handle stream, mzBinaryHandle value) override { return takeBlock<sharedBytes>(stream, value); }
    mzResult writeBinary(handle stream, mzBinaryHandle value) override { return putBlock(stream, contentOf(value)); }
    mzResult readStream(handle stream, handle value) override { return takeBlock<sharedBytes>(stream, value); }
    mzResult writeStream(handle stream, handle value) override { return putBlock(stream, contentOf(value).bytes); }
    mzResult readByte(handle stream, uint8_t* value) override { return take(stream, value); }
    mzResult writeByte(handle stream, const uint8_t* value) override { return put(stream, value); }
    mzResult readInt(handle stream, int32_t* value) override { return take(stream, value); }
    mzResult writeInt(handle stream, const int32_t* value) override { return put(stream, value); }
    mzResult readUnsigned(handle stream, uint32_t* value) override { return take(stream, value); }
    mzResult writeUnsigned(handle stream, const uint32_t* value) override { return put(stream, value); }
    mzResult readInt64(handle stream, int64_t* value) override { return take(stream, value); }
    mzResult writeInt64(handle stream, const int64_t* value) override { return put(stream, value); }
    mzResult readDouble(handle stream, double* value) override { return take(stream, value); }
    mzResult writeDouble(handle stream, const double* value) override { return put(stream, value); }

    mzResult size(handle stream, uint32_t* out) override {
        return answer(out, uint32_t(contentOf(stream).bytes.size()));
    }
    mzResult position(handle stream, uint32_t* out) override { return answer(out, contentOf(stream).position); }
    mzResult status(handle stream, uint32_t* out) override { return answer(out, contentOf(stream).failed); }
};

} // namespace

KORA_EXPORT void getBinaryService(void** slot) { handOutService(permanent<binaryServiceC>(), slot); }
KORA_EXPORT void getDataStreamService(void** slot) { handOutService(permanent<dataStreamServiceC>(), slot); }
