/*
 * Sends simulated keys, mouse moves and clipboard text to the script editor and compares the text,
 * caret, folds, scrolling and marks that result. A test usually loads or types a text, puts the
 * caret in place, acts, and then reads the state back from the control. Layout comes at two
 * moments: with the edit itself, as after Enter or a paste, or in a pause after typing, which the
 * tests let pass with Wait before they look. The clipboard is the system's own, so Copy has to
 * come before the paste that needs it, and its content lasts until the next copy.
 */
#include <wx/clipbrd.h>
#include <wx/uiaction.h>

#include "editor/EditorFixture.h"
#include "editor/EditorMarks.h"
#include "support/ModalAnswers.h"
#include "support/TestFolder.h"

namespace {

class EditorTyping : public EditorFixture {
protected:
    // Sends one key press per character. A line break is sent as the Return key, whose code
    // differs from '\n'. Characters that need Shift have to go through Press with a modifier, as
    // "*" does below.
    void Type(const wxString& text) {
        for (const wxUniChar c : text)
            Press(c == '\n' ? int(WXK_RETURN) : int(c.GetValue()));
    }
    void Press(int key, int modifiers = 0) {
        mouseAndKeyboard.Char(key, modifiers);
        // Lets the control handle the key before the call returns; without it the next line could
        // read the text as it was before.
        wxYield();
    }
    void Copy(const wxString& text) {
        // Keeps the clipboard open for this scope and closes it at the end, so that the editor can
        // open it afterwards.
        const wxClipboardLocker locker;
        // The clipboard takes over the data object, so it is created with new and not deleted
        // here.
        wxTheClipboard->SetData(new wxTextDataObject(text));
    }
    wxString Clipboard() {
        const wxClipboardLocker locker;
        // Reading only fills the object and does not take it over, so it can live on the stack.
        wxTextDataObject data;
        wxTheClipboard->GetData(data);
        return data.GetText();
    }

    // PointFromPosition gives the upper left corner of a character in the control's own
    // coordinates, while the simulator wants those of the screen. The few pixels added bring the
    // pointer from the corner into the character.
    void PointAt(int position) {
        mouseAndKeyboard.MouseMove(control->ClientToScreen(control->PointFromPosition(position)) +
                                   wxPoint(3, 5));
        wxYield();
    }

    wxUIActionSimulator mouseAndKeyboard;
};

} // namespace

TEST_F(EditorTyping, EnterIndentsBlocks) {
    // No blanks are typed at the line beginnings, so the indentation in the expected text comes
    // from the editor. The reps that is closed on its own line opens nothing for the line below,
    // and endi returns to the column of doif.
    Type("doif va00 eq 1\nslow\nelse\nreps 3 slow repe\nendi\nstop");
    EXPECT_EQ(Text(), "doif va00 eq 1\n    slow\nelse\n    reps 3 slow repe\nendi\nstop");

    // The caret stands behind the first of four blanks. A plain split would leave three of them
    // before the word, but the new line has to have four.
    control->GotoPos(control->PositionFromLine(1) + 1);
    Type("\n");
    EXPECT_EQ(control->GetLine(2), "    slow\n"); // keeps its place

    editor->LoadText("");
    // The retn inside the doif does not end the subr: it stands at column 8, and stop after endi
    // is still at 4. Only the last retn goes back to column 0.
    Type("subr a\ndoif va00 eq 1\nretn\nendi\nstop\nretn\n");
    EXPECT_EQ(Text(), "subr a\n    doif va00 eq 1\n        retn\n    endi\n    stop\nretn\n");
}

TEST_F(EditorTyping, UndoTakesBackALineBreakAlone) {
    Type("doif va00 eq 1\nslow\n");
    // The first step takes away the line break that was typed last, together with its indentation.
    // The second takes the word slow, but leaves the four blanks, which belong to the line break
    // before it.
    editor->Undo();
    EXPECT_EQ(Text(), "doif va00 eq 1\n    slow");
    editor->Undo();
    EXPECT_EQ(Text(), "doif va00 eq 1\n    ");
}

TEST_F(EditorTyping, TypingGoesOnWhereALineBreakBehindAClosingWordWasUndone) {
    // The typing happens above an endm that is already there, as the expected text at the end
    // shows.
    editor->LoadText("\nendm");
    Type("scrp 2 20 1 1\ndoif va00 eq 1\nslow\nendi\n");
    const wxString typed = Text();
    const int caret = control->GetCurrentPos();
    editor->Undo();
    EXPECT_EQ(control->GetCurrentPos(), control->GetLineEndPosition(3));
    editor->Redo();
    EXPECT_EQ(Text(), typed);
    EXPECT_EQ(control->GetCurrentPos(), caret);
    editor->Undo();
    Type("\nstop");
    EXPECT_EQ(Text(), "scrp 2 20 1 1\n    doif va00 eq 1\n        slow\n    endi\n    stop\nendm");
}

TEST_F(EditorTyping, ACommentRightBehindAClosingWordLeavesItsLine) {
    const wxString text = "scrp 1 2 3 4\n    stop\nendm";
    editor->LoadText(text);
    control->DocumentEnd();
    Press('8', wxMOD_SHIFT); // "*"
    // The last line becomes "endm* x". It has to stay in the first column, both while typing and
    // after the pause.
    Type(" x");
    Wait(700);
    EXPECT_EQ(Text(), text + "* x");
}

