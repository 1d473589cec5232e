/*
 * Runs the edit commands and the find and replace events through the main window and checks the
 * text, selection, messages and keyboard focus that result. Find events are built by hand and sent
 * to the frame, so a search works with or without an open dialog. Positions are byte offsets in
 * the control's UTF-8 text, so a letter outside ASCII takes more than one. Focus and activation
 * may arrive late, which is why tests about them settle or wait before they look. Where a message
 * box is expected, a ModalAnswers object is made beforehand to answer it.
 */
#include <clocale>

#include <gtest/gtest.h>

#include <wx/clipbrd.h>
#include <wx/fdrepdlg.h>
#include <wx/stc/stc.h>
#include <wx/uiaction.h>

#include "app/CommandIds.h"
#include "editor/CaosEditorPanel.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"

namespace {

class FrameEditCommands : public MainWindowTest {
protected:
    // The reference is good only as long as the document stays open.
    CaosEditorPanel& NewEditor(const wxString& text) {
        CaosEditorPanel* editor = frame->NewCaosScript("", true);
        editor->LoadText(text);
        Settle();
        return *editor;
    }

    // Sends what a wxWidgets find dialog would send. Without wxFR_DOWN the search goes upwards, so
    // flags of 0 mean upwards and in either case.
    void Find(wxEventType type, const wxString& text, int flags, const wxString& replacement = "") {
        wxFindDialogEvent event(type);
        event.SetFindString(text);
        event.SetReplaceString(replacement);
        event.SetFlags(flags);
        frame->ProcessWindowEvent(event);
    }

    // Gives "start-end"; two equal numbers mean a bare caret.
    static std::string Selection(const CaosEditorPanel& editor) {
        return std::to_string(editor.control->GetSelectionStart()) + "-" +
               std::to_string(editor.control->GetSelectionEnd());
    }
};

} // namespace

TEST_F(FrameEditCommands, ChangeTheSelectedLines) {
    struct Case {
        int command;
        const char* text;
        int from, to;
        const char* result;
    };
    // A selection that ends at the very start of a line leaves that line out: in the first case 9
    // is the start of "three". With no selection the caret's line is taken. Uncommenting removes
    // one star after the indent and none further on. Outdenting removes up to four spaces, so six
    // become two and two become none.
    const Case cases[] = {
        {CommandId::EditBlockComment, "one\n\ntwo\nthree", 1, 9, "*one\n*\n*two\nthree"},
        {CommandId::EditBlockComment, "one\ntwo", 5, 5, "one\n*two"},
        {CommandId::EditBlockUncomment, "  **one\ntwo *\n*three", 0, 17, "  *one\ntwo *\nthree"},
        {CommandId::EditBlockIndent, "one\n  two", 0, 9, "    one\n      two"},
        {CommandId::EditBlockOutdent, "      one\n  two", 0, 15, "  one\ntwo"},
    };
    CaosEditorPanel& editor = NewEditor("");
    for (const Case& test : cases) {
        editor.LoadText(test.text);
        editor.control->SetSelection(test.from, test.to);
        Choose(test.command);
        EXPECT_EQ(editor.control->GetText(), test.result);
        // A single undo must take back the command on all lines.
        Choose(CommandId::EditUndo);
        EXPECT_EQ(editor.control->GetText(), test.text);
    }

    editor.LoadText("one\ntwo\nthree");
    // From 0 to 8 covers the first two lines. Commenting must leave both selected, or the
    // uncommenting that follows would leave a star behind.
    editor.control->SetSelection(0, 8);
    Choose(CommandId::EditBlockComment);
    Choose(CommandId::EditBlockUncomment); // the same lines
    EXPECT_EQ(editor.control->GetText(), "one\ntwo\nthree");
}

