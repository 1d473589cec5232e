#pragma once

class wxTreeCtrl;
class wxTreeItemId;

// Where a tree is scrolled to, so that a rebuilt tree can take the same place. The toolkit's own ScrollTo only
// brings an item into view. While the tree is frozen nothing scrolls: wait for the thaw.

// The first item that is wholly in view; invalid when there is none.
wxTreeItemId TopItem(const wxTreeCtrl& tree);
// Makes the item the first one, as far as the tree is long enough.
void ScrollToTop(wxTreeCtrl& tree, const wxTreeItemId& item);
