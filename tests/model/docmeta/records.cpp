/*
 * Checks several kinds of records: nested part documents with their variables, files and variants,
 * a text format of {name=value} fields, creation options, and ini sections. Input is grown from
 * shape texts, often sent through a write and a read, and then searched. The rules for letter
 * case, for the first or last match and for foreign nodes such as OTHER differ between the
 * records, so one must not be assumed from another.
 */
#include "model/docmeta/creationOptions.h"
#include "model/docmeta/ini.h"
#include "model/docmeta/partShell.h"
#include "tests/model/core/shapes.h"

namespace {

using testing::ElementsAre;

TEST(partShell, findsTheFirstDocumentFromTheTop) {
    const char* shape = "DOCUMENT(CADIDENT('top') MEMBERS(OTHER(CADIDENT('x')) "
                        "DOCUMENT(CADIDENT('top') MEMBERS(DOCUMENT(CADIDENT('a') DEFAULTNB('deep')) "
                        "DOCUMENT(DEFAULTNB('nameless')))) DOCUMENT(CADIDENT('a')) DOCUMENT(CADIDENT('last'))))";
    auto shell = writtenAndRead<pShellDocBaseC>(grow(shape));
    EXPECT_EQ(shell.findDocument("top").getNode(), shell.getNode());
    // Depth goes before breadth: the "a" inside the first member document is found before the "a"
    // beside that document.
    EXPECT_EQ(shell.findDocument("a").getDefaultNb(), "deep");
    EXPECT_EQ(shell.findDocument("").getDefaultNb(), "nameless");
    EXPECT_EQ(shell.findDocument("last").getNode(), shell.getMembers().getAt(2).getNode());
    EXPECT_FALSE(shell.findDocument("A").isValid());
    EXPECT_FALSE(shell.findDocument("x").isValid());
    EXPECT_EQ(shapeOf(shell), shape);
}

TEST(partShell, mayBeOfAnyDepth) {
    auto shell = grow<pShellDocBaseC>("DOCUMENT");
    auto innermost = viewAs<pShellDocBaseC>(shell);
    // The view moves down one level each time while shell stays at the top. At 20000 levels a
    // search with nested calls could use up the stack.
    for (int depth = 0; depth < 20000; ++depth) innermost = innermost.getMembers().add();
    innermost.setString<"CADIDENT">("a");
    EXPECT_TRUE(shell.findDocument("a").getNode() == innermost.getNode());
}

TEST(partShell, fillsInVariables) {
    auto shell = grow<pShellDocBaseC>("DOCUMENT");
    for (const auto& [name, value] :
         {std::pair{"D", "10"}, {"L", "25,5"}, {"both", "$D.x$L."}, {"self", "$self."}, {"more", "+$more."}}) {
        pShellVarValueC variable = shell.getCurVarSet().findOrAdd(name);
        variable.setName(name);
        variable.setValue(value);
    }
    shell = writtenAndRead<pShellDocBaseC>(shell);
    // A placeholder runs from $ to the next dot. An unknown or empty name gives nothing, and a $
    // without a dot stays. Values are searched again: $both. becomes $D.x$L. and then 10x25,5.
    // Each replacement of $more. adds one plus sign, so the result shows a stop after 1000 of
    // them.
    const std::pair<const char*, std::string> cases[] = {
        {"A-$D.-$L.", "A-10-25,5"},
        {"X$Q.Y", "XY"},
        {"1.50$", "1.50$"},
        {"$d.$D", "10$D"},
        {"a$.b", "ab"},
        {"$both.", "10x25,5"},
        {"$self.", "$self."},
        {"$more.", std::string(1000, '+') + "$more."},
    };
    for (const auto& [text, resolved] : cases) {
        shell.setString<"DEFAULTNB">(text);
        EXPECT_EQ(shell.resolveDefaultNb().toStdString(), resolved);
        EXPECT_EQ(shell.getDefaultNb(), text);
    }
    EXPECT_EQ(shell.getCurVarSet().findOrAdd("l").getValueAsDouble(), 25.5);
}

TEST(partShell, leavesANewVariableUnnamed) {
    auto set = grow<pShellVarDescSetC>("SET(OTHER(VARNAME('a')))");
    // The added node has no name until the caller sets one, so the second call cannot find it and
    // adds another.
    set.findOrAdd("a");
    set.findOrAdd("a");
    EXPECT_EQ(shapeOf(set), "SET(OTHER(VARNAME('a')) VAR VAR)");
}

TEST(partShell, findsAUsedFileBeforeAWantedOne) {
    auto shell = grow<pShellDocBaseC>("DOCUMENT");
    EXPECT_EQ(shell.findFile(""), "");
    EXPECT_EQ(shapeOf(shell), "DOCUMENT");
    // Both lists match the first path apart from letter case, and the used file wins. The result
    // has the letters of the stored path, with forward slashes.
    shell = grow<pShellDocBaseC>(R"(DOCUMENT(WANTFILES('C:/dir/Part.prt' 'x\y') USEDFILES(1 'c:\DIR\part.prt')))");
    EXPECT_EQ(shell.findFile(R"(C:\dir\Part.prt)"), "c:/DIR/part.prt");
    EXPECT_EQ(shell.findFile("X/Y"), "x/y");
    EXPECT_EQ(shell.findFile("y"), "");
}

TEST(partShell, addsAVariantOnce) {
    const std::string one = "VARIANT(VARNAME('a') VARVALUE('1'))", two = "VARIANT(VARNAME('a') VARVALUE('2'))";
    auto shell = grow<pShellDocBaseC>("DOCUMENT");
    const pShellVariantC first = shell.addVariant("a", "1", false);
    shell.addVariant("a", "2", true);
    EXPECT_EQ(shell.addVariant("a", "1", false).getNode(), first.getNode());
    EXPECT_EQ(shapeOf(shell), "DOCUMENT(" + one + " " + two + ")");
    // With true an equal variant ends up last instead of staying where it is; either way there is
    // only one.
    EXPECT_EQ(shapeOf(shell.addVariant("a", "1", true)), one);
    EXPECT_EQ(shapeOf(shell), "DOCUMENT(" + two + " " + one + ")");
    EXPECT_FALSE(pShellDocBaseC().addVariant("a", "1", true).isValid());
}

TEST(variableText, startsBehindTheCountedCharactersAndWithinTheText) {
    // The first }, or ", is followed by a count of three characters: in "ab},002xy{a=1}" they end
    // at 7, and 2 more give 9. A count of -02 gives 5, while 999 and -99 are held to the text's
    // end and start.
    const std::pair<const char*, int32_t> cases[] = {
        {"{a=1}", 0},      {"ab},002xy{a=1}", 9}, {"ab\",000{a=1}", 7}, {"\",001x},000", 6}, {"},001x\",000", 6},
        {"ab},x{a=1}", 5}, {"ab},999{a=1}", 12},  {"ab},-99{a=1}", 0},  {"ab},-02{a=1}", 5}, {"ab},", 4},
    };
    for (const auto& [text, start] : cases) EXPECT_EQ(findVarSectionStart(text), start) << text;
}

TEST(variableText, givesTheFieldOfItsHeadOnly) {
    // The head ends where the section starts. Count 005 takes {M=a} into it, 004 cuts {M=ab}
    // before its closing brace, and without a separator the head is empty.
    const std::pair<const char*, const char*> cases[] = {
        {"{M=steel},000{M=x}", "steel"}, {"{A=1},005{M=a}{b=2}", "a"}, {"{M=steel}", ""},
        {"{A=1},000{M=x}", ""},          {"{A=1},004{M=ab}", ""},      {"{M=a},-99", ""},
    };
    for (const auto& [text, field] : cases) EXPECT_EQ(getHeadMField(text), field) << text;
}

TEST(variableText, addsTheVariablesThatAreNew) {
    auto owner = grow("PART(EXTATTRLIST(EXTATTRSTR(NAME('old') VALUE('kept'))))");
    // The section starts at x, as 005 skips {I=2}. OLD and A already exist in another letter case
    // and change nothing. The first = splits a field, so a gets b=c. A brace right behind a
    // backslash does not close a field, so n{} runs on to x and open never ends.
    const char* text = R"({H=1},005{I=2}x{OLD=1}{a=b=c}={A=2}{n{}=\}\\}x}{=}{open=\})";
    EXPECT_EQ(importVarAttributes(text, getExtAttrList(owner)), 0);
    EXPECT_EQ(importVarAttributes(text, mExtAttrListC()), 0);
    owner = writtenAndRead<metaObjectC>(owner);
    EXPECT_EQ(shapeOf(getExtAttrList(owner)),
              R"(EXTATTRLIST(EXTATTRSTR(NAME('old') VALUE('kept')) EXTATTRVAR(NAME('a') VALUE('b=c')) )"
              R"(EXTATTRVAR(NAME('n{}') VALUE('\}\\}x')) EXTATTRVAR(NAME('') VALUE(''))))");
    EXPECT_EQ(findExtAttr(getExtAttrList(owner), "A").getValueText(), "b=c");
}

TEST(creationOptions, areKeptUnderUpperCaseKeys) {
    auto owner = grow("PART(CREAOPTSETS(CREAOPTSET(KEY('step.low')) OTHER(KEY('STEP.ODD'))))");
    EXPECT_FALSE(getCreationOptionSetting(owner, "step.low", false).isValid());
    EXPECT_EQ(getCreationOptionSetting(owner, "step.odd", true).getKey(), "OTHER");
    for (const char* key : {"Step.b", "no.step.", "step.a", "STEP.B"})
        getCreationOptionSetting(owner, key, true).setString<"VAL">(key);

    owner = writtenAndRead<metaObjectC>(owner);
    // Step.b and STEP.B share one entry, so three are new beside step.low; OTHER is not counted
    // although the lookup finds it.
    EXPECT_EQ(getCreationOptionSettings(owner).count(), 4);
    // The prefix is compared in upper case, so the stored step.low does not match, and NO.STEP.
    // does not begin with it. Keys come in list order, B before A.
    EXPECT_THAT(getCreationOptionSettings(owner).getKeysWithPrefix("step."), ElementsAre("STEP.B", "STEP.A"));
    EXPECT_EQ(getCreationOptionSetting(owner, "step.b", false).getString("none"), "STEP.B");
}

TEST(creationOptions, convertAValueThatIsSet) {
    for (const char* unset : {"CREAOPTSET", "CREAOPTSET(VAL(''))", "CREAOPTSET(VAL(3))"}) {
        const auto setting = grow<mDocumentCreationOptionSettingC>(unset);
        EXPECT_EQ(setting.getString("none"), "none");
        EXPECT_EQ(setting.getInt(7), 7);
        EXPECT_EQ(setting.getDouble(0.5), 0.5);
    }
    EXPECT_EQ(grow<mDocumentCreationOptionSettingC>("CREAOPTSET(VAL('12'))").getInt(7), 12);
    EXPECT_EQ(grow<mDocumentCreationOptionSettingC>("CREAOPTSET(VAL('1.5'))").getDouble(7), 1.5);
    EXPECT_EQ(grow<mDocumentCreationOptionSettingC>("CREAOPTSET(VAL('x'))").getInt(7), 0);
}

TEST(creationOptions, giveTheAttributesOfTheFirstPair) {
    auto owner = grow("PART");
    EXPECT_FALSE(getFirstCreationOptionAttrList(owner).isValid());
    EXPECT_EQ(shapeOf(owner), "PART(CREAOPTATTRMAP)");
    owner = grow("PART(CREAOPTATTRMAP(OTHER PAIR(K EXTATTRLIST(A)) PAIR(K EXTATTRLIST(B))))");
    EXPECT_EQ(shapeOf(getFirstCreationOptionAttrList(owner)), "EXTATTRLIST(A)");
}

TEST(ini, takesTheLastMatchInAnyLetterCase) {
    const auto sections = writtenAndRead<mIniSectionsC>(
        grow("INI(SECTION(NAME('main') ENTRY(KEY('first'))) SECTION(NAME('Main') ENTRY(KEY('a') TEXT('1')) "
             "ENTRY(KEY('bare')) ENTRY(KEY('A') TEXT('2')) OTHER(KEY('a') TEXT('3'))) OTHER(NAME('main')))"));
    EXPECT_FALSE(sections.findSection("none").isValid());
    // The last matching section and entry win, so "first" of the earlier section is not seen.
    const mIniEntriesC entries(sections.findSection("MAIN").getNode());
    EXPECT_EQ(entries.getValue("a", "default"), "2");
    EXPECT_EQ(entries.getValue("bare", "default"), "");
    EXPECT_EQ(entries.getValue("first", "default"), "default");
    bool found = false;
    // An entry without text and a missing entry both give an empty text; only the flag tells them
    // apart.
    EXPECT_EQ(entries.getValue("bare", &found), "");
    EXPECT_TRUE(found);
    EXPECT_EQ(entries.getValue("", &found), "");
    EXPECT_FALSE(found);
}

} // namespace
