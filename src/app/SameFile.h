#pragma once

class wxString;

// A link, or a folder that a link leads to, gives a file further names.
bool IsSameFile(const wxString& path, const wxString& other);
