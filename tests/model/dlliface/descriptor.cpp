#include "model/dlliface/builtInPages.h"
#include "tests/model/core/shapes.h"

namespace {

using pageListC = mDllIfaceLocalOptionPagesC;
using builtInS = mDllIfaceOptionPageBuildInListS;

mDllIfaceOptionPageC pageOf(std::string_view shape) { return grow<mDllIfaceOptionPageC>(shape); }

TEST(descriptor, isBuiltOnTheCallersNode) {
    auto root = grow<mDllIfaceC>("ROOT");
    root.setInfo("old", "0", "old", "old");
    const mDllIfaceInfoC info = root.setInfo("n", "1", "", "today");
    EXPECT_EQ(info.getNode(), root.getInfo().getNode());
    EXPECT_EQ(shapeOf(info), "INFO(NAME('n') VERSION('1') DESC('') DATE('today'))");

    const auto output = [](int mode) {
        return "OUTFMT(NAME('n') GROUP('g') FILEEXT('e') TOOLBARBMP('b') DESC('d') OUTMODE(" + std::to_string(mode) +
               "))";
    };
    EXPECT_EQ(shapeOf(root.addOutFormatMode0("n", "g", "e", "b", "d")), output(0));
    EXPECT_EQ(shapeOf(root.addOutFormatMode1("n", "g", "e", "b", "d")), output(1));
    EXPECT_EQ(shapeOf(root.addOutFormatMode2("n", "g", "e", "b", "d")), output(2));
    EXPECT_EQ(shapeOf(root.addOutFormatMode3("n", "g", "e", "b", "d")), output(3));
    const auto pair = [](int mode) {
        return "IOPAIR(INFMT(NAME('n') INMODE(" + std::to_string(mode) +
               ") GROUP('g') FILEEXT('e') TOOLBARBMP('b') DESC('d')))";
    };
    EXPECT_EQ(shapeOf(root.addIoPairMode0("n", "g", "e", "b", "d")), pair(0));
    EXPECT_EQ(shapeOf(root.addIoPairMode2("n", "g", "e", "b", "d")), pair(2));
    EXPECT_EQ(shapeOf(root.addIoPairMode3("n", "g", "e", "b", "d")), pair(3));
    EXPECT_EQ(root.findChild("OUTFMTS").firstChild().listLength(), 4u);
    EXPECT_EQ(root.findChild("IOPAIRS").firstChild().listLength(), 3u);
    EXPECT_FALSE(mDllIfaceC().addIoPairMode0("n", "g", "e", "b", "d").isValid());
}

TEST(pageList, holdsEachIdentifierOnce) {
    auto list = grow<pageListC>("L(ANY(ID('a')))");
    EXPECT_FALSE(list.addPage(pageOf("OPTPAGE(ID('A'))")));
    EXPECT_FALSE(list.addPage(pageOf("OPTPAGE")) || list.mergePage(pageOf("OPTPAGE")));
    EXPECT_TRUE(list.addPages(grow<pageListC>("M(OPTPAGE(ID('a') X) OPTPAGE(ID('b') X))")));
    EXPECT_TRUE(list.mergePages(grow<pageListC>("M(OPTPAGE(ID('B') OPTTYPES(OPTTYPE)) OPTPAGE(ID('c')))")));
    list.getOrCreatePage("C", "ignored");
    list.getOrCreatePage("d", "caption");
    EXPECT_TRUE(list.removePage("A"));
    EXPECT_FALSE(list.removePage("A"));
    EXPECT_EQ(shapeOf(list),
              "L(OPTPAGE(ID('b') X OPTTYPES(OPTTYPE)) OPTPAGE(ID('c')) OPTPAGE(ID('d') DESC('caption')))");

    EXPECT_FALSE(list.addPages(pageListC()) || list.loadAllValues(pageListC()));
    EXPECT_TRUE(list.mergePages(pageListC()));
    EXPECT_FALSE(pageListC().addPage(list.getAt(0)) || pageListC().mergePage(list.getAt(0)));
    list.assign(grow<pageListC>("M(A)"));
    EXPECT_EQ(shapeOf(list), "L(A)");
}

TEST(pageList, handsValuesInAndOut) {
    const auto holding = [](const std::string& value) {
        return "P(ID('p') OPTITEMS(OPTITEM(ID('a') VAL(" + value + "))))";
    };
    auto list = grow<pageListC>("L(NAMELESS " + holding("1") + ")");
    const auto page = pageOf(holding("2"));
    EXPECT_TRUE(list.loadValues(page));
    EXPECT_EQ(shapeOf(page), holding("1"));

    EXPECT_TRUE(list.storeValues(pageOf(holding("3"))));
    const auto others = grow<pageListC>("M(P(ID('q')) " + holding("4") + ")");
    EXPECT_TRUE(list.loadAllValues(others));
    EXPECT_EQ(shapeOf(others), "M(P(ID('q')) " + holding("3") + ")");
    for (const char* stranger : {"P", "P(ID('q'))"})
        EXPECT_FALSE(list.loadValues(pageOf(stranger)) || list.storeValues(pageOf(stranger)));
}

TEST(pageList, losesNothingToItself) {
    const char* shape = "L(P(ID('p') OPTITEMS(OPTITEM(ID('a') DEFVAL(1) VAL(2)) OPTITEM(ID('a') VAL('x')))))";
    auto list = grow<pageListC>(shape);
    EXPECT_TRUE(list.storeValues(list.getAt(0)) && list.loadValues(list.getAt(0)));
    EXPECT_TRUE(list.loadAllValues(list) && list.mergePages(list) && list.addPages(list));
    list.assign(list);
    EXPECT_EQ(shapeOf(list), shape);
}

TEST(batchExportPage, fillsOnlyAPageWithoutAnIdentifier) {
    auto page = grow<mDllBatchExportPageC>("OPTPAGE(ID('other'))");
    page.fill();
    EXPECT_EQ(shapeOf(page), "OPTPAGE(ID('other'))");

    page = grow<mDllBatchExportPageC>("OPTPAGE");
    page.fill();
    const mzComStringC expected =
        u"OPTPAGE(MODULE('KoraTeamcenter112') ID('OPTPAGEBATCHEXPORT') DESC('Batch Export') PRIORITY(0) OPTITEMS("
        u"OPTITEM(ID('batchmode') DESC('Meldungen im CAD-System unterdr\u00FCcken') TYP('bool') GROUP('') DEFVAL(0)) "
        u"OPTITEM(ID('batchrestartlimit') DESC('Anzahl Teile vor Neustart') TYP('int') GROUP('') DEFVAL(100)) "
        u"OPTITEM(ID('batchtimeout') DESC('Maximale Verarbeitungszeit f\u00FCr einen Schritt (Sekunden)') TYP('int') "
        u"GROUP('') DEFVAL(180)) OPTITEM(ID('batchallcadformats') DESC('Auf alle CAD-Formate anwenden') TYP('bool') "
        u"GROUP('') DEFVAL(1) HIG(1))) SHOWINAPP('Rookstead' 'Hollowfield' 'batchconvert'))";
    EXPECT_EQ(shapeOf(page), expected.toStdString());

    page = grow<mDllBatchExportPageC>("OPTPAGE(OPTITEMS(OPTITEM(ID('batchtimeout') VAL(60))))");
    page.fill();
    EXPECT_EQ(page.getOptItems().getCount(), 4);
    EXPECT_EQ(page.findOptItem("batchtimeout").getInt(0), 60);
}

TEST(batchExportPage, keepsTheUsersSettingsThroughANewVersion) {
    auto root = grow<mDllIfaceC>("ROOT");
    EXPECT_EQ(mDllBatchExportPageC::getBatchTimeout(root.getOptions()), 0);
    EXPECT_EQ(shapeOf(root), "ROOT(OPTIONS(TRANSFEROPTPAGES))");
    root.addBatchExportPage();
    root.addBatchExportPage();
    EXPECT_EQ(root.getOptions().getLocalOptionPages().count(), 2);
    root.getOptions().getLocalOptionPages().getAt(0).findOptItem("batchrestartlimit").setValueDouble(250.9);
    root.getOptions().getLocalOptionPages().getAt(0).findOptItem("batchmode").setValueInt(1);

    root = writtenAndRead<mDllIfaceC>(root);
    mDllIfaceOptionPageC newer = builtInS::getBuildInPage("OPTPAGEBATCHEXPORT");
    newer.findOptItem("batchrestartlimit").setValueInt(50);
    newer.getOrCreateOptItem("batchlog");
    pageListC pages = root.getOptions().getLocalOptionPages();
    EXPECT_TRUE(pages.mergePage(newer));

    EXPECT_TRUE(pages.getAt(0).hasOptItem("batchlog"));
    EXPECT_EQ(mDllBatchExportPageC::getBatchMode(root.getOptions()), 1);
    EXPECT_EQ(mDllBatchExportPageC::getBatchRestartLimit(root.getOptions()), 250);
    EXPECT_EQ(mDllBatchExportPageC::getBatchTimeout(root.getOptions()), 180);
}

TEST(builtInPages, areCopiedWhenOwnedAndBeginAnewAfterTheTeardown) {
    EXPECT_TRUE(builtInS::getBuildInPage("OPTPAGEBATCHEXPORT").removeOptItem("batchmode"));
    EXPECT_TRUE(builtInS::getBuildInPage("OPTPAGEBATCHEXPORT").hasOptItem("batchmode"));
    EXPECT_FALSE(builtInS::getBuildInPage("optpagebatchexport").isValid());

    const auto lender = grow<pageListC>("L(P(ID('shared')))");
    builtInS::addBuildInPage(lender.getAt(0));
    builtInS::addBuildInPage(pageOf("P(ID('owned'))"));
    EXPECT_EQ(builtInS::getBuildInPage("shared").getNode(), lender.getFirst());
    EXPECT_EQ(shapeOf(builtInS::getBuildInPage("owned")), "P(ID('owned'))");

    builtInS::teardown();
    EXPECT_EQ(builtInS::instance()->pages.count(), 1);
    EXPECT_EQ(shapeOf(lender), "L(P(ID('shared')))");
}

} // namespace
