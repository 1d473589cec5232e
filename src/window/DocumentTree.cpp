/*
 * Shows a document's flat list of rows as a tree and rebuilds it without losing the user's place.
 * `SetNodes` notes open branches, current row and top row by key, deletes all items, adds the new
 * ones and restores what still exists. Item ids do not outlive a rebuild, so everything kept
 * across it goes by `NodeKey`, and `items` leads from a key to its present item. The key handler
 * makes up for what the toolkit leaves out with multiple selection.
 */
#include "window/DocumentTree.h"

#include <wx/wupdlock.h>

#include "window/PlainKey.h"
#include "window/TreeScroll.h"

namespace {

// The tree owns this object and deletes it together with its item.
struct RowData : wxTreeItemData {
    explicit RowData(const NodeKey& key) : key(key) {}
    const NodeKey key;
};

} // namespace

DocumentTree::DocumentTree(wxWindow* parent, long selection)
    : wxTreeCtrl(parent, wxID_ANY, wxDefaultPosition, wxDefaultSize,
                 wxTR_HAS_BUTTONS | wxTR_LINES_AT_ROOT | wxTR_HIDE_ROOT | selection) {
    // With wxTR_MULTIPLE the toolkit does not scroll to the row that a key has reached, and the rows that
    // were selected stay so when letters lead to another one.
    Bind(wxEVT_CHAR, [this](wxKeyEvent& event) {
        if (SelectFirstRow(PlainKey(event.GetKeyCode()))) return;
        // Who types a text beside its field means no row: the blank would open a script, which got the rest.
        if (event.GetKeyCode() == WXK_SPACE && !event.HasModifiers()) return;
        event.Skip();
        const bool isLetter = event.GetKeyCode() > WXK_SPACE && event.GetKeyCode() < WXK_DELETE;
        // Runs after the toolkit has handled the key. The focused row is therefore noted now, as
        // `before`, and compared with the one reached later.
        CallAfter([this, isLetter, before = GetFocusedItem()] {
            const wxTreeItemId reached = GetFocusedItem();
            if (!reached.IsOk() || reached == before) return;
            if (isLetter && GetSelectedKeys().size() > 1) SelectKey(*GetKey(reached));
            EnsureVisible(reached);
        });
    });
}

// With wxTR_MULTIPLE the toolkit lets no key move as long as no row has been chosen.
bool DocumentTree::SelectFirstRow(int key) {
    if (GetFocusedItem().IsOk() || (key != WXK_DOWN && key != WXK_UP && key != WXK_HOME)) return false;
    wxTreeItemIdValue cookie;
    const wxTreeItemId root = GetRootItem();
    const wxTreeItemId first = root.IsOk() ? GetFirstChild(root, cookie) : wxTreeItemId();
    if (first.IsOk()) SelectItem(first);
    return first.IsOk();
}

void DocumentTree::SetNodes(const std::vector<DocumentNode>& nodes) {
    const View view = GetView();
    {
        const wxWindowUpdateLocker frozen(this);
        DeleteAllItems();
        items.clear();
        AddNodes(nodes);
        // Has to follow `AddNodes`, which opens rows by their default: what the user had open or
        // closed wins over that.
        Restore(view);
    }
    // A frozen tree does not scroll.
    if (const wxTreeItemId first = view.first ? FindItem(*view.first) : wxTreeItemId(); first.IsOk())
        ScrollToTop(*this, first);
}

void DocumentTree::AddNodes(const std::vector<DocumentNode>& nodes) {
    // The last entry is the parent for the next row. After rows of depth 0, 1 and 2 it holds four
    // items; a row of depth 1 cuts it to two, the root and the row of depth 0, and goes below the
    // latter. So a list has to start at depth 0 and may go only one level deeper from one row to
    // the next.
    std::vector<wxTreeItemId> parents{AddRoot("")}; // by depth
    std::vector<wxTreeItemId> open;
    for (const DocumentNode& node : nodes) {
        parents.resize(static_cast<std::size_t>(node.depth) + 1);
        const wxTreeItemId item = AppendItem(parents.back(), node.label, -1, -1, new RowData(node.key));
        parents.push_back(item);
        items[node.key] = item;
        if (node.isOpenAtFirst) open.push_back(item);
    }
    // Waits until all rows are there, because a row has no children yet when it is added.
    for (const wxTreeItemId& item : open)
        Expand(item);
}

