/*
 * Drives the search and reference windows of the real main window against a FakeEngine that
 * answers the requests of the application. A test sets the engine's answers, starts a search, then
 * waits for the status text and reads the rows of the hit list. Most of the cases turn on when
 * found scripts may be used again: another world, another run of the game, an injection or a saved
 * file must each have its effect. The rest cover cancelling, closing, sorting, focus and opening a
 * hit in the editor.
 */
#include <wx/notebook.h>
#include <wx/stopwatch.h>
#include <wx/uiaction.h>

#include "app/CommandIds.h"
#include "connection/LoadedWorld.h"
#include "panes/ScriptoriumPanel.h"
#include "search/FindReferencesFrame.h"
#include "search/ScriptSearchFrame.h"
#include "support/InstalledScripts.h"
#include "support/MainWindowTest.h"
#include "support/TestFolder.h"

namespace {

// Starts each test with 26 scripts in the engine and the game chosen. The scripts are installed
// before the game is chosen, so they are there from the first request.
class SearchWindows : public MainWindowTest {
protected:
    SearchWindows() {
        // Each of the 25 scripts has one "targ" and an ENUM with its own species, so "targ" gives
        // 25 hits while "enum 3 1 7" gives a single one.
        for (int species = 1; species <= 25; ++species)
            scripts[{2, 21, species, 9}] =
                "inst,setv va00 targ,enum 3 1 " + std::to_string(species) + ",next";
        scripts[{3, 1, 0, 1}] = "rtar 3 1 5,stop";
        InstallScripts(engine, scripts);
        Choose(CommandId::FileGameC3DS);
    }

    void SearchFor(const wxString& text) {
        window = frame->ShowScriptSearchWindow();
        Find<wxTextCtrl>(window->GetChildren(), [](auto&) { return true; })->SetValue(text);
        Press("Search");
    }
    void Press(const wxString& label) { Click(*Control<wxButton>(label), wxEVT_BUTTON); }
    // Gives null if no control of the type has exactly this label, which Says relies on while it
    // waits.
    template <typename Wanted>
    Wanted* Control(const wxString& label) {
        return Find<Wanted>(window->GetChildren(),
                            [&](const auto& found) { return found.GetLabel() == label; });
    }
    // Sends the event straight to the control and returns once it is handled. The control's own
    // state stays as it was, so a checkbox needs SetValue first.
    static void Click(wxWindow& control, wxEventType type, int state = 0) {
        wxCommandEvent event(type, control.GetId());
        event.SetEventObject(&control);
        event.SetInt(state);
        control.ProcessWindowEvent(event);
    }
    // The whole label must be equal, so a text without "(cached)" also proves that the scripts
    // were not taken from the cache.
    bool Says(const wxString& text) {
        return WaitUntil([&] { return Control<wxStaticText>(text) != nullptr; });
    }
    // Lists are told apart by their number of columns: 4 for text hits and definitions, 5 for
    // references, which also show the command.
    HitList& List(int columns = 4) {
        return *Find<HitList>(window->GetChildren(),
                              [&](auto& list) { return list.GetColumnCount() == columns; });
    }

    FakeEngine engine;
    InstalledScripts scripts;
    // Set by SearchFor or by the test itself. The helpers above use it unchecked, so one of those
    // must come first.
    ScriptHitsFrame* window = nullptr;
};

} // namespace

TEST_F(SearchWindows, ASecondSearchAsksTheGameOnlyForItsWorld) {
    SearchFor("TARG");
    ASSERT_TRUE(Says("Found 25 matches across 25 scripts"));
    EXPECT_EQ(List().GetItemText(24, 0), "2 21 25");
    EXPECT_EQ(List().GetItemText(24, 1), "9 [Timer]");
    EXPECT_EQ(List().GetItemText(24, 2), "3");
    EXPECT_EQ(List().GetItemText(24, 3), "setv va00 targ");

    const auto requests = engine.Requests().size();
    SearchFor("rtar");
    EXPECT_TRUE(Says("Found 1 matches across 1 scripts (cached)"));
    // The one new request is the question which world is loaded. The scripts themselves come from
    // the first search, although it looked for another text.
    EXPECT_TRUE(WaitUntil([&] { return engine.Requests().size() == requests + 1; }));
    EXPECT_EQ(engine.Requests().back(), std::string("execute\n") + worldQuery);

    Choose(CommandId::ScriptoriumRefresh);
    EXPECT_EQ(List().GetItemCount(), 0);
    SearchFor("nothing like this");
    EXPECT_TRUE(Says("No matches found."));
    EXPECT_GT(engine.Requests().size(), requests);
}

