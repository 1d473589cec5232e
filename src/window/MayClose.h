#pragma once

#include <wx/filename.h>

#include "window/IDocument.h"

// The file of the document that somebody has removed, so that only the document has its text; empty: none.
inline wxString FindLostFile(const IDocument& document) {
    for (const DocumentFile& file : document.GetFiles())
        if (file.state && !ReadFileState(file.path).exists) return file.path;
    return {};
}

inline bool HasLostFile(const IDocument& document) {
    return !FindLostFile(document).empty();
}

// Who has moved the file has its text at the new place already.
inline wxString CloseQuestion(const IDocument& document, const wxString& question) {
    const wxString file = document.GetDocumentPath().empty() ? wxString() : FindLostFile(document);
    if (file.empty()) return question;
    return question + "\n\nIts file is no longer in " + wxFileName(file).GetPath() +
           ". Saving writes it there again.";
}

// Such a document counts as modified. A file that somebody has changed is no reason: a text that nobody
// edited here is not the user's to lose.
inline void KeepOpenText(IDocument& document) {
    if (HasLostFile(document)) document.MarkModified();
}

// The question about all that would be lost.
inline bool MayClose(IDocument& document) {
    KeepOpenText(document);
    return document.ConfirmClose();
}