TEST_F(FrameEditCommands, CloseTheCompletionList) {
    wxStyledTextCtrl& control = *NewEditor("").control;
    // The simulated Tab goes to whatever has the keyboard.
    control.SetFocus();
    for (const int command : {CommandId::EditUndo, CommandId::EditPaste, CommandId::EditReformat}) {
        // Set anew each round, since the commands may change the text. The caret then goes behind
        // "po", where Tab opens the list.
        control.SetText("po\nslow");
        control.GotoPos(2);
        wxUIActionSimulator().Char(WXK_TAB);
        Settle();
        // Without an open list the check after the command would prove nothing.
        ASSERT_TRUE(control.AutoCompActive());
        Choose(command);
        EXPECT_FALSE(control.AutoCompActive()) << command;
    }
}

TEST_F(FrameEditCommands, SearchesGoRoundTheText) {
    CaosEditorPanel& editor = NewEditor("setv va00 1\nSETV va01 2\nsetv_x\n");
    const auto next = [&](int flags) {
        Find(wxEVT_FIND_NEXT, "setv", flags);
        return Selection(editor);
    };
    EXPECT_EQ(next(wxFR_DOWN), "0-4");
    EXPECT_EQ(next(wxFR_DOWN), "12-16");
    EXPECT_EQ(next(wxFR_DOWN), "24-28");
    EXPECT_EQ(next(wxFR_DOWN), "0-4");
    // Upwards from the first match the search goes round to the last one.
    EXPECT_EQ(next(0), "24-28");
    EXPECT_EQ(next(0), "12-16");
    // Starts from 12-16. The underscore belongs to the word, so "setv_x" is no match and the
    // search goes round to the start.
    EXPECT_EQ(next(wxFR_DOWN | wxFR_MATCHCASE | wxFR_WHOLEWORD), "0-4");

    // The only match is found from within it, and a text that is not there changes nothing.
    editor.control->GotoPos(27);
    // Going round only as far as the caret at 27 would miss the match from 24 to 30, so the second
    // part of the search has to reach beyond the place where it began.
    Find(wxEVT_FIND, "setv_x", wxFR_DOWN);
    EXPECT_EQ(Selection(editor), "24-30");
    ModalAnswers answers{wxID_OK};
    Find(wxEVT_FIND, "targ", wxFR_DOWN);
    EXPECT_EQ(answers.messages, std::vector<wxString>{"'targ' not found."});
    EXPECT_EQ(Selection(editor), "24-30");
}

TEST_F(FrameEditCommands, SearchesTakeEveryLetterInEitherCase) {
    std::setlocale(LC_CTYPE, "C.UTF-8"); // as the program does
    CaosEditorPanel& editor = NewEditor(wxString::FromUTF8("* Schöne Übung\r\n* ÜBUNGEN\r\n* und übung\r\n"));
    const wxString word = wxString::FromUTF8("übung");
    const auto next = [&](int flags) {
        Find(wxEVT_FIND_NEXT, word, flags);
        return Selection(editor);
    };
    // The umlauts take two bytes each: "Übung" starts at 10 because of the one in "Schöne", and
    // its five letters end at 16.
    EXPECT_EQ(next(wxFR_DOWN), "10-16");
    EXPECT_EQ(next(wxFR_DOWN), "20-26");
    EXPECT_EQ(next(wxFR_DOWN), "36-42");
    EXPECT_EQ(next(0), "20-26");
    // Upwards from 20-26. As a whole word "ÜBUNGEN" would not count in any case, and the next
    // match above is at 10.
    EXPECT_EQ(next(wxFR_WHOLEWORD), "10-16");
    EXPECT_EQ(next(wxFR_DOWN | wxFR_MATCHCASE), "36-42");

    ModalAnswers answers{wxID_OK};
    Find(wxEVT_FIND_REPLACE_ALL, word, wxFR_WHOLEWORD, "x");
    EXPECT_EQ(editor.control->GetText(), wxString::FromUTF8("* Schöne x\r\n* ÜBUNGEN\r\n* und x\r\n"));

    // 3000 letters of two bytes put the word at 6000, with as much text behind it for the search
    // upwards.
    const wxString gap(wxUniChar(0xe4), 3000);
    editor.LoadText(gap + wxString::FromUTF8("Übung") + gap);
    EXPECT_EQ(next(wxFR_DOWN), "6000-6006");
    editor.control->GotoPos(editor.control->GetLength());
    EXPECT_EQ(next(0), "6000-6006");
    // The locale belongs to the whole process, so it is put back for the tests that follow.
    std::setlocale(LC_CTYPE, "C");
}

