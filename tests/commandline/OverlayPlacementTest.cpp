/*
 * Checks how a wanted height is limited by the anchor and by a minimum of 120, which wins even
 * over an anchor 100 high.
 */
#include "commandline/OverlayPlacement.h"

TEST(CommandlineOverlayPlacement, LiesAlongTheBottomAndLeavesRoomAbove) {
    const auto height = [](int anchor, int wanted) {
        return PlaceOverlay({5, 10, 1024, anchor}, wanted, 120);
    };
    EXPECT_EQ(height(768, 260), wxRect(5, 518, 1024, 260));
    // The height stops at 225, so the top is 10 + 300 - 225 = 85.
    EXPECT_EQ(height(300, 260), wxRect(5, 85, 1024, 225));
    EXPECT_EQ(height(768, 50).height, 120);
    EXPECT_EQ(height(100, 260).height, 120);
}
