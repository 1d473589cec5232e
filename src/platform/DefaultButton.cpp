#include "platform/DefaultButton.h"

#include <gtk/gtk.h>

namespace {

bool IsEnterPressed() {
    GdkEvent* event = gtk_get_current_event();
    guint key = 0;
    const bool isKey = event && event->type == GDK_KEY_PRESS && gdk_event_get_keyval(event, &key);
    if (event) gdk_event_free(event);
    return isKey && (key == GDK_KEY_Return || key == GDK_KEY_KP_Enter || key == GDK_KEY_ISO_Enter);
}

// A button that has the keyboard itself takes its time: a key held down would answer a row of questions.
void OnActivate(GtkButton* button) {
    if (!gtk_widget_is_focus(GTK_WIDGET(button)) && IsEnterPressed())
        gtk_button_clicked(button);
    else
        g_signal_chain_from_overridden_handler(button);
}

} // namespace

void PressDefaultButtonsAtOnce() {
    g_type_class_ref(GTK_TYPE_BUTTON); // its signals exist from now on
    g_signal_override_class_handler("activate", GTK_TYPE_BUTTON, G_CALLBACK(OnActivate));
}
