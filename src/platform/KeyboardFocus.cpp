#include "platform/KeyboardFocus.h"

#include <memory>
#include <vector>

#include <gtk/gtk.h>

#include <wx/utils.h>
#include <wx/window.h>

namespace {

wxWindow* FindAround(GtkWidget* focused, wxWindow& window) {
    GtkWidget* own = window.GetHandle();
    if (focused != own && !gtk_widget_is_ancestor(focused, own)) return nullptr;
    for (wxWindow* child : window.GetChildren())
        if (wxWindow* found = FindAround(focused, *child)) return found;
    return &window;
}

// Ctrl+Tab is none: it chooses another document.
bool IsTabKeyPressed() {
    GdkEvent* event = gtk_get_current_event();
    const bool isPress = event && event->type == GDK_KEY_PRESS;
    const guint key = isPress ? event->key.keyval : 0;
    const guint modifiers = isPress ? event->key.state : 0;
    if (event) gdk_event_free(event);
    const bool isTab = key == GDK_KEY_Tab || key == GDK_KEY_ISO_Left_Tab || key == GDK_KEY_KP_Tab;
    return isTab && !(modifiers & GDK_CONTROL_MASK);
}

gboolean RefuseFromOutside(GtkWidget* widget, GtkDirectionType, gpointer) {
    GtkWidget* focused = gtk_window_get_focus(GTK_WINDOW(gtk_widget_get_toplevel(widget)));
    const bool isInside = focused && gtk_widget_is_ancestor(focused, widget);
    if (!isInside && IsTabKeyPressed()) g_signal_stop_emission_by_name(widget, "focus");
    return FALSE;
}

void ForgetFocusInside(GtkWidget* window) {
    while (window && GTK_IS_CONTAINER(window)) {
        GtkWidget* child = gtk_container_get_focus_child(GTK_CONTAINER(window));
        gtk_container_set_focus_child(GTK_CONTAINER(window), nullptr);
        window = child;
    }
}

gboolean MoveFocusInside(GtkWidget* window, GtkDirectionType direction, gpointer) {
    const auto moveFocus = GTK_WIDGET_GET_CLASS(window)->focus;
    const bool wasInside = gtk_container_get_focus_child(GTK_CONTAINER(window));
    if (moveFocus(window, direction)) return TRUE;
    if (!wasInside) return FALSE;
    ForgetFocusInside(window);
    return moveFocus(window, direction);
}

// As a user who reaches a field with the Tab key wants it, the toolkit selects the field's whole text.
struct LeavesSelections {
    static constexpr char selectsText[] = "gtk-entry-select-on-focus";
    GtkSettings* const settings = gtk_settings_get_default();
    LeavesSelections() { g_object_set(settings, selectsText, FALSE, nullptr); }
    ~LeavesSelections() { gtk_settings_reset_property(settings, selectsText); }
};

constexpr int holdMilliseconds = 300;
constexpr char holdKey[] = "keyboard-hold";

gboolean Release(gpointer window) {
    gtk_grab_remove(GTK_WIDGET(window));
    g_object_set_data(G_OBJECT(window), holdKey, nullptr);
    return G_SOURCE_REMOVE;
}

} // namespace

void FocusAsItWas(wxWindow& control) {
    const LeavesSelections rule;
    control.SetFocus();
}

std::function<void()> RememberFocusInAllWindows() {
    std::vector<std::shared_ptr<GtkWidget>> controls;
    GList* windows = gtk_window_list_toplevels();
    for (const GList* window = windows; window; window = window->next)
        if (GtkWidget* control = gtk_window_get_focus(GTK_WINDOW(window->data)))
            controls.emplace_back(GTK_WIDGET(g_object_ref(control)), g_object_unref);
    g_list_free(windows);

    return [controls] {
        const LeavesSelections rule;
        for (const auto& control : controls) {
            GtkWidget* window = gtk_widget_get_toplevel(control.get()); // itself when it has been closed
            if (GTK_IS_WINDOW(window) && !gtk_window_get_focus(GTK_WINDOW(window)))
                gtk_widget_grab_focus(control.get());
        }
    };
}

wxWindow* FindFocusInside(wxWindow& window) {
    GtkWidget* frame = gtk_widget_get_toplevel(window.GetHandle());
    GtkWidget* focused = GTK_IS_WINDOW(frame) ? gtk_window_get_focus(GTK_WINDOW(frame)) : nullptr;
    wxWindow* found = focused ? FindAround(focused, window) : nullptr;
    return found == &window ? nullptr : found;
}

bool IsFocusFromClick() {
    GdkEvent* event = gtk_get_current_event();
    const GdkEventType type = event ? event->type : GDK_NOTHING;
    if (event) gdk_event_free(event);
    return type == GDK_BUTTON_PRESS || type == GDK_FOCUS_CHANGE;
}

void KeepTabKeyInside(wxWindow& window) {
    g_signal_connect(window.GetHandle(), "focus", G_CALLBACK(MoveFocusInside), nullptr);
}

void PassByTabKey(wxWindow& window) {
    g_signal_connect(window.GetHandle(), "focus", G_CALLBACK(RefuseFromOutside), nullptr);
}

void HoldKeyboard(const wxWindow& inside) {
    GtkWidget* window = gtk_widget_get_toplevel(inside.GetHandle());
    if (const guint timer = GPOINTER_TO_UINT(g_object_get_data(G_OBJECT(window), holdKey)))
        g_source_remove(timer);
    gtk_grab_add(window);
    const guint timer = g_timeout_add_full(G_PRIORITY_DEFAULT, holdMilliseconds, Release,
                                           g_object_ref(window), g_object_unref);
    g_object_set_data(G_OBJECT(window), holdKey, GUINT_TO_POINTER(timer));
}

bool IsInMidAction() {
    return gtk_grab_get_current() || wxGetMouseState().ButtonIsDown(wxMOUSE_BTN_ANY);
}
