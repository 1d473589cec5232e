/*
 * Loads a document again from its own path, once it has a reload source and the user agrees to
 * lose unsaved changes. A successful load can also switch the frame's game version; a failed one
 * marks the document as modified and shows the error.
 */
#include "window/ReloadFromDisk.h"

#include <wx/frame.h>
#include <wx/msgdlg.h>

#include "window/IAppFrame.h"
#include "window/IDocument.h"

bool MayReloadFromDisk(IAppFrame& frame, IDocument& document, const char* kind, bool ask) {
    if (document.GetReloadSource().empty()) {
        frame.ReportError(wxString::Format("Cannot reload: %s has not been saved to disk.", kind));
        return false;
    }
    const wxString question =
        wxString::Format("The current %s has unsaved changes. Reload from disk and discard changes?", kind);
    // The message box opens only when `ask` is set and the document is modified; otherwise the
    // answer is yes at once.
    return !ask || !document.IsModified() ||
           wxMessageBox(question, "Reload from Disk", wxYES_NO | wxNO_DEFAULT | wxICON_QUESTION,
                        frame.GetFrameWindow()) == wxYES;
}

void ReloadFromDisk(IAppFrame& frame, IDocument& document, const char* kind, bool ask) {
    if (!MayReloadFromDisk(frame, document, kind, ask)) return;
    // Evaluated anew at each call, so that the version before the load can be compared with the
    // one after it.
    const auto getGame = [&] { return document.GetVersionOr(frame.GetGameVersion()); };
    const GameVersion before = getGame();
    wxString error;
    if (document.LoadFile(document.GetDocumentPath(), error)) {
        if (getGame() != before) frame.SetGameVersion(getGame()); // the file is for another one now
        return;
    }
    document.MarkModified(); // what is open is all that is left of it
    wxMessageBox(error, "Reload Failed", wxOK | wxICON_ERROR, frame.GetFrameWindow());
}
