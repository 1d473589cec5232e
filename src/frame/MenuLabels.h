#pragma once

#include <vector>

#include <wx/string.h>

#include "connection/GameInstallation.h"

// Texts of menu items that show names from outside, escaped.

// The full form names the whole folder, the short one its last two parts.
wxString EngineDisplayName(const GameInstallation& engine, bool full);
// The labels of these engines side by side, told apart as far as possible.
std::vector<wxString> EngineMenuLabels(const std::vector<GameInstallation>& engines);

wxString RecentFileMenuLabel(int index, const wxString& path);
// The first nine documents have the keys Ctrl+1 to Ctrl+9, unless a command uses the key.
wxString DocumentMenuLabel(int index, const wxString& title);
