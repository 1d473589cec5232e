/*
 * Plays both the user and other programs that write the same files, and checks when the main
 * window asks about a change, when it holds the question back and which texts count as unsaved. A
 * question waits while the keyboard focus is in an editor's text, so the tests set the focus there
 * to delay it and call LeaveEditor to let it come. ModalAnswers supplies the buttons for the
 * dialogs in order and records their messages. The waits are part of the tests: a file must have
 * been seen by a scan before it is changed, and a pause afterwards shows that no question comes.
 */
#include "safety/FileChangeWatcher.h"

#include <wx/aui/framemanager.h>

#include "app/CommandIds.h"
#include "cobeditor/CobEditorPanel.h"
#include "cobeditor/CobMenus.h"
#include "cobeditor/CobNodes.h"
#include "formats/SampleAgents.h"
#include "formats/SampleCobs.h"
#include "panes/ScriptoriumPanel.h"
#include "support/FileDialogAnswer.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "support/TestFolder.h"
#include "window/ExportFile.h"

namespace {

class SafetyFileWatcher : public MainWindowTest {
protected:
    SafetyFileWatcher() {
        // The file must exist before it is opened, and the focus must leave the text before the
        // wait, or each test would begin with its questions held back.
        folder.Write("Game/Toy.cos", "inst\n");
        frame->OpenFile(wxString::FromUTF8((folder.path / "Game/Toy.cos").string()));
        Settle();
        LeaveEditor();
        Wait(1700); // the next scan sees the file
    }

    // Means the script in front at the moment of the call, so it changes when another document is
    // opened or activated.
    wxString Text() { return frame->GetActiveCaosEditor()->control->GetText(); }
    void LeaveEditor() {
        Find<OutputPanel>(frame->GetChildren(), [](auto&) { return true; })->textCtrl->SetFocus();
        Settle();
    }

    // Script 2 2 2 2 of the folder "Boot", or another one with equal numbers.
    CaosEditorPanel& FetchBootstrapScript(int number = 2) {
        ScriptoriumPanel& panel = *frame->ShowScriptorium();
        // The folder is read anew on each call, so files written just before are found. "Boot"
        // must have been written by then, and the fetched script ends up in front.
        panel.LoadBootstrap(folder.Path("Boot"));
        panel.SelectScript(number, number, number, number);
        panel.FetchSelectedScript();
        Settle();
        return *frame->GetActiveCaosEditor();
    }

    TestFolder folder;
};

} // namespace

TEST_F(SafetyFileWatcher, AsksOnceForEachWayToChangeAFile) {
    // Each way pairs the text expected in the editor with the steps that bring it to disk. They
    // differ in what happens in the folder: a write, a rename within it, a move into it, or the
    // loss of the folder itself.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"written in place\n", [&] { folder.Write("Game/Toy.cos", "written in place\n"); }},
        {"saved by renaming\n",
         [&] {
             folder.Write("Game/Toy.tmp", "saved by renaming\n");
             std::filesystem::rename(folder.path / "Game/Toy.tmp", folder.path / "Game/Toy.cos");
         }},
        {"moved in\n",
         [&] {
             folder.Write("Toy.cos", "moved in\n");
             std::filesystem::rename(folder.path / "Toy.cos", folder.path / "Game/Toy.cos");
         }},
        {"another folder\n",
         [&] {
             // Whatever was watching the old folder has lost it, though the new one has the same
             // path.
             std::filesystem::remove_all(folder.path / "Game");
             folder.Write("Game/Toy.cos", "another folder\n");
         }},
        {"in the new folder\n",
         [&] {
             Wait(1500); // the next scan sees it
             folder.Write("Game/Toy.cos", "in the new folder\n");
         }},
    };
    for (const auto& [text, change] : ways) {
        // One answer for each pass, with a fresh list of messages, so that the comparison below
        // sees this change alone.
        ModalAnswers answers{wxID_YES};
        change();
        EXPECT_TRUE(WaitUntil([&] { return Text() == text; })) << text;
        // Leaves time for a second question about the same change, which the comparison of the
        // whole list would reveal.
        Wait(600);
        EXPECT_EQ(answers.messages,
                  std::vector<wxString>{"'Toy.cos' was modified outside the editor.\n\nReload the file?"});
        // Makes sure that the focus is outside the text again, or the next question would be held
        // back.
        LeaveEditor();
    }
}

TEST_F(SafetyFileWatcher, KeepsQuietAboutOwnSavesAndWhileTheUserWrites) {
    // Modify adds a second "inst" line, and the program then writes the file itself, which is no
    // change by others.
    Modify(*frame->GetActiveCaosEditor());
    Choose(CommandId::FileSave);
    Wait(800); // no question

    // With the focus in the text the change is noticed but the question has to wait.
    frame->GetActiveCaosEditor()->control->SetFocus();
    folder.Write("Game/Toy.cos", "by somebody else\n");
    Wait(800);
    ModalAnswers answers{wxID_NO};
    LeaveEditor();
    EXPECT_TRUE(WaitUntil([&] { return !answers.messages.empty(); }));
    // The answer was No, so the text is still the one the user saved.
    EXPECT_EQ(Text(), "inst\ninst\n");
}

