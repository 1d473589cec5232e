/*
 * Runs the main window's menu commands against fake engines and compares what the engines were
 * sent with what the user sees. A test puts text into an editor or opens a document, chooses a
 * command, then looks at the recorded requests, the error and script output, the toast and the
 * status bar. Engines and prepared dialog answers are local objects, so their scope decides which
 * games run and which questions can be answered at each step. The engines keep their requests for
 * as long as they live, so later checks in a test count the earlier requests too.
 */
#include <csignal>
#include <filesystem>
#include <functional>

#include <wx/stc/stc.h>
#include <wx/toolbar.h>
#include <wx/uiaction.h>

#include "agenteditor/AgentEditorPanel.h"
#include "agenteditor/AgentMenus.h"
#include "agenteditor/AgentNodes.h"
#include "app/CommandIds.h"
#include "app/MenuCommands.h"
#include "cobeditor/CobEditorPanel.h"
#include "cobeditor/CobMenus.h"
#include "commandline/CommandLineSession.h"
#include "connection/GameConnection.h"
#include "connection/SfcProtocol.h"
#include "editor/CaosEditorPanel.h"
#include "editor/FetchedScript.h"
#include "editor/IScriptOwner.h"
#include "formats/ContainerScriptDialog.h"
#include "formats/SampleCobs.h"
#include "frame/FadingToast.h"
#include "support/FileDialogAnswer.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "support/TestFolder.h"
#include "window/CodeText.h"

namespace {

// Everything from the shortcut's command to the engine, and back to what the user sees.
class FrameInjectCommands : public MainWindowTest {
protected:
    // Reuses the script editor in front and creates ball.cos when there is none. A second call in
    // the same test therefore replaces the text of that tab, and references to the editor from the
    // first call stay useful.
    CaosEditorPanel& Write(const wxString& text) {
        CaosEditorPanel* editor = frame->GetActiveCaosEditor();
        if (!editor) editor = frame->NewCaosScript("ball.cos", true);
        SetCodeText(*editor->control, text);
        return *editor;
    }

    // The command ids run parallel to GameVersion, whose value 1 belongs to FileGameC1; the value
    // 2 gives FileGameC1 + 1. A failed ASSERT leaves just this helper, and the test that called it
    // goes on.
    void Use(GameVersion version) {
        Choose(CommandId::FileGameC1 + static_cast<int>(version) - 1);
        ASSERT_EQ(frame->GetGameVersion(), version);
    }

    // An empty string means that no toast is showing, so tests can compare the result without a
    // check of their own. A toast that is showing must have a wxStaticText child, as the result of
    // the search is dereferenced at once.
    std::string Toast() {
        const auto* toast =
            Find<FadingToast>(frame->GetChildren(), [](const auto& t) { return t.IsShown(); });
        if (!toast) return {};
        return Find<wxStaticText>(toast->GetChildren(), [](const auto&) { return true; })
            ->GetLabel()
            .utf8_string();
    }

    // Without what the program asks to get to know the engine.
    static std::vector<std::string> Scripts(const FakeEngine& engine, const char* part = "ball") {
        // A request counts when it contains the part anywhere, and the order of the engine's list
        // is kept. Tests whose scripts don't say "ball" must pass another part, such as "scrp", or
        // an empty result would prove nothing.
        std::vector<std::string> scripts;
        for (const std::string& request : engine.Requests())
            if (request.find(part) != std::string::npos) scripts.push_back(request);
        return scripts;
    }

    // The place moves the port up from the first one, so that two older games can run side by
    // side: LegacyGame(1) takes firstEnginePort and LegacyGame(2, 1) the port after it.
    static FakeEngine::Setup LegacyGame(int number, int place = 0) {
        return {.transport = FakeEngine::Transport::SfcCaos,
                .legacyGame = number,
                .port = CreatureConnection::firstEnginePort + place,
                .executableName = "creatures"};
    }

    // Opens the event script of the COB document in front.
    void OpenCobScript() {
        // Callers take the opened tab from GetActiveCaosEditor or send a command to it right away,
        // so pending events are handled before this returns.
        frame->GetActiveCobEditor()->RunCommand(CobCommand::OpenScript, NodeKey{CobNode::EventScript});
        Settle();
    }

    using Texts = std::vector<std::string>;
};

// Has one install, one event and one remove section, each with its own text after "ball". The
// default filter of Scripts finds all three, and the text tells which of them was sent.
const wxString ball = "outs \"ball\"\nscrp 2 15 1000 9\nouts \"ball kick\"\nendm\nrscr\nouts \"ball gone\"\n"
                      "scrx 2 15 1000 9\n";
const wxString eventScript = "scrp 2 15 1000 9\ninst\nendm\n";

} // namespace

