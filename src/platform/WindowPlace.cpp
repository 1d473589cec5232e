#include "platform/WindowPlace.h"

#include <gtk/gtk.h>

#include <wx/app.h>
#include <wx/toplevel.h>

void KeepPlaceWhenShown(wxTopLevelWindow& window) {
    const auto place = +[](GtkWidget* widget, const wxTopLevelWindow* window) {
        const wxPoint position = window->GetPosition();
        gdk_window_move(gtk_widget_get_window(widget), position.x, position.y);
    };
    g_signal_connect_after(window.GetHandle(), "realize", G_CALLBACK(place), &window);
}

void CallWhenOnDisplay(wxTopLevelWindow& window, const std::function<void()>& call) {
    const auto onMapped = +[](GtkWidget* widget, GdkEvent*, std::function<void()>* call) -> gboolean {
        wxTheApp->CallAfter(*call);
        g_signal_handlers_disconnect_by_data(widget, call);
        return false;
    };
    const auto forget = +[](gpointer call, GClosure*) { delete static_cast<std::function<void()>*>(call); };
    g_signal_connect_data(window.GetHandle(), "map-event", G_CALLBACK(onMapped), new std::function(call),
                          forget, GConnectFlags(0));
}
