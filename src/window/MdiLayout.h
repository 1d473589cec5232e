#pragma once

#include <vector>

#include <wx/gdicmn.h>

// Where child windows go. All sizes and places are pixels of the area that holds them.
namespace MdiLayout {

// Windows that fill the area without overlapping, more of them below each other than side by side, as long as
// none is lower than `leastHeight`.
std::vector<wxRect> TileRows(const wxSize& area, int count, int leastHeight);
// The same, more of them side by side than below each other.
std::vector<wxRect> TileColumns(const wxSize& area, int count, int leastHeight);
// Windows of three fifths of the area, each one step further down and right; the tenth starts anew.
std::vector<wxRect> Cascade(const wxSize& area, int count, int step);
// Minimised windows from the bottom left to the right, then in a row above.
std::vector<wxRect> Icons(const wxSize& area, int count, const wxSize& icon);

enum Edge { Left = 1, Right = 2, Top = 4, Bottom = 8 };
// The window after its edges were dragged by a distance, never smaller than the minimum.
wxRect DragEdges(const wxRect& window, int edges, const wxPoint& distance, const wxSize& minimum);

// The nearest place at which the title bar, `strip` high, can be reached with the mouse.
wxRect KeepReachable(const wxRect& window, const wxSize& area, int strip);

// The nearest place at which the whole window can be seen, as far as it fits into the area.
wxRect MoveIntoView(const wxRect& window, const wxSize& area);

} // namespace MdiLayout
