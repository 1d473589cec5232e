#include "editor/CaosEditorPanel.h"

#include <wx/app.h>
#include <wx/stc/stc.h>

#include "app/AsciiText.h"
#include "app/Preferences.h"
#include "caos/CAOSStyle.h"
#include "editor/EditorMarks.h"
#include "editor/IScriptOwner.h"
#include "frame/IAppFrame.h"
#include "safety/Autosave.h"
#include "window/CodeText.h"

namespace {

constexpr int checkPause = 500; // milliseconds without a change
constexpr int autosavePause = 3000;
constexpr int indentPause = 600;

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
    return isFlow(caret - 1) ? caret - 1 : -1;
}

bool IsWholeWord(wxStyledTextCtrl& control, int start, int end) {
    const auto belongsToWord = [&](int position) {
        const char c = static_cast<char>(control.GetCharAt(position)); // 0 outside the text
        return IsAsciiLetter(c) || IsAsciiDigit(c) || c == '_';
    };
    return !belongsToWord(start - 1) && !belongsToWord(end);
}

} // namespace

void CaosEditorPanel::OnStyleNeeded(wxStyledTextEvent& event) {
    lexer.Style(control, event.GetPosition());
}

void CaosEditorPanel::OnUpdateUI(wxStyledTextEvent&) {
    // The control is just painting a part of itself: marks outside that part would not appear.
    CallAfter(&CaosEditorPanel::FollowCaret);
}

void CaosEditorPanel::FollowCaret() {
    control->EnsureVisible(control->GetCurrentLine()); // an edit may have joined it to a closed fold
    if (frame->GetActiveCaosEditor() == this) ShowStatus();
    if (!highlightedWord.empty() && control->GetSelectedText().CmpNoCase(highlightedWord) != 0)
        ClearWordHighlight();
    UpdateBlockMatch();
}

void CaosEditorPanel::ShowStatus() {
    const int line = control->GetCurrentLine();
    const int lineStart = control->PositionFromLine(line);
    frame->SetCaretStatus(line, control->CountCharacters(lineStart, control->GetCurrentPos()));
    frame->SetSecondaryStatus(GetSourceDescription());
}

void CaosEditorPanel::UpdateBlockMatch() {
    const int caret = control->GetCurrentPos();
    if (caret == lastCaretPosition) return;
    lastCaretPosition = caret;
    ClearIndicator(*control, blockMatch);
    const int keyword = FlowKeywordAtCaret(*control);
    if (keyword < 0) return;
    std::vector<TextRange> parts = FindMatchingBlockParts(keyword);
    if (parts.empty()) return;
    parts.emplace_back(control->WordStartPosition(keyword, true), control->WordEndPosition(keyword, true));
    for (const auto& [start, end] : parts)
        control->IndicatorFillRange(start, end - start);
}

void CaosEditorPanel::OnModified(wxStyledTextEvent& event) {
    event.Skip();
    const int change = event.GetModificationType();
    if (!(change & (wxSTC_MOD_INSERTTEXT | wxSTC_MOD_DELETETEXT))) return;
    lastCaretPosition = -1;
    flowTokensValid = false;
    variableDescriptionsValid = false;

    const Preferences& preferences = CurrentPreferences();
    checkTimer.StartOnce(checkPause);
    if (preferences.autoRecoveryEnabled) autosaveTimer.StartOnce(autosavePause);
    if (change & (wxSTC_PERFORMED_UNDO | wxSTC_PERFORMED_REDO)) {
        indentTimer.Stop();
    } else if (!plainTextMode && preferences.autoIndentWhileTyping) {
        indentLine = control->LineFromPosition(event.GetPosition());
        indentTimer.StartOnce(indentPause);
    }
}

void CaosEditorPanel::OnSavePoint(wxStyledTextEvent& event) {
    event.Skip();
    if (owner) owner->TabModified(*this, event.GetEventType() == wxEVT_STC_SAVEPOINTLEFT);
}

void CaosEditorPanel::OnDwellEnd(wxStyledTextEvent&) {
    control->CallTipCancel();
}

void CaosEditorPanel::OnDoubleClick(wxStyledTextEvent& event) {
    event.Skip();
    CallAfter(&CaosEditorPanel::HighlightSelectedWord); // the control selects the word after this event
}

void CaosEditorPanel::HighlightSelectedWord() {
    const wxString word = control->GetSelectedText();
    if (word.empty() || word.find_first_of(" \t\r\n") != wxString::npos) return;
    ClearWordHighlight();
    highlightedWord = word;
    const int length = control->GetLength();
    control->SetSearchFlags(0);
    for (int from = 0; from < length; from = control->GetTargetEnd()) {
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

void CaosEditorPanel::OnMouseWheel(wxMouseEvent& event) {
    event.Skip(!event.ControlDown()); // the main window zooms all editors alike
}

// Ctrl+click jumps between block keywords, and between calls and subroutines. Alt+click explains.
void CaosEditorPanel::OnClickJumpToLabel(wxMouseEvent& event) {
    if (!highlightedWord.empty()) ClearWordHighlight();
    ClosePopup();
    const int position = control->CharPositionFromPoint(event.GetX(), event.GetY());
    const auto style = static_cast<CAOSStyle>(control->GetStyleAt(position));
    bool done = false;
    if (style == CAOSStyle::Comment || style == CAOSStyle::Directive)
        done = false;
    else if (event.ControlDown())
        done = GoToMatchingBlock(position) || JumpBetweenGsubAndSubr(position);
    else if (event.AltDown())
        done = ShowArgumentHelp(position) || ShowNumberMeaning(position, false) || ShowCommandHelp(position);
    event.Skip(!done);
}

void CaosEditorPanel::OnHighlightTimer(wxTimerEvent&) {
    control->MarkerDeleteAll(flashMarker);
}

void CaosEditorPanel::OnCheckTimer(wxTimerEvent&) {
    RefreshAnalysis();
}

void CaosEditorPanel::OnAutosaveTimer(wxTimerEvent&) {
    if (!CurrentPreferences().autoRecoveryEnabled || !IsModified()) return;
    const wxString base =
        filePath.empty() ? Autosave::PathForUntitled(documentId) : Autosave::PathForDocument(filePath);
    if (!Autosave::Write(base, GetCodeText(*control), filePath, title)) return;
    if (autosavePath != base) RemoveAutosaveCopy();
    autosavePath = base;
}
