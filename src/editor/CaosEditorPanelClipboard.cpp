/*
 * Carries out the editing commands: cut, copy, paste, reformat, undo and redo, and the copies as a
 * single line or as HTML. Pasting several lines can lead on to reformatting the whole document.
 * That works out the complete new text first, then replaces only the part that differs and carries
 * caret, selection and folds over. Undo and redo compare the text before and after the step to put
 * folds and caret right. The copies read the text and leave it unchanged.
 */
#include "editor/CaosEditorPanel.h"

#include <cstdlib>

#include <wx/msgdlg.h>
#include <wx/stc/stc.h>
#include <wx/wupdlock.h>

#include "app/CreaturesText.h"
#include "app/Preferences.h"
#include "caos/CAOSFormatter.h"
#include "caos/CodeHtmlExport.h"
#include "caos/CosScripts.h"
#include "caos/LiteralLines.h"
#include "caos/ScriptLayout.h"
#include "caos/TokenEnds.h"
#include "editor/TextReplacement.h"
#include "window/Clipboard.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"
#include "window/TurnToGame.h"

namespace {

// Blanks and tabs at the end don't count: "endm\n  " ends with an empty line, "endm" doesn't. A
// text that is empty or holds only blanks gives false.
bool EndsWithEmptyLine(const wxString& text) {
    const std::size_t last = text.find_last_not_of(" \t");
    return last != wxString::npos && text[last] == '\n';
}

// A line that was copied with its line end is still one.
bool HasSeveralLines(wxString text) {
    return text.Trim(false).Trim().find_first_of("\r\n") != wxString::npos;
}

// A new event script of a COB holds a mere "endm". A whole script brings its own, other lines go above it,
// wherever the user has clicked.
void MakeRoomAtLoneEndm(const wxString& pasted, wxStyledTextCtrl& control) {
    if (GetCodeText(control).Trim(false).Trim() != "endm") return;
    if (FindEndm(pasted.utf8_string()) != std::string::npos) return control.SelectAll();
    // A selection is left alone, as the paste is to replace it.
    if (control.GetSelectionEmpty()) control.GotoPos(0);
}

// By a step through the history, which leaves the caret behind what it has brought back. None, but still
// their place, when the step has replaced whole lines by others.
CaosEditorPanel::LineSpan FindLinesThatCameBack(wxStyledTextCtrl& control, const std::string& before,
                                                const std::string& after) {
    const int caret = control.GetCurrentPos();
    const int caretLine = control.GetCurrentLine();
    const TextDifference change = FindDifferenceUpTo(static_cast<std::size_t>(caret), before, after);
    const std::size_t lineEnd = before.find('\n', change.start);
    // The replaced part of the old text held a line end, so the span is empty: first equals end.
    // When no line end is found, npos is larger than oldEnd and the test fails.
    if (lineEnd < change.oldEnd) return {caretLine, caretLine};
    const bool endsInLine = caret > control.PositionFromLine(caretLine);
    return {control.LineFromPosition(static_cast<int>(change.start)), caretLine + endsInLine};
}

// Between commands a comma says nothing. A web page loses its own where nobody looks.
bool MayTearSentences(IAppFrame& frame, const wxString& title) {
    const wxString question = wxString::Format(
        "'%s' also holds sentences. They would lose their commas and be torn apart. Reformat it anyway?",
        title);
    // "No" is the default button, and any answer but "Yes" keeps the text as it is.
    return wxMessageBox(question, "Reformat", wxYES_NO | wxNO_DEFAULT | wxICON_WARNING,
                        frame.GetFrameWindow()) == wxYES;
}

} // namespace

void CaosEditorPanel::Cut() {
    control->Cut();
    control->EnsureCaretVisible(); // the view has moved on by the hidden lines, too
}

void CaosEditorPanel::Copy() {
    // Text marked in the hover help goes before the selection in the script.
    const wxString explanation = hoverHelp.GetMarkedText();
    if (explanation.empty()) return control->Copy();
    CopyToClipboard(explanation);
    hoverHelp.Close();
}

