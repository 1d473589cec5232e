/*
 * Drives a whole main window through the commands around the Scriptorium tree: showing the scripts
 * of a game, a folder or a single file, fetching one into an editor tab, going to one by its
 * numbers, and saving or reloading it. A FakeEngine plays the game with canned answers, some of
 * them delayed, and helper objects answer the dialogs while they are in scope. A fetch ends later
 * in the event loop, so a test starts an action and then waits for its visible effect, such as the
 * number of editors, the root label, the status field or the error output. Answers have to be set
 * before the action that asks for them.
 */
#include "frame/ScriptoriumCommands.h"

#include "app/CommandIds.h"
#include "connection/ScriptQueries.h"
#include "panes/ScriptoriumPanel.h"
#include "search/FindClassifierByNameDialog.h"
#include "search/GoToClassifierDialog.h"
#include "support/DialogUser.h"
#include "support/FileDialogAnswer.h"
#include "support/InstalledScripts.h"
#include "support/MainWindowTest.h"
#include "support/ModalAnswers.h"
#include "support/TestFolder.h"

namespace {

// One complete script with the numbers 2 15 1000 9, which the tests use to address it. It has no
// newline at the end, which matters where the text of a file and of an editor are compared.
constexpr char script[] = "scrp 2 15 1000 9\nstop\nendm";

// Notes what the dialog asks for.
class FileDialogCancel : public wxExpectModalBase<wxFileDialog, FileDialogCancel> {
public:
    // The dialog helper is passed as a temporary and OnInvoked is const, so the result goes out
    // through a reference. The caller's string has to outlive the statement that shows the dialog.
    explicit FileDialogCancel(wxString& title) : title(title) {}

protected:
    // Runs instead of showing the dialog; the command then sees a dialog that the user has
    // cancelled.
    int OnInvoked(wxFileDialog* dialog) const override {
        title = dialog->GetMessage();
        return wxID_CANCEL;
    }

private:
    wxString& title;
};

class FrameScriptorium : public MainWindowTest {
protected:
    ScriptoriumPanel& Panel() { return *frame->GetScriptoriumPanel(); }
    std::string Root() { return Panel().tree->GetItemText(Panel().tree->GetRootItem()).utf8_string(); }
    // Waits for the label. On a timeout the comma expression records a failure with the label that
    // is really shown and yields false, so a caller may ignore the result and the test still
    // fails.
    bool RootBecomes(const std::string& text) {
        return WaitUntil([&] { return Root() == text; }) || (ADD_FAILURE() << Root(), false);
    }
    // Selects a script, fetches it and returns the editor that opened. The count is read before
    // the fetch, as a tab that opened at once would otherwise be missed. It suits only scripts
    // without a tab: one that is already open would not raise the count, and the wait would run
    // out.
    CaosEditorPanel* Fetch(const ScriptTuple& wanted) {
        Panel().SelectScript(wanted.family, wanted.genus, wanted.species, wanted.event);
        const int before = frame->GetCaosEditorCount();
        Panel().FetchSelectedScript();
        EXPECT_TRUE(WaitUntil([&] { return frame->GetCaosEditorCount() > before; }));
        return frame->GetActiveCaosEditor();
    }

    TestFolder folder;
};

} // namespace

// A source chosen by hand outlasts connecting. With a folder loaded, EnsureConnected succeeds, yet
// the tree and the status field stay with the folder until the user picks the engine as the
// source.
TEST_F(FrameScriptorium, AFolderStaysWhileTheGameConnects) {
    folder.Write("a.cos", script);
    Panel().LoadBootstrap(folder.Path("."));
    const std::string shown = Root();
    // The source is 2 for a folder and 0, as seen below, for the game.
    EXPECT_EQ(frame->GetScriptoriumSource(), 2);

    FakeEngine engine;
    EXPECT_TRUE(frame->EnsureConnected());
    EXPECT_EQ(Root(), shown);
    EXPECT_EQ(Status(ConnectionField), "Bootstrap Mode") << "nothing can be injected";

    Choose(CommandId::ScriptoriumSourceEngine);
    EXPECT_EQ(Status(ConnectionField), "Connected: Docking Station");
    EXPECT_EQ(frame->GetScriptoriumSource(), 0);
    RootBecomes("Scriptorium (empty)");
    frame->SetGameVersion(GameVersion::CV);
    EXPECT_EQ(frame->GetScriptoriumSource(), 0);
}

