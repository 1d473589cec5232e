/*
 * Brings mouse and keyboard requests for a tree row's menu to one callback. OnRowMenu finds the
 * row and the place; ShowRowMenus builds on it to select the row and open the menu.
 */
#include "window/TreeMenu.h"

#include <memory>
#include <utility>

#include <wx/menu.h>
#include <wx/treectrl.h>

void OnRowMenu(wxTreeCtrl& tree, std::function<void(const wxTreeItemId& row, const wxPoint& place)> show) {
    // Shared by two handlers that outlive this call: the right click sets it, and the menu event
    // that follows reads and clears it, so that a later keyboard request is not taken for the
    // mouse.
    const auto isFromMouse = std::make_shared<bool>(false);
    // Used up here: else a menu of the whole tree would follow.
    tree.Bind(wxEVT_TREE_ITEM_RIGHT_CLICK, [isFromMouse](wxTreeEvent&) { *isFromMouse = true; });
    tree.Bind(wxEVT_TREE_ITEM_MENU, [show, isFromMouse](wxTreeEvent& event) {
        show(event.GetItem(), std::exchange(*isFromMouse, false) ? wxDefaultPosition : event.GetPoint());
    });
    // Shift+F10 asks the tree, not its row.
    tree.Bind(wxEVT_CONTEXT_MENU, [&tree, show = std::move(show)](wxContextMenuEvent& event) {
        const wxTreeItemId row = tree.GetFocusedItem();
        // A request from the keyboard carries the default position. Others, or those without a
        // focused row, are passed on.
        if (event.GetPosition() != wxDefaultPosition || !row.IsOk()) return event.Skip();
        wxRect place;
        tree.GetBoundingRect(row, place, true);
        show(row, place.GetBottomLeft());
    });
}

void ShowRowMenus(wxTreeCtrl& tree, std::function<std::unique_ptr<wxMenu>(const wxTreeItemId& row)> build) {
    OnRowMenu(tree, [&tree, build = std::move(build)](const wxTreeItemId& row, const wxPoint& place) {
        const std::unique_ptr<wxMenu> menu = build(row);
        // Checked before selecting, so a row without a menu leaves the selection alone.
        if (!menu) return;
        tree.SelectItem(row);
        tree.PopupMenu(menu.get(), place);
    });
}
