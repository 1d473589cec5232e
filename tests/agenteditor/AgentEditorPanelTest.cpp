/*
 * Drives the agent editor inside a real main window, the way a user would. A test first adapts the
 * fixture's document; Open then writes it to a file and lets the frame load that file, so from
 * then on editor.GetDocument() is the live document and the fixture's one just a reference. Rows
 * of the tree are addressed by NodeKey, and activating a row can open a tab whose text returns to
 * the document when it is saved. Answers to dialogs must be in place before the command that asks,
 * in the order of the questions.
 */
#include "agenteditor/AgentEditorPanel.h"

#include <wx/button.h>
#include <wx/simplebook.h>
#include <wx/stc/stc.h>
#include <wx/timer.h>
#include <wx/uiaction.h>

#include "agenteditor/AgentDocumentEdits.h"
#include "agenteditor/AgentMenus.h"
#include "agenteditor/AgentNodes.h"
#include "agenteditor/AgentSource.h"
#include "app/Autosave.h"
#include "app/CommandIds.h"
#include "app/CreaturesText.h"
#include "app/ThemeColors.h"
#include "formats/AgentDocumentFile.h"
#include "formats/SampleAgents.h"
#include "formats/SampleSprites.h"
#include "formats/ShaderPack.h"
#include "frame/Recovery.h"
#include "shader/ShaderPanel.h"
#include "support/FileDialogAnswer.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "support/TestFolder.h"
#include "window/CodeText.h"
#include "window/DocumentTree.h"
#include "window/WrappedText.h"

namespace {

// Holds the sample document and the ways to reach the editor's controls. The helpers send events
// straight to the handlers, so their effect is mostly there on return; Settle covers what is still
// pending.
class AgenteditorAgentEditorPanel : public MainWindowTest {
protected:
    AgenteditorAgentEditorPanel() {
        // The keys in the tests count from here: agent 0 is the pump with three scripts, agent 1
        // the egg and agent 2 the pump called "Last". File 0 is a sprite, file 1 a text, and the
        // preserved chunk appears as OtherChunk 0.
        document.agents = {PumpAgent(), EggAgent(), PumpAgent()};
        document.agents[0].scripts = {"inst", "dbg: outs \"two\"", "dbg: outs \"three\""};
        document.agents[2].chunkName = "Last";
        document.files = {{"pump.c16", true, Bytes(C16Sprite(c16Lines))},
                          {"pump.catalogue", false, Bytes("TAG \"a\"")}};
        document.preservedChunks = {{PackChunkType("GLST"), "list", Bytes("abc")}};
    }
    // Backups that are left behind would make a later test ask about recovery.
    ~AgenteditorAgentEditorPanel() override { wxFileName::Rmdir(Autosave::Folder(), wxPATH_RMDIR_RECURSIVE); }

    // Changes to the fixture's document must come before this call, since the editor works on what
    // was read back from the file. The reference ends with the editor.
    AgentEditorPanel& Open(const std::string& name = "pump.agent") {
        wxString error;
        EXPECT_TRUE(SaveAgentDocument(folder.Path(name), document, error)) << error;
        frame->OpenFile(folder.Path(name));
        return *frame->GetActiveAgentEditor();
    }
    // Selecting a row shows its page; the activation event is what opens a tab, as a double click
    // does.
    void Activate(AgentEditorPanel& editor, const NodeKey& key) {
        DocumentTree& tree = Tree(editor);
        EXPECT_TRUE(tree.SelectKey(key));
        wxTreeEvent event(wxEVT_TREE_ITEM_ACTIVATED, &tree, tree.GetFocusedItem());
        tree.ProcessWindowEvent(event);
        Settle();
    }
    // The row must be one that opens as text, because the result is whichever CAOS tab is active
    // afterwards.
    CaosEditorPanel& OpenTab(AgentEditorPanel& editor, const NodeKey& key) {
        Activate(editor, key);
        return *frame->GetActiveCaosEditor();
    }
    DocumentTree& Tree(AgentEditorPanel& editor) {
        return *Find<DocumentTree>(editor.GetChildren(), [](const DocumentTree&) { return true; });
    }
    // The label must match that of a button exactly.
    void Press(AgentEditorPanel& editor, const char* label) {
        auto* button = Find<wxButton>(editor.GetChildren(),
                                      [&](const wxButton& each) { return each.GetLabel() == label; });
        wxCommandEvent press(wxEVT_BUTTON);
        button->ProcessWindowEvent(press);
    }
    // The source control is found through the keyboard focus, which it gets when its page is
    // shown.
    wxStyledTextCtrl& ShowSource(AgentEditorPanel& editor) {
        Press(editor, "PRAY Source");
        return *static_cast<wxStyledTextCtrl*>(wxWindow::FindFocus());
    }
    std::size_t Page(AgentEditorPanel& editor) {
        const auto* book = Find<wxSimplebook>(editor.GetChildren(), [](const wxSimplebook&) { return true; });
        return static_cast<std::size_t>(book->GetSelection());
    }

    TestFolder folder;
    AgentDocument document;
};

} // namespace

