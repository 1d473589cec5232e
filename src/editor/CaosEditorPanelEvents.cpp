/*
 * Answers the text control's events and passes the news on. A change drops what was worked out
 * from the old text and restarts the wait for a check. Caret moves end in FollowCaret, put off
 * until painting is done, which refreshes status and marks. Save points go to the recovery copy
 * and the owner; clicks with Ctrl or Alt become jumps or explanations.
 */
#include "editor/CaosEditorPanel.h"

#include <wx/stc/stc.h>

#include "caos/CAOSStyle.h"
#include "editor/IScriptOwner.h"
#include "window/IAppFrame.h"

namespace {

constexpr int checkPause = 500; // milliseconds without a change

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
    if (frame->GetFrontCaosEditor() == this) ShowStatus();
    // The highlight lasts while the selection equals the word, apart from case; an empty selection
    // ends it too.
    if (!highlightedWord.empty() && control->GetSelectedText().CmpNoCase(highlightedWord) != 0)
        ClearWordHighlight();
    UpdateBlockMatch();
}

void CaosEditorPanel::ShowStatus() {
    const int line = control->GetCurrentLine();
    const int lineStart = control->PositionFromLine(line);
    frame->SetCaretStatus(line, control->CountCharacters(lineStart, control->GetCurrentPos()));
    const wxString document =
        wasStored && origin.owner && !IsModified() ? origin.owner->GetUnsavedName() : wxString();
    frame->SetSecondaryStatus(document.empty() ? origin.Describe()
                                               : "Stored in " + document + ", which is not saved yet");
}

void CaosEditorPanel::OnModified(wxStyledTextEvent& event) {
    event.Skip();
    // Undo or redo has reached a step that the editor itself put into the history. It changes no
    // text, so the caches below stay.
    if (event.GetModificationType() & wxSTC_MOD_CONTAINER) return StepOverReplacement(event.GetToken());
    // The caret may have the same position in the changed text; -1 makes UpdateBlockMatch look
    // again.
    lastCaretPosition = -1;
    flowTokensValid = false;
    hoverHelp.TextChanged();

    // A running wait starts anew: changes at 0, 300 and 600 ms let the timer fire once, at 1100
    // ms.
    checkTimer.StartOnce(checkPause);
    if (!origin.owner) recoveryCopy.Changed();
    NoteTyping(event);
}

void CaosEditorPanel::OnSavePoint(wxStyledTextEvent& event) {
    event.Skip();
    const bool modified = event.GetEventType() == wxEVT_STC_SAVEPOINTLEFT;
    if (!modified) recoveryCopy.Saved();
    if (origin.owner) origin.owner->TabModified(*this, modified);
}

void CaosEditorPanel::OnMouseWheel(wxMouseEvent& event) {
    event.Skip(!event.ControlDown()); // the main window zooms all editors alike
}

// Ctrl+click jumps between block keywords, and between calls and subroutines. Alt+click explains.
void CaosEditorPanel::OnClickJumpToLabel(wxMouseEvent& event) {
    if (!highlightedWord.empty()) ClearWordHighlight();
    hoverHelp.Close();
    const int position = control->CharPositionFromPoint(event.GetX(), event.GetY());
    const auto style = static_cast<CAOSStyle>(control->GetStyleAt(position));
    const bool isCode = style != CAOSStyle::Comment && style != CAOSStyle::Directive;
    bool done = false;
    if (isCode && event.ControlDown())
        done = GoToMatchingBlock(position) || JumpBetweenGsubAndSubr(position);
    else if (isCode && event.AltDown())
        done = hoverHelp.Explain(position);
    // Passed on after a jump, the click would make the control put the caret at the pointer.
    event.Skip(!done);
}
