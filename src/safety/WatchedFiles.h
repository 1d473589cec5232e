#pragma once

#include <map>
#include <optional>
#include <set>
#include <vector>

#include <wx/string.h>

#include "app/FileState.h"

// What the program knows of the files that its documents show, and which of them others have changed. A file
// goes by its real path, whatever links or spellings lead to it; the system reports changes under that path.
class WatchedFiles {
public:
    // The paths of all open documents. What is known of other files is forgotten.
    void Show(const std::vector<wxString>& paths);
    std::set<wxString> Folders() const;
    std::set<wxString> FilesIn(const wxString& folder) const;
    wxString RealPath(const wxString& path) const;
    bool IsShown(const wxString& file) const;

    // The program itself has just written the file; no document may show it yet.
    void TakeOwnWrite(const wxString& path, const FileState& now);
    // Whether the file is as the program has written it, and no earlier change by somebody else waits.
    bool IsOwnWrite(const wxString& file, const FileState& now) const;
    // Something happened to the file. True when somebody else has changed it.
    bool Notice(const wxString& file, const FileState& now);
    void AddChange(const wxString& file) { changes.insert(file); } // an own one that needs a question

    bool HasChanges() const { return !changes.empty(); }
    // Gives each changed file once, by their paths.
    wxString TakeChange();
    bool TakeChange(const wxString& file) { return changes.erase(file) > 0; } // whether it was one
    std::set<wxString> TakeLostFiles();                                       // of the changed ones
    void ForgetChanges() { changes.clear(); }

private:
    std::map<wxString, wxString> shown; // real paths by those of the documents; they outlive the files
    std::map<wxString, FileState> known;
    std::map<wxString, FileState> written; // by the program itself, and by nobody else since
    std::set<wxString> changes;
};