TEST_F(AgenteditorAgentEditorPanel, OpensAsATreeWithPagesAndSavesWhatNobodyTouched) {
    AgentEditorPanel& editor = Open();
    // The bytes are read before anything is selected. The comparison at the end thus also covers
    // changes that visiting the pages could make.
    const std::string file = folder.Read("pump.agent");
    for (const auto& [key, page] :
         std::map<NodeKey, AgentPages::Index>{{{AgentNode::Agent, 0}, AgentPages::Empty},
                                              {{AgentNode::Properties, 0}, AgentPages::Agent},
                                              {{AgentNode::Properties, 1}, AgentPages::Egg},
                                              {{AgentNode::Description, 0, 1}, AgentPages::Description},
                                              {{AgentNode::Dependency, 1, 0}, AgentPages::Dependency},
                                              {{AgentNode::InstallScript, 0, 2}, AgentPages::Script},
                                              {{AgentNode::RemoveScript, 2}, AgentPages::Script},
                                              {{AgentNode::StringTag, 0, 0}, AgentPages::Tag},
                                              {{AgentNode::File, 0, 1}, AgentPages::File},
                                              {{AgentNode::OtherChunk, 0, 0}, AgentPages::Chunk}}) {
        ASSERT_TRUE(Tree(editor).SelectKey(key));
        EXPECT_EQ(Page(editor), page);
    }
    EXPECT_EQ(editor.GetDocumentTitle(), "pump.agent");
    // This sets the mark without changing the document, so saving must write the same bytes again.
    editor.MarkModified();
    EXPECT_EQ(editor.GetDocumentTitle(), "pump.agent *");
    editor.Save(false);
    EXPECT_EQ(editor.GetDocumentTitle(), "pump.agent");
    EXPECT_EQ(folder.Read("pump.agent"), file);
}

TEST_F(AgenteditorAgentEditorPanel, TheSourceFollowsTheTheme) {
    wxStyledTextCtrl& source = ShowSource(Open());
    // The control exists before the theme changes, so its colours have to be renewed and not just
    // set when it is created.
    for (const int theme : {1, 0}) {
        preferences.theme = theme;
        frame->ApplyPreferences();
        EXPECT_EQ(source.StyleGetBackground(0), ThemeColors(theme).editorBackground);
    }
}

TEST_F(AgenteditorAgentEditorPanel, ScriptRowsAreNamedAfterTheirAgent) {
    AgentEditorPanel& editor = Open();
    ASSERT_TRUE(Tree(editor).SelectKey({AgentNode::Properties, 0}));
    // SetValue sends the same text event as typing, so the new name reaches the document and the
    // labels of the scripts.
    dynamic_cast<wxTextCtrl&>(*wxWindow::FindWindowById(11101, &editor)).SetValue("Pipe");
    ASSERT_TRUE(Tree(editor).SelectKey({AgentNode::InstallScript, 0, 1}));
    // Item 1 is shown as "Script 2": keys count from zero, labels from one.
    EXPECT_EQ(Tree(editor).GetItemText(Tree(editor).GetFocusedItem()), "Pipe - Script 2");
}

TEST_F(AgenteditorAgentEditorPanel, TheKeyboardLeavesTheButtonThatHasAddedSomething) {
    AgentEditorPanel& editor = Open();
    ASSERT_TRUE(Tree(editor).SelectKey({AgentNode::Agent, 0}));
    const auto& add = *Find<wxButton>(editor.GetChildren(),
                                      [](const wxButton& button) { return button.GetLabel() == "Add..."; });
    // Real mouse and key input is needed here, because the test is about where the focus goes
    // after a menu has been used.
    wxUIActionSimulator user;
    user.MouseMove(add.GetScreenRect().GetPosition() + wxPoint(5, 5));
    Settle();
    wxTimer typist; // the menu stays open until then
    typist.Bind(wxEVT_TIMER, [&](wxTimerEvent&) {
        for (const int key : {WXK_DOWN, WXK_DOWN, WXK_DOWN, WXK_RETURN})
            user.Char(key);
    });
    // The keys must arrive while the menu is open. Its open event starts the timer, and the timer
    // then types the choice from within the menu's own event handling.
    frame->Bind(wxEVT_MENU_OPEN, [&](wxMenuEvent&) { typist.StartOnce(200); });
    user.MouseClick();
    // The chosen entry adds an install script to the three that the agent had.
    EXPECT_TRUE(WaitUntil([&] { return editor.GetDocument().agents[0].scripts.size() == 4; }));
    Settle();
    EXPECT_TRUE(Tree(editor).HasFocus());
    editor.RunCommand(AgentCommand::AddDescription, NodeKey{AgentNode::Agent, 0});
    // Adding a description moves the focus into a field of its page, so the user can type at once.
    EXPECT_TRUE(wxWindow::FindWindowById(11117, &editor)->HasFocus());
}