TEST_F(FrameInjectCommands, CheckSyntaxListsWhatItFinds) {
    preferences.errorPopup = true;
    Choose(CommandId::ToolsCheckSyntax);
    const CaosEditorPanel& editor = Write(ball);
    Choose(CommandId::ToolsCheckSyntax);
    EXPECT_EQ(ErrorOutput(), "Checking 'ball.cos'...\nNo syntax errors found.");
    EXPECT_TRUE(editor.control->HasFocus());

    // One answer for each of the two faulty texts below. The check of the correct script above ran
    // without any, since it has no message to show even with errorPopup on.
    ModalAnswers answers{wxID_OK, wxID_OK};
    Write("inst\nscrp 2 15 1000 1\nendm\nrscr\nrscr\n");
    Choose(CommandId::ToolsCheckSyntax);
    // Kept in a variable because the next check replaces the output.
    const std::string errors = ErrorOutput();
    Write("scrp 2 15 1000 1\nendm\nrscr\nouts \"x\"\n");
    Choose(CommandId::ToolsCheckSyntax);
    EXPECT_EQ(ErrorOutput(), "Checking 'ball.cos'...\nRemove script warnings:\n"
                             "Line 3: Removal section is missing scrx 2 15 1000 1\n"
                             "No syntax errors. Found 1 remove script warning.");
    EXPECT_NE(errors.find("Syntax errors:\nLine 5: "), errors.npos) << errors;
    EXPECT_NE(errors.find("\n\nRemove script warnings:\nLine "), errors.npos) << errors;
    EXPECT_NE(errors.find("\nFound 1 syntax error and 1 remove script warning."), errors.npos) << errors;
    // The popup for the first text speaks of the syntax error alone, although the output counts
    // the warning as well.
    EXPECT_EQ(answers.messages, (std::vector<wxString>{"1 syntax error found in 'ball.cos'.",
                                                       "1 remove script warning found in 'ball.cos'."}));
}

TEST_F(FrameInjectCommands, AMissingScrxLeadsBelowTheHeaderOfTheRemoval) {
    const std::string event = "scrp 2 15 1000 1\nendm\n";
    // The second removal ends right after rscr, so there is no line below the header to go to.
    for (const char* removal : {"rscr\nouts \"x\"\n", "rscr"}) {
        wxStyledTextCtrl& control = *Write(event + removal).control;
        Choose(CommandId::ToolsCheckSyntax);
        // The caret starts at the top, so that its later position can only come from the double
        // click.
        control.GotoPos(0);
        const auto* errors = Find<OutputPanel>(
            frame->GetChildren(), [](const OutputPanel& panel) { return panel.appFrame != nullptr; });
        errors->textCtrl->SetInsertionPoint(errors->textCtrl->XYToPosition(0, 2));
        wxMouseEvent click(wxEVT_LEFT_DCLICK);
        errors->textCtrl->ProcessWindowEvent(click);
        Settle();
        // The event script has 22 characters and "rscr\n" has 5, so the caret belongs at 27. For
        // the bare "rscr", removal[4] is the terminating zero, the comparison yields 1, and the
        // caret belongs at 26, the end of the text.
        EXPECT_EQ(control.GetCurrentPos(), static_cast<int>((event + "rscr\n").size()) - (removal[4] == 0));
    }
}

TEST_F(FrameInjectCommands, ScriptsReachTheEngineThatIsLostAndComesBack) {
    Write(ball);
    // No engine is running yet, so the command has to report why it can't connect.
    Choose(CommandId::InjectInstall);
    EXPECT_EQ(ErrorOutput(), "Cannot connect to game engine.\n"
                             "Reason: Failed to connect to Creatures engine on port 20001");
    const TestFolder folder;
    folder.Write("machine.cfg", "\"Game Name\" \"Docking Station\"\n");
    // Both engines below get this same setup and folder, so the second one stands for the first
    // one come back.
    const FakeEngine::Setup game{.folder = folder.path};
    {
        // The end of this block destroys the engine, which is how the connection gets lost for the
        // commands after it.
        const FakeEngine engine(game);
        Choose(CommandId::InjectInstallAndEvent);
        // The event script goes first, without its endm, and the install section follows behind
        // "execute". The remove section is not sent.
        EXPECT_EQ(Scripts(engine), (Texts{"scrp 2 15 1000 9\nouts \"ball kick\"", "execute\nouts \"ball\""}));
        EXPECT_EQ(Toast(), "Injected 1 install script, 1 event script.");
        EXPECT_EQ(ScriptOutput(), "[ball.cos] Install: ball");
        EXPECT_EQ(Status(ConnectionField), "Connected: Docking Station");
    }
    Choose(CommandId::InjectRemove);
    EXPECT_EQ(ErrorOutput(), "[ball.cos] Remove: Communication error with game engine.\n"
                             "Reason: No running Creatures engine found (tried: Docking Station)");
    EXPECT_EQ(Status(ConnectionField), "Disconnected");
    // Cleared so that the text checked below can't be left over from the failed removal.
    frame->ClearErrorOutput();
    Choose(CommandId::ScriptoriumRefresh);
    EXPECT_EQ(Status(ConnectionField), "Disconnected");
    EXPECT_TRUE(ErrorOutput().starts_with("Cannot connect to game engine.\nReason: ")) << ErrorOutput();

    const FakeEngine engine(game);
    // Nothing reconnects by hand here: the command itself has to find the engine again and then
    // send the script.
    Choose(CommandId::InjectRemove);
    EXPECT_EQ(Scripts(engine), Texts{"execute\n\nouts \"ball gone\"\nscrx 2 15 1000 9"});
    EXPECT_EQ(Status(ConnectionField), "Connected: Docking Station");
}

