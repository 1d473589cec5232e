#include "caos/CommandCompletion.h"

#include <wx/stc/stc.h>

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
    control.AutoCompSetDropRestOfWord(true);
    control.AutoCompSetMaxHeight(mostLines);
}

bool CompleteCaosCommand(wxStyledTextCtrl* control, const CAOSSyntax* syntax,
                         const CompletionSources& sources, bool commandLineMode) {
    if (control->GetSelectionStart() != control->GetSelectionEnd()) return false;
    const CompletionCandidate word = GetCompletionWord(control, commandLineMode);
    const std::vector<wxString> completions = FindCompletions(word, syntax, sources);
    if (completions.empty()) return false;

    const int caret = control->GetCurrentPos();
    if (completions.size() == 1) {
        control->SetTargetStart(word.wordStart);
        control->SetTargetEnd(caret);
        control->GotoPos(word.wordStart + control->ReplaceTarget(completions.front()));
        return true;
    }
    wxString list;
    for (const wxString& completion : completions)
        list << (list.empty() ? "" : "\n") << completion;
    control->AutoCompShow(caret - word.wordStart, list);
    return true;
}
