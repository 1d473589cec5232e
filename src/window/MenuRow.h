#pragma once

#include <vector>

#include <wx/string.h>

// A menu as its document composes it. A row without a label is a line between two groups. Labels hold names
// as they are: whoever shows the menu escapes them.
struct MenuRow {
    int command = 0;
    wxString label;
};
using MenuRows = std::vector<MenuRow>;
