#pragma once

#include <wx/gdicmn.h>

// The popup command line lies along the bottom edge of a window, as wide as that is. It leaves at least the
// upper quarter free, unless the window is very low.
wxRect PlaceOverlay(const wxRect& anchor, int wantedHeight, int leastHeight);