TEST_F(FrameEditCommands, ReplaceOneByOneOrAll) {
    CaosEditorPanel& editor = NewEditor("va00 VA00 va000 va00");
    // Nothing is selected yet, so the first Replace only selects the match. The second changes it
    // and moves on to the next.
    Find(wxEVT_FIND_REPLACE, "va00", wxFR_DOWN | wxFR_MATCHCASE, "ov00");
    EXPECT_EQ(editor.control->GetText(), "va00 VA00 va000 va00");
    Find(wxEVT_FIND_REPLACE, "va00", wxFR_DOWN | wxFR_MATCHCASE, "ov00");
    EXPECT_EQ(editor.control->GetText(), "ov00 VA00 va000 va00");
    // Matching case passes over "VA00", but without whole words the start of "va000" counts, hence
    // 10-14.
    EXPECT_EQ(Selection(editor), "10-14");

    ModalAnswers answers{wxID_OK, wxID_OK};
    // The replacement contains the search text. Only the two words that were there before may be
    // replaced, not the new ones.
    Find(wxEVT_FIND_REPLACE_ALL, "va00", wxFR_WHOLEWORD, "va00 va00");
    EXPECT_EQ(editor.control->GetText(), "ov00 va00 va00 va000 va00 va00");
    Find(wxEVT_FIND_REPLACE_ALL, "none", 0, "x");
    EXPECT_EQ(answers.messages,
              (std::vector<wxString>{"Replaced 2 occurrences.", "Replaced 0 occurrences."}));
    // One undo takes back the whole Replace All but not the single Replace before it. The search
    // that replaced nothing leaves no step of its own.
    Choose(CommandId::EditUndo);
    EXPECT_EQ(editor.control->GetText(), "ov00 VA00 va000 va00");
}

TEST_F(FrameEditCommands, SeveralLinesAreFoundAndReplacedWhateverTheirLineEnds) {
    const wxString text = "endm\r\ninst\r\nslow\r\n";
    CaosEditorPanel& editor = NewEditor(text);
    Find(wxEVT_FIND, "inst\nslow", wxFR_DOWN);
    // The typed text has nine characters, the match ten bytes, because its line end is a carriage
    // return and a line feed.
    EXPECT_EQ(Selection(editor), "6-16");
    // The line ends of the replacement are turned into those of the document as well.
    Find(wxEVT_FIND_REPLACE, "inst\nslow", wxFR_DOWN, "slow\ninst\nslow");
    EXPECT_EQ(editor.control->GetText(), "endm\r\nslow\r\ninst\r\nslow\r\n");
    ModalAnswers answers{wxID_OK};
    Find(wxEVT_FIND_REPLACE_ALL, "slow\ninst", 0, "inst");
    EXPECT_EQ(editor.control->GetText(), text);
}

// "va001" begins with "va00", so an upward search that started behind the new text would find it
// again and never reach the earlier words. Of the four presses the first only selects, and the
// other three replace.
TEST_F(FrameEditCommands, ReplacingUpwardsPassesOverTheNewText) {
    CaosEditorPanel& editor = NewEditor("va00 va00 va00");
    editor.control->GotoPos(editor.control->GetLength());
    for (int i = 0; i < 4; ++i)
        Find(wxEVT_FIND_REPLACE, "va00", wxFR_MATCHCASE, "va001");
    EXPECT_EQ(editor.control->GetText(), "va001 va001 va001");
}

