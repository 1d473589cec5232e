/*
 * Has GDK try X11 first, then every other backend.
 */
#include "platform/DisplayServer.h"

#include <gdk/gdk.h>

void PreferX11() {
    gdk_set_allowed_backends("x11,*");
}
