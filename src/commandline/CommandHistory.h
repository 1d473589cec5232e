#pragma once

#include <vector>

#include <wx/string.h>

#include "GameVersion.h"

// The lines that the user gave the command line of one game. Each new one goes into the game's file at once.
class CommandHistory {
public:
    // Replaces the lines by those of the game's file below the folder. A failure leaves none and is silent.
    void Load(const wxString& baseFolder, GameVersion game);
    // Repeating the newest line adds nothing.
    void Add(const wxString& line);

    const std::vector<wxString>& Lines() const { return lines; } // the newest first

private:
    bool Save() const;

    std::vector<wxString> lines;
    wxString path;
    bool mayWrite = false; // what could not be read stays as it is
};