TEST_F(FrameInjectCommands, WhatCannotBeInjectedAsAWholeIsNotSent) {
    const FakeEngine engine;
    // These texts hold no code at all, the same event script twice, and a character that can't be
    // injected. In the second one the first event script is complete by itself, yet it must not go
    // out alone.
    const std::pair<wxString, const char*> cases[] = {
        {"* ball\n", "[ball.cos]: No script sections found."},
        {"scrp 2 15 1000 9\nouts \"ball\"\nendm\nscrp 2 15 1000 9\nendm\n",
         "[ball.cos]: Event script 2 15 1000 9 appears more than once in this file. Nothing was injected."},
        {wxString::FromUTF8("outs \"ball☺\"\n"), "[ball.cos]: Not injected. "},
    };
    for (const auto& [text, message] : cases) {
        Write(text);
        Choose(CommandId::InjectInstallAndEvent);
        EXPECT_TRUE(ErrorOutput().starts_with(message)) << ErrorOutput();
    }
    Write("ball\n");
    Choose(CommandId::InjectInstallAndEvent);
    EXPECT_NE(ErrorOutput().find("Found 1 syntax error."), std::string::npos) << ErrorOutput();
    // One check is enough for all four texts, because each contains "ball" and would show up here
    // if any part of it had been sent.
    EXPECT_EQ(Scripts(engine), Texts());
}

TEST_F(FrameInjectCommands, TheOldestGameInstallsEventScriptsToo) {
    FakeEngine engine(LegacyGame(1));
    engine.AnswerStarting("inst", {"42"});
    Use(GameVersion::C1);
    Write("* ball\ninst\nsetv var0 1 * one\nendm\n");
    Choose(CommandId::InjectScript);
    // Comments are dropped, the lines are joined with commas and the closing endm is left out, so
    // four lines become one short request.
    EXPECT_EQ(Scripts(engine, "inst"), Texts{"inst,setv var0 1"});
    EXPECT_EQ(ScriptOutput(), "[ball.cos]: 42");
    EXPECT_EQ(Toast(), "Script injected.");

    // The second value turns the answer into a failure, which has to appear in the error output
    // instead of the script output.
    engine.AnswerStarting("inst", {"bad", 1});
    Choose(CommandId::InjectScript);
    EXPECT_EQ(ErrorOutput(), "[ball.cos]: Error -1: bad");
    Write("* ball\n");
    Choose(CommandId::InjectScript);
    EXPECT_EQ(ErrorOutput(), "[ball.cos]: No script sections found.");

    Write("rscr\nscrx 2 15 1 9\n");
    Choose(CommandId::InjectScript);
    EXPECT_EQ(Scripts(engine, "scrx"), Texts{"scrx 2 15 1 9"}) << "there is no other way to run it";
    EXPECT_EQ(Toast(), "Injected 1 remove script.");

    ModalAnswers answers{wxID_NO};
    // The engine says that event 9 of this classifier exists, so the question comes for the first
    // script alone. It is answered with No, while event 2 is new and goes out without a question.
    engine.Answer("dde: gids spcs 2 15 1", "9");
    Write("scrp 2 15 1 9\ninst\nendm\nscrp 2 15 1 2\ninst\nendm\n");
    Choose(CommandId::InjectScript);
    // In an event script for this game a space follows the header and endm stays, unlike in the
    // install script above.
    EXPECT_EQ(Scripts(engine, "scrp"), Texts{"scrp 2 15 1 2 inst,endm"});
    EXPECT_EQ(answers.messages.front(), "A script for classifier 2 15 1 9 already exists in the scriptorium. "
                                        "Do you want to replace it?");
}

TEST_F(FrameInjectCommands, AQuestionForAScriptRemovesNone) {
    const std::string query = "dde: scrp 2 21 10 1";
    // The query stands alone, between install commands and inside an event script. Each time it
    // must reach the engine as it was written, and its scrp must not be read as the header of a
    // new script.
    const std::pair<std::string, std::string> cases[] = {
        {query, query},
        {"inst\n" + query + "\ninst", "inst," + query + ",inst"},
        {"scrp 2 21 10 2\n" + query + "\nendm", "scrp 2 21 10 2 " + query + ",endm"},
    };
    for (const int game : {1, 2}) {
        const FakeEngine engine(LegacyGame(game));
        Use(static_cast<GameVersion>(game));
        for (const auto& [text, sent] : cases) {
            Write(text);
            Choose(game == 1 ? CommandId::InjectScript : CommandId::InjectInstallAndEvent);
            // The engine still lists the requests of the earlier rounds, so the last match is the
            // one from this round.
            EXPECT_EQ(Scripts(engine, "scrp").back(), sent) << ErrorOutput();
        }
        // The query merely asks for script 2 21 10 1, so no request may remove that script.
        EXPECT_EQ(Scripts(engine, "scrx 2 21 10 1"), Texts());
    }
}

TEST_F(FrameInjectCommands, KeysPressedWhileTheGameWorksRunNothingTwice) {
    FakeEngine engine;
    // The delay keeps the first run unfinished while the other key presses arrive.
    engine.AnswerStarting("outs \"ball\"", {.text = "ball", .delayMs = 400});
    Write("outs \"ball\"\n").control->SetFocus();
    // Connecting beforehand keeps the search for an engine out of the time in which the keys are
    // pressed.
    ASSERT_TRUE(frame->EnsureConnected());
    Settle();
    // The key is read from the shortcut table, so the test still presses the right one when the
    // shortcut changes.
    wxAcceleratorEntry key;
    ASSERT_TRUE(key.FromString(ShortcutForCommand(CommandId::InjectInstall)));
    wxUIActionSimulator user;
    for (int press = 0; press < 3; ++press)
        user.Char(key.GetKeyCode(), key.GetFlags());
    EXPECT_TRUE(WaitUntil([&] { return ScriptOutput() != "(hidden)"; }));
    // Longer than the engine's delay of 400 ms, so a second run that had merely been queued would
    // have reached the engine by now.
    Wait(500);
    EXPECT_EQ(Scripts(engine).size(), 1u);
    user.Char(key.GetKeyCode(), key.GetFlags());
    EXPECT_TRUE(WaitUntil([&] { return Scripts(engine).size() == 2; })) << "later it runs again";
}

