#include "model/core/storage/crc32.h"

#include <algorithm>
#include <array>
#include <cstddef>

namespace {

constexpr auto table = [] {
    std::array<uint32_t, 256> remainders{};
    for (uint32_t byte = 0; byte < remainders.size(); ++byte) {
        uint32_t crc = byte;
        for (int bit = 0; bit < 8; ++bit) crc = (crc >> 1) ^ (crc & 1 ? 0xEDB88320 : 0);
        remainders[byte] = crc;
    }
    return remainders;
}();

constexpr uint32_t step(uint32_t crc, uint8_t byte) { return (crc >> 8) ^ table[uint8_t(crc) ^ byte]; }

// x^300 + x^155 + x^117 + x^89 + 1 is a multiple of the CRC's polynomial, and so is its eighth power. A byte can
// therefore be taken out of the message by adding it to the bytes 145, 183, 211 and 300 places on, without changing the
// checksum. That needs no table and runs in vector registers; only the last 300 bytes are left to look up.
constexpr std::size_t reach = 300;

// What a byte receives from those taken out before it; `taken` points `reach` places back.
uint8_t carried(const uint8_t* taken) { return taken[0] ^ taken[89] ^ taken[117] ^ taken[155]; }

uint32_t crcOfLong(const uint8_t* bytes, std::size_t length) {
    constexpr std::size_t blockSize = 4096;
    // The initial value inverts the first four bytes.
    uint8_t taken[reach + blockSize] = {0xFF, 0xFF, 0xFF, 0xFF};
    while (length > reach) {
        const std::size_t count = std::min(length - reach, blockSize);
        for (std::size_t i = 0; i < count; ++i) taken[reach + i] = bytes[i] ^ carried(taken + i);
        std::copy(taken + count, taken + count + reach, taken);
        bytes += count;
        length -= count;
    }

    std::fill_n(taken + reach, reach, 0);
    uint32_t crc = 0;
    for (std::size_t i = 0; i < reach; ++i) crc = step(crc, bytes[i] ^ carried(taken + i));
    return ~crc;
}

} // namespace

uint32_t crc32(const void* bytes, uint32_t length) {
    const auto* message = static_cast<const uint8_t*>(bytes);
    if (length > reach) return crcOfLong(message, length);
    uint32_t crc = ~0u;
    for (uint32_t i = 0; i < length; ++i) crc = step(crc, message[i]);
    return ~crc;
}
