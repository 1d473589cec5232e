#pragma once

#include <map>
#include <span>

#include <wx/string.h>

// A command that can carry a keyboard shortcut.
struct MenuCommand {
    int id;
    const char* key; // names the user's shortcut in the settings file
    const char* category;
    const char* label;
    const char* defaultShortcut;
};

// Shortcut text by command key. An empty text means that the user removed the shortcut.
using ShortcutOverrideMap = std::map<wxString, wxString>;

std::span<const MenuCommand> MenuCommandTable();
const MenuCommand* FindMenuCommand(int id);

// The overrides in force; replaced as a whole at start-up and by the preferences dialog.
ShortcutOverrideMap& ActiveShortcutOverrides();

wxString ShortcutForCommand(int id);

// The text of a menu item: the label and, behind a tab, the command's shortcut.
wxString MenuLabelWithShortcut(int id, const wxString& label);
