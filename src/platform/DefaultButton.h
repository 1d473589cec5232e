#pragma once

#include <wx/weakref.h>
#include <wx/window.h>

// For all dialogs from now on: Enter in a field presses the default button at once. The toolkit would show it
// pressed for a quarter of a second first, and what is typed meanwhile would be lost. And a blank or Enter
// that belongs to typed text answers no question that came up meanwhile.
void PressDefaultButtonsAtOnce();

// For a question that comes up by itself over the frame. Keys that the user presses before he can have seen
// it wait until this goes, and then reach the control that had the keyboard, unless another has it now.
class TypedAhead {
public:
    explicit TypedAhead(wxWindow& frame);
    ~TypedAhead();

private:
    wxWindow& frame;
    const wxWindowRef control;
};
