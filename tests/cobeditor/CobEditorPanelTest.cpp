/*
 * Runs COB editors in a main window. Tests write a COB to a temporary folder, open it through the
 * frame, run menu commands or type into script tabs, and then compare the document, tabs, titles
 * and bytes on disk. A script can exist twice, as the document's stored text with commas between
 * lines and as the text of its tab, and many checks turn on which of the two a command uses.
 * Answers to dialogs have to be set up before the command that raises them.
 */
#include "cobeditor/CobEditorPanel.h"

#include <wx/simplebook.h>
#include <wx/spinctrl.h>

#include "app/Autosave.h"
#include "app/CommandIds.h"
#include "cobeditor/CobMenus.h"
#include "cobeditor/PumpCob.h"
#include "formats/CobReader.h"
#include "formats/CobWriter.h"
#include "formats/SampleCobs.h"
#include "frame/Recovery.h"
#include "support/FileDialogAnswer.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "support/TestFolder.h"
#include "window/CodeText.h"
#include "window/DocumentTree.h"

namespace {

class CobeditorCobEditorPanel : public MainWindowTest {
protected:
    // Removes the autosave folder with all it holds, so a backup left by one test is not offered
    // for recovery in the next.
    ~CobeditorCobEditorPanel() override { wxFileName::Rmdir(Autosave::Folder(), wxPATH_RMDIR_RECURSIVE); }

    // A failed save is only recorded, and opening goes on regardless. The later failures of such a
    // test follow from the first one.
    CobEditorPanel& Open(const std::string& name = "pump.cob", const CobDocument& document = PumpCob()) {
        wxString error;
        EXPECT_TRUE(SaveCob(folder.Path(name), document, error)) << error;
        return OpenFile(name);
    }
    // Takes the active editor as the one just opened and dereferences it unchecked, so the frame
    // has to bring the file to the front.
    CobEditorPanel& OpenFile(const std::string& name) {
        frame->OpenFile(folder.Path(name));
        return *frame->GetActiveCobEditor();
    }
    // Returns whatever CAOS tab is active after Settle. The command must therefore also bring a
    // tab to the front that was open already.
    CaosEditorPanel& OpenTab(CobEditorPanel& editor, const NodeKey& key) {
        editor.RunCommand(CobCommand::OpenScript, key);
        Settle();
        return *frame->GetActiveCaosEditor();
    }
    DocumentTree& Tree(CobEditorPanel& editor) {
        return *Find<DocumentTree>(editor.GetChildren(), [](const DocumentTree&) { return true; });
    }
    int Page(CobEditorPanel& editor) {
        return Find<wxSimplebook>(editor.GetChildren(), [](const wxSimplebook&) { return true; })
            ->GetSelection();
    }
    // Reads the stored script and not the text of its tab. The key must name an existing script,
    // as FindCobScript gives null otherwise. The result refers into the document, so copy it
    // before a command that may change or remove the script.
    const std::string& Script(CobEditorPanel& editor, const NodeKey& key) {
        return *FindCobScript(editor.GetDocument(), key);
    }

    TestFolder folder;
};

} // namespace

// The first round has the COB in front and expects its path in the status line; the second has an
// untitled script in front and expects an empty field. The expected text also serves as the switch
// between the rounds.
TEST_F(CobeditorCobEditorPanel, AfterSaveAllTheStatusLineSpeaksOfNothingUnsaved) {
    CobEditorPanel& editor = Open();
    CaosEditorPanel& tab = OpenTab(editor, {CobNode::EventScript});
    for (const wxString& shown : {folder.Path("pump.cob"), wxString()}) {
        if (shown.empty()) frame->NewCaosScript("", true); // another document is in front
        Modify(tab);
        Wait(700); // the editor shows its own status after it has painted the text
        Choose(CommandId::FileSaveAll);
        EXPECT_FALSE(editor.IsModified());
        EXPECT_EQ(Status(OriginField), shown);
    }
}

TEST_F(CobeditorCobEditorPanel, FilesThatNobodyChangedKeepTheirBytes) {
    folder.Write("old.cob", C1Cob());
    folder.Write("new.cob", "cob2" + cobAuthor + CobAgentBlock("Pump") + cobFile + CobAgentBlock("Other"));
    for (const std::string name : {"old.cob", "new.cob"}) {
        CobEditorPanel& editor = OpenFile(name);
        EXPECT_EQ(frame->GetGameVersion(), name == "old.cob" ? GameVersion::C1 : GameVersion::C2);
        const std::string file = folder.Read(name);
        // Selecting a row fills its page, and filling must not count as editing. Only the row
        // above the event scripts leads to the empty page.
        for (const DocumentNode& node : ListCobNodes(editor.GetDocument())) {
            ASSERT_TRUE(Tree(editor).SelectKey(node.key));
            EXPECT_EQ(Page(editor) == CobPages::Empty, node.key.kind == CobNode::EventScripts);
        }
        EXPECT_EQ(editor.GetDocumentTitle(), name);
        CaosEditorPanel& tab = OpenTab(editor, {CobNode::EventScript});
        // The added line break marks the document as changed but has no place in a stored script,
        // so the saved file must equal the one read at the start.
        SetCodeText(*tab.control, "\n" + GetCodeText(*tab.control));
        EXPECT_EQ(editor.GetDocumentTitle(), "*" + name);
        editor.Save(false);
        EXPECT_EQ(editor.GetDocumentTitle(), name);
        EXPECT_EQ(folder.Read(name), file);
    }
}