TEST_F(AgenteditorAgentEditorPanel, TheSourceIsLeftByAClickButNotLostOnClosing) {
    AgentEditorPanel& editor = Open();
    DocumentTree& tree = Tree(editor);
    ASSERT_TRUE(tree.SelectKey({AgentNode::Properties, 0}));
    Settle();
    wxStyledTextCtrl& source = ShowSource(editor);
    EXPECT_EQ(Page(editor), AgentPages::PraySource);
    source.AppendText("# typed");

    // The row is already selected, so selecting it again would change nothing. A click in its
    // middle is what has to lead back from the source to the page.
    wxRect row;
    ASSERT_TRUE(tree.GetBoundingRect(tree.GetFocusedItem(), row, true));
    wxMouseEvent click(wxEVT_LEFT_UP);
    click.SetPosition(row.GetPosition() + row.GetSize() / 2);
    tree.ProcessWindowEvent(click);
    EXPECT_EQ(Page(editor), AgentPages::Agent);

    // Source text that was not applied is no change to the document, hence no star. Closing must
    // still ask about it.
    EXPECT_EQ(editor.GetDocumentTitle(), "pump.agent");
    {
        ModalAnswers answers{wxID_NO};
        EXPECT_FALSE(editor.ConfirmClose());
        EXPECT_EQ(answers.messages.at(0), "The edited PRAY source of 'pump.agent' has not been applied. "
                                          "Close it and lose the edits?");
    }
    // Refusing to close brings the source page back, so the user sees which edits are meant.
    EXPECT_EQ(Page(editor), AgentPages::PraySource);
    wxString error;
    // The file now differs from what the editor has loaded. Closing must still ask about the
    // source first and not about a change to the agents.
    document.agents.pop_back();
    ASSERT_TRUE(SaveAgentDocument(folder.Path("pump.agent"), document, error)) << error; // another program
    {
        ModalAnswers answers{wxID_NO};
        Choose(CommandId::FileClose);
        EXPECT_TRUE(answers.messages.at(0).StartsWith("The edited PRAY source")) << "nothing else was edited";
    }
    // Reloading drops the source text, so there is nothing left to ask about.
    ASSERT_TRUE(editor.Reload(error)) << error;
    EXPECT_TRUE(editor.ConfirmClose());
}

TEST_F(AgenteditorAgentEditorPanel, EachTabKeepsItsTextWhileItemsComeAndGo) {
    AgentEditorPanel& editor = Open();
    // The tabs are opened for scripts 1 and 2 of agent 0, the remove script of agent 2 and file 1.
    // The edits below move each of these places.
    CaosEditorPanel& second = OpenTab(editor, {AgentNode::InstallScript, 0, 1});
    CaosEditorPanel& third = OpenTab(editor, {AgentNode::InstallScript, 0, 2});
    CaosEditorPanel& last = OpenTab(editor, {AgentNode::RemoveScript, 2});
    CaosEditorPanel& catalogue = OpenTab(editor, {AgentNode::File, 0, 1});
    // Activating a row again returns to its open tab instead of making a second one.
    EXPECT_EQ(&OpenTab(editor, {AgentNode::InstallScript, 0, 1}), &second);
    EXPECT_EQ(second.GetCaption(), "pump.agent - Pump - Script 2");
    EXPECT_EQ(catalogue.GetCaption(), "pump.agent: pump.catalogue");
    EXPECT_EQ(editor.CountTabs(), 4);

    {
        // One answer for each of the two removals. The removed items have no open tabs, so no
        // further question comes.
        ModalAnswers answers{wxID_YES, wxID_YES};
        editor.RunCommand(AgentCommand::RemoveInstallScript, NodeKey{AgentNode::InstallScript, 0, 0});
        editor.RunCommand(AgentCommand::RemoveFile, NodeKey{AgentNode::File, 0, 0});
    }
    // The copy takes index 1, so "Last" moves from 2 to 3. The third tab has become script index 1
    // through the removal, which its caption counts as 2.
    editor.RunCommand(AgentCommand::DuplicateAgent, NodeKey{AgentNode::Agent, 0});
    EXPECT_EQ(third.GetCaption(), "pump.agent - Pump - Script 2");
    EXPECT_EQ(last.GetCaption(), "pump.agent - Last - Remove Script");

    // Each tab writes its own id as a CAOS comment. The checks can then see that every text has
    // arrived in the place to which its item has moved.
    for (CaosEditorPanel* tab : {&second, &third, &last, &catalogue}) {
        tab->control->AppendText(wxString::Format("* %d", tab->documentId));
        tab->Save(true);
    }
    const AgentDocument& now = editor.GetDocument();
    const auto mark = [](const CaosEditorPanel& tab) { return "* " + std::to_string(tab.documentId); };
    ASSERT_EQ(now.agents.size(), 4u);
    EXPECT_TRUE(now.agents[0].scripts.at(0).ends_with(mark(second))) << now.agents[0].scripts[0];
    EXPECT_TRUE(now.agents[0].scripts.at(1).ends_with(mark(third)));
    EXPECT_TRUE(now.agents[3].removeScript.ends_with(mark(last)));
    EXPECT_TRUE(Text(now.files.at(0).data).ends_with(mark(catalogue)));
    // Closing the agent editor closes its tabs too, so no document is left.
    frame->CloseAgentEditor(&editor);
    EXPECT_EQ(frame->GetDocumentCount(), 0);
}

