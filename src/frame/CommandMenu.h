#pragma once

#include <vector>

#include <wx/menu.h>

// One line of a menu. Without a label of its own it has that of the command table.
struct CommandMenuItem {
    int id = wxID_SEPARATOR;
    wxString label{};
    wxItemKind kind = wxITEM_NORMAL;
    const char* help = "";
    std::vector<CommandMenuItem> submenu{};
};

// Every item shows its shortcut.
wxMenuItem* AppendCommand(wxMenu& menu, const CommandMenuItem& item);
wxMenu* BuildCommandMenu(const std::vector<CommandMenuItem>& items);
