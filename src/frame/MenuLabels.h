#pragma once

#include <vector>

#include <wx/string.h>

#include "connection/GameInstallation.h"

// The full form names the whole folder, the short one its last two parts.
wxString EngineDisplayName(const GameInstallation& engine, bool full);
// The names of these engines side by side, told apart as far as possible.
std::vector<wxString> EngineNames(const std::vector<GameInstallation>& engines);

// " - " and the file's folder when another of the files has its name. Else nothing.
wxString FolderToTellApart(const wxString& path, const std::vector<wxString>& paths);

// Texts of menu items that show names from outside, escaped.

// Files of the same name are told apart by their folders.
std::vector<wxString> RecentFileLabels(const std::vector<wxString>& paths);
// The first nine documents have the keys Ctrl+1 to Ctrl+9, unless a command uses the key.
wxString DocumentMenuLabel(int index, const wxString& title);