TEST_F(EditorTyping, TheCaretStaysWhenAClosedBlockGrows) {
    editor->LoadText("doif va00 eq 1\n    loop\n        inst\n    ever endi reps 3\n    slow\nrepe\nstop");
    control->FoldLine(0, wxSTC_FOLDACTION_CONTRACT);
    control->SetTargetRange(control->PositionFromLine(3), control->GetLineEndPosition(3));
    control->ReplaceTarget("inst");
    control->GotoLine(6);
    const int caret = control->GetCurrentPos();
    editor->RefreshAnalysis();
    EXPECT_EQ(control->GetCurrentPos(), caret);
    EXPECT_TRUE(control->GetLineVisible(6));
}

TEST_F(EditorTyping, NothingIsTypedUnseen) {
    editor->LoadText("reps 3\n    slow\nrepe\nstop");
    control->GotoPos(control->GetLineEndPosition(1));
    // Closes the block around the caret. Its line disappears, so the caret has to move up to the
    // line that stays visible.
    Press('M', wxMOD_CONTROL);
    EXPECT_FALSE(control->GetLineVisible(1));
    EXPECT_EQ(control->GetCurrentLine(), 0);

    control->GotoPos(control->PositionFromLine(2));
    // The caret is at the start of repe, right below the hidden line. Backspace joins the two and
    // brings the caret into the fold, which has to open for it.
    Press(WXK_BACK);
    MdiAreaStub::Settle();
    EXPECT_EQ(control->GetCurrentLine(), 1);
    EXPECT_TRUE(control->GetLineVisible(1));

    // A closed fold opens when its first line goes.
    editor->LoadText("slow\nslow\nrepe\nstop");
    // The first line comes in as an edit of its own, so that a single Undo removes just this line.
    // The lines below it would then be hidden with no fold left to open them by.
    control->InsertText(0, "reps 3\n");
    editor->RefreshAnalysis();
    control->FoldLine(0, wxSTC_FOLDACTION_CONTRACT);
    EXPECT_FALSE(control->GetLineVisible(2));
    control->Undo();
    editor->RefreshAnalysis();
    EXPECT_TRUE(control->GetAllLinesVisible());
}

TEST_F(EditorTyping, APauseIndentsTheLineAndClosedBlocks) {
    editor->LoadText("subr a\nreps 3\n    doif va00 eq 1\n* free\nslow\n        else\nstop\nendi\n");
    control->GotoPos(control->GetLength());
    Type("repe");
    Wait(700);
    const wxString indented =
        "subr a\nreps 3\n    doif va00 eq 1\n* free\n        slow\n    else\n        stop\n    endi\nrepe";
    EXPECT_EQ(Text(), indented);
    EXPECT_EQ(control->GetCurrentPos(), control->GetLength());
    control->Undo();
    // The pause after an undo must not do again what was just undone.
    Wait(700);
    EXPECT_NE(Text(), indented);

    // A comment in the first column says nothing about the line below it.
    editor->LoadText("reps 3\n* free\nslo\nrepe");
    control->GotoPos(control->GetLineEndPosition(2));
    Type("w");
    Wait(700);
    EXPECT_EQ(Text(), "reps 3\n* free\n    slow\nrepe");
    // The line got four blanks in front, and the caret has to move along with its text.
    EXPECT_EQ(control->GetCurrentPos(), control->GetLineEndPosition(2));
}

TEST_F(EditorTyping, OnlyAClosingWordThatIsNewLaysItsBlockOut) {
    const std::string script = "scrp 1 2 3 4\nslow\n  slow\nendm";
    const std::string laidOut = "scrp 1 2 3 4\n    slow\n    slow\nendm";
    // Types at the end of the given text, lets the pause pass and returns what has become of it.
    // The caret is set after loading, as the typing has to go behind the last word.
    const auto edit = [&](const std::string& text, const wxString& typed) {
        editor->LoadText(text);
        control->GotoPos(control->GetLength());
        Type(typed);
        Wait(700);
        return Text();
    };
    // The script is badly indented, with slow at 0 and at 2, but its endm was there before.
    // Neither a line break nor more text behind it may lay the block out.
    EXPECT_EQ(edit(script, "\n"), script + "\n");
    EXPECT_EQ(edit(script, " ab"), script + " ab");
    // Removes the three characters of " ab", so that the caret is right behind endm again. That
    // does not make the word a new one.
    for (int i = 0; i < 3; ++i)
        Press(WXK_BACK);
    Wait(700);
    EXPECT_EQ(Text(), script);

    // Here the text ends in "end", and the typed "m" makes the closing word. Now both slow lines
    // go to column 4, whether or not a line break follows at once.
    EXPECT_EQ(edit(script.substr(0, script.size() - 1), "m"), laidOut);
    EXPECT_EQ(edit(script.substr(0, script.size() - 1), "m\n"), laidOut + "\n");
    // A script above has nothing to do with it.
    const std::string unfinished = "scrp 1 2 3 4\nreps 2\nendm\nscrp 1 2 3 5\n    slow\n";
    // The reps stands in the script above, behind whose endm the repe is typed. It finds no block
    // of its own and moves nothing.
    EXPECT_EQ(edit(unfinished, "repe\n"), unfinished + "repe\n");
    // The scrp is typed behind four blanks and loses them, as a script begins in the first column.
    // The line after it is indented by four again.
    EXPECT_EQ(edit("reps 2\n    slow\n    ", "scrp 1 2 3 4\n"), "reps 2\n    slow\nscrp 1 2 3 4\n    ");
}

