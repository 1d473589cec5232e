/*
 * Checks that unsaved work comes back after the program has ended. A test leaves copies through
 * Autosave, or lets the window make them, and then recovers them in two ways: RecoverDocuments
 * offers untitled work and files that have gone, and opening a file offers the copy that belongs
 * to it. The questions are answered in order by ModalAnswers. What matters afterwards is the text,
 * the game, the name and the file a document belongs to, and that a copy lives until its work is
 * saved or given up.
 */
#include "frame/Recovery.h"

#include <filesystem>
#include <set>

#include <wx/stc/stc.h>
#include <wx/textctrl.h>

#include "app/Autosave.h"
#include "app/CommandIds.h"
#include "cobeditor/CobEditorPanel.h"
#include "cobeditor/CobMenus.h"
#include "editor/CaosEditorPanel.h"
#include "formats/SampleCobs.h"
#include "support/FileDialogAnswer.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "support/TestFolder.h"
#include "window/CodeText.h"

namespace {

class FrameRecovery : public MainWindowTest {
protected:
    // The copies lie in a folder that the tests share, so one test's leftovers would be offered in
    // the next.
    ~FrameRecovery() override { wxFileName::Rmdir(Autosave::Folder(), wxPATH_RMDIR_RECURSIVE); }

    // Leaves a copy without a file path, as for a script that was never saved.
    static wxString Leave(int number, const wxString& text) {
        const wxString base = Autosave::PathForUntitled(number);
        Autosave::Write(base, text, "", wxString::Format("Untitled %d", number));
        return base;
    }
    // The file on disk has other text than the copy, so a test can tell which of them was opened.
    wxString LeaveForFile(const wxString& text) {
        const wxString path = folder.Write("a.cos", "old");
        Autosave::Write(Autosave::PathForDocument(path), text, path, "a.cos");
        return path;
    }
    // As if the program had ended.
    void CloseAndKeepCopies() {
        // This has to come first: closing a document normally removes its copy.
        frame->KeepForNextStart();
        while (frame->GetDocumentCount() > 0)
            frame->CloseDocument(frame->GetDocument(0));
    }
    std::string Text() { return GetCodeBytes(*frame->GetActiveCaosEditor()->control); }

    TestFolder folder;
};

} // namespace

TEST_F(FrameRecovery, UntitledScriptsComeBackAfterACrash) {
    // This file still exists, so its copy isn't offered at the start, is not among the untitled
    // ones, and has to be there at the end.
    const wxString path = LeaveForFile("is offered when its file is opened");
    // The numbers 2 and 10 show the order of the questions: as text, 10 would come before 2.
    const wxString wanted = Leave(2, L"outs \"\u6F22\"\n");
    Leave(10, "inst");
    {
        // Cancel decides nothing, so both copies stay and the next block can ask again.
        ModalAnswers answers{wxID_CANCEL, wxID_CANCEL}; // closed without an answer
        Autosave::RecoverDocuments(*frame);
        EXPECT_EQ(Autosave::FindUntitled(RecoveryKind::Script).size(), 2u);
    }
    {
        ModalAnswers answers{wxID_YES, wxID_NO};
        Autosave::RecoverDocuments(*frame);
        ASSERT_EQ(answers.messages.size(), 2u);
        EXPECT_TRUE(answers.messages[0].StartsWith("Recover \"Untitled 2\" from the backup made on "));
        EXPECT_TRUE(answers.messages[1].StartsWith("Recover \"Untitled 10\" from the backup made on "));
        EXPECT_TRUE(answers.messages[1].EndsWith("? No deletes the backup."));
    }
    ASSERT_EQ(frame->GetDocumentCount(), 1);
    CaosEditorPanel* editor = frame->GetCaosEditor(0);
    EXPECT_EQ(editor->GetCaption(), "Untitled 2");
    EXPECT_EQ(GetCodeText(*editor->control), L"outs \"\u6F22\"\n");
    EXPECT_TRUE(editor->IsModified());
    EXPECT_EQ(editor->GetDocumentPath(), "");

    // A crash right after the answer offers the script again.
    ASSERT_EQ(Autosave::FindUntitled(RecoveryKind::Script).size(), 1u);
    EXPECT_EQ(Autosave::FindUntitled(RecoveryKind::Script)[0].basePath, wanted);
    // Closing the recovered script gives it up, and its copy goes with it.
    frame->CloseCaosEditor(editor);
    Settle();
    EXPECT_TRUE(Autosave::FindUntitled(RecoveryKind::Script).empty());
    AutosaveInfo copy;
    EXPECT_TRUE(Autosave::ReadInfo(Autosave::PathForDocument(path), copy));
}

