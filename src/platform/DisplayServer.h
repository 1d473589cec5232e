#pragma once

// Before the toolkit starts: shows the program through X11 also on a Wayland desktop that offers it. Under
// Wayland each new window takes the keyboard, and no program learns where its windows are. The user's own
// GDK_BACKEND comes first.
void PreferX11();
