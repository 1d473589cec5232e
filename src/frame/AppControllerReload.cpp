#include <algorithm>

#include <wx/frame.h>
#include <wx/log.h>
#include <wx/msgdlg.h>

#include "app/CreaturesText.h"
#include "app/Preferences.h"
#include "caos/CAOSFormatter.h"
#include "editor/CaosEditorPanel.h"
#include "formats/ContainerScripts.h"
#include "frame/AppController.h"
#include "frame/IAppFrame.h"

namespace {

constexpr int containerIndentWidth = 4;

bool ReadFromContainer(IAppFrame& frame, const CaosEditorPanel& editor, wxString& text, wxString& error) {
    ContainerScriptList list;
    if (!ListContainerScripts(list, editor.containerPath)) {
        error = "Reload failed: " + list.error;
        return false;
    }
    const auto script =
        std::ranges::find(list.entries, editor.containerScriptKey, &ContainerScriptEntry::key);
    if (script == list.entries.end()) {
        error = wxString::Format("Reload failed: script '%s' no longer present in '%s'.",
                                 editor.containerScriptKey, editor.containerPath);
        return false;
    }
    const Preferences& preferences = CurrentPreferences();
    text = CAOSFormatter::FormatScript(script->text, frame.GetSyntax(), -1, -1, -1, -1, containerIndentWidth,
                                       preferences.indentComments, preferences.indentUseTabs);
    return true;
}

// The script as it stands now where it came from.
bool ReadSource(IAppFrame& frame, const CaosEditorPanel& editor, wxString& text, wxString& error) {
    const wxLogNull silent;
    if (!editor.filePath.empty()) {
        if (ReadTextFile(editor.filePath, text, error)) return true;
        error = "Failed to open: " + editor.filePath;
        return false;
    }
    if (!editor.containerPath.empty()) return ReadFromContainer(frame, editor, text, error);
    // Scripts of the running game and of bootstrap folders come through the Scriptorium.
    error = "Cannot reload: scriptorium panel unavailable.";
    return false;
}

} // namespace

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
    const FileState state = ReadFileState(editor->filePath);
    wxString text, error;
    if (!ReadSource(*owner, *editor, text, error)) return owner->ReportError(error);
    editor->ReplaceTextPreservingView(text);
    editor->SetModified(false);
    editor->fileState = state;
}
