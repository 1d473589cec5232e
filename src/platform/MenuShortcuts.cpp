#include "platform/MenuShortcuts.h"

#include <algorithm>
#include <memory>
#include <tuple>
#include <utility>
#include <vector>

#include <gtk/gtk.h>

#include <wx/accel.h>
#include <wx/aui/floatpane.h>
#include <wx/frame.h>
#include <wx/menu.h>

namespace {

wxWindow* FocusOf(const wxKeyEvent& key) {
    return dynamic_cast<wxWindow*>(key.GetEventObject());
}

bool HasShortcut(const wxMenuItem& item, const wxKeyEvent& key) {
    const std::unique_ptr<wxAcceleratorEntry> shortcut(item.GetAccel());
    // The flags of shortcuts have the values of the keyboard's modifiers.
    return shortcut && shortcut->GetKeyCode() == key.GetKeyCode() &&
           shortcut->GetFlags() == key.GetModifiers();
}

void AddItems(const wxMenu& menu, const wxKeyEvent& key, std::vector<wxMenuItem*>& found) {
    for (wxMenuItem* item : menu.GetMenuItems()) {
        if (const wxMenu* submenu = item->GetSubMenu())
            AddItems(*submenu, key, found);
        else if (HasShortcut(*item, key))
            found.push_back(item);
    }
}

// Several commands can have the same key. One that keys may start goes first, then one that can be used, and
// then the user's own choice before a default. Null when none has it.
wxMenuItem* FindItem(wxFrame& frame, const wxKeyEvent& key, const ShortcutRules& rules) {
    const wxMenuBar* bar = frame.GetMenuBar();
    std::vector<wxMenuItem*> items;
    for (std::size_t i = 0; bar && i < bar->GetMenuCount(); ++i)
        AddItems(*bar->GetMenu(i), key, items);
    // The toolkit itself refreshes an item's state only when its menu opens.
    for (const wxMenuItem* item : items)
        item->GetMenu()->UpdateUI(&frame);
    const auto rank = [&](const wxMenuItem* item) {
        const int command = item->GetId();
        return std::tuple(!rules.isOnlyInMenu(command, FocusOf(key)), item->IsEnabled(),
                          rules.isChosenByUser(command));
    };
    const auto best = std::ranges::max_element(items, {}, rank);
    return best == items.end() ? nullptr : *best;
}

bool RunShortcut(wxFrame& frame, const wxKeyEvent& key, const ShortcutRules& rules) {
    if (wxMenuItem* item = FindItem(frame, key, rules))
        return rules.isOnlyInMenu(item->GetId(), FocusOf(key)) || frame.ProcessCommand(item);
    const int command = frame.GetAcceleratorTable()->GetCommand(key);
    wxCommandEvent event(wxEVT_MENU, command);
    event.SetEventObject(&frame);
    return command != -1 && frame.ProcessWindowEvent(event);
}

// A menu that is to open while the mouse belongs to the window manager gets all input, but never appears.
void TakeInputFromHiddenMenu() {
    GtkWidget* receiver = gtk_grab_get_current();
    if (!receiver || !GTK_IS_MENU(receiver) || gtk_widget_get_mapped(receiver)) return;
    GtkWidget* item = gtk_menu_get_attach_widget(GTK_MENU(receiver));
    GtkWidget* bar = item ? gtk_widget_get_parent(item) : nullptr;
    if (bar && GTK_IS_MENU_SHELL(bar)) gtk_menu_shell_cancel(GTK_MENU_SHELL(bar));
    if (gtk_grab_get_current() == receiver) gtk_grab_remove(receiver);
}

gboolean IsSameClosure(GtkAccelKey*, GClosure* closure, gpointer wanted) {
    return closure == wanted;
}

} // namespace

void InstallMenuShortcuts(wxFrame& frame, ShortcutRules rules) {
    frame.Bind(wxEVT_IDLE, [](wxIdleEvent& event) {
        event.Skip();
        TakeInputFromHiddenMenu();
    });
    frame.Bind(wxEVT_CHAR_HOOK, [&frame, rules = std::move(rules)](wxKeyEvent& key) {
        // Keys of tool windows come here, too. Panes that float are still the frame's own.
        const wxWindow* top = wxGetTopLevelParent(FocusOf(key));
        const bool isOwnKey = top == &frame || dynamic_cast<const wxAuiFloatingFrame*>(top);
        if (!isOwnKey || !RunShortcut(frame, key, rules)) key.Skip();
    });
}

void RemoveToolkitShortcut(wxMenuItem& item) {
    GList* shortcuts = gtk_widget_list_accel_closures(item.GetMenuItem());
    for (const GList* shortcut = shortcuts; shortcut; shortcut = shortcut->next) {
        GtkAccelGroup* group = gtk_accel_group_from_accel_closure(static_cast<GClosure*>(shortcut->data));
        const GtkAccelKey* key = gtk_accel_group_find(group, IsSameClosure, shortcut->data);
        gtk_widget_remove_accelerator(item.GetMenuItem(), group, key->accel_key, key->accel_mods);
    }
    g_list_free(shortcuts);
}
