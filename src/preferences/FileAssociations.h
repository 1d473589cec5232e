#pragma once

#include <wx/string.h>

// Makes the program open files with this extension (without a dot) on the user's desktop. The message tells
// the user what came of it.
bool RegisterFileAssociation(const wxString& extension, wxString& message);
