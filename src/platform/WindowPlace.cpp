#include "platform/WindowPlace.h"

#include <gtk/gtk.h>

#include <wx/toplevel.h>

void KeepPlaceWhenShown(wxTopLevelWindow& window) {
    const auto place = +[](GtkWidget* widget, const wxTopLevelWindow* window) {
        const wxPoint position = window->GetPosition();
        gdk_window_move(gtk_widget_get_window(widget), position.x, position.y);
    };
    g_signal_connect_after(window.GetHandle(), "realize", G_CALLBACK(place), &window);
}
