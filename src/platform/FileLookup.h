#pragma once

#include <wx/string.h>

// Game folders come from Windows and mix upper and lower case. Finds the file or folder that `relative` names
// below `folder`, the exact name first; both kinds of slash separate its parts. Empty when there is none.
wxString FindPathIgnoringCase(const wxString& folder, const wxString& relative);
