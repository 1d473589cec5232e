/*
 * Runs the Scriptorium panel against fake engines, script files and folders. A stub main window
 * keeps the editors, the errors and the last activated caption, while the tree is written out as
 * one string and compared as a whole. With a game, a test sets the engine's answers, connects and
 * then opens the panel; results come later, so it waits for the tree or the errors to change.
 * Scripts from files are there at once and need no waiting. Dialogs are answered by prepared
 * replies, which have to be in place before the call that asks.
 */
#include "panes/ScriptoriumPanel.h"

#include <wx/menu.h>
#include <wx/msgdlg.h>

#include "app/CommandIds.h"
#include "caos/ClassifierNames.h"
#include "connection/GameConnection.h"
#include "editor/EditorFixture.h"
#include "reference/ValueDecodeInfo.h"
#include "support/FakeEngine.h"
#include "support/FileDialogAnswer.h"
#include "support/InstalledScripts.h"
#include "support/ModalAnswers.h"
#include "support/TestFolder.h"

namespace {

// A main window whose documents are all kept.
class ScriptoriumFrame : public EditorFrameStub {
public:
    // The frame hands out pointers to its own members. The one species name makes 2 15 1000 appear
    // as "Robot" in rows, captions and questions.
    ScriptoriumFrame() {
        classifierNames = &names;
        gameConnection = &game;
        decodeInfo = &values;
        names.gameVersion = GameVersion::C3;
        names.speciesNames = {{{2, 15, 1000}, "Robot"}};
    }
    // Without an open connection, the record holds just the frame's current version, which a test
    // may change while a request is under way.
    EngineRecord GetEngine() override { return game.IsOpen() ? game.GetEngine() : EngineRecord{gameVersion}; }
    // The record is ignored and the game is asked instead. TellsTheWindowOfAGameThatAnswersAgain
    // waits for HasAnswered without asking by itself.
    void TakeEngine(const EngineRecord&) override { game.IsAnswering(); }
    CaosEditorPanel* NewCaosScriptWithText(const wxString& title, const wxString& text, int family, int genus,
                                           int species, int event, bool) override {
        // The document id is the index the editor is about to get, so the first is 0. The window
        // is the parent and owns the editor; the vector merely points to it.
        auto* opened = new CaosEditorPanel(window, this, words, static_cast<int>(editors.size()));
        opened->SetTitle(title);
        opened->SetScriptClassifier(family, genus, species, event);
        opened->LoadText(text);
        editors.push_back(opened);
        return opened;
    }
    int GetCaosEditorCount() override { return static_cast<int>(editors.size()); }
    CaosEditorPanel* GetCaosEditor(int index) override { return editors[static_cast<std::size_t>(index)]; }
    // Compares the four numbers and nothing else, so of two editors with the same script from
    // different sources it finds the earlier one. Null means there is none.
    CaosEditorPanel* FindCaosEditorByClassifier(int family, int genus, int species, int event, int,
                                                bool) override {
        const auto shows = [&](const auto* editor) {
            return editor->GetScript() == ScriptTuple{family, genus, species, event};
        };
        const auto found = std::ranges::find_if(editors, shows);
        return found == editors.end() ? nullptr : *found;
    }
    void ActivateCaosChild(CaosEditorPanel* chosen) override {
        activated = chosen->GetCaption().utf8_string();
    }
    void AppendError(const wxString& text) override { errors += text.utf8_string() + "\n"; }

    GameConnection game;
    ClassifierNames names;
    ValueDecodeInfo values;
    std::vector<CaosEditorPanel*> editors;
    std::string activated;
    std::string errors;
};

// An engine with the scripts 2 15 1000 1, 2 15 1000 9 and 3 1 1 1.
void AnswerWithScripts(FakeEngine& engine) {
    // The lists are unsorted, and this one ends in a space. The tree must still show 2 before 3
    // and event 1 before 9.
    engine.Answer("gids root", "3 2 ");
    engine.Answer("gids fmly 2", "15");
    engine.Answer("gids gnus 2 15", "1000");
    engine.Answer("gids spcs 2 15 1000", "9 1");
    engine.Answer("gids fmly 3", "1");
    engine.Answer("gids gnus 3 1", "1");
    engine.Answer("gids spcs 3 1 1", "1");
}

// Both texts have the form that Tree gives. Here the families are folded, so nothing below them
// appears.
const char closedTree[] = "Scriptorium|.2|.3|";
const char robotTree[] = "Scriptorium|.2|..15|...1000: Robot|....1 [Activate 1]|....9 [Timer]<|.3|";

class PanesScriptorium : public testing::Test {
protected:
    PanesScriptorium() {
        FakeEngine::TakeTurn();
        SetCurrentPreferences(&preferences);
        frame.window = new wxFrame(nullptr, wxID_ANY, "", wxPoint(50, 50), wxSize(500, 400));
        frame.window->Show();
    }
    // The panel and the editors are children of the window and go with it, while the preferences
    // are still set.
    ~PanesScriptorium() override {
        delete frame.window;
        SetCurrentPreferences(nullptr);
    }
    // Kept apart from the constructor so that a test can set answers and connect before the panel
    // first looks for a game.
    void Open() {
        panel = new ScriptoriumPanel(frame.window, &frame);
        frame.window->SendSizeEvent();
        MdiAreaStub::Settle();
    }

