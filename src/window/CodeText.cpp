#include "window/CodeText.h"

#include <algorithm>

#include <wx/stc/stc.h>
#include <wx/textbuf.h>

#include "window/PlainKey.h"

namespace {

// Behind a long line the view would stay shifted as long as the caret is in it. Who works in a line that has
// no room keeps the part that is shown.
void ShowLineStarts(wxStyledTextCtrl& control) {
    const int lineEnd = control.GetLineEndPosition(control.GetCurrentLine());
    const int width = control.PointFromPosition(lineEnd).x + control.GetXOffset();
    if (width < control.GetClientSize().x) control.SetXOffset(0);
}

// The view follows the caret no further than to its edge, which can hide the word that it stands before.
void ShowTextAhead(wxStyledTextCtrl& control) {
    constexpr int length = 10;
    const int caret = control.GetCurrentPos();
    const int lineEnd = control.GetLineEndPosition(control.GetCurrentLine());
    control.ScrollRange(std::min(caret + length, lineEnd), caret);
}

} // namespace

void OnSettledSize(wxStyledTextCtrl& control, std::function<void()> then) {
    control.Bind(wxEVT_SIZE, [&control, then, told = wxSize()](wxSizeEvent& event) mutable {
        if (event.GetEventObject() != &control) return event.Skip(); // the one from below
        control.CallAfter([&control, &told, then] {
            if (control.GetClientSize() == told) return;
            told = control.GetClientSize();
            wxSizeEvent resized(control.GetSize(), control.GetId());
            control.ProcessWindowEvent(resized);
            then();
        });
    });
}

UndoStep::UndoStep(wxStyledTextCtrl& control) : control(control) {
    control.BeginUndoAction();
}

UndoStep::~UndoStep() {
    control.EndUndoAction();
}

void SetUpCodeView(wxStyledTextCtrl& control) {
    control.SetScrollWidth(1);
    control.SetScrollWidthTracking(true); // the scroll range grows with the longest line shown
    control.SetXCaretPolicy(0, 0);        // as far back to the left as the caret allows
    OnSettledSize(control, [] {});
    // What is typed or pasted into a column replaces it in each line, as Delete takes it from each.
    control.SetAdditionalSelectionTyping(true);
    control.SetMultiPaste(wxSTC_MULTIPASTE_EACH);
    // When an undo takes text from the very end, the control leaves the rest of its line as it was coloured.
    control.Bind(wxEVT_STC_MODIFIED, [&control](wxStyledTextEvent& event) {
        event.Skip();
        const bool isRemoval = event.GetModificationType() & wxSTC_MOD_DELETETEXT;
        if (!isRemoval || event.GetPosition() != control.GetLength()) return;
        const int lastLine = control.PositionFromLine(control.GetLineCount() - 1);
        control.StartStyling(std::min(control.GetEndStyled(), lastLine));
    });
    // Undo takes back a line break with its indentation, and leaves what was typed before it.
    control.Bind(wxEVT_KEY_DOWN, [&control](wxKeyEvent& event) {
        const bool isEnter =
            PlainKey(event.GetKeyCode()) == WXK_RETURN && !(event.GetModifiers() & ~wxMOD_SHIFT);
        if (!isEnter || control.AutoCompActive()) return event.Skip(); // the list wants Enter
        const UndoStep step(control);
        control.NewLine();
    });
    control.Bind(wxEVT_KEY_DOWN, [&control](wxKeyEvent& event) {
        event.Skip();
        control.CallAfter([&control, line = control.GetCurrentLine(), offset = control.GetXOffset()] {
            if (control.GetCurrentLine() != line) ShowLineStarts(control);
            if (control.GetXOffset() != offset) ShowTextAhead(control);
        });
    });
    control.CmdKeyClear('T', wxSTC_KEYMOD_CTRL); // it swaps two lines, unseen among indented ones
    // Beside Delete and Home, pressed by chance: all that is typed from then on would eat the text behind it.
    control.CmdKeyClear(wxSTC_KEY_INSERT, wxSTC_KEYMOD_NORM);
}

std::string GetCodeBytes(wxStyledTextCtrl& control, int from, int to) {
    const wxCharBuffer bytes = control.GetTextRangeRaw(from, to);
    return std::string(bytes.data(), bytes.length());
}

std::string GetCodeBytes(wxStyledTextCtrl& control) {
    return GetCodeBytes(control, 0, control.GetLength());
}

std::string GetCodeLine(wxStyledTextCtrl& control, int line) {
    return GetCodeBytes(control, control.PositionFromLine(line), control.GetLineEndPosition(line));
}

wxString GetCodeText(wxStyledTextCtrl& control) {
    const std::string bytes = GetCodeBytes(control);
    return wxString::FromUTF8(bytes.data(), bytes.size());
}