TEST_F(CobeditorCobEditorPanel, EachTabKeepsItsScriptWhileOthersGo) {
    CobDocument document = PumpCob();
    // The copy becomes agent 2. When agent 1 goes, it moves to index 1, and its open tab has to
    // follow.
    document.agents.push_back(document.agents[0]);
    document.agents[2].name = "Last";
    CobEditorPanel& editor = Open("pump.cob", document);
    CaosEditorPanel& first = OpenTab(editor, {CobNode::EventScript, 0, 0});
    CaosEditorPanel& second = OpenTab(editor, {CobNode::EventScript, 0, 1});
    CaosEditorPanel& last = OpenTab(editor, {CobNode::RemoveScript, 2});
    // A script that has a tab already gets that same tab and not a second one.
    EXPECT_EQ(&OpenTab(editor, {CobNode::EventScript, 0, 1}), &second);
    EXPECT_EQ(second.GetCaption(), "Pump - Event Script 2");
    Modify(first);
    {
        // No leaves the script and all three tabs alone. Yes removes script 0, so the second tab
        // now belongs to key 0, 0 and its caption counts down from 2 to 1.
        ModalAnswers answers{wxID_NO, wxID_YES};
        editor.RunCommand(CobCommand::RemoveEventScript, NodeKey{CobNode::EventScript, 0, 0});
        EXPECT_EQ(editor.CountTabs(), 3);
        editor.RunCommand(CobCommand::RemoveEventScript, NodeKey{CobNode::EventScript, 0, 0});
    }
    editor.RunCommand(CobCommand::RemoveAgent, NodeKey{CobNode::Agent, 1});
    EXPECT_EQ(second.GetCaption(), "Pump - Event Script 1");
    EXPECT_EQ(last.GetCaption(), "Last - Remove Script");
    const std::string inFile = Script(editor, {CobNode::EventScript, 0, 0});
    // Changes the script and then puts back its first text, written in lines. After both saves the
    // stored form must match what was there before, commas included.
    for (const char* text : {"inst\nsetv var1 7\nendm", "scrp 2 1 2 2\nsetv var0 2\nendm"}) {
        SetCodeText(*second.control, text);
        second.Save(true);
    }
    EXPECT_EQ(Script(editor, {CobNode::EventScript, 0, 0}), inFile);
    // Both tabs have moved since they were opened, from script 1 to 0 and from agent 2 to 1.
    // Saving to the old keys would miss or hit the wrong script.
    SetCodeText(*second.control, "inst\nsetv var1 7\nendm");
    SetCodeText(*last.control, "inst\nsetv var1 8");
    second.Save(true);
    last.Save(true);
    EXPECT_EQ(Script(editor, {CobNode::EventScript, 0, 0}), "inst,setv var1 7,endm");
    EXPECT_EQ(Script(editor, {CobNode::RemoveScript, 1}), "inst,setv var1 8");
    // Two script tabs are still open here; closing the COB has to take them along for the count to
    // reach 0.
    frame->CloseCobEditor(&editor);
    EXPECT_EQ(frame->GetDocumentCount(), 0);
}