    // What the user sees of the tree, with its depth as dots and a mark on the selection. (The toolkit
    // selects the root when nothing else is.)
    std::string Tree() { return Describe(panel->tree->GetRootItem(), ""); }
    std::string Describe(const wxTreeItemId& item, const std::string& dots) {
        std::string text = dots + panel->tree->GetItemText(item).utf8_string() +
                           (!dots.empty() && item == panel->tree->GetSelection() ? "<" : "") + "|";
        wxTreeItemIdValue cookie;
        // Children of a folded item are skipped, even if they have been read, so the string also
        // tells which branches are open.
        if (panel->tree->IsExpanded(item))
            for (auto child = panel->tree->GetFirstChild(item, cookie); child.IsOk();
                 child = panel->tree->GetNextChild(item, cookie))
                text += Describe(child, dots + ".");
        return text;
    }
    // On a timeout it reports the tree as it is and returns false, so it serves both as a
    // statement of its own and inside ASSERT_TRUE.
    bool Becomes(const std::string& tree) {
        return WaitUntil([&] { return Tree() == tree; }) || (ADD_FAILURE() << Tree(), false);
    }
    // With the scripts of AnswerWithScripts, one of which is selected.
    bool ShowRobotOf(FakeEngine& engine) {
        // The answers must be in place before connecting and opening, since opening the panel
        // already lists the families. Any step that fails ends the set-up with false.
        AnswerWithScripts(engine);
        if (!frame.game.Connect(GameVersion::C3)) return false;
        Open();
        if (!Becomes(closedTree)) return false;
        // The branches down to this script are still folded and unread, so selecting it has to
        // open them one after another, with a request for each.
        panel->SelectScript(2, 15, 1000, 9);
        return Becomes(robotTree);
    }
    std::string LastText() {
        return frame.editors.empty() ? "" : GetCodeBytes(*frame.editors.back()->control);
    }

    Preferences preferences;
    ScriptoriumFrame frame;
    ScriptoriumPanel* panel = nullptr;
};

} // namespace

TEST_F(PanesScriptorium, SaysWhyItIsEmpty) {
    Open();
    EXPECT_EQ(Tree(), "Scriptorium|");
    // The explanation is a row below the root, and the root's own label changes as well.
    panel->ShowNotLoaded();
    EXPECT_EQ(Tree(), "Scriptorium (not loaded)|.Use Scriptorium > Refresh (F5) to load|");
    panel->RefreshTree();
    Becomes("Scriptorium (disconnected)|.Start the game, then press F5|");

    // The engine now exists but has no answers about scripts, which counts as an empty game and
    // not as a missing one.
    FakeEngine engine;
    panel->RefreshTree();
    Becomes("Scriptorium (empty)|");
}

TEST_F(PanesScriptorium, OpensBranchesOnTheWayAndKeepsThemWhenRefreshed) {
    FakeEngine engine;
    ASSERT_TRUE(ShowRobotOf(engine));

    engine.Answer("gids root", "1 2 3");
    // Two refreshes in a row must end in the same tree as one: family 1 is added, the open
    // branches stay open and the selection stays on event 9.
    panel->RefreshTree();
    panel->RefreshTree();
    Becomes("Scriptorium|.1|.2|..15|...1000: Robot|....1 [Activate 1]|....9 [Timer]<|.3|");

    panel->CollapseBranch(); // the selected script has no branch
    // From the root, collapsing folds the families but leaves the root open. The selection mark is
    // gone because the root never shows one.
    panel->tree->SelectItem(panel->tree->GetRootItem());
    panel->CollapseBranch();
    EXPECT_EQ(Tree(), "Scriptorium|.1|.2|.3|");

    engine.Kill();
    panel->RefreshTree();
    Becomes("Scriptorium (disconnected)|.Start the game, then press F5|");
}

