/*
 * Turns lists of CommandMenuItem into wxWidgets menus. The two functions call each other, so
 * submenus can be nested.
 */
#include "frame/CommandMenu.h"

#include "app/MenuCommands.h"
#include "platform/MenuShortcuts.h"

wxMenuItem* AppendCommand(wxMenu& menu, const CommandMenuItem& item) {
    // Tested before the submenu: an item that keeps the default id becomes a separator, and its
    // submenu would be lost.
    if (item.id == wxID_SEPARATOR) return menu.AppendSeparator();
    if (!item.submenu.empty()) return menu.AppendSubMenu(BuildCommandMenu(item.submenu), item.label);

    // An item without a label needs an entry in the command table, because the result is not
    // tested for null.
    const wxString label = item.label.empty() ? wxString(FindMenuCommand(item.id)->label) : item.label;
    wxMenuItem* added = menu.Append(item.id, MenuLabelWithShortcut(item.id, label), item.help, item.kind);
    if (ShortcutForCommand(item.id).empty()) RemoveToolkitShortcut(*added);
    return added;
}

wxMenu* BuildCommandMenu(const std::vector<CommandMenuItem>& items) {
    auto* menu = new wxMenu;
    for (const CommandMenuItem& item : items)
        AppendCommand(*menu, item);
    return menu;
}