TEST_F(AgenteditorAgentEditorPanel, ATabSavedUnderTheNameOfItsDocumentIsSavedThere) {
    AgentEditorPanel& editor = Open();
    OpenTab(editor, {AgentNode::RemoveScript, 0}).control->SetText("stop");
    // The chosen file is the agent file itself. The script must go into the document there;
    // written as plain text it would replace the whole agent file.
    wxTEST_DIALOG(Choose(CommandId::FileSaveAs), FileDialogAnswer(folder.Path("pump.agent")));
    EXPECT_FALSE(editor.IsModified());
    AgentDocument saved;
    wxString error;
    ASSERT_TRUE(LoadAgentDocument(folder.Path("pump.agent"), saved, error)) << error;
    EXPECT_EQ(saved.agents[0].removeScript, "stop");
    // The agent's files are still in it, so the whole document was saved.
    EXPECT_EQ(saved.files.size(), document.files.size());
}

TEST_F(AgenteditorAgentEditorPanel, TextThatTheUserDropsNeverReachesTheDocument) {
    AgentEditorPanel& editor = Open();
    CaosEditorPanel& tab = OpenTab(editor, {AgentNode::InstallScript, 0, 0});
    tab.control->AppendText("* typed");
    // The star appears while the text is still in the tab alone.
    EXPECT_EQ(editor.GetDocumentTitle(), "pump.agent *");
    editor.RunCommand(AgentCommand::DuplicateAgent, NodeKey{AgentNode::Agent, 0});
    // The duplicate is made with the text as it stands in the tab, before that is saved.
    EXPECT_TRUE(editor.GetDocument().agents[1].scripts[0].ends_with("* typed"));

    // The backup belongs to the agent's document and must contain the unsaved text of its tabs as
    // well.
    const wxString copy =
        Autosave::ContentPath(Autosave::PathForDocument(folder.Path("pump.agent"), RecoveryKind::Agent));
    ASSERT_TRUE(WaitUntil([&] { return wxFileExists(copy); }));
    AgentDocument kept;
    wxString error;
    ASSERT_TRUE(LoadAgentDocument(copy, kept, error)) << error;
    EXPECT_TRUE(kept.agents[0].scripts[0].ends_with("* typed"));

    {
        // The answer No drops the typed text, and the tab can then be closed.
        ModalAnswers answers{wxID_NO};
        ASSERT_TRUE(tab.SaveDocument());
        frame->CloseCaosEditor(&tab);
    }
    ASSERT_TRUE(editor.Save(error)) << error;
    // Agent 0 still has its loaded script, and the backup goes away with the successful save.
    EXPECT_EQ(editor.GetDocument().agents[0].scripts[0], "inst");
    EXPECT_FALSE(wxFileExists(copy));
}

TEST_F(AgenteditorAgentEditorPanel, SavingATabStoresOnlyWhatWasEdited) {
    // The blank line, the tab and the last line feed must come through unchanged when a tab is
    // saved without edits.
    const std::string script = "inst\n\nenum 2 1 1\n\tkill targ\nnext\n";
    document.agents[0].scripts = {script};
    AgentEditorPanel& editor = Open();
    OpenTab(editor, {AgentNode::InstallScript, 0, 0});
    Choose(CommandId::FileSave);
    EXPECT_EQ(editor.GetDocument().agents[0].scripts[0], script);
    EXPECT_FALSE(editor.IsModified());
}

TEST_F(AgenteditorAgentEditorPanel, SavingNamesTheLineOfACharacterThatGamesLack) {
    AgentEditorPanel& editor = Open();
    CaosEditorPanel& tab = OpenTab(editor, {AgentNode::InstallScript, 0, 0});
    tab.control->AppendText(wxString::FromUTF8("\ndbg: outs \"Prêt\u202F!\""));
    wxString error;
    EXPECT_FALSE(editor.Save(error));
    EXPECT_TRUE(error.EndsWith("(U+202F). The first is on line 2.")) << error;
    // The tab's own save command must give the same message, this time in a dialog instead of the
    // error text.
    ModalAnswers answers{wxID_OK};
    Choose(CommandId::FileSave);
    EXPECT_TRUE(answers.messages.at(0).EndsWith("(U+202F). The first is on line 2.")) << answers.messages[0];
    // The text cannot be saved, so the mark is taken off to avoid a question when the window
    // closes.
    tab.SetModified(false);
}

TEST_F(AgenteditorAgentEditorPanel, ACancelledRemovalKeepsTheTextOfEachTab) {
    AgentEditorPanel& editor = Open();
    for (const int script : {0, 1})
        Modify(OpenTab(editor, {AgentNode::InstallScript, 0, script}));
    {
        // The first answer agrees to the removal, the others belong to the two edited tabs. Cancel
        // at the second tab must also keep the first one, although its text was already given up.
        // No tab may therefore close before the last answer.
        ModalAnswers answers{wxID_YES, wxID_NO, wxID_CANCEL};
        editor.RunCommand(AgentCommand::RemoveAgent, NodeKey{AgentNode::Agent, 0});
    }
    EXPECT_EQ(editor.CountTabs(), 2);
    EXPECT_EQ(editor.GetDocument().agents.size(), 3u);
    // Now both tabs give up their text, so they close and the agent goes.
    ModalAnswers answers{wxID_YES, wxID_NO, wxID_NO};
    editor.RunCommand(AgentCommand::RemoveAgent, NodeKey{AgentNode::Agent, 0});
    EXPECT_EQ(editor.CountTabs(), 0);
    EXPECT_EQ(editor.GetDocument().agents.size(), 2u);
}

