#pragma once

#include <optional>

#include <wx/gdicmn.h>

// The windows of other programs. Where the display does not tell about them, there are none.

// The place of the largest window of a process that is of some size and not minimised, its title bar
// included.
std::optional<wxRect> LargestProcessWindow(int processId);

// Brings that window in front of the others, also when it was minimised. It does not ask for the keyboard.
void BringProcessWindowToFront(int processId);
