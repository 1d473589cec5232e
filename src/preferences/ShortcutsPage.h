#pragma once

#include <wx/panel.h>

#include "app/MenuCommands.h"

class Preferences;
class wxListView;

// All commands with their shortcuts, which the user can change.
class ShortcutsPage : public wxPanel {
public:
    ShortcutsPage(wxWindow* notebook, const Preferences& shown);
    void StoreInto(Preferences& preferences) const;

private:
    void BuildList();
    void ShowShortcuts();
    const MenuCommand* SelectedCommand() const; // null when there is none
    void RebindShortcut();
    bool ConfirmSharing(const MenuCommand& command, const wxString& shortcut);
    void ResetSelectedShortcut();
    void ResetAllShortcuts();

    ShortcutOverrideMap workingShortcuts;
    wxListView* shortcutList; // a row for each command of the table
};
