/*
 * Checks how scripts inside COB and agent files are opened as tabs, saved back and reloaded. A
 * test writes a container into a temporary folder, opens it through the menu command with prepared
 * dialog answers, edits the tab and compares the bytes of the file. Several tests rewrite the file
 * behind the editor's back, because a tab has to find its own script again even if its position
 * has changed, and must leave the file alone if the script has gone.
 */
#include <wx/testing.h>

#include "app/CommandIds.h"
#include "connection/GameConnection.h"
#include "editor/CaosEditorPanel.h"
#include "formats/ContainerScriptDialog.h"
#include "formats/SampleAgents.h"
#include "formats/SampleCobs.h"
#include "formats/SampleObjects.h"
#include "support/FileDialogAnswer.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "support/TestFolder.h"
#include "window/CodeText.h"

namespace {

// The user unchecks one script, then presses the button.
class ScriptChoice : public wxExpectModalBase<ContainerScriptDialog, ScriptChoice> {
public:
    // The unwanted entry is an index into the dialog's check list, counted from 0.
    ScriptChoice(unsigned unwanted, int button) : unwanted(unwanted), button(button) {}

protected:
    // Runs in place of showing the dialog, and what it returns is the result of ShowModal. The box
    // has to be unchecked before that, as the caller reads the choice afterwards.
    int OnInvoked(ContainerScriptDialog* dialog) const override {
        dialog->checkList->Check(unwanted, false);
        return button;
    }

private:
    const unsigned unwanted;
    const int button;
};

class FrameOpenAsScripts : public MainWindowTest {
protected:
    // Answers the file dialog alone, so it suits files that raise no further dialog. A file with
    // several scripts also needs a ScriptChoice.
    void Open(const wxString& path) {
        wxTEST_DIALOG(Choose(CommandId::FileOpenAsScripts), FileDialogAnswer(path));
    }
    std::string Text() { return GetCodeBytes(*frame->GetActiveCaosEditor()->control); }
    void SetText(const wxString& text) { frame->GetActiveCaosEditor()->control->SetText(text); }

    TestFolder folder;
};

// A C1 COB with no event script and one install script, whose lines are joined by commas. The ten
// zero bytes and the name behind the script let a comparison show that saving keeps what follows
// it.
std::string OneScriptCob(const std::string& script) {
    return C1CobHeader(0, 1) + C1Text(script) + std::string(10, '\0') + C1Text("Toy");
}

// The chunk type matters to the tests: a script from "AGNT" goes to C3, while "MACH" switches the
// window to SM.
std::string Agent(const std::vector<std::string>& scripts, const char* type = "AGNT") {
    AgentBlock agent;
    agent.chunkName = "Toy";
    agent.scripts = scripts;
    return "PRAY" + PlainChunk(type, "Toy", TagsOf(agent));
}

} // namespace

TEST_F(FrameOpenAsScripts, EachChosenScriptGetsATab) {
    // This width must not show in the result, which is indented by four spaces.
    preferences.tabWidth = 2;
    const wxString path = folder.Write("pump.cob", C1Cob());
    // Entry 1 is left out, and the script after it still keeps the number 2 in its title.
    wxTEST_DIALOG(Choose(CommandId::FileOpenAsScripts), FileDialogAnswer(path), ScriptChoice(1, wxID_OK));
    EXPECT_EQ(OpenTitles(), "pump.cob - Object Script;pump.cob - Install Script 2;");
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::C1);
    EXPECT_EQ(Status(OriginField), path);
    EXPECT_EQ(preferences.recentFiles, std::vector{path});
    frame->ActivateDocument(0);
    EXPECT_EQ(Text(), "scrp 2 1 2 3\n    inst\nendm");

    // After Cancel the tabs, the game and the recent files have to be as they were.
    wxTEST_DIALOG(Choose(CommandId::FileOpenAsScripts),
                  FileDialogAnswer(folder.Write("pump2.cob", "cob2" + CobAgentBlock("Pump"))),
                  ScriptChoice(1, wxID_CANCEL));
    EXPECT_EQ(frame->GetDocumentCount(), 2);
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::C1);
    EXPECT_EQ(preferences.recentFiles.size(), 1u);
}

TEST_F(FrameOpenAsScripts, ASingleScriptOpensAtOnce) {
    // CV is chosen by the user, so opening an agent file leaves the window's game at CV although
    // the script itself goes to C3.
    frame->ChooseGame(GameVersion::CV);
    Open(folder.Write("toy.agents", Agent({"inst"})));
    EXPECT_EQ(OpenTitles(), "toy.agents - Toy - Script;");
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::CV);
    EXPECT_EQ(frame->GetGameInFront().version, GameVersion::C3)
        << "to which the agent's type sends the script";
    // The ids of the game commands follow the values of GameVersion, which start at 1, hence the
    // subtraction. Choosing from the menu overrules what the file's type said.
    Choose(CommandId::FileGameC1 + static_cast<int>(GameVersion::CV) - 1);
    EXPECT_EQ(frame->GetGameInFront().version, GameVersion::CV);
    // Unlike ChooseGame, this isn't a choice by the user, so opening the agent file goes back to
    // CV.
    frame->SetGameVersion(GameVersion::C2);
    Open(folder.Path("toy.agents"));
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::CV) << "which was chosen for agents";
}

