#pragma once

#include <string>

#include <wx/string.h>

// Game folders come from Windows and mix upper and lower case. Finds the file or folder that `relative` names
// below `folder`, the exact name first; both kinds of slash separate its parts. Empty when there is none.
wxString FindPathIgnoringCase(const wxString& folder, const wxString& relative);

// Whether the name can only mean a file within the folder that it is looked up in.
bool IsBareFileName(const std::string& name);
