#pragma once

class wxWindow;

// Gives a control the keyboard with its caret and selection as they were.
void FocusAsItWas(wxWindow& control);
