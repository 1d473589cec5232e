#include "editor/CaosEditorPanel.h"

#include <algorithm>
#include <ranges>

#include <wx/stc/stc.h>
#include <wx/wupdlock.h>

#include "app/AsciiText.h"
#include "app/Preferences.h"
#include "caos/CAOSFormatter.h"
#include "caos/CAOSSyntax.h"
#include "caos/CommandCompletion.h"
#include "caos/LiteralLines.h"
#include "caos/StatementHeads.h"
#include "editor/Indentation.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"
#include "window/PlainKey.h"

namespace {

constexpr int indentPause = 600; // milliseconds without a change

std::string TrimmedLine(wxStyledTextCtrl& control, int line) {
    return std::string(TrimAscii(GetCodeLine(control, line)));
}

// The word that decides over the indentation: the first of a line, unless the block that it opens ends in the
// same line.
std::string LayoutWord(std::string_view trimmedLine) {
    std::string first = ToLowerCopy(trimmedLine.substr(0, trimmedLine.find_first_of(" \t,*")));
    const BlockFamilyInfo opened = CAOSSyntax::BlockFamily(first);
    if (opened.role != BlockRole::Opener) return first;
    int depth = 0;
    for (StatementHeads tokens(trimmedLine); tokens.Next();) {
        const BlockFamilyInfo block = CAOSSyntax::BlockFamily(tokens.Word());
        if (block.family != opened.family) continue;
        depth += (block.role == BlockRole::Opener) - (block.role == BlockRole::Closer);
    }
    return depth > 0 ? first : std::string();
}

std::string LayoutWord(wxStyledTextCtrl& control, int line) {
    return LayoutWord(TrimmedLine(control, line));
}

// Comments that keep their place say nothing about the lines around them.
bool IsLooseComment(std::string_view trimmedLine) {
    return trimmedLine.starts_with('*') && !CurrentPreferences().indentComments;
}

// Which lines of a text are laid out. Those that begin inside a literal belong to it. Indenting keeps the
// numbers of the lines.
class LaidOutLines {
public:
    explicit LaidOutLines(wxStyledTextCtrl& control)
        : control(control), inLiteral(FindLinesInLiterals(GetCodeBytes(control))) {}

