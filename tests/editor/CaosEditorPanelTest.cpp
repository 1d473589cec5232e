/*
 * Exercises a script editor panel from loading to saving: checks, folds and marks, jumps, undo
 * across reloads, recovery copies and the places a script can be stored. Most tests load a text,
 * change it through the control as a user would, and then ask the panel whether it counts as
 * modified. That state decides whether SaveDocument asks, whether a recovery copy exists and what
 * an owning document is told. Files go into a temporary folder, and dialogs get their answers in
 * advance, in the order in which they appear.
 */
#include "editor/EditorFixture.h"

#include <filesystem>

#include <wx/testing.h>

#include "app/Autosave.h"
#include "app/ThemeColors.h"
#include "editor/EditorMarks.h"
#include "editor/FoldLevels.h"
#include "editor/IScriptOwner.h"
#include "support/FileDialogAnswer.h"
#include "support/ModalAnswers.h"
#include "support/TestFolder.h"

namespace {

// A document that holds the script in one of its tabs. It records what the editor reports, and
// refuses to store as long as refusal has a text, which it also gives as the error.
class Owner : public IScriptOwner {
public:
    bool StoreTab(CaosEditorPanel&, const wxString& text, wxString& error) override {
        if (!refusal.empty())
            error = refusal;
        else
            stored = text;
        return refusal.empty();
    }
    void TabModified(CaosEditorPanel&, bool isModified) override { modified = isModified; }
    void TabClosed(CaosEditorPanel&) override { closed = true; }
    wxString OwnerPath() const override { return "/agents/toy.agents"; }
    wxString GetUnsavedName() const override { return "toy.agents"; }

    wxString stored;
    wxString refusal;
    bool modified = false;
    bool closed = false;
};

class EditorCaosEditorPanel : public EditorFixture {
protected:
    // A copy counts as present when its information can be read; the information itself is
    // dropped.
    static bool HasCopy(const wxString& base) {
        AutosaveInfo info;
        return Autosave::ReadInfo(base, info);
    }
    // MarkerGet gives a set of bits and the shift binds tighter than "&", so this tests the one
    // bit of the marker.
    bool IsMarked(int marker, int line) { return control->MarkerGet(line) & 1 << marker; }

    TestFolder folder;
    Owner owner;
};

} // namespace

TEST_F(EditorCaosEditorPanel, LoadsChecksAndFolds) {
    editor->LoadText("doif va00 eq 1\nbogus\nendi\n");
    EXPECT_FALSE(editor->IsModified());
    // Loading is not a step of the user, so undo must not lead back to the empty text before it.
    EXPECT_FALSE(control->CanUndo());
    ASSERT_EQ(editor->diagnostics.size(), 1u);
    EXPECT_EQ(editor->diagnostics[0].line, 2);
    EXPECT_TRUE(control->IndicatorValueAt(findingSquiggle, control->PositionFromLine(1)));
    EXPECT_FALSE(control->IndicatorValueAt(findingSquiggle, 0));
    EXPECT_EQ(control->GetFoldLevel(0), foldLevelBase | foldHeaderFlag);

    preferences.showTickBoundaries = true;
    editor->LoadText("*# Pray-File \"a\"\n*# b\ninst\nwait 5\nstop");
    // The two "*#" lines at the start form a block that is folded on loading, so its second line
    // is hidden.
    EXPECT_FALSE(control->GetLineVisible(1));
    EXPECT_TRUE(IsMarked(tickMarker, 3));
    preferences.showTickBoundaries = false;
    // A changed setting does not reach an open editor by itself; the old marks go when the
    // preferences are applied.
    editor->ApplyPreferences(CurrentThemeColors());
    EXPECT_FALSE(IsMarked(tickMarker, 3));

    // A jump opens the fold around its line.
    CaosEditorPanel::GoToLine(editor, 1);
    EXPECT_TRUE(control->GetLineVisible(1));
    EXPECT_EQ(control->GetCurrentLine(), 1);
    EXPECT_TRUE(IsMarked(flashMarker, 1));
    // The flash is temporary, and this wait is long enough for it to end.
    Wait(450);
    EXPECT_FALSE(IsMarked(flashMarker, 1));
}

