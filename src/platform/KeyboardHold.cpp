#include "platform/KeyboardHold.h"

#include <gtk/gtk.h>

#include <wx/window.h>

namespace {

constexpr int milliseconds = 300;
constexpr char timerKey[] = "keyboard-hold";

gboolean Release(gpointer window) {
    gtk_grab_remove(GTK_WIDGET(window));
    g_object_set_data(G_OBJECT(window), timerKey, nullptr);
    return G_SOURCE_REMOVE;
}

} // namespace

void HoldKeyboard(const wxWindow& inside) {
    GtkWidget* window = gtk_widget_get_toplevel(inside.GetHandle());
    if (const guint timer = GPOINTER_TO_UINT(g_object_get_data(G_OBJECT(window), timerKey)))
        g_source_remove(timer);
    gtk_grab_add(window);
    const guint timer =
        g_timeout_add_full(G_PRIORITY_DEFAULT, milliseconds, Release, g_object_ref(window), g_object_unref);
    g_object_set_data(G_OBJECT(window), timerKey, GUINT_TO_POINTER(timer));
}
