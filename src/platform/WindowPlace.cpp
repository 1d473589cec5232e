/*
 * Finds, places, shows and raises top-level windows through GTK and GDK. Some functions act at
 * once on the GDK window, which exists only after the widget is realized; others connect a handler
 * that acts when the window is realized, mapped or given another border. The functions that
 * callers hand in run through CallAfter, thus from the event loop and not within the GTK signal.
 */
#include "platform/WindowPlace.h"

#include <gtk/gtk.h>
#ifdef GDK_WINDOWING_X11
#include <gdk/gdkx.h>
#endif

#include <wx/toplevel.h>

#include "platform/ProcessWindows.h"

wxRect PlaceWithBorder(const wxTopLevelWindow& window) {
    GdkWindow* shown = gtk_widget_get_window(window.GetHandle());
    // Before the widget is realized there is no GDK window to ask.
    if (!shown) return window.GetRect();
#ifdef GDK_WINDOWING_X11
    if (GDK_IS_X11_WINDOW(shown))
        if (const auto place = WindowPlaceOnDisplay(gdk_x11_window_get_xid(shown))) return *place;
#endif
    // Reached on other display systems, and on X11 when the lookup has found nothing.
    GdkRectangle place;
    gdk_window_get_frame_extents(shown, &place);
    return {place.x, place.y, place.width, place.height};
}

void KeepPlaceWhenShown(wxTopLevelWindow& window) {
    const auto place = +[](GtkWidget* widget, const wxTopLevelWindow* window) {
        const wxPoint position = window->GetPosition();
        int width = 0;
        int height = 0;
        gtk_window_get_size(GTK_WINDOW(widget), &width, &height);
        gdk_window_move_resize(gtk_widget_get_window(widget), position.x, position.y, width, height);
    };
    // Connected behind the default handler of "realize", which creates the GDK window that is
    // moved here.
    g_signal_connect_after(window.GetHandle(), "realize", G_CALLBACK(place), &window);
}

void CallWhenBorderChanges(wxTopLevelWindow& window, const std::function<void()>& call) {
    using Call = std::function<void()>;
    const auto onProperty = +[](GtkWidget*, GdkEventProperty* event, Call* post) -> gboolean {
        if (event->atom == gdk_atom_intern_static_string("_NET_FRAME_EXTENTS")) (*post)();
        return false;
    };
    // GLib calls this when the handler goes, at the latest with the widget, so the allocated
    // function lives just as long as its connection.
    const auto forget = +[](gpointer post, GClosure*) { delete static_cast<Call*>(post); };
    g_signal_connect_data(window.GetHandle(), "property-notify-event", G_CALLBACK(onProperty),
                          new Call([&window, call] { window.CallAfter(call); }), forget, GConnectFlags(0));
}

void CallWhenOnDisplay(wxTopLevelWindow& window, const std::function<void()>& call) {
    using Call = std::function<void()>;
    auto* post = new Call([&window, call] { window.CallAfter(call); });
    const auto onMapped = +[](GtkWidget* widget, GdkEvent*, Call* post) -> gboolean {
        (*post)();
        // This makes it a single call. It also lets `forget` delete `post`, so `post` must not be
        // used after this line.
        g_signal_handlers_disconnect_by_data(widget, post);
        return false;
    };
    const auto forget = +[](gpointer post, GClosure*) { delete static_cast<Call*>(post); };
    g_signal_connect_data(window.GetHandle(), "map-event", G_CALLBACK(onMapped), post, forget,
                          GConnectFlags(0));
}

void BringToUsersWorkspace(const wxTopLevelWindow& window) {
#ifdef GDK_WINDOWING_X11
    GdkWindow* shown = gtk_widget_get_window(window.GetHandle());
    if (shown && GDK_IS_X11_WINDOW(shown)) gdk_x11_window_move_to_current_desktop(shown);
#endif
}

void ShowWithoutKeyboard(wxTopLevelWindow& window) {
    constexpr int milliseconds = 300;
    GtkWindow* shown = GTK_WINDOW(window.GetHandle());
    // Captures the pointer by value, since it can run long after ShowWithoutKeyboard has returned.
    const auto raise = [shown] {
        const auto acceptKeyboard = +[](gpointer raised) -> gboolean {
            gtk_window_set_accept_focus(GTK_WINDOW(raised), true);
            return G_SOURCE_REMOVE;
        };
        gdk_window_raise(gtk_widget_get_window(GTK_WIDGET(shown)));
        // The window accepts the keyboard again only after 300 ms, when the window manager has had
        // time to raise it. The added reference keeps it alive until then, and g_object_unref
        // gives it back when the timer is removed.
        g_timeout_add_full(G_PRIORITY_DEFAULT, milliseconds, acceptKeyboard, g_object_ref(shown),
                           g_object_unref);
    };
    // A window manager gives the keyboard to a window that appears or comes to the front, unless it takes
    // none.
    gtk_window_set_accept_focus(shown, false);
    if (window.IsIconized()) window.Iconize(false);
    BringToUsersWorkspace(window);
    if (window.IsShown()) return raise();
    // Connected before Show, or the "map-event" could pass unheard.
    CallWhenOnDisplay(window, raise);
    window.Show();
}

void LetOthersLieAbove(wxTopLevelWindow& tool) {
    const auto leaveGroup = +[](GtkWidget* widget, void*) {
        GdkWindow* window = gtk_widget_get_window(widget);
        // A GDK window that is its own group leader; this needs the realized window, hence the
        // signal.
        gdk_window_set_group(window, window);
    };
    g_signal_connect_after(tool.GetHandle(), "realize", G_CALLBACK(leaveGroup), nullptr);
}

bool RaiseOpenDialog() {
    GtkWidget* owner = gtk_grab_get_current();
    GtkWidget* window = owner ? gtk_widget_get_toplevel(owner) : nullptr;
    // Other widgets, such as an open menu, can hold the grab, too, so only a modal window counts
    // as a dialog.
    if (!window || !GTK_IS_WINDOW(window) || !gtk_window_get_modal(GTK_WINDOW(window))) return false;
    gtk_window_present(GTK_WINDOW(window));
    return true;
}
