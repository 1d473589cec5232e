#pragma once

#include <wx/treectrl.h>

#include "ScriptTuple.h"

// What a node of the Navigation pane leads to.
class NavigationNodeData : public wxTreeItemData {
public:
    explicit NavigationNodeData(int line, const ScriptTuple& script = {-1, -1, -1, -1})
        : line(line), script(script) {}

    const int line;           // from 0
    const ScriptTuple script; // of event scripts; a classifier has the event -1; all -1 for other nodes
};

// Null for the hidden root and for no item at all.
inline const NavigationNodeData* NavigationNode(const wxTreeCtrl& tree, const wxTreeItemId& item) {
    return item.IsOk() ? static_cast<const NavigationNodeData*>(tree.GetItemData(item)) : nullptr;
}
