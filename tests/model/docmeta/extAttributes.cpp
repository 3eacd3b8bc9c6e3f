/*
 * Checks named attributes of an object: how their value becomes a text, how they are found by
 * name, and which of several lists a search reaches. Lists belong to the object itself or to a
 * language, and a search may go on from the language to "default" and then to the own list. In the
 * fallback test an attribute's value names its list, so the value found shows where the search
 * ended.
 */
#include "model/docmeta/extAttributes.h"

#include "tests/model/core/shapes.h"

namespace {

TEST(extAttributes, giveTheirValueAsTheKindOfTheTagDoes) {
    // The tag decides which value counts: a text tag ignores the number 12, and EXTATTRVAL gives
    // 14 digits of the long fraction and takes a missing number as 0.
    const std::pair<const char*, const char*> cases[] = {
        {"EXTATTRSTR(VALUE('steel'))", "steel"},
        {"EXTATTRVAR(VALUE('12'))", "12"},
        {"EXTATTRSTR(VALUE(12))", ""},
        {"EXTATTRVAL(VALUE(2.5))", "2.5"},
        {"EXTATTRVAL(VALUE(0.3333333333333333))", "0.33333333333333"},
        {"EXTATTRVAL", "0"},
        {"EXTATTRLIST(VALUE('steel'))", ""},
    };
    for (const auto& [shape, text] : cases) EXPECT_EQ(grow<mExtAttrBaseC>(shape).getValueText(), text) << shape;
    EXPECT_EQ(mExtAttrBaseC().getValueText(), "");
}

TEST(extAttributes, areFoundByNameInAnyCaseAfterAWriteAndARead) {
    metaObjectC owner = metaObjectC::createNew("LINE");
    for (const auto& [name, value] : {std::pair{"Weight", "first"}, {"WEIGHT", "second"}, {"", "nameless"}}) {
        auto attribute = getExtAttrList(owner).add<mExtAttrStrC>();
        attribute.setName(name);
        attribute.setValue(value);
    }
    metaObjectC read = writtenAndRead(owner);

    EXPECT_EQ(findExtAttr(getExtAttrList(read), "WEIGHT").getValueText(), "first");
    EXPECT_EQ(findExtAttr(getExtAttrList(read), "").getValueText(), "nameless");
    EXPECT_FALSE(findExtAttr(getExtAttrList(read), "Weigh").isValid());
}

// Each attribute has the list's mark as its value.
std::string markedAttributes(const std::string& mark, std::string_view names) {
    std::string shape = "EXTATTRLIST";
    // The first letter opens the parenthesis, so it must not occur again in names, and names must
    // not be empty.
    for (const char name : names)
        shape +=
            (name == names[0] ? "(" : " ") + ("EXTATTRSTR(NAME('" + std::string(1, name)) + "') VALUE('" + mark + "'))";
    return shape + ")";
}

std::string languagePair(const std::string& language, const std::string& mark, std::string_view names) {
    return "PAIR(ATTRLANGIDENT('" + language + "') " + markedAttributes(mark, names) + ")";
}

TEST(extAttributes, fallBackFromTheLanguageToTheDefaultToTheOwnList) {
    const metaObjectC written =
        grow("PART(" + markedAttributes("own", "abc") + " EXTLANGATTR(" + languagePair("default", "default", "ab") +
             " " + languagePair("de", "de", "a") + " " + languagePair("de", "later", "abcd") + "))");
    metaObjectC owner = writtenAndRead(written);

    // Only the first pair of a language counts: "d" is not found although the later "de" pair has
    // it. With the default allowed, "b" ends in "default" and "c" in "own". A language must match
    // in letter case, a name need not.
    const std::tuple<const char*, const char*, bool, const char*> cases[] = {
        {"de", "A", false, "de"}, {"de", "a", true, "de"}, {"de", "b", false, ""},       {"de", "b", true, "default"},
        {"de", "c", true, "own"}, {"de", "d", true, ""},   {"DE", "a", true, "default"}, {"fr", "a", false, ""},
    };
    for (const auto& [language, name, useDefault, mark] : cases)
        EXPECT_EQ(getExtAttrForLanguage(owner, language, name, useDefault).getValueText(), mark) << language << name;

    const auto markOfList = [&](const char* language, bool useDefault) {
        return getExtAttrListForLanguage(owner, language, useDefault).getAt(0).getValueText();
    };
    EXPECT_EQ(markOfList("de", false), "de");
    EXPECT_EQ(markOfList("fr", false), "");
    EXPECT_EQ(markOfList("fr", true), "default");
    // Position 0 is the "default" pair; with it gone the search goes on to the own list.
    getExtAttrLanguageList(owner).removeAt(0);
    EXPECT_EQ(markOfList("fr", true), "own");
}

TEST(extAttributes, makeTheOwnListOnlyWhenTheSearchReachesIt) {
    metaObjectC owner = grow("PART");
    EXPECT_FALSE(getExtAttrListForLanguage(owner, "de", false).isValid());
    // A search that finds nothing still leaves an empty EXTLANGATTR behind.
    EXPECT_EQ(shapeOf(owner), "PART(EXTLANGATTR)");
    EXPECT_TRUE(getExtAttrListForLanguage(owner, "de", true).isValid());
    EXPECT_EQ(shapeOf(owner), "PART(EXTLANGATTR EXTATTRLIST)");
}

} // namespace
