#pragma once

#include <functional>

class wxFrame;
class wxMenuItem;

// Whether the user has given the command with this id its shortcut.
using IsChosenByUser = std::function<bool(int command)>;

// Gives the shortcuts of the frame's menus and its accelerator table precedence over the focused control.
// Follows later menu changes. Where commands share a key, a usable one that the user has chosen goes first.
// Also frees the input that a menu holds that could not open.
void InstallMenuShortcuts(wxFrame& frame, IsChosenByUser isChosen);

// The toolkit gives shortcuts of its own to items with its ids ("Find") whose text names none.
void RemoveToolkitShortcut(wxMenuItem& item);
