#pragma once

class wxWindow;

// Gives a control the keyboard with its caret and selection as they were.
void FocusAsItWas(wxWindow& control);

// The control inside `window` that has the keyboard, also a drop-down list, of which the toolkit tells
// nothing. Null when there is none.
wxWindow* FindFocusInside(wxWindow& window);
