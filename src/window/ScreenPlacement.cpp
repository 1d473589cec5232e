/*
 * Computes positions for messages and windows from rectangles alone, without touching a window.
 */
#include "window/ScreenPlacement.h"

#include <algorithm>

wxPoint ScreenPlacement::PlaceToast(const wxPoint& topRight, const wxSize& size, const wxRect& display) {
    // With a display from 0 to 1919, a right corner at 2000 and a width of 300 give 1919 - 300 =
    // 1619. A message wider than the display starts at its left edge.
    const int left = std::min(topRight.x, display.GetRight()) - size.x;
    return {std::max(left, display.x), topRight.y};
}

wxRect ScreenPlacement::FitWindow(const wxRect& window, const std::vector<wxRect>& displays, std::size_t home,
                                  const wxSize& grip) {
    const wxRect topEdge(window.x, window.y, window.width, grip.y);
    wxRect all;
    bool isInReach = false;
    for (const wxRect& display : displays) {
        const wxRect visible = topEdge.Intersect(display);
        // The strip is only grip.y high, so its full height must be on one display, but just
        // grip.x of its width. With a grip of 100 by 20, a window 5 pixels above the only display
        // shows 15 and fails.
        isInReach = isInReach || (visible.width >= grip.x && visible.height >= grip.y);
        all.Union(display);
    }
    if (isInReach && window.width <= all.width && window.height <= all.height) return window;
    // `home` must be a valid index, so the list may not be empty here.
    const wxRect& display = displays[home];
    const wxSize size(std::min(window.width, display.width), std::min(window.height, display.height));
    return {display.x + (display.width - size.x) / 2, display.y + (display.height - size.y) / 2, size.x,
            size.y};
}

wxRect ScreenPlacement::MoveInto(const wxRect& window, const wxRect& maximised) {
    if (maximised.Contains(window.x + window.width / 2, window.y + window.height / 2)) return window;
    const wxRect centred = window.CentreIn(maximised);
    // A window larger than the area would start outside it: 1200 centred in 1000 gives -100, which
    // is raised to the area's left edge.
    return {std::max(centred.x, maximised.x), std::max(centred.y, maximised.y), window.width, window.height};
}
