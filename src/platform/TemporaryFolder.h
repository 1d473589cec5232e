#pragma once

#include <wx/string.h>

// Makes a folder that only this user can open. False when that cannot be had, as when it belongs to another.
bool MakePrivateFolder(const wxString& path);

// A new private folder whose path begins with `prefix`; empty when it can't be made. Any thread may call it.
wxString MakeUniqueFolder(const wxString& prefix);

// A private folder below the system's temporary folder, which all users share; made when it is missing.
// Empty when there is no place for it.
wxString TemporaryFolder();
