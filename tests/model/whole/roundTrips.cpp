// The families work together in one document.

#include "model/core/storage/checksum.h"
#include "tests/model/3d/documents/fixtures.h"
#include "tests/model/whole/gearbox.h"

namespace {

TEST(gearbox, isReadAsItWasWritten) {
    const m3dAsmC built = buildGearbox();
    const mzComStringC text = built.toString();
    const auto read = metaObjectC::readFromString<m3dAsmC>(text);
    EXPECT_EQ(read.toString(), text);

    EXPECT_EQ(read.getDocumentNodes().size(), 5u);
    EXPECT_EQ(read.findMemberByReference("p@2@1").getDocument().getNode(), nodeOf(read, "PART"));
    EXPECT_TRUE(sameCylinders(allCylindersOf(read), allCylindersOf(built)));
    EXPECT_TRUE(metaObjectC::readFromString(text).findChild<metaObjectCRCC>().checkCRC());
}

mzComStringC ownDataOf(metaTreePtrT node) { return metaObjectC(node.copyNodeShallow(), true).getNode().treeText(); }

TEST(gearbox, changesItsUnitThereAndBack) {
    const m3dAsmC gearbox = buildGearbox();
    std::vector<std::pair<metaTreePtrT, mzComStringC>> before;
    walkTree(gearbox.getNode(), true, [&](metaTreePtrT node, std::size_t) {
        before.emplace_back(node, ownDataOf(node));
        // A new unit is a new node.
        return carriesKey(node, "UNITBASE") ? walkE::skip : walkE::descend;
    });
    const cylinderVectorC cylinders = allCylindersOf(gearbox);
    ASSERT_EQ(cylinders.size(), 6u);

    // A power of two, so that nothing is rounded.
    plain(gearbox).setUnitBase(0.25, true);
    EXPECT_TRUE(sameCylinders(allCylindersOf(gearbox), imagesOf(cylinders, makePlacement({}), 4)));
    for (const auto& [key, shape] : {std::pair{"VALUE", "VALUE('steel')"},
                                     {"TRANSZ", "TRANSZ(MEMBER('p@1' 'p@2@1') VALUE(24))"},
                                     {"THDIA", "THDIA(10)"},
                                     {"ANNOCUSTOMDIMVIEWTEXTPOST", "ANNOCUSTOMDIMVIEWTEXTPOST(12 16 20)"},
                                     {"BLENDROUNDRAD", "BLENDROUNDRAD(4)"},
                                     {"MAXPK", "MAXPK(4 8 12)"},
                                     {"DEPTH", "DEPTH(20)"}})
        EXPECT_EQ(shapeOf(nodeOf(gearbox, key)), shape);

    // An operation may add the fields that were missing, so the texts can't be compared at first.
    plain(gearbox).setUnitBase(1, true);
    for (const auto& [node, data] : before) EXPECT_EQ(ownDataOf(node), data) << shapeOf(node.getParent());
    EXPECT_EQ(plain(gearbox).getPreferences().getUnitBase(), 1);
    EXPECT_TRUE(sameCylinders(allCylindersOf(gearbox), cylinders));

    const mzComStringC text = gearbox.toString();
    plain(gearbox).setUnitBase(8, true);
    plain(gearbox).setUnitBase(1, true);
    allCylindersOf(gearbox);
    EXPECT_EQ(gearbox.toString(), text);
}

} // namespace
