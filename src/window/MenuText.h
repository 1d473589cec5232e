#pragma once

#include <wx/string.h>

// A name from outside as a menu item's text: an "&" shows as it stands, and a tab makes no shortcut.
wxString EscapeMenuText(wxString text);
