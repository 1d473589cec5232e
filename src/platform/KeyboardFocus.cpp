#include "platform/KeyboardFocus.h"

#include <optional>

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

// Where the Tab key that is just pressed leads. None for Ctrl+Tab, which chooses another document.
std::optional<GtkDirectionType> FindTabDirection() {
    GdkEvent* event = gtk_get_current_event();
    const bool isPress = event && event->type == GDK_KEY_PRESS;
    const guint key = isPress ? event->key.keyval : 0;
    const guint modifiers = isPress ? event->key.state : 0;
    if (event) gdk_event_free(event);
    const bool isTab = key == GDK_KEY_Tab || key == GDK_KEY_ISO_Left_Tab || key == GDK_KEY_KP_Tab;
    if (!isTab || (modifiers & GDK_CONTROL_MASK)) return std::nullopt;
    return modifiers & GDK_SHIFT_MASK ? GTK_DIR_TAB_BACKWARD : GTK_DIR_TAB_FORWARD;
}

gboolean RefuseFromOutside(GtkWidget* widget, GtkDirectionType, gpointer) {
    GtkWidget* focused = gtk_window_get_focus(GTK_WINDOW(gtk_widget_get_toplevel(widget)));
    const bool isInside = focused && gtk_widget_is_ancestor(focused, widget);
    if (!isInside && FindTabDirection()) g_signal_stop_emission_by_name(widget, "focus");
    return FALSE;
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
    const auto direction = FindTabDirection();
    GtkWidget* widget = window.GetHandle();
    // Past the signal, which PassByTabKey stops.
    return direction && GTK_WIDGET_GET_CLASS(widget)->focus(widget, *direction);
}

void PassByTabKey(wxWindow& window) {
    g_signal_connect(window.GetHandle(), "focus", G_CALLBACK(RefuseFromOutside), nullptr);
}
