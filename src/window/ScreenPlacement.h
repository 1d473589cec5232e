#pragma once

#include <vector>

#include <wx/gdicmn.h>

// Where top-level windows go on the displays, whose areas are given without their taskbars.
namespace ScreenPlacement {

// The top left corner of a message whose top right corner is asked for: moved sideways into the display.
wxPoint PlaceToast(const wxPoint& topRight, const wxSize& size, const wxRect& display);

// The window itself when `grip` of its top edge can be seen on a display and all displays together have room
// for it. Otherwise it is centred on the display `home`, and made small enough for it.
wxRect FitWindow(const wxRect& window, const std::vector<wxRect>& displays, std::size_t home,
                 const wxSize& grip);

// The window itself when its middle lies in the area of a maximised one. Otherwise it is centred there, in
// its own size: the maximised window has come to another display.
wxRect MoveInto(const wxRect& window, const wxRect& maximised);

} // namespace ScreenPlacement
