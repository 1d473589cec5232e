/*
 * Checks placement arithmetic on plain rectangles, so no window or real display is needed.
 * PlaceToast is held to a display's sides, FitWindow to whether a window can still be grabbed, and
 * MoveInto to a single target display.
 */
#include "window/ScreenPlacement.h"

#include <gtest/gtest.h>

using namespace ScreenPlacement;

TEST(WindowScreenPlacement, ToastStaysWithinItsDisplaySideways) {
    const wxRect display(1000, 0, 800, 600);
    const wxSize toast(200, 30);
    // The toast ends at the given x: 1500 - 200 = 1300. Next, 1900 would give 1700, but the last
    // column is 1799, so it stops at 1599. Height isn't limited: 700 stays.
    EXPECT_EQ(PlaceToast({1500, 40}, toast, display), wxPoint(1300, 40));
    EXPECT_EQ(PlaceToast({1900, 40}, toast, display), wxPoint(1599, 40));
    EXPECT_EQ(PlaceToast({900, 700}, toast, display), wxPoint(1000, 700));
}

TEST(WindowScreenPlacement, WindowsOutOfReachComeBack) {
    // The least part of the title bar that must stay in sight. At x 3120 exactly 80 pixels remain
    // before 3200; at 1201 only 79 remain before 1280, so that window is centred: (1280 - 900) / 2
    // = 190.
    const wxSize grip(80, 24);
    const wxRect left(0, 30, 1280, 770);
    const wxRect right(1280, 0, 1920, 1080);
    const struct {
        const char* what;
        wxRect window;
        std::vector<wxRect> displays;
        std::size_t home;
        wxRect expected;
    } cases[] = {
        {"in sight", {100, 100, 900, 650}, {left}, 0, {100, 100, 900, 650}},
        {"a grip on the second display", {3120, 900, 900, 650}, {left, right}, 1, {3120, 900, 900, 650}},
        {"too little of the title bar", {1201, 100, 900, 650}, {left}, 0, {190, 90, 900, 650}},
        {"title bar above the display", {100, 20, 900, 650}, {left}, 0, {190, 90, 900, 650}},
        {"second display gone, larger than the first", {1400, 50, 1800, 1000}, {left}, 0, left},
        {"too high for the display", {100, 40, 900, 800}, {left}, 0, {190, 30, 900, 770}},
        {"across two displays", {700, 40, 1900, 700}, {left, right}, 0, {700, 40, 1900, 700}},
        {"back to the display that holds it",
         {1300, -500, 920, 680},
         {left, right},
         1,
         {1780, 200, 920, 680}},
    };
    for (const auto& row : cases)
        EXPECT_EQ(FitWindow(row.window, row.displays, row.home, grip), row.expected) << row.what;
}

TEST(WindowScreenPlacement, AMaximisedWindowTakesItsNormalPlaceAlong) {
    const wxRect left(0, 30, 1280, 770);
    const wxRect right(1280, 0, 1920, 1080);
    EXPECT_EQ(MoveInto({700, 40, 900, 700}, left), wxRect(700, 40, 900, 700));
    EXPECT_EQ(MoveInto({700, 40, 900, 700}, right), wxRect(1790, 190, 900, 700));
    // The size stays, unlike in FitWindow, which cuts it to the display.
    EXPECT_EQ(MoveInto({1400, 50, 1800, 1000}, left), wxRect(0, 30, 1800, 1000)); // in reach
}
