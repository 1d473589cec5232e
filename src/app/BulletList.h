#pragma once

#include <vector>

#include <wx/string.h>

// The lines of a list inside a message.
inline wxString BulletList(const std::vector<wxString>& items) {
    wxString list;
    for (const wxString& item : items)
        list += L"\u2022 " + item + "\n";
    return list;
}