TEST_F(FrameEditCommands, TheFindDialogStaysWithItsDocument) {
    CaosEditorPanel& first = NewEditor("inst inst");
    Choose(CommandId::EditFind);
    CaosEditorPanel& second = NewEditor("inst inst");
    // The second script is in front by now, yet the search goes to the one the dialog was opened
    // for and brings it forward.
    Find(wxEVT_FIND, "inst", wxFR_DOWN);
    EXPECT_EQ(frame->GetActiveCaosEditor(), &first);
    EXPECT_EQ(Selection(first), "0-4");
    EXPECT_EQ(Selection(second), "0-0");

    // Else the next Enter would replace the match.
    auto* dialog = dynamic_cast<wxTopLevelWindow*>(wxWindow::FindWindowByLabel("Find", frame));
    ASSERT_TRUE(dialog);
    Settle();
    EXPECT_TRUE(WaitUntil([&] { return dialog->IsActive(); }));

    // Once its document is closed, the dialog serves the script that remains.
    frame->CloseCaosEditor(&first);
    Find(wxEVT_FIND, "inst", wxFR_DOWN);
    EXPECT_EQ(Selection(second), "0-4");
    Find(wxEVT_FIND_CLOSE, "", 0);
    Find(wxEVT_FIND_CLOSE, "", 0); // without a dialog, too
}

// Unlike Find, Replace does not stay with the script it was opened for.
TEST_F(FrameEditCommands, TheReplaceWindowWorksOnTheScriptInFront) {
    CaosEditorPanel& first = NewEditor("inst inst");
    Choose(CommandId::EditReplace);
    Find(wxEVT_FIND, "inst", wxFR_DOWN); // the next Replace would change the match
    CaosEditorPanel& second = NewEditor("inst inst");
    // The match selected in the first script must not count here: in the second script this press
    // only selects.
    Find(wxEVT_FIND_REPLACE, "inst", wxFR_DOWN, "slow");
    EXPECT_EQ(Selection(second), "0-4");
    ModalAnswers answers{wxID_OK};
    Find(wxEVT_FIND_REPLACE_ALL, "inst", wxFR_DOWN, "slow");
    EXPECT_EQ(frame->GetActiveCaosEditor(), &second);
    EXPECT_EQ(second.control->GetText(), "slow slow");
    EXPECT_EQ(first.control->GetText(), "inst inst");
    frame->ActivateCaosChild(&first);
    // The first script still has 0-4 selected, so its search goes on to 5-9.
    Find(wxEVT_FIND, "inst", wxFR_DOWN);
    EXPECT_EQ(frame->GetActiveCaosEditor(), &first);
    EXPECT_EQ(Selection(first), "5-9");
}

// While another kind of document is in front, a press only brings the script forward and at most
// selects a match. Text changes only when the script was already in view.
TEST_F(FrameEditCommands, AScriptBehindAnAgentIsShownBeforeItChanges) {
    CaosEditorPanel& editor = NewEditor("inst inst");
    Choose(CommandId::EditReplace);
    const auto press = [&](wxEventType button) {
        Find(button, "inst", wxFR_DOWN, "slow");
        EXPECT_EQ(frame->GetActiveCaosEditor(), &editor);
        return editor.control->GetText();
    };
    frame->NewAgentEditor("");
    EXPECT_EQ(press(wxEVT_FIND_REPLACE), "inst inst");
    EXPECT_EQ(Selection(editor), "0-4");
    frame->NewAgentEditor("");
    // The match is still selected from the press before, but the script was hidden again, so
    // nothing is replaced until the next press.
    EXPECT_EQ(press(wxEVT_FIND_REPLACE), "inst inst");
    EXPECT_EQ(press(wxEVT_FIND_REPLACE), "slow inst");

    frame->NewCobEditor("");
    // This press only shows the script. The answer to the message is prepared after it, for the
    // press that replaces.
    EXPECT_EQ(press(wxEVT_FIND_REPLACE_ALL), "slow inst");
    ModalAnswers answers{wxID_OK};
    EXPECT_EQ(press(wxEVT_FIND_REPLACE_ALL), "slow slow");
}

