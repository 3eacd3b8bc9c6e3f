/*
 * Checks classification data that an object keeps as text, with a list of nodes made from it on
 * request. The first tests send lists through the setters, a write and a read, and follow how text
 * and list are kept equal. The others query one system by class and by variable on a fixed tree,
 * where the INSTID digits show which infos were found and in what order.
 */
#include "model/docmeta/classification.h"

#include "tests/model/core/shapes.h"

namespace {

mDocClassifyListC listOfSystem(const char* name) {
    auto list = metaObjectC::createNew<mDocClassifyListC>();
    list.add().setName(name);
    return list;
}

TEST(classification, isFoundAgainAfterAWriteAndARead) {
    mDocClassifyListC list = listOfSystem("other");
    mDocClassifyInfoC system = list.add();
    system.setName("norm");
    mDocClassifyIdInfoC info = system.getIdList().add();
    info.setClassId("screw");
    info.setInstId("7");
    mDocClassifyVarInfoC variable = info.getVarList().add();
    variable.setVarId("L");
    variable.setVarName("length");
    variable.setValue("12.5");
    variable.setUnit("mm");
    metaObjectC owner = grow("PART");
    setClassifyList(owner, list);
    // Setting the list stores its text alone; the list node appears with the first
    // getClassifyList.
    EXPECT_FALSE(owner.hasChild<mDocClassifyListC>());

    metaObjectC read = writtenAndRead(owner);
    EXPECT_EQ(shapeOf(getClassifyList(read).findByName("norm")),
              "DOCCLASSIFYINFO(NAME('norm') DOCCLASSIFYIDLIST(DOCCLASSIFYIDINFO(CLASSID('screw') INSTID('7') "
              "DOCCLASSIFYVARLIST(DOCCLASSIFYVARINFO(VARID('L') VARNAME('length') VALUE('12.5') UNIT('mm'))))))");
    EXPECT_FALSE(getClassifyList(read).findByName("NORM").isValid());
}

TEST(classification, keepsTextAndListInStep) {
    metaObjectC owner = grow("PART");
    setClassificationInfo(owner, listOfSystem("a").toString());
    // This is a view of the list inside owner, so the checks below pass only if both setters
    // refill that same node and do not replace it.
    const mDocClassifyListC kept = getClassifyList(owner);
    EXPECT_EQ(kept.getAt(0).getName(), "a");

    setClassificationInfo(owner, listOfSystem("b").toString());
    EXPECT_EQ(shapeOf(kept), shapeOf(listOfSystem("b")));
    setClassifyList(owner, listOfSystem("c"));
    EXPECT_EQ(shapeOf(kept), shapeOf(listOfSystem("c")));

    // A change to the list itself does not reach the text: it still says c while the list holds c
    // and d, until setClassifyList writes it.
    getClassifyList(owner).add().setName("d");
    EXPECT_EQ(getClassificationInfo(owner), listOfSystem("c").toString());
    // The list passed in is the owner's own, so its content must be taken before the list is
    // cleared, or the count would drop from 2 to 0.
    setClassifyList(owner, kept);
    EXPECT_EQ(kept.count(), 2);
    EXPECT_EQ(getClassificationInfo(owner), kept.toString());

    setClassifyList(owner, {});
    EXPECT_EQ(getClassificationInfo(owner), "");
    EXPECT_EQ(shapeOf(kept), "DOCCLASSIFYLIST");
}

TEST(classification, takesATextWithoutAListForAnEmptyOne) {
    // An absent text, one that cannot be parsed and one with a different root all count as an
    // empty list.
    for (const mzComStringC& text : {mzComStringC(), mzComStringC("((\""), grow("OTHER(DOCCLASSIFYINFO)").toString()}) {
        metaObjectC owner = grow("PART");
        if (!text.isEmpty()) setClassificationInfo(owner, text);
        getClassifyList(owner).add();
        EXPECT_EQ(getClassifyList(owner).count(), 1);
        EXPECT_EQ(owner.getChildCount(), text.isEmpty() ? 1 : 2);

        setClassificationInfo(owner, text);
        EXPECT_EQ(shapeOf(owner.findChild<mDocClassifyListC>()), "DOCCLASSIFYLIST");
        EXPECT_EQ(getClassificationInfo(owner), text);
    }
}

class classificationQueries : public testing::Test {
protected:
    static std::string instancesOf(const metaBlockArrayT<mDocClassifyIdInfoC>& infos) {
        std::string ids;
        for (const mDocClassifyIdInfoC& info : infos) ids += info.getInstId().toStdString();
        return ids;
    }

