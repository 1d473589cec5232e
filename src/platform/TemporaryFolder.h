#pragma once

#include <wx/string.h>

// A folder that only this user can read, below the system's temporary folder; made when it is missing.
// Empty when there is no place for it.
wxString TemporaryFolder();
