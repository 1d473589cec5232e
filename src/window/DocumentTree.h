#pragma once

#include <map>
#include <optional>
#include <vector>

#include <wx/treectrl.h>

#include "window/DocumentNode.h"

// The tree beside the pages of an agent or COB document. It is built anew after each change; what the user
// has opened, selected and scrolled to stays, by the keys of the rows.
class DocumentTree : public wxTreeCtrl {
public:
    // `selection` is wxTR_SINGLE or wxTR_MULTIPLE.
    DocumentTree(wxWindow* parent, long selection);

    // Of the selected rows only the current one stays selected, and with this raises a selection event.
    void SetNodes(const std::vector<DocumentNode>& nodes);
    void SetLabel(const NodeKey& key, const wxString& label);

    // None for the hidden root and for no item.
    std::optional<NodeKey> GetKey(const wxTreeItemId& item) const;
    std::vector<NodeKey> GetSelectedKeys() const;
    // The row with the keyboard when it is selected, else the first selected one.
    std::optional<NodeKey> GetCurrentKey() const;

    // Selects a row alone and brings it into view. False when there is none with this key.
    bool SelectKey(const NodeKey& key);
    void ExpandKey(const NodeKey& key);
    void CollapseAll();

private:
    struct View {
        std::map<NodeKey, bool> branches; // whether each was open
        std::optional<NodeKey> current;
        std::optional<NodeKey> first; // in the window
    };
    bool SelectFirstRow(int key);
    View GetView() const;
    void Restore(const View& view);
    void AddNodes(const std::vector<DocumentNode>& nodes);
    wxTreeItemId FindItem(const NodeKey& key) const;

    std::map<NodeKey, wxTreeItemId> items;
};