TEST_F(PanesScriptorium, TypingFindsNoRowThatIsStillToCome) {
    FakeEngine engine;
    AnswerWithScripts(engine);
    ASSERT_TRUE(frame.game.Connect(GameVersion::C3));
    Open();
    ASSERT_TRUE(Becomes(closedTree));
    wxKeyEvent letter(wxEVT_CHAR);
    letter.m_keyCode = 'l'; // as in "Loading..."
    // Had the search by letter reached such a row, the selection would have moved into a family
    // and changed the text of the tree.
    panel->tree->ProcessWindowEvent(letter);
    EXPECT_EQ(Tree(), closedTree);
}

TEST_F(PanesScriptorium, AFailedBranchCanBeTriedAgain) {
    auto engine = std::make_unique<FakeEngine>();
    AnswerWithScripts(*engine);
    ASSERT_TRUE(frame.game.Connect(GameVersion::C3));
    Open();
    Becomes(closedTree);
    // The families are already listed when the engine ends, so the failure is met only when a
    // branch is opened.
    engine->Kill();
    wxTreeItemIdValue cookie;
    const wxTreeItemId family = panel->tree->GetFirstChild(panel->tree->GetRootItem(), cookie);
    panel->tree->Expand(family);
    // The failure shows as a row inside the opened family, and the rest of the listing stays.
    Becomes("Scriptorium|.2|..(Connection failed)|.3|");
}

TEST_F(PanesScriptorium, ARefreshOfManyBranchesIsOneListing) {
    FakeEngine engine;
    InstalledScripts scripts;
    for (int species = 1; species <= 100; ++species)
        scripts[{2, 15, species, 9}] = "stop";
    InstallScripts(engine, scripts);
    engine.Answer("gids root", "2");
    ASSERT_TRUE(frame.game.Connect(GameVersion::C3));
    Open();
    Becomes("Scriptorium|.2|");
    panel->ExpandAll();
    // The branches fill one after another, so the last species appearing means that the earlier
    // ones are there.
    ASSERT_TRUE(WaitUntil([&] { return Tree().find("..100|") != std::string::npos; }));
    const std::string open = Tree();

    // Species 101 sorts last and arrives folded, so the new tree is the old text with one row
    // added.
    scripts[{2, 15, 101, 9}] = "stop";
    InstallScripts(engine, scripts);
    const std::size_t before = engine.Requests().size();
    panel->RefreshTree();
    Becomes(open + "...101|");
    // Over a hundred branches are open, and a refresh that asked for each of them would need as
    // many requests.
    EXPECT_LT(engine.Requests().size() - before, 4U);
}

TEST_F(PanesScriptorium, ScriptsOfAnotherGameAreNeitherShownNorDeleted) {
    FakeEngine station;
    ASSERT_TRUE(ShowRobotOf(station));

    // The first game hangs, and the user turns to another one.
    station.AnswerStarting("sets va00 sorc", {.fault = FakeEngine::Fault::Stall});
    // This request gets no answer, so the panel is still busy with the first game when the second
    // one appears.
    panel->FetchSelectedScript();
    FakeEngine village({.gameName = "Creatures Village"});
    AnswerWithScripts(village);
    ASSERT_TRUE(frame.game.Connect(GameVersion::CV));
    {
        // The tree still shows the first game's scripts, although the connection already leads to
        // the second. The user's yes must not reach the wrong game.
        ModalAnswers answers({wxID_YES}); // before the Scriptorium has turned, too
        panel->DeleteSelectedScript();
    }
    panel->ResetForGameChange(true);
    EXPECT_EQ(Tree(), "Scriptorium|.Loading...|");
    // With "Loading..." in the tree there is nothing to delete, and no reply is prepared for a
    // question.
    panel->DeleteSelectedScript();
    // The wait is a long one, as the stalled request may have to end first.
    WaitUntil([&] { return Tree() == closedTree; }, 10000);
    EXPECT_EQ(Tree(), closedTree);
    // The second game has a script with the same numbers, so a misdirected scrx would have deleted
    // it.
    for (const auto& request : village.Requests())
        EXPECT_EQ(request.find("scrx"), std::string::npos) << request;
}

