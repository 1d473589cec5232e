/*
 * Clamps a height to its anchor: with 400 available, 350 wanted and 50 as the least, the overlay
 * gets 300.
 */
#include "commandline/OverlayPlacement.h"

#include <algorithm>

wxRect PlaceOverlay(const wxRect& anchor, int wantedHeight, int leastHeight) {
    const int mostHeight = anchor.height - anchor.height / 4;
    const int height = std::max(leastHeight, std::min(wantedHeight, mostHeight));
    return {anchor.x, anchor.y + anchor.height - height, anchor.width, height};
}
