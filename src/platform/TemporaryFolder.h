#pragma once

#include <wx/string.h>

// Makes a folder that only this user can open. False when that cannot be had, as when it belongs to another.
bool MakePrivateFolder(const wxString& path);

// A private folder below the system's temporary folder, which all users share; made when it is missing.
// Empty when there is no place for it.
wxString TemporaryFolder();
