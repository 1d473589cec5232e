#pragma once

#include <wx/string.h>

// The shortcut that a pressed key makes with these modifiers (wxMOD_CONTROL and so on), as the command table
// writes it. Empty when it makes none: only function keys need neither Ctrl nor Alt.
wxString ShortcutText(int keyCode, int modifiers);

bool IsFunctionKey(int keyCode);