TEST_F(SearchWindows, AnotherWorldIsSearchedAnew) {
    // Changes only what the engine will answer. The application is not told and has to notice the
    // other world by itself.
    const auto load = [this](const char* world, const char* code) {
        engine.Answer(worldQuery, world);
        InstallScripts(engine, {{{2, 21, 1, 9}, code}});
    };
    load("500 First World", "setv va00 targ");
    Choose(CommandId::ScriptoriumRefresh);
    SearchFor("va00");
    ASSERT_TRUE(Says("Found 1 matches across 1 scripts"));
    load("900 Reef", "setv va00 1,setv va00 2");
    SearchFor("va00");
    EXPECT_TRUE(Says("Found 2 matches across 1 scripts"));
    // The name is that of the world before and only the number differs, here a lower one. That has
    // to be enough for the scripts to be read again.
    load("800 Reef", "stop"); // as it was saved before
    SearchFor("va00");
    EXPECT_TRUE(Says("No matches found."));

    load("820 Reef", "setv va00 3");
    Choose(CommandId::ScriptoriumRefresh);
    SearchFor("va00");
    ASSERT_TRUE(Says("Found 1 matches across 1 scripts"));
    load("1 Lagoon", "stop");
    // Looking for another world without a new search shows the notice but leaves the old row in
    // place.
    frame->LookForOtherWorld({});
    EXPECT_TRUE(Says("The game has loaded another world since these were found."));
    EXPECT_EQ(List().GetItemCount(), 1);
}

TEST_F(SearchWindows, AGameThatEndsIsToldAndItsScriptsAreNotKept) {
    // Lists 4 1 1 1, which is not installed, before the 26 scripts that are, so 27 are listed.
    std::string list = "GIDS1\n4 1 1 1";
    for (const auto& [script, text] : scripts)
        list += "\n" + ClassifierText(script);
    engine.Answer("gids dump", list);
    // The engine dies at species 21. Species 1 to 20 give the 20 hits; species 21 to 25, 3 1 0 1
    // and 4 1 1 1 are the 7 that could not be read.
    engine.AnswerStarting("sets va00 sorc 2 21 21 9", {.fault = FakeEngine::Fault::Die});
    SearchFor("targ");
    EXPECT_TRUE(Says("Found 20 matches across 20 scripts, 7 scripts could not be read"));
    EXPECT_TRUE(WaitUntil([&] { return Status(ConnectionField).starts_with("Disconnected"); }));
    // The 20 scripts read before the end must not pass for the whole world, so this search reports
    // the failure instead of cached hits.
    SearchFor("targ");
    EXPECT_TRUE(Says("Couldn't connect to the game to search its scripts: The game is no longer running"));
}

TEST_F(SearchWindows, AGameThatWasStartedAgainIsSearchedAnew) {
    SearchFor("targ");
    ASSERT_TRUE(Says("Found 25 matches across 25 scripts"));
    engine.Kill();
    // The world was read completely before the game ended, so its scripts can still be searched
    // without it.
    SearchFor("targ");
    ASSERT_TRUE(Says("Found 25 matches across 25 scripts (cached)"));
    // Uses the folder of the killed engine, which makes it the same game in a new run. Its single
    // script must replace the 25 kept ones.
    FakeEngine again({.folder = engine.Folder()});
    InstallScripts(again, {{{2, 21, 1, 9}, "setv va00 targ"}});
    SearchFor("targ");
    EXPECT_TRUE(Says("Found 1 matches across 1 scripts"));
}