TEST_F(FrameRecovery, AScriptComesBackForTheGameThatWasChosenLast) {
    frame->ChooseGame(GameVersion::C2);
    frame->NewCaosScript("", true)->MarkModified();
    ASSERT_TRUE(WaitUntil([] { return !Autosave::FindUntitled(RecoveryKind::Script).empty(); }));
    // The copy was already written for C2, so the choice of another game has to update it even
    // though the text stays the same.
    Choose(CommandId::FileGameC1);
    CloseAndKeepCopies();
    // The window starts with a third game, which neither gives its version to the script nor takes
    // the script's.
    frame->SetGameVersion(GameVersion::C3);
    ModalAnswers answers{wxID_YES};
    Autosave::RecoverDocuments(*frame);
    ASSERT_EQ(frame->GetDocumentCount(), 1);
    EXPECT_EQ(frame->GetCaosEditor(0)->GetGameVersion(), GameVersion::C1);
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::C3);
}

TEST_F(FrameRecovery, NoGameThatRunsTodayTakesAScriptOfYesterday) {
    const int games[] = {2, 3}; // the window begins with the second one
    for (const int game : games)
        Autosave::Write(Autosave::PathForUntitled(game), "inst", "", "",
                        {wxString::Format("opened for game %d", game)});
    // The engine runs before the scripts come back, so connecting could wrongly turn them to its
    // own game.
    const FakeEngine village({.gameName = "Creatures Village"});
    ModalAnswers answers{wxID_YES, wxID_YES};
    Autosave::RecoverDocuments(*frame);
    ASSERT_EQ(frame->GetDocumentCount(), 2);
    // Both scripts go through a connection, and their games must still be 2 and 3, the order in
    // which they were left.
    for (const int i : {1, 0}) {
        frame->ActivateDocument(i);
        Choose(CommandId::ScriptoriumRefresh);
        EXPECT_EQ(Status(ConnectionField), "Connected: Creatures Village");
        EXPECT_EQ(static_cast<int>(frame->GetCaosEditor(i)->GetGameVersion()), games[i]);
    }
}