// Once a file is loaded, fetching, formatting and reloading take their text from it, although a
// game is connected.
TEST_F(FrameScriptorium, WorksWithoutAGameFromAFile) {
    FakeEngine engine;
    ASSERT_TRUE(frame->EnsureConnected());
    Panel().LoadOfflineFile(folder.Write("all.txt", script));
    EXPECT_EQ(Root(), "Scriptorium (offline: all.txt)");

    CaosEditorPanel* editor = Fetch({2, 15, 1000, 9});
    EXPECT_EQ(editor->GetCaption(), "2 15 1000 9 [Timer]");
    folder.Write("all.txt", "scrp 2 15 1000 9\nslow\nendm");
    frame->RefreshConnection(); // reads the file again
    // The callback puts the formatted text into the open editor. That is why "slow", which has no
    // indentation in the file, is expected with four spaces before it.
    frame->GetScriptoriumPanel()->FetchFormattedScriptAsync(
        {2, 15, 1000, 9}, [&](const wxString& text, bool, const std::string&) { editor->LoadText(text); });
    EXPECT_EQ(editor->control->GetText(), "scrp 2 15 1000 9\n    slow\nendm");

    // This time there is no refresh in between: Reload alone has to pick up the changed file.
    folder.Write("all.txt", "scrp 2 15 1000 9\nwait 1\nendm");
    editor->Reload(false);
    EXPECT_EQ(editor->control->GetText(), "scrp 2 15 1000 9\n    wait 1\nendm");
    // The file now has event 10 only, so reloading event 9 finds nothing. The tab must then count
    // as modified, or its text could be lost without a question.
    folder.Write("all.txt", "scrp 2 15 1000 10\nendm");
    editor->Reload(false);
    EXPECT_TRUE(editor->IsModified()) << "nothing else has its text";
}

// An editor remembers the file that its script was fetched from and saves back to it, whatever the
// tree shows. Both folders have a script with the same four numbers, so a save that looked these
// up in the current source would end in two/b.cos.
TEST_F(FrameScriptorium, SavesWhereTheScriptCameFrom) {
    folder.Write("one/a.cos", script);
    folder.Write("two/b.cos", script);
    Panel().LoadBootstrap(folder.Path("one"));
    CaosEditorPanel* editor = Fetch({2, 15, 1000, 9});
    editor->control->SetText("scrp 2 15 1000 9\nslow\nendm\n");
    Choose(CommandId::FileSave);
    EXPECT_FALSE(editor->IsModified());
    // The editor's text ended with a newline and the text of the file does not. After a reload,
    // further down, the editor shows one again.
    EXPECT_EQ(folder.Read("one/a.cos"), "scrp 2 15 1000 9\nslow\nendm");

    // Another program changes it, and the user keeps that.
    folder.Write("one/a.cos", "scrp 2 15 1000 9\nwait 1\nendm");
    // Makes the tab dirty so that there is something to save. The answer No then has to leave the
    // other program's text in the file.
    Modify(*editor);
    {
        ModalAnswers answers({wxID_NO});
        Choose(CommandId::FileSave);
    }
    EXPECT_EQ(folder.Read("one/a.cos"), "scrp 2 15 1000 9\nwait 1\nendm");

    // Whatever the Scriptorium shows by now: a folder with a script of the same numbers, or the game.
    editor->Reload(false);
    // The editor is level with the file again, so the saves below should raise no question; no
    // answer is prepared for one.
    EXPECT_EQ(editor->control->GetText(), "scrp 2 15 1000 9\nwait 1\nendm\n");
    Panel().LoadBootstrap(folder.Path("two"));
    // The first round saves while the tree shows the other folder, the second while it shows the
    // game, because the source changes at the end of a round.
    for (const std::string text : {"scrp 2 15 1000 9\nwait 2\nendm", "scrp 2 15 1000 9\nwait 3\nendm"}) {
        editor->control->SetText(text);
        Choose(CommandId::FileSave);
        EXPECT_EQ(folder.Read("one/a.cos"), text) << ErrorOutput();
        Choose(CommandId::ScriptoriumSourceEngine);
    }
    EXPECT_FALSE(editor->IsModified());
    EXPECT_EQ(folder.Read("two/b.cos"), script);
    folder.Write("one/a.cos", script);
    editor->Reload(false);
    // Reloading goes to the file too, even with the game as the source.
    EXPECT_EQ(editor->control->GetText(), std::string(script) + "\n");
}

