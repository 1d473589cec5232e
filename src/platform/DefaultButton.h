#pragma once

// For all dialogs from now on: Enter in a field presses the default button at once. The toolkit would show it
// pressed for a quarter of a second first, and what is typed meanwhile would be lost. And a blank or Enter
// that belongs to typed text answers no question that came up meanwhile.
void PressDefaultButtonsAtOnce();
