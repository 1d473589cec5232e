#pragma once

#include <wx/string.h>

// All start the desktop's own program and return at once; false when none could be started.
bool OpenWebPage(const wxString& address);
bool OpenFileOrFolder(const wxString& path);
// Shows a file selected in its folder.
bool RevealFile(const wxString& path);