TEST_F(FrameEditCommands, TheFindDialogComesBackWithWhatWasTyped) {
    NewEditor("inst");
    // Gathers the text fields in the order of the dialog's children: the search text, then the
    // replacement. Without such a dialog the list is empty, so its size is checked before a field
    // is used.
    const auto fields = [&](const wxString& title) {
        std::vector<wxTextCtrl*> fields;
        const wxWindow* dialog = wxWindow::FindWindowByLabel(title, frame);
        for (wxWindow* child : dialog ? dialog->GetChildren() : wxWindowList())
            if (auto* field = dynamic_cast<wxTextCtrl*>(child)) fields.push_back(field);
        return fields;
    };
    Choose(CommandId::EditReplace);
    ASSERT_EQ(fields("Replace").size(), 2u);
    fields("Replace")[0]->SetValue("inst");
    fields("Replace")[1]->SetValue("slow");
    Choose(CommandId::EditFind);
    Settle();
    ASSERT_EQ(fields("Find").size(), 1u);
    EXPECT_EQ(fields("Find")[0]->GetValue(), "inst");
    Choose(CommandId::EditReplace);
    Settle();
    ASSERT_EQ(fields("Replace").size(), 2u);
    // The Find dialog has no field for the replacement, which must survive the detour all the
    // same.
    EXPECT_EQ(fields("Replace")[1]->GetValue(), "slow");
}

TEST_F(FrameEditCommands, TheFindDialogLeavesTheMatchInSight) {
    wxString text;
    for (int line = 0; line < 30; ++line)
        text += wxString(' ', line * 3) + "inst\n";
    wxStyledTextCtrl& control = *NewEditor(text).control;
    Choose(CommandId::EditFind);
    Settle();
    const auto* dialog = wxWindow::FindWindowByLabel("Find", frame);
    ASSERT_TRUE(dialog);
    for (int line = 0; line < 30; ++line) {
        Find(wxEVT_FIND, "inst", wxFR_DOWN);
        Settle();
        EXPECT_EQ(control.GetCurrentLine(), line);
        // The control gives the point in its own coordinates, the dialog its rectangle in those of
        // the screen, so the point is converted first. Only the start of the match is checked.
        const wxPoint match = control.PointFromPosition(control.GetSelectionStart());
        EXPECT_FALSE(dialog->GetScreenRect().Contains(control.ClientToScreen(match))) << line;
    }
}

TEST_F(FrameEditCommands, TheFindDialogDoesNotOpenBehindAWindowThatStaysOnTop) {
    NewEditor("inst");
    // Choosing Find again decides anew whether the dialog stays on top, even if it is already
    // open.
    const auto staysOnTop = [&] {
        Choose(CommandId::EditFind);
        Settle();
        const wxWindow* dialog = wxWindow::FindWindowByLabel("Find", frame);
        return dialog && dialog->HasFlag(wxSTAY_ON_TOP);
    };
    EXPECT_FALSE(staysOnTop());
    // On the stack, so it is gone before the main window, its parent.
    wxFrame watch(frame, wxID_ANY, "", wxDefaultPosition, wxDefaultSize,
                  wxDEFAULT_FRAME_STYLE | wxSTAY_ON_TOP);
    EXPECT_FALSE(staysOnTop()); // hidden
    watch.Show();
    EXPECT_TRUE(staysOnTop());
    watch.Hide();
    EXPECT_FALSE(staysOnTop());
}

TEST_F(FrameEditCommands, AMissedSearchLeavesTheKeyboardInTheFindDialog) {
    // Notes the parent of each modal dialog. Any result but wxID_NONE keeps the dialog from being
    // shown and becomes its answer.
    struct ParentOfMessages : wxModalDialogHook {
        int Enter(wxDialog* dialog) override {
            parent = dialog->GetParent();
            return wxID_OK;
        }
        wxWindow* parent = nullptr;
    } messages;
    messages.Register();

    NewEditor("inst");
    Find(wxEVT_FIND, "targ", wxFR_DOWN);
    EXPECT_EQ(messages.parent, frame);
    Choose(CommandId::EditFind);
    auto* dialog = dynamic_cast<wxTopLevelWindow*>(wxWindow::FindWindowByLabel("Find", frame));
    ASSERT_TRUE(dialog);
    ASSERT_TRUE(WaitUntil([&] { return dialog->IsActive(); }));
    Find(wxEVT_FIND, "targ", wxFR_DOWN);
    // With the dialog in use the message belongs to it and not to the main window.
    EXPECT_EQ(messages.parent, dialog);
}

