/*
 * Redraws all visible lines of a multi-line field whenever its vertical scroll position changes.
 */
#include "platform/TextPainting.h"

#include <gtk/gtk.h>

#include <wx/textctrl.h>

namespace {

void OnScroll(GtkAdjustment*, GtkTextView* view) {
    GdkWindow* lines = gtk_text_view_get_window(view, GTK_TEXT_WINDOW_TEXT);
    if (lines) gdk_window_invalidate_rect(lines, nullptr, TRUE);
}

} // namespace

void PaintAnewWhenScrolled(wxTextCtrl& field) {
    GtkWidget* view = gtk_bin_get_child(GTK_BIN(field.GetHandle())); // inside its scroll bars
    GtkAdjustment* place = gtk_scrollable_get_vadjustment(GTK_SCROLLABLE(view));
    // Tied to the life of the view: the connection ends with it, so OnScroll is never called with
    // a view that is gone.
    g_signal_connect_object(place, "value-changed", G_CALLBACK(OnScroll), view, G_CONNECT_AFTER);
}
