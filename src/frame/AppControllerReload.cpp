#include <wx/frame.h>
#include <wx/log.h>
#include <wx/msgdlg.h>

#include "app/CreaturesText.h"
#include "editor/CaosEditorPanel.h"
#include "frame/AppController.h"
#include "frame/IAppFrame.h"

void AppController::ReloadDocument() {
    ReloadCaosEditor(owner->GetActiveCaosEditor(), true);
}

void AppController::ReloadCaosEditor(CaosEditorPanel* editor, bool ask) {
    if (!editor) return;
    const wxString source = editor->GetSourceKey();
    if (source.empty()) return owner->ReportError("There's no source to reload for this tab.");
    if (ask && editor->IsModified()) {
        const wxString question = wxString::Format(
            "'%s' has unsaved changes. Reload from %s and discard changes?", editor->title, source);
        if (wxMessageBox(question, "Reload", wxYES_NO | wxICON_QUESTION, owner->GetFrameWindow()) != wxYES)
            return;
    }
    // All other scripts come back through the Scriptorium.
    if (editor->filePath.empty()) return owner->ReportError("Cannot reload: scriptorium panel unavailable.");

    const wxLogNull silent;
    const FileState state = ReadFileState(editor->filePath);
    wxString text, error;
    if (!ReadTextFile(editor->filePath, text, error))
        return owner->ReportError("Failed to open: " + editor->filePath);
    editor->ReplaceTextPreservingView(text);
    editor->SetModified(false);
    editor->fileState = state;
}