TEST_F(FrameEditCommands, TheKeyboardGoesFromTheFindDialogToTheMatchUnlessTheUserHasGoneOnElsewhere) {
    CaosEditorPanel& editor = NewEditor("inst slow");
    frame->AppendError("an error");
    Settle(); // the pane that comes up gives the keyboard back
    // The colons are needed because the fixture's own Find hides the global one.
    auto* pane = ::Find<OutputPanel>(frame->GetChildren(),
                                     [](const OutputPanel& panel) { return panel.IsShownOnScreen(); });
    ASSERT_TRUE(pane);
    // Starts each round with the keyboard in the pane, so that where it goes on closing shows what
    // the dialog decided.
    const auto openDialog = [&] {
        pane->textCtrl->SetFocus();
        Settle();
        Choose(CommandId::EditFind);
        auto* dialog = dynamic_cast<wxTopLevelWindow*>(wxWindow::FindWindowByLabel("Find", frame));
        EXPECT_TRUE(WaitUntil([&] { return dialog->IsActive(); }));
        return dialog;
    };
    openDialog()->Close();
    EXPECT_TRUE(WaitUntil([&] { return pane->textCtrl->HasFocus(); })) << "nothing was searched";

    // After a successful search, closing the dialog leads to the match instead of back to the
    // pane.
    wxTopLevelWindow* dialog = openDialog();
    Find(wxEVT_FIND, "slow", wxFR_DOWN);
    dialog->Close();
    EXPECT_TRUE(WaitUntil([&] { return frame->IsActive() && editor.control->HasFocus(); }));

    dialog = openDialog();
    Find(wxEVT_FIND, "slow", wxFR_DOWN);
    // The user leaves the dialog, clicks into the pane and comes back. That later choice outweighs
    // the match found before.
    frame->Raise();
    ASSERT_TRUE(WaitUntil([&] { return frame->IsActive(); }));
    pane->textCtrl->SetFocus();
    Settle();
    dialog->Raise();
    ASSERT_TRUE(WaitUntil([&] { return dialog->IsActive(); }));
    dialog->Close();
    EXPECT_TRUE(WaitUntil([&] { return frame->IsActive(); }));
    EXPECT_TRUE(pane->textCtrl->HasFocus());
}

TEST_F(FrameEditCommands, GoToLineLeadsFromAPaneIntoTheText) {
    CaosEditorPanel& editor = NewEditor("one\ntwo");
    editor.control->GotoLine(1);
    frame->AppendError("an error");
    Settle();
    auto* pane = ::Find<OutputPanel>(frame->GetChildren(),
                                     [](const OutputPanel& panel) { return panel.IsShownOnScreen(); });
    ASSERT_TRUE(pane);
    pane->textCtrl->SetFocus();
    Settle();
    const ModalAnswers answers{wxID_OK}; // to line 1
    Choose(CommandId::EditGoto);
    EXPECT_EQ(editor.control->GetCurrentLine(), 0);
    EXPECT_TRUE(WaitUntil([&] { return editor.control->HasFocus(); }));
}

TEST_F(FrameEditCommands, TextFieldsComeBeforeTheDocument) {
    CaosEditorPanel& editor = NewEditor("script");
    wxDialog dialog(frame, wxID_ANY, "");
    auto* field = new wxTextCtrl(&dialog, wxID_ANY, "field");
    dialog.Show();
    field->SetFocus();
    Settle();
    // The field has the keyboard, so both commands act on it and the script stays as it is.
    Choose(CommandId::EditSelectAll);
    Choose(CommandId::EditCut);
    EXPECT_EQ(field->GetValue(), "");
    dialog.Hide();
    editor.control->SetFocus();
    Settle();
    Choose(CommandId::EditSelectAll);
    // Pastes what was cut from the field, which shows that the cut reached the clipboard. One undo
    // then brings back the text that was selected.
    Choose(CommandId::EditPaste);
    EXPECT_EQ(editor.control->GetText(), "field");
    Choose(CommandId::EditUndo);
    EXPECT_EQ(editor.control->GetText(), "script");
}
