/*
 * Checks the text and draws what is found, along with the marks for caret, selection and flashed
 * line. RefreshAnalysis hands one copy of the text to the checks, the folding and the tick
 * boundaries; the findings stay in diagnostics, from which ApplyPreferences can redraw them
 * without a new check. Filling a range uses the control's current indicator, so each round of
 * fills has to follow a ClearIndicator with no other indicator chosen in between.
 */
#include "editor/CaosEditorPanel.h"

#include <algorithm>

#include <wx/stc/stc.h>

#include "app/AsciiText.h"
#include "app/Preferences.h"
#include "app/ThemeColors.h"
#include "caos/CAOSFileCheck.h"
#include "caos/CAOSStyle.h"
#include "caos/CodeTheme.h"
#include "caos/TickBoundaryAnalyzer.h"
#include "editor/EditorMarks.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"

namespace {

constexpr int highlightMilliseconds = 350;

// What is filled next gets this indicator.
void ClearIndicator(wxStyledTextCtrl& control, int indicator) {
    control.SetIndicatorCurrent(indicator);
    control.IndicatorClearRange(0, control.GetLength());
}

// The flow keyword that the caret stands in or right behind, as the position of one of its characters; -1
// without one.
int FlowKeywordAtCaret(wxStyledTextCtrl& control) {
    const int caret = control.GetCurrentPos();
    const auto isFlow = [&](int position) {
        return position >= 0 && position < control.GetLength() &&
               control.GetStyleAt(position) == static_cast<int>(CAOSStyle::Flow);
    };
    if (isFlow(caret)) return caret;
    // With a keyword at positions 4 to 7 and the caret at 8, the result is 7. At the start of the
    // text this asks for -1, which isFlow refuses.
    return isFlow(caret - 1) ? caret - 1 : -1;
}

bool IsWholeWord(wxStyledTextCtrl& control, int start, int end) {
    const auto belongsToWord = [&](int position) {
        return IsAsciiWordByte(static_cast<char>(control.GetCharAt(position))); // 0 outside the text
    };
    // The end is exclusive, so the byte at end is the first one behind the match: "max" in "maxi"
    // fails on the "i".
    return !belongsToWord(start - 1) && !belongsToWord(end);
}

} // namespace

void CaosEditorPanel::OnCheckTimer(wxTimerEvent&) {
    RefreshAnalysis();
}

void CaosEditorPanel::ReadAnew(const ThemeColors& colours) {
    if (plainTextMode) return ApplyPreferences(colours);
    // The lexer needs the new dictionary and colours before the text is styled again from start to
    // end.
    ApplyEditorTheme(lexer, control, &GetSyntax(), colours);
    control->Colourise(0, -1);
    RefreshAnalysis();
}

void CaosEditorPanel::RefreshAnalysis() {
    flowTokensValid = false; // another dictionary knows other words
    // Shared by the steps below, so their lines and positions refer to the same state of the text.
    const std::string text = GetCodeBytes(*control);
    CheckAndMark(text);
    UpdateFolding(text);
    MarkTickBoundaries(text);
    FitLineNumberMargin(*control);
}

void CaosEditorPanel::CheckAndMark(const std::string& text) {
    // In plain text mode the list stays empty, and drawing it just removes the old marks.
    diagnostics.clear();
    if (!plainTextMode) diagnostics = CheckCaosFile(text, GetSyntax(), GetGameVersion());
    DrawDiagnosticIndicators();
}

void CaosEditorPanel::DrawDiagnosticIndicators() {
    // Both indicators cover the same ranges.
    for (const int indicator : {findingSquiggle, findingBox}) {
        ClearIndicator(*control, indicator);
        for (const CAOSDiagnostic& finding : diagnostics) {
            const auto [start, end] = GetFindingRange(finding);
            control->IndicatorFillRange(start, end - start);
        }
    }
}