TEST_F(FrameInjectCommands, AnotherEngineGetsNothingAfterASwitch) {
    const FakeEngine dockingStation;
    ASSERT_TRUE(frame->EnsureConnected());
    Write("rscr\nscrx 2 15 1000 9\n");
    // The window is still connected to Docking Station, but the script is now meant for Creatures
    // 2, which isn't running. This has to lead to a question and not to a silent injection.
    Use(GameVersion::C2);
    {
        ModalAnswers answers{wxID_NO};
        Choose(CommandId::InjectRemove);
        EXPECT_EQ(answers.messages[0],
                  "ball.cos is for Creatures 2, which is not running. Do you want to inject "
                  "it into Docking Station?");
        EXPECT_EQ(Toast(), "Nothing was injected.");
    }
    // Started after the refusal. With the right game running, the same command needs no answer,
    // and none is prepared here.
    const FakeEngine creatures(LegacyGame(2));
    Choose(CommandId::InjectRemove);
    EXPECT_EQ(Scripts(dockingStation, "scrx"), Texts());
    EXPECT_EQ(Scripts(creatures, "scrx"), Texts{"scrx 2 15 1000 9"});
}

TEST_F(FrameInjectCommands, AScriptGoesToTheGameOfItsDocument) {
    const TestFolder folder;
    const FakeEngine oldest(LegacyGame(1)), newer(LegacyGame(2, 1));
    const wxString path = folder.Write("new.cob", "cob2" + CobAgentBlock("Pump"));
    // Opening a Creatures 1 COB turns the window to that game, and closing it brings the earlier
    // tab back to the front. The command must then turn the window to Creatures 2 again before it
    // sends the script.
    const auto injectFromOtherGame = [&] {
        const int tab = frame->GetActiveDocumentIndex();
        frame->OpenFile(folder.Write("old.cob", C1Cob()));
        ASSERT_EQ(frame->GetGameVersion(), GameVersion::C1);
        frame->CloseDocument(frame->GetDocument(frame->GetActiveDocumentIndex()));
        frame->ActivateDocument(tab);
        Choose(CommandId::InjectEvent);
        EXPECT_EQ(frame->GetGameVersion(), GameVersion::C2);
    };
    frame->OpenFile(path);
    OpenCobScript();
    injectFromOtherGame();
    EXPECT_EQ(Scripts(newer, "scrp 2 1 2 3").size(), 1u) << ErrorOutput();

    wxTEST_DIALOG(Choose(CommandId::FileOpenAsScripts), FileDialogAnswer(path),
                  wxExpectDismissableModal<ContainerScriptDialog>(wxID_OK));
    // Event 4 instead of 3 keeps this request apart from the one that the same engine received
    // from the COB's own tab.
    SetCodeText(*frame->GetActiveCaosEditor()->control, "scrp 2 1 2 4\ninst\nendm");
    injectFromOtherGame();
    EXPECT_EQ(Scripts(newer, "scrp 2 1 2 4").size(), 1u) << ErrorOutput();
    EXPECT_EQ(Scripts(oldest, "scrp"), Texts());
}

TEST_F(FrameInjectCommands, AScriptWithMistakesEndsNoConnectionToAnotherGame) {
    const FakeEngine dockingStation, oldest(LegacyGame(1));
    frame->ChooseGame(GameVersion::C1);
    Write("doif");
    frame->SetGameVersion(GameVersion::C3); // as a document does
    ASSERT_TRUE(frame->EnsureConnected());
    Choose(CommandId::InjectScript);
    EXPECT_NE(ErrorOutput().find("syntax error"), std::string::npos) << ErrorOutput();
    // The syntax error must stop the command before it turns the window to another game, as that
    // would end the connection made above.
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::C3);
    EXPECT_TRUE(frame->GetGameConnection().IsOpen());
}

// Nothing in the file tells for which of the two games it is.
TEST_F(FrameInjectCommands, ARemoverGoesToTheOlderGameThatTheUserChooses) {
    const TestFolder folder;
    const FakeEngine creatures(LegacyGame(2));
    const wxString path = folder.Write("pump.rcb", C1Cob());
    frame->OpenFile(path);
    ASSERT_EQ(frame->GetGameVersion(), GameVersion::C1);
    Use(GameVersion::C2);
    OpenCobScript();
    Choose(CommandId::InjectEvent);
    EXPECT_EQ(Scripts(creatures, "scrp").size(), 1u) << ErrorOutput();

    wxTEST_DIALOG(Choose(CommandId::FileOpenAsScripts), FileDialogAnswer(path),
                  wxExpectDismissableModal<ContainerScriptDialog>(wxID_OK));
    CaosEditorPanel* script = frame->GetActiveCaosEditor();
    // The choice made for the COB's tab doesn't carry over: the same file opened as scripts starts
    // as Creatures 1 again.
    EXPECT_EQ(script->GetGameVersion(), GameVersion::C1);
    Use(GameVersion::C2);
    EXPECT_EQ(script->GetGameVersion(), GameVersion::C2);
    // The script follows the user's choice between the two older games but not to Creatures 3, so
    // it keeps C2.
    Use(GameVersion::C3);
    EXPECT_EQ(script->GetGameVersion(), GameVersion::C2);

    frame->OpenFile(folder.Write("other.rcb", C1Cob()));
    ASSERT_EQ(frame->GetGameVersion(), GameVersion::C1);
    OpenCobScript();
    ModalAnswers answers{wxID_YES}; // only the other one runs
    Choose(CommandId::InjectEvent);
    EXPECT_EQ(frame->GetGameInFront().version, GameVersion::C2);
    // The count includes the script injected from pump.rcb above, so 2 means that one more has
    // arrived.
    EXPECT_EQ(Scripts(creatures, "scrp").size(), 2u) << ErrorOutput();
}

