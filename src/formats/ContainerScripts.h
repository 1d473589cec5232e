#pragma once

#include <vector>

#include <wx/string.h>

// The scripts inside agent and COB files, opened and saved one by one.

struct ContainerScriptEntry {
    wxString title;
    wxString text;
    wxString key; // finds the script in its file again; no two of a file are equal
};

enum ContainerKind : int { Cob1Container = 0, Cob2Container = 1, PrayContainer = 2 };

struct ContainerScriptList {
    ContainerKind kind = Cob1Container;
    std::vector<ContainerScriptEntry> entries;
    wxString error;
};

// True also when the file holds no script. On failure `list.error` says why.
bool ListContainerScripts(ContainerScriptList& list, const wxString& path);

// Replaces the script that the key names. All else in the file stays as it is.
bool WriteContainerScript(const wxString& path, const wxString& key, const wxString& newText,
                          wxString& error);
