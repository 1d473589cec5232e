#include "platform/HeldPainting.h"

#include <gtk/gtk.h>

#include <wx/toplevel.h>

HeldPainting::HeldPainting(const wxTopLevelWindow& window)
    : surface(gtk_widget_get_window(window.GetHandle())) {
    if (!surface) return;
    g_object_ref(surface);
    gdk_window_freeze_updates(GDK_WINDOW(surface));
}

HeldPainting::~HeldPainting() {
    if (!surface) return;
    gdk_window_thaw_updates(GDK_WINDOW(surface));
    g_object_unref(surface);
}