TEST_F(FrameInjectCommands, AWindowNeverNamesOneGameAndReachesAnother) {
    const FakeEngine village({.gameName = "Creatures Village"});
    Use(GameVersion::CV);
    ASSERT_TRUE(frame->EnsureConnected());
    // Started once the connection to the first game stands, so EnsureConnected can't have picked
    // this one.
    const FakeEngine seaMonkeys({.gameName = "Sea-Monkeys"});
    frame->SetGameVersion(GameVersion::SM); // as a document does
    Write(ball);
    Choose(CommandId::InjectInstall);
    EXPECT_EQ(Scripts(village), Texts());
    EXPECT_EQ(Scripts(seaMonkeys), Texts{"execute\nouts \"ball\""}) << ErrorOutput();
}

TEST_F(FrameInjectCommands, AnAnswerForOneCopyReachesNoOther) {
    FakeEngine creatures({.gameName = "Creatures 3"});
    // Makes event 9 exist already, so the injection stops at a question and leaves time for the
    // switch.
    creatures.Answer("gids spcs 2 15 1000", "9");
    ASSERT_TRUE(frame->EnsureConnected());
    const FakeEngine station;
    // Has the same GameVersion as the running game, so comparing versions isn't enough to notice
    // the switch.
    const EngineRecord other{GameVersion::C3, "Docking Station", station.Folder().string()};
    Write(ball);
    ModalAnswers answers{wxID_YES};
    // Turns the connection to the other copy while the question is open. The Yes was given for the
    // first copy, so it must not let the script replace anything in the second.
    answers.meanwhile = [&] { frame->GetGameConnection().ConfigureForGame(other); };
    Choose(CommandId::InjectEvent);
    EXPECT_EQ(Scripts(station, "scrp"), Texts());
    EXPECT_NE(ErrorOutput().find("The program has turned to another game."), std::string::npos)
        << ErrorOutput();
}

// The message about them stands while a file opens, or while the script goes.
TEST_F(FrameInjectCommands, AScriptWithWarningsStaysTheOneThatIsInjected) {
    const TestFolder folder;
    const FakeEngine engine;
    preferences.errorPopup = true;
    // The removal lacks its scrx, so each injection first shows a warning. It doesn't prevent the
    // injection, but it leaves a moment in which other tabs can open or close.
    CaosEditorPanel& editor = Write("outs \"ball\"\nscrp 2 15 1000 1\nendm\nrscr\nouts \"x\"\n");
    ModalAnswers answers{wxID_OK, wxID_OK, wxID_OK};
    Choose(CommandId::InjectInstall);
    EXPECT_NE(ErrorOutput().find("Removal section is missing scrx 2 15 1000 1"), std::string::npos)
        << ErrorOutput();

    answers.meanwhile = [&] { frame->OpenFile(folder.Write("old.cob", C1Cob())); };
    Choose(CommandId::InjectInstall);
    // The second request shows that the command kept its script, although the COB had come to the
    // front in the meantime.
    EXPECT_EQ(Scripts(engine).size(), 2u) << ErrorOutput();

    frame->ActivateCaosChild(&editor);
    // An unmodified tab can be closed without a question about saving, for which no answer is
    // prepared.
    editor.SetModified(false);
    // Now the script's own tab goes away during the message. The reference to the editor must not
    // be used after this, and the command has to give up instead of taking another tab.
    answers.meanwhile = [&] {
        frame->CloseCaosEditor(&editor);
        Settle();
    };
    Choose(CommandId::InjectInstall);
    EXPECT_EQ(Scripts(engine).size(), 2u);
    EXPECT_EQ(Toast(), "Nothing was injected.");
}

TEST_F(FrameInjectCommands, TheRemoveScriptOfADocumentNeedsNoHeader) {
    // Calls each tab a remove script, whatever its text says. Without such an owner, text that has
    // no rscr line counts as an install script.
    struct Owner : IScriptOwner {
        bool StoreTab(CaosEditorPanel&, const wxString&, wxString&) override { return true; }
        void TabModified(CaosEditorPanel&, bool) override {}
        void TabClosed(CaosEditorPanel&) override {}
        wxString OwnerPath() const override { return {}; }
        bool IsRemoveScript(const CaosEditorPanel&) const override { return true; }
    } owner;
    const FakeEngine engine;
    CaosEditorPanel* tab = frame->OpenCobScriptEditor(owner, "ball", "outs \"ball gone\"\n");
    Choose(CommandId::InjectInstall);
    EXPECT_EQ(Scripts(engine), Texts());
    Choose(CommandId::InjectRemove);
    EXPECT_EQ(Scripts(engine), Texts{"execute\n\nouts \"ball gone\""}) << ErrorOutput();
    // The owner is a local object and the window outlives it, so the tab has to be closed while
    // the owner still exists.
    tab->SetModified(false);
    frame->CloseCaosEditor(tab);
}

