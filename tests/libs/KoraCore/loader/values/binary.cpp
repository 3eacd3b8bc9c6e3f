#include "libs/KoraCore/loader/values/binary.h"

#include "tests/standIn.h"

namespace {

std::string bytesOf(const mzComBinaryC& binary) { return {binary.data(), binary.data() + binary.size()}; }

TEST(binary, copiesAreIndependent) {
    mzComBinaryC block("a\0", 2), assigned;
    const mzComBinaryC copy = block;
    assigned = block;
    EXPECT_EQ(block.append(block.data(), block.size()), mzOk);
    EXPECT_EQ(bytesOf(block), std::string("a\0a\0", 4));
    EXPECT_EQ(bytesOf(copy), std::string("a\0", 2));
    EXPECT_EQ(bytesOf(assigned), bytesOf(copy));
}

TEST(dataStream, givesBackWhatWasWritten) {
    mzComDataStreamC stream, inner;
    stream << uint8_t{7};
    stream << stream << -1 << 4000000000u << (int64_t{1} << 40) << 0.1 << u"Ж" << mzComBinaryC("ab", 2);
    const mzComDataStreamC copy = stream;

    uint8_t byte = 0;
    int32_t integer = 0;
    uint32_t positive = 0;
    int64_t large = 0;
    double number = 0;
    auto text = mzComStringC::adopt(nullptr);
    mzComBinaryC block;
    stream >> byte >> inner >> integer >> positive >> large >> number >> text >> block;

    EXPECT_EQ(std::tuple(byte, integer, positive, large, number),
              std::tuple(7, -1, 4000000000u, int64_t{1} << 40, 0.1));
    EXPECT_EQ(bytesOf(inner.toBinary()), "\7");
    EXPECT_EQ(text, u"Ж");
    EXPECT_EQ(bytesOf(block), "ab");
    EXPECT_EQ(stream.status(), 0u);
    EXPECT_EQ(stream.position(), copy.size());
    EXPECT_EQ(copy.position(), 0u);
}

TEST(dataStream, aReadPastTheEndChangesNothingAndEndsAllReading) {
    mzComDataStreamC stream;
    mzComStringC text = "kept";
    int32_t integer = 1;
    stream << 0xFFFFFFFFu << 2 >> text >> integer;
    EXPECT_EQ(text, "kept");
    EXPECT_EQ(integer, 1);
    EXPECT_NE(stream.status(), 0u);
}

} // namespace
