#pragma once

#include <string>

#include <wx/string.h>

// The name of a file that an agent or COB carries or asks for, as bytes of Creatures text. It comes from
// Windows and from anybody: it can look like a path.

// The extension in lower case, without the dot.
wxString StoredFileExtension(const std::string& name);
// What to call the file on a disk: the last part of its name.
wxString BareStoredName(const std::string& name);
