#include "platform/PopupPlace.h"

#include <gtk/gtk.h>

#include <wx/popupwin.h>

void MoveOpenPopup(wxPopupWindow& popup, const wxPoint& place) {
    gtk_window_move(GTK_WINDOW(popup.GetHandle()), place.x, place.y);
}
