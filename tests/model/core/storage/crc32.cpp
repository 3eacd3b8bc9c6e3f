/*
 * Checks the CRC-32 function against the well-known check value and against a bit-by-bit
 * calculation.
 */
#include "model/core/storage/crc32.h"

#include <gtest/gtest.h>

#include <random>

TEST(crc32, givesTheStandardCheckValue) {
    EXPECT_EQ(crc32("123456789", 9), 0xCBF43926u);
    EXPECT_EQ(crc32(nullptr, 0), 0u);
}

TEST(crc32, agreesWithTheBitwiseDefinitionAtEveryLength) {
    std::mt19937 random;
    std::vector<uint8_t> bytes;
    // Holds the running value before the final inversion, so each further byte costs one step and
    // not a new start.
    uint32_t expected = ~0u;
    while (bytes.size() < 8600) {
        bytes.push_back(uint8_t(random()));
        expected ^= bytes.back();
        for (int bit = 0; bit < 8; ++bit) expected = (expected >> 1) ^ (expected & 1 ? 0xEDB88320 : 0);
        ASSERT_EQ(crc32(bytes.data(), uint32_t(bytes.size())), ~expected) << bytes.size();
    }
}