TEST_F(PanesScriptorium, ListsAGameAnewThatWasStartedAgain) {
    const TestFolder folder;
    // Both engines are given this same folder, so the second stands for the same game started
    // again.
    folder.Write("machine.cfg", "\"Game Name\" \"Docking Station\"\n");
    auto engine = std::make_unique<FakeEngine>(FakeEngine::Setup{.folder = folder.path});
    AnswerWithScripts(*engine);
    ASSERT_TRUE(frame.game.Connect(GameVersion::C3));
    Open();
    Becomes(closedTree);
    // The old engine has to go first. Assigning a new one directly would create it while the old
    // one still ran.
    engine.reset();
    engine = std::make_unique<FakeEngine>(FakeEngine::Setup{.folder = folder.path});
    engine->Answer("gids root", "4");
    // No refresh is asked for here: the panel has to notice the new engine by itself.
    EXPECT_TRUE(WaitUntil([&] { return Tree() == "Scriptorium|.4|"; }, 10000)) << Tree();
}

TEST_F(PanesScriptorium, TellsTheWindowOfAGameThatAnswersAgain) {
    FakeEngine engine;
    AnswerWithScripts(engine);
    ASSERT_TRUE(frame.game.Connect(GameVersion::C3));
    Open();
    Becomes(closedTree);
    // The delay is longer than IsAnswering waits, so the game counts as silent although it is
    // still connected.
    engine.AnswerWith("outs \"c3ds\"", {.text = "c3ds", .delayMs = 1500});
    ASSERT_FALSE(frame.game.IsAnswering());
    engine.Answer("outs \"c3ds\"", "c3ds");
    EXPECT_TRUE(WaitUntil([&] { return frame.game.HasAnswered(); }, 10000));
    // The silence must not have cost the tree its rows.
    EXPECT_EQ(Tree(), closedTree);
}

TEST_F(PanesScriptorium, ABusyGameGivesItsScriptsLater) {
    FakeEngine engine;
    AnswerWithScripts(engine);
    ASSERT_TRUE(frame.game.Connect(GameVersion::C3));
    Open();
    Becomes(closedTree);
    preferences.scriptoriumAutoLoad = false; // the user asks
    // Empty answers stand for a game that is running but busy. The tree then lacks the advice to
    // start the game, which it gives when no engine is there.
    engine.Answer("gids root", "");
    engine.Answer("outs \"c3ds\"", "");
    panel->RefreshTree();
    Becomes("Scriptorium (disconnected)|");
    AnswerWithScripts(engine);
    engine.Answer("outs \"c3ds\"", "c3ds");
    ASSERT_TRUE(frame.game.IsAnswering()) << "the first answer is that of another request";
    // The earlier refresh is still owed to the user, so the scripts arrive without a second one.
    EXPECT_TRUE(WaitUntil([&] { return Tree() == closedTree; }, 10000)) << Tree();
}