TEST_F(SafetyFileWatcher, NoKeyAnswersAQuestionByAccident) {
    frame->OpenFile(folder.Write("glow.glsl", "old\n"));
    Settle();
    // Document 0 is the script opened by the fixture, so the shader is document 1.
    auto* source =
        Find<wxStyledTextCtrl>(frame->GetDocument(1)->GetPanel()->GetChildren(), [](auto&) { return true; });
    source->SetFocus();
    // The unsaved line makes the later question warn of its loss.
    source->AppendText("typed\n");
    Wait(1700); // the next scan sees the file
    folder.Write("glow.glsl", "by somebody else\n");
    Wait(800); // no question

    ModalAnswers answers{wxID_NO};
    LeaveEditor();
    EXPECT_TRUE(WaitUntil([&] { return !answers.messages.empty(); }));
    EXPECT_TRUE(answers.messages[0].Contains("Your unsaved changes will be lost."));
}

TEST_F(SafetyFileWatcher, WhoTurnsToAChangedTextIsAskedBeforeTyping) {
    frame->OpenFile(folder.Write("Game/Other.cos", "other\n"));
    Settle();
    Wait(1700); // the next scan sees the file
    folder.Write("Game/Toy.cos", "newer\n");
    folder.Write("Game/Other.cos", "newer, too\n");
    Wait(800); // no question

    // Stands for switching back to this program from another one, a moment at which a waiting
    // question may come.
    wxActivateEvent backInTheProgram(wxEVT_ACTIVATE_APP, true);
    wxTheApp->ProcessEvent(backInTheProgram);
    // The key arrives right after the switch, so the user is already typing and the question must
    // go on waiting.
    wxKeyEvent typed(wxEVT_CHAR_HOOK);
    frame->GetActiveCaosEditor()->control->ProcessWindowEvent(typed);
    Wait(800); // no question: the user types

    // One answer for each of the two files, though only the text in front may use one up at first.
    ModalAnswers answers{wxID_YES, wxID_YES};
    wxTheApp->ProcessEvent(backInTheProgram);
    EXPECT_TRUE(WaitUntil([&] { return Text() == "newer, too\n"; }));
    Wait(800);
    EXPECT_EQ(answers.messages.size(), 1u); // none about the other text
    // Bringing the other text to the front is what releases its question.
    frame->ActivateDocument(0);
    EXPECT_TRUE(WaitUntil([&] { return Text() == "newer\n"; }));
}

TEST_F(SafetyFileWatcher, AShaderIsBuiltFromTheNewText) {
    frame->OpenFile(folder.Write("glow.glsl", "old\n"));
    const wxWindowList& controls = frame->GetDocument(1)->GetPanel()->GetChildren();
    folder.Write("glow.glsl", "newer\n");
    const ModalAnswers answers{wxID_YES};
    // No wait comes between the write and the click, so the button itself has to look at the file
    // and ask before it builds.
    auto* compile = Find<wxButton>(controls, [](auto& button) { return button.GetLabel() == "Compile"; });
    wxCommandEvent click(wxEVT_BUTTON, compile->GetId());
    compile->ProcessWindowEvent(click);
    EXPECT_EQ(Find<wxStyledTextCtrl>(controls, [](auto&) { return true; })->GetText(), "newer\n");
}

TEST_F(SafetyFileWatcher, ANewTextIsUsedThoughOtherScriptsOfItsFileHaveGone) {
    folder.Write("Boot/one.cos", "scrp 1 1 1 1\nstop\nendm\nscrp 2 2 2 2\nslow\nendm\n");
    // This tab stays open while the rewritten file below no longer holds its script.
    const CaosEditorPanel& gone = FetchBootstrapScript(1);
    FetchBootstrapScript(2);
    const wxString path = folder.Write("Boot/one.cos", "scrp 2 2 2 2\ninst\nendm\n");
    ModalAnswers answers{wxID_YES};
    // True means that the caller may go on and use the text of this file. The single answer
    // belongs to the script in front.
    EXPECT_TRUE(frame->AskAboutChanges(path));
    EXPECT_EQ(Text(), "scrp 2 2 2 2\ninst\nendm\n");
    // Its text is nowhere on disk any more, so it has to count as unsaved.
    EXPECT_TRUE(gone.IsModified());
}

TEST_F(SafetyFileWatcher, ATextWhoseFileHasGoneIsUsedWithoutAQuestion) {
    frame->GetActiveCaosEditor()->control->SetFocus();
    std::filesystem::remove(folder.path / "Game/Toy.cos");
    // There is nothing to reload, so the caller may go on at once, without a dialog.
    EXPECT_TRUE(frame->AskAboutChanges(folder.Path("Game/Toy.cos")));

    ModalAnswers answers{wxID_NO};
    LeaveEditor();
    EXPECT_TRUE(WaitUntil([&] { return !answers.messages.empty(); })) << "it has only waited";
}

TEST_F(SafetyFileWatcher, SaveAsCopiesTheNewText) {
    frame->GetActiveCaosEditor()->control->SetFocus(); // the question waits
    folder.Write("Game/Toy.cos", "by somebody else\n");
    // The dialogs must come in this order: first the question about reloading, then the choice of
    // the new file. The copy therefore holds the text from disk, written with CRLF line ends.
    wxTEST_DIALOG(Choose(CommandId::FileSaveAs), wxExpectModal<wxMessageDialog>(wxID_YES),
                  FileDialogAnswer(folder.Path("Copy.cos")));
    EXPECT_EQ(folder.Read("Copy.cos"), "by somebody else\r\n");

    // The tab now belongs to Copy.cos. As it has been edited, Save As asks nothing about the
    // change on disk and writes what the editor shows.
    Modify(*frame->GetActiveCaosEditor());
    folder.Write("Copy.cos", "once more\n");
    wxTEST_DIALOG(Choose(CommandId::FileSaveAs), FileDialogAnswer(folder.Path("Mine.cos")));
    EXPECT_NE(folder.Read("Mine.cos").find("somebody"), std::string::npos) << "an edited text is meant itself";
}

