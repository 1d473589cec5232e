#pragma once

#include <functional>
#include <memory>

class wxMenu;
class wxPoint;
class wxTreeCtrl;
class wxTreeItemId;

// Calls `show` for the row whose menu the mouse or the keyboard asks for, with the menu's place in the tree:
// for the mouse the default one, beside the pointer. At a fixed one, a menu near the end of the screen would
// open under it, and the second click would choose an item.
void OnRowMenu(wxTreeCtrl& tree, std::function<void(const wxTreeItemId& row, const wxPoint& place)> show);

// Selects the row, whose menu works on the selection, and shows what `build` gives for it; null: no menu.
void ShowRowMenus(wxTreeCtrl& tree, std::function<std::unique_ptr<wxMenu>(const wxTreeItemId& row)> build);
