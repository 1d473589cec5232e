#pragma once

#include <wx/string.h>

// Shows a message box in a process that ends after it. Gives the answer as wxMessageBox does.
int ShowStandaloneMessage(const wxString& text, const wxString& caption, long style);
