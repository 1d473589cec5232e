#pragma once

#include <wx/string.h>

// Both start the program that the user's desktop has for it, and return at once; false when none can be
// started.
bool OpenWebPage(const wxString& address);
bool OpenFileOrFolder(const wxString& path);

// Shows a file selected in its folder; where the desktop cannot do that, the folder alone.
void RevealFile(const wxString& path);
