#include "platform/LastUse.h"

#include <gdk/gdk.h>
#ifdef GDK_WINDOWING_X11
#include <gdk/gdkx.h>
#endif

void CountAsUsedNow() {
#ifdef GDK_WINDOWING_X11
    GdkDisplay* display = gdk_display_get_default();
    if (!display || !GDK_IS_X11_DISPLAY(display)) return;
    GdkWindow* program = gdk_display_get_default_group(display); // never shown
    gdk_x11_window_set_user_time(program, gdk_x11_get_server_time(program));
#endif
}
