#pragma once

#include <optional>

#include <wx/gdicmn.h>

// What the display knows of windows, also those of other programs. Where it does not tell, there are none.

// The place of the window with this id, its title bar and the border that one sees included.
std::optional<wxRect> WindowPlaceOnDisplay(unsigned long window);

// The place of the largest window of a process that is of some size and not minimised, its title bar
// included.
std::optional<wxRect> LargestProcessWindow(int processId);

// Brings that window in front of the others, also when it was minimised. It does not ask for the keyboard.
void BringProcessWindowToFront(int processId);
