/*
 * Resets an input method that holds a lone accent when the user clicks or presses a key that types
 * nothing. The kind of event is tested first and the waiting text last, so that ordinary typing
 * never touches the input method.
 */
#include "platform/WaitingAccent.h"

#include <gtk/gtk.h>

#include <wx/event.h>
#include <wx/window.h>

namespace {

// Keypad digits lie above BackSpace, too, but map to printable characters and so count as typing.
// Modifiers are left out because Shift may be pressed for the very letter that the accent waits
// for.
bool TypesNothing(guint key) {
    const bool isModifier = (key >= GDK_KEY_Shift_L && key <= GDK_KEY_Hyper_R) ||
                            key == GDK_KEY_Mode_switch || key == GDK_KEY_Num_Lock;
    return key >= GDK_KEY_BackSpace && !isModifier && !g_unichar_isprint(gdk_keyval_to_unicode(key));
}

// The unfinished word of an input method waits there, too.
bool HasWaitingAccent(GtkIMContext* input) {
    char* waiting = nullptr;
    gtk_im_context_get_preedit_string(input, &waiting, nullptr, nullptr);
    const bool isAccent = g_utf8_strlen(waiting, -1) == 1 && !g_unichar_isalpha(g_utf8_get_char(waiting));
    g_free(waiting);
    return isAccent;
}

} // namespace

bool TakesBackAccent(const wxEvent& event) {
    const bool isClick = event.GetEventType() == wxEVT_LEFT_DOWN;
    if (!isClick && event.GetEventType() != wxEVT_KEY_DOWN) return false;
    const auto* window = dynamic_cast<const wxWindow*>(event.GetEventObject());
    GtkIMContext* input = window ? window->m_imContext : nullptr; // other fields know better
    const guint key = isClick ? 0 : static_cast<const wxKeyEvent&>(event).GetRawKeyCode();
    if (!input || !(isClick || TypesNothing(key)) || !HasWaitingAccent(input)) return false;
    gtk_im_context_reset(input);
    // For a click the key is 0. Enter and the arrows drop the accent as well, but give false, so
    // that they still do their own work.
    return key == GDK_KEY_BackSpace;
}
