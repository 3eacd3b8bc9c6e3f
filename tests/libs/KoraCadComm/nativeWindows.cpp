/*
 * Checks the busy window's text and place, and the handing over of a parent window.
 */
#include "libs/KoraCadComm/nativeWindows.h"

#include "tests/libs/KoraCadComm/host.h"

using nativeWindows = cadCommTestC;

TEST_F(nativeWindows, theBusyWindowGrowsByDotsHoweverLongItsText) {
    busyWindowC busy("Brixaro");
    EXPECT_EQ(busy.text(), "Brixaro.");
    busy.appendDot();
    busy.appendDot();
    EXPECT_EQ(busy.text(), "Brixaro...");

    // With the dot this makes 1024 characters, none of which may be cut off.
    const mzComStringC full(std::u16string(1023, u'x'));
    busy.setText(full);
    busy.appendDot();
    EXPECT_EQ(busy.text(), full + ".");
}

TEST_F(nativeWindows, theBusyWindowIsCentred) {
    const auto [left, top, right, bottom] = busyWindowC::centredOn({0, -301, 1001, 0});
    // The window is 150 by 40: left is (1001 - 150) / 2 = 425, top is -301 + (301 - 40) / 2 =
    // -171.
    EXPECT_EQ(std::tuple(left, top, right, bottom), std::tuple(425, -171, 575, -131));
}

TEST_F(nativeWindows, theParentWindowPassesWhole) {
    play("framework setParentWindow");
    EXPECT_TRUE(setUIParentWindow(0x123456789A));
    EXPECT_TRUE(setUIParentWindow(0));
    play("appFramework");
    EXPECT_FALSE(setUIParentWindow(1));
    // The first number is 0x123456789A, which needs more than 32 bits.
    EXPECT_THAT(hostCalls(), ElementsAre("setParentWindow(78187493530)", "setParentWindow(0)"));
}
