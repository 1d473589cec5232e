#include <wx/frame.h>
#include <wx/stc/stc.h>

#include "LongScript.h"
#include "caos/CAOSSyntax.h"
#include "editor/CaosEditorPanel.h"
#include "support/AppFrameStub.h"

namespace {

// A shown window with the long script in an editor.
class EditorWindow : public AppFrameStub {
public:
    EditorWindow() {
        syntax = &words;
        window.Show();
        editor->LoadText(wxString::FromUTF8(LongScript()));
        wxYield();
    }
    CaosEditorPanel* GetActiveCaosEditor() override { return editor; }

    CAOSSyntax words = LongScriptSyntax();
    wxFrame window{nullptr, wxID_ANY, "", wxDefaultPosition, wxSize(900, 700)};
    CaosEditorPanel* editor = new CaosEditorPanel(&window, this, words, 1);
};

} // namespace

// What stands between two keystrokes, where it is worst: in a block keyword, whose partners are marked.
static void TypeInBlockKeyword(benchmark::State& state) {
    EditorWindow view;
    wxStyledTextCtrl& control = *view.editor->control;
    control.GotoPos(static_cast<int>(LongScript().find("doif") + 4));
    for (auto _ : state) {
        control.DeleteBack();
        control.AddText("f");
        view.editor->lexer.Style(&control, control.PositionFromLine(50)); // what the window shows
        wxStyledTextEvent update(wxEVT_STC_UPDATEUI);
        control.ProcessWindowEvent(update);
    }
}
BENCHMARK(TypeInBlockKeyword)->Unit(benchmark::kMillisecond);

// Runs when the user pauses.
static void CheckAndFoldScript(benchmark::State& state) {
    EditorWindow view;
    for (auto _ : state)
        view.editor->RefreshAnalysis();
}
BENCHMARK(CheckAndFoldScript)->Unit(benchmark::kMillisecond);

static void ReformatInEditor(benchmark::State& state) {
    EditorWindow view;
    for (auto _ : state) {
        view.editor->ReformatDocument();
        state.PauseTiming();
        view.editor->control->Undo();
        state.ResumeTiming();
    }
}
BENCHMARK(ReformatInEditor)->Unit(benchmark::kMillisecond);