// Going to event 9 opens its tab and gives it the keyboard. Going to event 10 opens a tab as well,
// but a letter typed while the answer is on its way keeps the current tab in front.
TEST_F(FrameScriptorium, GoesToAScriptUnlessTheUserTypesOn) {
    FakeEngine engine;
    // Event 10 has the longer delay, since the letter has to be typed after goTo returns and
    // before the 1200 ms are over.
    for (const auto& [event, delay] : {std::pair(9, 300), std::pair(10, 1200)})
        engine.AnswerWith(BuildGetScriptQuery(GameVersion::C3, 2, 15, 1000, event),
                          {.text = "4 stop", .delayMs = delay});
    engine.Answer("gids spcs 2 15 1000", "9 10");
    ASSERT_TRUE(frame->EnsureConnected());
    CaosEditorPanel* mine = frame->NewCaosScriptWithText("mine", "inst\n", -1, -1, -1, -1, true);
    ASSERT_TRUE(WaitUntil([&] { return mine->control->HasFocus(); }));
    const auto goTo = [&](int event) {
        // Has to exist before Choose brings up the dialog. It ends with the call, so each goTo
        // answers its own dialog with its own event.
        const DialogUser<GoToClassifierDialog> user([&](GoToClassifierDialog& dialog) {
            dialog.family = 2, dialog.genus = 15, dialog.species = 1000, dialog.event = event;
            return wxID_OK;
        });
        Choose(CommandId::ScriptoriumGotoClassifier);
    };
    goTo(9);
    // The user's own script is the first editor and event 9 the second; event 10 makes it three
    // below.
    EXPECT_TRUE(WaitUntil([&] { return frame->GetCaosEditorCount() == 2; }));
    CaosEditorPanel* script = frame->GetActiveCaosEditor();
    EXPECT_EQ(script->GetScript().event, 9);
    EXPECT_TRUE(WaitUntil([&] { return script->control->HasFocus(); }));

    goTo(10);
    script->control->AddText("x");
    EXPECT_TRUE(WaitUntil([&] { return frame->GetCaosEditorCount() == 3; }));
    EXPECT_EQ(frame->GetActiveCaosEditor(), script);
    // The typed letter made the script dirty. The mark is taken off so that the test ends without
    // unsaved changes.
    script->SetModified(false);
}

// Numbers without an event name a species, so there is no single script to open. Instead the tree
// takes the keyboard for the user to choose on, unless he has typed in the meantime.
TEST_F(FrameScriptorium, TheUserChoosesOnBelowASpeciesUnlessHeTypesOn) {
    FakeEngine engine;
    engine.AnswerWith("gids gnus 2 15", {.text = "1000", .delayMs = 300});
    ASSERT_TRUE(frame->EnsureConnected());
    frame->ToggleScriptorium(); // when it comes back, the script takes the keyboard again
    CaosEditorPanel* script = frame->NewCaosScriptWithText("mine", "inst\n", -1, -1, -1, -1, true);
    const auto goToSpecies = [&] {
        // Both rounds have to start with the keyboard in the script; Settle lets the change of
        // focus happen before the command.
        script->control->SetFocus();
        Settle();
        const DialogUser<GoToClassifierDialog> user([](GoToClassifierDialog& dialog) {
            dialog.family = 2, dialog.genus = 15, dialog.species = 1000;
            return wxID_OK;
        });
        // ProcessWindowEvent returns when the handler has run, so the dialog is over by the time
        // the letter is typed, while the game's delayed answer is still to come.
        wxCommandEvent command(wxEVT_MENU, CommandId::ScriptoriumGotoClassifier);
        frame->ProcessWindowEvent(command);
    };
    goToSpecies();
    EXPECT_TRUE(WaitUntil([&] { return Panel().tree->HasFocus(); }));
    goToSpecies();
    script->control->AddText("x"); // before the game has answered
    // That the focus does not move cannot be waited for. The answers have to come in first, or the
    // check would pass merely because nothing had arrived yet.
    WaitForAnswers();
    Settle();
    EXPECT_TRUE(script->control->HasFocus());
    script->SetModified(false);

    folder.Write("a.cos", "scrp 2 15 1000 9\nstop\nendm");
    Panel().LoadBootstrap(folder.Path("."));
    frame->ToggleScriptorium();
    script->control->SetFocus();
    Settle();
    const DialogUser<FindClassifierByNameDialog> user([](FindClassifierByNameDialog& dialog) {
        // This choice names a species too, without an event, so the tree has to take the keyboard
        // here as well, now with a folder as the source.
        dialog.chosen = {2, 15, 1000, ""};
        return wxID_OK;
    });
    Choose(CommandId::ScriptoriumFindClassifier);
    EXPECT_TRUE(WaitUntil([&] { return Panel().tree->HasFocus(); }));
}