TEST_F(AgenteditorAgentEditorPanel, AFileOfTheEditionGetsItsExtension) {
    // This dependency makes the document one for the edition, which is saved as .oeagent instead
    // of .agent.
    document.agents[0].dependencies = {{"glow.oeshad", 12}};
    AgentEditorPanel& editor = Open("b.agent");
    // The name that saving will switch to is already taken by another file.
    folder.Write("b.oeagent", "other");
    wxString error;
    {
        ModalAnswers answers{wxID_NO};
        // Declining to overwrite is no error: Save returns false and leaves the error empty, so
        // that nothing is reported.
        EXPECT_FALSE(editor.Save(error));
        EXPECT_EQ(error, "");
        EXPECT_EQ(folder.Read("b.oeagent"), "other");
        EXPECT_TRUE(answers.messages[0].Contains("The first reason is the dependency \"glow.oeshad\"."));
    }
    // The Yes allows the overwriting. The message after it tells of the new extension and that
    // b.agent was removed.
    ModalAnswers answers{wxID_YES, wxID_OK, wxID_OK};
    EXPECT_TRUE(editor.Save(error)) << error;
    EXPECT_EQ(editor.GetDocumentTitle(), "b.oeagent");
    EXPECT_FALSE(wxFileExists(folder.Path("b.agent")));
    EXPECT_TRUE(answers.messages.at(1).Contains("The first reason is the dependency \"glow.oeshad\"."));
    EXPECT_TRUE(answers.messages.at(1).EndsWith("The original b.agent was removed."));
    // The extension is also added to a name that was given without one.
    EXPECT_TRUE(editor.SaveAs(folder.Path("c"), error));
    EXPECT_EQ(editor.GetDocumentPath(), folder.Path("c.oeagent"));
}

TEST_F(AgenteditorAgentEditorPanel, AProtectedFileStaysWhenTheAgentGetsAnotherExtension) {
    AgentEditorPanel& editor = Open("master.agent");
    // The document is changed directly after loading, so the file on disk is still an ordinary
    // agent.
    editor.GetDocument().agents[0].dependencies = {{"glow.oeshad", 12}};
    const std::string master = folder.Read("master.agent");
    // A file that is read-only must survive the change of extension. The new file is written next
    // to it, and the message does not speak of a removal.
    wxFileName(folder.Path("master.agent")).SetPermissions(wxS_IRUSR);
    ModalAnswers answers{wxID_OK};
    wxString error;
    EXPECT_TRUE(editor.Save(error)) << error;
    EXPECT_EQ(folder.Read("master.agent"), master);
    EXPECT_EQ(editor.GetDocumentPath(), folder.Path("master.oeagent"));
    EXPECT_TRUE(answers.messages.at(0).EndsWith("Requested filename was master.agent."));
}

TEST_F(AgenteditorAgentEditorPanel, WhatFailsLeavesTheDocumentAndItsTabs) {
    AgentEditorPanel& editor = Open();
    CaosEditorPanel& tab = OpenTab(editor, {AgentNode::InstallScript, 0, 0});
    tab.control->AppendText("* typed");
    wxString error;
    // The folder does not exist, so writing fails after the text of the tab was to be included.
    // The document must then have its old script again, and the tab stays edited.
    EXPECT_FALSE(editor.SaveAs(folder.Path("no/folder.agent"), error));
    EXPECT_NE(error, "");
    EXPECT_EQ(editor.GetDocument().agents[0].scripts[0], "inst");
    EXPECT_EQ(editor.GetDocumentTitle(), "pump.agent *");

    const std::string file = folder.Read("pump.agent");
    folder.Write("pump.agent", "damaged");
    // The file can no longer be read. The document and the edited tab have to stay as they were.
    EXPECT_FALSE(editor.Reload(error));
    EXPECT_TRUE(tab.IsModified());
    {
        ModalAnswers answers{wxID_NO}; // somebody else has written the file
        // The failed reload may have left its text here, which would hide what Save does with it.
        error.clear();
        EXPECT_FALSE(editor.Save(error));
        EXPECT_EQ(error, "");
        EXPECT_EQ(folder.Read("pump.agent"), "damaged");
    }
    folder.Write("pump.agent", file);
    // A successful reload replaces the document, so the tabs with their edits are closed.
    EXPECT_TRUE(editor.Reload(error)) << error;
    EXPECT_FALSE(editor.IsModified());
    EXPECT_EQ(editor.CountTabs(), 0);
}