// Follows one unsaved text through the backup and an export, both of which include it, and then
// through the closing of its tab with No, after which the saved COB must not have it.
TEST_F(CobeditorCobEditorPanel, TextThatTheUserDropsNeverReachesTheFile) {
    CobEditorPanel& editor = Open();
    const NodeKey key{CobNode::RemoveScript};
    const std::string before = Script(editor, key);
    CaosEditorPanel& tab = OpenTab(editor, key);
    SetCodeText(*tab.control, "inst\nkill targ");
    const wxString copy =
        Autosave::ContentPath(Autosave::PathForDocument(folder.Path("pump.cob"), RecoveryKind::Cob));
    ASSERT_TRUE(WaitUntil([&] { return wxFileExists(copy); }));
    CobDocument kept;
    wxString error;
    ASSERT_TRUE(ReadCob(copy, kept, error)) << error;
    EXPECT_EQ(kept.agents[0].removeScript, "inst,kill targ");

    {
        // This changes the COB itself, so something is left to save when the text of the tab has
        // been dropped.
        ModalAnswers answers{wxID_YES};
        editor.RunCommand(CobCommand::RemoveEventScript, NodeKey{CobNode::EventScript, 0, 0});
    }
    wxTEST_DIALOG(editor.RunCommand(CobCommand::ExportRemover, key),
                  FileDialogAnswer(folder.Path("pump.rcb")));
    EXPECT_NE(folder.Read("pump.rcb").find("inst,kill targ"), std::string::npos);
    {
        // Cancel answers the question about the COB and keeps it open. No then drops the script
        // text, even though SaveDocument on the tab has reported success.
        ModalAnswers answers{wxID_CANCEL, wxID_NO};
        EXPECT_FALSE(editor.ConfirmClose());
        EXPECT_EQ(answers.messages[0], "Save changes to 'pump.cob'?");
        ASSERT_TRUE(tab.SaveDocument());
        frame->CloseCaosEditor(&tab);
    }
    ASSERT_TRUE(editor.Save(error)) << error;
    ASSERT_TRUE(ReadCob(folder.Path("pump.cob"), kept, error)) << error;
    EXPECT_EQ(kept.agents[0].removeScript, before);
    // A successful save makes the backup obsolete, and it has to go, or the next opening would
    // offer it.
    EXPECT_FALSE(wxFileExists(copy));
}

TEST_F(CobeditorCobEditorPanel, WhatFailsLeavesTheDocumentAndItsTabs) {
    CobEditorPanel& editor = Open();
    const NodeKey key{CobNode::InstallScript};
    CaosEditorPanel& tab = OpenTab(editor, key);
    SetCodeText(*tab.control, "inst");
    wxString error;
    // The folder "no" does not exist, so writing fails. The document must then keep its old
    // script, its old path and its changed mark, while the new text stays in the tab.
    EXPECT_FALSE(editor.SaveAs(folder.Path("no/folder.cob"), error));
    EXPECT_NE(error, "");
    EXPECT_EQ(Script(editor, key), "inst,new: simp");
    EXPECT_EQ(editor.GetDocumentTitle(), "*pump.cob");

    const std::string file = folder.Read("pump.cob");
    // Two bytes are no COB. Reload has to read the new file before it gives up the old document,
    // or the unsaved tab would be lost here.
    folder.Write("pump.cob", "??");
    EXPECT_FALSE(editor.Reload(error));
    EXPECT_EQ(error, "File too small to be a COB");
    EXPECT_TRUE(tab.IsModified());
    {
        ModalAnswers answers{wxID_NO}; // somebody else has written the file
        // Reload has left its message in the variable. A refused question returns false with an
        // empty error, which tells it apart from a failed write.
        error.clear();
        EXPECT_FALSE(editor.Save(error));
        EXPECT_EQ(error, "");
        EXPECT_EQ(folder.Read("pump.cob"), "??");
    }
    folder.Write("pump.cob", file);
    EXPECT_TRUE(editor.Reload(error)) << error;
    EXPECT_FALSE(editor.IsModified());
    EXPECT_EQ(editor.CountTabs(), 0);
}

TEST_F(CobeditorCobEditorPanel, RemoversBelongToTheirAgents) {
    CobEditorPanel& editor = Open();
    const auto run = [&](int command, int agent) {
        wxTEST_DIALOG(editor.RunCommand(command, NodeKey{CobNode::RemoveScript, agent}),
                      FileDialogAnswer(folder.Path("pump.rcb")));
    };
    // Expects a message box after the file dialog, whereas run expects none. wxTEST_DIALOG fails
    // if a dialog is missing or one too many appears.
    const auto importOver = [&](int agent, int answer) {
        wxTEST_DIALOG(editor.RunCommand(CobCommand::ImportRemover, NodeKey{CobNode::RemoveScript, agent}),
                      FileDialogAnswer(folder.Path("pump.rcb")), wxExpectModal<wxMessageDialog>(answer));
    };
    const std::string script = Script(editor, {CobNode::RemoveScript, 0});
    run(CobCommand::ExportRemover, 0);
    run(CobCommand::ImportRemover, 1);
    EXPECT_EQ(Script(editor, {CobNode::RemoveScript, 0}), script);
    EXPECT_EQ(Script(editor, {CobNode::RemoveScript, 1}), script);
    EXPECT_EQ(editor.GetDocumentTitle(), "*pump.cob");

    CaosEditorPanel& tab = OpenTab(editor, {CobNode::RemoveScript, 1});
    // This text stands only in the tab, yet importing over it has to ask. Yes closes the tab and
    // stores the imported script.
    SetCodeText(*tab.control, "stop");
    importOver(1, wxID_NO);
    EXPECT_EQ(GetCodeText(*tab.control), "stop");
    importOver(1, wxID_YES);
    EXPECT_EQ(editor.CountTabs(), 0);
    EXPECT_EQ(Script(editor, {CobNode::RemoveScript, 1}), script);
}

