/*
 * Calculates rectangles for child windows from sizes alone, without touching a window or keeping
 * state. Both ways of tiling share FillColumns, which TileColumns uses with the axes swapped. The
 * functions at the end limit a single rectangle while it is dragged or brought back into reach.
 */
#include "window/MdiLayout.h"

#include <cmath>

namespace {

wxRect Transposed(const wxRect& rect) {
    return {rect.y, rect.x, rect.height, rect.width};
}

// From the left to the right, each column from top to bottom.
std::vector<wxRect> FillColumns(const wxSize& area, int count, int columns) {
    std::vector<wxRect> windows;
    for (int column = 0; column < columns; ++column) {
        // The last columns take the windows that are left over.
        const int rows = count / columns + (column >= columns - count % columns ? 1 : 0);
        const int left = area.x * column / columns;
        // Each edge is calculated from the whole width, so rounding leaves no gaps: a width of 100
        // in three columns is divided at 33 and 66.
        const int right = area.x * (column + 1) / columns;
        for (int row = 0; row < rows; ++row) {
            const int top = area.y * row / rows;
            windows.emplace_back(left, top, right - left, area.y * (row + 1) / rows - top);
        }
    }
    return windows;
}

int RowsThatFit(const wxSize& area, int leastHeight) {
    // At least 1, even in an area that is too low, because TileRows divides by the result.
    return std::max(1, area.y / leastHeight);
}

} // namespace

std::vector<wxRect> MdiLayout::TileRows(const wxSize& area, int count, int leastHeight) {
    const int rows = RowsThatFit(area, leastHeight);
    // The square root rounded down, or more columns if the height demands it. Five windows get 2
    // columns where five rows fit, but 3 where only two rows fit. No windows give no columns and
    // an empty result.
    return FillColumns(area, count, std::max(static_cast<int>(std::sqrt(count)), (count + rows - 1) / rows));
}

std::vector<wxRect> MdiLayout::TileColumns(const wxSize& area, int count, int leastHeight) {
    const int rows = std::min(static_cast<int>(std::sqrt(count)), RowsThatFit(area, leastHeight));
    // Width and height change places, so the columns filled here are rows once transposed back.
    // Five windows become a row of two above a row of three, if two rows fit.
    std::vector<wxRect> windows = FillColumns({area.y, area.x}, count, rows);
    for (wxRect& window : windows)
        window = Transposed(window);
    return windows;
}

std::vector<wxRect> MdiLayout::Cascade(const wxSize& area, int count, int step) {
    std::vector<wxRect> windows;
    for (int i = 0; i < count; ++i)
        windows.emplace_back(i % 9 * step, i % 9 * step, area.x * 3 / 5, area.y * 3 / 5);
    return windows;
}

std::vector<wxRect> MdiLayout::Icons(const wxSize& area, int count, const wxSize& icon) {
    std::vector<wxRect> windows;
    const int columns = std::max(1, area.x / icon.x);
    for (int i = 0; i < count; ++i)
        windows.emplace_back(wxPoint(i % columns * icon.x, area.y - (i / columns + 1) * icon.y), icon);
    return windows;
}

wxRect MdiLayout::DragEdges(const wxRect& window, int edges, const wxPoint& distance, const wxSize& minimum) {
    int left = window.x;
    int top = window.y;
    int right = window.x + window.width;
    int bottom = window.y + window.height;
    // The opposite edge stays fixed and limits the dragged one. With a left edge at 100, a right
    // edge at 400 and a minimum of 180, dragging the left edge by 200 stops at 220.
    if (edges & Left) left = std::min(left + distance.x, right - minimum.x);
    if (edges & Right) right = std::max(right + distance.x, left + minimum.x);
    if (edges & Top) top = std::min(top + distance.y, bottom - minimum.y);
    if (edges & Bottom) bottom = std::max(bottom + distance.y, top + minimum.y);
    return {left, top, right - left, bottom - top};
}

wxRect MdiLayout::KeepReachable(const wxRect& window, const wxSize& area, int strip) {
    const int grip = 2 * strip;
    wxRect kept = window;
    // Twice the strip's height stays visible at either side: with a strip of 24, an area 800 wide
    // and a window 300 wide, x lies between -252 and 752.
    kept.x = std::max(std::min(window.x, area.x - grip), grip - window.width);
    // The lower limit is applied last, so in a very low area the title bar stays at the top edge.
    kept.y = std::max(std::min(window.y, area.y - strip), 0);
    return kept;
}

wxRect MdiLayout::MoveIntoView(const wxRect& window, const wxSize& area) {
    wxRect moved = window;
    // A window wider than the area would get a negative x; the 0 keeps its left edge in view.
    moved.x = std::max(std::min(window.x, area.x - window.width), 0);
    moved.y = std::max(std::min(window.y, area.y - window.height), 0);
    return moved;
}