void SetCodeText(wxStyledTextCtrl& control, const wxString& text) {
    const wxScopedCharBuffer bytes = text.utf8_str();
    const UndoStep step(control);
    control.ClearAll();
    control.AddTextRaw(bytes.data(), static_cast<int>(bytes.length()));
}

void SetFileText(wxStyledTextCtrl& control, const wxString& text) {
    SetCodeText(control, text);
    const bool endsWithCrLf = control.GetCharAt(control.GetLineEndPosition(0)) == '\r';
    control.SetEOLMode(endsWithCrLf ? wxSTC_EOL_CRLF : wxSTC_EOL_LF);
}

wxString WithLineEndsOf(const wxStyledTextCtrl& control, const wxString& text) {
    const bool endsWithCrLf = control.GetEOLMode() == wxSTC_EOL_CRLF;
    return wxTextBuffer::Translate(text, endsWithCrLf ? wxTextFileType_Dos : wxTextFileType_Unix);
}

void LoadFileText(wxStyledTextCtrl& control, const wxString& text) {
    SetFileText(control, text);
    control.EmptyUndoBuffer();
    control.SetSavePoint();
    control.GotoPos(0);
}

void ReloadFileText(wxStyledTextCtrl& control, const wxString& text) {
    const int caret = control.GetCurrentPos();
    const int firstLine = control.GetFirstVisibleLine();
    LoadFileText(control, text);
    control.GotoPos(caret);
    control.SetFirstVisibleLine(firstLine);
}

void LeaveByTabKey(wxStyledTextCtrl& control) {
    control.Bind(wxEVT_KEY_DOWN, [&control](wxKeyEvent& event) {
        const bool isTab = event.GetKeyCode() == WXK_TAB && !(event.GetModifiers() & ~wxMOD_SHIFT);
        if (!isTab) return event.Skip();
        control.Navigate(event.ShiftDown() ? wxNavigationKeyEvent::IsBackward
                                           : wxNavigationKeyEvent::IsForward);
    });
}

void MakeReadOnly(wxStyledTextCtrl& control) {
    control.SetReadOnly(true);
    LeaveByTabKey(control);
}

void MarkTextModified(wxStyledTextCtrl& control) {
    const int caret = control.GetCurrentPos();
    const int anchor = control.GetAnchor();
    const int firstLine = control.GetFirstVisibleLine();
    const int firstColumn = control.GetXOffset();
    // Whoever hears of a saved state deletes the text's recovery copy.
    const wxEventBlocker silent(&control, wxEVT_STC_SAVEPOINTREACHED);
    control.SetSavePoint(); // none of the steps that are redone leads to one now
    int steps = 1;
    for (; control.CanRedo(); ++steps) // an edit before them would delete them
        control.Redo();
    // A saved state that is undone and then written over is out of reach: no undo brings it back.
    control.InsertText(0, " ");
    control.SetSavePoint();
    control.Undo();
    control.AddUndoAction(0, 0);
    for (; steps > 0; --steps) // with this one, else the user's first undo would find only it
        control.Undo();
    SelectBetween(control, anchor, caret);
    control.SetFirstVisibleLine(firstLine);
    control.SetXOffset(firstColumn);
}

void SelectBetween(wxStyledTextCtrl& control, int anchor, int caret) {
    if (anchor == caret) {
        control.SetEmptySelection(caret);
    } else {
        control.SetCurrentPos(caret);
        control.SetAnchor(anchor);
    }
    control.ChooseCaretX(); // else Up and Down would go to the column from before
}

void CentreCaret(wxStyledTextCtrl& control) {
    const int row = control.VisibleFromDocLine(control.GetCurrentLine());
    control.SetFirstVisibleLine(row - control.LinesOnScreen() / 2);
}

void ShowRange(wxStyledTextCtrl& control, int start, int end) {
    const int line = control.LineFromPosition(end);
    control.EnsureVisible(line);
    const int row = control.VisibleFromDocLine(line) - control.GetFirstVisibleLine();
    const bool isInView = row >= 0 && row < control.LinesOnScreen();
    SelectBetween(control, start, end);
    if (!isInView) CentreCaret(control);
    control.EnsureCaretVisible();
    ShowLineStarts(control);
    ShowTextAhead(control);
}

std::pair<int, int> GetSelectedLines(wxStyledTextCtrl& control) {
    const int end = control.GetSelectionEnd();
    const int first = control.LineFromPosition(control.GetSelectionStart());
    const int last = control.LineFromPosition(end);
    return {first, last > first && end == control.PositionFromLine(last) ? last - 1 : last};
}

wxPoint PointBelowCaret(wxStyledTextCtrl& control) {
    const wxPoint below(0, control.TextHeight(control.GetCurrentLine()));
    return control.PointFromPosition(control.GetCurrentPos()) + below;
}
