/*
 * Corrects where GTK puts popups and menus. An open popup is moved at once, while a menu only gets
 * a handler, which takes away GTK's leave to slide it vertically.
 */
#include "platform/PopupPlace.h"

#include <gtk/gtk.h>

#include <wx/display.h>
#include <wx/menu.h>
#include <wx/popupwin.h>

namespace {

bool IsInUpperHalf(const wxWindow& window) {
    const wxRect screen = wxDisplay(&window).GetClientArea();
    return window.ClientToScreen(wxPoint()).y < screen.y + screen.height / 2;
}

// The toolkit sets this each time the menu opens.
void OnAnchorHints(GObject* object, GParamSpec*, gpointer menu) {
    int hints = 0;
    g_object_get(object, "anchor-hints", &hints, nullptr);
    const wxWindow* window = static_cast<wxMenu*>(menu)->GetWindow();
    // Setting the property calls this handler again; by then the flag is gone, so it stops there.
    if ((hints & GDK_ANCHOR_SLIDE_Y) && window && IsInUpperHalf(*window))
        g_object_set(object, "anchor-hints", hints & ~GDK_ANCHOR_SLIDE_Y, nullptr);
}

} // namespace

void MoveOpenPopup(wxPopupWindow& popup, const wxPoint& place) {
    gtk_window_move(GTK_WINDOW(popup.GetHandle()), place.x, place.y);
}

void KeepOffTitle(wxMenu& menu) {
    // The handler gets a bare pointer: the wxMenu must outlive its signals.
    g_signal_connect(menu.m_menu, "notify::anchor-hints", G_CALLBACK(OnAnchorHints), &menu);
}