void CaosEditorPanel::Paste() {
    if (!control->CanPaste()) return;
    FinishClosedBlock();
    const bool mayReformat =
        !plainTextMode && CurrentPreferences().reformatOnPaste && !ClipboardHoldsColumn();
    const wxString text = ReadClipboardText();
    std::string bytes;
    // A text that can't be encoded is not noted in the versions, but it is pasted all the same.
    if (EncodeCreaturesText(ReplaceUnsupportedChars(text), bytes)) versions.ScriptsPasted(bytes);
    // Lasts until the method returns, so that making room, inserting and reformatting form one
    // step, including the inner step of ReplaceTextKeepingCaret.
    const UndoStep step(*control);
    MakeRoomAtLoneEndm(text, *control);
    if (!mayReformat || !HasSeveralLines(text)) {
        control->Paste();
        if (!mayReformat) ForgetTypedLine(); // it stays as it was copied
        return;
    }
    // ReplaceSelection inserts its text as it is, so the line ends have to be matched beforehand.
    control->ReplaceSelection(WithLineEndsOf(*control, text));
    // Checked here because ReformatDocument would answer an open literal with an error message. A
    // paste that leaves one open just stays as inserted.
    const bool hasOpenLiteral = HasOpenLiteral(GetCodeBytes(*control));
    if (!hasOpenLiteral && CAOSFormatter::IsScript(GetCodeText(*control), GetSyntax())) ReformatDocument();
    ForgetTypedLine(); // one undo takes all of it back
}

void CaosEditorPanel::ReformatDocument() {
    if (plainTextMode) return;
    const std::size_t openLiteral = FindOpenLiteral(GetCodeBytes(*control));
    if (openLiteral != std::string::npos) return RefuseToReformat(static_cast<int>(openLiteral));
    const Preferences& preferences = CurrentPreferences();
    const wxString text = GetCodeText(*control);
    wxString reformatted = CAOSFormatter::Reformat(text, GetSyntax(), preferences.tabWidth,
                                                   preferences.preserveNewlinesOnReformat,
                                                   preferences.indentComments, preferences.indentUseTabs);
    // Else what is typed or pasted there next would join the last word.
    if (EndsWithEmptyLine(text) && !EndsWithEmptyLine(reformatted)) reformatted += '\n';
    // Asks only when commas would get lost, say 9 are left of 12, and the text reads as notes. A
    // "No" leaves the document untouched.
    if (reformatted.Freq(',') < text.Freq(',') && CAOSFormatter::IsNotes(text, GetSyntax()) &&
        !MayTearSentences(*frame, title))
        return;
    // Comes before the comparison, so that a document with CRLF isn't replaced merely because of
    // its line ends.
    if (control->GetEOLMode() == wxSTC_EOL_CRLF) reformatted = ToCrLfLineEndings(reformatted);
    if (reformatted != text) ReplaceTextKeepingCaret(reformatted.utf8_string());
}

void CaosEditorPanel::RefuseToReformat(int openLiteral) {
    const int line = control->LineFromPosition(openLiteral) + 1;
    frame->AppendErrorAtLine(wxString::Format("Line %d: Not reformatted, as this '%c' is never closed.", line,
                                              control->GetCharAt(openLiteral)),
                             documentId, line);
    frame->ShowErrorOutput();
}

void CaosEditorPanel::ReplaceTextKeepingCaret(const std::string& newText) {
    const std::string oldText = GetCodeBytes(*control);
    // Positions of the control are looked up in this copy, so its bytes must stand where they
    // stand in the old text.
    const std::string oldCode = WithPlainBlanks(oldText);
    const auto mapped = [&](int position) {
        return static_cast<int>(
            MapPositionToReformattedText(oldCode, newText, static_cast<std::size_t>(position)));
    };
    // Both ends are mapped before the edit, while the control's positions still refer to the old
    // text.
    const int caret = mapped(control->GetCurrentPos());
    const int anchor = control->GetSelectionEmpty() ? caret : mapped(control->GetAnchor());
    EditPreservingView([&] {
        const std::set<FoldKey> folds = CaptureFoldState();
        const TextDifference difference = FindDifference(oldText, newText);
        const UndoStep step(*control);
        // Start and ends are byte offsets, as are the control's positions. With start 10, oldEnd
        // 25 and newEnd 18, the 15 bytes from 10 on give way to 8 new ones.
        control->SetTargetRange(static_cast<int>(difference.start), static_cast<int>(difference.oldEnd));
        control->ReplaceTargetRaw(newText.data() + difference.start,
                                  static_cast<int>(difference.newEnd - difference.start));
        // The fold structure has to fit the new text before the closed folds can be found in it
        // again.
        UpdateFolding(newText);
        RestoreFoldState(folds);
        SelectBetween(*control, anchor, caret);
    });
    // A caret line hidden in a fold stays hidden, and the view is not moved for it.
    if (control->GetLineVisible(control->GetCurrentLine())) control->EnsureCaretVisible();
}