TEST_F(EditorCaosEditorPanel, AJumpShowsTheLinesAround) {
    editor->LoadText(wxString('\n', 500));
    // Gives the row in the view, counted from its top. Display lines are compared, since folded
    // lines take up no row.
    const auto rowAfterJump = [&](int line) {
        CaosEditorPanel::GoToLine(editor, line);
        return control->VisibleFromDocLine(line) - control->GetFirstVisibleLine();
    };
    const int middle = control->LinesOnScreen() / 2;
    EXPECT_NEAR(rowAfterJump(300), middle, 1);
    EXPECT_NEAR(rowAfterJump(100), middle, 1);
    EXPECT_NEAR(rowAfterJump(103), middle + 3, 1); // the view stays
}

TEST_F(EditorCaosEditorPanel, AReloadKeepsThePlaceAndCanBeUndone) {
    wxString text;
    for (int i = 0; i < 100; ++i)
        text << "doif va00 eq 1\n    setv va01 " << i << "\nendi\n";
    editor->LoadText(text);
    control->FoldLine(control->LineFromPosition(0) + 3, wxSTC_FOLDACTION_CONTRACT);
    control->GotoPos(control->PositionFromLine(151) + 6);
    MdiAreaStub::Settle();
    const int row = control->VisibleFromDocLine(151) - control->GetFirstVisibleLine();

    // Two new lines at the front move everything down by two: the caret's line goes from 151 to
    // 153 and the folded block from 3 to 5. Finding the fold by the text of its first line would
    // not do, because the blocks all begin with the same "doif".
    editor->ReplaceTextPreservingView("stop\nstop\n" + text);
    EXPECT_EQ(control->GetCurrentPos(), control->PositionFromLine(153) + 6);
    EXPECT_EQ(control->VisibleFromDocLine(153) - control->GetFirstVisibleLine(), row);
    EXPECT_TRUE(IsMarked(flashMarker, 153));
    EXPECT_TRUE(control->GetFoldExpanded(2));
    EXPECT_FALSE(control->GetFoldExpanded(5)); // the second of many blocks that begin alike
    EXPECT_FALSE(editor->IsModified());
    // The reload is a step that can be undone. The text then differs from the file again, so it
    // counts as modified.
    control->Undo();
    EXPECT_EQ(Text(), text);
    EXPECT_TRUE(editor->IsModified());
}

TEST_F(EditorCaosEditorPanel, ATextFromBeforeAReloadAsksBeforeItReplacesTheNewFile) {
    wxString error;
    ASSERT_TRUE(editor->LoadFile(folder.Write("a.cos", "1"), error)) << error;
    // After the loop the file has "333", and two undo steps lead back through "22" to "1", both
    // texts from before a reload.
    for (const char* text : {"22", "333"}) {
        folder.Write("a.cos", text);
        editor->Reload(false);
    }
    // Saves with the given answers and compares the file afterwards. An empty list stands for a
    // save that asks nothing.
    const auto save = [&](std::initializer_list<int> answers, const std::string& onDisk) {
        const ModalAnswers questions(answers);
        editor->Save(false);
        EXPECT_EQ(folder.Read("a.cos"), onDisk) << Text();
    };
    // This brings back "22", which the file had before the last reload. Saving it would silently
    // replace the newer "333", so the editor asks, and No leaves the file alone.
    editor->Undo();
    save({wxID_NO}, "333");
    editor->Undo();
    save({wxID_NO}, "333");
    editor->Redo();
    editor->Redo();
    // Typing after the newest text builds on what the file has, so saving "3333" needs no
    // question. The same holds for undoing that typing.
    control->AppendText("3");
    save({}, "3333");
    control->Undo();
    save({}, "333");

    editor->Undo();
    // Yes makes the older "22" the text of the file. From then on the later "333" is the one that
    // asks, while "222", typed on top of "22", is saved without a question.
    save({wxID_YES}, "22");
    editor->Redo();
    save({wxID_NO}, "22");
    editor->Undo();
    control->AppendText("2");
    save({}, "222");

    // The new file has had nothing but this text.
    ASSERT_TRUE(editor->SaveToFile(folder.Path("b.cos"), error)) << error;
    control->Undo();
    // The text is back at "1", from before both reloads, but the editor now saves to b.cos, so it
    // is written there without a question and a.cos keeps "222".
    editor->Undo();
    save({}, "222");
    EXPECT_EQ(folder.Read("b.cos"), "1");
}

