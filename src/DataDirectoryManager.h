#pragma once

#include <wx/string.h>

#include "GameVersion.h"

// The folder of the settings and of the user's own files; both make it when it is missing.
wxString GetUserConfigDir();
wxString GetUserDataDir();

// Finds a game's data file: the user's copy first, then the shipped one.
class DataDirectoryManager {
public:
    // Removes user copies that equal the shipped files.
    static void Initialize();
    // The path of the file to read; empty when there is none.
    static wxString ResolveDataFile(GameVersion version, const wxString& name);
    // Keeps a copy of an installed game's file in the user's data folder.
    static bool SyncUserDataFile(GameVersion version, const wxString& name, const wxString& source);
};