void CaosEditorPanel::Undo() {
    StepThroughHistory([this] { control->Undo(); });
}

void CaosEditorPanel::Redo() {
    StepThroughHistory([this] { control->Redo(); });
}

// Caret, view, folds and text are all read before the step, as they can't be had afterwards. The
// folds are rebuilt only if some were closed and the text has changed. The caret is moved only if
// the step changed the layout; otherwise it stays where the control has put it.
void CaosEditorPanel::StepThroughHistory(const std::function<void()>& step) {
    const std::string before = GetCodeBytes(*control);
    const auto caret = static_cast<std::size_t>(control->GetCurrentPos());
    const int caretLine = control->GetCurrentLine();
    const int lineCount = control->GetLineCount();
    const ViewPlace view = CaptureView();
    const int firstLine = control->GetFirstVisibleLine();
    const std::set<FoldKey> folds = CaptureFoldState();
    const wxWindowUpdateLocker freeze(control);
    step();
    const std::string after = GetCodeBytes(*control);
    if (!folds.empty() && after != before) {
        // Lines that went and came back are open.
        UpdateFolding(after);
        RestoreFoldState(folds, FindLinesThatCameBack(*control, before, after));
        control->SetFirstVisibleLine(firstLine);
        control->EnsureVisible(control->GetCurrentLine());
        control->EnsureCaretVisible();
    }
    // A line break takes the caret along, also when the closing word before it was indented with it.
    const int newLines = control->GetLineCount() - lineCount;
    const bool isLineBreak = std::abs(newLines) == 1 && control->GetCurrentLine() - caretLine == newLines;
    if (isLineBreak || !IsReformatted(before, after)) return;
    const auto mapped = static_cast<int>(MapPositionToReformattedText(before, after, caret));
    SelectBetween(*control, mapped, mapped);
    RestoreView(view);
    if (view.caretLineShown) control->EnsureCaretVisible();
}

wxString CaosEditorPanel::GetSingleLineText() {
    const wxString selected = control->GetSelectedText();
    // Without a selection the whole document is taken.
    const wxString text = selected.empty() ? GetCodeText(*control) : selected;
    const wxString line = CAOSFormatter::JoinCodeLines(text, false);
    // Of several scripts, the first would lose its header and the last its end.
    const bool isOneScript = SplitCosScripts(line.utf8_string()).size() <= 1;
    return isOneScript ? CAOSFormatter::JoinCodeLines(text, true) : line;
}

void CaosEditorPanel::CopyAsSingleLine() {
    CopyToClipboard(GetSingleLineText());
}

void CaosEditorPanel::SendToCommandLine() {
    // A game would run nothing behind an "rscr".
    const wxString text = wxString::FromUTF8(WithoutSectionWord(GetSingleLineText().utf8_string()));
    // An empty text needs no game, so nobody is asked about one. If the game can't be settled,
    // nothing is sent.
    if (!text.empty()) {
        if (!frame->SettleGameOf(*this)) return;
        TurnToGameOf(*frame, *this);
    }
    frame->SendToCommandLine(text);
}

wxString CaosEditorPanel::GetSelectionHtml() {
    int start = control->GetSelectionStart();
    int end = control->GetSelectionEnd();
    if (start == end) {
        start = 0;
        end = control->GetLength();
    }
    if (start == end) return {};
    // The control styles text only as far as it has been needed for display. The rest up to the
    // end is styled now, or it would be exported without its colours.
    if (control->GetEndStyled() < end) control->Colourise(control->GetEndStyled(), end);
    return ExportCodeAsHtml(control, start, end);
}

void CaosEditorPanel::CopyAsHtml() {
    CopyToClipboard(GetSelectionHtml());
}

wxString CaosEditorPanel::GetHtmlDocument() {
    const wxString fragment = GetSelectionHtml();
    // An empty document gives an empty result, not a page without content.
    return fragment.empty() ? fragment : WrapHtmlDocument(fragment, title);
}
