/*
 * Checks the menu that the host offers, from opening it to reading and running its items.
 * getCadIfaceUI() opens the menu at its first call and gives the same one until the server stops.
 * Names, icons and items that cannot be read turn into empty values in silence, whereas failures
 * in opening the menu, running or testing an item or fetching a list are shown.
 */
#include "libs/KoraCadComm/menu.h"

#include "tests/libs/KoraCadComm/host.h"

using menu = cadCommTestC;

TEST_F(menu, isOpenedOnceInARunOfTheServer) {
    const cadIfaceUIC first = getCadIfaceUI();
    EXPECT_EQ(hostCalls(), inContext({"GetMenu()", "Open()"}));
    EXPECT_EQ(getCadIfaceUI().getMenuName(), "Brixaro");
    EXPECT_THAT(hostCalls(), testing::Not(testing::Contains("Open()")));

    restartServer();
    // The interface belongs to the stopped server, so it reads as empty and is not opened again by
    // itself. Only a new getCadIfaceUI() does that.
    EXPECT_EQ(first.getMenuName(), "");
    getCadIfaceUI();
    EXPECT_EQ(hostCalls(), inContext({"GetMenu()", "Open()"}));
}

TEST_F(menu, thatFailedToOpenIsNotKept) {
    // The complaints are those of the opening alone: asking the empty interface for its name adds
    // none.
    const struct {
        const char* fault;
        complaintsS complaints;
    } cases[] = {
        {"lookup iface.menuservice", {{nullCall}, {"failed to retrieve iface.menuservice"}}},
        {"call GetMenu", {{played("GetMenu")}, {}}},
        {"result GetMenu", {{unconverted("GetMenu")}, {}}},
        {"call Open", {{played("Open")}, {}}},
        {"result Open", {{unconverted("Open")}, {}}},
    };
    for (const auto& each : cases) {
        begin();
        play(each.fault);
        EXPECT_EQ(getCadIfaceUI().getMenuName(), "") << each.fault;
        EXPECT_EQ(complaints(), each.complaints) << each.fault;
    }
    // Without a fault the next call opens the menu as usual.
    begin();
    EXPECT_EQ(getCadIfaceUI().getMenuName(), "Brixaro");
}

TEST_F(menu, givesItsNamesIconsAndItems) {
    const cadIfaceUIC ui = getCadIfaceUI();
    EXPECT_THAT(
        (std::vector{ui.getToolbarName(), ui.getMenuSmallIcon(), ui.getMenuLargeIcon(), ui.getMenuExtraLargeIcon(),
                     ui.getToolbarSmallIcon(), ui.getToolbarLargeIcon(), ui.getToolbarExtraLargeIcon()}),
        ElementsAre("Brixaro Tools", "menu16.png", "menu32.png", "menu64.png", "toolbar16.png", "toolbar32.png",
                    "toolbar64.png"));

    const cadMenuItemListC items = ui.getMenuListForEnvironment("part");
    ASSERT_EQ(items.count(), 3);
    const cadMenuItemC item = items.item(0);
    EXPECT_THAT((std::vector{item.displayText(), item.displayShortText(), item.helpText(), item.smallIcon(),
                             item.largeIcon(), item.extraLargeIcon(), item.parent(), item.callback()}),
                ElementsAre("Export part...", "Export", "Exports the open part", "export16.png", "export32.png",
                            "export64.png", "Brixaro", "exportPart"));
    EXPECT_EQ(item.key(), 10);
    EXPECT_FALSE(item.isSeparator());
    EXPECT_TRUE(items.item(1).isSeparator());
}

TEST_F(menu, whatCannotBeReadIsEmptyAndNotShown) {
    const cadMenuItemListC items = getCadIfaceUI().getMenuListForEnvironment("part");
    // The list has three items counted from 0, so 3 is the first index past its end.
    const cadMenuItemC rejected = items.item(3);
    EXPECT_EQ(rejected.displayText(), "");
    EXPECT_EQ(rejected.key(), 0);
    EXPECT_FALSE(rejected.isSeparator());
    play("call Count");
    EXPECT_EQ(items.count(), 0);
    EXPECT_EQ(complaints(), complaintsS{});
}

TEST_F(menu, itemsAreRunAndTestedInAContext) {
    const cadIfaceUIC ui = getCadIfaceUI();
    // Drops the opening of the menu, which would otherwise stand before the ExecuteMenu calls.
    takeJournal();
    EXPECT_TRUE(ui.executeMenuItem(10));
    EXPECT_EQ(hostCalls(), inContext({"ExecuteMenu(10)"}));
    EXPECT_TRUE(ui.testMenuItem(10, "part"));
    EXPECT_EQ(hostCalls(), inContext({"TestMenu(10, part)"}));
    EXPECT_FALSE(ui.testMenuItem(10, "drawing"));
    // An answer that cannot be read counts as no and is not shown, while the call that fails
    // further down is.
    play("result TestMenu");
    EXPECT_FALSE(ui.testMenuItem(10, "part"));
    EXPECT_EQ(complaints(), complaintsS{});

    play("call TestMenu");
    play("result GetMenuListForEnvironment");
    // No fault is played for this one: the host itself refuses the unknown command.
    EXPECT_FALSE(ui.executeMenuItem(99));
    EXPECT_FALSE(ui.testMenuItem(10, "part"));
    EXPECT_EQ(ui.getMenuListForEnvironment("part").count(), 0);
    EXPECT_THAT(complaints().shown, ElementsAre("ExecuteMenu: no command 99", played("TestMenu"),
                                                unconverted("GetMenuListForEnvironment")));
}

TEST_F(menu, aGetterMayStopTheServer) {
    // An object that stops the server in the middle of a getter's call. `answer` is a member read
    // after the stop, so the getter has to keep the object alive until its call returns.
    struct stopperS : mzComDispatchBaseC {
        mzResult invokeByName(const mzComStringC&, uint32_t, const mzComVariantArrayC&, mzComVariantC& result,
                              mzComPtrT<mzIException>&) override {
            standIn().stopServer();
            return result.setString(answer);
        }
        const mzComStringC answer = "still here";
    };
    const cadIfaceUIC ui{mzIDispatchC(mzComPtrT<mzIDispatch>(new stopperS))};
    EXPECT_EQ(ui.getMenuName(), "still here");
    // The server is stopped by now, so the object is no longer asked.
    EXPECT_EQ(ui.getMenuName(), "");
}