TEST_F(FrameRecovery, WhatCannotBeReadIsKept) {
    const wxString base = Leave(1, "");
    // Three billion bytes are more than a signed 32-bit length can hold (2,147,483,647).
    std::filesystem::resize_file(Autosave::ContentPath(base).utf8_string(), 3'000'000'000); // too long
    ModalAnswers answers{wxID_YES};
    Autosave::RecoverDocuments(*frame);
    EXPECT_EQ(frame->GetDocumentCount(), 0);
    // The copy is renamed, so it is not offered at each start but is still there for the user.
    EXPECT_TRUE(Autosave::FindUntitled(RecoveryKind::Script).empty());
    EXPECT_TRUE(wxFileExists(base + ".unrecovered"));
}

TEST_F(FrameRecovery, ShadersComeBack) {
    const wxString path = folder.Write("glow.glsl", "old");
    frame->OpenFile(path);
    Choose(CommandId::FileNewShader);
    for (int i = 0; i < 2; ++i)
        frame->GetDocument(i)->MarkModified();
    CloseAndKeepCopies();

    ModalAnswers answers{wxID_YES, wxID_YES};
    // The new shader has no file and is offered here. The other one is offered when its file is
    // opened, hence the order of the messages.
    Autosave::RecoverDocuments(*frame);
    frame->OpenFile(path);
    ASSERT_EQ(answers.messages.size(), 2u);
    EXPECT_TRUE(answers.messages[0].StartsWith("Recover shader \"Untitled Shader\" from"));
    EXPECT_TRUE(answers.messages[1].StartsWith("Recover the unsaved changes to shader \"glow.glsl\" from"));
    ASSERT_EQ(frame->GetDocumentCount(), 2);
    EXPECT_TRUE(frame->GetDocument(0)->IsModified() && frame->GetDocument(1)->IsModified());
    EXPECT_EQ(frame->GetDocument(0)->GetDocumentPath(), "");
    EXPECT_EQ(frame->GetDocument(1)->GetReloadSource(), path);
    // They are as safe as before.
    AutosaveInfo copy;
    EXPECT_EQ(Autosave::FindUntitled(RecoveryKind::Shader).size(), 1u);
    EXPECT_TRUE(Autosave::ReadInfo(Autosave::PathForDocument(path, RecoveryKind::Shader), copy));
}

// Under its old name, the next save would replace the source of the first shader.
TEST_F(FrameRecovery, AShaderComesBackWithItsNewName) {
    const wxString path = folder.Write("ripple.glsl", "blue");
    frame->OpenFile(path);
    // The controls are looked up anew on each call, because the document is closed and opened
    // again in between and a kept reference would dangle.
    const auto inside = [this] { return frame->GetDocument(0)->GetPanel()->GetChildren(); };
    const auto name = [&]() -> wxTextCtrl& {
        return *Find<wxTextCtrl>(inside(), [](const wxTextCtrl&) { return true; });
    };
    const auto source = [&]() -> wxStyledTextCtrl& {
        return *Find<wxStyledTextCtrl>(inside(), [](const wxStyledTextCtrl&) { return true; });
    };
    source().SetText("red");
    AutosaveInfo copy;
    const wxString base = Autosave::PathForDocument(path, RecoveryKind::Shader);
    // Waits for a copy that still has the old name, so that the renaming has to bring it up to
    // date.
    ASSERT_TRUE(WaitUntil([&] { return Autosave::ReadInfo(base, copy); }));
    name().SetValue("ripple_red");
    CloseAndKeepCopies();
    ModalAnswers answers{wxID_YES, wxID_YES};
    frame->OpenFile(path);
    EXPECT_EQ(name().GetValue(), "ripple_red");
    // The recovered shader has a new name, so "red" must not be written over the source in
    // ripple.glsl.
    Choose(CommandId::FileSaveAll);
    EXPECT_EQ(folder.Read("ripple.glsl"), "blue");

    // But the user may want it in this file.
    wxTEST_DIALOG(frame->GetDocument(0)->SaveAs(), FileDialogAnswer(path));
    source().SetText("redder");
    CloseAndKeepCopies();
    frame->OpenFile(path);
    Choose(CommandId::FileSaveAll);
    EXPECT_EQ(folder.Read("ripple.glsl"), "redder");
}

TEST_F(FrameRecovery, EachDocumentOfAFileComesBack) {
    const wxString path = LeaveForFile("waiting since yesterday");
    // Two editors are saved to the same path and then edited. With the copy that was already
    // waiting, three texts belong to one file, and none may replace another.
    for (const char* text : {"first", "second"}) {
        CaosEditorPanel* editor = frame->NewCaosScript("", true);
        wxString error;
        ASSERT_TRUE(editor->SaveToFile(path, error)) << error;
        editor->control->SetText(text);
    }
    CloseAndKeepCopies();

    ModalAnswers answers{wxID_YES, wxID_YES, wxID_YES};
    frame->OpenFile(path);
    // A set, since the order in which they come back doesn't matter.
    std::set<std::string> texts;
    for (int i = 0; i < frame->GetCaosEditorCount(); ++i)
        texts.insert(GetCodeBytes(*frame->GetCaosEditor(i)->control));
    EXPECT_EQ(texts, (std::set<std::string>{"waiting since yesterday", "first", "second"}));
}

TEST_F(FrameRecovery, ARecoveredDocumentKnowsTheFileThatItHadRead) {
    // Otherwise the window might notice the foreign change itself.
    preferences.watchFilesForChanges = false;
    const wxString path = folder.Write("a.cos", "old");
    frame->OpenFile(path);
    folder.Write("a.cos", "by somebody else");
    // The copy is newer than the foreign change but was made from the text before it. Comparing
    // times would miss this, so the copy has to keep the state of the file as it was read.
    Modify(*frame->GetActiveCaosEditor()); // the copy is younger
    CloseAndKeepCopies();

    // Yes recovers the text, and No answers the question whether to overwrite the file.
    ModalAnswers answers{wxID_YES, wxID_NO};
    frame->OpenFile(path);
    Choose(CommandId::FileSave);
    EXPECT_EQ(folder.Read("a.cos"), "by somebody else");
}

TEST_F(FrameRecovery, TheTextOfAFileThatHasGoneIsOfferedAtTheStart) {
    preferences.watchFilesForChanges = false;
    frame->OpenFile(folder.Write("a.cos", "old"));
    Modify(*frame->GetActiveCaosEditor());
    // Nobody can open this file any more, so its copy would not be found that way and has to be
    // offered at the start.
    std::filesystem::remove(folder.path / "a.cos");
    CloseAndKeepCopies();

    ModalAnswers answers{wxID_YES};
    Autosave::RecoverDocuments(*frame);
    ASSERT_EQ(frame->GetDocumentCount(), 1);
    Choose(CommandId::FileSave);
    EXPECT_EQ(folder.Read("a.cos"), "oldinst\r\n");
}

TEST_F(FrameRecovery, AScriptOfAnAgentFileKeepsItsHome) {
    const std::string script = "inst,endm";
    // The length is 0x29, or 41: 26 zero bytes, 9 of script and 6 zero bytes behind it.
    const std::string agent = "cob2agnt" + std::string("\x29\0\0\0", 4) + std::string(26, '\0');
    const wxString path = folder.Write("toy.cob", agent + script + std::string(6, '\0'));
    CaosEditorPanel* editor = frame->NewCaosScript("toy.cob - Install Script", true);
    // The stored text has a real line end as well as a backslash followed by n, and the copy must
    // not confuse the two.
    editor->SetOrigin(ScriptOrigin::InContainer(path, "cob2:0:install", "inst,\nendm\\n"));
    Modify(*editor);
    editor->KeepUnsavedWork();
    frame->CloseCaosEditor(editor); // as if the program had ended

    ModalAnswers answers{wxID_YES};
    Autosave::RecoverDocuments(*frame);
    const ScriptOrigin& origin = frame->GetActiveCaosEditor()->GetOrigin();
    EXPECT_EQ(origin.kind, ScriptOrigin::Container);
    EXPECT_EQ(origin.path, path);
    EXPECT_TRUE(origin.state == ReadFileState(path)) << "nobody has written it meanwhile";
    EXPECT_EQ(origin.scriptKey, "cob2:0:install");
    EXPECT_EQ(origin.storedText, "inst,\nendm\\n");
    EXPECT_EQ(Text(), "inst\n");
}

TEST_F(FrameRecovery, AScriptThatHasGoneFromItsFileTakesNoOthersPlace) {
    // The data behind the scripts, which both versions of the file share.
    const std::string behind = Number(1) + Number(1) + Number(1, 2) + "\x01" + C1Text("Pump") + C1Text("");
    const std::string both = C1CobHeader(0, 2) + C1Text("first") + C1Text("second") + behind;
    const wxString path = folder.Write("pump.cob", both);
    ContainerScriptList list;
    ASSERT_TRUE(ListContainerScripts(list, path)) << list.error;
    const wxString key = list.entries[0].key;
    CaosEditorPanel* editor = frame->NewCaosScript("", true);
    // The other scripts are remembered too, so that one of them isn't later taken for this one.
    editor->SetOrigin(ScriptOrigin::InContainer(path, key, list.entries[0].text, ListOthers(list, key)));
    Modify(*editor);
    editor->KeepUnsavedWork();
    frame->CloseCaosEditor(editor); // as if the program had ended
    // "second" now stands where "first" was. A save by position would overwrite it, so the save
    // has to fail instead.
    const std::string second = C1CobHeader(0, 1) + C1Text("second") + behind;
    folder.Write("pump.cob", second);

    ModalAnswers answers{wxID_YES};
    Autosave::RecoverDocuments(*frame);
    Choose(CommandId::FileSave);
    EXPECT_NE(ErrorOutput().find("This script is no longer in the file"), std::string::npos) << ErrorOutput();
    EXPECT_EQ(folder.Read("pump.cob"), second);
}

// Its document's copy has the newest text, and is the one that leads back there.
TEST_F(FrameRecovery, AScriptOfAnOpenDocumentHasNoCopyOfItsOwnAfterAnInjection) {
    CobEditorPanel& cob = *frame->NewCobEditor("");
    cob.NewDocument(CobGame::Creatures2);
    cob.RunCommand(CobCommand::OpenScript, NodeKey{CobNode::InstallScript});
    Settle();
    CaosEditorPanel& tab = *frame->GetActiveCaosEditor();
    Modify(tab);
    // Binding changes the tab's game, which for a script on its own would be a reason to write a
    // copy.
    tab.BindToGame(GameVersion::C2); // as an injection does
    Settle();
    CloseAndKeepCopies();
    EXPECT_TRUE(Autosave::FindUntitled(RecoveryKind::Script).empty());
    EXPECT_EQ(Autosave::FindUntitled(RecoveryKind::Cob).size(), 1u);
}

TEST_F(FrameRecovery, AFileThatIsOpenedTwiceIsAskedAboutOnce) {
    const wxString path = LeaveForFile("new");
    ModalAnswers answers{wxID_YES};
    // Opens the file a second time while the question about it is still on the screen. There is
    // one answer, for one question, and one document must result.
    answers.meanwhile = [&] { frame->OpenFile(path); };
    frame->OpenFile(path);
    EXPECT_EQ(frame->GetDocumentCount(), 1);
    EXPECT_EQ(Text(), "new");
    AutosaveInfo copy;
    EXPECT_TRUE(Autosave::ReadInfo(Autosave::PathForDocument(path), copy));
}

TEST_F(FrameRecovery, WorkThatComesBackDuringTheLastQuestionsIsAskedAbout) {
    const wxString path = LeaveForFile("new");
    Modify(*frame->NewCaosScript("", true));
    // In order: don't save the new script, recover a.cos, and cancel when asked to save it. The
    // middle question arises because the file is opened during the first.
    ModalAnswers answers{wxID_NO, wxID_YES, wxID_CANCEL};
    answers.meanwhile = [&] { frame->OpenFile(path); };
    frame->Close();
    Settle();
    // Cancel has to stop the closing, although the earlier question was already answered.
    ASSERT_TRUE(frame);
    EXPECT_EQ(answers.messages.back(), "Save changes to 'a.cos'?");
    AutosaveInfo copy;
    EXPECT_TRUE(Autosave::ReadInfo(Autosave::PathForDocument(path), copy));
}

TEST_F(FrameRecovery, NoTwoScriptsHaveTheSameNameAfterwards) {
    Leave(2, "inst");
    ModalAnswers answers{wxID_YES};
    Autosave::RecoverDocuments(*frame);
    // New scripts are numbered after the recovered one, so they are 3 and 4; the dot marks the
    // modified one.
    frame->NewCaosScript("", true);
    frame->NewCaosScript("", true);
    EXPECT_EQ(OpenTitles(), "\u2022 Untitled 2;Untitled 3;Untitled 4;");
}

TEST_F(FrameRecovery, WorkStaysWhenTheProgramIsToldToEnd) {
    Choose(CommandId::FileNew);
    CaosEditorPanel& editor = *frame->GetActiveCaosEditor();
    Modify(editor);
    const wxString copy = Autosave::PathForUntitled(editor.documentId);
    // Set to zero to show that KeepForNextStart stores the window's size as well.
    preferences.windowWidth = 0;
    frame->KeepForNextStart();
    EXPECT_NE(preferences.windowWidth, 0);
    // Clearing the mark would normally drop the copy, but after KeepForNextStart it has to stay.
    editor.SetModified(false); // as its window does when it goes
    frame->Destroy();
    Settle();
    AutosaveInfo info;
    EXPECT_TRUE(Autosave::ReadInfo(copy, info));
}

TEST_F(FrameRecovery, TextThatOnlyTheDocumentHasStaysWhenTheProgramIsToldToEnd) {
    const wxString path = folder.Write("a.cos", "mine");
    frame->OpenFile(path);
    folder.Write("a.cos", "by somebody else");
    CloseAndKeepCopies();
    // There is no answer ready here: an unedited text that differs from the file is simply out of
    // date and must raise no question.
    frame->OpenFile(path); // nobody had edited the old text
    EXPECT_EQ(Text(), "by somebody else");

    // The document is still unedited, but with its file gone it holds the last copy of the text,
    // so this time the text has to be kept and offered.
    std::filesystem::remove(folder.path / "a.cos");
    CloseAndKeepCopies();
    ModalAnswers answers{wxID_YES};
    Autosave::RecoverDocuments(*frame);
    EXPECT_EQ(Text(), "by somebody else");
}
