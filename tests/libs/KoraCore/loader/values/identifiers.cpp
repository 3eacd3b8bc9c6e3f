#include "libs/KoraCore/loader/values/identifiers.h"

#include "tests/libs/KoraCore/loader/fixtures.h"

#include <set>

TEST(identifiers, keepWhatFitsOfANameOrOfBytes) {
    const std::string forty(40, 'x');
    EXPECT_EQ(iidFromName(forty.c_str()).name(), forty.substr(0, 31));
    EXPECT_EQ(iidFromName(nullptr).name(), "");
    EXPECT_EQ(iidFromBytes(forty.data(), 40).bytes(), forty.substr(0, 32));

    EXPECT_TRUE(iidIsName(mzIDispatch::iid, "MZIDISPATCH"));
    EXPECT_FALSE(iidIsName(mzIDispatch::iid, "mzIDispatc"));
    EXPECT_FALSE(iidIsName(iidFromBytes("ab", 2), "ab"));
}

TEST(identifiers, equalityAndOrder) {
    const auto name = iidFromName;
    const struct {
        mzIIDS a, b;
        bool equal;
        int order;
    } cases[] = {
        {name("mzIFoo"), name("mzIFoo"), true, 0},
        {name("mzIFoo"), name("mzifoo"), false, 0},
        {name("mzIFoo"), name("MzIFoo"), false, 0},
        {name("MzIFoo"), name("mzIFoo"), true, 0},
        {name("a"), name("B"), false, -1},
        {name("ab"), name("A"), false, 1},
        {name("zzz"), iidFromBytes("a", 1), false, -1},
        {name("mzI"), iidFromBytes("mzI", 3), false, -1},
        {iidFromBytes("z", 1), iidFromBytes("aa", 2), false, -1},
        {iidFromBytes("a", 1), iidFromBytes("A", 1), false, 1},
        {iidFromBytes("\xff", 1), iidFromBytes("\x01", 1), false, 1},
        {iidFromBytes("\0a", 2), iidFromBytes("\0b", 2), false, -1},
        {mzIIDS{1, "ax"}, mzIIDS{1, "ay"}, true, 0},
    };
    for (const auto& [a, b, equal, order] : cases) {
        SCOPED_TRACE(iidToText(a) + " " + iidToText(b));
        EXPECT_EQ(iidEquals(a, b), equal);
        EXPECT_EQ(std::clamp(iidCompare(a, b), -1, 1), order);
    }
}

TEST(identifiers, comeBackFromTheirText) {
    const std::pair<mzIIDS, std::string> cases[] = {
        {mzIDispatch::iid, "0000:mzIDispatch"},
        {iidFromName(""), "0000:"},
        {iidFromBytes("\x01\xab\xff", 3), "0003:01abff"},
        {iidFromBytes(std::string(32, '\x11').data(), 32), "0020:" + std::string(64, '1')},
    };
    for (const auto& [iid, text] : cases) {
        EXPECT_EQ(iidToText(iid), text);
        EXPECT_TRUE(iidEquals(iidFromText(text), iid)) << text;
        EXPECT_TRUE(iidEquals(iidFromString(iidToString(iid)), iid)) << text;
    }
    EXPECT_EQ(iidFromText("0002:ABcd").bytes(), "\xab\xcd");
}

TEST(identifiers, refuseMalformedText) {
    for (const std::string& text : {""s, "0000"s, "00:1"s, "0001:GG"s, "0001:a"s, "0001:-1"s, "0001-aa"s, "+001:aa"s,
                                    "0021:" + std::string(66, 'a'), "ffff:" + std::string(131070, 'a')}) {
        mzIIDS iid;
        EXPECT_FALSE(iidFromText(text.data(), uint32_t(text.size()), iid)) << text.substr(0, 10);
        EXPECT_LE(iid.size, 32u);
    }
    EXPECT_EQ(iidFromText("0002:7azz").bytes(), "z\0"sv);
    EXPECT_EQ(iidFromText("0000:xxxxxxxxxxxxxxxxxxxxxxxxxxxxxxxxxxxxxxxx").name(), std::string(31, 'x'));
}

TEST(uniqueId, showsPrefixProcessAndThread) {
    mzIIDS id = emptyIid;
    EXPECT_EQ(makeUniqueId("1234567", id), mzFailed);
    EXPECT_EQ(id.name(), "MZIIDEMTPY");

    ASSERT_EQ(makeUniqueId("ab", id), mzOk);
    char start[32];
    std::snprintf(start, sizeof start, " ab:%8x:%8x:", platform::processId(), platform::threadId());
    EXPECT_EQ(id.bytes().substr(0, 22), start);
    EXPECT_EQ(id.size, 26u);
}

TEST(uniqueId, neverRepeats) {
    std::mutex lock;
    std::set<mzIIDS, iidLessS> seen;
    concurrently(4, [&] {
        for (int i = 0; i < 100; ++i) {
            mzIIDS id;
            makeUniqueId("123456", id);
            const std::lock_guard guard(lock);
            seen.insert(id);
        }
    });
    EXPECT_EQ(seen.size(), 400u);
}
