/*
 * Replaces the text of an editor with what its source holds now. The source key decides whether
 * there is anything to reload, then the user may be asked, and the kind of source picks the way of
 * reading. Errors are gathered in one string and reported at the end.
 */
#include <wx/frame.h>
#include <wx/log.h>
#include <wx/msgdlg.h>

#include "app/CreaturesText.h"
#include "app/Fail.h"
#include "editor/CaosEditorPanel.h"
#include "frame/AppController.h"
#include "window/IAppFrame.h"

namespace {

bool ReloadFile(CaosEditorPanel& editor, wxString& error) {
    const wxLogNull silent;
    // The state is read before the text. If the file changes between the two, the stored state is
    // the older one and the change can still be noticed.
    const FileState state = ReadFileState(editor.filePath);
    wxString text;
    if (!ReadTextFile(editor.filePath, text, error)) return Fail(error, "Failed to open: " + editor.filePath);
    editor.ReplaceTextPreservingView(text);
    // Comes after the replacement, which is itself an edit of the text. When reading fails,
    // neither text, mark nor state of the editor is touched.
    editor.SetModified(false);
    editor.fileState = state;
    return true;
}

} // namespace

void AppController::ReloadDocument() {
    ReloadCaosEditor(owner->GetActiveCaosEditor(), true);
}

void AppController::ReloadCaosEditor(CaosEditorPanel* editor, bool ask) {
    if (!editor) return;
    const wxString source = editor->GetSourceKey();
    if (source.empty()) return owner->ReportError("There's no source to reload for this tab.");
    // Without ask, unsaved changes are replaced with no question.
    if (ask && editor->IsModified()) {
        const wxString question = wxString::Format(
            "'%s' has unsaved changes. Reload from %s and discard changes?", editor->title, source);
        if (wxMessageBox(question, "Reload", wxYES_NO | wxICON_QUESTION, owner->GetFrameWindow()) != wxYES)
            return;
    }
    wxString error;
    bool isReloaded = false;
    // A file path takes precedence over a container path.
    if (!editor->filePath.empty())
        isReloaded = ReloadFile(*editor, error);
    else if (!editor->containerPath.empty())
        isReloaded = ReloadContainerScript(*editor, error);
    else // scripts of the running game and of bootstrap folders come through the Scriptorium
        error = "Cannot reload: scriptorium panel unavailable.";
    if (!isReloaded) owner->ReportError(error);
}