TEST_F(SearchWindows, OnlyHitsOfAnEndedRunGoByThemselves) {
    SearchFor("targ");
    ASSERT_TRUE(Says("Found 25 matches across 25 scripts"));
    engine.Kill();
    FakeEngine again({.folder = engine.Folder()});
    InstallScripts(again, {{{2, 21, 1, 9}, "setv va00 targ"}});
    // No search is started here: the window has to notice the new run and drop its rows unasked.
    EXPECT_TRUE(WaitUntil([&] { return List().GetItemCount() == 0; }));
    EXPECT_TRUE(Says("The game was started again, so its hits are out of date."));

    again.Kill();
    FakeEngine third({.folder = engine.Folder()});
    InstallScripts(third, {{{2, 21, 1, 9}, "setv va00 targ"}});
    // These hits already belong to the third run. When that run is noticed elsewhere later, they
    // must not be taken for hits of the ended one.
    SearchFor("targ");
    ASSERT_TRUE(Says("Found 1 matches across 1 scripts"));
    Wait(2500); // the Scriptorium has noticed the new run, too
    EXPECT_EQ(List().GetItemCount(), 1);
}

TEST_F(SearchWindows, ACancelledSearchKeepsItsRowsAndSaysNoMore) {
    engine.AnswerStarting("gids", {.delayMs = 300});
    engine.AnswerWith("gids dump", {.text = "GIDS1\n2 21 1 9\n", .delayMs = 300});
    SearchFor("targ");
    EXPECT_TRUE(Says("Listing scripts..."));
    Press("Cancel");
    EXPECT_TRUE(Says("Search cancelled."));
    // Longer than the delay of 300 ms, so a late answer to the cancelled search would have changed
    // the text or added rows by now.
    Wait(500);
    EXPECT_TRUE(Says("Search cancelled."));
    EXPECT_EQ(List().GetItemCount(), 0);
    SearchFor("targ");
    EXPECT_TRUE(Says("Found 1 matches across 1 scripts")) << "nothing was kept";
}

TEST_F(SearchWindows, ANewSearchDoesNotFreezeTheWindowUntilTheCancelledOneEnds) {
    engine.AnswerWith("gids dump", {.text = "", .delayMs = 1500});
    SearchFor("targ");
    // The request must have arrived before the answer is replaced. Then the first search is stuck
    // with the slow answer, and the second gets the quick one.
    ASSERT_TRUE(engine.WaitForRequest("execute\ngids dump"));
    engine.Answer("gids dump", "GIDS1\n2 21 1 9\n");
    Press("Cancel");
    const wxStopWatch watch;
    Press("Search");
    // The click is handled within Press, so the time covers the whole handler. Waiting there for
    // the cancelled search would take most of its 1500 ms.
    EXPECT_LT(watch.Time(), 1000);
    EXPECT_TRUE(Says("Found 1 matches across 1 scripts"));
}

TEST_F(SearchWindows, AWindowThatGoesDoesNotWaitForAGameThatHangs) {
    engine.AnswerWith("gids dump", {.delayMs = 2000});
    SearchFor("targ");
    ASSERT_TRUE(engine.WaitForRequest("execute\ngids dump"));
    const wxStopWatch time;
    // Deleting runs the destructor at once, unlike Destroy, so the time includes whatever the
    // destructor waits for.
    delete window;
    EXPECT_LT(time.Time(), 1000);
    Wait(2500); // the search ends without its window
}

