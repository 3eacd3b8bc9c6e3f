#include "libs/KoraCadComm/dialogs.h"

#include "tests/libs/KoraCadComm/host.h"

using dialogs = cadCommTestC;

namespace {

const std::string noService = "failed to retrieve iface.commservice";

// Each argument has its own text, so the SetProperty lines show which one went to which property.
mzComStringC askToOverwrite() { return showTVXMessageBox("Export", "Overwrite?", "yesno", "warning", "why", "how"); }

} // namespace

TEST_F(dialogs, reachTheHostWithTheirTextsInOrder) {
    EXPECT_TRUE(showAbout());
    EXPECT_TRUE(showHelp("export"));
    EXPECT_EQ(openFileDialog("Open", u"größe.stp", "*.stp"), u"größe.stp");
    showMessageBox("a", "b", "c", "d");
    EXPECT_THAT(hostCalls(), ElementsAre("ShowAbout()", "ShowHelp(export)", "openFileDialog(Open, größe.stp, *.stp)",
                                         "ShowMessageBox(a, b, c, d)"));
}

TEST_F(dialogs, aMissingServiceIsLoggedAndAFailedCallShown) {
    const auto expectAllFail = [] {
        EXPECT_FALSE(showAbout());
        EXPECT_FALSE(showHelp("export"));
        EXPECT_EQ(openFileDialog("a", "b", "c"), "");
        showMessageBox("a", "b", "c", "d");
        EXPECT_TRUE(getLastException());
    };
    // The faults name different members and hold together, so one pass over the functions meets
    // all four.
    for (const char* fault : {"call ShowAbout", "call ShowHelp", "result openFileDialog", "call ShowMessageBox"})
        play(fault);
    expectAllFail();
    // Four calls fail but only three are shown: a failing ShowMessageBox adds no complaint.
    EXPECT_EQ(complaints(),
              (complaintsS{{played("ShowAbout"), played("ShowHelp"), unconverted("openFileDialog")}, {}}));

    play("lookup iface.commservice");
    expectAllFail();
    // Round brackets make four copies of the text, one for each function that looked the service
    // up in vain.
    EXPECT_EQ(complaints(), (complaintsS{{}, lines(4, noService)}));
}

TEST_F(dialogs, theProductsMessageBoxGivesTheAnswer) {
    EXPECT_EQ(askToOverwrite(), "yes");
    EXPECT_THAT(hostCalls(),
                ElementsAre("HasDialog(ConfirmUI)", "CreateDialog(ConfirmUI)", "SetProperty(title, Export)",
                            "SetProperty(text, Overwrite?)", "SetProperty(dialogtype, yesno)",
                            "SetProperty(icontype, warning)", "SetProperty(informativetext, why)",
                            "SetProperty(detailedtext, how)", "ShowModal()"));
    // An answer that cannot be read counts as no answer and, unlike that of openFileDialog, is not
    // shown.
    play("result ShowModal");
    EXPECT_EQ(askToOverwrite(), "");
    EXPECT_EQ(complaints(), complaintsS{});
}

TEST_F(dialogs, theProductsMessageBoxEndsAtItsFirstFailureAndOnlyLogsIt) {
    const std::string unavailable = "log 40000 Message Box CAD Dialog Not Available";
    // `calls` includes the call that fails. For icontype these are HasDialog, CreateDialog and the
    // properties title, text, dialogtype and icontype, which makes 6; the journal then holds 7
    // lines, the last being the log entry. An exception shown to the user would add a line and
    // break the count.
    const struct {
        const char* fault;
        size_t calls;
        std::string logged;
    } cases[] = {
        {"lookup iface.cadassistdlgmgr", 0, "log 40000 FAILED TO RETRIEVE CAD Dialog Manager Object"},
        {"call HasDialog", 1, unavailable},
        {"result CreateDialog", 2, unavailable},
        {"call SetProperty icontype", 6, unavailable},
        {"call ShowModal", 9, unavailable},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.fault);
        begin();
        play(each.fault);
        EXPECT_EQ(askToOverwrite(), "");
        const lines journal = takeJournal();
        ASSERT_EQ(journal.size(), each.calls + 1);
        EXPECT_EQ(journal.back(), each.logged);
    }
}

TEST_F(dialogs, textsAreTranslatedForTheBoundApplicationUnlessAContextIsGiven) {
    EXPECT_EQ(translateResourceText("Part"), "Teil");
    EXPECT_EQ(hostCalls(), inContext({"TranslateResourceText(Part, )"}));
    ASSERT_TRUE(bind());
    // The host has a text of its own for DemoCAD, the name that bind() gives. An explicit context
    // takes precedence over it, so "Other" gets the general "Teil" again.
    EXPECT_EQ(translateResourceText("Part"), "Bauteil");
    EXPECT_EQ(translateResourceText("Part", "Other"), "Teil");
    EXPECT_EQ(translateResourceText("Open"), u"Öffnen");
    EXPECT_EQ(translateResourceText("Unknown"), "Unknown");

    EXPECT_THAT(traceOf([] { EXPECT_EQ(translateResourceText("Part", "Other"), "Teil"); }),
                ElementsAre("5000 Enter Call translateResourceText(input)", "5000 APICTXENTRY",
                            "5000 Enter Frame getLocalContext", "5000 Leave Frame getLocalContext", "5000 Input :Part",
                            "5000 Leave Call translateResourceText(input) -> Teil"));

    play("lookup iface.menuservice");
    EXPECT_EQ(translateResourceText("Part"), "");
    EXPECT_EQ(complaints(), (complaintsS{{nullCall}, {"failed to retrieve iface.menuservice"}}));
}

TEST_F(dialogs, theWorkingDialogIsAlwaysHiddenAtItsEnd) {
    // The temporary dies at the end of this statement, so Hide() is in the journal before the next
    // line looks.
    workingDialogC().show("Exporting");
    EXPECT_THAT(hostCalls(), ElementsAre("GetWorkingDialog()", "Show(Exporting)", "Hide()"));

    {
        // It needs a name to live until the end of the block. Its destructor then hides a dialog
        // that went with the old server, which gives the one null call.
        const workingDialogC outlivesTheServer;
        restartServer();
    }
    EXPECT_EQ(complaints(), (complaintsS{{nullCall}, {}}));

    play("lookup iface.commservice");
    workingDialogC();
    // One null call comes from fetching the dialog without a service, the other from hiding it.
    EXPECT_EQ(complaints(), (complaintsS{{nullCall, nullCall}, {noService}}));
}