TEST_F(PanesScriptorium, FetchesAndDeletesInTheGame) {
    FakeEngine engine;
    // The reply begins with the length of the script: "inst stop" has 9 characters.
    engine.Answer("sets va00 sorc 2 15 1000 9\noutv strl va00\nouts \" \"\nouts va00", "9 inst stop");
    ASSERT_TRUE(ShowRobotOf(engine));

    panel->FetchSelectedScript();
    EXPECT_TRUE(WaitUntil([&] { return frame.editors.size() == 1; }));
    EXPECT_EQ(frame.editors[0]->GetCaption(), "2 15 1000 9 (Robot) [Timer]");
    EXPECT_EQ(LastText(), "scrp 2 15 1000 9\n    inst\n    stop\nendm");
    // The script already has an editor, so that one is activated at once and no second one opens.
    panel->FetchSelectedScript();
    EXPECT_EQ(frame.activated, "2 15 1000 9 (Robot) [Timer]");
    // Leaves time for an error that would arrive late.
    Wait(300);
    EXPECT_EQ(frame.errors, "");

    // A length of 0 means the game has no such script, which is an error even though an editor
    // still shows it.
    engine.Answer("sets va00 sorc 2 15 1000 9\noutv strl va00\nouts \" \"\nouts va00", "0 "); // another world
    panel->FetchSelectedScript();
    EXPECT_TRUE(WaitUntil([&] { return !frame.errors.empty(); }));
    // Emptying the errors here lets the later wait notice a new one.
    EXPECT_EQ(std::exchange(frame.errors, ""), "Failed to fetch script 2 15 1000 9\n");

    // One reply for each deletion below, in order: the first is declined, event 9 is deleted,
    // event 1 is refused by the game, and the last finds no connection.
    ModalAnswers answers({wxID_NO, wxID_YES, wxID_YES, wxID_YES});
    frame.editors[0]->control->SetFocus();
    ASSERT_TRUE(WaitUntil([&] { return frame.editors[0]->control->HasFocus(); }));
    panel->DeleteSelectedScript();
    // Asking moves the focus from the editor to the tree even when the answer is no.
    EXPECT_TRUE(WaitUntil([&] { return panel->tree->HasFocus(); })) << "Ctrl+Z would change the script.";
    panel->DeleteSelectedScript();
    // The selection passes to the remaining script of the species, which the next deletion then
    // takes.
    Becomes("Scriptorium|.2|..15|...1000: Robot|....1 [Activate 1]<|.3|");
    EXPECT_EQ(answers.messages[0], "Delete script 2 15 1000 9 (Robot) [Timer]?");
    EXPECT_EQ(engine.Requests().back(), "execute\nscrx 2 15 1000 9");

    // The 1 is the result code that marks a failure, and the text becomes the reason in the error.
    engine.Answer("scrx 2 15 1000 1", "in use", 1);
    panel->DeleteSelectedScript();
    EXPECT_TRUE(WaitUntil([&] { return !frame.errors.empty(); }));
    EXPECT_EQ(frame.errors, "Failed to delete script 2 15 1000 1: in use\n");

    // Any game could answer by now.
    frame.game.Disconnect();
    frame.errors.clear();
    const std::size_t requests = engine.Requests().size();
    // The error comes at once and no request is sent.
    panel->DeleteSelectedScript();
    EXPECT_EQ(frame.errors, "Failed to delete script 2 15 1000 1: Communication error with game engine.\n");
    EXPECT_EQ(engine.Requests().size(), requests);
}

TEST_F(PanesScriptorium, ScriptsOfASpeciesBelongToTheGameThatGaveThem) {
    FakeEngine engine;
    ASSERT_TRUE(ShowRobotOf(engine));
    InstallScripts(engine, {{{2, 15, 1000, 1}, "stop"}, {{2, 15, 1000, 9}, "inst"}});
    // The delay keeps the request open long enough for the timer at 100 ms to change the frame's
    // version in between.
    engine.AnswerWith("gids spcs 2 15 1000", {.text = "9 1", .delayMs = 500});
    // An event of -1 selects the species itself, so its scripts are fetched together.
    panel->SelectScript(2, 15, 1000, -1);
    wxTimer cob; // that opens meanwhile
    cob.Bind(wxEVT_TIMER, [&](wxTimerEvent&) { frame.gameVersion = GameVersion::C1; });
    cob.StartOnce(100);
    panel->FetchSelectedScript();
    // Already true when the call returns, so events were handled while it waited.
    EXPECT_EQ(frame.gameVersion, GameVersion::C1);
    ASSERT_EQ(frame.editors.size(), 1u) << frame.errors;
    // The origin must come from the game that was asked, not from the frame's version at the end.
    EXPECT_EQ(frame.editors[0]->GetOrigin().game.version, GameVersion::C3);
}

TEST_F(PanesScriptorium, AGameThatEndsDuringAnExportLeavesTheEarlierOne) {
    const TestFolder folder;
    const wxString path = folder.Write("all.txt", "earlier");
    FakeEngine engine;
    InstalledScripts scripts;
    for (int event = 1; event <= 30; ++event)
        scripts[{2, 15, 1000, event}] = "stop";
    InstallScripts(engine, scripts);
    ASSERT_TRUE(frame.game.Connect(GameVersion::C3));
    Open();
    // An export asks for a file and ends with a message, whether it succeeds or fails, so both
    // runs expect the same two dialogs.
    const auto write = [&] {
        wxTEST_DIALOG(panel->WriteToFile(), FileDialogAnswer(path), wxExpectModal<wxMessageDialog>(wxID_OK));
    };
    write();
    const std::string all = folder.Read("all.txt");
    // That is 119 line breaks: 30 scripts of three lines give 90, and the blank lines between them
    // 29 more.
    EXPECT_EQ(std::ranges::count(all, '\n'), 30 * 4 - 1) << all;

    std::string rest; // the game is asked for twenty at once
    // Builds the second batch word for word, events 21 to 30, so the engine ends after the first
    // twenty scripts were handed over.
    for (int event = 21; event <= 30; ++event)
        rest += (rest.empty() ? "" : "\n") + BuildGetScriptQuery(GameVersion::C3, 2, 15, 1000, event);
    engine.AnswerWith(rest, {.fault = FakeEngine::Fault::Die});
    write();
    EXPECT_EQ(engine.Requests().back(), "execute\n" + rest);
    // The half-finished export must not have touched the file, which still holds the first one.
    EXPECT_EQ(folder.Read("all.txt"), all);
}