TEST_F(EditorTyping, AClosingWordGoesToItsBlockBeforeAnythingIsWrittenThere) {
    Type("doif va00 eq 1\nendi");
    // Up and End lead to the end of the doif line, so that the next block is typed between doif
    // and endi.
    Press(WXK_UP);
    Press(WXK_END);
    Type("\nreps 3\nrepe");
    Press(WXK_UP);
    Copy("\n        slow");
    // No wait comes before the paste or after it, so the repe has to reach the column of its reps
    // without the help of the pause.
    editor->Paste();
    EXPECT_EQ(Text(), "doif va00 eq 1\n    reps 3\n        slow\n    repe\nendi");
}

TEST_F(EditorTyping, WholeLinesThatGoOrComeLeaveTheOthersWhereTheyAre) {
    const std::string script = "reps 3\nslow\n  stop\nrepe\n";
    // Loads the script, selects from one position to the other, edits and waits. The single Undo
    // has to bring the script back, which shows that the pause added no step of its own; Redo then
    // gives the edited text to compare.
    const auto linesAfter = [&](int from, int to, const auto& edit) {
        editor->LoadText(script);
        control->SetSelection(from, to);
        edit();
        Wait(700);
        editor->Undo();
        EXPECT_EQ(Text(), script);
        editor->Redo();
        return Text();
    };
    const auto cut = [&] { Press(WXK_DELETE); };
    EXPECT_EQ(linesAfter(7, 12, cut), "reps 3\n  stop\nrepe\n");
    EXPECT_EQ(linesAfter(11, 18, cut), "reps 3\nslow\nrepe\n");
    const auto paste = [&] { editor->Paste(); };
    Copy("inst\n");
    EXPECT_EQ(linesAfter(12, 12, paste), "reps 3\nslow\ninst\n  stop\nrepe\n");
    Copy("\ninst");
    EXPECT_EQ(linesAfter(11, 11, paste), "reps 3\nslow\ninst\n  stop\nrepe\n");
}

TEST_F(EditorTyping, ThePauseLeavesNotesAlone) {
    const std::string notes = "To do:\n  - stop the lif\n\ndoif va00 eq 1\n    stop\n    els";
    editor->LoadText(notes);
    control->GotoPos(control->GetLineEndPosition(1));
    Type("t");
    Wait(700);
    // "lift" ends a sentence of the notes, so the two blanks before the dash stay.
    EXPECT_EQ(Indentation(1), 2);
    control->DocumentEnd();
    Type("e");
    Wait(700);
    // The same text also holds script lines: with the "e", the last word becomes else and moves
    // from column 4 to that of its doif.
    EXPECT_EQ(Indentation(5), 0);
}

TEST_F(EditorTyping, AWebPageKeepsItsSentencesAndTheScriptsThatItShows) {
    const std::string page = "<p>A ball, which rolls:</p>\n<pre><b>reps 3\n    doif va00 eq</b> 1\n"
                             "        <b>stop</b>\n    <b>endi</b>\n<b>repe</b>\n</pre>\n";
    editor->LoadText(page);
    control->DocumentEnd();
    // The typed line begins with a closing word but is a sentence, and must not move the lines of
    // the script shown above it.
    Type("endi ends it\n");
    EXPECT_EQ(Text().substr(0, page.size()), page);

    editor->LoadText(page);
    {
        // The answers go to the questions in turn: No leaves the page as it is, Yes lets the
        // second call change it. The braces end this set of answers before the next one is
        // created.
        const ModalAnswers questions{wxID_NO, wxID_YES};
        editor->ReformatDocument();
        EXPECT_EQ(Text(), page);
        editor->ReformatDocument();
        EXPECT_NE(Text(), page);
    }
    // No answers are prepared, as a plain script is reformatted without a question.
    const ModalAnswers none{};
    editor->LoadText("inst,slow,stop"); // as older games store it
    editor->ReformatDocument();
    EXPECT_EQ(Text(), "inst\nslow\nstop");
}

TEST_F(EditorTyping, BehindALongLineTheOthersShowTheirBeginning) {
    for (const int length : {90, 300}) {
        editor->LoadText("outs \"" + wxString('a', length) + "\"\n    stop");
        Press(WXK_END);
        // Makes sure that the line is long enough to scroll the view; otherwise the offset of 0
        // below would prove nothing.
        EXPECT_GT(control->GetXOffset(), 0);
        Press(WXK_DOWN);
        EXPECT_EQ(control->GetXOffset(), 0);
    }
    control->SetXOffset(20);
    // Jumps to the last four characters, the word stop. It is near the left edge, so the view has
    // to return to the beginning of the lines.
    ShowRange(*control, control->GetLength() - 4, control->GetLength());
    EXPECT_EQ(control->GetXOffset(), 0);
    // Scintilla by default swaps the caret's line with the one above on Ctrl+T; here the line has
    // to stay in place.
    Press('T', wxMOD_CONTROL);
    EXPECT_EQ(control->GetLine(1), "    stop");
}

TEST_F(EditorTyping, WhoWorksInLongLinesSeesWhatTheCaretStandsBefore) {
    const wxString line = "outs \"" + wxString('a', 150) + ' ' + wxString('b', 150) + "\"\n";
    editor->LoadText(line + line);
    // The first b stands at 157: six characters up to the quote, 150 letters and a blank.
    // Positions equal string indexes here, as the text is plain ASCII and the line is the first.
    const int word = static_cast<int>(line.find('b'));
    // The caret alone being in view is not enough: the first eight letters of the word behind it
    // must fit between the left edge and the width of the control.
    const auto isWordShown = [&] {
        const int x = control->PointFromPosition(word).x;
        const int next = control->PointFromPosition(word + 8).x;
        return x >= 0 && next <= control->GetClientSize().x;
    };
    Press(WXK_END);
    // Goes back word by word from the end of the line, so the word is reached from the right,
    // where the view is already scrolled. The ShowRange after Home reaches it from the left.
    while (control->GetCurrentPos() > word)
        Press(WXK_LEFT, wxMOD_CONTROL);
    EXPECT_TRUE(isWordShown());
    Press(WXK_HOME);
    ShowRange(*control, word, word);
    EXPECT_TRUE(isWordShown());

    control->SetXOffset(100);
    SelectBetween(*control, 40, 40);
    // Both lines are equal, so the caret stays in its column and in view, and the offset of 100
    // has no reason to change.
    Press(WXK_DOWN);
    EXPECT_EQ(control->GetXOffset(), 100);
}