TEST_F(FrameInjectCommands, ARemovalScriptComesIntoViewAsOneStepOfTheUndoHistory) {
    CaosEditorPanel& editor = Write("scrp 2 15 1000 9\nendm\n");
    // From the top of the text, the caret gets to the rscr line only if the command moves it
    // there.
    editor.control->GotoPos(0);
    Choose(CommandId::ToolsGenerateRemoval);
    EXPECT_EQ(editor.control->GetLine(editor.control->GetCurrentLine()), "rscr\n");
    EXPECT_TRUE(GetCodeText(*editor.control).EndsWith("\nnext\nscrx 2 15 1000 9\n"));
    editor.control->Undo();
    EXPECT_EQ(GetCodeText(*editor.control), "scrp 2 15 1000 9\nendm\n");

    ModalAnswers answers{wxID_OK};
    // There is no event script to remove, so the command shows a message and leaves the text
    // alone. Write has reused the same tab, which is why editor still refers to it.
    Write("inst\n");
    Choose(CommandId::ToolsGenerateRemoval);
    EXPECT_EQ(GetCodeText(*editor.control), "inst\n");
}

TEST_F(FrameInjectCommands, TheRemovalOfAnAgentGoesIntoItsRemoveScript) {
    AgentEditorPanel& agent = *frame->NewAgentEditor("");
    agent.GetDocument().agents[0].scripts = {"inst", "scrp 2 15 1000 9\nendm"};
    const auto open = [&](const NodeKey& key) {
        agent.RunCommand(AgentCommand::OpenScript, key);
        Settle();
        return frame->GetActiveCaosEditor();
    };
    CaosEditorPanel* install = open({AgentNode::InstallScript, 0, 0});
    // The document still holds "inst" for this script. The removal has to be made from the tab's
    // text, or the lines for 2 7 1000 would be missing.
    install->control->SetText("scrp 2 7 1000 1\nendm\n"); // not saved yet
    Choose(CommandId::ToolsGenerateRemoval);
    CaosEditorPanel* removal = frame->GetActiveCaosEditor();
    ASSERT_NE(removal, install);
    // Covers the unsaved script in the tab and the second script in the document. The agents of
    // both are removed first, and the scrx lines follow together.
    const wxString code = "enum 2 7 1000\n    kill targ\nnext\nenum 2 15 1000\n    kill targ\nnext\n"
                          "scrx 2 7 1000 1\nscrx 2 15 1000 9\n";
    EXPECT_EQ(removal->GetCaption(), "New Agent - Remove Script");
    EXPECT_EQ(GetCodeText(*removal->control), code);
    EXPECT_EQ(GetCodeText(*install->control), "scrp 2 7 1000 1\nendm\n");

    EXPECT_EQ(agent.GetDocument().agents[0].removeScript, "") << "until the tab is saved";

    removal->control->SetText("by hand");
    Choose(CommandId::ToolsGenerateRemoval);
    EXPECT_EQ(GetCodeText(*removal->control), code);
    // A single step brings the handwritten text back, so the generated code must replace it as one
    // action.
    removal->control->Undo();
    EXPECT_EQ(GetCodeText(*removal->control), "by hand");
    // Clears every mark of a change, so that nothing is left to ask about saving when the window
    // closes.
    agent.GetDocument().modified = false;
    for (CaosEditorPanel* tab : {install, removal})
        tab->SetModified(false);
}

TEST_F(FrameInjectCommands, AnAgentGoesToTheGameThatItsTypeNames) {
    const FakeEngine station, village({.gameName = "Creatures Village"}),
        creatures({.gameName = "Creatures 3"});
    frame->ChooseGame(GameVersion::CV);
    ASSERT_TRUE(frame->EnsureConnected());
    AgentEditorPanel& agent = *frame->NewAgentEditor("");
    // Refers to the block inside the document, so a new type set below applies to the next
    // injection without reopening the script.
    AgentBlock& block = agent.GetDocument().agents[0];
    block.type = AgentType::DSAG;
    block.scripts = {"outs \"ball\"\n"};
    agent.RunCommand(AgentCommand::OpenScript, NodeKey{AgentNode::InstallScript, 0, 0});
    Settle();
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::CV) << "a look at an agent ends no connection";
    // Gives the number of scripts received so far by Docking Station, Creatures Village and
    // Creatures 3, in this order. "1 0 1" after "1 0 0" means that the last one went to Creatures
    // 3.
    const auto inject = [&] {
        Choose(CommandId::InjectInstall);
        return wxString::Format("%zu %zu %zu", Scripts(station).size(), Scripts(village).size(),
                                Scripts(creatures).size());
    };
    EXPECT_EQ(inject(), "1 0 0");
    EXPECT_EQ(Toast(), "Docking Station: Injected 1 install script.");
    block.type = AgentType::AGNT;
    EXPECT_EQ(inject(), "1 0 1");
    block.type = AgentType::CVAG;
    EXPECT_EQ(inject(), "1 1 1");
    // The type is still CVAG, but a choice by the user outweighs it until the type changes again.
    Use(GameVersion::C3);
    EXPECT_EQ(inject(), "1 1 2") << "the user has chosen it, and used this one last";
    block.type = AgentType::DSAG;
    EXPECT_EQ(inject(), "2 1 2");

    Choose(CommandId::FileNewAgent);
    EXPECT_EQ(frame->GetActiveAgentEditor()->GetDocument().agents[0].type, AgentType::DSAG);
    EXPECT_EQ(frame->GetGameVersion(), GameVersion::C3);
}