    bool BeginsInLiteral(int line) const {
        const auto index = static_cast<std::size_t>(line);
        return index < inLiteral.size() && inLiteral[index];
    }
    bool Contain(int line) const {
        const std::string text = TrimmedLine(control, line);
        return !text.empty() && !IsLooseComment(text) && !BeginsInLiteral(line);
    }
    // The nearest one above; -1 without one.
    int Above(int line) const {
        do {
            --line;
        } while (line >= 0 && !Contain(line));
        return line;
    }

private:
    wxStyledTextCtrl& control;
    const std::vector<bool> inLiteral;
};

// How far the lines of a block stand in below the given line; -1 for the line above the first.
int IndentationBelow(wxStyledTextCtrl& control, const CAOSSyntax& syntax, int line) {
    if (line < 0) return 0;
    const std::string word = LayoutWord(control, line);
    const bool opensBlock = syntax.IsBlockOpener(word) || syntax.IsBlockMiddle(word);
    return control.GetLineIndentation(line) + (opensBlock ? control.GetIndent() : 0);
}

// Whether a line in a block of that indentation continues or ends this block. Creatures 2 lets a "retn" stand
// inside a "doif".
bool StandsOut(wxStyledTextCtrl& control, const LaidOutLines& lines, const CAOSSyntax& syntax, int line,
               int indentation, const std::string& word) {
    if (!syntax.IsBlockMiddle(word) && !syntax.IsBlockCloser(word)) return false;
    do {
        line = lines.Above(line);
    } while (line >= 0 && control.GetLineIndentation(line) >= indentation);
    if (line < 0) return true;
    const std::string around = CAOSSyntax::BlockFamily(LayoutWord(control, line)).family;
    return around.empty() || around == CAOSSyntax::BlockFamily(word).family;
}

// Changes indentations as one undo step. The caret keeps its place in the text of its line.
template <class Edit>
void Reindent(wxStyledTextCtrl& control, const Edit& edit) {
    const int line = control.GetCurrentLine();
    const int indentation = control.GetLineIndentation(line);
    const int column = std::max(0, control.GetCurrentPos() - control.GetLineIndentPosition(line));
    const UndoStep step(control);
    edit();
    if (control.GetLineIndentation(line) == indentation) return;
    const int caret = control.GetLineIndentPosition(line) + column;
    SelectBetween(control, caret, caret);
}

void SetIndentation(wxStyledTextCtrl& control, int line, int columns) {
    if (control.GetLineIndentation(line) != columns) control.SetLineIndentation(line, columns);
}

// Of the same script; -1 without one.
int FindOpeningLine(wxStyledTextCtrl& control, const LaidOutLines& lines, int closingLine,
                    const std::string& family) {
    int depth = 1;
    for (int line = lines.Above(closingLine); line >= 0; line = lines.Above(line)) {
        const std::string word = LayoutWord(control, line);
        const BlockFamilyInfo block = CAOSSyntax::BlockFamily(word);
        if (block.family != family) {
            if (IsScriptHeader(word) || word == "endm") return -1;
            continue;
        }
        depth += (block.role == BlockRole::Closer) - (block.role == BlockRole::Opener);
        if (depth == 0) return line;
    }
    return -1;
}

bool ClosesBlock(std::string_view word) {
    return CAOSSyntax::BlockFamily(word).role == BlockRole::Closer;
}

bool ChangesBlanksOnly(const wxStyledTextEvent& change) {
    return change.GetText().find_first_not_of(" \t\r\n") == wxString::npos;
}

bool ChangesIndentationOnly(wxStyledTextCtrl& control, const wxStyledTextEvent& change) {
    const int line = control.LineFromPosition(change.GetPosition());
    return change.GetPosition() <= control.GetLineIndentPosition(line) &&
           change.GetText().find_first_not_of(" \t") == wxString::npos;
}

// Whether each line that is left was there before, as it is.
bool ChangesWholeLines(wxStyledTextCtrl& control, const wxStyledTextEvent& change) {
    const std::string text = change.GetText().utf8_string();
    const std::size_t firstEnd = text.find_first_of("\r\n");
    if (firstEnd == text.npos || ChangesBlanksOnly(change)) return false;
    const int start = change.GetPosition();
    const bool isNew = change.GetModificationType() & wxSTC_MOD_INSERTTEXT;
    const int end = start + (isNew ? change.GetLength() : 0);
    const int lineStart = control.PositionFromLine(control.LineFromPosition(start));
    const int lineEnd = control.GetLineEndPosition(control.LineFromPosition(end));
    return text.substr(text.find_last_of("\r\n") + 1) == GetCodeBytes(control, lineStart, start) ||
           text.substr(0, firstEnd) == GetCodeBytes(control, end, lineEnd);
}

// Whether the change has written a part of the word that begins a line, or taken one away.
bool ChangesFirstWord(wxStyledTextCtrl& control, int line, const wxStyledTextEvent& change) {
    const int start = control.GetLineIndentPosition(line);
    const int end = control.WordEndPosition(start, true);
    const int from = change.GetPosition();
    if (change.GetModificationType() & wxSTC_MOD_INSERTTEXT)
        return from < end && from + change.GetLength() > start;
    const auto wasBlank = [](wxUniChar c) { return wxString(" \t\r\n").Contains(c); };
    const wxString removed = change.GetText();
    if (removed.empty()) return false; // bytes that are no text
    if (from == start) return !wasBlank(removed.Last());
    return start < from && (from < end || (from == end && !wasBlank(removed[0])));
}

void ConvertLineStarts(wxStyledTextCtrl& control) {
    const std::vector<IndentationChange> changes =
        FindIndentationChanges(GetCodeBytes(control), {control.GetTabWidth(), control.GetUseTabs()});
    const UndoStep step(control);
    for (auto change = changes.rbegin(); change != changes.rend(); ++change) {
        const int start = static_cast<int>(change->start);
        control.SetTargetRange(start, start + static_cast<int>(change->length));
        control.ReplaceTarget(change->whiteSpace);
    }
}

} // namespace

// Line breaks and blanks are no typing in the line that they follow, and neither are whole lines.
void CaosEditorPanel::NoteTyping(const wxStyledTextEvent& change) {
    if (plainTextMode || !CurrentPreferences().autoIndentWhileTyping) return;
    const int line = control->LineFromPosition(change.GetPosition());
    const bool isHistory = change.GetModificationType() & (wxSTC_PERFORMED_UNDO | wxSTC_PERFORMED_REDO);
    const bool isInTypedLine = line == typedLine;
    if (isHistory || ChangesIndentationOnly(*control, change) ||
        (!isInTypedLine && ChangesBlanksOnly(change)) || ChangesWholeLines(*control, change)) {
        ForgetTypedLine(); // the user's own choice stays
        return;
    }
    typedLine = line;
    const bool isClosingWordNew =
        ClosesBlock(LayoutWord(*control, line)) && ChangesFirstWord(*control, line, change);
    closingWordTyped = isClosingWordNew || (isInTypedLine && closingWordTyped);
    indentTimer.StartOnce(indentPause);
}