TEST_F(EditorTyping, TheInsertKeyLeavesTheTextBehindTheCaretAlone) {
    editor->LoadText("setv va00 1");
    for (const int key : {WXK_INSERT, WXK_NUMPAD_INSERT}) {
        // Scintilla switches to overwriting on Insert by default, so the next letters would
        // replace those behind the caret. Neither of the two keys may do that.
        Press(key);
        EXPECT_FALSE(control->GetOvertype());
    }
}

TEST_F(EditorTyping, TheCaretIsInViewAfterClosedFoldsWereCut) {
    wxString script;
    for (int i = 0; i < 100; ++i)
        script += "reps 3\n    slow\n    slow\n    slow\n    slow\nrepe\n";
    editor->LoadText(script);
    control->FoldAll(wxSTC_FOLDACTION_CONTRACT);
    // Each block has six lines, so this selects the forty closed blocks from number 50 up to, but
    // not including, number 90.
    ShowRange(*control, control->PositionFromLine(6 * 50), control->PositionFromLine(6 * 90));
    Press(WXK_DELETE, wxMOD_SHIFT);
    MdiAreaStub::Settle();
    EXPECT_EQ(control->GetCurrentLine(), 6 * 50);
    // The first visible line is counted in displayed rows, without the folded lines, so the
    // caret's line has to be converted before the two are subtracted.
    const int row = control->VisibleFromDocLine(6 * 50) - control->GetFirstVisibleLine();
    EXPECT_GE(row, 0);
    EXPECT_LT(row, control->LinesOnScreen());
}

TEST_F(EditorTyping, ANewLineOpensTheFoldThatItStandsIn) {
    editor->LoadText("reps 3\n    reps 2\n        slow\n    repe\nrepe");
    control->FoldLine(1, wxSTC_FOLDACTION_CONTRACT);
    control->FoldLine(0, wxSTC_FOLDACTION_CONTRACT);
    control->GotoPos(control->GetLineEndPosition(0));
    Type("\nstop");
    Wait(600);
    EXPECT_TRUE(control->GetLineVisible(2));
    EXPECT_FALSE(control->GetLineVisible(3)); // the inner fold stays closed
    EXPECT_EQ(control->GetCurrentLine(), 1);
}

TEST_F(EditorTyping, ThePauseLeavesAloneWhatTheUserChoseOrChooses) {
    // A line does not move away under the completion list.
    editor->LoadText("doif va01 eq 1\nslow \nendi");
    control->GotoPos(control->GetLineEndPosition(1));
    Type("se");
    Press(WXK_TAB);
    ASSERT_TRUE(control->AutoCompActive());
    // The line lacks its four blanks and the pause passes, but the list is open and the caret's
    // line has to stay where it is.
    Wait(700);
    Press(WXK_RETURN);
    // The nine characters show both that the line still begins in the first column and that Return
    // took the chosen word.
    EXPECT_EQ(control->GetLine(1).Left(9), "slow seta");

    // Blanks that were taken away stay away.
    editor->LoadText("reps 3\n    slow\nrepe");
    control->GotoPos(control->GetLineIndentPosition(1));
    Press(WXK_BACK);
    Wait(700);
    EXPECT_EQ(Indentation(1), 0);

    // With Ctrl held, Tab must neither indent the line nor write into it.
    Press(WXK_TAB, wxMOD_CONTROL);
    Press(WXK_TAB, wxMOD_CONTROL | wxMOD_SHIFT);
    EXPECT_EQ(Text(), "reps 3\nslow\nrepe");
}

TEST_F(EditorTyping, SavingRightAfterTypingLeavesNothingToDo) {
    TestFolder folder;
    editor->LoadText("reps 3\nslo\nrepe");
    control->GotoPos(control->GetLineEndPosition(1));
    Type("w");
    wxString error;
    // No pause comes between the typing and the saving, so the line has to be laid out before the
    // file is written. Otherwise the later pause would change the text again, and a file just
    // saved would count as modified.
    ASSERT_TRUE(editor->SaveToFile(folder.Path("a.cos"), error)) << error;
    EXPECT_EQ(folder.Read("a.cos"), "reps 3\r\n    slow\r\nrepe");
    Wait(700);
    EXPECT_FALSE(editor->IsModified());
}

TEST_F(EditorTyping, UndoingAReformatKeepsThePlace) {
    wxString script;
    for (int i = 0; i < 200; ++i)
        script += wxString::Format("reps %d slow repe\n", i);
    editor->LoadText(script);
    const int caret = script.Find("reps 50") + 3;
    control->GotoPos(caret);
    const int firstLine = control->GetFirstVisibleLine();
    editor->ReformatDocument();
    ASSERT_NE(Text(), script);
    editor->Undo();
    EXPECT_EQ(Text(), script);
    EXPECT_EQ(control->GetCurrentPos(), caret);
    EXPECT_EQ(control->GetFirstVisibleLine(), firstLine);

    // Other steps lead to the place that they change.
    control->InsertText(0, "stop\n");
    editor->Undo();
    EXPECT_EQ(control->GetCurrentPos(), 0);
}