DocumentTree::View DocumentTree::GetView() const {
    View view;
    // Rows without children are left out: one that gets its first child in the rebuild then
    // follows `isOpenAtFirst`.
    for (const auto& [key, item] : items)
        if (ItemHasChildren(item)) view.branches[key] = IsExpanded(item);
    view.current = GetCurrentKey();
    if (!items.empty()) view.first = GetKey(TopItem(*this));
    return view;
}

void DocumentTree::Restore(const View& view) {
    // Selecting a row opens the branches above it.
    if (const wxTreeItemId current = view.current ? FindItem(*view.current) : wxTreeItemId(); current.IsOk())
        SelectItem(current);
    // Comes after the selection, so that branches which it opened close again if the user had
    // closed them.
    for (const auto& [key, wasOpen] : view.branches) {
        const wxTreeItemId item = FindItem(key);
        if (!item.IsOk() || !ItemHasChildren(item)) continue;
        if (wasOpen)
            Expand(item);
        else
            Collapse(item);
    }
}

void DocumentTree::SetLabel(const NodeKey& key, const wxString& label) {
    if (const wxTreeItemId item = FindItem(key); item.IsOk()) SetItemText(item, label);
}

std::optional<NodeKey> DocumentTree::GetKey(const wxTreeItemId& item) const {
    if (!item.IsOk()) return std::nullopt;
    // The cast holds because `AddNodes` attaches nothing but `RowData`. The root has no data and
    // gives null.
    const auto* row = static_cast<const RowData*>(GetItemData(item));
    return row ? std::optional(row->key) : std::nullopt;
}

std::vector<NodeKey> DocumentTree::GetSelectedKeys() const {
    wxArrayTreeItemIds selected;
    GetSelections(selected);
    std::vector<NodeKey> keys;
    for (const wxTreeItemId item : selected)
        if (const std::optional<NodeKey> key = GetKey(item)) keys.push_back(*key);
    return keys;
}

std::optional<NodeKey> DocumentTree::GetCurrentKey() const {
    if (const wxTreeItemId focused = GetFocusedItem(); focused.IsOk() && IsSelected(focused))
        return GetKey(focused);
    const std::vector<NodeKey> selected = GetSelectedKeys();
    return selected.empty() ? std::nullopt : std::optional(selected.front());
}

bool DocumentTree::SelectKey(const NodeKey& key) {
    const wxTreeItemId item = FindItem(key);
    if (!item.IsOk()) return false;
    // With wxTR_MULTIPLE, `SelectItem` would only add the row to those already selected.
    UnselectAll();
    SelectItem(item);
    EnsureVisible(item);
    return true;
}

void DocumentTree::ExpandKey(const NodeKey& key) {
    if (const wxTreeItemId item = FindItem(key); item.IsOk()) Expand(item);
}

// The toolkit's own freezes the tree, which then keeps its old length and place.
void DocumentTree::CollapseAll() {
    wxTreeItemIdValue cookie;
    const wxTreeItemId root = GetRootItem();
    // Goes through the top rows one by one, since a hidden root cannot be collapsed itself.
    for (wxTreeItemId item = GetFirstChild(root, cookie); item.IsOk(); item = GetNextChild(root, cookie)) {
        Collapse(item);
        // Reaches the branches further down, so that none is still open when the user opens this
        // row again.
        CollapseAllChildren(item);
    }
}

wxTreeItemId DocumentTree::FindItem(const NodeKey& key) const {
    // An unknown key gives an invalid item, which callers have to test with `IsOk`.
    const auto found = items.find(key);
    return found == items.end() ? wxTreeItemId() : found->second;
}
