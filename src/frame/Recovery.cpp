/*
 * Opens documents again from their autosave copies, at start-up for untitled ones and before a
 * file opens for the copies of that file. Both ways go through Ask, which deletes the copy on No,
 * and then OpenRecovered, which sets the copy aside when it cannot be loaded.
 */
#include "frame/Recovery.h"

#include <algorithm>

#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/msgdlg.h>

#include "frame/DocumentTypes.h"
#include "window/DocumentsOfKind.h"
#include "window/IAppFrame.h"
#include "window/TurnToGame.h"

namespace {

// Neither opened nor refused: the work must not vanish.
void KeepUnopened(IAppFrame& frame, const AutosaveInfo& copy) {
    // SetAside runs while the message is built, and the message names the place that it returns.
    frame.ReportError(
        wxString::Format("The unsaved changes to '%s' were not recovered. Their backup is kept in %s.",
                         copy.title, Autosave::SetAside(copy.basePath)));
}

// wxYES, wxNO, or wxCANCEL when the user closes the question, which refuses nothing.
int Ask(IAppFrame& frame, const AutosaveInfo& copy, const wxString& what, const char* caption) {
    const wxString question =
        wxString::Format("Recover %s from the backup made on %s? No deletes the backup.", what, copy.time);
    const int answer = wxMessageBox(question, caption, wxYES_NO | wxICON_QUESTION, frame.GetFrameWindow());
    if (answer == wxNO) Autosave::Remove(copy.basePath);
    return answer;
}

// Null when that fails.
IDocument* OpenRecovered(IAppFrame& frame, const DocumentType& type, const AutosaveInfo& copy) {
    wxString error;
    const auto recover = [&](IDocument& document) { return document.Recover(copy, error); };
    if (IDocument* document = LoadDocument(frame, type, recover)) return document;
    // One failure can give two messages: the reason, if Recover left one, and then where the
    // backup is kept.
    if (!error.empty()) frame.AppendError(error);
    KeepUnopened(frame, copy);
    return nullptr;
}

} // namespace

namespace Autosave {

void RecoverDocuments(IAppFrame& frame) {
    for (const DocumentType& type : DocumentTypes()) {
        // Types without a start caption are skipped. One that has a caption must have copies too,
        // since they are dereferenced below.
        if (!type.recovery.startCaption) continue;
        for (const AutosaveInfo& copy : FindUntitled(*type.recovery.copies)) {
            const wxString what = wxString::Format("%s\"%s\"", type.recovery.noun, copy.title);
            // No and a closed question both go on to the next copy, but only No has deleted the
            // backup.
            if (Ask(frame, copy, what, type.recovery.startCaption) != wxYES) continue;
            if (const IDocument* document = OpenRecovered(frame, type, copy))
                TurnToGameOfOpened(frame, *document);
        }
    }
}

IDocument* OfferRecoveryForFile(IAppFrame& frame, const DocumentType& type, const wxString& path) {
    IDocument* opened = nullptr;
    if (!type.recovery.copies) return opened;
    const wxString what = wxString::Format("the unsaved changes to %s\"%s\"", type.recovery.noun,
                                           wxFileName(path).GetFullName());
    std::vector<AutosaveInfo> copies = FindForFile(*type.recovery.copies, path);
    // The file can be open under another name. Its document still needs the copy.
    const std::vector<IDocument*> documents = DocumentsOf<IDocument>(frame);
    // Such copies are dropped before the question, so that no answer can delete or move a backup
    // that an open document still uses.
    std::erase_if(copies, [&](const AutosaveInfo& copy) {
        return std::ranges::any_of(
            documents, [&](const IDocument* document) { return document->HoldsPath(copy.documentPath); });
    });
    for (const AutosaveInfo& copy : copies) {
        const int answer = Ask(frame, copy, what, type.recovery.openCaption);
        if (answer == wxCANCEL) KeepUnopened(frame, copy); // the file opens without it
        if (answer != wxYES) continue;
        // A copy that fails to load leaves the result of an earlier one in place, so null means
        // that none was opened.
        if (IDocument* document = OpenRecovered(frame, type, copy)) opened = document;
    }
    return opened;
}

} // namespace Autosave
