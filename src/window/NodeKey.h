#pragma once

#include <compare>

// Names one item of an agent or COB document: its node in the tree, the page that shows it, the tab that edits
// it, what a command acts on. Keys are positions: once an item is removed, its key names the next one.
struct NodeKey {
    int kind = 0; // each kind of document has an enumeration of its own
    int agent = 0;
    int item = 0; // in the agent's or the document's list of that kind

    auto operator<=>(const NodeKey&) const = default;
};
