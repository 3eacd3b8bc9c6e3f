/*
 * Checks how an attachment is copied or converted to a file on disk, and how one is found in a
 * list. The fixture loads a file, sends the attachment through a write and a read, then overwrites
 * that file, so "attached" in a target can come only from the stored data. The tests compare the
 * returned result with the files left in the folder and, where the host matters, with the
 * conversion calls in its journal.
 */
#include "model/docmeta/attachments.h"

#include "tests/libs/platform/fixtures.h"
#include "tests/model/core/shapes.h"

#include <map>

namespace {

using testing::ElementsAre;
using testing::EndsWith;

// The folder holds a file of the attachment's own name, which nothing may touch.
class attachmentTestC : public standInTestC {
protected:
    using filesByName = std::map<std::string, std::string>;

    attachmentTestC() {
        EXPECT_TRUE(attachment.loadFile(mzComStringC(folder.write(u"v1.2/part.stp", "attached"))));
        attachment = writtenAndRead<mAttachmentC>(attachment);
        folder.write(u"v1.2/part.stp", "precious");
    }

    mzComStringC path(const mzComStringC& name) const { return mzComStringC(folder / u"v1.2/") + name; }

    // Those in the folder, but for that one while it is as it was.
    filesByName newFiles() const {
        // Starting with "deleted" makes a vanished part.stp show up as a difference; the listing
        // replaces it by the real text, and only "precious" takes it out again.
        filesByName files{{"part.stp", "deleted"}};
        for (const auto& entry : std::filesystem::directory_iterator(folder / u"v1.2"))
            files[entry.path().filename().string()] = platform::readFile(entry.path().u16string()).value_or("?");
        if (files["part.stp"] == "precious") files.erase("part.stp");
        return files;
    }

    // Taking the entries removes them from the journal, so the loop over format lists below can
    // count 2, 1, 0 and 0 calls afresh.
    static std::vector<std::string> conversions() { return takeJournal("host convertFile("); }

    scratchFolderC folder;
    mAttachmentC attachment = grow<mAttachmentC>("ATTACH(NAME('part.stp'))");
};

TEST_F(attachmentTestC, isCopiedToATargetWithItsExtension) {
    EXPECT_EQ(attachment.saveAs(path("copy.STP"), "IGES"), mAttachmentC::copied);
    EXPECT_EQ(attachment.saveAs(path("missing/copy.stp"), "IGES"), mAttachmentC::failed);
    // The dot belongs to the folder before the backslash, so this name has no extension and
    // matches the target "plain", which has none either.
    attachment.setString<"NAME">("old.d\\readme");
    EXPECT_EQ(attachment.saveAs(path("plain"), "IGES"), mAttachmentC::copied);
    EXPECT_THAT(conversions(), ElementsAre());
    EXPECT_EQ(newFiles(), (filesByName{{"copy.STP", "attached"}, {"plain", "attached"}}));
}

TEST_F(attachmentTestC, isConvertedToTheFirstFormatThatWorks) {
    EXPECT_EQ(attachment.saveAs(path("part.igs"), "A,IGES,STL"), mAttachmentC::converted);
    const std::string middle = ".stp, " + path("part.igs").toStdString();
    const std::vector<std::string> calls = conversions();
    ASSERT_THAT(calls, ElementsAre(EndsWith(middle + ", A, )"), EndsWith(middle + ", IGES, )")));
    EXPECT_THAT(calls[0], testing::ContainsRegex("v1.2.tvx"));
    EXPECT_EQ(newFiles(), (filesByName{{"part.igs", "attached"}}));
}

TEST_F(attachmentTestC, isConvertedToATargetWithoutAFolder) {
    const std::filesystem::path home = std::filesystem::current_path();
    // The working folder belongs to the whole process, so it must be set back before the test
    // ends, or later tests would run in a scratch folder.
    std::filesystem::current_path(folder / u"v1.2");
    EXPECT_EQ(attachment.saveAs("part.igs", "IGES"), mAttachmentC::converted);
    std::filesystem::current_path(home);
    EXPECT_EQ(newFiles(), (filesByName{{"part.igs", "attached"}}));
}

TEST_F(attachmentTestC, triesFormatsUpToAnEmptyOne) {
    // "A,,IGES" gives one call, as the empty entry ends the list before IGES.
    for (const auto& [list, tried] : {std::pair{"A,B", 2u}, {"A,,IGES", 1u}, {",IGES", 0u}, {"", 0u}}) {
        EXPECT_EQ(attachment.saveAs(path("part.igs"), list), mAttachmentC::failed) << list;
        EXPECT_EQ(conversions().size(), tried) << list;
    }
    EXPECT_EQ(newFiles(), filesByName());
}

TEST_F(attachmentTestC, mayBeConvertedToATargetOfItsOwnName) {
    // Unlike saveAs, convertTo asks the host even when both extensions are equal, and a failed
    // conversion must leave the old target as it was.
    EXPECT_EQ(attachment.convertTo(path("part.stp"), "A", ""), mAttachmentC::failed);
    EXPECT_EQ(newFiles(), filesByName());
    EXPECT_EQ(attachment.convertTo(path("part.stp"), "STEP", "fine"), mAttachmentC::converted);
    EXPECT_THAT(conversions().back(), EndsWith(", STEP, fine)"));
    EXPECT_EQ(newFiles(), (filesByName{{"part.stp", "attached"}}));
}

TEST_F(attachmentTestC, leavesNothingBehindWhenTheHostFails) {
    for (const char* fault : {"create tvxtools.geoformatmgr", "call convertFile", "create tvxtools.pathname",
                              "call append", "call Path", "result Path", "call ", "call native"}) {
        play(fault);
        EXPECT_EQ(attachment.convertTo(path("part.igs"), "IGES", ""), mAttachmentC::failed) << fault;
        EXPECT_EQ(newFiles(), filesByName()) << fault;
        standIn().reset();
    }
}

TEST_F(attachmentTestC, withoutDataIsNotConverted) {
    auto empty = grow<mAttachmentC>("ATTACH(NAME('part.stp'))");
    EXPECT_FALSE(empty.loadFile(path("missing")));
    EXPECT_EQ(shapeOf(empty), "ATTACH(NAME('part.stp') ATTDATA)");
    // The extensions match, so this would be a plain copy; with no data it must fail before it
    // touches the "precious" file.
    EXPECT_EQ(empty.saveAs(path("part.stp"), "IGES"), mAttachmentC::failed);
    EXPECT_EQ(empty.saveAs(path("part.igs"), "IGES"), mAttachmentC::failed);
    EXPECT_THAT(conversions(), ElementsAre());
    EXPECT_EQ(newFiles(), filesByName());
}

TEST(attachments, areFoundByIdentifierAndMimeType) {
    const auto list = grow<mAttachmentsC>("PART(OTHER(IDENT('a')) ATTACH(IDENT('a') NAME('first')) "
                                          "ATTACH(IDENT('a') NAME('second') MIMETYPE('application/step')))");
    EXPECT_EQ(list.find("a", "").getName(), "first");
    // "step" is found within "application/step", while an empty type accepts the first ATTACH with
    // the identifier. Both comparisons heed letter case.
    EXPECT_EQ(list.find("a", "step").getName(), "second");
    EXPECT_FALSE(list.find("a", "STEP").isValid());
    EXPECT_FALSE(list.find("A", "").isValid());
}

} // namespace