TEST_F(SafetyFileWatcher, SaveAsCopiesTheNewTextOfAScriptInAFile) {
    folder.Write("Boot/one.cos", "scrp 2 2 2 2\nslow\nendm\n");
    FetchBootstrapScript().control->SetFocus(); // the question waits
    folder.Write("Boot/one.cos", "scrp 2 2 2 2\ninst\nendm\n");
    // A script within a file follows the same order as a whole file: reload first, then copy.
    wxTEST_DIALOG(Choose(CommandId::FileSaveAs), wxExpectModal<wxMessageDialog>(wxID_YES),
                  FileDialogAnswer(folder.Path("Copy.cos")));
    EXPECT_NE(folder.Read("Copy.cos").find("inst"), std::string::npos);
}

TEST_F(SafetyFileWatcher, TextThatTheUserKeptAgainstTheDiskIsUnsaved) {
    // No keeps the text against the disk, and Cancel stops the closing that follows.
    ModalAnswers answers{wxID_NO, wxID_CANCEL};
    folder.Write("Game/Toy.cos", "by somebody else\n");
    // Nothing was typed, so the refusal alone makes the text unsaved.
    EXPECT_TRUE(WaitUntil([&] { return frame->GetActiveCaosEditor()->IsModified(); }));
    Choose(CommandId::FileClose);
    EXPECT_EQ(answers.messages.size(), 2u) << "the second one asks about unsaved changes";
    EXPECT_TRUE(frame->GetActiveCaosEditor());
}

TEST_F(SafetyFileWatcher, ATextThatTheUserKeptAgainstTheDiskStaysUnsavedWhateverIsUndone) {
    wxStyledTextCtrl* script = frame->GetActiveCaosEditor()->control;
    frame->OpenFile(folder.Write("glow.glsl", "old\n"));
    auto* source =
        Find<wxStyledTextCtrl>(frame->GetDocument(1)->GetPanel()->GetChildren(), [](auto&) { return true; });
    frame->OpenFile(folder.Write("pump.cob", "cob2" + CobAgentBlock("Pump", "inst")));
    // The third text is a script that lives inside a cob and has a tab of its own.
    frame->GetActiveCobEditor()->RunCommand(CobCommand::OpenScript, NodeKey{CobNode::InstallScript});
    Settle();
    wxStyledTextCtrl* tab = frame->GetActiveCaosEditor()->control;
    for (wxStyledTextCtrl* text : {script, source, tab})
        text->AppendText("typed\n");
    LeaveEditor();
    Wait(1700); // the next scan sees the files

    // Each of the three texts is asked about by itself, and each is kept.
    ModalAnswers answers{wxID_NO, wxID_NO, wxID_NO};
    folder.Write("Game/Toy.cos", "by somebody else\n");
    folder.Write("glow.glsl", "by somebody else\n");
    folder.Write("pump.cob", "cob2" + CobAgentBlock("Pump", "stop"));
    EXPECT_TRUE(WaitUntil([&] { return answers.messages.size() == 3; }));
    // Undo leads back to the text that was once loaded, which an editor would usually take for the
    // saved state. The files hold something else by now, so the documents must stay modified.
    for (wxStyledTextCtrl* text : {script, source, tab})
        text->Undo();
    EXPECT_EQ(script->GetText() + source->GetText() + tab->GetText(), "inst\nold\ninst");
    for (int i = 0; i < 3; ++i)
        EXPECT_TRUE(frame->GetDocument(i)->IsModified()) << frame->GetDocumentInfo(i);
}

TEST_F(SafetyFileWatcher, ClosingAsksAboutATextThatNobodyEditedOnlyWhenItsFileHasGone) {
    frame->GetActiveCaosEditor()->control->SetFocus(); // no question about the file
    folder.Write("Game/Toy.cos", "by somebody else\n");
    // Nobody edited the text and a newer one is on disk, so closing loses nothing and needs no
    // question.
    Choose(CommandId::FileClose);
    EXPECT_EQ(frame->GetDocumentCount(), 0);

    frame->OpenFile(folder.Path("Game/Toy.cos"));
    // No wait follows the removal, so closing has to find out for itself that the file is gone.
    // The tab then holds the only copy of the text.
    std::filesystem::remove(folder.path / "Game/Toy.cos");
    ModalAnswers answers{wxID_CANCEL};
    Choose(CommandId::FileClose);
    EXPECT_EQ(answers.messages, std::vector<wxString>{"Save changes to 'Toy.cos'?\n\nIts file is no longer in " +
                                                      folder.Path("Game") + ". Saving writes it there again."});
    // Cancel leaves the document open.
    EXPECT_EQ(frame->GetDocumentCount(), 1);
}