TEST_F(SearchWindows, ReferencesAndDefinitionsHaveTheirPages) {
    window = frame->ShowFindReferencesWindow(3, 1, 5, FindReferencesTab::Scripts);
    EXPECT_EQ(window->GetTitle(), "Find References to 3 1 5");
    // The references are the ENUM in 2 21 5 9 and the RTAR in 3 1 0 1.
    ASSERT_TRUE(Says("2 references, 0 script definitions across 2 scripts"));
    EXPECT_EQ(Find<wxNotebook>(window->GetChildren(), [](auto&) { return true; })->GetSelection(), 1);
    EXPECT_EQ(List(5).GetItemText(0, 3), "ENUM");
    EXPECT_EQ(List(5).GetItemText(1, 3), "RTAR");

    auto* wildcards = Control<wxCheckBox>("Include Wildcards");
    wildcards->SetValue(true);
    Click(*wildcards, wxEVT_CHECKBOX, 1);
    // The header "scrp 3 1 0 1" has species 0, which fits 5 only as a wildcard. Its script already
    // counted for the RTAR, so there are still 2 scripts.
    EXPECT_TRUE(Says("2 references, 1 script definitions across 2 scripts (cached)"));
    EXPECT_EQ(List(4).GetItemText(0, 3), "scrp 3 1 0 1");
}

TEST_F(SearchWindows, SortedRowsKeepTheSelection) {
    SearchFor("enum");
    ASSERT_TRUE(Says("Found 25 matches across 25 scripts"));
    HitList& list = List();
    list.Select(2);
    wxListEvent click(wxEVT_LIST_COL_CLICK, list.GetId());
    click.m_col = 0;
    list.ProcessWindowEvent(click);
    // The first click sorts upwards and the second turns the order round. Row 2 holds species 3,
    // which moves to row 25 - 3 = 22, and the selection has to move with it.
    list.ProcessWindowEvent(click);
    EXPECT_EQ(list.GetItemText(0, 0), "2 21 25");
    EXPECT_EQ(list.GetFirstSelected(), 22);
    EXPECT_EQ(list.GetItemText(22, 0), "2 21 3");
}

TEST_F(SearchWindows, TheNextTextCanBeTypedAtOnce) {
    window = frame->ShowScriptSearchWindow();
    auto* field = Find<wxTextCtrl>(window->GetChildren(), [](auto&) { return true; });
    // Simulated keys go to whatever has the focus, so typing must wait until the window is active
    // and the field is ready.
    ASSERT_TRUE(WaitUntil([&] { return window->IsActive() && field->HasFocus(); }));
    wxUIActionSimulator keyboard;
    keyboard.Text("targ");
    keyboard.Char(WXK_RETURN);
    ASSERT_TRUE(Says("Found 25 matches across 25 scripts"));
    EXPECT_TRUE(WaitUntil([&] { return field->HasFocus(); }));
}

TEST_F(SearchWindows, AHitOpensItsScriptAtTheLine) {
    const auto open = [this](long row) {
        wxListEvent activation(wxEVT_LIST_ITEM_ACTIVATED, List().GetId());
        activation.m_itemIndex = row;
        List().ProcessWindowEvent(activation);
    };
    // Gives the script in the active editor and its current line without outer blanks, or an empty
    // text while no editor is open.
    const auto place = [this] {
        CaosEditorPanel* editor = frame->GetActiveCaosEditor();
        if (!editor) return std::string();
        wxStyledTextCtrl& code = *editor->control;
        return ClassifierText(editor->GetScript()) + ": " +
               code.GetLine(code.GetCurrentLine()).Trim().Trim(false).utf8_string();
    };
    SearchFor("enum 3 1 7");
    ASSERT_TRUE(Says("Found 1 matches across 1 scripts"));
    open(0);
    EXPECT_TRUE(WaitUntil([&] { return place() == "2 21 7 9: enum 3 1 7"; })) << place();

    // The scripts of two folders, with the same numbers.
    const TestFolder folder;
    const std::string script = "* A toy\n* of wood\nscrp 2 21 7 9\n";
    folder.Write("one/toy.cos", script + "slow\nendm\n");
    folder.Write("two/toy.cos", script + "inst\nslow\nendm\n");
    for (const char* name : {"one", "two"}) {
        frame->GetScriptoriumPanel()->LoadBootstrap(wxString::FromUTF8((folder.path / name).string()));
        frame->InvalidateScriptCaches();
        SearchFor("slow");
        ASSERT_TRUE(Says("Found 1 matches across 1 scripts (cached)"));
        open(0);
        EXPECT_EQ(place(), "2 21 7 9: slow");
        // Both folders give the same classifier and the same line, so only the path tells whether
        // the editor shows the file of the folder searched last.
        EXPECT_NE(frame->GetActiveCaosEditor()->GetOrigin().path.Find(name), wxNOT_FOUND);
    }
}