TEST_F(CobeditorCobEditorPanel, ATextThatStandsOnlyInItsTabIsAskedAbout) {
    CobEditorPanel& editor = Open();
    // Agent 1 starts without event scripts, so the first one added gets index 0. The removal below
    // frees that index for the second round.
    const NodeKey added{CobNode::EventScript, 1, 0};
    const auto add = [&]() -> CaosEditorPanel& {
        editor.RunCommand(CobCommand::AddEventScript, NodeKey{CobNode::Agent, 1});
        return OpenTab(editor, added);
    };
    add();
    editor.RunCommand(CobCommand::RemoveEventScript, added);
    EXPECT_EQ(editor.CountTabs(), 0) << "it was empty";
    // The text is not saved, so the stored script is still empty. The question must come from
    // looking at the tab as well as at the document.
    SetCodeText(*add().control, "scrp 2 1 2 3\nstop\nendm");
    ModalAnswers answers{wxID_NO};
    editor.RunCommand(CobCommand::RemoveEventScript, added);
    EXPECT_EQ(answers.messages.at(0),
              "Remove 'Agent 2 - Event Script 1'? Any open script tab for it will be closed.");
    EXPECT_EQ(editor.CountTabs(), 1);
}

TEST_F(CobeditorCobEditorPanel, UnsavedWorkComesBack) {
    const wxString path = folder.Path("pump.cob");
    // Opened and closed only to get a valid pump.cob on disk, whose bytes then serve as the
    // content of both backups.
    frame->CloseCobEditor(&Open());
    for (const wxString& known : {wxString(), path})
        ASSERT_TRUE(Autosave::WriteBinary(known.empty() ? Autosave::PathForUntitled(7, RecoveryKind::Cob)
                                                        : Autosave::PathForDocument(path, RecoveryKind::Cob),
                                          Bytes(folder.Read("pump.cob")), known, "Pump", "C2"));
    {
        // The untitled backup is asked about first, by the name given when it was written, and the
        // backup of the known file second, by its file name.
        ModalAnswers answers{wxID_YES, wxID_YES};
        Autosave::RecoverDocuments(*frame);
        frame->OpenFile(path);
        EXPECT_TRUE(answers.messages.at(0).StartsWith("Recover COB \"Pump\" from the backup made on "));
        EXPECT_TRUE(answers.messages.at(1).StartsWith(
            "Recover the unsaved changes to COB \"pump.cob\" from the backup made on "));
    }
    EXPECT_EQ(OpenTitles(), "*Untitled COB;*pump.cob;");
    EXPECT_EQ(frame->GetCobEditor(1)->GetDocumentPath(), path);
}

// A new COB takes its game from the current version: C1 gives Creatures 1, and CV gives Creatures
// 2 without changing the frame's own version. Later changes of the version leave open COBs as they
// are.
TEST_F(CobeditorCobEditorPanel, TheUserMayTurnToAnyGameBesideIt) {
    frame->SetGameVersion(GameVersion::C1);
    Choose(CommandId::FileNewCob);
    frame->SetGameVersion(GameVersion::CV);
    Choose(CommandId::FileNewCob);
    EXPECT_EQ(OpenTitles(), "Untitled COB;Untitled COB;");
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::CV);
    EXPECT_EQ(frame->GetCobEditor(0)->GetDocument().game, CobGame::Creatures1);
    EXPECT_EQ(frame->GetCobEditor(1)->GetDocument().game, CobGame::Creatures2);
    const ModalAnswers noQuestion{};
    Choose(CommandId::FileGameC3DS);
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::C3);
    Choose(CommandId::FileGameC1);
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::C1);
    // The argument is only a fallback; the game of the COB itself wins over it.
    EXPECT_EQ(frame->GetCobEditor(1)->GetVersionOr(GameVersion::C1), GameVersion::C2);
}

TEST_F(CobeditorCobEditorPanel, TheEditMenuServesNumbersAndTexts) {
    CobEditorPanel& editor = Open();
    Tree(editor).SelectKey({CobNode::Properties});
    const auto isShown = [](const wxWindow& window) { return window.IsShownOnScreen(); };
    // Other pages have controls of the same types, so only those visible on screen count.
    auto* quantity = Find<wxSpinCtrl>(editor.GetChildren(), isShown);
    quantity->SetValue(345);
    quantity->SetFocus();
    Choose(CommandId::EditSelectAll);
    Choose(CommandId::EditCopy);
    Find<wxTextCtrl>(editor.GetChildren(), isShown)->SetFocus();
    // Without this the number would be added to the old name and not replace it.
    Choose(CommandId::EditSelectAll);
    Choose(CommandId::EditPaste);
    EXPECT_EQ(editor.GetDocument().agents[0].name, "345");
}