TEST_F(FrameInjectCommands, AnOpenScriptIsReadByTheWordsOfItsAgentsNewType) {
    AgentEditorPanel& agent = *frame->NewAgentEditor("");
    agent.GetDocument().agents[0].scripts = {"inst\n"};
    agent.RunCommand(AgentCommand::OpenScript, NodeKey{AgentNode::InstallScript, 0, 0});
    Settle();
    CaosEditorPanel* script = frame->GetActiveCaosEditor();
    // The type changes while the script's tab is in the background, so coming back to the tab has
    // to be the moment when its syntax is chosen anew.
    frame->ActivateDocument(0);
    agent.GetDocument().agents[0].type = AgentType::CVAG;
    frame->ActivateCaosChild(script);
    Settle();
    EXPECT_EQ(script->lexer.syntax, &frame->GetSyntax(GameVersion::CV));
}

TEST_F(FrameInjectCommands, WhileSeveralGamesRunTheQuestionNamesTheOneThatIsMeant) {
    const std::string question = "A script for classifier 2 15 1000 9 already exists in the scriptorium";
    FakeEngine station;
    station.Answer("gids spcs 2 15 1000", "9");
    Write(eventScript);
    // Every injection is refused, so event 9 stays in place and the same question comes all three
    // times.
    ModalAnswers answers{wxID_NO, wxID_NO, wxID_NO};
    Choose(CommandId::InjectEvent);
    EXPECT_EQ(answers.messages.at(0), question + ". Do you want to replace it?");
    const FakeEngine::Setup village{.gameName = "Creatures Village"};
    const FakeEngine::Setup norns{.transport = FakeEngine::Transport::SfcCaos,
                                  .legacyGame = 1,
                                  .port = CreatureConnection::firstEnginePort};
    for (const FakeEngine::Setup& other : {village, norns}) {
        // Lives for one round, so exactly one other game runs beside Docking Station. An older
        // game, reached in another way, must count as well.
        const FakeEngine beside(other);
        Choose(CommandId::InjectEvent);
        EXPECT_EQ(answers.messages.back(), question + " of Docking Station. Do you want to replace it?");
    }
}

TEST_F(FrameInjectCommands, ARemovalWithoutAPlaceChangesNothing) {
    const TestFolder folder;
    const wxString path = folder.Write("old.cob", C1Cob());
    frame->OpenFile(path);
    OpenCobScript();
    const wxString text = GetCodeText(*frame->GetActiveCaosEditor()->control);
    {
        ModalAnswers answers{wxID_OK};
        Choose(CommandId::ToolsGenerateRemoval);
        EXPECT_TRUE(answers.messages.at(0).StartsWith(
            "A Creatures 1 COB can't hold a remove script. Nothing was changed."));
        EXPECT_EQ(GetCodeText(*frame->GetActiveCaosEditor()->control), text);
    }
    CaosEditorPanel& single = Write(text);
    // Marks the tab as holding one script out of an agent file, where a removal for the whole file
    // has no place.
    single.SetOrigin(ScriptOrigin::InContainer(folder.Path("ball.agent"), "pray:DSAG:Ball:script:1", text));
    ModalAnswers answers{wxID_OK};
    Choose(CommandId::ToolsGenerateRemoval);
    EXPECT_TRUE(answers.messages.at(0).StartsWith("This tab holds a single script of 'ball.agent'."));
    EXPECT_EQ(GetCodeText(*single.control), text);
}

TEST_F(FrameInjectCommands, AFileThatOthersHaveChangedAsksBeforeItsOldTextGoesOut) {
    const TestFolder folder;
    const auto write = [&](const char* text) {
        return folder.Write("ball.cos", "scrp 2 15 1000 9\nouts \"ball " + std::string(text) + "\"\nendm\n");
    };
    const FakeEngine engine;
    frame->OpenFile(write("old"));
    frame->GetActiveCaosEditor()->control->SetFocus(); // where no question comes by itself
    // Changes the file behind the open tab, so that the next injection has to ask whether to
    // reload it.
    write("newer");
    {
        const ModalAnswers answers{wxID_YES};
        Choose(CommandId::InjectEvent);
    }
    write("newest");
    {
        // With No the tab keeps the text of the last reload, so "ball newer" goes out although the
        // file says "newest".
        const ModalAnswers answers{wxID_NO};
        Choose(CommandId::InjectEvent);
    }
    Choose(CommandId::InjectEvent); // the answer holds
    const std::string newer = "scrp 2 15 1000 9\nouts \"ball newer\"";
    EXPECT_EQ(Scripts(engine), (Texts{newer, newer, newer})) << ErrorOutput();

    write("last");
    ModalAnswers answers{wxID_YES};
    // The file vanishes while the question is open, so the Yes can't be carried out. Sending the
    // old text instead would go against the answer.
    answers.meanwhile = [&] { std::filesystem::remove(folder.path / "ball.cos"); };
    Choose(CommandId::InjectEvent);
    EXPECT_EQ(Scripts(engine).size(), 3u) << "there is no new text to send";
    EXPECT_EQ(Toast(), "Nothing was injected.");
    frame->GetActiveCaosEditor()->SetModified(false);
}