TEST_F(FrameOpenAsScripts, AFileOfSeaMonkeysTakesNoAgentsAlong) {
    // Both engines have to exist before the connection is made. Opening the file then changes the
    // game to SM, but the connection stays open and agents still go to C3.
    const FakeEngine station, seaMonkeys({.gameName = "Sea-Monkeys"});
    ASSERT_TRUE(frame->EnsureConnected());
    Open(folder.Write("toy.seamonkeys", Agent({"inst"}, "MACH")));
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::SM);
    EXPECT_TRUE(frame->GetGameConnection().IsOpen());
    EXPECT_EQ(frame->GetGameForAgents().version, GameVersion::C3);
}

TEST_F(FrameOpenAsScripts, AFileWithoutScriptsOpensNothing) {
    // "PRAYER" starts like an agent file but can't be read, which gives an error in the output.
    // The bare "cob2" further down can be read but holds no script, which gives a message box
    // instead.
    Open(folder.Write("bad.cob", "PRAYER"));
    EXPECT_TRUE(ErrorOutput().starts_with("Failed to open container: ")) << ErrorOutput();
    wxTEST_DIALOG(Choose(CommandId::FileOpenAsScripts), FileDialogAnswer(folder.Write("a.cob", "cob2")),
                  wxExpectModal<wxMessageDialog>(wxID_OK));
    EXPECT_EQ(frame->GetDocumentCount(), 0);
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::C3);
    EXPECT_TRUE(preferences.recentFiles.empty());
}

TEST_F(FrameOpenAsScripts, ASavedScriptGoesBackIntoItsFile) {
    Open(folder.Write("toy.cob", OneScriptCob("inst")));
    const CaosEditorPanel* editor = frame->GetActiveCaosEditor();
    // Line ends become commas in the file, so this is stored as "inst,stop".
    SetText("inst\nstop");
    Choose(CommandId::FileSave);
    EXPECT_FALSE(editor->IsModified());
    EXPECT_EQ(folder.Read("toy.cob"), OneScriptCob("inst,stop"));
    // An emptied script is saved too, and the tab must still find its place in the file for the
    // next save.
    SetText("");
    Choose(CommandId::FileSave);
    SetText("stop");
    Choose(CommandId::FileSaveAll);
    EXPECT_EQ(folder.Read("toy.cob"), OneScriptCob("stop"));

    // From here on the file differs from what the tab last read or wrote, so a save has to ask
    // first.
    folder.Write("toy.cob", OneScriptCob("from elsewhere"));
    SetText("inst");
    {
        // No leaves the file and the modified mark alone and isn't reported as an error. The
        // second save asks again, and Yes overwrites the foreign text.
        const ModalAnswers answers{wxID_NO, wxID_YES};
        Choose(CommandId::FileSave);
        EXPECT_TRUE(editor->IsModified());
        EXPECT_EQ(folder.Read("toy.cob"), OneScriptCob("from elsewhere"));
        EXPECT_EQ(ErrorOutput(), "");
        Choose(CommandId::FileSave);
        EXPECT_EQ(folder.Read("toy.cob"), OneScriptCob("inst"));
    }
    // Now the file has no script at all, so there is no place to save to and the text must stay
    // marked as unsaved.
    folder.Write("toy.cob", C1CobHeader(0, 0));
    SetText("stop");
    Choose(CommandId::FileSave);
    EXPECT_TRUE(ErrorOutput().starts_with("Failed to save to container: This script is no longer"))
        << ErrorOutput();
    EXPECT_TRUE(editor->IsModified());
    // The failed save left the tab modified, so the mark is taken off before the window goes.
    frame->GetActiveCaosEditor()->SetModified(false);
}

TEST_F(FrameOpenAsScripts, AScriptOfAnAgentKeepsItsLines) {
    // The blank line, the tab and the last line end would show if an unedited script were written
    // anew from the editor.
    const std::string file = Agent({"inst\n\nenum 2 1 1\n\tkill targ\nnext\n"});
    Open(folder.Write("toy.agents", file));
    Choose(CommandId::FileSave);
    EXPECT_EQ(folder.Read("toy.agents"), file) << "since nobody has edited it";
    // After an edit the editor's text is what counts: the tab is stored as four spaces, while the
    // blank line stays.
    SetText(Text() + "stop");
    Choose(CommandId::FileSave);
    EXPECT_EQ(folder.Read("toy.agents"), Agent({"inst\n\nenum 2 1 1\n    kill targ\nnext\nstop"}));
}

