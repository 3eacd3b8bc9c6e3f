#include "libs/KoraCore/loader/calls/symbols.h"
#include "tests/libs/platform/fixtures.h"
#include "tests/standIn.h"

#include <thread>

namespace {

using components = standInTestC;
using list = mzComVariantArrayC;

mzComVariantC call(const mzIDispatchC& object, const char* name, const auto&... args) {
    return object.invoke(name, list::of(args...));
}

bool refuses(const mzIDispatchC& object, const char* name, const auto&... args) {
    mzComVariantC result;
    return object.invokeByNameCode(name, list::of(args...), result) == mzFailed && getLastException();
}

TEST_F(components, aListCountsFromZeroAndRefusesPositionsOutsideIt) {
    const mzIDispatchC array("tvxtools.array");
    for (const char* each : {"a", "b", "c"}) call(array, "Add", each);
    call(array, "RemoveAt", 1);
    EXPECT_EQ(call(array, "Count"), 2);
    EXPECT_EQ(call(array, "Item", 1), "c");
    EXPECT_EQ(call(array, "", 0), "a");
    for (const int32_t outside : {-1, 2}) {
        EXPECT_TRUE(refuses(array, "Item", outside));
        EXPECT_TRUE(refuses(array, "RemoveAt", outside));
    }
    call(array, "RemoveAll");
    EXPECT_EQ(call(array, "Count"), 0);
}

TEST_F(components, aListGivesItsItemsAsAValueThatLaterChangesDoNotReach) {
    const mzIDispatchC array("tvxtools.array");
    call(array, "Add", mzComVariantC::createSymbol(1));
    const mzComVariantC values[] = {array.defaultValue(), array.getDefaultProperty(), array.getProperty("_array")};
    call(array, "Add", 2);
    for (const mzComVariantC& each : values) EXPECT_EQ(each, mzComVariantC(list::of(1)));
}

TEST_F(components, aDictionaryKeepsTheOrderAndTheFirstItemOfAKey) {
    const mzIDispatchC dictionary("scripting.dictionary"), object("tvxtools.array");
    const list keys = list::of("z", "Z", 1, "1", true, object, "a");
    for (uint32_t i = 0; i < keys.count(); ++i) call(dictionary, "Add", keys[i], int32_t(i));
    EXPECT_TRUE(refuses(dictionary, "Add", "z", 9));
    EXPECT_TRUE(refuses(dictionary, "Add", 1.0, 9));
    EXPECT_TRUE(refuses(dictionary, "Add", list::of(1), 9));

    EXPECT_TRUE(call(dictionary, "Item", "absent").isEmpty());
    EXPECT_EQ(call(dictionary, "Exists", "absent"), false);
    EXPECT_EQ(call(dictionary, "Exists", mzIDispatchC("tvxtools.array")), false);
    EXPECT_EQ(call(dictionary, "Count"), 7);
    EXPECT_EQ(call(dictionary, "Keys").defaultValue(), mzComVariantC(keys));
    for (uint32_t i = 0; i < keys.count(); ++i) EXPECT_EQ(call(dictionary, "Item", keys[i]), int32_t(i));
}

TEST_F(components, aDictionaryIgnoresCaseInModeOneWhichIsSetWhileItIsEmpty) {
    const mzIDispatchC dictionary("scripting.dictionary");
    EXPECT_EQ(dictionary.getProperty("CompareMode"), 0);
    EXPECT_TRUE(refuses(dictionary, "CompareMode", 2));
    call(dictionary, "CompareMode", 1);
    call(dictionary, "Add", u"Gr\u00fcn", 1);
    EXPECT_EQ(call(dictionary, "Item", u"GR\u00dcN"), 1);
    EXPECT_TRUE(refuses(dictionary, "Add", u"gr\u00fcn", 2));
    EXPECT_EQ(call(dictionary, "Keys").defaultValue(), mzComVariantC(list::of(u"Gr\u00fcn")));
    EXPECT_EQ(dictionary.setProperty("CompareMode", 0), mzFailed);
    EXPECT_EQ(dictionary.getProperty("CompareMode"), 1);
}

TEST_F(components, anyThreadUsesThemWithoutTheirCreatorWaiting) {
    const mzIDispatchC array("tvxtools.array"), dictionary("scripting.dictionary");
    const mzComPtrT<mzScriptSymbolRefI> symbol = mzComVariantC::createSymbol("first");
    std::vector<std::jthread> threads;
    for (int32_t thread = 0; thread < 4; ++thread)
        threads.emplace_back([&, thread] {
            for (int32_t i = 0; i < 100; ++i) {
                call(array, "Add", symbolValue(symbol));
                call(dictionary, "Add", 100 * thread + i, array.defaultValue());
                setSymbolValue(symbol, mzComStringC::number(i));
            }
        });
    threads.clear();
    EXPECT_EQ(call(array, "Count"), 400);
    EXPECT_EQ(call(dictionary, "Count"), 400);
}

TEST_F(components, aSymbolIsAReferenceThatPassesCallsOnToItsObject) {
    const mzComPtrT<mzScriptSymbolRefI> symbol = mzComVariantC::createSymbol(5);
    EXPECT_EQ(mzComVariantC(symbol).dereferenced(), 5);
    EXPECT_EQ(setSymbolValue(symbol, mzIDispatchC("tvxtools.array")), mzOk);
    EXPECT_EQ(call(symbol, "Count"), 0);
    play("call ");
    EXPECT_EQ(setSymbolValue(symbol, 6), mzFailed);
}

TEST_F(components, aPathnameIsJoinedSplitAndUnlinked) {
    const scratchFolderC folder;
    const std::u16string file = folder.write(u"teil-\u00e4.stp", "x");
    const auto pathname = [](const auto&... pieces) {
        const mzIDispatchC made("tvxtools.pathname");
        (call(made, "append", pieces), ...);
        return made;
    };
    const mzIDispatchC joined =
        pathname(pathname(mzComStringC(folder / u"target.igs")).getProperty("Path").defaultValue(),
                 pathname(u"else\\where/teil-\u00e4.stp").getProperty("Name").defaultValue());
    EXPECT_EQ(call(joined, "native"), mzComStringC(platform::nativePath(file)));
    EXPECT_FALSE(refuses(joined, "unlink"));
    EXPECT_FALSE(platform::pathExists(file));
    EXPECT_FALSE(refuses(joined, "unlink"));
    EXPECT_TRUE(refuses(pathname(mzComStringC(folder.path())), "unlink"));
    EXPECT_TRUE(refuses(joined, "append", mzComStringC("a\0b", 3)));
}

TEST_F(components, aFolderListsOnlyItsOwnFiles) {
    const scratchFolderC folder;
    for (const char16_t* name : {u"b.dll", u"a.txt", u"below/c.dll"}) folder.write(name, "");
    const mzIDispatchC fileSystem("Scripting.FileSystemObject");
    const mzIDispatchC files =
        call(fileSystem, "GetFolder", mzComStringC(folder.path())).toIDispatchC().getPropertyObject("Files");
    EXPECT_EQ(call(files, "Count"), 2);
    EXPECT_EQ(call(files, "Item", 0).toIDispatchC().getProperty("Name"), "a.txt");
    EXPECT_EQ(call(files, "Item", 1).toIDispatchC().getProperty("Name"), "b.dll");
    EXPECT_TRUE(refuses(fileSystem, "GetFolder", mzComStringC(folder / u"a.txt")));
}

TEST_F(components, aConverterCarriesBytesFromOneCharacterSetToAnother) {
    mzComPtrT<mzICharsetFactory> factory;
    ASSERT_EQ(createInstance(mzICharsetFactory::iid, mzICharsetFactory::iid, factory), mzOk);
    mzComPtrT<mzICharsetConverter> converter;
    EXPECT_EQ(factory->converter("no such set", "UTF-8", converter), mzFailed);
    EXPECT_EQ(factory->converter("UTF-8", "no such set", converter), mzFailed);

    const struct {
        const char *from, *to;
        const char16_t *text, *expected; // null when the text cannot be converted
    } cases[] = {
        {"cp1252", "UTF-8", u"\x80", u"\xe2\x82\xac"}, {"utf-16", "cp1252", u"\u20ac", u"\x80"},
        {"UTF-8", "UTF-16", u"\xc3\xa4", u"\u00e4"},   {"UTF-8", "cp1252", u"\xc3", nullptr},
        {"UTF-16", "cp1252", u"\u4e2d", nullptr},      {"cp1252", "UTF-8", u"\u20ac", nullptr},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        ASSERT_EQ(factory->converter(each.from, each.to, converter), mzOk);
        mzComStringC out = "untouched";
        EXPECT_EQ(converter->convert(each.text, out), each.expected ? mzOk : mzFailed);
        EXPECT_EQ(out, each.expected ? each.expected : u"untouched");
    }
}

TEST_F(components, theHelperWritesAnMd5DigestInTheGivenAlphabet) {
    const mzIDispatchC helper("tvxtools.helpfu");
    const std::pair<std::string, const char*> digests[] = {
        {"", "d41d8cd98f00b204e9800998ecf8427e"},
        {"abc", "900150983cd24fb0d6963f7d28e17f72"},
        {std::string(56, 'a'), "3b0c8ac703f828b04c6c197006d17218"},
    };
    for (const auto& [text, digest] : digests)
        EXPECT_EQ(call(helper, "MD5Calculate", text.c_str(), "0123456789abcdef", 32), digest);
    EXPECT_EQ(call(helper, "MD5Calculate", "abc", "-+", 8), "-+++--+-");
    EXPECT_EQ(call(helper, "MD5Calculate", "abc", "", 8), "");
}

} // namespace
