#pragma once

#include <functional>

#include <wx/menu.h>

// Adds an item to a popup menu. Its command works as long as the menu lives.
inline wxMenuItem* AppendItem(wxMenu& menu, int id, const wxString& label, const std::function<void()>& run) {
    wxMenuItem* item = menu.Append(id, label);
    menu.Bind(
        wxEVT_MENU, [run](wxCommandEvent&) { run(); }, item->GetId());
    return item;
}