TEST_F(EditorCaosEditorPanel, RecoveredWorkStaysModifiedWhateverIsUndone) {
    editor->LoadText("setv va00 1\nstop\n");
    control->SetSelection(3, 7);
    // Marking the text as modified must leave the selection alone, which the next checks look at.
    editor->SetModified(true);
    EXPECT_TRUE(editor->IsModified());
    EXPECT_EQ(control->GetSelectionStart(), 3);
    EXPECT_EQ(control->GetSelectionEnd(), 7);
    // Characters 3 to 6 are "v va", so "setv va00 1" becomes "setx00 1". Undoing everything gives
    // the loaded text back, but it still counts as modified, because recovered work has not been
    // saved anywhere yet.
    control->ReplaceSelection("x");
    while (control->CanUndo())
        control->Undo();
    EXPECT_EQ(Text(), "setv va00 1\nstop\n");
    EXPECT_TRUE(editor->IsModified());
    while (control->CanRedo())
        control->Redo();
    EXPECT_EQ(Text(), "setx00 1\nstop\n");
    editor->SetModified(false);
    EXPECT_FALSE(editor->IsModified());
}

TEST_F(EditorCaosEditorPanel, SavesWhatTheGamesCanRead) {
    editor->LoadText(wxString::FromUTF8("outs \"caf\u00e9\"\nstop"));
    control->AppendText("\n");
    wxString error;
    const wxString path = folder.Path("a.cos");
    ASSERT_TRUE(editor->SaveToFile(path, error)) << error;
    // The accented letter is written as the single byte E9, not as UTF-8, and lines end with a
    // carriage return and a line feed.
    EXPECT_EQ(folder.Read("a.cos"), "outs \"caf\xe9\"\r\nstop\r\n");
    EXPECT_EQ(frame.watched, path);
    EXPECT_EQ(editor->GetDocumentPath(), path);
    EXPECT_FALSE(editor->IsModified());

    // A character that the games do not know, and a file that became read-only.
    control->AppendText(wxString::FromUTF8("* \u4f60"));
    EXPECT_FALSE(editor->SaveToFile(path, error));
    // The unknown character is on the third line, and the message has to name that line.
    EXPECT_NE(error.find("3"), wxString::npos) << error;
    control->Undo();
    control->AppendText("kill ownr");
    std::filesystem::permissions(folder.path / "a.cos", std::filesystem::perms::owner_read);
    EXPECT_FALSE(editor->SaveToFile(path, error));
    EXPECT_TRUE(error.Contains("Permission denied")) << error;
    EXPECT_TRUE(editor->IsModified());
    // Neither failed save may have touched the file.
    EXPECT_EQ(folder.Read("a.cos"), "outs \"caf\xe9\"\r\nstop\r\n");
}

TEST_F(EditorCaosEditorPanel, SavesNoPictureAsText) {
    using namespace std::literals;
    const std::pair<std::string, const char*> cases[] = {
        {"BM\n\n\0\0\n\0x"s, "first on line 3."}, {"stop\n\0\0"s, nullptr}, {"stop\n"s, nullptr}};
    for (const auto& [content, place] : cases) {
        wxString error;
        ASSERT_TRUE(editor->LoadFile(folder.Write("a.bmp", content), error)) << error;
        editor->MarkModified();
        EXPECT_EQ(editor->SaveToFile(folder.Path("a.bmp"), error), !place) << error;
        if (!place) continue;
        EXPECT_TRUE(error.Contains(place)) << error;
        EXPECT_EQ(folder.Read("a.bmp"), content);
    }
}

