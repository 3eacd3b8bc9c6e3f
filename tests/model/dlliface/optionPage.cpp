#include "model/dlliface/optionPage.h"

#include "tests/model/core/shapes.h"

namespace {

using testing::ElementsAre;
using itemC = mDllIfaceOptItemC;
using pageC = mDllIfaceOptionPageC;

TEST(optionItem, readsItsValueOrADefault) {
    const struct {
        const char* fields;
        bool hasValue;
        const char* text;
        double number;
    } cases[] = {
        {"TYP('int')", false, "", 0},
        {"TYP('int') DEFVAL(100)", false, "100", 100},
        {"TYP('int') VAL DEFVAL(3)", false, "3", 3},
        {"TYP('intsel') VAL DEFVAL(3)", true, "3", 3},
        {"TYP('intsel') DEFVAL(3)", false, "3", 3},
        {"TYP('strsel') VAL", true, "", 0},
        {"VAL(-2.7) DEFVAL(3)", true, "-2.7", -2.7},
        {"VAL(0.1234567890123456)", true, "0.12345678901235", 0.1234567890123456},
        {"VAL('0.50')", true, "0.50", 0.5},
        {"VAL(TREE(1)) DEFVAL(3)", true, "", 0},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.fields);
        const auto item = grow<itemC>("OPTITEM(" + std::string(each.fields) + ")");
        EXPECT_EQ(item.hasValue(), each.hasValue);
        EXPECT_EQ(item.getValueText(), each.text);
        EXPECT_EQ(item.getValueDouble(), each.number);
        EXPECT_EQ(item.getString("mine"), each.hasValue ? each.text : "mine");
        EXPECT_EQ(item.getDouble(7), each.hasValue ? each.number : 7);
        EXPECT_EQ(item.getInt(7), each.hasValue ? int32_t(each.number) : 7);
        EXPECT_EQ(item.getBool(true), !each.hasValue || each.number != 0);
    }
    EXPECT_EQ(grow<itemC>("OPTITEM(VAL(1e300))").getInt(0), INT32_MAX);
}

TEST(optionItem, hasOneValueAfterAWrite) {
    auto item = grow<itemC>("OPTITEM(VAL(1) VAL(2) DEFVAL('d'))");
    item.setValueText("a");
    EXPECT_EQ(shapeOf(item), "OPTITEM(DEFVAL('d') VAL('a'))");
    item.setValueInt(3);
    item.setDefault(1);
    EXPECT_EQ(shapeOf(item), "OPTITEM(DEFVAL('d') VAL(3))");
}

TEST(optionItem, takesOverWhatTheSourceHas) {
    const std::pair<const char*, const char*> cases[] = {
        {"S(VAL)", "OPTITEM(VAL(1) DEFVAL(2))"},
        {"S(TYP('strsel') VAL)", "OPTITEM(DEFVAL(2) VAL)"},
        {"S(DEFVAL('d'))", "OPTITEM(VAL(1) DEFVAL('d'))"},
        {"S(DEFVAL(4) VAL(A(1) B))", "OPTITEM(VAL(A(1) B) DEFVAL(4))"},
    };
    for (const auto& [source, result] : cases) {
        auto item = grow<itemC>("OPTITEM(VAL(1) DEFVAL(2))");
        item.copyValueFrom(grow<itemC>(source));
        EXPECT_EQ(shapeOf(item), result);
    }
    auto item = grow<itemC>("OPTITEM(DEFVAL(2) VAL(1))");
    item.copyValueFrom(item);
    itemC().copyValueFrom(item);
    EXPECT_EQ(shapeOf(item), "OPTITEM(DEFVAL(2) VAL(1))");
}

TEST(optionItem, keepsItsValueUntilATextIsUnderstood) {
    const char* untouched = "OPTITEM(VAL(1) ID)";
    const std::pair<mzComStringC, const char*> cases[] = {
        {grow<itemC>("S(VAL(A(1) 'b') NEXT)").getValueTreeText(), "OPTITEM(ID VAL(A(1) 'b'))"},
        {grow<itemC>("S(VAL DEFVAL(1))").getValueTreeText(), "OPTITEM(ID)"},
        {"VAL", "OPTITEM(ID)"},
        {"VAL(2),TYP(3)", "OPTITEM(ID VAL(2))"},
        {"VAL(2", untouched},
        {"DEFVAL(2)", untouched},
    };
    for (const auto& [text, result] : cases) {
        auto item = grow<itemC>(untouched);
        item.setValueTreeText(text);
        EXPECT_EQ(shapeOf(item), result);
    }
    auto selection = grow<itemC>("OPTITEM(TYP('intsel') VAL(1))");
    selection.setValueTreeText(grow<itemC>("S(TYP('intsel') VAL)").getValueTreeText());
    EXPECT_EQ(shapeOf(selection), "OPTITEM(TYP('intsel') VAL)");
}

TEST(optionPage, resolvesATypeOfItsOwnOnce) {
    auto page = grow<pageC>("OPTPAGE");
    for (const auto& [id, type] : {std::pair{"path", "file"}, {"far", "path"}, {"count", "int"}, {"INT", "str"}})
        page.getOrCreateOptType(id).setType(type);
    const auto isString = [&](const char* type) {
        page.getOrCreateOptItem("a").setType(type);
        return page.isStringOptItem("A");
    };
    for (const char* type : {"str", "strsel", "file", "dir", "PATH", "Int"}) EXPECT_TRUE(isString(type)) << type;
    for (const char* type : {"int", "dbl", "intsel", "bool", "compound", "STR", "far", "count", ""})
        EXPECT_FALSE(isString(type)) << type;
    EXPECT_FALSE(page.isStringOptItem("missing"));
}

