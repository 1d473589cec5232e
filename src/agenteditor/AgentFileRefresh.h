#pragma once

#include <functional>
#include <vector>

#include <wx/string.h>

#include "formats/AgentDocument.h"

// What became of a document's stored files. Files that the folder lacks or has unchanged are in no list.
struct AgentFileRefresh {
    std::vector<wxString> updated;
    std::vector<wxString> open;       // in a tab, whose text would replace them again
    std::vector<wxString> unreadable; // with the reasons

    bool HasProblems() const { return !open.empty() || !unreadable.empty(); }
    wxString Report() const;
};

// Replaces the stored files by those of the same name in a folder. `isOpen` gets the position of a file.
AgentFileRefresh RefreshAgentFiles(AgentDocument& document, const wxString& folder,
                                   const std::function<bool(int file)>& isOpen);
