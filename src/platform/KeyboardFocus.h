#pragma once

#include <functional>

class wxWindow;

// Gives a control the keyboard with its caret and selection as they were.
void FocusAsItWas(wxWindow& control);

// A window that is greyed for a while forgets which of its controls has the keyboard. The result tells all
// windows that are open now, and brings none of them forward.
std::function<void()> RememberFocusInAllWindows();

// The control inside `window` that has the keyboard, also a drop-down list, of which the toolkit tells
// nothing. Null when there is none.
wxWindow* FindFocusInside(wxWindow& window);

// Whether a control gets the keyboard because the user clicks it or comes back to its window.
bool IsFocusFromClick();

// Makes the Tab key go round within a window instead of on to its siblings.
void KeepTabKeyInside(wxWindow& window);

// The Tab key doesn't lead from outside into the window. Comes before KeepTabKeyInside, which lets it in.
void PassByTabKey(wxWindow& window);

// For the next moment, keys reach the frame or dialog around `inside` also while another window of the
// program comes to the front.
void HoldKeyboard(const wxWindow& inside);

// Whether a mouse button is held or a menu or list is open: a dialog would break that off.
bool IsInMidAction();