// Not even the program could open it again, and an agent's pictures would be gone.
TEST_F(EditorCaosEditorPanel, SavesNoScriptAsAnAgentOrCob) {
    control->AppendText("stop");
    // The capital letter shows that the extension is recognised in any case. One of the two files
    // exists and the other does not, and both are refused.
    folder.Write("toy.Agents", "PRAY");
    for (const char* name : {"toy.Agents", "new.cob"}) {
        wxString error;
        EXPECT_FALSE(editor->SaveToFile(folder.Path(name), error)) << name;
        EXPECT_TRUE(error.Contains(".cos")) << error;
    }
    EXPECT_EQ(folder.Read("toy.Agents"), "PRAY");
    EXPECT_FALSE(wxFileExists(folder.Path("new.cob")));
    EXPECT_TRUE(editor->IsModified());
    // A refused save must not tie the editor to the path either.
    EXPECT_EQ(editor->GetDocumentPath(), "");
}

TEST_F(EditorCaosEditorPanel, KeepsARecoveryCopyWhileThereAreChanges) {
    // A script without a file has its copy filed under the document's id; once it is saved, the
    // copy goes by the file's path.
    const wxString untitled = Autosave::PathForUntitled(editor->documentId);
    editor->LoadText("stop\n");
    control->AppendText("x");
    // The copy is written after a delay, so the test waits for it. Its removal takes effect at
    // once and is checked directly.
    EXPECT_TRUE(WaitUntil([&] { return HasCopy(untitled); }));
    control->Undo();
    EXPECT_FALSE(HasCopy(untitled)); // nothing would come back but the saved text
    control->Redo();
    EXPECT_TRUE(WaitUntil([&] { return HasCopy(untitled); }));

    wxString error;
    const wxString path = folder.Path("a.cos");
    ASSERT_TRUE(editor->SaveToFile(path, error));
    EXPECT_FALSE(HasCopy(untitled));
    editor->MarkModified();
    EXPECT_TRUE(WaitUntil([&] { return HasCopy(Autosave::PathForDocument(path)); }));
    editor->Destroy();
    // The panel is gone, so the frame must not hand it out as the active editor any more.
    frame.editor = nullptr;
    EXPECT_FALSE(HasCopy(Autosave::PathForDocument(path)));
}

TEST_F(EditorCaosEditorPanel, ARecoveredScriptRemembersTheGameThatGaveIt) {
    editor->BindToGame(GameVersion::CV);
    control->AppendText("stop");
    editor->KeepUnsavedWork();
    AutosaveInfo copy;
    ASSERT_TRUE(Autosave::ReadInfo(Autosave::PathForUntitled(editor->documentId), copy));
    // Another game is set in between, so that CV can only come back from the copy.
    editor->BindToGame(GameVersion::C1);
    wxString error;
    ASSERT_TRUE(editor->Recover(copy, error)) << error;
    EXPECT_EQ(editor->GetGameVersion(), GameVersion::CV);
    EXPECT_TRUE(editor->GetOrigin().isInGame);
    EXPECT_EQ(Text(), "stop");
    ASSERT_TRUE(editor->SaveToFile(folder.Path("mine.cos"), error)) << error;
    EXPECT_EQ(editor->GetGameVersion(), GameVersion::CV);
    EXPECT_TRUE(editor->GetOrigin().isInGame);
}

TEST_F(EditorCaosEditorPanel, ATextThatCountsAsUnsavedIsUndoneAsBefore) {
    editor->LoadText("stop");
    control->AppendText(" one");
    // Makes "stop one" the saved state; MarkModified then has to override this without adding a
    // step that undo would stop at.
    editor->SetModified(false);
    editor->MarkModified();
    EXPECT_TRUE(editor->IsModified());
    editor->Undo();
    EXPECT_EQ(Text(), "stop");
    editor->Redo();
    EXPECT_EQ(Text(), "stop one");
    EXPECT_TRUE(editor->IsModified());
}

