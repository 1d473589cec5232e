#include "platform/KeyboardFocus.h"

#include <gtk/gtk.h>

#include <wx/window.h>

void FocusAsItWas(wxWindow& control) {
    // As a user who reaches a field with the Tab key wants it, the toolkit selects the field's whole text.
    constexpr char selectsText[] = "gtk-entry-select-on-focus";
    GtkSettings* settings = gtk_settings_get_default();
    g_object_set(settings, selectsText, FALSE, nullptr);
    control.SetFocus();
    gtk_settings_reset_property(settings, selectsText);
}
