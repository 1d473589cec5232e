/*
 * Times the work done on CAOS text, each time with the same long script. The colouring loops put
 * it in a text control whose frame is not shown, forget or disturb the styles, and call the lexer
 * directly. Formatting, checking and the search for tick ends take the text alone and need no
 * window.
 */
#include <wx/frame.h>
#include <wx/stc/stc.h>

#include "LongScript.h"
#include "caos/CAOSChecker.h"
#include "caos/CAOSFormatter.h"
#include "caos/CAOSLexer.h"
#include "caos/TickBoundaryAnalyzer.h"
#include "window/CodeText.h"

namespace {

// A code view that holds the long script.
struct CodeView {
    CodeView() { SetCodeText(control, wxString::FromUTF8(LongScript())); }

    // Puts the end of the styled text back to the start as well, so that each round begins with
    // uncoloured text. Both loops that colour everything call it with the clock stopped.
    void ForgetStyles() {
        control.ClearDocumentStyle();
        control.StartStyling(0);
    }

    wxFrame frame{nullptr, wxID_ANY, ""};
    // The frame must be declared first, as it is the parent here; it also deletes the control.
    wxStyledTextCtrl& control = *new wxStyledTextCtrl(&frame);
};

struct CaosView : CodeView {
    CaosView() {
        // With the container lexer the control leaves colouring to the program.
        control.SetLexer(wxSTC_LEX_CONTAINER);
        lexer.syntax = &LongScriptSyntax();
    }

    CAOSLexer lexer;
};

} // namespace

// For comparison: how fast the text control colours by itself.
static void TextControlColoursCpp(benchmark::State& state) {
    CodeView view;
    view.control.SetLexer(wxSTC_LEX_CPP);
    for (auto _ : state) {
        state.PauseTiming();
        view.ForgetStyles();
        state.ResumeTiming();
        view.control.Colourise(0, -1);
    }
}
BENCHMARK(TextControlColoursCpp)->Unit(benchmark::kMillisecond);

static void ColourScript(benchmark::State& state) {
    CaosView view;
    for (auto _ : state) {
        state.PauseTiming();
        view.ForgetStyles();
        state.ResumeTiming();
        view.lexer.Style(&view.control, view.control.GetLength());
    }
}
BENCHMARK(ColourScript)->Unit(benchmark::kMillisecond);

// Up to the last line that the window shows.
static void ColourAfterKeystroke(benchmark::State& state) {
    CaosView view;
    // Colours everything once before the clock runs, so that the loop measures only what follows a
    // keystroke.
    view.lexer.Style(&view.control, view.control.GetLength());
    const int line = view.control.GetLineCount() / 2;
    for (auto _ : state) {
        // The position is asked anew, as the line grows by one letter each round.
        view.control.InsertText(view.control.GetLineEndPosition(line), "a");
        view.lexer.Style(&view.control, view.control.PositionFromLine(line + 50));
    }
}
BENCHMARK(ColourAfterKeystroke)->Unit(benchmark::kMillisecond);

static void FormatScript(benchmark::State& state) {
    const wxString text = wxString::FromUTF8(LongScript());
    for (auto _ : state)
        benchmark::DoNotOptimize(CAOSFormatter::Reformat(text, LongScriptSyntax(), 4, true, false, true));
}
BENCHMARK(FormatScript)->Unit(benchmark::kMillisecond);

static void CheckScript(benchmark::State& state) {
    CAOSChecker checker(LongScriptSyntax(), GameVersion::C3);
    for (auto _ : state)
        benchmark::DoNotOptimize(checker.Check(LongScript()));
}
BENCHMARK(CheckScript)->Unit(benchmark::kMillisecond);

static void FindTickEnds(benchmark::State& state) {
    for (auto _ : state)
        benchmark::DoNotOptimize(
            TickBoundaryAnalyzer::Compute(LongScript(), LongScriptSyntax(), GameVersion::C3));
}
BENCHMARK(FindTickEnds)->Unit(benchmark::kMillisecond);
