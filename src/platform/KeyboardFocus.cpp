#include "platform/KeyboardFocus.h"

#include <gtk/gtk.h>

#include <wx/window.h>

namespace {

wxWindow* FindAround(GtkWidget* focused, wxWindow& window) {
    GtkWidget* own = window.GetHandle();
    if (focused != own && !gtk_widget_is_ancestor(focused, own)) return nullptr;
    for (wxWindow* child : window.GetChildren())
        if (wxWindow* found = FindAround(focused, *child)) return found;
    return &window;
}

} // namespace

void FocusAsItWas(wxWindow& control) {
    // As a user who reaches a field with the Tab key wants it, the toolkit selects the field's whole text.
    constexpr char selectsText[] = "gtk-entry-select-on-focus";
    GtkSettings* settings = gtk_settings_get_default();
    g_object_set(settings, selectsText, FALSE, nullptr);
    control.SetFocus();
    gtk_settings_reset_property(settings, selectsText);
}

wxWindow* FindFocusInside(wxWindow& window) {
    GtkWidget* frame = gtk_widget_get_toplevel(window.GetHandle());
    GtkWidget* focused = GTK_IS_WINDOW(frame) ? gtk_window_get_focus(GTK_WINDOW(frame)) : nullptr;
    wxWindow* found = focused ? FindAround(focused, window) : nullptr;
    return found == &window ? nullptr : found;
}

bool EnterByTabKey(wxWindow& window) {
    GdkEvent* event = gtk_get_current_event();
    const bool isPress = event && event->type == GDK_KEY_PRESS;
    const guint key = isPress ? event->key.keyval : 0;
    const guint modifiers = isPress ? event->key.state : 0;
    if (event) gdk_event_free(event);
    const bool isTab = key == GDK_KEY_Tab || key == GDK_KEY_ISO_Left_Tab || key == GDK_KEY_KP_Tab;
    if (!isTab || (modifiers & GDK_CONTROL_MASK)) return false; // that chooses another document
    const bool isBack = modifiers & GDK_SHIFT_MASK;
    return gtk_widget_child_focus(window.GetHandle(), isBack ? GTK_DIR_TAB_BACKWARD : GTK_DIR_TAB_FORWARD);
}