TEST_F(SafetyFileWatcher, OtherDocumentsFollowOwnWrites) {
    const wxString path = folder.Write("pump.cob", "cob2" + CobAgentBlock("Pump", "inst"));
    frame->OpenFile(path);
    auto& cob = *frame->GetActiveCobEditor();
    std::vector<CaosEditorPanel*> scripts;
    // Two scripts of one container are opened as tabs of their own beside the cob panel, so one
    // file has three views.
    for (const char* key : {"cob2:0:Pump:install", "cob2:0:Pump:remove"}) {
        scripts.push_back(frame->NewCaosScript(key, true));
        // The origin ties the tab to the container and to the key of the script in it; Reload then
        // takes the text from there.
        scripts.back()->SetOrigin(ScriptOrigin::InContainer(path, key, ""));
        scripts.back()->Reload(false);
    }
    // Looks the script up anew on each call, since a reload may replace the document behind it.
    const auto install = [&] { return cob.GetDocument().agents.at(0).installScripts.at(0); };
    const auto save = [&](const wxString& text) {
        // The saving tab gets the focus first, so a question about the other views has to wait
        // until LeaveEditor.
        scripts[0]->control->SetFocus();
        scripts[0]->control->SetText(text);
        scripts[0]->Save(false);
        Settle();
    };
    save("stop");
    EXPECT_EQ(install(), "stop") << "read again without a question";
    EXPECT_FALSE(cob.IsModified());
    EXPECT_TRUE(scripts[0]->control->HasFocus());

    // What has unsaved changes asks; a script whose own text stays the same does not.
    cob.MarkModified();
    // This tab holds the remove script, whose text in the file is not touched when the install
    // script is saved.
    Modify(*scripts[1]);
    save("slow");
    EXPECT_TRUE(frame->AskAboutChanges(path)) << "no question: the script in front is as its file has it";
    // Yes is for the cob panel, and No is for the remove script further below.
    ModalAnswers answers{wxID_YES, wxID_NO};
    LeaveEditor();
    EXPECT_TRUE(WaitUntil([&] { return install() == "slow"; }));
    EXPECT_EQ(answers.messages,
              std::vector<wxString>{"'pump.cob' was modified.\nYour unsaved changes will be "
                                    "lost.\n\nReload the file?"});
    EXPECT_TRUE(scripts[1]->IsModified());

    // Now the cob changes the very script that the edited tab shows, so this time the tab has to
    // ask.
    cob.GetDocument().agents.at(0).removeScript = "kill targ";
    cob.Save(false);
    LeaveEditor();
    EXPECT_TRUE(WaitUntil([&] { return answers.messages.size() == 2; }));
    EXPECT_TRUE(answers.messages.back().StartsWith("'cob2:0:Pump:remove' was modified.")) << "names the tab";
}

TEST_F(SafetyFileWatcher, TextsWhoseFileIsSavedOverStayOpenAndUnsaved) {
    folder.Write("Boot/one.cos", "scrp 1 1 1 1\nstop\nendm\nscrp 2 2 2 2\nslow\nendm\n");
    frame->OpenFile(folder.Path("Boot/one.cos"));
    CaosEditorPanel& whole = *frame->GetActiveCaosEditor();
    // The file is now open twice, as a whole and as its second script.
    CaosEditorPanel& script = FetchBootstrapScript(2);
    const wxString wholeText = whole.control->GetText();
    // The same file can be reached by a second path. A save through the link must still be
    // recognised as one over the open texts.
    std::filesystem::create_directory_symlink(folder.path / "Boot", folder.path / "Link");

    CaosEditorPanel& other = *frame->NewCaosScript("new", true);
    const auto save = [&](const std::string& line) {
        other.control->SetFocus();
        other.control->SetText("scrp 1 1 1 1\n" + line + "\nendm\n");
        wxString error;
        EXPECT_TRUE(other.SaveToFile(folder.Path("Link/one.cos"), error)) << error;
        // Checked before Settle: the tabs must be marked at once, because the new content holds
        // neither the whole text nor script 2.
        EXPECT_TRUE(whole.IsModified() && script.IsModified());
        Settle();
        LeaveEditor();
    };
    {
        // One answer for two saves: after the first No, a further save over the same file must not
        // ask again.
        ModalAnswers answers{wxID_NO};
        save("wait 1");
        EXPECT_TRUE(WaitUntil([&] { return !answers.messages.empty(); }));
        save("wait 2");
        Wait(2000); // no further question
        EXPECT_EQ(whole.control->GetText(), wholeText);

        // Writes back what the other tabs show, so they no longer differ from the disk.
        other.control->SetText(wholeText);
        wxString error;
        EXPECT_TRUE(other.SaveToFile(folder.Path("Boot/one.cos"), error)) << error;
        EXPECT_TRUE(WaitUntil([&] { return !whole.IsModified(); })) << "its text is on disk again";
    }
    ModalAnswers answers{wxID_YES};
    // After all this a change from outside must still be noticed and asked about.
    folder.Write("Boot/one.cos", "by somebody else\n");
    EXPECT_TRUE(WaitUntil([&] { return whole.control->GetText() == "by somebody else\n"; }));
}

TEST_F(SafetyFileWatcher, SaveAllWritesNoFileTwice) {
    // This tab still shows the text that the second tab is about to save over.
    const CaosEditorPanel& replaced = *frame->GetActiveCaosEditor();
    CaosEditorPanel& other = *frame->NewCaosScript("new", true);
    other.control->SetText("slow\n");
    wxString error;
    EXPECT_TRUE(other.SaveToFile(folder.Path("Game/Toy.cos"), error)) << error;
    const ModalAnswers answers{wxID_YES}; // replace it again
    // Both tabs belong to one path, but only one text can end up in the file. The replaced text is
    // written, so the other one becomes the unsaved one.
    Choose(CommandId::FileSaveAll);
    EXPECT_EQ(folder.Read("Game/Toy.cos"), "inst\r\n");
    EXPECT_FALSE(replaced.IsModified());
    EXPECT_TRUE(other.IsModified());
}