TEST_F(AgenteditorAgentEditorPanel, UnsavedWorkComesBack) {
    const wxString path = folder.Path("pump.agent");
    // This leaves the agent file on disk with no editor open, from which the backups below are
    // made.
    frame->CloseAgentEditor(&Open());
    // Writes a backup as a crash would leave it. The second argument is the path of the document
    // it belongs to, or empty if it was never saved.
    const auto leaveCopy = [&](const wxString& base, const wxString& known) {
        ASSERT_TRUE(Autosave::WriteBinary(base, Bytes(folder.Read("pump.agent")), known, "Pump", "Agent"));
    };
    leaveCopy(Autosave::PathForUntitled(7, RecoveryKind::Agent), "");
    leaveCopy(Autosave::PathForDocument(path, RecoveryKind::Agent), path);
    {
        ModalAnswers answers{wxID_YES, wxID_YES};
        // The untitled agent is offered here; the backup of a named file is offered when that file
        // is opened.
        Autosave::RecoverDocuments(*frame);
        frame->OpenFile(path);
        EXPECT_TRUE(answers.messages.at(0).StartsWith("Recover agent \"Pump\" from the backup made on "));
        EXPECT_TRUE(answers.messages.at(1).StartsWith(
            "Recover the unsaved changes to agent \"pump.agent\" from the backup made on "));
    }
    EXPECT_EQ(OpenTitles(), "Untitled Agent *;pump.agent *;");
    EXPECT_EQ(frame->GetAgentEditor(1)->GetDocumentPath(), path);
    // The recovered agent has still not been saved, so its backup must last as long as it is open.
    EXPECT_EQ(Autosave::FindUntitled(RecoveryKind::Agent).size(), 1u);
    frame->CloseAgentEditor(frame->GetAgentEditor(0));
    Settle();
    EXPECT_TRUE(Autosave::FindUntitled(RecoveryKind::Agent).empty());
}

TEST_F(AgenteditorAgentEditorPanel, WhatTheFileCannotHoldComesBack) {
    AgentEditorPanel& editor = Open();
    // An open quote, a letter that games lack, and a backslash followed by n, which is not a line
    // break. None of it forms valid source, yet it has to come back letter for letter.
    const wxString typed = wxString::FromUTF8("\n\"no source\nof ő\\n");
    ShowSource(editor).AppendText(typed);
    OpenTab(editor, {AgentNode::InstallScript, 0, 1}).control->AppendText(wxString::FromUTF8(" * ő typed"));
    Settle();
    // The backup is written explicitly, since closing the editor directly afterwards asks nothing.
    editor.KeepUnsavedWork();
    frame->CloseAgentEditor(&editor);

    ModalAnswers answers{wxID_YES};
    frame->OpenFile(folder.Path("pump.agent"));
    AgentEditorPanel& recovered = *frame->GetActiveAgentEditor();
    // The script is stored in the agent format, which has no such letter, so a question mark takes
    // its place. The source text is kept apart from that and loses nothing.
    EXPECT_EQ(recovered.GetDocument().agents[0].scripts[1], "dbg: outs \"two\" * ? typed");
    EXPECT_EQ(Page(recovered), AgentPages::PraySource);
    EXPECT_TRUE(GetCodeText(ShowSource(recovered)).EndsWith(typed));
    // The typed script has changed the agents since the source was made, which the status must
    // say. Its label contains the line breaks of the wrapping, so they are turned back into spaces
    // before the comparison.
    EXPECT_TRUE(Find<WrappedText>(recovered.GetChildren(), [](const WrappedText& status) {
        wxString text = status.GetLabelText();
        text.Replace("\n", " ");
        return text == "Not applied yet. The agents have changed since this text was made.";
    }));
}

TEST_F(AgenteditorAgentEditorPanel, NewAgentsAreForTheNewerGameThatWasChosenLast) {
    const std::pair<GameVersion, AgentType> types[] = {{GameVersion::C3, AgentType::DSAG},
                                                       {GameVersion::CV, AgentType::CVAG},
                                                       {GameVersion::SM, AgentType::LIVE}};
    for (const auto& [game, type] : types) {
        frame->ChooseGame(game);
        // C2 is the current game when the command runs, but it has no such agents. The new agent
        // is for the game chosen before it, and the frame switches back to that game.
        frame->ChooseGame(GameVersion::C2);
        Choose(CommandId::FileNewAgent);
        EXPECT_EQ(frame->GetGameVersion(), game);
        const AgentBlock& made = frame->GetActiveAgentEditor()->GetDocument().agents.at(0);
        EXPECT_EQ(made.type, type);
        EXPECT_EQ(TagsOf(made), TagsOf(NewAgentDocument(type).agents[0]));
    }
    EXPECT_EQ(OpenTitles(), "Untitled Agent;Untitled Agent;Untitled Agent;");
}

TEST_F(AgenteditorAgentEditorPanel, FilesAndScriptsComeInTogether) {
    AgentEditorPanel& editor = Open();
    CaosEditorPanel& tab = OpenTab(editor, {AgentNode::RemoveScript, 0});
    // The tab is changed but not saved, so the document still has the old remove script when the
    // file comes in.
    SetCodeText(*tab.control, "scrx 1 2 5 9\n"); // of an earlier release
    const wxString script = folder.Write("more.cos", "inst\nrscr\nscrx 1 2 6 9\n");
    wxTEST_DIALOG(editor.RunCommand(AgentCommand::AddFiles, NodeKey{AgentNode::Scripts, 0}),
                  FileDialogAnswer(script));
    EXPECT_EQ(editor.GetDocument().agents[0].scripts.size(), 4u);
    // The part behind "rscr" is added to the text of the open tab. Put into the document alone, it
    // would be overwritten when the tab is saved.
    EXPECT_EQ(GetCodeText(*tab.control), "scrx 1 2 5 9\nscrx 1 2 6 9\n");
    wxString error;
    EXPECT_TRUE(editor.Save(error)) << error;
    EXPECT_EQ(editor.GetDocument().agents[0].removeScript, "scrx 1 2 5 9\nscrx 1 2 6 9\n");
}