TEST_F(FrameInjectCommands, NoOtherScriptTakesThePlaceOfOneThatAReloadHasClosed) {
    const TestFolder folder;
    const FakeEngine engine(LegacyGame(2));
    // This tab stays open behind the COB and also has an event script, so it would be sent if the
    // command took whichever script is left in front.
    Write(ball);
    frame->OpenFile(folder.Write("new.cob", "cob2" + CobAgentBlock("Pump")));
    OpenCobScript();
    // The Yes below reloads the changed COB, which closes the very script tab that was to be
    // injected.
    folder.Write("new.cob", "cob2" + CobAgentBlock("Pump", "inst"));
    ModalAnswers answers{wxID_YES};
    Choose(CommandId::InjectInstallAndEvent);
    EXPECT_TRUE(answers.messages.at(0).Contains("Reloading will also close 1 related editor tab."));
    EXPECT_EQ(Scripts(engine, "scrp"), Texts());
    EXPECT_EQ(Toast(), "Nothing was injected.");
}

TEST_F(FrameInjectCommands, TheKeysAreThoseOfTheGameOfTheScriptInFront) {
    const TestFolder folder;
    const FakeEngine oldest(LegacyGame(1)), newer(LegacyGame(2, 1));
    frame->OpenFile(folder.Write("old.cob", C1Cob()));
    OpenCobScript();
    const int oldTab = frame->GetActiveDocumentIndex();
    frame->OpenFile(folder.Write("new.cob", "cob2" + CobAgentBlock("Pump")));
    ASSERT_EQ(frame->GetGameVersion(), GameVersion::C2);
    OpenCobScript();
    const int newTab = frame->GetActiveDocumentIndex();

    // Presses a real key, since the same key can mean different commands. Events are handled
    // first, so that the shortcuts of the tab now in front are in force.
    const auto press = [&](int tab, int key) {
        frame->ActivateDocument(tab);
        frame->GetActiveCaosEditor()->control->SetFocus();
        Settle();
        wxUIActionSimulator().Char(key);
    };
    press(oldTab, WXK_F9);
    EXPECT_TRUE(WaitUntil([&] { return Scripts(oldest, "scrp 2 1 2 3").size() == 1; })) << ErrorOutput();
    EXPECT_TRUE(frame->GetToolBar()->FindById(CommandId::InjectScript));
    Settle();
    press(newTab, WXK_F10);
    EXPECT_TRUE(WaitUntil([&] { return Scripts(newer, "scrp 2 1 2 3").size() == 1; })) << ErrorOutput();
    EXPECT_TRUE(frame->GetToolBar()->FindById(CommandId::InjectEvent));
}

TEST_F(FrameInjectCommands, TheScriptoriumFollowsScriptsThatRemoveOthers) {
    const FakeEngine engine;
    ASSERT_TRUE(frame->EnsureConnected());
    frame->ShowScriptorium();
    Settle();
    // Counts the requests that begin a new listing of the scriptorium. Comparing the count before
    // and after an injection shows whether the view was read again.
    const auto listings = [&] { return Scripts(engine, "gids root").size(); };
    // The first text has scrx in a comment, where it removes nothing and must not cause a new
    // listing. The second really runs it, from an install script.
    for (const auto& [text, changes] : {std::pair("inst\n* scrx\n", false), {"scrx 2 15 1000 9\n", true}}) {
        const std::size_t before = listings();
        Write(text);
        Choose(CommandId::InjectInstall);
        EXPECT_EQ(listings() > before, changes) << text;
    }
}

TEST_F(FrameInjectCommands, CancelEndsTheQuestionsOfSeveralScripts) {
    FakeEngine engine;
    engine.Answer("gids spcs 2 15 1000", "1 2 3");
    Write("scrp 2 15 1000 1\ninst\nendm\nscrp 2 15 1000 2\ninst\nendm\nscrp 2 15 1000 3\ninst\nendm\ninst\n");
    // All three events exist, so each would bring a question. Yes lets the first one go, and
    // Cancel at the second ends the command, so the third is not asked about and the install
    // script is not sent.
    ModalAnswers answers{wxID_YES, wxID_CANCEL};
    Choose(CommandId::InjectInstallAndEvent);
    EXPECT_EQ(Scripts(engine, "scrp"), Texts{"scrp 2 15 1000 1\ninst"});
    EXPECT_EQ(Toast(), "Injected 1 event script.");

    Write("bad\n");
    Choose(CommandId::InjectInstall);
    EXPECT_EQ(Toast(), "") << "it would tell of the failure that all is well";
}

TEST_F(FrameInjectCommands, AFetchedScriptThatWasSavedToAFileKeepsItsGame) {
    const TestFolder folder;
    const FakeEngine dockingStation;
    frame->SetGameVersion(GameVersion::CV);
    CaosEditorPanel* editor = OpenFetchedScript(*frame, {2, 15, 1000, 9}, "inst", true);
    wxString error;
    ASSERT_TRUE(editor->SaveToFile(folder.Path("ball.cos"), error)) << error;
    // Saving to a file must not cut the script off from the history that began when it was
    // fetched, which is found by game and classifier.
    EXPECT_TRUE(editor->versions.GetStart({GameVersion::CV, {2, 15, 1000, 9}}));
    EXPECT_EQ(editor->GetGameVersion(), GameVersion::CV);
    // Creatures Village isn't running. The user's choice has to turn the saved script to Creatures
    // 3, so that it reaches Docking Station without a question.
    Use(GameVersion::C3);
    Choose(CommandId::InjectEvent);
    EXPECT_EQ(Scripts(dockingStation, "scrp").size(), 1u) << ErrorOutput();
}