TEST_F(SafetyFileWatcher, AnExportOverAnOpenFileLeavesItsTextUnsaved) {
    frame->GetActiveCaosEditor()->control->SetFocus(); // no question
    // The export goes to the path of the open script, and its text is written as given, with the
    // line end unchanged.
    EXPECT_TRUE(ExportFile(*frame, frame, folder.Path("Game/Toy.cos"), "exported\n"));
    EXPECT_EQ(folder.Read("Game/Toy.cos"), "exported\n");
    Settle();
    EXPECT_EQ(Text(), "inst\n");
    // The export was the program's own write, so there is no reload, but the old text is now only
    // in the tab.
    EXPECT_TRUE(frame->GetActiveCaosEditor()->IsModified());
}

TEST_F(SafetyFileWatcher, AsksAlsoWhileAPaneThatFloatsHasTheKeyboard) {
    ScriptoriumPanel* scriptorium = frame->ShowScriptorium();
    wxAuiManager* panes = wxAuiManager::GetManager(frame);
    // A floating pane gets a top-level window of its own, so the main window is no longer the
    // active one. Update is needed for the change to take effect.
    panes->GetPane(scriptorium).Float();
    panes->Update();
    Settle();
    wxGetTopLevelParent(scriptorium)->Raise();
    scriptorium->tree->SetFocus();
    // Without this state the test would show nothing, and window managers grant it only after a
    // while.
    ASSERT_TRUE(WaitUntil([&] { return !frame->IsActive() && scriptorium->tree->HasFocus(); }));

    ModalAnswers answers{wxID_YES};
    folder.Write("Game/Toy.cos", "by somebody else\n");
    EXPECT_TRUE(WaitUntil([&] { return Text() == "by somebody else\n"; }));
}

TEST_F(SafetyFileWatcher, NoQuestionCoversAComparison) {
    frame->GetActiveCaosEditor()->control->SetFocus();
    folder.Write("Game/Toy.cos", "by somebody else\n");
    Choose(CommandId::ToolsCompareWithSaved);
    wxTopLevelWindow* comparison = nullptr;
    // The comparison opens as another top-level window; the lambda stores it as soon as it is
    // active, for closing it later.
    ASSERT_TRUE(WaitUntil([&] {
        comparison =
            Find<wxTopLevelWindow>(frame->GetChildren(), [](auto& window) { return window.IsActive(); });
        return comparison;
    }));
    Wait(2000); // no question
    // Set up only now, so a message in its list must have come after the comparison was closed.
    ModalAnswers answers{wxID_NO};
    comparison->Close();
    frame->Raise();
    LeaveEditor();
    EXPECT_TRUE(WaitUntil([&] { return !answers.messages.empty(); }));
}

TEST_F(SafetyFileWatcher, AScriptThatHasGoneNeverTurnsIntoAnother) {
    const wxString path =
        folder.Write("toy.cob", C1CobHeader(0, 3) + C1Text("one") + C1Text("two") + C1Text("three") +
                                    std::string(10, '\0') + C1Text("Toy"));
    frame->OpenFile(path);
    auto& cob = *frame->GetActiveCobEditor();
    std::vector<CaosEditorPanel*> scripts;
    // The tabs are tied to install scripts by position, and positions shift when an earlier script
    // is removed.
    for (const char* key : {"cob1:install:0", "cob1:install:1"}) {
        scripts.push_back(frame->NewCaosScript(key, true));
        scripts.back()->SetOrigin(ScriptOrigin::InContainer(path, key, ""));
        scripts.back()->Reload(false);
    }
    // Changes the list of scripts in the cob, then saves the second tab. Its text must land at
    // index 0, where "two" has moved, and the first tab must go on showing "one" although index 0
    // now holds another script.
    const auto change = [&](int command, const wxString& second) {
        cob.RunCommand(command, NodeKey{CobNode::InstallScript, 0, 0});
        cob.Save(false);
        Settle();
        scripts[1]->control->SetText(second);
        scripts[1]->Save(false);
        Settle();
        EXPECT_EQ(cob.GetDocument().agents.at(0).installScripts.at(0), second.utf8_string());
        EXPECT_EQ(scripts[0]->control->GetText(), "one");
    };
    ModalAnswers answers{wxID_YES};
    change(CobCommand::RemoveInstallScript, "2");
    // Adding a script fills up the list again, but the first tab must not take a script there for
    // its own.
    change(CobCommand::AddInstallScript, "1 + 1");
}