// The find dialog needs the list of all scripts, which the game gives for "gids dump". Counting
// these requests shows whether the second dialog makes do with the list fetched for the first.
TEST_F(FrameScriptorium, SavingAFileDoesNotListTheScriptsOfTheGameAnew) {
    FakeEngine engine;
    InstallScripts(engine, {{{2, 15, 1000, 9}, "stop"}});
    ASSERT_TRUE(frame->EnsureConnected());
    // Serves both dialogs of this test, as it lives to the end.
    const DialogUser<FindClassifierByNameDialog> user(
        [](FindClassifierByNameDialog&) { return wxID_CANCEL; });
    Choose(CommandId::ScriptoriumFindClassifier);
    const auto countLists = [&] { return std::ranges::count(engine.Requests(), "execute\ngids dump"); };
    const auto before = countLists();
    // Without a request so far, equal counts at the end would prove nothing.
    ASSERT_GT(before, 0);

    const TestFolder folder;
    wxString error;
    EXPECT_TRUE(frame->NewCaosScript("", true)->SaveToFile(folder.Path("a.cos"), error)) << error;
    Choose(CommandId::ScriptoriumFindClassifier);
    EXPECT_EQ(countLists(), before);
}

// Opening a script that already has a tab brings that tab forward at once and renews its text when
// the answer comes. If the user has moved to another document by then, only the text may change.
TEST_F(FrameScriptorium, ALateAnswerBringsNobodyBackToAnOpenScript) {
    FakeEngine engine;
    const std::string question = BuildGetScriptQuery(GameVersion::C3, 2, 15, 1000, 9);
    engine.Answer(question, "4 stop");
    ASSERT_TRUE(frame->EnsureConnected());
    frame->OpenLiveScriptAsync(2, 15, 1000, 9, -1);
    ASSERT_TRUE(WaitUntil([&] { return frame->GetCaosEditorCount() == 1; }));
    frame->NewAgentEditor("");
    // The 500 ms leave time to activate the other document first.
    engine.AnswerWith(question, {.text = "4 slow", .delayMs = 500});
    frame->OpenLiveScriptAsync(2, 15, 1000, 9, 1);
    // Document 0 is the script, document 1 the agent editor opened after it.
    EXPECT_EQ(frame->GetActiveDocumentIndex(), 0);
    frame->ActivateDocument(1);
    EXPECT_TRUE(WaitUntil([&] { return frame->GetCaosEditor(0)->control->GetText().Contains("slow"); }));
    Settle();
    EXPECT_EQ(frame->GetActiveDocumentIndex(), 1);
}

// Tries three ways to fail: renewing an open tab, going to a script by its numbers, and asking a
// game that has ended.
TEST_F(FrameScriptorium, TellsWhenTheGameNoLongerGivesAFoundScript) {
    FakeEngine engine;
    const std::string question = BuildGetScriptQuery(GameVersion::C3, 2, 15, 1000, 9);
    engine.Answer(question, "4 stop");
    ASSERT_TRUE(frame->EnsureConnected());
    frame->OpenLiveScriptAsync(2, 15, 1000, 9, 0);
    ASSERT_TRUE(WaitUntil([&] { return frame->GetCaosEditorCount() == 1; }));
    // The output is not cleared between the steps. Since each step asks for another event, 9, 10
    // and 1, an older message cannot pass for a new one.
    const auto isTold = [&](int event) {
        const std::string text = "Failed to fetch script 2 15 1000 " + std::to_string(event);
        return WaitUntil([&] { return ErrorOutput().find(text) != std::string::npos; });
    };
    // An answer is the length, a blank and the text, as in "4 stop". "0 " is therefore an empty
    // text and counts as a script that was not given.
    engine.Answer(question, "0 ");
    frame->OpenLiveScriptAsync(2, 15, 1000, 9, 0);
    EXPECT_TRUE(isTold(9)) << "the open tab shows an old text";

    // The list still names event 10, but its text comes back empty.
    engine.Answer("gids spcs 2 15 1000", "10");
    engine.Answer(BuildGetScriptQuery(GameVersion::C3, 2, 15, 1000, 10), "0 ");
    const DialogUser<GoToClassifierDialog> user([](GoToClassifierDialog& dialog) {
        dialog.family = 2, dialog.genus = 15, dialog.species = 1000, dialog.event = 10;
        return wxID_OK;
    });
    Choose(CommandId::ScriptoriumGotoClassifier);
    EXPECT_TRUE(isTold(10));

    engine.Kill();
    frame->OpenLiveScriptAsync(2, 15, 1000, 1, 0);
    EXPECT_TRUE(isTold(1));
    EXPECT_TRUE(WaitUntil([&] { return Status(ConnectionField) == "Disconnected"; }));
}

