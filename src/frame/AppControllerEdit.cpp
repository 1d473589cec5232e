/*
 * Runs edit commands on the text that has the focus, changes the selected lines of the active
 * script and jumps to a line. A focused field, the command line or another editor is served before
 * the active CAOS editor. The line commands and the jump go straight to the active CAOS editor and
 * do nothing without one.
 */
#include <wx/frame.h>
#include <wx/numdlg.h>
#include <wx/stc/stc.h>
#include <wx/wupdlock.h>

#include "app/CommandIds.h"
#include "commandline/CommandLinePanel.h"
#include "commandline/CommandLinePrompt.h"
#include "editor/CaosEditorPanel.h"
#include "frame/AppController.h"
#include "window/CodeText.h"
#include "window/IAppFrame.h"
#include "window/TextCommands.h"

namespace {

// Commenting puts the star at column 0, before the indent, so "  setv" becomes "*  setv". Every
// other command counts as uncommenting, which removes a star only if it is the first character
// after the indent; other lines stay as they are.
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
    if (target.numberField) return RunTextCommand(command, *target.numberField);
    if (target.commandLine) return target.commandLine->GetPrompt().RunEditCommand(command);
    if (target.otherEditor) return RunTextCommand(command, *target.otherEditor);

    // Reached only when GetFocusedTextTarget has named no other target.
    CaosEditorPanel* editor = frame->GetActiveCaosEditor();
    if (!editor) return;
    if (command == CommandId::EditCut) return editor->Cut();
    if (command == CommandId::EditCopy) return editor->Copy();
    if (command == CommandId::EditPaste) return editor->Paste();
    if (command == CommandId::EditUndo) return editor->Undo();
    if (command == CommandId::EditRedo) return editor->Redo();
    RunTextCommand(command, *editor->control);
}

void AppController::ChangeSelectedLines(int command) {
    CaosEditorPanel* editor = frame->GetActiveCaosEditor();
    if (!editor) return;
    if (command == CommandId::EditBlockIndent || command == CommandId::EditBlockOutdent)
        return editor->IndentSelectedLines(command == CommandId::EditBlockOutdent);
    wxStyledTextCtrl& control = *editor->control;
    const auto [first, last] = GetSelectedLines(control);
    // Painting stops until the function returns, so a long selection does not flicker line by
    // line.
    const wxWindowUpdateLocker frozen(&control);
    const UndoStep step(control);
    // Neither change adds or removes a line, so the numbers up to last stay valid during the loop.
    for (int line = first; line <= last; ++line)
        ChangeLine(control, line, command);
}

void AppController::GoToLine() {
    CaosEditorPanel* editor = frame->GetActiveCaosEditor();
    if (!editor) return;
    wxStyledTextCtrl& control = *editor->control;
    const long line = wxGetNumberFromUser("Enter line number:", "Line:", "Go To Line", 1, 1,
                                          control.GetLineCount(), frame->GetFrameWindow());
    if (line <= 0) return;
    const int start = control.PositionFromLine(static_cast<int>(line) - 1);
    ShowRange(control, start, start);
    FocusEditor(); // who asked from a pane goes on in the text
}
