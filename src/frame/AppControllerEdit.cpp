#include <algorithm>

#include <wx/frame.h>
#include <wx/msgdlg.h>
#include <wx/numdlg.h>
#include <wx/stc/stc.h>
#include <wx/wupdlock.h>

#include "editor/CaosEditorPanel.h"
#include "frame/AppController.h"
#include "preferences/CommandIds.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"

namespace {

// The find dialog and the text control give these options the same values.
constexpr int searchFlags = wxFR_WHOLEWORD | wxFR_MATCHCASE;
static_assert(searchFlags == (wxSTC_FIND_WHOLEWORD | wxSTC_FIND_MATCHCASE));

void RunTextCommand(int command, wxTextEntryBase& text) {
    switch (command) {
    case CommandId::EditCut:
        return text.Cut();
    case CommandId::EditCopy:
        return text.Copy();
    case CommandId::EditPaste:
        return text.Paste();
    case CommandId::EditSelectAll:
        return text.SelectAll();
    case CommandId::EditUndo:
        return text.Undo();
    case CommandId::EditRedo:
        return text.Redo();
    }
}

// Who searches with the dialog corrects the text there: closing the message gives the keyboard to its parent.
void ShowSearchResult(const wxString& text, const wxString& caption, wxFindReplaceDialog* dialog,
                      wxWindow* mainWindow) {
    const bool isInDialog = dialog && dialog->IsActive();
    wxMessageBox(text, caption, wxOK | wxICON_INFORMATION, isInDialog ? dialog : mainWindow);
}

bool SearchBetween(wxStyledTextCtrl& control, const wxString& text, int start, int end) {
    control.SetTargetRange(start, end);
    return control.SearchInTarget(text) >= 0;
}

void ChangeLine(wxStyledTextCtrl& control, int line, int command) {
    const int start = control.PositionFromLine(line);
    const int indent = control.GetLineIndentPosition(line);
    if (command == CommandId::EditBlockComment) {
        control.SetTargetRange(start, start); // inserting would end the selection
        control.ReplaceTarget("*");
    } else if (control.GetCharAt(indent) == '*') {
        control.DeleteRange(indent, 1);
    }
}

} // namespace

void AppController::EditFocusedText(int command) {
    const FocusedTextTarget target = GetFocusedTextTarget();
    if (target.textEntry) return RunTextCommand(command, *target.textEntry);
    if (target.otherEditor) return RunTextCommand(command, *target.otherEditor);

    CaosEditorPanel* editor = owner->GetActiveCaosEditor();
    if (!editor) return;
    if (command == CommandId::EditPaste) return editor->Paste();
    if (command == CommandId::EditUndo) return editor->Undo();
    if (command == CommandId::EditRedo) return editor->Redo();
    RunTextCommand(command, *editor->control);
}

void AppController::ChangeSelectedLines(int command) {
    CaosEditorPanel* editor = owner->GetActiveCaosEditor();
    if (!editor) return;
    if (command == CommandId::EditBlockIndent || command == CommandId::EditBlockOutdent)
        return editor->IndentSelectedLines(command == CommandId::EditBlockOutdent);
    wxStyledTextCtrl& control = *editor->control;
    const auto [first, last] = GetSelectedLines(control);
    const wxWindowUpdateLocker frozen(&control);
    const UndoStep step(control);
    for (int line = first; line <= last; ++line)
        ChangeLine(control, line, command);
}

void AppController::GoToLine() {
    CaosEditorPanel* editor = owner->GetActiveCaosEditor();
    if (!editor) return;
    wxStyledTextCtrl& control = *editor->control;
    const long line = wxGetNumberFromUser("Enter line number:", "Line:", "Go To Line", 1, 1,
                                          control.GetLineCount(), owner->GetFrameWindow());
    if (line <= 0) return;
    const int start = control.PositionFromLine(static_cast<int>(line) - 1);
    ShowRange(control, start, start);
}

void AppController::OpenFindDialog(bool replace) {
    if (findDialog) findDialog->Destroy();
    const CaosEditorPanel* editor = owner->GetActiveCaosEditor();
    findTargetId = editor ? editor->documentId : -1;
    findDialog = new wxFindReplaceDialog(owner->GetFrameWindow(), &findData, replace ? "Replace" : "Find",
                                         replace ? wxFR_REPLACEDIALOG : 0);
    findDialog->Show();
}

void AppController::FindAgain() {
    CaosEditorPanel* editor = owner->GetActiveCaosEditor();
    if (editor && !findData.GetFindString().empty())
        FindNext(*editor->control, findData.GetFindString(), findData.GetFlags() & searchFlags, true);
}

void AppController::FindNext(wxStyledTextCtrl& control, const wxString& text, int flags, bool forward) {
    const int caret = control.GetCurrentPos();
    const int length = control.GetLength();
    control.SetSearchFlags(flags);
    // The second search covers the whole text: the caret may stand within the only match.
    const bool found =
        forward ? SearchBetween(control, text, caret, length) || SearchBetween(control, text, 0, length)
                : SearchBetween(control, text, std::max(caret - 1, 0), 0) ||
                      SearchBetween(control, text, length, 0);
    if (!found) {
        ShowSearchResult(wxString::Format("'%s' not found.", text), "Find", findDialog,
                         owner->GetFrameWindow());
        return;
    }
    ShowRange(control, control.GetTargetStart(), control.GetTargetEnd());
}

CaosEditorPanel* AppController::FindDialogTarget() {
    for (int i = 0; i < owner->GetCaosEditorCount(); ++i) {
        CaosEditorPanel* editor = owner->GetCaosEditor(i);
        if (editor && editor->documentId == findTargetId) return editor;
    }
    CaosEditorPanel* editor = owner->GetActiveCaosEditor();
    findTargetId = editor ? editor->documentId : -1;
    return editor;
}

void AppController::OnFindDialogEvent(wxFindDialogEvent& event) {
    if (event.GetEventType() == wxEVT_FIND_CLOSE) {
        if (findDialog) findDialog->Destroy();
        findDialog = nullptr;
        findTargetId = -1;
        return;
    }
    const wxString& text = event.GetFindString();
    CaosEditorPanel* editor = text.empty() ? nullptr : FindDialogTarget();
    if (!editor) return;
    if (editor != owner->GetActiveCaosEditor()) owner->ActivateCaosChild(editor);

    wxStyledTextCtrl& control = *editor->control;
    const int flags = event.GetFlags() & searchFlags;
    if (event.GetEventType() == wxEVT_FIND_REPLACE_ALL)
        return ReplaceAll(control, text, event.GetReplaceString(), flags);
    if (event.GetEventType() == wxEVT_FIND_REPLACE &&
        control.GetSelectedText().IsSameAs(text, flags & wxFR_MATCHCASE))
        control.ReplaceSelection(event.GetReplaceString());
    FindNext(control, text, flags, event.GetFlags() & wxFR_DOWN);
}

void AppController::ReplaceAll(wxStyledTextCtrl& control, const wxString& text, const wxString& replacement,
                               int flags) {
    int count = 0;
    {
        const wxWindowUpdateLocker frozen(&control);
        const UndoStep step(control);
        control.SetSearchFlags(flags);
        for (int start = 0; SearchBetween(control, text, start, control.GetLength()); ++count) {
            control.ReplaceTarget(replacement);
            start = control.GetTargetEnd();
        }
    }
    ShowSearchResult(wxString::Format("Replaced %d occurrences.", count), "Replace All", findDialog,
                     owner->GetFrameWindow());
}