TEST(optionPage, reachesTheFirstWithAnIdentifier) {
    auto page = grow<pageC>("OPTPAGE(OPTITEMS(OTHER(ID('a')) OPTITEM))");
    EXPECT_TRUE(page.hasOptItem(""));
    page.getOrCreateOptItem("a");
    page.getOrCreateOptItem("A");
    page.getOrCreateOptItem("A", false);
    page.getOrCreateOptGroup("g");
    page.getOrCreateOptType("t");
    EXPECT_TRUE(page.hasOptGroup("G") && page.hasOptType("T"));
    EXPECT_FALSE(page.removeOptItem("g") || page.removeOptGroup("t") || page.removeOptType("a"));
    EXPECT_TRUE(page.removeOptItem("A") && page.removeOptGroup("G") && page.removeOptType("T"));
    EXPECT_EQ(shapeOf(page), "OPTPAGE(OPTITEMS(OTHER(ID('a')) OPTITEM OPTITEM(ID('A'))) OPTGROUPS OPTTYPES)");
    EXPECT_FALSE(pageC().getOrCreateOptItem("a").isValid());
}

TEST(optionPage, listsItemsByTheirExactGroup) {
    auto page = grow<pageC>("OPTPAGE(OPTGROUPS(OPTGROUP(ID('unused'))) OPTITEMS(OPTITEM(ID('a') GROUP('g')) "
                            "OPTITEM(ID('b')) OPTITEM(ID('A') GROUP('G')) OPTITEM(ID('a') GROUP('g'))))");
    EXPECT_THAT(page.getGroupNames(), ElementsAre("g", "", "G"));
    EXPECT_THAT(page.getOptItemIds(), ElementsAre("a", "b", "A"));
    EXPECT_THAT(page.getOptItemIdsOfGroup("g"), ElementsAre("a", "a"));
    const auto ungrouped = page.getOptItemsOfGroup("");
    ASSERT_EQ(ungrouped.count(), 1);
    EXPECT_EQ(ungrouped[0].getNode(), page.findOptItem("b").getNode());
}

TEST(optionPage, tellsDependenciesByLetterCase) {
    auto list = grow<mDllIfaceOptDepInfoListC>("DEPS(OTHER(ID('a')))");
    for (const char* id : {"a", "A", "A"}) EXPECT_EQ(list.getOrCreateDepInfo(id).getId(), id);
    EXPECT_EQ(shapeOf(list), "DEPS(OTHER(ID('a')) DEP(ID('A')))");
}

TEST(optionPage, dropsInAMergeOnlyAValueOfAnotherKind) {
    const std::tuple<std::string, std::string, std::string> cases[] = {
        {"VAL(1)", "VAL(2) DEFVAL(3) TYP('dbl')", " VAL(1)"},
        {"VAL(1)", "VAL('2')", ""},
        {"VAL('1')", "VAL(2)", ""},
        {"VAL(1)", "DEFVAL('2')", " VAL(1)"},
        {"VAL(1)", "TYP('strsel') VAL", " VAL(1)"},
        {"DEFVAL(1)", "VAL('2')", " DEFVAL(1)"},
    };
    for (const auto& [own, incoming, left] : cases) {
        auto page = grow<pageC>("OPTPAGE(OPTITEMS(OPTITEM(ID('a') " + own + ")))");
        page.mergeFrom(grow<pageC>("OPTPAGE(OPTITEMS(OPTITEM(ID('A') " + incoming + ")))"));
        EXPECT_EQ(shapeOf(page), "OPTPAGE(OPTITEMS(OPTITEM(ID('a')" + left + ")))");
    }
}

TEST(optionPage, gainsInAMergeWhatItLacks) {
    const char* shape = "OPTPAGE(OPTGROUPS(OPTGROUP(ID('g')) OPTGROUP(ID('own'))))";
    const auto page = grow<pageC>(shape);
    const pageC merged = page.merged(grow<pageC>("P(OPTITEMS(OTHER OPTITEM(ID('a') VAL(1))) OPTTYPES(OPTTYPE(ID('t'))) "
                                                 "OPTGROUPS(OPTGROUP(ID('G') X) OPTGROUP(ID('h') X)))"));
    EXPECT_TRUE(merged.isOwner());
    EXPECT_EQ(shapeOf(merged), "OPTPAGE(OPTGROUPS(OPTGROUP(ID('g')) OPTGROUP(ID('own')) OPTGROUP(ID('h') X)) "
                               "OPTTYPES(OPTTYPE(ID('t'))) OPTITEMS(OPTITEM(ID('a') VAL(1))))");

    const auto empty = grow<pageC>("P");
    EXPECT_EQ(shapeOf(page.merged(empty)), shape);
    EXPECT_EQ(shapeOf(empty), "P(OPTGROUPS OPTTYPES OPTITEMS)");
    EXPECT_EQ(shapeOf(page), shape);
}

TEST(optionPage, takesValuesOfTheSameType) {
    auto page = grow<pageC>("P(OPTITEMS(OPTITEM(ID('a') TYP('dbl')) OPTITEM(ID('b'))))");
    page.takeValuesFrom(
        grow<pageC>("P(OPTITEMS(OPTITEM(ID('a') TYP('int') VAL(1)) OPTITEM(ID('B') VAL(2)) OPTITEM(ID('c') VAL(3))))"));
    EXPECT_EQ(shapeOf(page), "P(OPTITEMS(OPTITEM(ID('a') TYP('dbl')) OPTITEM(ID('b') VAL(2))))");
    page.assign(grow<pageC>("Q(A B)"));
    page.assign(pageC());
    EXPECT_EQ(shapeOf(page), "P(A B)");
}

} // namespace