TEST_F(EditorTyping, PastingAndUndoingItKeepFoldsAndEmptyLines) {
    const std::string script = "scrp 1 2 3 4\n    stop\nendm\n";
    const std::string other = "scrp 1 2 3 5\n    loop stop ever\nendm\n";
    editor->LoadText(script + "\n" + script + other);
    for (const int header : {0, 4, 7})
        control->FoldLine(header, wxSTC_FOLDACTION_CONTRACT);
    control->GotoPos(control->PositionFromLine(3));
    Copy(script);
    editor->Paste();
    editor->Paste();
    // Both scripts went in front of the empty line, which is still there, and the caret stands in
    // it, ready for another paste.
    EXPECT_EQ(Text().find(script + script + script + "\n" + script), 0u) << Text();
    EXPECT_EQ(control->GetLineLength(control->GetCurrentLine()), 0);
    // One step for each paste.
    for (int step = 0; step < 2; ++step)
        editor->Undo();
    EXPECT_EQ(Text(), script + "\n" + script + other);
    for (const int hidden : {1, 5, 8})
        EXPECT_FALSE(control->GetLineVisible(hidden)) << hidden;
    EXPECT_EQ(control->GetCurrentLine(), 3);
}

TEST_F(EditorTyping, AnUndoneDeletionBringsAnOpenBlockBackOpen) {
    const std::string block = "reps 3\n    slow\nrepe\n";
    editor->LoadText(block + "stop\n" + block);
    // Deletes whole lines, from the start of one to the start of the other, and brings them back
    // at once.
    const auto deleteAndUndo = [&](int from, int end) {
        control->SetSelection(control->PositionFromLine(from), control->PositionFromLine(end));
        Press(WXK_DELETE);
        editor->Undo();
        EXPECT_EQ(Text(), block + "stop\n" + block);
    };
    control->FoldLine(0, wxSTC_FOLDACTION_CONTRACT);
    // Removes the open second block while the first is closed. The one that returns must not take
    // over the closed state.
    deleteAndUndo(4, 7);
    EXPECT_FALSE(control->GetFoldExpanded(0));
    EXPECT_TRUE(control->GetFoldExpanded(4));

    control->FoldLine(0, wxSTC_FOLDACTION_EXPAND);
    control->FoldLine(4, wxSTC_FOLDACTION_CONTRACT);
    deleteAndUndo(0, 4);
    EXPECT_TRUE(control->GetFoldExpanded(0));
    EXPECT_FALSE(control->GetFoldExpanded(4));
}

TEST_F(EditorTyping, UpAndDownGoOnFromTheColumnThatAJumpLedTo) {
    const wxString script = "setv va00 1234\nstop\nsetv va00 1234\nstop\nslow\n";
    editor->LoadText(script);
    Press(WXK_END);
    ShowRange(*control, control->PositionFromLine(2), control->PositionFromLine(2));
    Press(WXK_DOWN, wxMOD_SHIFT);
    EXPECT_EQ(control->GetSelectedText(), "setv va00 1234\n");

    control->GotoPos(control->GetLineEndPosition(3));
    Press(WXK_END);
    Press(WXK_TAB, wxMOD_SHIFT);
    Press(WXK_HOME);
    // With eight blanks before slow, End leads to column 12, and Shift+Tab takes four blanks away
    // and the caret to 8. Up has to go on from there and ends behind stop, which is only four
    // wide.
    control->SetLineIndentation(4, 8);
    Press(WXK_DOWN);
    Press(WXK_END);
    Press(WXK_TAB, wxMOD_SHIFT); // takes the caret along
    Press(WXK_UP);
    EXPECT_EQ(control->GetCurrentPos(), control->GetLineEndPosition(3));
}

TEST_F(EditorTyping, EnterBehindAFinishedWordBeginsANewLine) {
    Type("reps 3\nen");
    Press(WXK_TAB);
    ASSERT_TRUE(control->AutoCompActive());
    // The word is typed to its end while the list is open, so Return must not be spent on
    // accepting it: a new line follows.
    Type("di\nstop");
    EXPECT_EQ(Text(), "reps 3\n    endi\n    stop");

    editor->LoadText("");
    Type("en");
    Press(WXK_TAB);
    // "end" is still incomplete, so here Return takes the word from the list and adds no line.
    Type("d\n"); // not to its end
    EXPECT_EQ(Text(), "endi");
}

TEST_F(EditorTyping, TextFromElsewhereIsCopied) {
    // No drag comes from this editor.
    wxDropTarget& target = *control->GetDropTarget();
    // A move would make the source delete its text, so the answer is to copy, even if a move is
    // proposed. A refused drop stays refused.
    EXPECT_EQ(target.OnEnter(5, 5, wxDragMove), wxDragCopy);
    EXPECT_EQ(target.OnDragOver(5, 5, wxDragMove), wxDragCopy);
    EXPECT_EQ(target.OnDragOver(5, 5, wxDragNone), wxDragNone);
    target.OnLeave();
}

