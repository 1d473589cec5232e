/*
 * Checks the pure geometry of MdiLayout with plain numbers and no window. Tiling is tested by what
 * must hold for any number of windows, the other functions by exact rectangles.
 */
#include "window/MdiLayout.h"

#include <gtest/gtest.h>

using namespace MdiLayout;

namespace {

// Windows that lie inside the area, do not overlap and add up to its size leave no gap.
void ExpectFilled(const std::vector<wxRect>& windows, const wxSize& area) {
    int covered = 0;
    for (std::size_t i = 0; i < windows.size(); ++i) {
        covered += windows[i].width * windows[i].height;
        EXPECT_TRUE(wxRect(area).Contains(windows[i]));
        for (std::size_t other = 0; other < i; ++other)
            EXPECT_FALSE(windows[i].Intersects(windows[other])) << i << " over " << other;
    }
    EXPECT_EQ(covered, area.x * area.y);
}

} // namespace

TEST(WindowMdiLayout, TiledWindowsFillTheArea) {
    for (int count = 1; count <= 12; ++count) {
        // 811 and 607 are primes, so an even split leaves pixels over that some windows must take.
        const auto rows = TileRows({811, 607}, count, 100);
        ASSERT_EQ(static_cast<int>(rows.size()), count);
        ExpectFilled(rows, {811, 607});
        ExpectFilled(TileColumns({811, 607}, count, 100), {811, 607});
    }
    EXPECT_TRUE(TileRows({811, 607}, 0, 100).empty());
    EXPECT_EQ(TileRows({800, 600}, 2, 100)[1], wxRect(0, 300, 800, 300));
    EXPECT_EQ(TileColumns({800, 600}, 2, 100)[1], wxRect(400, 0, 400, 600));
}

TEST(WindowMdiLayout, TiledWindowsShowAFewLines) {
    // Only three rows of 100 fit into 350, so further windows have to go side by side.
    for (const int count : {9, 13, 62, 200})
        for (const auto& windows : {TileRows({800, 350}, count, 100), TileColumns({800, 350}, count, 100)}) {
            ASSERT_EQ(static_cast<int>(windows.size()), count);
            for (const wxRect& window : windows)
                EXPECT_GE(window.height, 100);
        }
}

TEST(WindowMdiLayout, CascadeAndIconsStayInTheArea) {
    const auto cascaded = Cascade({1000, 500}, 10, 25);
    // Each window is 25 further right and down. Number 8 starts at 200 and ends at 500, the lower
    // edge; number 9 would end at 525, so it starts again at the corner.
    EXPECT_EQ(cascaded[8], wxRect(200, 200, 600, 300));
    EXPECT_EQ(cascaded[9], wxRect(0, 0, 600, 300));

    const auto icons = Icons({400, 300}, 3, {180, 30});
    // Two icons of 180 fit into a width of 400; the third starts a row above.
    EXPECT_EQ(icons[1], wxRect(180, 270, 180, 30));
    EXPECT_EQ(icons[2], wxRect(0, 240, 180, 30));
    EXPECT_EQ(Icons({50, 300}, 1, {180, 30})[0], wxRect(0, 270, 180, 30));
}

TEST(WindowMdiLayout, DraggedEdgesStopAtTheSmallestSize) {
    const wxRect window(100, 100, 200, 150);
    const wxSize minimum(50, 40);
    // At the minimum the opposite edge holds: dragging Left by 500 stops at x 250, since the right
    // edge stays at 300. Distance across an edge that is not dragged is ignored.
    const struct {
        int edges;
        wxPoint distance;
        wxRect expected;
    } cases[] = {
        {Right | Bottom, {10, 20}, {100, 100, 210, 170}},
        {Left | Top, {-10, -20}, {90, 80, 210, 170}},
        {Left, {500, 9}, {250, 100, 50, 150}},
        {Bottom, {9, -500}, {100, 100, 200, 40}},
    };
    for (const auto& row : cases)
        EXPECT_EQ(DragEdges(window, row.edges, row.distance, minimum), row.expected);
}

TEST(WindowMdiLayout, WindowsThatFitComeIntoViewWhole) {
    const wxSize area(800, 600);
    EXPECT_EQ(MoveIntoView({10, 20, 300, 200}, area), wxRect(10, 20, 300, 200));
    EXPECT_EQ(MoveIntoView({-250, 575, 300, 200}, area), wxRect(0, 400, 300, 200));
    // A window larger than the area keeps its size and shows its upper left corner.
    EXPECT_EQ(MoveIntoView({500, 20, 900, 700}, area), wxRect(0, 0, 900, 700));
}

TEST(WindowMdiLayout, TitleBarsStayReachable) {
    const wxSize area(800, 600);
    EXPECT_EQ(KeepReachable({10, 20, 300, 200}, area, 25), wxRect(10, 20, 300, 200));
    // At least 50 pixels stay visible at the sides and the title height of 25 at the bottom.
    EXPECT_EQ(KeepReachable({-900, -5, 300, 200}, area, 25), wxRect(-250, 0, 300, 200));
    EXPECT_EQ(KeepReachable({900, 700, 300, 200}, area, 25), wxRect(750, 575, 300, 200));
}