    // The OTHER nodes carry matching values and must be passed over. Instance 3 is a bolt that
    // counts as a screw through its parent list.
    mDocClassifyInfoC system_ = grow<mDocClassifyInfoC>(
        "DOCCLASSIFYINFO(DOCCLASSIFYIDLIST(OTHER(CLASSID('screw') INSTID('0')) "
        "DOCCLASSIFYIDINFO(CLASSID('nut') INSTID('1') DOCCLASSIFYVARLIST(DOCCLASSIFYVARINFO(VARID('L') VALUE('5')))) "
        "DOCCLASSIFYIDINFO(CLASSID('screw') INSTID('2')) "
        "DOCCLASSIFYIDINFO(CLASSID('bolt') INSTID('3') DOCCLASSPARENTLST('part' 'screw') "
        "DOCCLASSIFYVARLIST(DOCCLASSIFYVARINFO(VARID('L') VALUE('_')))) "
        "DOCCLASSIFYIDINFO(CLASSID('screw') INSTID('4') DOCCLASSIFYVARLIST(OTHER(VARID('L') VALUE('0')) "
        "DOCCLASSIFYVARINFO(VARID('D')) DOCCLASSIFYVARINFO(VARID('L') VARNAME('length') VALUE('5'))))))");
};

TEST_F(classificationQueries, countParentClasses) {
    EXPECT_EQ(instancesOf(system_.getIdInfosOfClass("screw")), "234");
    EXPECT_EQ(instancesOf(system_.getIdInfosOfClass("Screw")), "");
    // The index counts matches, not infos: 0 to 2 are the instances 2, 3 and 4, so 1 is the bolt
    // and 3 is out of range.
    EXPECT_EQ(system_.getIdInfoOfClass("screw", 1).getClassId(), "bolt");
    EXPECT_FALSE(system_.getIdInfoOfClass("screw", 3).isValid());
    EXPECT_FALSE(system_.getIdInfoOfClass("screw", -1).isValid());
}

TEST_F(classificationQueries, findAVariableWhateverItsValue) {
    EXPECT_EQ(instancesOf(system_.getIdInfosWithVar("screw", "VARID", "L")), "34");
    EXPECT_EQ(system_.findIdInfoWithVar("screw", "VARID", "L").getInstId(), "3");
    EXPECT_FALSE(system_.findIdInfoWithVar("screw", "VARID", "l").isValid());
    EXPECT_EQ(system_.findIdInfoWithVarValue("screw", "VARID", "L", "5").getInstId(), "4");
    // An empty value is met by an info without the variable, so instance 2 comes first although it
    // has no variable list.
    EXPECT_EQ(system_.findIdInfoWithVarValue("screw", "VARID", "L", "").getInstId(), "2");
    EXPECT_FALSE(system_.findIdInfoWithVarValue("screw", "VARID", "L", "6").isValid());
}

TEST_F(classificationQueries, fallBackOnlyForAMissingVariable) {
    mDocClassifyIdInfoC info = system_.getIdList().getLast();
    EXPECT_EQ(info.getVarValueById("L", "none"), "5");
    EXPECT_EQ(info.getVarValueByName("length", "none"), "5");
    EXPECT_EQ(info.getVarValueByName("L", "none"), "none");
    EXPECT_EQ(info.getVarValueById("D", "none"), "");
    EXPECT_EQ(info.getVarByName("length").getValue(), "5");
}

} // namespace