// The window counts as connected once its tree has reached the game, whether the tree loads by
// itself or by RefreshTree.
TEST_F(FrameScriptorium, ConnectsTheWindowWithItsTree) {
    FakeEngine engine({.gameName = "Creatures Village"});
    engine.Answer("gids root", "2");
    for (const bool loadsByItself : {true, false}) {
        preferences.scriptoriumAutoLoad = loadsByItself;
        // The engine calls itself Creatures Village, so choosing C3 leaves the window
        // disconnected. Thus both rounds start without a connection.
        frame->SetGameVersion(GameVersion::C3);
        EXPECT_EQ(Status(ConnectionField), "Disconnected");
        frame->SetGameVersion(GameVersion::CV);
        if (!loadsByItself) Panel().RefreshTree();
        EXPECT_TRUE(WaitUntil([&] { return Status(ConnectionField) == "Connected: Creatures Village"; }));
        RootBecomes("Scriptorium");
    }
}

// Ending the connection leaves a tree that says so, and connecting again has to open the branch
// that was open before.
TEST_F(FrameScriptorium, ShowsNoScriptsWithoutAConnection) {
    FakeEngine engine;
    engine.Answer("gids root", "2");
    engine.Answer("gids fmly 2", "15");
    ASSERT_TRUE(frame->EnsureConnected());
    // Looks the branch up on every call, because an item kept from before would not survive when
    // the tree is filled anew.
    const auto branch = [&] {
        wxTreeItemIdValue cookie;
        return Panel().tree->GetFirstChild(Panel().tree->GetRootItem(), cookie);
    };
    const auto isOpen = [&] { return branch().IsOk() && Panel().tree->IsExpanded(branch()); };
    // Not only "Loading..."
    EXPECT_TRUE(WaitUntil([&] { return branch().IsOk() && Panel().tree->ItemHasChildren(branch()); }));
    Panel().tree->Expand(branch());
    EXPECT_TRUE(WaitUntil(isOpen));

    frame->EndConnection();
    EXPECT_EQ(Root(), "Scriptorium (disconnected)");
    ASSERT_TRUE(frame->EnsureConnected());
    EXPECT_TRUE(WaitUntil(isOpen)) << "as it was";
}

// A tab with a live script belongs to the engine that gave it. It can be renewed from there, keeps
// edits made while an answer is pending, and loses its numbers when another game takes over.
TEST_F(FrameScriptorium, LiveScriptsBelongToTheirEngine) {
    // Asks for the length, a blank and the text, which is why "4 stop" is a fitting answer: "stop"
    // has four letters.
    const std::string question = "sets va00 sorc 2 15 1000 9\noutv strl va00\nouts \" \"\nouts va00";
    // Held by a pointer so that this engine can end in the middle of the test, before the other
    // one starts.
    auto engine = std::make_unique<FakeEngine>();
    engine->Answer(question, "4 stop");
    ASSERT_TRUE(frame->EnsureConnected());
    // The last argument is the line for the caret. The second call, with 0, moves the caret in the
    // open tab and opens no other.
    frame->OpenLiveScriptAsync(2, 15, 1000, 9, 1);
    ASSERT_TRUE(WaitUntil([&] { return frame->GetCaosEditorCount() == 1; }));
    CaosEditorPanel* editor = frame->GetCaosEditor(0);
    EXPECT_EQ(editor->control->GetCurrentLine(), 1);
    frame->GetScriptoriumPanel()->tree->SetFocus();
    frame->OpenLiveScriptAsync(2, 15, 1000, 9, 0);
    Settle();
    EXPECT_EQ(editor->control->GetCurrentLine(), 0);
    EXPECT_EQ(frame->GetCaosEditorCount(), 1);

    engine->Answer(question, "4 slow");
    editor->Reload(false);
    frame->GetScriptoriumPanel()->RefreshTree(); // does not make it void
    EXPECT_TRUE(WaitUntil([&] { return editor->control->GetText().Contains("slow"); }));
    EXPECT_FALSE(editor->IsModified());
    // The edit comes while this reload is under way, so the answer must not replace the text; the
    // user is told instead.
    editor->Reload(false);
    Modify(*editor); // before the game has answered
    EXPECT_TRUE(WaitUntil([&] { return ErrorOutput().find("Kept your edits to") != std::string::npos; }));
    EXPECT_TRUE(editor->IsModified());

    engine.reset();
    FakeEngine other({.gameName = "Creatures 3"});
    frame->RefreshConnection();
    // A family of -1 means that the tab no longer stands for a script of a game.
    EXPECT_EQ(editor->GetScript().family, -1);
}

