#pragma once

#include <functional>

// When the system tells the program to end (log-out, shutdown, a closed terminal), `save` runs in the event
// loop, also while a dialog is open. It also runs when the display has gone. Then the program ends at once.
void SaveWhenToldToEnd(std::function<void()> save);
// Then `save` learns nothing more about the windows.
bool HasLostDisplay();
