#pragma once

#include <string>

#include <wx/string.h>

// Reads a whole file of the language's data as it is. False when it cannot be read.
bool ReadDataFile(const wxString& path, std::string& content);
