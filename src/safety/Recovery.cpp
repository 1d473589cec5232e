#include "safety/Recovery.h"

#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/log.h>
#include <wx/msgdlg.h>

#include "app/FileBytes.h"
#include "editor/CaosEditorPanel.h"
#include "frame/IAppFrame.h"
#include "safety/Autosave.h"

namespace {

bool Ask(IAppFrame& frame, const wxString& question, const wxString& caption) {
    return wxMessageBox(question, caption, wxYES_NO | wxICON_QUESTION, frame.GetFrameWindow()) == wxYES;
}

// The user has said yes: the work must not vanish because it could not be opened.
void KeepUnopened(IAppFrame& frame, const AutosaveInfo& copy, const wxString& error) {
    frame.ReportError(wxString::Format("Couldn't recover unsaved changes to '%s'. Recovery error: %s. The "
                                       "backup is kept in %s.",
                                       copy.title, error, Autosave::SetAside(copy.basePath)));
}

bool ReadText(const AutosaveInfo& copy, wxString& text, wxString& error) {
    const wxLogNull silent;
    std::vector<std::uint8_t> bytes;
    if (!ReadFileBytes(Autosave::ContentPath(copy.basePath), bytes, error)) return false;
    text = DecodeMarkedText(bytes);
    return true;
}

bool FindForFile(const wxString& path, AutosaveInfo& copy) {
    const bool found = Autosave::ReadInfo(Autosave::PathForDocument(path), copy) ||
                       Autosave::ReadInfo(Autosave::PathForDocument(wxFileName(path).GetFullName()), copy);
    return found && copy.documentPath == path;
}

} // namespace

namespace Autosave {

void RecoverDocuments(IAppFrame& frame) {
    for (const AutosaveInfo& copy : FindUntitled("")) {
        if (!Ask(frame, wxString::Format("Recover \"%s\" from the backup made on %s?", copy.title, copy.time),
                 "Recover Unsaved Document")) {
            Remove(copy.basePath);
            continue;
        }
        wxString text, error;
        if (!ReadText(copy, text, error)) {
            KeepUnopened(frame, copy, error);
            continue;
        }
        if (CaosEditorPanel* editor = frame.NewCaosScript(copy.title, true)) {
            editor->LoadText(text);
            HandOver(copy.basePath, *editor);
        }
    }
}

bool OfferRecoveryForFile(IAppFrame& frame, const wxString& path, wxString& text, wxString& basePath) {
    AutosaveInfo copy;
    if (!FindForFile(path, copy)) return false;
    if (!Ask(frame,
             wxString::Format("Recover the unsaved changes to \"%s\" from the backup made on %s?",
                              wxFileName(path).GetFullName(), copy.time),
             "Recover Unsaved Changes")) {
        Remove(copy.basePath);
        return false;
    }
    wxString error;
    if (!ReadText(copy, text, error)) {
        KeepUnopened(frame, copy, error);
        return false;
    }
    basePath = copy.basePath;
    return true;
}

void HandOver(const wxString& basePath, CaosEditorPanel& editor) {
    editor.SetModified(true);
    editor.autosavePath = basePath;
    // The user has not seen what was written after the backup, so the first save asks about it.
    const FileState file = ReadFileState(editor.filePath);
    if (file.exists && file.modified > ReadFileState(ContentPath(basePath)).modified)
        editor.fileState = FileState();
}

} // namespace Autosave
