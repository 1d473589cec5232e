/*
 * Lists the menu commands with their shortcuts and lets the user rebind or reset them. Edits go
 * into workingShortcuts, a copy of the overrides that the constructor is given, so the caller's
 * preferences change only when StoreInto writes the copy back. Rows stand in the order of
 * MenuCommandTable, and the code goes from row to command by index alone. A handler that changes
 * the overrides then calls ShowShortcuts, which looks every shortcut up anew.
 */
#include "preferences/ShortcutsPage.h"

#include <wx/button.h>
#include <wx/listctrl.h>
#include <wx/msgdlg.h>
#include <wx/sizer.h>
#include <wx/stattext.h>

#include "app/Preferences.h"
#include "preferences/ShortcutCaptureDialog.h"
#include "window/WindowHelpers.h"

namespace {

// The values are column indexes of the list, so they must follow the order of the AppendColumn
// calls in BuildList.
enum Column { CommandColumn, ShortcutColumn, MenuColumn };

} // namespace

ShortcutsPage::ShortcutsPage(wxWindow* notebook, const Preferences& shown)
    : wxPanel(notebook), workingShortcuts(shown.shortcuts) {
    const int border = FromDIP(10);
    auto* column = new wxBoxSizer(wxVERTICAL);
    BuildList();
    column->Add(shortcutList, wxSizerFlags(1).Expand().Border(wxALL, border));

    auto* buttons = new wxBoxSizer(wxHORIZONTAL);
    const auto addButton = [&](const char* label, void (ShortcutsPage::*run)()) {
        auto* button = new wxButton(this, wxID_ANY, label);
        // Both this and run are captured by value, because the handler outlives the constructor
        // and its locals.
        button->Bind(wxEVT_BUTTON, [this, run](wxCommandEvent&) { (this->*run)(); });
        buttons->Add(button, wxSizerFlags().Border(wxRIGHT, FromDIP(6)));
    };
    addButton("Change...", &ShortcutsPage::RebindShortcut);
    addButton("Reset", &ShortcutsPage::ResetSelectedShortcut);
    addButton("Reset All", &ShortcutsPage::ResetAllShortcuts);
    const wxSizerFlags below = wxSizerFlags().Border(wxLEFT | wxRIGHT | wxBOTTOM, border);
    column->Add(buttons, below);

    auto* hint = new wxStaticText(
        this, wxID_ANY, "Double-click a command to rebind it. Changes take effect when you click OK.");
    hint->Wrap(FromDIP(440));
    column->Add(hint, below);
    SetSizer(column);
}

void ShortcutsPage::StoreInto(Preferences& preferences) const {
    preferences.shortcuts = workingShortcuts;
}

void ShortcutsPage::BuildList() {
    shortcutList = new wxListView(this, wxID_ANY, wxDefaultPosition, FromDIP(wxSize(460, 300)),
                                  wxLC_REPORT | wxLC_SINGLE_SEL);
    shortcutList->AppendColumn("Command", wxLIST_FORMAT_LEFT, TextWidth(*this, 230));
    shortcutList->AppendColumn("Shortcut", wxLIST_FORMAT_LEFT, TextWidth(*this, 130));
    shortcutList->AppendColumn("Menu", wxLIST_FORMAT_LEFT, TextWidth(*this, 90));
    long row = 0;
    for (const MenuCommand& command : MenuCommandTable()) {
        shortcutList->InsertItem(row, command.label);
        shortcutList->SetItem(row++, MenuColumn, command.category);
    }
    ShowShortcuts();
    shortcutList->Bind(wxEVT_LIST_ITEM_ACTIVATED, [this](wxListEvent&) { RebindShortcut(); });
}

void ShortcutsPage::ShowShortcuts() {
    long row = 0;
    for (const MenuCommand& command : MenuCommandTable()) {
        const wxString shortcut = ShortcutForCommand(command.id, workingShortcuts);
        shortcutList->SetItem(row++, ShortcutColumn, shortcut.empty() ? "(none)" : shortcut);
    }
}

const MenuCommand* ShortcutsPage::SelectedCommand() const {
    const long row = shortcutList->GetFirstSelected();
    // Row and table index are the same number, because BuildList inserts one row per command in
    // table order and the list is not sorted. Sorting it would need a stored index per row.
    return row < 0 ? nullptr : &MenuCommandTable()[static_cast<std::size_t>(row)];
}

void ShortcutsPage::RebindShortcut() {
    const MenuCommand* command = SelectedCommand();
    if (!command) return;
    const wxString current = ShortcutForCommand(command->id, workingShortcuts);
    ShortcutCaptureDialog dialog(wxGetTopLevelParent(this), command->label, current);
    // Cancelling and choosing the present shortcut both end here, so neither asks about sharing.
    // An empty result goes on when the command had a shortcut, and ConfirmSharing lets it through
    // unasked.
    if (dialog.ShowModal() != wxID_OK || dialog.shortcut == current) return;
    if (!ConfirmSharing(*command, dialog.shortcut)) return;
    ChooseShortcut(*command, dialog.shortcut, workingShortcuts);
    ShowShortcuts();
}

// Asks when other commands have the shortcut, which they keep.
bool ShortcutsPage::ConfirmSharing(const MenuCommand& command, const wxString& shortcut) {
    if (shortcut.empty()) return true;
    wxString owners;
    // The command itself is left out by its address, so it must be the table's own entry, as
    // SelectedCommand gives it, and not a copy. Two other owners A and B read "A, B".
    for (const MenuCommand* owner : CommandsWithShortcut(shortcut, workingShortcuts))
        if (owner != &command) owners += (owners.empty() ? "" : ", ") + wxString(owner->label);
    if (owners.empty()) return true;
    const wxString question =
        shortcut + " is already used by " + owners + ".\n\nAssign it to \"" + command.label + "\" as well?";
    return wxMessageBox(question, "Shortcut In Use", wxYES_NO | wxYES_DEFAULT | wxICON_EXCLAMATION,
                        wxGetTopLevelParent(this)) == wxYES;
}

void ShortcutsPage::ResetSelectedShortcut() {
    const MenuCommand* command = SelectedCommand();
    if (!command) return;
    // Dropping the override is the whole reset, and erase does nothing when the command has none.
    workingShortcuts.erase(command->key);
    ShowShortcuts();
}

void ShortcutsPage::ResetAllShortcuts() {
    if (wxMessageBox("Restore every shortcut to its default?", "Reset Shortcuts",
                     wxYES_NO | wxYES_DEFAULT | wxICON_QUESTION, wxGetTopLevelParent(this)) != wxYES)
        return;
    workingShortcuts.clear();
    ShowShortcuts();
    const long selected = shortcutList->GetFirstSelected();
    if (selected >= 0) shortcutList->Select(selected, false);
}
