#pragma once

class wxWindow;

// Gives a control the keyboard with its caret and selection as they were.
void FocusAsItWas(wxWindow& control);

// The control inside `window` that has the keyboard, also a drop-down list, of which the toolkit tells
// nothing. Null when there is none.
wxWindow* FindFocusInside(wxWindow& window);

// While the Tab key moves the keyboard: leads it to the first control inside `window`, or with Shift to the
// last one. Otherwise false.
bool EnterByTabKey(wxWindow& window);

// From outside, only EnterByTabKey leads the Tab key into `window`.
void PassByTabKey(wxWindow& window);
