#pragma once

#include <functional>

class wxRect;
class wxTopLevelWindow;

// The window with its border. The toolkit can give the place of its content with the size of the whole.
wxRect PlaceWithBorder(const wxTopLevelWindow& window);

// Lets a window that was placed before it is shown appear at that place and size. The toolkit alone loses the
// place, and shows the window without any size for a moment.
void KeepPlaceWhenShown(wxTopLevelWindow& window);

// Calls `call` after each change of the border that the window manager draws around a window. It can tell the
// size late, and the toolkit then takes the difference from the window's content.
void CallWhenBorderChanges(wxTopLevelWindow& window, const std::function<void()>& call);

// Calls `call` once, when the window is on the display at its place, so that dialogs find it.
void CallWhenOnDisplay(wxTopLevelWindow& window, const std::function<void()>& call);

// A shown window can be on a workspace that the user has left.
void BringToUsersWorkspace(const wxTopLevelWindow& window);

// Brings a window to the front and leaves the keyboard where it is.
void ShowWithoutKeyboard(wxTopLevelWindow& window);

// For a tool window that is not shown yet: window managers keep it above the program's other windows, even
// above those that stay on top, unless it is in a group of its own.
void LetOthersLieAbove(wxTopLevelWindow& tool);

// Brings the dialog to the front that waits for an answer, if there is one. Meanwhile no other window of the
// program takes any input. False when there is none.
bool RaiseOpenDialog();