void CaosEditorPanel::ForgetTypedLine() {
    indentTimer.Stop();
    typedLine = -1;
    closingWordTyped = false;
}

void CaosEditorPanel::OnCharAdded(wxStyledTextEvent& event) {
    if (plainTextMode || event.GetKey() != '\n') return;
    const int newLine = control->GetCurrentLine();
    if (newLine <= 0) return;

    const int lastLine = newLine - 1;
    if (!control->GetFoldExpanded(lastLine)) control->FoldLine(lastLine, wxSTC_FOLDACTION_EXPAND);
    const LaidOutLines lines(*control);
    if (lines.BeginsInLiteral(newLine)) return; // blanks would belong to the text
    const UndoStep step(*control);
    const std::string lastText = TrimmedLine(*control, lastLine);
    const bool wasText = lines.BeginsInLiteral(lastLine);
    const std::string word = wasText ? std::string() : LayoutWord(lastText);
    const CAOSSyntax& syntax = GetSyntax();
    const int lastIndentation = control->GetLineIndentation(lastLine);
    const bool wasTyped = typedLine == lastLine;
    const bool endsBlock = wasTyped && closingWordTyped && ClosesBlock(word);
    ForgetTypedLine();
    if (wasTyped && IsScriptHeader(word)) control->SetLineIndentation(lastLine, 0);
    if (!(endsBlock && ReindentClosedBlock(lastLine)) &&
        StandsOut(*control, lines, syntax, lastLine, lastIndentation, word)) {
        // A closing word that already stands out stays where it is.
        const int above = lines.Above(lastLine);
        if (above < 0 || control->GetLineIndentation(above) <= lastIndentation)
            control->SetLineIndentation(lastLine, std::max(0, lastIndentation - control->GetIndent()));
    }
    const int above = wasText || IsLooseComment(lastText) ? lines.Above(lastLine) : lastLine;
    int indentation = IndentationBelow(*control, syntax, above);
    // Text that moves down from within its indentation keeps its column.
    if (lastText.empty()) indentation += control->GetLineIndentation(newLine);
    control->SetLineIndentation(newLine, indentation);
    control->GotoPos(control->GetLineIndentPosition(newLine));
}

void CaosEditorPanel::OnKeyDown(wxKeyEvent& event) {
    const int key = PlainKey(event.GetKeyCode());
    const bool mayCopyNext = key == WXK_CONTROL && !hoverHelp.GetMarkedText().empty();
    if (!mayCopyNext) hoverHelp.Close();
    const bool isModifier = key == WXK_SHIFT || key == WXK_CONTROL || key == WXK_ALT;
    if (!isModifier) FinishClosedBlock();
    const int modifiers = event.GetModifiers() & (wxMOD_CONTROL | wxMOD_SHIFT | wxMOD_ALT);
    if (control->AutoCompActive())
        event.Skip(); // the list wants Tab, Enter and the arrows
    else if ((key == WXK_INSERT && modifiers == wxMOD_SHIFT) || (key == 'V' && modifiers == wxMOD_CONTROL))
        Paste();
    else if ((key == WXK_DELETE && modifiers == wxMOD_SHIFT) || (key == 'X' && modifiers == wxMOD_CONTROL))
        Cut();
    else if (key == WXK_TAB && !(modifiers & ~wxMOD_SHIFT))
        OnTab(event.ShiftDown());
    else if (key == 'M' && modifiers == wxMOD_CONTROL)
        ToggleFoldAtCaret();
    else
        event.Skip();
}

void CaosEditorPanel::OnTab(bool backwards) {
    if (!backwards && !plainTextMode && CurrentPreferences().tabCompletion &&
        CompleteCaosCommand(control, &GetSyntax(), {}, false))
        return;

    const bool isInOneLine = control->LineFromPosition(control->GetSelectionStart()) ==
                             control->LineFromPosition(control->GetSelectionEnd());
    if (backwards || !isInOneLine) return IndentSelectedLines(backwards);
    control->ReplaceSelection(control->GetUseTabs() ? wxString('\t') : wxString(' ', control->GetTabWidth()));
    ForgetTypedLine();
}

void CaosEditorPanel::IndentSelectedLines(bool backwards) {
    const wxWindowUpdateLocker freeze(control);
    const UndoStep step(*control);
    const int change = backwards ? -control->GetTabWidth() : control->GetTabWidth();
    const auto [first, last] = GetSelectedLines(*control);
    const LaidOutLines lines(*control);
    // Texts over several lines change only where no code is selected beside them.
    const bool changesTexts =
        plainTextMode || std::ranges::all_of(std::views::iota(first, last + 1),
                                             [&](int line) { return lines.BeginsInLiteral(line); });
    const bool isCaretAtEnd = control->GetCurrentPos() == control->GetSelectionEnd();
    for (int line = first; line <= last; ++line)
        if (changesTexts || !lines.BeginsInLiteral(line))
            control->SetLineIndentation(line, std::max(0, control->GetLineIndentation(line) + change));
    if (first == last) return control->ChooseCaretX();
    // An end that came to the start of its line would leave that line behind.
    const int start = control->PositionFromLine(first);
    const int end = control->PositionFromLine(last + 1);
    SelectBetween(*control, isCaretAtEnd ? start : end, isCaretAtEnd ? end : start);
}