TEST_F(SafetyFileWatcher, NoUndoTakesBackWhatAnotherTabHasSaved) {
    // Builds the content exactly as a save leaves it, with CRLF and no line end after the last
    // line, so files can be compared as whole strings.
    const auto lines = [](const std::string& first, const std::string& second) {
        return "scrp 1 1 1 1\r\n" + first + "\r\nendm\r\nscrp 2 2 2 2\r\n" + second + "\r\nendm";
    };
    frame->OpenFile(folder.Write("Boot/one.cos", lines("stop", "slow")));
    CaosEditorPanel& file = *frame->GetActiveCaosEditor();
    CaosEditorPanel& script = FetchBootstrapScript();
    const auto replace = [&](CaosEditorPanel& editor, const wxString& old, const wxString& now) {
        wxString text = editor.control->GetText();
        // The old word must occur exactly once. This also proves that the tab already shows what
        // the other tab saved.
        EXPECT_EQ(text.Replace(old, now), 1u) << text;
        editor.control->SetText(text);
        editor.Save(false);
        Settle();
    };
    const auto undoAndSave = [&](CaosEditorPanel& editor) {
        frame->ActivateCaosChild(&editor);
        // More undo steps than the single edit made, so any older state left in the history would
        // be reached and then saved.
        for (int i = 0; i < 3; ++i)
            Choose(CommandId::EditUndo);
        Choose(CommandId::FileSave);
    };
    replace(file, "stop", "wait 1");
    replace(script, "slow", "inst");
    // If the reload had been an undoable step, this would bring "slow" back and write it over the
    // other tab's "inst".
    undoAndSave(file);
    EXPECT_EQ(folder.Read("Boot/one.cos"), lines("wait 1", "inst"));
    replace(file, "inst", "lock");
    // The same the other way round: the script tab must not bring back its "inst" over "lock".
    undoAndSave(script);
    EXPECT_EQ(folder.Read("Boot/one.cos"), lines("wait 1", "lock"));

    // An edited text is read again by a step that can be undone.
    Modify(file);
    replace(script, "lock", "over");
    {
        // Yes lets the edited tab take in "over". The undo steps then lead back to older text, and
        // No keeps that from reaching the disk.
        const ModalAnswers answers{wxID_YES, wxID_NO};
        LeaveEditor();
        EXPECT_TRUE(WaitUntil([&] { return !file.IsModified(); }));
        undoAndSave(file);
    }
    EXPECT_EQ(folder.Read("Boot/one.cos"), lines("wait 1", "over"));
    // Drops the older text, so that the tab and the file agree again.
    file.Reload(false);

    // What it shows already is no new text.
    file.control->AppendText("\n");
    file.Save(false);
    // The file is written once more, but with the content that the other tab shows already. A
    // reload would have emptied its undo history.
    script.Save(false);
    Settle();
    EXPECT_TRUE(file.control->CanUndo());
}

TEST_F(SafetyFileWatcher, WhoUsesATextIsAskedAboutNoOther) {
    const wxString path = folder.Write("Boot/one.cos", "scrp 1 1 1 1\nstop\nendm\nscrp 2 2 2 2\nslow\nendm");
    frame->OpenFile(path);
    CaosEditorPanel& file = *frame->GetActiveCaosEditor();
    CaosEditorPanel& script = FetchBootstrapScript();
    const auto save = [&](const wxString& line) {
        script.control->SetFocus();
        script.control->SetText("scrp 2 2 2 2\n" + line + "\nendm");
        script.Save(false);
        Settle();
        // The whole-file tab may have a question waiting, but the script in front agrees with the
        // file, so its user is not bothered.
        EXPECT_TRUE(frame->AskAboutChanges(path)); // no question
    };
    script.control->SetFocus();
    Wait(1700); // the next scan sees the file
    // Writes the same bytes again, so only the time of the file changes. This must not count as a
    // change by others.
    folder.Write("Boot/one.cos", folder.Read("Boot/one.cos"));
    Wait(800);
    save("wait 1");
    EXPECT_TRUE(file.control->GetText().Contains("wait 1")) << "nobody else has written the file";

    const wxString saved = file.control->GetText();
    // The unsaved edit makes the whole-file tab hold back a question when the script is saved.
    Modify(file);
    save("wait 2");
    // The edit is taken back by hand, so nothing would be lost by a reload, and the next save must
    // be followed silently.
    file.control->SetText(saved);
    file.SetModified(false);
    save("wait 3");
    EXPECT_TRUE(file.control->GetText().Contains("wait 3"))
        << "the question that waited was about an own write";

    Modify(file);
    save("wait 4");
    // With the whole-file tab in front the question is about its own text, so now it does come and
    // uses the Yes.
    frame->ActivateCaosChild(&file);
    ModalAnswers answers{wxID_YES};
    EXPECT_TRUE(frame->AskAboutChanges(path));
    EXPECT_TRUE(file.control->GetText().Contains("wait 4"));
}

TEST_F(SafetyFileWatcher, TheContentOfAFileTellsWhetherOthersHaveChangedIt) {
    const auto editAndSave = [&] {
        Modify(*frame->GetActiveCaosEditor());
        Choose(CommandId::FileSave);
    };
    const std::filesystem::path path = folder.path / "Game/Toy.cos";
    frame->GetActiveCaosEditor()->control->SetFocus(); // the question about reloading waits
    editAndSave();
    Modify(*frame->GetActiveCaosEditor());
    // Moves the time by five seconds and leaves the content alone, so a check by time would
    // wrongly see a change.
    std::filesystem::last_write_time(path, std::filesystem::last_write_time(path) + std::chrono::seconds(5));
    EXPECT_TRUE(frame->AskAboutChanges(folder.Path("Game/Toy.cos"))); // no question
    editAndSave();                                                    // nor here
    std::string other = folder.Read("Game/Toy.cos");
    // One line from the start, one from the first edit, one from the lone Modify and one from the
    // second edit make four.
    EXPECT_EQ(other, "inst\r\ninst\r\ninst\r\ninst\r\n");
    // "stop" is as long as "inst", so the size of the file stays the same and only the content
    // gives the change away.
    other.replace(0, 4, "stop");
    folder.Write("Game/Toy.cos", other);
    ModalAnswers answers{wxID_NO};
    // Saving finds the foreign text and asks. No leaves that text in the file.
    editAndSave();
    EXPECT_EQ(folder.Read("Game/Toy.cos"), other);
}

