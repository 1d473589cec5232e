/*
 * Builds popup menus, either from rows whose chosen command is returned, or item by item with an
 * action bound to each.
 */
#include "window/PopupMenu.h"

#include <wx/menu.h>

#include "window/MenuText.h"

int ChooseFromMenu(wxWindow& window, const MenuRows& rows, const wxPoint& position) {
    if (rows.empty()) return wxID_NONE;
    wxMenu menu;
    for (const MenuRow& row : rows) {
        // A row without a label stands for a separator, and its command is ignored.
        if (row.label.empty())
            menu.AppendSeparator();
        else
            menu.Append(row.command, EscapeMenuText(row.label));
    }
    return window.GetPopupMenuSelectionFromUser(menu, position);
}

void AppendAction(wxMenu& menu, const wxString& label, bool isEnabled, const std::function<void()>& run) {
    wxMenuItem* item = menu.Append(wxID_ANY, label);
    item->Enable(isEnabled);
    // The handler keeps its own copy of the action and answers only to the id that Append has just
    // generated.
    menu.Bind(
        wxEVT_MENU, [run](wxCommandEvent&) { run(); }, item->GetId());
}