CaosEditorPanel::TextRange CaosEditorPanel::GetFindingRange(const CAOSDiagnostic& finding) {
    if (finding.line <= 0 || finding.line > control->GetLineCount()) return {};
    const int start = control->PositionFromLine(finding.line - 1) + finding.column - 1;
    // The text may have become shorter since the check; what reaches past its end is cut off, and
    // a range with nothing left becomes an empty one.
    const int end = std::min(start + finding.length, control->GetLength());
    return start >= 0 && start < end ? TextRange(start, end) : TextRange();
}

void CaosEditorPanel::RefreshTickBoundaries() {
    MarkTickBoundaries(GetCodeBytes(*control));
}

void CaosEditorPanel::MarkTickBoundaries(const std::string& text) {
    // Comes before the test, so that switching the preference off takes the markers away.
    control->MarkerDeleteAll(tickMarker);
    if (plainTextMode || !CurrentPreferences().showTickBoundaries) return;
    for (const int line : TickBoundaryAnalyzer::Compute(text, GetSyntax(), GetGameVersion()))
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
    ApplyEditorTheme(lexer, control, &GetSyntax(), colours);
    control->Colourise(0, -1);
    // The findings are those of the last check; neither theme nor preferences change them.
    DrawDiagnosticIndicators(); // the theme has redefined the indicators
    ClearWordHighlight();
    RefreshTickBoundaries();
}

void CaosEditorPanel::UpdateBlockMatch() {
    const int caret = control->GetCurrentPos();
    // The control also reports updates that do not move the caret, such as scrolling. OnModified
    // resets the stored position, so an edit gets past this.
    if (caret == lastCaretPosition) return;
    lastCaretPosition = caret;
    // Before the search, so that the old match goes even when the caret now stands on no keyword.
    ClearIndicator(*control, blockMatch);
    const int keyword = FlowKeywordAtCaret(*control);
    if (keyword < 0) return;
    std::vector<TextRange> parts = FindMatchingBlockParts(keyword);
    if (parts.empty()) return;
    // The keyword at the caret is marked together with its counterparts.
    parts.emplace_back(control->WordStartPosition(keyword, true), control->WordEndPosition(keyword, true));
    for (const auto& [start, end] : parts)
        control->IndicatorFillRange(start, end - start);
}

void CaosEditorPanel::OnDoubleClick(wxStyledTextEvent& event) {
    event.Skip();
    CallAfter(&CaosEditorPanel::HighlightSelectedWord); // the control selects the word after this event
}

void CaosEditorPanel::HighlightSelectedWord() {
    const wxString word = control->GetSelectedText();
    if (word.empty() || word.find_first_of(" \t\r\n") != wxString::npos) return;
    // Besides removing the old marks, this makes wordHighlight the indicator that the loop fills.
    ClearWordHighlight();
    highlightedWord = word;
    const int length = control->GetLength();
    // No flags: case does not matter, and matches inside longer words are found too. IsWholeWord
    // sorts those out.
    control->SetSearchFlags(0);
    for (int from = 0; from < length; from = control->GetTargetEnd()) {
        // A successful search shrinks the target to the match, so the rest of the text has to be
        // set again for the next one.
        control->SetTargetRange(from, length);
        const int start = control->SearchInTarget(word);
        if (start < 0) return;
        const int end = control->GetTargetEnd();
        if (IsWholeWord(*control, start, end)) control->IndicatorFillRange(start, end - start);
    }
}

void CaosEditorPanel::ClearWordHighlight() {
    highlightedWord.clear();
    ClearIndicator(*control, wordHighlight);
}

void CaosEditorPanel::HighlightLine(int line) {
    control->MarkerDeleteAll(flashMarker);
    control->MarkerAdd(line, flashMarker);
    // A second flash restarts the time and gets its full length.
    highlightTimer.StartOnce(highlightMilliseconds);
}

void CaosEditorPanel::OnHighlightTimer(wxTimerEvent&) {
    control->MarkerDeleteAll(flashMarker);
}
