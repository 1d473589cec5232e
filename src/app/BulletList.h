#pragma once

#include <vector>

#include <wx/string.h>

// The first items and how many more there are: a message must not grow beyond the screen.
inline std::vector<wxString> FirstItems(std::vector<wxString> items, std::size_t most) {
    if (items.size() <= most + 1) return items;
    const wxString rest = wxString::Format("and %zu more", items.size() - most);
    items.resize(most);
    items.push_back(rest);
    return items;
}

// The lines of a list inside a message.
inline wxString BulletList(const std::vector<wxString>& items) {
    wxString list;
    for (const wxString& item : FirstItems(items, 20))
        list += L"\u2022 " + item + "\n";
    return list;
}
