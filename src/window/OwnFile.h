#pragma once

#include <functional>
#include <optional>
#include <vector>

#include <wx/string.h>

#include "app/FileState.h"

class IAppFrame;
class wxWindow;
struct DocumentFile;

// The file that a document is saved to, and what the document knows of it.
struct OwnFile {
    wxString path;                  // empty: it has none yet
    std::optional<FileState> state; // when the document last read or wrote it; none: not known

    std::vector<DocumentFile> List() const; // for IDocument::GetFiles

    // Before a write to `target`: asks when that is this file and somebody else has changed it. False: it
    // must not be written, and the user needs no further message. `title` names the document.
    bool MayWrite(wxWindow* parent, const wxString& title, const wxString& target) const;
    // After a successful `write` the document belongs to `target`, and the program knows that it was no
    // outside change. `write` leaves its reason in the same `error`, to which the system's own is added.
    bool Write(IAppFrame& frame, wxString target, const std::function<bool()>& write, wxString& error);
};
