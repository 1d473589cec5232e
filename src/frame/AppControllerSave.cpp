#include <wx/filename.h>
#include <wx/frame.h>
#include <wx/msgdlg.h>

#include "editor/CaosEditorPanel.h"
#include "frame/AppController.h"
#include "window/IAppFrame.h"

namespace {

// An empty error means that the user has changed their mind.
void ShowSaveFailure(IAppFrame& frame, const wxString& error, const wxString& message) {
    if (!error.empty())
        wxMessageBox(message + error, "Save Failed", wxOK | wxICON_ERROR, frame.GetFrameWindow());
}

bool SaveToFile(IAppFrame& frame, CaosEditorPanel& editor, const wxString& path) {
    wxString error;
    if (editor.SaveToFile(path, error)) return true;
    ShowSaveFailure(frame, error, wxString::Format("Failed to save file:\n%s\n\n", path));
    return false;
}

} // namespace

void AppController::SaveDocument() {
    if (CaosEditorPanel* editor = owner->GetActiveCaosEditor()) SaveScript(*editor, true);
}

void AppController::SaveAllDocuments() {
    for (int i = 0; i < owner->GetCaosEditorCount(); ++i)
        if (CaosEditorPanel* editor = owner->GetCaosEditor(i); editor && editor->IsModified())
            SaveScript(*editor, false);
}

void AppController::SaveDocumentAs() {
    if (CaosEditorPanel* editor = owner->GetActiveCaosEditor()) SaveScriptAs(*editor);
}

void AppController::SaveScript(CaosEditorPanel& editor, bool mayAskForFile) {
    wxString error;
    if (editor.owner) {
        if (!editor.SaveToContainer(error)) ShowSaveFailure(*owner, error, editor.title + ": ");
    } else if (!editor.containerPath.empty()) {
        if (!editor.SaveToContainerFile(error) && !error.empty())
            owner->ReportError("Failed to save to container: " + error);
    } else if (!editor.bootstrapPath.empty()) {
        if (!SaveScriptToScriptorium(editor, error))
            owner->ReportError("Failed to save script back to bootstrap file: " + error);
    } else if (!editor.filePath.empty()) {
        SaveToFile(*owner, editor, editor.filePath);
    } else if (owner->IsScriptoriumBootstrapMode() && SaveBootstrapScript(editor)) {
        return;
    } else if (mayAskForFile) {
        SaveScriptAs(editor);
    }
}

void AppController::SaveScriptAs(CaosEditorPanel& editor) {
    const wxString path = editor.ChooseFileToSave();
    if (path.empty() || !SaveToFile(*owner, editor, path)) return;
    editor.DetachFromContainer();
    editor.title = wxFileName(path).GetFullName();
    owner->SetDocumentTitle(&editor, editor.title);
    editor.ShowStatus();
}

bool AppController::SaveScriptToScriptorium(CaosEditorPanel&, wxString& error) {
    error = "The Scriptorium isn't available.";
    return false;
}

bool AppController::SaveBootstrapScript(CaosEditorPanel&) {
    return false; // there is no Scriptorium that shows a bootstrap folder
}