TEST_F(FrameScriptorium, AnOpenScriptThatABusyGameDoesNotGiveIsReported) {
    FakeEngine engine;
    engine.Answer("gids root", "2");
    engine.Answer("gids fmly 2", "15");
    engine.Answer("gids gnus 2 15", "1000");
    engine.Answer("gids spcs 2 15 1000", "9");
    // Only the beginning of the question is given here; the full one goes on with the lines that
    // print the text.
    engine.AnswerStarting("sets va00 sorc 2 15 1000 9", {"4 stop"});
    ASSERT_TRUE(frame->EnsureConnected());
    RootBecomes("Scriptorium");
    Panel().SelectScript(2, 15, 1000, 9);
    // The levels above the event come from the game one after another, so the selection takes time
    // to get there. Until then the selected node may be missing or of a higher level.
    ASSERT_TRUE(WaitUntil([&] {
        const auto node = Panel().GetSelectedNode();
        return node && node->level == ScriptoriumNodeKey::Event;
    }));
    Panel().FetchSelectedScript();
    ASSERT_TRUE(WaitUntil([&] { return frame->GetCaosEditorCount() == 1; }));
    // Nothing has been reported so far, so what appears below comes from the second fetch.
    EXPECT_EQ(ErrorOutput(), "");

    // The answer now takes 6000 ms and brings no text. The wait below gets 10000 ms so that it
    // outlasts this.
    engine.AnswerStarting("sets va00 sorc 2 15 1000 9", {.delayMs = 6000});
    Panel().FetchSelectedScript();
    EXPECT_TRUE(WaitUntil([&] { return !ErrorOutput().empty(); }, 10000));
    EXPECT_TRUE(ErrorOutput().starts_with("Failed to fetch script 2 15 1000 9: ")) << ErrorOutput();
}

// Saving must not put a second script with the same numbers into the folder. Both commands refuse
// with a message, and the tab stays modified.
TEST_F(FrameScriptorium, AFolderIsNotOfferedToScriptsThatItHas) {
    folder.Write("a.cos", script);
    Panel().LoadBootstrap(folder.Path("."));
    CaosEditorPanel* editor = frame->NewCaosScriptWithText("ball", script, -1, -1, -1, -1, true);
    editor->BindToGame(GameVersion::C3);
    for (const int command : {CommandId::FileSaveAll, CommandId::FileSave}) {
        editor->SetModified(true);
        // Without this, the message of the first round would satisfy the check of the second.
        frame->ClearErrorOutput();
        Choose(command);
        EXPECT_EQ(ErrorOutput(), "Not saved: the bootstrap already has script 2 15 1000 9. Use Save As.");
        EXPECT_TRUE(editor->IsModified());
    }
    editor->SetModified(false);
}

// The folder has event 1 and the new script is event 9, so their numbers do not clash and only the
// game decides whether the folder is offered.
TEST_F(FrameScriptorium, AFolderIsOfferedToScriptsOfItsGamesOnly) {
    folder.Write("a.cos", "scrp 2 15 1000 1\nendm");
    Panel().LoadBootstrap(folder.Path("."));
    CaosEditorPanel* editor = frame->NewCaosScriptWithText("ball", script, -1, -1, -1, -1, true);
    editor->SetModified(true);
    editor->BindToGame(GameVersion::C2);
    // Bound to C2, the script should bring up no file dialog; no answer is prepared for one.
    Choose(CommandId::FileSaveAll);
    editor->BindToGame(GameVersion::C3);
    wxString title;
    // Bound to C3, the same command asks for a file, and the dialog's message shows that it is
    // meant for the bootstrap.
    wxTEST_DIALOG(Choose(CommandId::FileSaveAll), FileDialogCancel(title));
    EXPECT_EQ(title, "Save Bootstrap Script 'ball' to File");
    editor->SetModified(false);
}
