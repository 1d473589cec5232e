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
