#pragma once

#include <wx/string.h>

#include "GameVersion.h"

// The folder of the settings and of the user's own files; both make it when it is missing.
wxString GetUserConfigDir();
wxString GetUserDataDir();

// Finds a game's data file: the user's copy first, then the shipped one.
class DataDirectoryManager {
public:
    // Start-up calls it once: removes the user's copies that equal the shipped files.
    static void Initialize();
    // The path to read from. It may name a file that does not exist, which its reader reports.
    static wxString ResolveDataFile(GameVersion version, const wxString& name);
    // Where the user's copy of a game's data file belongs.
    static wxString UserDataFile(GameVersion version, const wxString& name);
    // Keeps a copy of an installed game's file in the user's data folder, and none when the source is
    // missing.
    static bool SyncUserDataFile(GameVersion version, const wxString& name, const wxString& source);

    // A folder below the shipped data, such as "c3"; empty when there is none.
    static wxString ShippedDataPath(const wxString& folder);
    static void CleanupShippedFiles(const wxString& userDataFolder);
};
