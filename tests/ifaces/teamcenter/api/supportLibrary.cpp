#include "ifaces/teamcenter/apps/KoraTeamcenter/services/scriptInput.h"
#include "ifaces/teamcenter/libs/api/exceptions.h"
#include "ifaces/teamcenter/libs/api/folderPath.h"
#include "ifaces/teamcenter/libs/api/operation.h"
#include "ifaces/teamcenter/libs/api/scriptCollections.h"
#include "ifaces/teamcenter/libs/api/settings.h"
#include "tests/ifaces/teamcenter/api/fixtures.h"

using supportLibrary = teamcenterTestC;

TEST_F(supportLibrary, aSettingIsReadAnewAndHasItsDefaultWhenAnythingIsMissing) {
    EXPECT_EQ(readDllSetting("key", "default"), "default");
    writeSettings("[DLLSETTINGS]\nkey=größe\n[other]\nmore=1\n");
    EXPECT_EQ(readDllSetting("key", "default"), u"größe");
    EXPECT_EQ(readDllSetting("more", "default"), "default");
    EXPECT_EQ(readTcCoreIfaceSetting("other", "more", "default"), "1");

    play("create tvxtools.config");
    EXPECT_EQ(readDllSetting("key", "default"), "default");
}

TEST_F(supportLibrary, bytesEndAtANulAndMustBeOfTheEncodingExceptInAMessage) {
    EXPECT_EQ(tcToComString("before\0after"s), "before");
    EXPECT_EQ(failureOf([] { tcToComString("Gr\xF6\xDF"); }),
              "A text cannot be read in the Teamcenter encoding <UTF-8> !");
    EXPECT_EQ(messageOf("Gr\xF6\xDF"s, 7), u"Größ7");
}

TEST_F(supportLibrary, aPathIsSplitAtItsFirstSlashThatIsNotEscaped) {
    const struct {
        const char16_t *path, *element, *rest;
    } cases[] = {
        {u"/Home/Parts/Bolts", u"Home", u"Parts/Bolts"},
        {u"Bolts", u"Bolts", u""},
        {u"//X", u"X", u""},
        {u"///", u"", u""},
        {u"a//b", u"a", u"/b"},
        {uR"(In\/Out/a\/b)", u"In/Out", uR"(a\/b)"},
        {uR"(a\\/b)", uR"(a\)", u"b"},
        {uR"(\ö表\)", u"ö表", uR"(\)"},
    };
    for (const auto& each : cases) {
        mzComStringC element = "left over";
        EXPECT_EQ(splitFolderPath(each.path, element), each.rest);
        EXPECT_EQ(element, each.element);
    }
}

TEST_F(supportLibrary, splittingUndoesEscaping) {
    for (const mzComStringC name : {uR"(\/)", uR"(/\)", uR"(表\\)", u"/"}) {
        mzComStringC element;
        EXPECT_EQ(splitFolderPath(escapeFolderPathElement(name) + "/next", element), "next");
        EXPECT_EQ(element, name);
    }
}

TEST_F(supportLibrary, notesAreErrorsUnlessTheyWereCleared) {
    const auto logOf = [](auto finish) {
        logFrom(logTrace);
        {
            KoraTeamcenterExceptionInfoHelper notes;
            notes.appendToLastEntry("first");
            notes.addEntry("second");
            notes.appendToLastEntry(" step");
            finish(notes);
        }
        return logged();
    };
    EXPECT_THAT(logOf([](auto&) {}), ElementsAre("40000 first", "40000 second step"));
    EXPECT_THAT(logOf([](auto& notes) { notes.clear(true); }), ElementsAre("5000 first", "5000 second step"));
    EXPECT_THAT(logOf([](auto& notes) { notes.clear(); }), IsEmpty());
}

TEST_F(supportLibrary, anOperationLogsTheExceptionThatLeavesItOnlyWhileTracing) {
    const auto failing = [] { tracedOperationC("classC", "act(a, b)").fail("Too ", 2, "!"); };
    logFrom(logError);
    EXPECT_EQ(failureOf(failing), "Too 2!");
    EXPECT_THAT(logged(), ElementsAre("40000 classC::act : Too 2!"));

    logFrom(logTrace);
    failureOf([&] {
        // Runs while the exception is on its way, which is not the one that leaves it.
        const std::shared_ptr<void> cleanUp(nullptr, [](void*) { tracedOperationC("classC", "cleanUp()"); });
        failing();
    });
    EXPECT_THAT(logged(), ElementsAre("5000 Enter Frame act(a, b)", _, "5000 Leave Frame act(a, b)",
                                      "40000 Exception in act(a, b)", "5000 Enter Frame cleanUp()",
                                      "5000 Leave Frame cleanUp()"));
}

TEST_F(supportLibrary, whatIsNoCollectionReadsAsAnEmptyOne) {
    const scriptDictionaryC none = dictionaryOf("text");
    dictionaryAdd(none, "key", 1);
    EXPECT_EQ(dictionaryCount(none), 0);
    EXPECT_EQ(dictionaryGetCompareMode(none), 0);
    EXPECT_TRUE(dictionaryItem(none, "key").isEmpty());
    EXPECT_THAT(dictionaryEntries(none), IsEmpty());
}

TEST_F(supportLibrary, readingAnAbsentKeyDoesNotAddIt) {
    const scriptDictionaryC record = createScriptingDictionary();
    dictionarySetCompareMode(record, textCompare);
    dictionaryAdd(record, "itemId", 815);
    const operationC operation("classC", "act");
    const scriptRecordC input(record, operation);
    EXPECT_EQ(input["ITEMID"].tcText(), "815");
    EXPECT_EQ(input["name"].tcText(), "");
    EXPECT_EQ(dictionaryCount(record), 1);
}

// Lua has no such value.
TEST_F(supportLibrary, theEmptyObjectIsNoEntriesButWipesNoProperty) {
    const operationC operation("classC", "act");
    const scriptInputC input(static_cast<mzIUnknown*>(nullptr), operation, "nothing");
    EXPECT_TRUE(input.list().empty());
    EXPECT_TRUE(input.record().entries().empty());
    EXPECT_EQ(failureOf([&] { input.values(); }), "The parameter <nothing> is not a list !");
}