TEST_F(EditorCaosEditorPanel, ATextThatCountsAsUnsavedKeepsItsCopyAndWhatCanBeRedone) {
    const wxString untitled = Autosave::PathForUntitled(editor->documentId);
    editor->LoadText("1");
    // Each round declares the present text saved and then replaces it. At the end "12" is the
    // saved state in the middle of the history, with "1" before it and "123" after it.
    for (const char* text : {"12", "123"}) {
        editor->SetModified(false);
        SetCodeText(*control, text);
    }
    for (int i = 0; i < 2; ++i)
        control->Undo();
    ASSERT_TRUE(WaitUntil([&] { return HasCopy(untitled); }));
    // Marking twice in the middle of the history must keep both the steps that can be redone and
    // the recovery copy.
    for (int i = 0; i < 2; ++i)
        editor->MarkModified();
    EXPECT_TRUE(HasCopy(untitled));
    for (const char* text : {"1", "12", "123"}) {
        EXPECT_EQ(Text(), text);
        EXPECT_TRUE(editor->IsModified()) << text << ", which includes the state that was saved";
        control->Redo();
    }
}

TEST_F(EditorCaosEditorPanel, TheOwnersCopyHasTheTextOfATab) {
    const wxString own = Autosave::PathForUntitled(editor->documentId);
    control->AppendText("stop");
    editor->KeepUnsavedWork();
    EXPECT_TRUE(HasCopy(own));
    // The first copy has to go, or it could not be seen whether a second one was written.
    Autosave::Remove(own);
    editor->SetOrigin(ScriptOrigin::InDocument(owner));
    control->AppendText("\nstop");
    editor->KeepUnsavedWork();
    EXPECT_FALSE(HasCopy(own));
}

TEST_F(EditorCaosEditorPanel, AnotherIndentationIsNoChangeOfTheUser) {
    editor->LoadText("doif 1 eq 1\n\tstop\nendi");
    control->SetTabWidth(4);
    control->SetUseTabs(false);
    editor->ConvertIndentation();
    EXPECT_EQ(Text(), "doif 1 eq 1\n    stop\nendi");
    EXPECT_FALSE(editor->IsModified());
    control->AppendText("\n");
    control->SetUseTabs(true);
    editor->ConvertIndentation();
    // Converting must not reset the state either: the appended line is still a change of the user.
    EXPECT_TRUE(editor->IsModified());
}

TEST_F(EditorCaosEditorPanel, AsksBeforeItsChangesAreLost) {
    editor->SetTitle("Toy");
    EXPECT_TRUE(editor->SaveDocument()); // nothing to ask
    control->AppendText("stop");

    wxTEST_DIALOG(EXPECT_FALSE(editor->SaveDocument()), wxExpectModal<wxMessageDialog>(wxID_CANCEL));
    // True means that the caller may go on, not that something was saved: No gives up the changes.
    // Cancel in either dialog gives false.
    wxTEST_DIALOG(EXPECT_TRUE(editor->SaveDocument()), wxExpectModal<wxMessageDialog>(wxID_NO));
    wxTEST_DIALOG(EXPECT_FALSE(editor->SaveDocument()), wxExpectModal<wxMessageDialog>(wxID_YES),
                  wxExpectModal<wxFileDialog>("", wxID_CANCEL));
    EXPECT_TRUE(editor->IsModified());
    wxTEST_DIALOG(EXPECT_TRUE(editor->SaveDocument()), wxExpectModal<wxMessageDialog>(wxID_YES),
                  FileDialogAnswer(folder.Path("toy")));
    // The name was given without an extension, so ".cos" was added.
    EXPECT_EQ(folder.Read("toy.cos"), "stop");
    EXPECT_EQ(editor->GetCaption(), "toy.cos");
}

