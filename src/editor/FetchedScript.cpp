/*
 * Brings scripts fetched from the running game into editors and decides when fetched bytes may
 * replace text there. ShowFetchedScript looks for the open editor first: an unedited one is
 * reloaded, an edited one keeps its text, and without one a new editor opens unless the user has
 * closed it meanwhile. Opening and reloading both show a laid-out text but store the engine's own
 * bytes as the baseline, so layout does not pass for a change.
 */
#include "editor/FetchedScript.h"

#include "app/Preferences.h"
#include "caos/ClassifierNames.h"
#include "caos/ScriptLayout.h"
#include "connection/GameConnection.h"
#include "editor/CaosEditorPanel.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"

namespace {

wxString LayOut(IAppFrame& frame, const ScriptTuple& script, const std::string& bytes) {
    return LayOutFetchedScript(bytes, script, frame.GetSyntax(), ScriptLayout(CurrentPreferences()));
}

void TakeVersionOfGame(CaosEditorPanel& editor, const std::string& bytes) {
    const wxString fetched = DecodeFetchedScript(bytes);
    if (fetched.empty()) return; // the game no longer has it
    const ScriptOfGame script{editor.frame->GetGameVersion(), editor.GetScript()};
    if (!editor.IsModified()) {
        // Bytes that were already fetched last leave the text alone instead of replacing it with
        // the same script.
        if (!editor.versions.HasFetchedLast(script, bytes)) ReloadFetchedScript(editor, bytes);
        return;
    }
    const bool isNews = editor.versions.TakeNews(script, bytes);
    // Both sides go through BareScript, so edits that come to the same bare script as the game's
    // version are not reported as a conflict.
    if (!isNews || BareScript(fetched.utf8_string()) == BareScript(GetCodeBytes(*editor.control))) return;
    editor.frame->ReportError(wxString::Format(
        "Kept your edits to '%s'. The game has another version of this script by now.", editor.GetCaption()));
}

} // namespace

bool MayActivateArrival() {
    return !CaosEditorPanel::Around(wxWindow::FindFocus());
}

CaosEditorPanel* FindLiveScript(IAppFrame& frame, const ScriptTuple& script, bool activate) {
    return frame.FindCaosEditorByClassifier(script.family, script.genus, script.species, script.event,
                                            ScriptOrigin::RunningEngine, activate);
}

CaosEditorPanel* ShowFetchedScript(IAppFrame& frame, const ScriptTuple& script, const std::string& bytes,
                                   bool activate, bool wasOpen) {
    // The lookup precedes the test for bytes, so an open editor is found and returned, with
    // `activate` passed on, even when the game gave nothing.
    CaosEditorPanel* editor = FindLiveScript(frame, script, activate);
    if (bytes.empty()) return editor;
    if (editor)
        TakeVersionOfGame(*editor, bytes);
    else if (!wasOpen)
        editor = OpenFetchedScript(frame, script, bytes, activate);
    return editor;
}

void ReportUnfetchedScript(IAppFrame& frame, const ScriptTuple& script, const std::string& reason) {
    frame.GetGameConnection().NoticeEnd();
    frame.ReportError("Failed to fetch script " + ClassifierText(script) +
                      (reason.empty() ? "" : ": " + reason));
}

CaosEditorPanel* OpenFetchedScript(IAppFrame& frame, const ScriptTuple& script, const std::string& bytes,
                                   bool activate) {
    CaosEditorPanel* editor = frame.NewCaosScriptWithText(
        frame.GetClassifierNames().ScriptTitle(script), LayOut(frame, script, bytes), script.family,
        script.genus, script.species, script.event, activate);
    if (editor) editor->SetEngineBaseline(bytes, frame.GetGame());
    return editor;
}

void ReloadFetchedScript(CaosEditorPanel& editor, const std::string& bytes) {
    IAppFrame& frame = *editor.frame;
    editor.ReplaceTextPreservingView(LayOut(frame, editor.GetScript(), bytes));
    // The text is now the game's, not the user's. TakeVersionOfGame tests this flag, so the next
    // arrival may replace the text again.
    editor.SetModified(false);
    editor.SetEngineBaseline(bytes, frame.GetGame());
}
