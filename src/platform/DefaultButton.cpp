#include "platform/DefaultButton.h"

#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include <gtk/gtk.h>

#include "platform/KeyboardFocus.h"

namespace {

constexpr guint32 typingPause = 1000; // milliseconds; whoever waits longer types no more

std::optional<guint32> lastTyped; // the time of the last letter, until a command follows it
bool isTypedOn = false;           // the key that is handled now came while the user was typing

constexpr gint64 timeToNotice = 400'000; // microseconds

gint64 noticedAt = 0; // from when on keys are meant for the question that has come up by itself
std::vector<std::unique_ptr<GdkEvent, decltype(&gdk_event_free)>> typedAhead;

bool IsEnter(guint key) {
    return key == GDK_KEY_Return || key == GDK_KEY_KP_Enter || key == GDK_KEY_ISO_Enter;
}

bool IsBlank(guint key) {
    return key == GDK_KEY_space || key == GDK_KEY_KP_Space;
}

bool IsDeadKey(guint key) {
    return key >= GDK_KEY_dead_grave && key <= GDK_KEY_dead_longsolidusoverlay;
}

// Held for a command. The desktop keeps the key that follows to itself when it closes a window with it.
bool IsCommandModifier(guint key) {
    const bool isLock = key == GDK_KEY_Caps_Lock || key == GDK_KEY_Shift_Lock;
    return key >= GDK_KEY_Control_L && key <= GDK_KEY_Hyper_R && !isLock;
}

// None while something else than a key is handled.
guint PressedKey() {
    GdkEvent* event = gtk_get_current_event();
    guint key = 0;
    if (event && event->type == GDK_KEY_PRESS) gdk_event_get_keyval(event, &key);
    if (event) gdk_event_free(event);
    return key;
}

bool IsTypedAhead(GdkEventKey* key) {
    const gint64 now = g_get_monotonic_time();
    if (now >= noticedAt) return false;
    noticedAt = now + timeToNotice;
    typedAhead.emplace_back(gdk_event_copy(reinterpret_cast<GdkEvent*>(key)), gdk_event_free);
    return true;
}

// Sees each key before the window that it goes to.
gboolean FollowTyping(GtkWidget* target, GdkEventKey* event, gpointer) {
    if (event->type != GDK_KEY_PRESS) return FALSE;
    if (IsCommandModifier(event->keyval)) lastTyped.reset();
    if (event->is_modifier) return FALSE;
    isTypedOn = lastTyped && event->time - *lastTyped < typingPause;

    const guint key = event->keyval;
    const bool isShortcut = event->state & (GDK_CONTROL_MASK | GDK_MOD1_MASK);
    if (isShortcut || GTK_IS_MENU_SHELL(target))
        lastTyped.reset();
    else if (g_unichar_isgraph(gdk_keyval_to_unicode(key)) || (key == GDK_KEY_BackSpace && isTypedOn))
        lastTyped = event->time;
    else if (!IsBlank(key) && !IsDeadKey(key) && key != GDK_KEY_BackSpace && key != GDK_KEY_Delete)
        lastTyped.reset();
    return IsTypedAhead(event);
}

// A button that has the keyboard itself takes its time: a key held down would answer a row of questions.
void OnActivate(GtkButton* button) {
    const guint key = PressedKey();
    const bool isQuestion = GTK_IS_MESSAGE_DIALOG(gtk_widget_get_toplevel(GTK_WIDGET(button)));
    if (isQuestion && isTypedOn && (IsEnter(key) || IsBlank(key))) return;
    if (!gtk_widget_is_focus(GTK_WIDGET(button)) && IsEnter(key))
        gtk_button_clicked(button);
    else
        g_signal_chain_from_overridden_handler(button);
}

} // namespace

void PressDefaultButtonsAtOnce() {
    g_type_class_ref(GTK_TYPE_BUTTON); // its signals exist from now on
    g_signal_override_class_handler("activate", GTK_TYPE_BUTTON, G_CALLBACK(OnActivate));
    G_GNUC_BEGIN_IGNORE_DEPRECATIONS
    gtk_key_snooper_install(FollowTyping, nullptr);
    G_GNUC_END_IGNORE_DEPRECATIONS
}

TypedAhead::TypedAhead(wxWindow& frame) : frame(frame), control(FindFocusInside(frame)) {
    noticedAt = g_get_monotonic_time() + timeToNotice;
}

TypedAhead::~TypedAhead() {
    noticedAt = 0;
    const auto keys = std::exchange(typedAhead, {});
    if (!control || FindFocusInside(frame) != control) return;
    for (const auto& key : keys) {
        g_set_object(&key->key.window, gtk_widget_get_window(frame.GetHandle()));
        gdk_event_put(key.get());
    }
}
