/*
 * Checks how bytes are kept in a node as text, with their number in SIZE, a code in CODE and the
 * characters in DATA, and how they come back into buffers, strings and files. The cases with
 * hand-written fields show what happens when SIZE and DATA disagree: reading may give less than
 * SIZE asks for, while saving to a file insists on a full match. The digest is left to the engine,
 * which the test fixture can make fail.
 */
#include "model/core/storage/binaryData.h"

#include "tests/libs/platform/fixtures.h"
#include "tests/model/core/shapes.h"

namespace {

using binaryData = standInTestC;

metaObjBinDataC dataOf(const std::string& fields) { return grow<metaObjBinDataC>("B(" + fields + ")"); }

std::string bytesOf(const metaObjBinDataC& data) {
    // The old content must be gone after a failed read as well, or the count would not match the
    // length.
    std::string bytes = "before";
    const int32_t count = data.readAsStdString(bytes);
    EXPECT_EQ(count, std::ssize(bytes));
    return bytes;
}

TEST_F(binaryData, replacesAllChildrenWithItsStoredForm) {
    // A character carries six bits and nothing is padded, so 3 bytes take 4 characters, 4 bytes
    // take 6, and 1 byte takes 2. The braces build a string with zero bytes, at which a plain
    // literal would end.
    const std::pair<std::string, const char*> cases[] = {
        {"abc", "B(CODE(7) SIZE(3) DATA('om9z'))"},
        {{1, 0, 0, 0}, "B(CODE(7) SIZE(4) DATA('0g0000'))"},
        {"\xFF", "B(CODE(7) SIZE(1) DATA(';M'))"},
        {"", "B(CODE(7) SIZE(0))"},
    };
    // All cases write into the same node, so whatever an earlier write left behind would show up
    // in the next shape.
    metaObjBinDataC data = dataOf("OTHER");
    for (const auto& [bytes, shape] : cases) {
        data.writeBinaryAsText(bytes.data(), uint32_t(bytes.size()), 7);
        EXPECT_EQ(shapeOf(data), shape);
    }
}

TEST_F(binaryData, givesBackEveryByteAtEveryLength) {
    metaObjBinDataC data = dataOf("_");
    // 37 is odd, so 256 steps in a row give every byte value once, and the longest string of 260
    // bytes contains them all.
    for (std::string bytes; bytes.size() <= 260; bytes += char(bytes.size() * 37)) {
        data.writeBinaryAsText(bytes.data(), uint32_t(bytes.size()));
        ASSERT_EQ(bytesOf(data), bytes);
    }
    mzComStringC text;
    EXPECT_EQ(dataOf("SIZE(3) DATA('om9z')").readAsString(text), 3);
    EXPECT_EQ(text, "abc");
}

TEST_F(binaryData, readsNothingThatDoesNotFit) {
    // Three characters hold 18 bits, which is two whole bytes, so SIZE(4) yields only 2. A SIZE
    // beyond the buffer is refused there, but a string can still take the three bytes present. A
    // text longer than SIZE needs is refused by both, and a refused read leaves the buffer as it
    // was.
    const std::tuple<const char*, int32_t, std::string, std::string> cases[] = {
        // fields, count and content of a buffer of four, as a byte string
        {"SIZE(3) DATA('om9z')", 3, "abc-", "abc"},
        {"SIZE(4) DATA('om9')", 2, "ab--", "ab"},
        {"SIZE(2147483647) DATA('om9z')", -1, "----", "abc"},
        {"SIZE(3) DATA('om9zom9z')", -1, "----", ""},
        {"SIZE(-1) DATA('om9z')", -1, "----", ""},
        {"DATA('om9z')", -1, "----", ""},
        {"SIZE(3)", 0, "----", ""},
    };
    for (const auto& [fields, count, buffered, bytes] : cases) {
        SCOPED_TRACE(fields);
        std::string buffer = "----";
        EXPECT_EQ(dataOf(fields).readBinaryFromText(buffer.data(), 4), count);
        EXPECT_EQ(buffer, buffered);
        EXPECT_EQ(bytesOf(dataOf(fields)), bytes);
    }
}

TEST_F(binaryData, aCharacterOutsideTheAlphabetIsZero) {
    metaObjBinDataC data = dataOf("SIZE(3)");
    data.setString<"DATA">(u"?@\u0161z");
    // Only the last character counts: it gives the low six bits of the third byte. In 'om9z' the
    // same character ends the letter c, 0x63, whose low six bits are 0x23, the sign #.
    EXPECT_EQ(bytesOf(data), std::string("\0\0#", 3));
}

TEST_F(binaryData, carriesAFileAndHarmsNeitherSideWhenThatFails) {
    const scratchFolderC folder;
    const std::string bytes("a\0\r\n\xFF", 5);
    const mzComStringC source(folder.write(u"source", bytes)), target(folder.write(u"target", "old"));
    const mzComStringC nowhere(folder / u"missing/file");

    // Each of these lacks a usable SIZE or has a DATA that does not match it, and the existing
    // target must survive the attempt.
    for (const char* fields : {"_", "SIZE(4) DATA('om9z')", "SIZE(2) DATA('om9z')", "SIZE(-3) DATA('om9z')"})
        EXPECT_FALSE(dataOf(fields).saveFile(target)) << fields;
    EXPECT_EQ(platform::readFile(folder / u"target"), "old");

    metaObjBinDataC data = dataOf("_");
    EXPECT_TRUE(data.loadFile(source));
    // The failed loads must leave the bytes from the first load in place, since those are what is
    // saved to the target below.
    EXPECT_FALSE(data.loadFile(nowhere));
    EXPECT_FALSE(data.loadFile(mzComStringC(folder.path())));
    EXPECT_FALSE(data.saveFile(nowhere));
    EXPECT_TRUE(data.saveFile(target));
    EXPECT_EQ(platform::readFile(folder / u"target"), bytes);

    EXPECT_FALSE(metaObjBinDataC().loadFile(source));
    // An empty file is a success and replaces the earlier bytes.
    EXPECT_TRUE(data.loadFile(mzComStringC(folder.write(u"empty", ""))));
    EXPECT_EQ(shapeOf(data), "B(CODE(0) SIZE(0))");
}

TEST_F(binaryData, hasTheEngineDigestItsText) {
    const metaObjBinDataC data = dataOf("SIZE(3) DATA('om9z')");
    EXPECT_EQ(data.getMD5(), "3dg47sdaw0z40x6z");
    for (const char* fault : {"call MD5Calculate", "create tvxtools.helpfu"}) {
        play(fault);
        EXPECT_EQ(data.getMD5(), "") << fault;
        // The first fault is lifted before the next one is played, so each is tested alone.
        play(fault, mzOk);
    }
}

} // namespace