TEST_F(PanesScriptorium, ShowsABootstrapFolder) {
    Open();
    const TestFolder folder;
    folder.Write("Boot/a.cos", "* why\nscrp 2 15 1000 9\nstop\nendm\n\nscrp 2 15 1000 1\nendm\n");
    panel->LoadBootstrap(folder.Path("Boot"));
    EXPECT_EQ(Tree(), "Bootstrap (Boot)|.2|");
    panel->SelectScript(2, 15, 1000, 9);
    const std::string open = "Bootstrap (Boot)|.2|..15|...1000: Robot|....1 [Activate 1]|....9 [Timer]<|";
    EXPECT_EQ(Tree(), open);
    panel->FetchSelectedScript();
    // The text comes as it stands in the file, with the comment above it and without added
    // indentation.
    EXPECT_EQ(LastText(), "* why\nscrp 2 15 1000 9\nstop\nendm\n");

    // Another program adds a script.
    folder.Write("Boot/a.cos", "scrp 2 15 1000 9\nslow\nendm\nscrp 3 1 1 1\nendm\n");
    wxString fetched;
    // The file is read again on request and the callback has run when the call returns. The tree
    // follows: event 1 is gone and family 3 is new.
    panel->FetchFormattedScriptAsync({2, 15, 1000, 9},
                                     [&](const wxString& text, bool, const std::string&) { fetched = text; });
    EXPECT_EQ(fetched, "scrp 2 15 1000 9\nslow\nendm\n");
    EXPECT_EQ(Tree(), "Bootstrap (Boot)|.2|..15|...1000: Robot|....9 [Timer]<|.3|");

    ModalAnswers answers({wxID_YES});
    panel->DeleteSelectedScript();
    EXPECT_EQ(answers.messages[0], "Delete script 2 15 1000 9 (Robot) [Timer] from a.cos?");
    // The other script in the file has to survive, and family 2, now empty, leaves the tree.
    EXPECT_EQ(folder.Read("Boot/a.cos"), "scrp 3 1 1 1\nendm\n");
    EXPECT_EQ(Tree(), "Bootstrap (Boot)|.3|");

    // What another program has written opens as it is now.
    folder.Write("Boot/a.cos", "scrp 3 1 1 1\nwait 1\nendm\n");
    // The tree was built from the earlier text, so fetching has to read the file once more to get
    // "wait 1".
    panel->SelectScript(3, 1, 1, 1);
    panel->FetchSelectedScript();
    EXPECT_EQ(LastText(), "scrp 3 1 1 1\nwait 1\nendm\n");
}

TEST_F(PanesScriptorium, TheSameScriptOfAnotherFileIsAnotherDocument) {
    Open();
    const TestFolder folder;
    // The file name is put into the script, so the text of an editor tells which file it came
    // from.
    const auto fetch = [&](const char* name) {
        panel->LoadOfflineFile(
            folder.Write(name, std::string("scrp 2 15 1000 9\nouts \"") + name + "\"\nendm"));
        panel->SelectScript(2, 15, 1000, 9);
        panel->FetchSelectedScript();
    };
    fetch("one.txt");
    fetch("two.txt");
    ASSERT_EQ(frame.editors.size(), 2U);
    EXPECT_EQ(LastText(), "scrp 2 15 1000 9\n    outs \"two.txt\"\nendm");
    EXPECT_EQ(frame.editors[1]->GetOrigin().Describe(), folder.Path("two.txt"));
    fetch("one.txt");
    // The first editor is found by its origin as well as its numbers, so no third one opens.
    EXPECT_EQ(frame.editors.size(), 2U);

    // One reply for each load that fails: a missing file, a file without a scrp block and a folder
    // that holds only .txt files. The scripts of the last good file stay loaded.
    ModalAnswers answers({wxID_OK, wxID_OK, wxID_OK});
    panel->LoadOfflineFile(folder.Path("none.txt"));
    panel->LoadOfflineFile(folder.Write("empty.txt", "inst"));
    panel->LoadBootstrap(folder.Path());
    EXPECT_EQ(panel->GetOfflineScripts().path, folder.Path("one.txt"));
}