TEST_F(EditorTyping, TextsOverSeveralLinesStayAsTheyAre) {
    const TestFolder folder;
    const std::string text = "outs \"a\r\n\tb  \r\n  endi \r\nc\"\r\n";
    wxString error;
    ASSERT_TRUE(editor->LoadFile(folder.Write("a.cos", "doif va00 eq 1\r\n" + text), error)) << error;
    control->GotoPos(control->GetLength());
    Type("stop\nendi");
    Wait(700);
    editor->Save(false);
    // Only the line with outs is indented. The lines within the string keep their tab and the
    // blanks at their ends, and the endi among them closes nothing.
    EXPECT_EQ(folder.Read("a.cos"), "doif va00 eq 1\r\n    " + text + "    stop\r\nendi");

    control->GotoPos(control->GetLineEndPosition(2));
    Type("\n");
    // The new line lies within the string, where blanks would become part of the text.
    EXPECT_EQ(Indentation(3), 0);
    control->Undo();
    // Tab on a selection that holds more than the string moves the code and leaves the string's
    // inner lines alone: stop goes from 4 to 8, then to 12.
    control->SelectAll();
    Press(WXK_TAB);
    EXPECT_EQ(Indentation(2), 4); // its tab
    EXPECT_EQ(Indentation(5), 8);
    control->SetSelection(control->PositionFromLine(3), control->GetLength());
    Press(WXK_TAB);
    EXPECT_EQ(Indentation(3), 2);
    EXPECT_EQ(Indentation(5), 12);
    // This selection consists of lines within the string alone, so Tab does indent them, from 2 to
    // 6.
    control->SetSelection(control->PositionFromLine(2), control->PositionFromLine(4));
    Press(WXK_TAB);
    EXPECT_EQ(Indentation(3), 6); // nothing else was meant
}

TEST_F(EditorTyping, WhatIsPastedBelowTheLastWordStandsThereWithoutEmptyLines) {
    preferences.preserveNewlinesOnReformat = false;
    const std::string script = "scrp 1 2 3 4\n    stop\nendm\n";
    editor->LoadText(script + "\n    ");
    control->DocumentEnd();
    Copy(script);
    // The caret starts behind four blanks with an empty line above. Both have to vanish, and the
    // second paste must join the first without a gap.
    for (int times = 0; times < 2; ++times)
        editor->Paste();
    EXPECT_EQ(Text(), script + script + script);
    editor->LoadText("outs \"open\n  ");
    editor->ReformatDocument();
    EXPECT_EQ(Text(), "outs \"open\n  ");
}

TEST_F(EditorTyping, TabIndentsLinesAndCompletesWords) {
    editor->LoadText("stop\nstop\nstop\nstop");
    control->SetSelection(control->PositionFromLine(1) + 2, control->PositionFromLine(3));
    Press(WXK_TAB);
    EXPECT_EQ(Text(), "stop\n    stop\n    stop\nstop");
    Press(WXK_TAB, wxMOD_SHIFT);
    // Nothing is left to take away, so this press must not add an undo step: the single Undo below
    // goes back to the indented lines.
    Press(WXK_TAB, wxMOD_SHIFT);
    EXPECT_EQ(Text(), "stop\nstop\nstop\nstop");
    control->Undo();
    EXPECT_EQ(Text(), "stop\n    stop\n    stop\nstop");

    const wxString indented = "    stop\n    stop\n    stop";
    editor->LoadText(indented);
    control->SetSelection(control->GetLineIndentPosition(0), control->GetLineIndentPosition(2));
    for (const int modifier : {0, int(wxMOD_SHIFT), int(wxMOD_SHIFT), 0})
        Press(WXK_TAB, modifier);
    EXPECT_EQ(Text(), indented);

    editor->LoadText("reps 3\n    slow\nrepe");
    control->GotoPos(control->PositionFromLine(1));
    Press(WXK_TAB, wxMOD_SHIFT);
    Wait(700);
    EXPECT_EQ(Indentation(1), 0); // as the user wants it

    editor->LoadText("reps 3\n    k\nrepe");
    control->GotoPos(control->GetLineEndPosition(1));
    Type("i");
    Press(WXK_TAB);
    EXPECT_EQ(Text(), "reps 3\n    kill\nrepe");
    editor->LoadText("outs \"ki: \"");
    // Position 8 is right behind "ki", so the completion also works within a string.
    control->GotoPos(8);
    Press(WXK_TAB);
    EXPECT_EQ(Text(), "outs \"kill: \"");
    editor->LoadText("reps 3\n    kill\nrepe");
    control->GotoPos(control->GetLineEndPosition(1));
    preferences.tabCompletion = false;
    Press(WXK_TAB);
    // Without completion, Tab writes blanks up to the next tab stop, from column 8 to 12.
    EXPECT_EQ(Text(), "reps 3\n    kill    \nrepe");
}

TEST_F(EditorTyping, SeveralPastedLinesAreLaidOutInOneStep) {
    editor->LoadText("reps 3\nslow\nrepe\n");
    control->GotoPos(control->PositionFromLine(1));
    Copy("  doif va00 eq 1");
    Press('V', wxMOD_CONTROL);
    // A single line without a break is pasted as it is, even if it makes nonsense of the line it
    // lands in.
    EXPECT_EQ(Text(), "reps 3\n  doif va00 eq 1slow\nrepe\n");
    control->Undo();

    Copy("doif va00 eq 1 stop\r\nendi ");
    Press(WXK_INSERT, wxMOD_SHIFT);
    // The pasted doif and stop are put on separate lines, and slow, which stood behind the caret,
    // gets a line of its own. The caret stays in front of it.
    EXPECT_EQ(Text(), "reps 3\n    doif va00 eq 1\n        stop\n    endi\n    slow\nrepe\n");
    EXPECT_EQ(control->GetCurrentPos(), control->GetLineIndentPosition(4));
    control->Undo();
    EXPECT_EQ(Text(), "reps 3\nslow\nrepe\n");
    EXPECT_FALSE(editor->IsModified());

    // Notes stay as they are, but for the line ends.
    const wxString notes = "This ball, which rolls,\n  is red.\n";
    editor->LoadText(notes);
    Copy("To stop it:\r\nstop slow\r\n");
    editor->Paste();
    EXPECT_EQ(Text(), "To stop it:\nstop slow\n" + notes);
    editor->LoadText("reps 3\nslow\nrepe\n");
    control->GotoPos(control->PositionFromLine(1));

    // So does a script with an open string.
    Copy("outs \"a\r\nslow\r\n");
    editor->Paste();
    // The quote is never closed, so it is unclear where code goes on, and no line is indented.
    EXPECT_EQ(Text(), "reps 3\nouts \"a\nslow\nslow\nrepe\n");
}

