/*
 * Follows a reference such as $KORA_V through the sources that can answer it: program, start.env,
 * process, registry and OS values, then built-in names. The tests fill the emptied store through
 * its setters, or the fixture's registry_, and read back with expanded or expandLocked, whose
 * flags select the sources. A reference that no selected source answers stays in the result as
 * written, so a failed lookup shows itself there.
 */
#include "libs/KoraCadSystem/environment.h"

#include "tests/libs/KoraCadSystem/concurrently.h"
#include "tests/libs/KoraCadSystem/emptyStore.h"

using environment = emptyStoreC;

TEST_F(environment, keepsOneEntryForANameInAnyCase) {
    setProgramVariable(u"PATH", u"first");
    // The trailing space makes this a second name, and null is stored as an empty value, so %PATH
    // % below becomes nothing instead of staying as text.
    setProgramVariable(u"PATH ", nullptr);
    setProgramVariable("Path", "second");
    const valueSet& values = mzSysTables::instance()->programValues;
    ASSERT_EQ(values.size(), 2u);
    // Names are kept in lower case, so the two spellings of Path share the first entry and the
    // later value wins.
    EXPECT_EQ(values[0].name, u"path");
    EXPECT_EQ(expanded("$pAth<%PATH %>"), "second<>");
}

TEST_F(environment, takesLongNarrowTextsWhole) {
    // A conversion through a shorter buffer would cut the name, which leaves the reference
    // unexpanded, or the value.
    const std::string name(2000, 'n'), value(3000, 'v');
    setOsVariable(name.c_str(), value.c_str());
    EXPECT_EQ(expanded("$" + name), value);
}

TEST_F(environment, asksTheSelectedSourcesInTheirOrder) {
    // The value in each source is the number of the flag that selects it, so the result names the
    // source that answered.
    setProgramVariable("KORA_V", "32");
    setStoreValue(mzSysTables::instance()->startEnvValues, u"KORA_V", u"16");
    const scopedVariableC variable(u"KORA_V", u"8");
    // Nothing follows the colon: the variable is a key of its own and its value is the one without
    // a name.
    registry_[R"(HKCU\Software\TALVERO\PATH\KORA_V:)"] = u"2";
    registry_[R"(HKLM\Software\TALVERO\PATH\KORA_V:)"] = u"4";
    setOsVariable("KORA_V", "1");

    uint32_t flags = UINT32_MAX;
    // The order is that of precedence, not of the bits: 2, the user's registry, goes before 4, the
    // machine's. Once 32 and 16 are cleared from flags, the wide lookup must give 8.
    for (const uint32_t flag : {32, 16, 8, 2, 4, 1}) {
        EXPECT_EQ(expanded("$KORA_V", flags), std::to_string(flag));
        EXPECT_EQ(expanded("$KORA_V", flag), std::to_string(flag));
        flags &= ~flag;
    }
    // The bits still set select no source that knows the name.
    EXPECT_EQ(expanded("$KORA_V", flags), "$KORA_V");
}

TEST_F(environment, passesOverEmptyValuesOutsideTheStore) {
    // An empty process variable must not end the search, unlike an empty value in the store.
    const scopedVariableC variable(u"KORA_V", u"");
    const char* const places[] = {
        R"(HKCU\Environment:KORA_V)",
        R"(HKLM\SYSTEM\CurrentControlSet\Control\Session Manager\Environment:KORA_V)",
        R"(HKCU\Software\TALVERO\PATH\KORA_V:)",
        R"(HKCU\Software\Wow6432Node\TALVERO\PATH\KORA_V:)",
        R"(HKLM\Software\TALVERO\PATH\KORA_V:)",
        R"(HKLM\Software\Wow6432Node\TALVERO\PATH\KORA_V:)",
    };
    // Every place holds its own path as value, so the result tells which one answered.
    for (const char* place : places) registry_[place] = platform::fromUtf8(place);
    for (const char* place : places) {
        EXPECT_EQ(expanded("$KORA_V"), place);
        // The entry stays in the registry with an empty text, so the next round proves that it is
        // passed over.
        registry_[place].clear();
    }
    EXPECT_EQ(expanded("$KORA_V"), "$KORA_V");
}

TEST_F(environment, builtInNamesComeLastAndInAnyCase) {
    const scopedVariableC root(u"SystemRoot", std::nullopt);
    // Without a system folder the built-in name has no value and the reference stays, in the
    // spelling of the text.
    const auto systemRoot = platform::systemFolder().empty() ? u"$SYSTEMroot" : platform::systemFolder();
    EXPECT_EQ(expandLocked(u"$SYSTEMroot", fromSystemEnvironment), systemRoot);
    EXPECT_EQ(expandLocked(u"$systemtemp", fromSystemEnvironment), platform::temporaryFolder());
    registry_[R"(HKCU\Environment:SystemTemp)"] = u"mine";
    EXPECT_EQ(expanded("$SystemTemp"), "mine");

    registry_[R"(HKCU\Software\Microsoft\Windows\CurrentVersion\Explorer\Shell Folders:AppData)"] = u"remembered";
    const scopedVariableC home(u"HOME", std::nullopt), configuration(u"XDG_CONFIG_HOME", std::nullopt);
    // With HOME unset and an empty configuration folder userDataFolder may be empty, and then the
    // remembered registry value answers. The expectation is worked out after set, since it depends
    // on it.
    for (const auto* folder : {u"", u"/settings"}) {
        configuration.set(folder);
        const auto userData = platform::userDataFolder().empty() ? u"remembered" : platform::userDataFolder();
        EXPECT_EQ(expandLocked(u"$USERAPPDATA", fromSystemEnvironment), userData);
    }
}

TEST_F(environment, osValuesOverwriteEarlierOnesAndYieldToLaterOnes) {
    // Filling in the OS values replaces this one at the first expansion. They are not filled in a
    // second time, so "late" remains.
    setOsVariable(u"OSNAME", u"early");
    EXPECT_EQ(expanded("$OSNAME $OSSIZE $OSDLLEXT", fromOsValues), "x86 64 dll");
    setOsVariable(u"OSNAME", u"late");
    EXPECT_EQ(expanded("$OSNAME", fromOsValues), "late");
}

TEST_F(environment, isSetAndExpandedFromManyThreads) {
    concurrently(4, [] {
        // The thread's id keeps the names apart, so the threads share the growing store but not
        // their entries. The value is itself a reference, which makes each lookup go through the
        // store twice.
        const std::string name = "thread" + std::to_string(platform::threadId());
        for (int i = 0; i < 100; ++i) {
            setProgramVariable((name + std::to_string(i)).c_str(), "$OSSIZE");
            ASSERT_EQ(expanded("$" + name + std::to_string(i)), "64");
        }
    });
}