TEST_F(FrameOpenAsScripts, AScriptOfACobKeepsItsComments) {
    const wxString install = "* Makes it.\ninst\n* twice\nsetv var0 1";
    // Comments stand before the scrp line, between the commands and after endm, since a comment in
    // each of these places has to come back.
    const wxString event =
        "* When it is hit.\nscrp 2 1 2 3\n    inst\n* twice\n    setv var0 1\nendm\n* The end.";
    const struct {
        const char* name;
        std::string file;
        // The entry to uncheck, so that two tabs are left of either file.
        unsigned otherScript;
    } cobs[] = {{"old.cob", C1Cob(), 2}, {"new.cob", "cob2" + CobAgentBlock("Pump"), 1}};
    for (const auto& cob : cobs) {
        const wxString path = folder.Write(cob.name, cob.file);
        wxTEST_DIALOG(Choose(CommandId::FileOpenAsScripts), FileDialogAnswer(path),
                      ScriptChoice(cob.otherScript, wxID_OK));
        ASSERT_EQ(frame->GetDocumentCount(), 2);
        for (int i = 0; i < 2; ++i) {
            frame->ActivateDocument(i);
            const wxString text = Text().starts_with("scrp") ? event : install;
            // The second round adds a comment at the end of a script that already has comments, so
            // saving over stored comments is covered as well. Reloading shows what the file really
            // holds.
            for (const wxString& edited : {text, text + "\n* And more."}) {
                SetText(edited);
                Choose(CommandId::FileSave);
                Choose(CommandId::FileReload);
                EXPECT_EQ(Text(), edited.utf8_string()) << cob.name;
            }
        }
        // The next file's tabs are counted and activated from 0, so these have to go first.
        Choose(CommandId::FileCloseAll);
    }
}

// The number of each script behind it changes when one is removed.
TEST_F(FrameOpenAsScripts, AnEventScriptStaysTheSameWhenOthersGo) {
    // Builds a C1 COB of event scripts; the header's first number is how many there are.
    const auto cob = [](const std::vector<std::string>& scripts) {
        std::string file = C1CobHeader(static_cast<std::uint32_t>(scripts.size()), 0);
        for (const std::string& script : scripts)
            file += C1Text(script);
        return file + std::string(10, '\0') + C1Text("Toy");
    };
    const std::string first = "scrp 2 1 2 1,inst,endm", second = "scrp 2 1 2 2,inst,endm",
                      third = "scrp 2 1 2 3,inst,endm", changed = "scrp 2 1 2 2,stop,endm";
    folder.Write("toy.cob", cob({first, second, third}));
    // The first script is left out, so tab 0 is the second script, at index 1 of the file.
    wxTEST_DIALOG(Choose(CommandId::FileOpenAsScripts), FileDialogAnswer(folder.Path("toy.cob")),
                  ScriptChoice(0, wxID_OK));
    frame->ActivateDocument(0);
    // The second script has moved from index 1 to 0, and the third is now at 1. A save that went
    // by the index would overwrite the third.
    folder.Write("toy.cob", cob({second, third}));
    SetText("scrp 2 1 2 2\nstop\nendm");
    Choose(CommandId::FileSave);
    EXPECT_EQ(folder.Read("toy.cob"), cob({changed, third}));

    // Now the tab's script is gone. Reloading must keep the text, and saving must neither touch
    // the third script nor clear the modified mark.
    folder.Write("toy.cob", cob({third}));
    Choose(CommandId::FileReload);
    EXPECT_EQ(Text(), "scrp 2 1 2 2\nstop\nendm");
    Choose(CommandId::FileSave);
    EXPECT_EQ(folder.Read("toy.cob"), cob({third}));
    EXPECT_TRUE(frame->GetActiveCaosEditor()->IsModified());
    // Saving to a file of its own is the way out. There is no script left in the container, so the
    // note that it keeps one would be wrong.
    wxTEST_DIALOG(Choose(CommandId::FileSaveAs), FileDialogAnswer(folder.Path("second.cos")));
    EXPECT_FALSE(frame->GetActiveCaosEditor()->IsModified());
    EXPECT_EQ(ErrorOutput().find("keeps the script"), std::string::npos) << ErrorOutput();
}

