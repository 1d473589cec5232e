#include "editor/CaosEditorPanel.h"

#include <algorithm>

#include <wx/stc/stc.h>

#include "app/Preferences.h"
#include "app/ThemeColors.h"
#include "caos/CAOSFileCheck.h"
#include "caos/CodeTheme.h"
#include "caos/TickBoundaryAnalyzer.h"
#include "editor/EditorMarks.h"
#include "frame/IAppFrame.h"
#include "window/CodeText.h"

void CaosEditorPanel::RefreshAnalysis() {
    flowTokensValid = false; // another dictionary knows other words
    const std::string text = GetCodeBytes(*control);
    CheckAndMark(text);
    UpdateFolding(text);
    MarkTickBoundaries(text);
    FitLineNumberMargin(*control);
}

void CaosEditorPanel::CheckAndMark(const std::string& text) {
    diagnostics.clear();
    if (!plainTextMode) diagnostics = CheckCaosFile(text, frame->GetSyntax(), frame->GetGameVersion());
    DrawDiagnosticIndicators();
}

void CaosEditorPanel::DrawDiagnosticIndicators() {
    const int textLength = control->GetLength();
    for (const int indicator : {findingSquiggle, findingBox}) {
        control->SetIndicatorCurrent(indicator);
        control->IndicatorClearRange(0, textLength);
        for (const CAOSDiagnostic& finding : diagnostics) {
            // The text may have changed since the check.
            if (finding.length <= 0 || finding.line <= 0 || finding.line > control->GetLineCount()) continue;
            const int start = control->PositionFromLine(finding.line - 1) + finding.column - 1;
            if (start < 0 || start >= textLength) continue;
            control->IndicatorFillRange(start, std::min(finding.length, textLength - start));
        }
    }
}

void CaosEditorPanel::RefreshTickBoundaries() {
    MarkTickBoundaries(GetCodeBytes(*control));
}

void CaosEditorPanel::MarkTickBoundaries(const std::string& text) {
    control->MarkerDeleteAll(tickMarker);
    if (plainTextMode || !CurrentPreferences().showTickBoundaries) return;
    for (const int line : TickBoundaryAnalyzer::Compute(text, frame->GetSyntax(), frame->GetGameVersion()))
        control->MarkerAdd(line, tickMarker);
}

void CaosEditorPanel::ApplyMarkColours(const ThemeColors& colours) {
    control->SetSelBackground(true, colours.editorSelectionBg);
    control->MarkerSetBackground(flashMarker, colours.editorFlashLine);
    control->MarkerSetBackground(tickMarker, colours.editorTickBoundary);
}

void CaosEditorPanel::ApplyPreferences(const ThemeColors& colours) {
    ApplyMarkColours(colours);
    if (plainTextMode) {
        ApplyPlainTextTheme(control, colours);
        return;
    }
    ApplyEditorTheme(lexer, control, &frame->GetSyntax(), colours);
    control->Colourise(0, -1);
    DrawDiagnosticIndicators(); // the theme has redefined the indicators
    ClearWordHighlight();
    RefreshTickBoundaries();
}
