#include "libs/KoraCore/loader/engine/refCounted.h"
#include "tests/libs/platform/fixtures.h"
#include "tests/peers/KoraMetaApi/service.h"

#include <bit>
#include <random>

namespace {

class textForm : public metaTreeTestC {
protected:
    metaNodeRef readBack(metaNodeRef list) { return parse(ask(&api::treeText, list, 0, 0)); }

    static std::string nestedLists(int depth) {
        std::string text;
        for (int i = 0; i < depth; ++i) text += "<[";
        for (int i = 0; i < depth; ++i) text += "]>";
        return text;
    }
};

constexpr const char* everything =
    R"(PART(NAME("a \"b\" \\ \u000A"),P_2(1,-2.5,#3FD5555555555555),'odd \'key\''="",''=0(()),(1,()),"t"(A)),)"
    R"('1'=<[<int -1>,<1>,<true>,<false>,<"x">,<>,<[]>]>,())";

TEST_F(textForm, keepsEveryShape) {
    const metaNodeRef list = parse(everything);
    EXPECT_EQ(textOf(list), everything);
    EXPECT_EQ(ask(&api::listLength, list), 3u);
    EXPECT_EQ(ask(&api::getString, child(child(list))), "a \"b\" \\ \n");
    EXPECT_EQ(ask(&api::getKey, child(list, 2)), "odd 'key'");
    EXPECT_TRUE(ask(&api::hasKey, child(list, 3)));
    EXPECT_FALSE(ask(&api::hasKey, child(list, 4)));
    EXPECT_EQ(ask(&api::getVariant, ask(&api::nextSibling, list)),
              mzComVariantArrayC::of(-1, 1.0, true, false, "x", mzComVariantC(), mzComVariantArrayC()));
}

TEST_F(textForm, coversTheListOrTheNodeAlone) {
    const metaNodeRef b = child(parse("R(A,B(1,2),C)"), 1);
    mzComStringC text = "before";
    service().writeTreeText(b, text, 1, 0);
    EXPECT_EQ(text, "B(1,2)");
    EXPECT_EQ(textOf(b), "B(1,2),C");
}

TEST_F(textForm, keepsEveryDoubleBitForBit) {
    std::vector<double> numbers = {0.0,
                                   -0.0,
                                   0.1,
                                   1e-6,
                                   1e-7,
                                   4999999999.999999,
                                   5e9,
                                   4294967295.0,
                                   5e-324,
                                   1.8e307,
                                   INFINITY,
                                   -INFINITY,
                                   std::bit_cast<double>(0xFFF0000000000123)};
    std::mt19937_64 random;
    for (int i = 0; i < 3000; ++i) {
        numbers.push_back(std::bit_cast<double>(random()));
        numbers.push_back(double(int64_t(random()) >> (10 + i % 50)) / std::pow(10, i % 8));
    }
    const metaNodeRef root = parse("R");
    for (const double number : numbers) service().appendList(ask(&api::newNumberNode, number), root);
    metaNodeRef node = child(readBack(root));
    for (const double number : numbers) {
        ASSERT_EQ(std::bit_cast<uint64_t>(ask(&api::getNumber, node)), std::bit_cast<uint64_t>(number)) << number;
        node = ask(&api::nextSibling, node);
    }
}

TEST_F(textForm, keepsEveryCharacterAlsoInAFile) {
    std::u16string all(0x10000, 0);
    for (size_t i = 0; i < all.size(); ++i) all[i] = char16_t(i);
    const mzComStringC text(all);
    const metaNodeRef node = kept(ask(&api::newStringNode, text));
    service().setKey(node, text);

    const scratchFolderC folder;
    const mzComStringC file(folder.write(u"tree", "old"));
    EXPECT_TRUE(ask(&api::writeTreeFile, node, file, 1, 0));
    EXPECT_FALSE(ask(&api::writeTreeFile, 0, file, 1, 0));
    for (const metaNodeRef again : {readBack(node), kept(ask(&api::readTreeFile, file))})
        EXPECT_TRUE(ask(&api::getKey, again) == text && ask(&api::getString, again) == text);

    const mzComStringC nowhere(folder / u"missing/tree");
    EXPECT_FALSE(ask(&api::writeTreeFile, node, nowhere, 1, 0));
    EXPECT_EQ(ask(&api::readTreeFile, nowhere), 0u);
}

TEST_F(textForm, mayBeWrittenByHandAndGivesEachNodeItsLine) {
    const metaNodeRef root = parse("R (\r\n\tA = 1.5e3 ( ), \"two\nlines\",\n 0.1234567890123456789 )\n");
    EXPECT_EQ(ask(&api::getNumber, child(root)), 1500);
    EXPECT_EQ(ask(&api::getNumber, child(root, 2)), 0.1234567890123456789);
    const metaNodeRef copy = kept(ask(&api::copyNode, root)), made = ask(&api::createChild, root, "NEW", -1);
    const std::pair<metaNodeRef, int32_t> lines[] = {{root, 1}, {child(root, 1), 2}, {child(copy, 2), 4}, {made, 0}};
    for (const auto& [node, line] : lines) EXPECT_EQ(ask(&api::nodeKind, node), line);
}

TEST_F(textForm, whatIsMalformedGivesNoNode) {
    for (const char* text : {"",
                             " ",
                             ",",
                             "A,",
                             "A(",
                             "A)",
                             "A(,)",
                             "A(B))",
                             "A B",
                             "A=",
                             "=1",
                             "A=B",
                             "1A",
                             "-",
                             "1.",
                             ".5",
                             "1e",
                             "1e999",
                             "1e1-",
                             "#123",
                             "\"a",
                             "'a",
                             "\"\\",
                             "\"\\n\"",
                             "\"\\u12",
                             "\"\\u12G4\"",
                             "<",
                             "<1",
                             "<yes>",
                             "<int 1.5>",
                             "<int>",
                             "<[1]>",
                             "<[<>,]>",
                             "<[<><>]>",
                             "<int 2147483648>",
                             "<int #7FF8000000000000>",
                             "A()()"})
        EXPECT_EQ(parse(text), 0u) << text;
    EXPECT_EQ(parse(mzComStringC("A\0B", 3)), 0u);
    EXPECT_EQ(parse(std::string(100'000, '(').c_str()), 0u);
}

TEST_F(textForm, scriptListsThatNestTooDeeplyAreNeitherReadNorWritten) {
    EXPECT_EQ(parse(nestedLists(100'000).c_str()), 0u);
    const metaNodeRef node = parse(nestedLists(200).c_str());
    EXPECT_EQ(textOf(node), nestedLists(200));
    service().setVariant(node, mzComVariantArrayC::of(ask(&api::getVariant, node)));
    mzComStringC text = "before";
    EXPECT_EQ(service().treeText(node, 1, 0, text), mzFailed);
    EXPECT_EQ(text, "");
}

TEST_F(textForm, anObjectFailsTheWriteRatherThanGettingLost) {
    struct objectS : mzComObjectT<> {};
    const mzComVariantC object(static_cast<mzComBaseC*>(new objectS));
    const metaNodeRef root = parse("R(A)");
    const scratchFolderC folder;
    const std::u16string file = folder.write(u"tree", "old");
    for (const mzComVariantC& value : {object, mzComVariantC(mzComVariantArrayC::of(1, object))}) {
        service().setVariant(child(root), value);
        mzComStringC text;
        EXPECT_EQ(service().treeText(root, 1, 0, text), mzFailed);
        EXPECT_FALSE(ask(&api::writeTreeFile, root, mzComStringC(file), 1, 0));
    }
    EXPECT_EQ(platform::readFile(file), "old");
}

TEST_F(textForm, aDamagedTextGivesNoNodeOrATreeThatCanBeWrittenAndReadAgain) {
    const std::string whole = everything;
    std::mt19937 random;
    for (int round = 0; round < 3000; ++round) {
        std::string text = whole.substr(0, round % 4 ? whole.size() : random() % whole.size() + 1);
        for (int i = 0; i <= round % 3; ++i) text[random() % text.size()] = whole[random() % whole.size()];
        const metaNodeRef list = parse(text.c_str());
        ASSERT_EQ(textOf(readBack(list)), textOf(list)) << text;
    }
}

} // namespace