TEST_F(AgenteditorAgentEditorPanel, AScriptFileIsSavedBeforeItComesIn) {
    const wxString script = folder.Write("lamp.cos", "inst\n");
    frame->OpenFile(script);
    CaosEditorPanel& open = *frame->GetActiveCaosEditor();
    // The tab now says "slow" while the file on disk still says "inst", which shows below which of
    // the two was taken.
    open.control->SetText("slow\n");
    AgentEditorPanel& editor = Open();
    // This refers to the live list, so it shows each addition without asking again.
    const std::vector<std::string>& scripts = editor.GetDocument().agents[0].scripts;
    const auto add = [&](int answer) {
        // The file dialog comes first, then the question about the unsaved script.
        wxTEST_DIALOG(editor.RunCommand(AgentCommand::AddFiles, NodeKey{AgentNode::Scripts, 0}),
                      FileDialogAnswer(script), wxExpectModal<wxMessageDialog>(answer));
    };
    // Cancel adds nothing. No takes the text from disk and leaves the tab edited, while Yes saves
    // the tab first and adds its new text.
    add(wxID_CANCEL);
    EXPECT_EQ(scripts.size(), 3u);
    add(wxID_NO);
    EXPECT_EQ(scripts.back(), "inst\n");
    EXPECT_TRUE(open.IsModified());
    add(wxID_YES);
    EXPECT_EQ(scripts.back(), "slow\n");
    EXPECT_FALSE(open.IsModified());
}

TEST_F(AgenteditorAgentEditorPanel, EggsAreOfferedTheGenomeThatComesForARemovedOne) {
    document.agents[1].egg.geneticsFile = "old";
    document.files = {{"old.gen"}};
    AgentEditorPanel& editor = Open();
    // Refers to the field in the live document, so the later checks see each change.
    const std::string& genome = editor.GetDocument().agents[1].egg.geneticsFile;
    const auto add = [&](const char* name, int answer) {
        wxTEST_DIALOG(editor.RunCommand(AgentCommand::AddFiles, std::nullopt),
                      FileDialogAnswer(folder.Write(name, "dna3")), wxExpectModal<wxMessageDialog>(answer));
    };
    {
        // The removal has just its own question: there is no other genome to offer yet.
        ModalAnswers answers{wxID_YES};
        editor.RunCommand(AgentCommand::RemoveFile, NodeKey{AgentNode::File, 0, 0});
    }
    // The egg still names the removed genome, so the file that arrives is offered for it.
    add("new.gen", wxID_YES);
    EXPECT_EQ(genome, "new");

    // A new name still reaches the egg.
    dynamic_cast<wxTextCtrl&>(*wxWindow::FindWindowById(11124, &editor)).SetValue("newer.gen");
    EXPECT_EQ(genome, "newer");

    // The other one can also come first.
    wxTEST_DIALOG(editor.RunCommand(AgentCommand::AddFiles, std::nullopt),
                  FileDialogAnswer(folder.Write("newest.gen", "dna3")));
    // The first answer removes newer.gen, the second declines its replacement, and the egg then
    // keeps the old name.
    ModalAnswers answers{wxID_YES, wxID_NO};
    editor.RunCommand(AgentCommand::RemoveFile, NodeKey{AgentNode::File, 0, 0});
    EXPECT_EQ(answers.messages[1],
              "The eggs still use the removed genome 'newer.gen'. Use 'newest.gen' instead?");
    EXPECT_EQ(genome, "newer");
}

// The new drawing was added under the old one's name, which then becomes that of a spare copy.
TEST_F(AgenteditorAgentEditorPanel, AFileIsStillInstalledWhenItsNamesakeIsRenamed) {
    // The copy becomes file 2 and has the same name as file 0.
    document.files.push_back(document.files[0]);
    AgentEditorPanel& editor = Open();
    Tree(editor).SelectKey({AgentNode::File, 0, 0});
    auto& name = dynamic_cast<wxTextCtrl&>(*wxWindow::FindWindowById(11124, &editor));
    // Typing starts behind "pump". Each letter is a rename of its own, first to "pump-.c16".
    name.SetInsertionPoint(4);
    for (const char* letter : {"-", "o", "l", "d"})
        name.WriteText(letter);
    EXPECT_EQ(name.GetValue(), "pump-old.c16");
    // The four letters move the caret from 4 to 8. It would not be there if the updates set the
    // field's text again.
    EXPECT_EQ(name.GetInsertionPoint(), 8);

    const std::vector<AgentDependency>& dependencies = editor.GetDocument().agents[0].dependencies;
    // The old dependency follows the renamed file, and the file that keeps the name gets a new
    // one. It is added once, not for each letter.
    ASSERT_EQ(dependencies.size(), document.agents[0].dependencies.size() + 1);
    EXPECT_EQ(dependencies[0].name, "pump-old.c16");
    EXPECT_EQ(dependencies.back().name, "pump.c16");
    const int last = static_cast<int>(dependencies.size()) - 1;
    EXPECT_TRUE(Tree(editor).SelectKey({AgentNode::Dependency, 0, last}));
}

