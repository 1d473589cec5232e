/*
 * Offers backups of unsaved work, both for untitled scripts and for a file that is about to open.
 * Yes reads the text of the copy, and No removes the copy. A copy whose text can't be read is set
 * aside and reported. After a Yes, the text goes into an editor first and `HandOver` follows,
 * which marks the editor as modified and ties it to the copy.
 */
#include "safety/Recovery.h"

#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/log.h>
#include <wx/msgdlg.h>

#include "app/FileBytes.h"
#include "app/Utf8Text.h"
#include "editor/CaosEditorPanel.h"
#include "safety/Autosave.h"
#include "window/IAppFrame.h"

namespace {

// wxYES, wxNO, or wxCANCEL when the user closes the question, which refuses nothing.
int Ask(IAppFrame& frame, const wxString& question, const wxString& caption) {
    return wxMessageBox(question, caption, wxYES_NO | wxICON_QUESTION, frame.GetFrameWindow());
}

// Neither opened nor refused: the work must not vanish.
void KeepUnopened(IAppFrame& frame, const AutosaveInfo& copy) {
    frame.ReportError(
        wxString::Format("The unsaved changes to '%s' were not recovered. Their backup is kept in %s.",
                         copy.title, Autosave::SetAside(copy.basePath)));
}

bool ReadText(IAppFrame& frame, const AutosaveInfo& copy, wxString& text) {
    // Silences wxWidgets' own log messages until the function returns, so a failure is told
    // through the frame.
    const wxLogNull silent;
    std::vector<std::uint8_t> bytes;
    wxString error;
    if (!ReadFileBytes(Autosave::ContentPath(copy.basePath), bytes, error)) {
        frame.AppendError(error);
        KeepUnopened(frame, copy);
        return false;
    }
    text = DecodeMarkedText(bytes);
    return true;
}

bool FindForFile(const wxString& path, AutosaveInfo& copy) {
    const bool found = Autosave::ReadInfo(Autosave::PathForDocument(path), copy) ||
                       Autosave::ReadInfo(Autosave::PathForDocument(wxFileName(path).GetFullName()), copy);
    // A copy found by the bare name may belong to a file of the same name elsewhere: one made for
    // /a/x.txt is not offered for /b/x.txt.
    return found && copy.documentPath == path;
}

} // namespace

namespace Autosave {

void RecoverDocuments(IAppFrame& frame) {
    for (const AutosaveInfo& copy : FindUntitled("")) {
        const wxString question =
            wxString::Format("Recover \"%s\" from the backup made on %s?", copy.title, copy.time);
        const int answer = Ask(frame, question, "Recover Unsaved Document");
        if (answer == wxNO) Remove(copy.basePath);
        wxString text;
        // Closing the question leaves the copy where it is, and the loop goes on with the next
        // one.
        if (answer != wxYES || !ReadText(frame, copy, text)) continue;
        CaosEditorPanel* editor = frame.NewCaosScript(copy.title, true);
        editor->LoadText(text);
        HandOver(copy.basePath, *editor);
    }
}

bool OfferRecoveryForFile(IAppFrame& frame, const wxString& path, wxString& text, wxString& basePath) {
    AutosaveInfo copy;
    if (!FindForFile(path, copy)) return false;
    const wxString question =
        wxString::Format("Recover the unsaved changes to \"%s\" from the backup made on %s?",
                         wxFileName(path).GetFullName(), copy.time);
    const int answer = Ask(frame, question, "Recover Unsaved Changes");
    if (answer == wxNO) Remove(copy.basePath);
    // The next backup of this file would replace this one.
    if (answer == wxCANCEL) KeepUnopened(frame, copy);
    // Set whatever the answer was, so use it only when the result is true: after No the copy has
    // been removed, after closing the question it has been set aside.
    basePath = copy.basePath;
    return answer == wxYES && ReadText(frame, copy, text);
}

void HandOver(const wxString& basePath, CaosEditorPanel& editor) {
    editor.SetModified(true);
    editor.autosavePath = basePath;
    // The user has not seen what was written after the backup, so the first save asks about it.
    const FileState file = ReadFileState(editor.filePath);
    // With the file written at 200 and the backup at 150, the editor gets the state of a missing
    // file, which can't equal that of the existing one.
    if (file.exists && file.modified > ReadFileState(ContentPath(basePath)).modified)
        editor.fileState = FileState();
}

} // namespace Autosave