TEST_F(SafetyFileWatcher, ATextWhoseFileHasComeBackIsSavedAgain) {
    AgentDocument agent;
    agent.agents = {PumpAgent()};
    std::vector<std::uint8_t> bytes;
    wxString error;
    ASSERT_TRUE(SerializeAgentDocument(agent, bytes, error)) << error;
    // One file for each kind of document, the last one being opened as a script within its file.
    // The binary one is built from a byte range, so zero bytes do not cut it short.
    const std::pair<std::string, std::string> files[] = {
        {"a.cos", "doif 1 eq 1\n\tinst\nendi\n"},        {"b.cob", "cob2" + CobAgentBlock("Pump", "inst")},
        {"c.agents", {bytes.begin(), bytes.end()}},      {"d.glsl", "void main() {}\n"},
        {"e.patch", "add 2 3 4 10\r\ninst\r\nendm\r\n"}, {"Boot/one.cos", "scrp 2 2 2 2\nslow\nendm\n"}};
    for (const auto& [name, content] : files) {
        const wxString path = folder.Write(name, content);
        if (!name.starts_with("Boot")) frame->OpenFile(path);
    }
    FetchBootstrapScript().control->SetFocus(); // no question
    Wait(1700);                                 // the next scan sees the files
    const auto count = [&] {
        std::size_t modified = 0;
        // The script opened by the fixture is among the documents, but its file stays, so it adds
        // nothing to the number.
        for (int i = 0; i < frame->GetDocumentCount(); ++i)
            modified += frame->GetDocument(i)->IsModified();
        return modified;
    };
    for (const auto& [name, unused] : files)
        std::filesystem::remove(folder.path / name);
    // The texts become unsaved although the focus is in an editor, since marking them needs no
    // question.
    EXPECT_TRUE(WaitUntil([&] { return count() == std::size(files); })) << OpenTitles();
    // The same contents come back, so the tabs agree with the disk again and nothing needs to be
    // reloaded.
    for (const auto& [name, content] : files)
        folder.Write(name, content);
    EXPECT_TRUE(WaitUntil([&] { return count() == 0; })) << OpenTitles();
    LeaveEditor();
    Wait(2000); // no question
}

TEST_F(SafetyFileWatcher, SaveAllBringsNoFileBackUnasked) {
    frame->OpenFile(folder.Write("Ball.cos", "inst\n"));
    Modify(*frame->GetActiveCaosEditor());
    std::filesystem::remove(folder.path / "Game/Toy.cos");
    EXPECT_TRUE(WaitUntil([&] { return frame->GetDocument(0)->IsModified(); }));
    // In order: No to writing the missing file, Cancel when closing its tab, Yes at the second
    // Save All.
    ModalAnswers answers{wxID_NO, wxID_CANCEL, wxID_YES};
    Choose(CommandId::FileSaveAll);
    EXPECT_EQ(answers.messages[0], "1 open file is no longer on disk. Write it there again?");
    // The No concerns only the missing file; the other document is saved all the same.
    EXPECT_EQ(folder.Read("Ball.cos"), "inst\r\ninst\r\n");
    EXPECT_FALSE(std::filesystem::exists(folder.path / "Game/Toy.cos"));
    frame->ActivateDocument(0);
    Choose(CommandId::FileClose);
    EXPECT_TRUE(answers.messages[1].StartsWith("Save changes to 'Toy.cos'?"));
    Choose(CommandId::FileSaveAll);
    EXPECT_EQ(folder.Read("Game/Toy.cos"), "inst\r\n");
}

TEST_F(SafetyFileWatcher, SaveAllNamesAFileOnceThatHasGoneWithItsScripts) {
    const std::string text = "scrp 1 1 1 1\nstop\nendm\nscrp 2 2 2 2\nslow\nendm\n";
    const wxString path = folder.Write("Boot/one.cos", text);
    CaosEditorPanel& first = FetchBootstrapScript(1);
    CaosEditorPanel& second = FetchBootstrapScript(2);
    std::filesystem::remove(folder.path / "Boot/one.cos");
    first.MarkModified(); // as the watcher does
    second.MarkModified();
    // Each script would have to be put back into the missing file, and both fail for the same
    // reason. The error must appear once, and both texts must stay unsaved.
    Choose(CommandId::FileSaveAll);
    const std::string message =
        "Failed to save script back to bootstrap file: Couldn't read " + path.utf8_string() + ".";
    EXPECT_EQ(ErrorOutput(), message);
    EXPECT_TRUE(first.IsModified() && second.IsModified());

    folder.Write("Boot/one.cos", text);
    // With the whole file open as well, there is a text from which the file can be written again.
    frame->OpenFile(path);
    std::filesystem::remove(folder.path / "Boot/one.cos");
    frame->GetActiveCaosEditor()->MarkModified();
    const ModalAnswers answers{wxID_YES}; // write it again
    Choose(CommandId::FileSaveAll);
    EXPECT_EQ(ErrorOutput(), message) << "no further one";
    // The file written from the whole text holds both scripts again, so their tabs are saved
    // without a write of their own.
    EXPECT_FALSE(first.IsModified() || second.IsModified());
}

