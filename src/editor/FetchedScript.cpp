#include "editor/FetchedScript.h"

#include "app/Preferences.h"
#include "caos/ClassifierNames.h"
#include "caos/ScriptLayout.h"
#include "editor/CaosEditorPanel.h"
#include "window/DocumentsOfKind.h"
#include "window/IAppFrame.h"

namespace {

wxString LayOut(IAppFrame& frame, const ScriptTuple& script, const std::string& bytes) {
    return LayOutFetchedScript(bytes, script, frame.GetSyntax(), ScriptLayout(CurrentPreferences()));
}

} // namespace

bool MayActivateArrival() {
    return !CaosEditorPanel::Around(wxWindow::FindFocus());
}

CaosEditorPanel* OpenFetchedScript(IAppFrame& frame, const ScriptTuple& script, const std::string& bytes,
                                   bool activate) {
    CaosEditorPanel* editor = frame.NewCaosScriptWithText(
        frame.GetClassifierNames().ScriptTitle(script), LayOut(frame, script, bytes), script.family,
        script.genus, script.species, script.event, activate);
    if (editor) editor->SetEngineBaseline(bytes, frame.GetGameVersion());
    return editor;
}

void LetFetchedScriptsInto(GameVersion game, IAppFrame& frame) {
    for (CaosEditorPanel* editor : DocumentsOf<CaosEditorPanel>(frame))
        editor->AllowGame(game);
}

void ReloadFetchedScript(CaosEditorPanel& editor, const std::string& bytes) {
    IAppFrame& frame = *editor.frame;
    editor.ReplaceTextPreservingView(LayOut(frame, editor.GetScript(), bytes));
    editor.SetModified(false);
    editor.SetEngineBaseline(bytes, frame.GetGameVersion());
}