TEST_F(FrameOpenAsScripts, SavingUnderTheNameOfItsFileKeepsTheOtherScripts) {
    const wxString path = folder.Write("toy.agents", Agent({"one", "two"}));
    wxTEST_DIALOG(Choose(CommandId::FileOpenAsScripts), FileDialogAnswer(path), ScriptChoice(1, wxID_OK));
    SetText("1");
    // Writing plain text here would destroy the other script, so saving under the container's own
    // name has to act like Save and replace the script inside it.
    wxTEST_DIALOG(Choose(CommandId::FileSaveAs), FileDialogAnswer(path));
    EXPECT_EQ(folder.Read("toy.agents"), Agent({"1", "two"}));
    EXPECT_EQ(OpenTitles(), "toy.agents - Toy - Script 1;");

    SetText("3");
    // Another name takes the text out of the container, which keeps "1" from the last save, and
    // the user is told so.
    wxTEST_DIALOG(Choose(CommandId::FileSaveAs), FileDialogAnswer(folder.Path("one.cos")));
    EXPECT_EQ(folder.Read("toy.agents"), Agent({"1", "two"}));
    EXPECT_NE(ErrorOutput().find("toy.agents keeps the script as it was."), std::string::npos)
        << ErrorOutput();
}

TEST_F(FrameOpenAsScripts, AnyScriptStaysTheSameWhenOthersGo) {
    folder.Write("toy.agents", Agent({"one", "two", "three", "four"}));
    // "four" is left out, so tab 1 is "two". These scripts have no scrp line to be known by.
    wxTEST_DIALOG(Choose(CommandId::FileOpenAsScripts), FileDialogAnswer(folder.Path("toy.agents")),
                  ScriptChoice(3, wxID_OK));
    frame->ActivateDocument(1);
    const auto save = [&](const wxString& text) {
        SetText(text);
        Choose(CommandId::FileSave);
    };
    folder.Write("toy.agents", Agent({"two", "three", "four"}));
    // Per round, the tab first saves into the file and then has to find that its script has gone.
    // The empty text is the hard case, as it offers nothing to recognise the script by.
    for (const char* last : {"2", ""}) {
        save(last);
        EXPECT_EQ(folder.Read("toy.agents"), Agent({last, "three", "four"}));
        folder.Write("toy.agents", Agent({"three", "four"}));
        save("two");
        EXPECT_EQ(folder.Read("toy.agents"), Agent({"three", "four"}));
        EXPECT_TRUE(frame->GetActiveCaosEditor()->IsModified());
        // Puts the script back as the tab last saved it in the first round, so that the second
        // round can find it.
        folder.Write("toy.agents", Agent({"2", "three", "four"}));
    }
    frame->GetActiveCaosEditor()->SetModified(false);
}

TEST_F(FrameOpenAsScripts, AScriptIsReloadedFromItsFile) {
    const wxString path = folder.Write("toy.cob", OneScriptCob("inst"));
    Open(path);
    folder.Write("toy.cob", OneScriptCob("slow,stop"));
    Choose(CommandId::FileReload);
    EXPECT_EQ(Text(), "slow\nstop");
    // A reload can be undone, which leaves the tab with text older than the file. Saving that has
    // to ask, and No keeps the file.
    Choose(CommandId::EditUndo);
    EXPECT_EQ(Text(), "inst");
    {
        const ModalAnswers answers{wxID_NO};
        Choose(CommandId::FileSave);
    }
    EXPECT_EQ(folder.Read("toy.cob"), OneScriptCob("slow,stop"));
    // Redo brings back the text that matches the file, so the save after the next edit needs no
    // answer.
    Choose(CommandId::EditRedo);
    SetText("stop");
    Choose(CommandId::FileSave);
    EXPECT_EQ(folder.Read("toy.cob"), OneScriptCob("stop"));

    // A reload that finds no script must say which one is missing and leave the text alone.
    folder.Write("toy.cob", C1CobHeader(0, 0));
    Choose(CommandId::FileReload);
    EXPECT_EQ(ErrorOutput(), "Reload failed: script 'cob1:install:0' no longer present in '" + path + "'.");
    EXPECT_EQ(Text(), "stop");
}

TEST_F(FrameOpenAsScripts, AnExportedObjectBecomesAScript) {
    // A file that can't be read must not switch the window to C2.
    frame->OpenFile(folder.Write("bad.c2ob", "x"));
    EXPECT_TRUE(ErrorOutput().starts_with("Failed to open C2 object: ")) << ErrorOutput();
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::C3);

    // The extension is in capitals, so it has to be recognised in either case.
    frame->OpenFile(folder.Write("ball.C2OB", SimpleObject()));
    Settle();
    EXPECT_EQ(OpenTitles(), "ball.C2OB - SimpleObject 2 21 1000;");
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::C2);
    EXPECT_NE(Text().find("\nscrp 2 21 1000 1\n    inst\nendm\n"), std::string::npos) << Text();
    EXPECT_EQ(preferences.recentFiles, std::vector{folder.Path("ball.C2OB")});
    // The script was made from the object and isn't stored in it as text, so there is nothing to
    // reload.
    Choose(CommandId::FileReload);
    EXPECT_TRUE(ErrorOutput().ends_with("There's no source to reload for this tab."));
}