TEST_F(EditorCaosEditorPanel, SavesIntoTheDocumentThatOwnsTheScript) {
    editor->SetOrigin(ScriptOrigin::InDocument(owner));
    // The script is not a file of its own, so there is nothing to reload or to watch.
    EXPECT_EQ(editor->GetReloadSource(), "");
    EXPECT_TRUE(editor->GetFiles().empty());
    control->AppendText("stop");
    EXPECT_TRUE(owner.modified);
    owner.refusal = "No.";
    // The second dialog reports the refusal. The script stays modified, so a later attempt asks
    // again.
    wxTEST_DIALOG(EXPECT_FALSE(editor->SaveDocument()), wxExpectModal<wxMessageDialog>(wxID_YES),
                  wxExpectModal<wxMessageDialog>(wxID_OK));
    EXPECT_TRUE(editor->IsModified());
    owner.refusal = "";
    wxTEST_DIALOG(EXPECT_TRUE(editor->SaveDocument()), wxExpectModal<wxMessageDialog>(wxID_YES));
    EXPECT_EQ(owner.stored, "stop");
    EXPECT_FALSE(owner.modified);
    editor->ShowStatus(); // as after each change of the caret or the marks
    EXPECT_EQ(frame.status, "Stored in toy.agents, which is not saved yet");
    EXPECT_EQ(folder.EntryCount(), 0u);

    wxString error;
    // Saving to a file of its own takes the script out of the document, which is told that the tab
    // is closed.
    EXPECT_TRUE(editor->SaveToFile(folder.Path("a.cos"), error));
    EXPECT_TRUE(owner.closed);
    EXPECT_FALSE(editor->HasOwner());
}

TEST_F(EditorCaosEditorPanel, SavesIntoTheAgentOrCobFileThatHoldsTheScript) {
    // The length is given because a string made from the bare literal would end at its first zero
    // byte.
    const std::string cob = "cob2agnt" + std::string("\x20\0\0\0", 4) + std::string(26, '\0');
    const wxString path = folder.Write("toy.cob", cob + std::string(6, '\0'));
    editor->SetOrigin(ScriptOrigin::InContainer(path, "cob2:1:install", ""));
    control->AppendText("inst\nstop");
    // The file has a single entry, numbered 0, so entry 1 cannot be found. The second dialog tells
    // so, and the changes are kept.
    wxTEST_DIALOG(EXPECT_FALSE(editor->SaveDocument()), wxExpectModal<wxMessageDialog>(wxID_YES),
                  wxExpectModal<wxMessageDialog>(wxID_OK));
    EXPECT_TRUE(editor->IsModified());

    editor->SetOrigin(ScriptOrigin::InContainer(path, "cob2:0:install", ""));
    wxTEST_DIALOG(EXPECT_TRUE(editor->SaveDocument()), wxExpectModal<wxMessageDialog>(wxID_YES));
    EXPECT_FALSE(editor->IsModified());
    EXPECT_EQ(frame.watched, path);
    // Line breaks are stored as commas here, so "inst" and "stop" end up on one line.
    EXPECT_NE(folder.Read("toy.cob").find("inst,stop"), std::string::npos);
}

TEST_F(EditorCaosEditorPanel, PlainTextLosesAllMarksAndKeepsItsLines) {
    preferences.showTickBoundaries = true;
    // Has something for every kind of mark: a block that folds, an unknown word, a tick and uneven
    // spacing. Plain text mode has to clear the first three and reformatting must leave the last.
    const std::string text = "*# a\n*# b\nbogus\nwait 1\n  stop stop";
    editor->LoadText(text);
    editor->SetPlainTextMode(owner);
    EXPECT_EQ(editor->GetOrigin().Describe(), owner.OwnerPath());
    EXPECT_TRUE(control->GetAllLinesVisible());
    EXPECT_TRUE(editor->diagnostics.empty());
    EXPECT_FALSE(control->IndicatorValueAt(findingSquiggle, control->PositionFromLine(2)));
    EXPECT_FALSE(IsMarked(tickMarker, 3));
    EXPECT_EQ(control->GetFoldLevel(0), foldLevelBase);

    editor->ReformatDocument(); // the menu offers it for every script tab
    EXPECT_EQ(Text(), text);
}