TEST_F(SearchWindows, TheHitsOfAGameStayWhileItsScriptsAreInjected) {
    SearchFor("targ");
    ASSERT_TRUE(Says("Found 25 matches across 25 scripts"));
    frame->NewCaosScript("", true)->control->SetText("scrp 2 21 30 9\nsetv va00 targ\nendm\n");
    // The engine's answers include the new script before the injection, so the next search can
    // find 25 + 1 hits.
    scripts[{2, 21, 30, 9}] = "setv va00 targ";
    InstallScripts(engine, scripts);
    Choose(CommandId::InjectEvent);
    EXPECT_TRUE(Says("Scripts have changed since these were found."));
    // An injection only marks the hits as out of date. The rows stay until the next search.
    EXPECT_EQ(List().GetItemCount(), 25);
    SearchFor("targ");
    EXPECT_TRUE(Says("Found 26 matches across 26 scripts"));
}

TEST_F(SearchWindows, TheHitsOfABootstrapFolderStayWhileItsScriptsAreSaved) {
    const TestFolder folder;
    for (const std::string species : {"1", "2", "3"})
        folder.Write(species + ".cos", "scrp 2 21 " + species + " 9\nslow\nendm\n");
    frame->GetScriptoriumPanel()->LoadBootstrap(folder.Path());
    frame->InvalidateScriptCaches();
    SearchFor("slow");
    List().Select(1);
    frame->ShowScriptInScriptorium(2, 21, 2, 9);
    frame->ScriptoriumFetchScript();
    // Leaves a text in the field that was never searched. The updates below must repeat the search
    // for "slow", not take up this text.
    Find<wxTextCtrl>(window->GetChildren(), [](auto&) { return true; })->SetValue("not searched yet");

    folder.Write("2.cos", "scrp 2 21 2 9\nslow\nslow\nendm\n"); // by somebody else
    frame->GetActiveCaosEditor()->Reload(false);
    // One hit each in 1.cos and 3.cos and two in 2.cos make 4.
    EXPECT_TRUE(Says("Found 4 matches across 3 scripts (cached)"));
    frame->GetActiveCaosEditor()->control->SetText("scrp 2 21 2 9\nstop\nendm\n");
    Choose(CommandId::FileSave);
    EXPECT_TRUE(Says("Found 2 matches across 2 scripts (cached)"));
    // 2 21 2 has lost its last hit, so the row of 2 21 3 moves up to 1. The selection stays at
    // that position.
    EXPECT_EQ(List().GetItemText(1, 0), "2 21 3");
    EXPECT_EQ(List().GetFirstSelected(), 1);

    // A file in a tab of its own is one of them, too.
    wxString error;
    frame->GetActiveCaosEditor()->control->SetText("scrp 2 21 4 9\nstop\nendm\n");
    EXPECT_TRUE(frame->GetActiveCaosEditor()->SaveToFile(folder.Path("new.cos"), error)) << error;
    SearchFor("stop");
    // The hits are in 2.cos, saved above, and in new.cos, which was written from the editor and
    // not loaded with the folder.
    EXPECT_TRUE(Says("Found 2 matches across 2 scripts (cached)"));

    // An injection reads the folder again.
    folder.Write("friend.cos", "scrp 2 21 5 9\nstop\nendm\n");
    Choose(CommandId::InjectEvent);
    // friend.cos was written behind the application's back. The repeated search for "stop" finds
    // it as the third script.
    EXPECT_TRUE(Says("Found 3 matches across 3 scripts (cached)"));

    Choose(CommandId::ScriptoriumSourceEngine);
    EXPECT_EQ(List().GetItemCount(), 0);
}
