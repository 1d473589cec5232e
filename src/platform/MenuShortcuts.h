#pragma once

#include <functional>

class wxFrame;
class wxMenuItem;
class wxWindow;

// What the shortcuts have to know of the command with this id.
struct ShortcutRules {
    std::function<bool(int command)> isChosenByUser; // who has given it its shortcut
    // Whether its shortcut does nothing while that control has the keyboard.
    std::function<bool(int command, wxWindow* focused)> isOnlyInMenu;
};

// Gives the shortcuts of the frame's menus and its accelerator table precedence over the focused control.
// Follows later menu changes. Where commands share a key, a usable one that the user has chosen goes first.
// Also frees the input that a menu holds that could not open.
void InstallMenuShortcuts(wxFrame& frame, ShortcutRules rules);

// The toolkit gives shortcuts of its own to items with its ids ("Find") whose text names none.
void RemoveToolkitShortcut(wxMenuItem& item);