TEST_F(AgenteditorAgentEditorPanel, ScriptsGoToTheAgentThatWasShownLast) {
    AgentEditorPanel& editor = Open();
    const auto add = [&](const wxString& path) {
        wxTEST_DIALOG(editor.RunCommand(AgentCommand::AddFiles, Tree(editor).GetCurrentKey()),
                      FileDialogAnswer(path));
    };
    const wxString script = folder.Write("lamp.cos", "inst\nrscr\nkill targ\n");
    // The new agent gets index 3 behind the three of the fixture and becomes the one shown last.
    editor.RunCommand(AgentCommand::AddAgent + static_cast<int>(AgentType::DSAG), std::nullopt);
    // Adding the sprite leads to the row of a file, which belongs to no agent. The script must
    // still go to agent 3.
    add(folder.Write("lamp.c16", C16Sprite(c16Lines)));
    add(script);
    EXPECT_EQ(editor.GetDocument().agents.at(3).scripts, std::vector<std::string>{"inst\n"});
    EXPECT_EQ(editor.GetDocument().agents[3].removeScript, "kill targ\n");

    // The source gives the agents another order.
    const std::tuple<NodeKey, std::size_t, std::size_t> cases[] = {{{AgentNode::File, 0, 0}, 0, 2},
                                                                   {{AgentNode::RemoveScript, 0}, 3, 3}};
    for (const auto& [row, place, count] : cases) {
        Tree(editor).SelectKey(row);
        std::vector<AgentBlock> agents = editor.GetDocument().agents;
        // The new order is applied through the source, so the editor has to follow the agent
        // itself and not its index.
        std::swap(agents[0], agents[3]);
        wxStyledTextCtrl& source = ShowSource(editor);
        SetCodeText(source, DecodeCreaturesText(WriteAgentSource(agents)));
        Press(editor, "Apply Changes");
        // Applying keeps the source page and its focus, so the user can go on typing.
        EXPECT_EQ(Page(editor), AgentPages::PraySource);
        EXPECT_TRUE(source.HasFocus());
        add(script);
        EXPECT_EQ(editor.GetDocument().agents[place].scripts.size(), count);
    }
}

TEST_F(AgenteditorAgentEditorPanel, AShaderPackOpensInAShaderEditor) {
    const std::vector<std::uint8_t> pack = WriteShaderPack(Bytes("source"), {}, {}, {}, {}, {}, {});
    document.files = {{"glow.oeshad", true, pack}, {"bad.oeshad", true, Bytes("x")}};
    AgentEditorPanel& editor = Open();
    const NodeKey key{AgentNode::File, 0, 0};
    Activate(editor, key);
    ASSERT_EQ(frame->GetShaderEditorCount(), 1);
    EXPECT_EQ(frame->GetShaderEditor(0)->GetDocumentTitle(), "glow.oeshad");
    // The second activation must return to the open editor. The broken pack opens none and reports
    // its reason instead.
    Activate(editor, key);
    Activate(editor, {AgentNode::File, 0, 1});
    EXPECT_EQ(frame->GetShaderEditorCount(), 1);
    EXPECT_EQ(ErrorOutput(),
              "Failed to open embedded shader pack 'bad.oeshad'. Not a valid shader pack: file is "
              "too small to be a .oeshad container");

    frame->GetShaderEditor(0)->MarkModified();
    {
        // Yes agrees to the removal, Cancel answers the question about the edited shader. The file
        // must then stay.
        ModalAnswers answers{wxID_YES, wxID_CANCEL};
        editor.RunCommand(AgentCommand::RemoveFile, key);
        EXPECT_EQ(editor.GetDocument().files.size(), 2u);
    }
    // With No the shader's edits are given up, so both the file and its editor go.
    ModalAnswers answers{wxID_YES, wxID_NO};
    editor.RunCommand(AgentCommand::RemoveFile, key);
    Settle();
    EXPECT_EQ(frame->GetShaderEditorCount(), 0);
    EXPECT_EQ(editor.GetDocument().files.size(), 1u);
}

TEST_F(AgenteditorAgentEditorPanel, ItsScriptsStayInTheirLanguage) {
    document.agents[0].scripts = {"inst doif va00 eq 1 new: simp 1 2 3 \"a\" 1 0 0 endi"};
    CaosEditorPanel& tab = OpenTab(Open(), {AgentNode::InstallScript, 0, 0});
    // The text is taken after opening, as the tab shows it, and not from the document.
    const wxString text = GetCodeText(*tab.control);
    // The frame's game is not that of the tab. Activating the tab must bring its own game back, or
    // the reformatting would read the script by the rules of C1.
    frame->SetGameVersion(GameVersion::C1); // as a document of that game does
    frame->ActivateCaosChild(&tab);
    Choose(CommandId::EditReformat);
    EXPECT_EQ(GetCodeText(*tab.control), text);
    EXPECT_EQ(tab.GetGameVersion(), GameVersion::C3);
    EXPECT_TRUE(tab.diagnostics.empty());
}