TEST_F(EditorTyping, AScriptThatIsPastedIntoANewOneOfACobEndsOnce) {
    for (const bool reformats : {true, false}) {
        preferences.reformatOnPaste = reformats;
        editor->LoadText("\nendm");
        Copy("scrp 1 2 3 4\n    stop\nendm");
        editor->Paste();
        // The pasted script brings its own endm, which takes the place of the one below the empty
        // line.
        EXPECT_EQ(Text(), "scrp 1 2 3 4\n    stop\nendm");
        control->Undo();
        EXPECT_EQ(Text(), "\nendm");
    }
    // These texts have no endm, so the existing one stays below them. The reformatting on paste is
    // still off here, as the last round above left it.
    for (const wxString text : {"stop", "slow\nstop"}) { // keeps the one that is there
        editor->LoadText("\nendm");
        if (text == "stop") control->GotoPos(5); // after a click below the line
        Copy(text);
        editor->Paste();
        EXPECT_EQ(Text(), text + "\nendm");
        control->Undo();
        EXPECT_EQ(Text(), "\nendm");
    }
}

TEST_F(EditorTyping, AColumnChangesInEachOfItsLines) {
    const std::string table = "  setv va00 5210\n  setv va00 5219\n";
    const auto selectColumn = [&](int column, int width) {
        control->SetRectangularSelectionAnchor(column);
        control->SetRectangularSelectionCaret(control->PositionFromLine(1) + column + width);
    };
    editor->LoadText(table);
    selectColumn(12, 2);
    Type("6");
    // Laying the lines out between the two keys would end the selection over both lines, and the
    // "7" would not reach each of them.
    Wait(700); // their indentation is wrong, but it has to wait
    Type("7");
    EXPECT_EQ(Text(), "  setv va00 6710\n  setv va00 6719\n");

    selectColumn(14, 2);
    control->Copy();
    // Columns 9 and 10 are the digits of va00. The copied pieces, "10" and "19", go to one line
    // each.
    selectColumn(9, 2);
    editor->Paste();
    EXPECT_EQ(Text(), "  setv va10 6710\n  setv va19 6719\n");
    // A single text, unlike a copied column, is repeated in both lines.
    Copy("0");
    selectColumn(12, 4);
    editor->Paste();
    EXPECT_EQ(Text(), "  setv va10 0\n  setv va19 0\n");
}

TEST_F(EditorTyping, TextThatIsPastedAsItIsMovesNoOtherLines) {
    preferences.reformatOnPaste = false;
    editor->LoadText("scrp 1 2 3 4\n  slow\nendm\n");
    // Replaces the old endm by a text that begins with one. Although that word is new, slow has to
    // keep its two blanks, also after the pause.
    control->SetSelection(control->PositionFromLine(2), control->GetLength());
    Copy("endm\n\nscrp 1 2 3 5\n  stop\nendm");
    Press('V', wxMOD_CONTROL);
    Wait(700);
    EXPECT_EQ(Text(), "scrp 1 2 3 4\n  slow\nendm\n\nscrp 1 2 3 5\n  stop\nendm");
}

TEST_F(EditorTyping, ReformattingKeepsFoldsAndLeavesTidyTextAlone) {
    const wxString tidy = "reps 3\n    slow\nrepe\nreps 3\n    slow\nrepe";
    editor->LoadText(tidy);
    editor->ReformatDocument();
    EXPECT_FALSE(editor->IsModified());

    editor->LoadText("reps 3\nslow\nrepe\nreps 3\nslow\nrepe");
    control->FoldLine(3, wxSTC_FOLDACTION_CONTRACT);
    editor->ReformatDocument();
    EXPECT_EQ(Text(), tidy);
    // The first block was open and must not be closed by the change; the second stays closed
    // although its lines were rewritten.
    EXPECT_TRUE(control->GetFoldExpanded(0));
    EXPECT_FALSE(control->GetLineVisible(4));
    Press('M', wxMOD_CONTROL);
    EXPECT_FALSE(control->GetLineVisible(1));
}

TEST_F(EditorTyping, ReformattingReadsTheNonBreakingBlanksOfAWebPage) {
    editor->LoadText(
        wxString::FromUTF8("reps 3\n\u00a0\u00a0doif va00 eq 1\n\u00a0\u00a0\u00a0stop\nendi repe"));
    // Each of the three non-breaking blanks takes two bytes, so "st" ends at 6 + 2 = 8. Afterwards
    // eight plain blanks precede it, which makes 10.
    control->GotoPos(control->PositionFromLine(2) + 8); // behind the "st" of "stop"
    editor->ReformatDocument();
    EXPECT_EQ(Text(), "reps 3\n    doif va00 eq 1\n        stop\n    endi\nrepe");
    EXPECT_EQ(control->GetCurrentPos(), control->PositionFromLine(2) + 10);
}

