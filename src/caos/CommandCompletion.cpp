#include "caos/CommandCompletion.h"

#include <algorithm>

#include <wx/display.h>
#include <wx/popupwin.h>
#include <wx/stc/stc.h>

#include "caos/CAOSSyntax.h"
#include "platform/PopupPlace.h"

namespace {

wxPopupWindow* FindOpenList(const wxStyledTextCtrl& control) {
    for (wxWindow* child : control.GetChildren())
        if (auto* popup = dynamic_cast<wxPopupWindow*>(child); popup && popup->IsShown()) return popup;
    return nullptr;
}

// The control keeps the colours that its first list had.
void TakeSystemColours(wxWindow& list) {
    wxSysColourChangedEvent event;
    event.SetEventObject(&list);
    list.ProcessWindowEvent(event);
}

// The control puts its list below the line even where no room is left. There it belongs above the line.
void KeepListOnScreen(wxPopupWindow& list, wxStyledTextCtrl& control, int wordStart) {
    const wxPoint word = control.ClientToScreen(control.PointFromPosition(wordStart));
    const wxRect screen = wxDisplay(&control).GetClientArea();
    const int below = word.y + control.TextHeight(control.LineFromPosition(wordStart));
    const int above = word.y - list.GetSize().y;
    if (below + list.GetSize().y > screen.GetBottom() && above >= screen.y)
        MoveOpenPopup(list, {list.GetScreenPosition().x, above});
}

// Where the old word ends, which a chosen one replaces. A whole word of the language behind the caret is
// another one: something was typed in front of it. So is a number that is no part of a name such as "va00".
int OldWordEnd(wxStyledTextCtrl& control, const CAOSSyntax* syntax, const wxString& word,
               const std::vector<wxString>& completions) {
    const int caret = control.GetCurrentPos();
    const int end = control.WordEndPosition(caret, true);
    const wxString rest = control.GetTextRange(caret, end);
    if (rest.IsNumber()) {
        const auto isName = [&](const wxString& name) { return name.IsSameAs(word + rest, false); };
        return std::ranges::any_of(completions, isName) ? end : caret;
    }
    if (!syntax) return end;
    const int nameEnd = control.GetCharAt(end) == ':' ? end + 1 : end; // as in "new:"
    const CAOSSyntaxKind kind = syntax->GetTokenKind(control.GetTextRange(caret, nameEnd).utf8_string());
    return kind == CAOSSyntaxKind::Unknown || kind == CAOSSyntaxKind::Operator ? end : caret;
}

// The ":" of the old word, which the control leaves behind the new one's.
void DropOldColon(wxStyledTextCtrl& control) {
    const int caret = control.GetCurrentPos();
    if (control.GetCharAt(caret - 1) == ':' && control.GetCharAt(caret) == ':') control.DeleteRange(caret, 1);
}

// Enter begins a new line once the chosen word was typed to its end: nothing is left to complete.
void CloseListAtEnter(wxStyledTextCtrl& control, wxKeyEvent& event) {
    event.Skip();
    const bool isEnter = event.GetKeyCode() == WXK_RETURN || event.GetKeyCode() == WXK_NUMPAD_ENTER;
    if (isEnter && IsChoiceTyped(control)) control.AutoCompCancel();
}

} // namespace

CompletionCandidate GetCompletionWord(wxStyledTextCtrl* control, bool commandLineMode) {
    const int caret = control->GetCurrentPos();
    const int lineStart = control->PositionFromLine(control->LineFromPosition(caret));
    const wxCharBuffer text = control->GetTextRangeRaw(lineStart, caret);
    CompletionCandidate word = FindCompletionWord({text.data(), text.length()}, commandLineMode);
    word.wordStart += lineStart;
    return word;
}

void SetUpCompletionList(wxStyledTextCtrl& control) {
    constexpr int mostLines = 12; // without scrolling
    control.AutoCompSetSeparator('\n');
    control.AutoCompSetIgnoreCase(true);
    control.AutoCompSetChooseSingle(false);
    control.AutoCompSetCancelAtStart(false);
    control.AutoCompSetMaxHeight(mostLines);
    control.Bind(wxEVT_STC_AUTOCOMP_COMPLETED, [&control](wxStyledTextEvent& event) {
        event.Skip();
        DropOldColon(control);
    });
    control.Bind(wxEVT_KEY_DOWN, [&control](wxKeyEvent& event) { CloseListAtEnter(control, event); });
    // The control would leave its list in front of whatever window comes there.
    control.Bind(wxEVT_KILL_FOCUS, [&control](wxFocusEvent& event) {
        event.Skip();
        if (!control.IsBeingDeleted()) control.AutoCompCancel();
    });
}

bool IsChoiceTyped(wxStyledTextCtrl& control) {
    return control.AutoCompActive() && !control.AutoCompGetDropRestOfWord() &&
           GetCompletionWord(&control, false).word.IsSameAs(control.AutoCompGetCurrentText(), false);
}

bool CompleteCaosCommand(wxStyledTextCtrl* control, const CAOSSyntax* syntax,
                         const CompletionSources& sources, bool commandLineMode) {
    if (control->GetSelectionStart() != control->GetSelectionEnd()) return false;
    const CompletionCandidate word = GetCompletionWord(control, commandLineMode);
    const std::vector<wxString> completions = FindCompletions(word, syntax, sources);
    if (completions.empty()) return false;

    const int caret = control->GetCurrentPos();
    const int wordEnd = OldWordEnd(*control, syntax, word.word, completions);
    if (completions.size() == 1) {
        control->SetTargetStart(word.wordStart);
        control->SetTargetEnd(wordEnd);
        control->GotoPos(word.wordStart + control->ReplaceTarget(completions.front()));
        control->ChooseCaretX();
        DropOldColon(*control);
        return true;
    }
    wxString list;
    for (const wxString& completion : completions)
        list << (list.empty() ? "" : "\n") << completion;
    control->AutoCompSetDropRestOfWord(wordEnd > caret);
    control->AutoCompShow(caret - word.wordStart, list);
    if (wxPopupWindow* popup = FindOpenList(*control)) {
        TakeSystemColours(*popup);
        KeepListOnScreen(*popup, *control, word.wordStart);
    }
    return true;
}
