#pragma once

#include <map>
#include <span>
#include <vector>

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

wxString ShortcutForCommand(int id, const ShortcutOverrideMap& overrides = ActiveShortcutOverrides());
bool HasChosenShortcut(int id); // in force, in place of the default

// Those that have the shortcut, whatever its case, in the order of the table.
std::vector<const MenuCommand*>
CommandsWithShortcut(const wxString& shortcut,
                     const ShortcutOverrideMap& overrides = ActiveShortcutOverrides());

// A command that gets its default back follows it from then on: it needs no override.
void ChooseShortcut(const MenuCommand& command, const wxString& shortcut, ShortcutOverrideMap& overrides);

// The text of a menu item: the label and, behind a tab, the command's shortcut.
wxString MenuLabelWithShortcut(int id, const wxString& label);