TEST_F(SafetyFileWatcher, AScriptInAFileAsksOnlyAboutItsOwnText) {
    const std::string other = "scrp 1 1 1 1\nstop\nendm\n", own = "scrp 2 2 2 2\nslow\nendm\n";
    folder.Write("Boot/one.cos", other + own);
    CaosEditorPanel& script = FetchBootstrapScript();
    LeaveEditor();
    Wait(1700);
    // Only the other script changes, so the text shown in this tab is still what the file has.
    folder.Write("Boot/one.cos", "scrp 1 1 1 1\nwait 1\nendm\n" + own);
    Wait(800); // no question

    ModalAnswers answers{wxID_YES};
    // Now the script itself is missing. The reload that Yes asks for cannot find it, so the error
    // is reported and the text is kept as unsaved.
    folder.Write("Boot/one.cos", other);
    EXPECT_TRUE(WaitUntil([&] { return script.IsModified(); })) << "nothing else has its text";
    EXPECT_EQ(ErrorOutput(),
              "Reload failed: bootstrap script 2 2 2 2 not found in '" + folder.Path("Boot/one.cos") + "'.");
}

TEST_F(SafetyFileWatcher, OneMessageTellsOfAllFilesThatWereMovedAway) {
    frame->OpenFile(folder.Write("Game/Ball.cos", "inst\n"));
    Wait(1700);
    std::filesystem::rename(folder.path / "Game/Toy.cos", folder.path / "Toy.cos");
    std::filesystem::rename(folder.path / "Game/Ball.cos", folder.path / "Ball.cos");
    Wait(800); // the user writes
    ModalAnswers answers{wxID_OK};
    // Both losses have been noticed by now, and leaving the text releases one message that counts
    // them.
    LeaveEditor();
    // Long enough for a second message to turn up if the files were reported one by one.
    Wait(2500);
    EXPECT_EQ(answers.messages, std::vector<wxString>{
                                    "2 open files are no longer on disk. Their texts stay open here."});
}

TEST_F(SafetyFileWatcher, AFileThatIsRemovedBeforeItIsWrittenAnewHasChanged) {
    ModalAnswers answers{wxID_YES};
    std::filesystem::remove(folder.path / "Game/Toy.cos");
    // The gap is short, as when a build deletes its output first. The file must be reported as
    // modified and not as gone, which the single message below proves.
    Wait(600);
    folder.Write("Game/Toy.cos", "built anew\n");
    EXPECT_TRUE(WaitUntil([&] { return Text() == "built anew\n"; }));
    EXPECT_EQ(answers.messages,
              std::vector<wxString>{"'Toy.cos' was modified outside the editor.\n\nReload the file?"});
}

TEST_F(SafetyFileWatcher, TheTextOfADeletedFileIsUnsaved) {
    // The first answer goes to the message about the file, the second to the question on closing.
    ModalAnswers answers{wxID_NO, wxID_CANCEL};
    std::filesystem::remove(folder.path / "Game/Toy.cos");
    EXPECT_TRUE(WaitUntil([&] { return frame->GetActiveCaosEditor()->IsModified(); }));
    Choose(CommandId::FileClose);
    EXPECT_EQ(answers.messages.size(), 2u) << "the second one asks about unsaved changes";
    EXPECT_TRUE(frame->GetActiveCaosEditor());
}

TEST_F(SafetyFileWatcher, ADeletedFileIsMissedAlsoWhileTheUserWrites) {
    frame->GetActiveCaosEditor()->control->SetFocus();
    std::filesystem::remove(folder.path / "Game/Toy.cos");
    // The focus holds back questions only; the mark for unsaved text must come at once.
    EXPECT_TRUE(WaitUntil([&] { return frame->GetActiveCaosEditor()->IsModified(); }));
}

TEST_F(SafetyFileWatcher, AFolderThatComesBackLaterIsLookedThrough) {
    {
        ModalAnswers answers{wxID_NO};
        // The folder goes with the file, so there is nothing left to watch until it is created
        // again.
        std::filesystem::remove_all(folder.path / "Game");
        EXPECT_TRUE(WaitUntil([&] { return frame->GetActiveCaosEditor()->IsModified(); }));
        Wait(1700); // a scan finds no folder
    }
    ModalAnswers answers{wxID_YES};
    // Creates the folder and the file together. The file may be there before the new folder is
    // watched, so the folder has to be searched when it turns up.
    folder.Write("Game/Toy.cos", "come back\n");
    EXPECT_TRUE(WaitUntil([&] { return Text() == "come back\n"; }));
}

TEST_F(SafetyFileWatcher, FilesDeepInAFolderThatIsReplacedAreLookedThrough) {
    folder.Write("Game/More/Ball.cos", "inst\n");
    frame->OpenFile(wxString::FromUTF8((folder.path / "Game/More/Ball.cos").string()));
    Settle();
    LeaveEditor();
    Wait(1700);
    ModalAnswers answers{wxID_YES, wxID_YES};
    // The whole tree moves away and another takes its name, so the folder "More" inside it is a
    // new one too, although its path is the same.
    std::filesystem::rename(folder.path / "Game", folder.path / "Old");
    folder.Write("Game/Toy.cos", "new toy\n");
    folder.Write("Game/More/Ball.cos", "new ball\n");
    // The two files are found in either order.
    EXPECT_TRUE(WaitUntil([&] { return Text() == "new ball\n" && answers.messages.size() == 2; }));
}