void CaosEditorPanel::OnIndentTimer(wxTimerEvent&) {
    // A line that moves under an open list would take the chosen word at the wrong place.
    if (control->AutoCompActive())
        indentTimer.StartOnce();
    else
        AutoIndentLine();
}

void CaosEditorPanel::FinishTyping() {
    if (!indentTimer.IsRunning()) return;
    indentTimer.Stop();
    control->AutoCompCancel();
    AutoIndentLine();
}

// What the user writes into a block belongs at the indentation of its lines, not at that of a closing word
// that still waits for the pause.
void CaosEditorPanel::FinishClosedBlock() {
    const bool hasLeft = control->GetCurrentLine() != typedLine && control->GetSelectionEmpty();
    if (closingWordTyped && hasLeft) FinishTyping();
}

void CaosEditorPanel::AutoIndentLine() {
    const int line = typedLine;
    const bool endsBlock = closingWordTyped;
    ForgetTypedLine();
    if (!CurrentPreferences().autoIndentWhileTyping || !IsDescendant(FindFocus())) return;
    if (plainTextMode || line < 0 || line >= control->GetLineCount() || !control->GetSelectionEmpty()) return;
    if (control->GetSelections() > 1) return; // the user goes on typing in a column
    const LaidOutLines lines(*control);
    if (!lines.Contain(line) || control->GetIndent() <= 0) return;
    const std::string word = LayoutWord(*control, line);
    if (ClosesBlock(word) && (!endsBlock || ReindentClosedBlock(line))) return;

    const CAOSSyntax& syntax = GetSyntax();
    int target = IndentationBelow(*control, syntax, lines.Above(line));
    if (StandsOut(*control, lines, syntax, line, target, word))
        target = std::max(0, target - control->GetIndent());
    if (IsScriptHeader(word)) target = 0;
    if (control->GetLineIndentation(line) == target) return;
    const BlockFamilyInfo block = CAOSSyntax::BlockFamily(word);
    const bool goesOnWithBlock =
        block.role == BlockRole::Middle && FindOpeningLine(*control, lines, line, block.family) >= 0;
    if (goesOnWithBlock || !CAOSFormatter::IsNotes(GetCodeText(*control), syntax))
        Reindent(*control, [&] { control->SetLineIndentation(line, target); });
}

bool CaosEditorPanel::ReindentClosedBlock(int closingLine) {
    const BlockFamilyInfo closed = CAOSSyntax::BlockFamily(LayoutWord(*control, closingLine));
    const LaidOutLines lines(*control);
    const int openingLine = FindOpeningLine(*control, lines, closingLine, closed.family);
    if (openingLine < 0) return false;

    // A sentence may begin with "endi", too, and the block above it be no code.
    const bool keepsOthers = CAOSFormatter::IsNotes(GetCodeText(*control), GetSyntax());
    const int base = control->GetLineIndentation(openingLine);
    Reindent(*control, [&] {
        std::vector<std::string> blocks{closed.family}; // open ones, the innermost last
        for (int line = openingLine + 1; line <= closingLine; ++line) {
            if (!lines.Contain(line)) continue;
            const BlockFamilyInfo block = CAOSSyntax::BlockFamily(LayoutWord(*control, line));
            const bool isInnermost = !blocks.empty() && block.family == blocks.back();
            const bool standsOut =
                isInnermost && (block.role == BlockRole::Middle || block.role == BlockRole::Closer);
            const bool endsScript = line == closingLine && closed.family == "scrp";
            const int level = endsScript ? 0 : static_cast<int>(blocks.size()) - standsOut;
            if (line == closingLine || !keepsOthers)
                SetIndentation(*control, line, base + level * control->GetIndent());
            if (isInnermost && block.role == BlockRole::Closer) blocks.pop_back();
            if (block.role == BlockRole::Opener) blocks.push_back(block.family);
        }
    });
    return true;
}

void CaosEditorPanel::ConvertIndentation() {
    if (plainTextMode) return;
    const bool wasModified = IsModified();
    ConvertLineStarts(*control);
    if (!wasModified) SetModified(false); // it says the same as before
}
