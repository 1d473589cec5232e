/*
 * Finds what stands at a text position and moves the caret to what belongs to it. Words are read
 * in lower case straight from the control; block parts and labels are searched in a list of flow
 * tokens that is built from text and styles and kept while flowTokensValid holds. The jumps first
 * work out a target, then show and highlight its line, and return false without moving when there
 * is none.
 */
#include "editor/CaosEditorPanel.h"

#include <wx/stc/stc.h>

#include "app/AsciiText.h"
#include "caos/CAOSReference.h"
#include "caos/CAOSSyntax.h"
#include "caos/ScriptRanges.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"

namespace {

bool IsBlankAt(wxStyledTextCtrl& control, int position) {
    const int c = control.GetCharAt(position); // 0 outside the text
    return c == ' ' || c == '\t';
}

} // namespace

CaosEditorPanel::Word CaosEditorPanel::GetWordAt(int position) {
    // Outside the text the word is empty and start equals end, so callers need to test only the
    // text.
    if (position < 0 || position >= control->GetLength()) return {"", position, position};
    const int start = control->WordStartPosition(position, true);
    const int end = control->WordEndPosition(position, true);
    return {ToLowerCopy(GetCodeBytes(*control, start, end)), start, end};
}

std::string CaosEditorPanel::GetCommandAt(int position) {
    const auto [word, start, end] = GetWordAt(position);
    const CAOSSyntax& syntax = GetSyntax();
    // "new:" stands for itself; only the word behind it tells which command it is.
    if (control->GetCharAt(end) == ':' && syntax.IsMultiWordPrefix(word + ':')) return word;
    const std::string name = GetNameAt(*control, start, syntax);
    // A name of several words counts only if the reference for the script's game knows it;
    // otherwise the single word is the answer.
    return frame->GetReference(GetGameVersion()).Find(name) ? name : word;
}

std::string CaosEditorPanel::GetWordBefore(int position) {
    // Line breaks are no blanks, so the search stays in its line. In "gsub  abcd", position 6
    // steps back to 4 and the word found is "gsub".
    while (IsBlankAt(*control, position - 1))
        --position;
    return ToLowerCopy(GetCodeBytes(*control, control->WordStartPosition(position, true), position));
}

std::string CaosEditorPanel::GetWordAfter(int position) {
    // Stops at the end of the text too, where the character is 0; the word is then empty.
    while (IsBlankAt(*control, position))
        ++position;
    return ToLowerCopy(GetCodeBytes(*control, position, control->WordEndPosition(position, true)));
}

const std::vector<FlowToken>& CaosEditorPanel::GetFlowTokens() {
    if (flowTokensValid) return flowTokens;
    const int length = control->GetLength();
    // The control styles text lazily, and FindFlowTokens goes by the styles. Without this the part
    // not yet shown would be read with stale ones.
    if (control->GetEndStyled() < length) control->Colourise(control->GetEndStyled(), length);

    // Each character is followed by its style.
    const wxMemoryBuffer cells = control->GetStyledText(0, length);
    const char* cell = static_cast<const char*>(cells.GetData());
    std::string text(length, '\0');
    std::string styles(length, '\0');
    for (int i = 0; i < length; ++i) {
        text[i] = *cell++;
        styles[i] = *cell++;
    }
    flowTokens = FindFlowTokens(text, styles);
    flowTokensValid = true;
    return flowTokens;
}

std::vector<CaosEditorPanel::TextRange> CaosEditorPanel::FindMatchingBlockParts(int position) {
    const Word word = GetWordAt(position);
    if (word.text.empty()) return {};
    // The start of the word is passed on, so a position anywhere inside the word finds the same
    // block.
    return FindBlockParts(GetFlowTokens(), word.start);
}

bool CaosEditorPanel::GoToMatchingBlock(int position) {
    const std::vector<TextRange> parts = FindMatchingBlockParts(position);
    if (parts.empty()) return false;
    GoToPosition(parts.front().first);
    return true;
}

CaosEditorPanel* CaosEditorPanel::Around(wxWindow* window) {
    // Ends at a panel or at null, which is why the cast below needs no check of its own.
    while (window && !dynamic_cast<CaosEditorPanel*>(window))
        window = window->GetParent();
    return static_cast<CaosEditorPanel*>(window);
}

void CaosEditorPanel::GoToLine(CaosEditorPanel* editor, int line) {
    if (!editor) return;
    editor->frame->ActivateCaosChild(editor);
    wxGetTopLevelParent(editor)->Raise();
    // A negative line only brings the editor to the front and leaves the caret where it is.
    if (line >= 0) {
        // Behind the last line stands the end: the text may have become shorter since the line was noted.
        const bool isInText = line < editor->control->GetLineCount();
        const int start = isInText ? editor->control->PositionFromLine(line) : editor->control->GetLength();
        ShowRange(*editor->control, start, start);
        editor->HighlightLine(line);
    }
    editor->control->SetFocus();
}

void CaosEditorPanel::GoToPosition(int position) {
    ShowRange(*control, position, position);
    HighlightLine(control->LineFromPosition(position));
}

// Each script has labels of its own; another script's is only better than none.
bool CaosEditorPanel::GoToLabel(const LabelTarget& target, int from) {
    const std::vector<ScriptRange> scripts = FindScriptRanges(GetCodeBytes(*control));
    const auto scriptOf = [&](int position) {
        return ScriptAt(scripts, control->LineFromPosition(position));
    };
    const int ownScript = scriptOf(from);
    int found = -1;
    for (const FlowToken& token : GetFlowTokens()) {
        // Both labels are in lower case, so the comparison ignores how they are written.
        if (token.word != target.keyword || GetWordAfter(token.end) != target.label) continue;
        const bool isOwn = scriptOf(token.start) == ownScript;
        // The first match anywhere is kept until one in the script of the starting position
        // replaces it and ends the search. From script 1, with the label in 0 and 2, the one in 0
        // is taken.
        if (isOwn || found < 0) found = token.start;
        if (isOwn) break;
    }
    if (found >= 0) GoToPosition(found);
    return found >= 0;
}

CaosEditorPanel::LabelTarget CaosEditorPanel::FindLabelTarget(int position) {
    const auto [word, start, end] = GetWordAt(position);
    if (word.empty()) return {};
    // The word searched for is the counterpart: a call leads to its subroutine, a subroutine to
    // the first call. The position may be on the keyword or on the label behind it.
    if (word == "gsub") return {"subr", GetWordAfter(end)};
    if (word == "subr") return {"gsub", GetWordAfter(end)};
    const std::string before = GetWordBefore(start);
    if (before == "gsub") return {"subr", word};
    if (before == "subr") return {"gsub", word};
    return {};
}

bool CaosEditorPanel::JumpBetweenGsubAndSubr(int position) {
    const LabelTarget target = FindLabelTarget(position);
    // The label is also empty when nothing follows the keyword in its line.
    return !target.label.empty() && GoToLabel(target, position);
}
