#pragma once

class wxString;

// A link, or a folder that a link leads to, gives a file further names.
bool IsSameFile(const wxString& path, const wxString& other);
wxString FindRealPath(const wxString& path); // the same for all of them
