#pragma once

#include <string>
#include <vector>

#include <wx/string.h>

// The script with which an agent of a Creatures 2 COB file takes its things out of the world.
struct CobRemoveScript {
    std::string fileName{}; // UTF-8, without folder
    std::string agentName{};
    std::string removeScript{}; // empty: none
};

// The folder in which Creatures 2 keeps its COB files; empty when it is not found, and `error` says why.
wxString FindCreatures2Objects(wxString& error);

// Reads all COB files of a folder, by name. Those that are damaged or can't be read go into `unreadable`.
// False when there is no such folder.
bool ReadCobRemoveScripts(const wxString& folder, std::vector<CobRemoveScript>& records,
                          std::vector<wxString>& unreadable, wxString& error);
