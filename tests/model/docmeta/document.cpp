#include "model/docmeta/document.h"

#include "model/docmeta/identifiers.h"
#include "tests/libs/platform/fixtures.h"
#include "tests/model/core/shapes.h"

#include <ctime>

namespace {

TEST(documentPreferences, holdTheUnitWhateverTheFieldHeld) {
    for (const char* shape : {"P", "P(UNITBASE)", "P(UNITBASE(1))", "P(UNITBASE('mm'))"}) {
        auto preferences = grow<mDocumentPrefsC>(shape);
        preferences.setUnitBase(25.4);
        EXPECT_EQ(shapeOf(preferences), "P(UNITBASE(25.4))");
    }
}

TEST(documentPreferences, knowTheFactorToEveryUnitWithinReach) {
    // The factor is the base divided by the unit: 10 / 4 = 2.5. A missing or negative base counts
    // as 1, which gives 0.25. There is none for a unit that is zero, negative or not a number, nor
    // where the quotient overflows or sinks to zero, as 1e300 / 1e-300 and its inverse do.
    const std::tuple<const char*, double, std::optional<double>> cases[] = {
        {"P(UNITBASE(10))", 4, 2.5},
        {"P", 4, 0.25},
        {"P(UNITBASE(-3))", 4, 0.25},
        {"P(UNITBASE(-3))", -3, {}},
        {"P", 0, {}},
        {"P", NAN, {}},
        {"P(UNITBASE(1e300))", 1e-300, {}},
        {"P(UNITBASE(1e-300))", 1e300, {}},
    };
    for (const auto& [shape, unit, factor] : cases)
        EXPECT_EQ(grow<mDocumentPrefsC>(shape).factorTo(unit), factor) << shape << ' ' << unit;
}

TEST(representations, keepTheLastFileThatCouldBeRead) {
    const scratchFolderC folder;
    auto document = grow<mDocumentC>("PART(GEOMREPS(ALTFMTREP(ALTFMTREPCONTENT OTHER ALTFMTREPCONTENT)))");
    auto representation = viewAs<mGeomRepAltFormatC>(document.getGeomRepresentations().getAt(0));
    EXPECT_TRUE(representation.setContent(mzComStringC(folder.write(u"a", "old")), "a.igs", "IGES", "5", ""));
    // A successful call drops all earlier contents, leaves OTHER in place and puts the new content
    // last.
    EXPECT_TRUE(representation.setContent(mzComStringC(folder.write(u"b", "abc")), "b.stp", "STEP", "214", "x"));
    EXPECT_FALSE(representation.setContent(mzComStringC(folder / u"missing"), "c.sat", "SAT", "7", ""));
    EXPECT_FALSE(mGeomRepAltFormatC().setContent(mzComStringC(folder / u"b"), "b.stp", "STEP", "214", ""));

    auto read = writtenAndRead<mDocumentC>(document);
    EXPECT_EQ(shapeOf(read.getGeomRepresentations().findAltFormat("step")),
              "ALTFMTREP(OTHER ALTFMTREPCONTENT(CODE(0) SIZE(3) DATA('om9z') FMTNAME('STEP') FMTVERSION('214') "
              "FMTOPTIONS('x') FILENAME('b.stp')))");
}

// Position 0 has a content but a kind that does not know it, position 1 has the kind but no
// content, and 3 and 4 differ only in letter case.
const char* const mixedRepresentations =
    "GEOMREPS(OTHER(ALTFMTREPCONTENT(FMTNAME('STEP'))) ALTFMTREP ALTFMTREP(ALTFMTREPCONTENT(FMTNAME('IGES'))) "
    "ALTFMTREP(ALTFMTREPCONTENT(FMTNAME('STEP'))) ALTFMTREP(ALTFMTREPCONTENT(FMTNAME('step'))))";

TEST(representations, areFoundByTheContentThatTheirKindKnows) {
    const auto list = grow<mGeomRepresentationsC>(mixedRepresentations);
    EXPECT_EQ(list.indexOf(list.findAltFormat("step").getNode()), 3);
    EXPECT_FALSE(list.findAltFormat("").isValid());
    EXPECT_EQ(list.indexOf(list.findByContentKey("ALTFMTREPCONTENT").getNode()), 2);
    EXPECT_EQ(list.indexOf(list.findByContentKey("").getNode()), 0);
    EXPECT_FALSE(list.findByContentKey("MESHPART").isValid());
    EXPECT_EQ(shapeOf(list), mixedRepresentations);
}

TEST(representations, leaveFilesAndUnknownKindsAsTheyAre) {
    auto list = grow<mGeomRepresentationsC>(mixedRepresentations);
    const mMatrixT<4> turn(0, 0, 1, 90);
    list.forEach([&](mGeomRepresentationC& each) { EXPECT_FALSE(each.scale(2) || each.transform(turn)); });
    EXPECT_TRUE(list.scaleAll(2));
    EXPECT_TRUE(list.transformAll(turn));
    list.setUnitBaseAll(25.4, true);
    EXPECT_EQ(shapeOf(list), mixedRepresentations);
}

using identifierTestC = standInTestC;

TEST_F(identifierTestC, isTheTextOrItsLettersAndDigitsOrItsChecksum) {
    // A text is taken whole only if it is shorter than the limit: 5 characters pass with 6, not
    // with 5. Fitting is not enough for the stripped form: "abc" is refused at 5 and "123456789"
    // at 16, while 10 characters pass at 11. The checksum form has 14 characters whatever the
    // limit.
    const std::tuple<const char16_t*, int32_t, const char16_t*> cases[] = {
        {u"a-b c", 6, u"a-b c"},
        {u"a-b c", 5, u"TVX_0977589517"},
        {u"Gr\u00F6\u00DFe_12-34 5", 11, u"Gr\u00F6\u00DFe12345"},
        {u"Gr\u00F6\u00DFe_12-34 5", 10, u"TVX_1492353533"},
        {u"1-2-3-4-5-6-7-8-9", 16, u"TVX_0186014391"},
        {u"123456789", -1, u"TVX_3421780262"},
        {u"part-10", 4, u"TVX_0099792227"},
        {u"", 0, u"TVX_0000000000"},
    };
    for (const auto& [text, maxLength, identifier] : cases) EXPECT_EQ(makeIdentifier(text, maxLength), identifier);
}

TEST_F(identifierTestC, ofADocumentIsItsNameOrItsShortNameOrItsDigest) {
    const auto named = grow<mDocumentC>("PART(NAME('screw') SHORTNAME('M8'))");
    EXPECT_EQ(named.getIdentifierName(-1), "screw");
    EXPECT_EQ(named.getIdentifierName(5), "screw");
    EXPECT_EQ(named.getIdentifierName(4), "M8");
    // The name may be as long as the limit, but the short name must be shorter, so M8 no longer
    // serves at 2.
    EXPECT_EQ(named.getIdentifierName(2), makeNodeHashIdent(named.getNode(), 2));

    const mzComStringC digest = grow<mDocumentC>("PART(A)").getIdentifierName(-1);
    EXPECT_EQ(digest.length(), 16u);
    EXPECT_EQ(digest.toStdString().find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789"), std::string::npos);
    EXPECT_EQ(grow<mDocumentC>("PART(A)").getShortIdentifier(16), digest);
    EXPECT_NE(grow<mDocumentC>("PART(B)").getShortIdentifier(16), digest);
}

TEST_F(identifierTestC, doesWithoutTheDigest) {
    play("call MD5Calculate");
    EXPECT_EQ(grow<mDocumentC>("PART(SHORTNAME('123456789'))").getShortIdentifier(8), "TVX_3421780262");

    mzComStringC first = grow<mDocumentC>("PART").getShortIdentifier(8), second = mDocumentC().getShortIdentifier(8);
    EXPECT_EQ(first.takeToken("_"), "TVX");
    EXPECT_EQ(second.takeToken("_"), "TVX");
    // Without digest and short name the identifier is TVX, a counter and the time in seconds. Both
    // were made in one declaration, first before second, so the counters differ by one.
    EXPECT_EQ(first.takeToken("_").toInt() + 1, second.takeToken("_").toInt());
    EXPECT_NEAR(first.toDouble(), double(std::time(nullptr)), 600);
}

} // namespace