TEST_F(EditorTyping, ATextWithAnOpenStringIsNotReformattedAndTheReasonIsTold) {
    const wxString text = "stop\nouts \"one\nouts \"two\" stop";
    Copy(text);
    Press('V', wxMOD_CONTROL);
    EXPECT_EQ(frame.error, ""); // nobody has asked for it
    editor->ReformatDocument();
    EXPECT_EQ(Text(), text);
    EXPECT_EQ(frame.error, "Line 2: Not reformatted, as this '\"' is never closed.");
}

TEST_F(EditorTyping, ATextKeepsItsLineEnds) {
    const std::string tidy = "reps 3\r\n    doif va00 eq 1\r\n        stop\r\n    endi\r\nrepe";
    editor->LoadText(tidy);
    editor->ReformatDocument();
    EXPECT_FALSE(editor->IsModified());

    // The 16 characters are two line breaks of two each, "    endi" with eight and "repe" with
    // four.
    control->DeleteRange(control->GetLineEndPosition(2), 16); // the last two lines
    control->GotoPos(control->GetLength());
    Type("\nendi\nrepe\n");
    // Enter writes the two-character line ends that the text already has.
    EXPECT_EQ(Text(), tidy + "\r\n");
}

TEST_F(EditorTyping, IndentationFollowsTheTabSettings) {
    const wxString spaces = "          stop\n   \n  a  b\nc";
    editor->LoadText(spaces);
    control->SetUseTabs(true);
    editor->ConvertIndentation();
    // Ten blanks become two tabs and two blanks. Shorter indentation and the blanks between words
    // stay.
    EXPECT_EQ(Text(), "\t\t  stop\n   \n  a  b\nc");
    // The conversion does not count as a change of the document.
    EXPECT_FALSE(editor->IsModified());
    control->SetUseTabs(false);
    editor->ConvertIndentation();
    EXPECT_EQ(Text(), spaces);
}

TEST_F(EditorTyping, CopiesScriptsAsOneLineAndAsHtml) {
    editor->LoadText("* Steam\nscrp 2 13 5 4\nslow * soon\nstop\nendm\n* end\n");
    editor->CopyAsSingleLine();
    // The comments and the scrp and endm around the script are left out.
    EXPECT_EQ(Clipboard(), "slow stop");
    control->SetSelection(control->PositionFromLine(2), control->PositionFromLine(2) + 4);
    editor->CopyAsHtml();
    EXPECT_TRUE(Clipboard().Contains("slow</span>")) << Clipboard();
    EXPECT_FALSE(Clipboard().Contains("stop"));
    editor->LoadText("");
    editor->CopyAsHtml();
    // With nothing to copy, the clipboard keeps what was copied before.
    EXPECT_TRUE(Clipboard().Contains("slow</span>"));
    EXPECT_EQ(editor->GetHtmlDocument(), "");

    const wxString several = "scrp 2 13 5 4 slow endm scrp 2 13 5 5 stop endm";
    editor->LoadText(several);
    editor->CopyAsSingleLine();
    // With more than one script, scrp and endm stay, as they tell the scripts apart.
    EXPECT_EQ(Clipboard(), several);
}

TEST_F(EditorTyping, MarksWordsAndBlocks) {
    // Joins the characters that carry the given mark, in the order of the text.
    const auto marked = [&](int indicator) {
        wxString words;
        for (int at = 0; at < control->GetLength(); ++at)
            if (control->IndicatorValueAt(indicator, at)) words << control->GetTextRange(at, at + 1);
        return words;
    };
    editor->LoadText("doif targ eq 1\nkill TARG * my_targ targs\nendi");
    control->GotoPos(2);
    MdiAreaStub::Settle();
    EXPECT_EQ(marked(blockMatch), "doifendi");

    PointAt(6);
    mouseAndKeyboard.MouseDblClick();
    MdiAreaStub::Settle();
    // Capital letters make no difference, but parts of longer words, as in my_targ and targs, are
    // not marked.
    EXPECT_EQ(marked(wordHighlight), "targTARG");
    EXPECT_EQ(marked(blockMatch), "");
    Press(WXK_HOME);
    MdiAreaStub::Settle();
    EXPECT_EQ(marked(wordHighlight), "");
}

TEST_F(EditorTyping, CtrlClickJumpsToTheOtherEnd) {
    editor->LoadText("gsub walk\nstop\nsubr walk\n    reps 3\n    repe\nretn * reps");
    // Holds Ctrl only around the click, so that it does not affect later input, and returns the
    // line where the caret ends up.
    const auto lineAfterClick = [&](int line, int column) {
        PointAt(control->PositionFromLine(line) + column);
        mouseAndKeyboard.KeyDown(WXK_CONTROL);
        mouseAndKeyboard.MouseClick();
        mouseAndKeyboard.KeyUp(WXK_CONTROL);
        MdiAreaStub::Settle();
        return control->GetCurrentLine();
    };
    EXPECT_EQ(lineAfterClick(0, 6), 2);
    EXPECT_EQ(lineAfterClick(2, 6), 0);
    EXPECT_EQ(lineAfterClick(3, 5), 4);
    // This reps stands in a comment, so the click leads nowhere.
    EXPECT_EQ(lineAfterClick(5, 8), 5);

    // Each script has its own labels.
    editor->LoadText("scrp 1 1 1 1\nsubr walk\nretn\nendm\nscrp 1 1 1 2\ngsub walk\nsubr walk\nretn\nendm");
    EXPECT_EQ(lineAfterClick(5, 6), 6);
}
