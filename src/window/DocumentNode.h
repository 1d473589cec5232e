#pragma once

#include <cstddef>

#include <wx/string.h>

#include "window/NodeKey.h"

// One row in the tree of an agent or COB document. A document gives them as a list, from the top down.
struct DocumentNode {
    NodeKey key;
    int depth = 0; // from 0
    wxString label;
    bool isOpenAtFirst = false;
};

// The item of a key's position, or null when the list does not reach so far.
template <typename List>
auto* ItemAt(List& items, int position) {
    const bool exists = position >= 0 && static_cast<std::size_t>(position) < items.size();
    return exists ? &items[static_cast<std::size_t>(position)] : nullptr;
}

// A row has one line: breaks and other control characters become blanks.
inline wxString OneLine(wxString label) {
    for (auto character : label)
        if (wxUniChar(character) < ' ') character = ' ';
    return label;
}