TEST_F(PanesScriptorium, MenuOffersWhatTheSourceAllows) {
    Open();
    const TestFolder folder;
    const auto menu = [&](int event) {
        panel->SelectScript(2, 15, 1000, event);
        std::string labels;
        // Separators have no label and show up as an empty entry between two semicolons.
        const std::unique_ptr<wxMenu> built = panel->BuildContextMenu(panel->tree->GetSelection());
        for (const wxMenuItem* item : built->GetMenuItems())
            labels += item->GetItemLabelText().utf8_string() + ";";
        return labels;
    };
    const std::string file = "scrp 2 15 1000 9\nendm";
    // The comma writes the file first and then passes the folder, so the script is there when the
    // folder is read.
    panel->LoadBootstrap((folder.Write("a.cos", file), folder.Path()));
    EXPECT_EQ(menu(-1), "Find All References to 2 15 1000;;Export Scripts to COS File…;");
    EXPECT_EQ(menu(9), "Find All References to 2 15 1000;;Show COS File in File Manager;;Delete Script;");
    // The same file opened by itself offers neither deletion nor the way to the file manager.
    panel->LoadOfflineFile(folder.Path("a.cos"));
    EXPECT_EQ(menu(9), "Find All References to 2 15 1000;");
    EXPECT_EQ(panel->BuildContextMenu(panel->tree->GetRootItem()), nullptr);
}

TEST_F(PanesScriptorium, AnExportFromAFileNeverTakesScriptsOfAGame) {
    FakeEngine engine;
    ASSERT_TRUE(ShowRobotOf(engine));
    // The game has the same script with a different body, so scripts from the wrong source would
    // be easy to export unnoticed.
    InstallScripts(engine, {{{2, 15, 1000, 9}, "stop"}});
    const TestFolder folder;
    panel->LoadOfflineFile(folder.Write("saved.txt", "scrp 2 15 1000 9\nendm"));
    panel->SelectScript(2, 15, 1000, -1);
    const std::unique_ptr<wxMenu> menu = panel->BuildContextMenu(panel->tree->GetSelection());
    // The menu was built for the file, but the panel has turned to the game before the export is
    // written. It must then end with a message and leave no file.
    panel->CallAfter([this] { panel->ResetForGameChange(false); }); // a file opens over the question
    wxCommandEvent choice(wxEVT_MENU, CommandId::ScriptoriumExportSpecies);
    wxTEST_DIALOG(menu->ProcessEvent(choice), FileDialogAnswer(folder.Path("robot.cos")),
                  wxExpectModal<wxMessageDialog>(wxID_OK));
    EXPECT_FALSE(wxFileExists(folder.Path("robot.cos")));
}

TEST_F(PanesScriptorium, ADeletionThatComesLateIsSeen) {
    FakeEngine engine;
    ASSERT_TRUE(ShowRobotOf(engine));
    // The answer takes longer than the panel waits for a deletion, so the error comes first and
    // the script goes later.
    engine.AnswerWith("scrx 2 15 1000 9", {.delayMs = 6000});
    ModalAnswers answers({wxID_YES});
    panel->DeleteSelectedScript();
    // The species list may change only after the request has arrived. Otherwise the panel could
    // see the script gone before it was asked to delete it.
    ASSERT_TRUE(engine.WaitForRequest("execute\nscrx 2 15 1000 9"));
    engine.Answer("gids spcs 2 15 1000", "1");
    EXPECT_TRUE(WaitUntil([&] { return !frame.errors.empty(); }, 10000));
    EXPECT_EQ(frame.errors, "Failed to delete script 2 15 1000 9: The game did not answer in time. It may "
                            "still delete the script.\n");
    const std::string without = "Scriptorium|.2|..15|...1000: Robot|....1 [Activate 1]<|.3|";
    // Nobody refreshes here: the panel has to look again by itself after the late deletion.
    EXPECT_TRUE(WaitUntil([&] { return Tree() == without; }, 10000)) << Tree();
}
