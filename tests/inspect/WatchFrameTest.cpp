/*
 * Tests watch windows, which ask a fake engine for the values of their expressions again and again
 * and show the source of the script that their agent is running. A changed reply shows up in a
 * later cycle, so the tests set the reply first and then wait for the list or the source view.
 * Dialogs and questions are answered by objects that must exist before the call that opens them.
 */
#include <wx/listctrl.h>
#include <wx/menu.h>
#include <wx/textdlg.h>
#include <wx/uiaction.h>

#include "connection/SfcProtocol.h"
#include "frame/AppController.h"
#include "inspect/InspectedGameTest.h"
#include "inspect/WatchFrame.h"
#include "inspect/WatchSourceView.h"
#include "support/DialogUser.h"
#include "window/CodeText.h"

class InspectWatchFrame : public InspectedGameTest {
protected:
    // Built with the program's own WatchRequests, and valid for agent 34 only; a window with
    // another target needs other text. The member script is made from it and must stay below it,
    // since members are initialised in order of declaration.
    const std::string turn = WatchRequests{GameVersion::C3, {2, 15, 1000, 34}, ""}.TargetPrefix();
    const std::string script = turn + " doif targ = null";
    static constexpr char source[] = "sets va00 sorc 2 15 1000 9";

    WatchFrame& Open(int unid = 34) {
        frame->CreateWatchWindow(2, 15, 1000, unid);
        return *dynamic_cast<WatchFrame*>(frame->GetChildren().back());
    }

    // Each value ends with a semicolon, so empty ones stay visible: ";;red;" is three rows, two of
    // them empty.
    static std::string Values(const WatchFrame& window) {
        std::string values;
        for (int row = 0; row < window.list->GetItemCount(); ++row)
            values += window.list->GetItemText(row, 1).utf8_string() + ";";
        return values;
    }
    static bool WaitForValues(const WatchFrame& window, const std::string& values) {
        return WaitUntil([&] { return Values(window) == values; });
    }
};

TEST_F(InspectWatchFrame, ValuesComeTogetherOrOneByOne) {
    // One request brings both values, divided by ~!WD!~.
    engine.AnswerStarting("inst\ntarg agnt 34", {"X: 1~!WD!~34"});
    WatchFrame& window = Open();
    EXPECT_EQ(window.GetTitle(), "Watch - <2,15,1000> [targ agnt 34]");
    EXPECT_EQ(Values(window), "...;...;");
    EXPECT_TRUE(WaitForValues(window, "X: 1;34;"));

    // The reply scripted above has two values, too few for four expressions. Now each is asked for
    // by itself, and an error stays in its own row. The first expression has no reply of its own
    // here and shows as empty.
    window.AddExpression({"Wrong", "outv"});
    window.AddExpression({"Cannot be sent", wxString::FromUTF8("outs \"\xE6\x97\xA5\"")});
    engine.Answer(turn + " outv unid", "34");
    engine.Answer(turn + " outv", "", 5);
    EXPECT_TRUE(WaitUntil([&] { return Values(window).starts_with(";34;Error 5;Remove or replace"); }))
        << Values(window);

    engine.Kill();
    EXPECT_TRUE(WaitUntil([&] { return Values(window).starts_with("(no response);"); })) << Values(window);
    window.Close(); // in the middle of a cycle
    // Time for whatever the cycle left pending; it must not touch the closed window.
    Wait(1200);
}

TEST_F(InspectWatchFrame, AValueBecomesACommandThatPrintsIt) {
    WatchFrame& window = Open();
    // A bare value gets outv, a quoted text outs. va07 is read through dbg# 7, but not in a longer
    // command that sets it first. Whole commands and unknown words pass unchanged, and the name
    // stays as typed.
    for (const auto& [typed, sent] : {std::pair("ov00", "outv ov00"),
                                      {"chem 125", "outv chem 125"},
                                      {"VA07", "outv dbg# 7"},
                                      {"outv va07", "outv dbg# 7"},
                                      {"setv va07 1 outv va07", "setv va07 1 outv va07"},
                                      {"\"a\"", "outs \"a\""},
                                      {"outv posx outs \" m\"", "outv posx outs \" m\""},
                                      {"nonsense", "nonsense"}}) {
        const DialogUser<wxTextEntryDialog> user([typed](wxTextEntryDialog& dialog) {
            dialog.SetValue(typed);
            return wxID_OK;
        });
        window.PromptAddExpression();
        EXPECT_EQ(window.Expressions().back().caos, sent);
        EXPECT_EQ(window.Expressions().back().name, typed);
    }
}

TEST_F(InspectWatchFrame, AValueCanBeAText) {
    // outv refuses a text, and the window then has to try outs for the same expression.
    engine.Answer(turn + " outv ov00", "Incompatible type: Decimal expected but String given.");
    engine.Answer(turn + " outs ov00", "red");
    WatchFrame& window = Open();
    const DialogUser<wxTextEntryDialog> user([](wxTextEntryDialog& dialog) {
        dialog.SetValue("ov00");
        return wxID_OK;
    });
    window.PromptAddExpression();
    EXPECT_TRUE(WaitForValues(window, ";;red;")) << Values(window);
}

TEST_F(InspectWatchFrame, TheSourceViewFollowsTheRunningScript) {
    const std::string body = "setv va00 1,outs \"a,\xE9\",\nkill targ";
    const auto run = [&](int position) {
        engine.AnswerStarting(script, {"1 2 15 1000 9 " + std::to_string(position) + " "});
    };
    engine.AnswerStarting(source, {std::to_string(body.size()) + " " + body});
    // kill starts at 24, but the position given is 22, the comma before the line break; the mark
    // must still land on kill.
    run(static_cast<int>(body.find("kill")) - 2);
    WatchFrame& window = Open();
    WatchSourceView& view = *window.source;
    // IndicatorEnd gives the end of the run around a position, marked or not. If position 0 is
    // unmarked, the end of that run is where the mark begins.
    const auto markedText = [&] {
        const int start = view.IndicatorValueAt(4, 0) ? 0 : view.IndicatorEnd(4, 0);
        return GetCodeBytes(view, start, view.IndicatorEnd(4, start));
    };
    EXPECT_TRUE(WaitUntil([&] { return markedText() == "kill"; })) << GetCodeBytes(view);
    run(0);
    EXPECT_TRUE(WaitUntil([&] { return markedText() == "setv"; })) << markedText();
    // The script stayed the same while the position moved, so its source is fetched only once.
    EXPECT_EQ(std::ranges::count_if(
                  engine.Requests(),
                  [](const auto& text) { return text.starts_with(std::string("execute\n") + source); }),
              1);

    const auto menu = window.BuildContextMenu();
    // The target exists but runs no script; the bare 0 further down means that there is no target.
    engine.AnswerStarting(script, {"1 -1 -1 -1 -1 -1 "});
    EXPECT_TRUE(WaitUntil([&] { return GetCodeText(view) == "Currently not in a script"; }));
    Choose(*menu, "Open Script in Editor"); // the one that was shown when the menu opened
    EXPECT_TRUE(WaitUntil([this] { return frame->GetCaosEditorCount() == 1; }));
    engine.AnswerStarting(script, {"0"});
    EXPECT_TRUE(WaitUntil([&] { return GetCodeText(view).empty(); }));
    run(0);
    EXPECT_TRUE(WaitUntil([&] { return markedText() == "setv"; }));
}

TEST_F(InspectWatchFrame, TheSourceViewShowsWhatWasInjected) {
    const auto install = [&](const std::string& body) {
        engine.AnswerStarting(source, {std::to_string(body.size()) + " " + body});
    };
    install("kill targ");
    engine.AnswerStarting(script, {"1 2 15 1000 9 0 "});
    WatchFrame& window = Open();
    WatchSourceView& view = *window.source;
    EXPECT_TRUE(WaitUntil([&] { return GetCodeBytes(view).find("kill") != std::string::npos; }));
    Choose(*window.BuildContextMenu(), "Open Script in Editor");
    ASSERT_TRUE(WaitUntil([this] { return frame->GetCaosEditorCount() == 1; }));

    // Changed before the injection, because the injection is what makes the view fetch the source
    // again while the same script goes on running.
    install("slow");
    SetCodeText(*frame->NewCaosScript("", true)->control, "scrp 2 15 1000 9\nslow\nendm\n");
    Choose(CommandId::InjectEvent);
    EXPECT_TRUE(WaitUntil([&] { return GetCodeBytes(view).find("slow") != std::string::npos; }))
        << GetCodeBytes(view);
    // Script 2 15 1000 9 now has two editors. The first is brought up to date, and no third is
    // opened.
    Choose(*window.BuildContextMenu(), "Open Script in Editor");
    wxStyledTextCtrl& open = *frame->GetCaosEditor(0)->control;
    EXPECT_TRUE(WaitUntil([&] { return GetCodeBytes(open).find("slow") != std::string::npos; }))
        << GetCodeBytes(open);
    EXPECT_EQ(frame->GetCaosEditorCount(), 2);
}

TEST_F(InspectWatchFrame, AnAgentBelongsToItsGame) {
    FakeEngine village({.gameName = "Creatures Village"});
    // Both engines could answer for agent 34, so only the window itself can keep the second one
    // from being asked.
    for (FakeEngine* each : {&engine, &village}) {
        each->AnswerStarting("inst\ntarg agnt 34", {"X: 1~!WD!~34"});
        each->AnswerStarting("inst\noutv totl", {"812~!WD!~X: 2"});
    }
    const WatchFrame& agent = Open();
    EXPECT_TRUE(WaitForValues(agent, "X: 1;34;"));
    Choose(CommandId::FileGameCV);
    // Checked without a wait: the rows must change with the switch, not with a reply.
    EXPECT_EQ(Values(agent), "(waits for Docking Station);(waits for Docking Station);");
    const WatchFrame& world = Open(globalWatch);
    EXPECT_TRUE(WaitForValues(world, "812;X: 2;"));
    EXPECT_TRUE(std::ranges::none_of(village.Requests(), [](const std::string& text) {
        return text.find("agnt 34") != std::string::npos;
    }));

    Choose(CommandId::FileGameC3DS);
    EXPECT_TRUE(WaitForValues(agent, "X: 1;34;"));
}

TEST_F(InspectWatchFrame, EachGameIsAskedInItsLanguage) {
    FakeEngine legacy(
        {.transport = FakeEngine::Transport::SfcCaos, .port = CreatureConnection::firstEnginePort});
    legacy.Answer("dde: putv totl 0 0 0", "12|");
    engine.AnswerStarting("inst\noutv totl", {"812~!WD!~X: 2~!WD!~5"});
    WatchFrame& world = Open(globalWatch);
    world.AddExpression({"Mine", "outv 5"});
    EXPECT_TRUE(WaitForValues(world, "812;X: 2;5;"));
    Choose(CommandId::FileGameC2);
    // Under Creatures 2 the list has one preset value. The row added under Creatures 3 waits, and
    // is back with its 5 after the return.
    EXPECT_TRUE(WaitForValues(world, "12;(waits for Creatures 3 / Docking Station);")) << Values(world);
    Choose(CommandId::FileGameC3DS);
    EXPECT_TRUE(WaitForValues(world, "812;X: 2;5;")) << Values(world);
}

TEST_F(InspectWatchFrame, ReplacesNoSetOfAnotherWindowUnasked) {
    const auto save = [](const WatchFrame& window, const char* name) {
        const DialogUser<wxTextEntryDialog> user([name](wxTextEntryDialog& dialog) {
            dialog.SetValue(name);
            return wxID_OK;
        });
        wxCommandEvent click(wxEVT_BUTTON);
        Find<wxButton>(window.GetChildren(), [](const wxButton& button) {
            return button.GetLabel() == "Save...";
        })->ProcessWindowEvent(click);
    };
    WatchFrame& first = Open();
    WatchFrame& second = Open(globalWatch);
    // Names that differ only in case are two sets: Norns is at index 0 and norns at 1.
    save(first, "Norns");
    save(first, "norns");
    EXPECT_EQ(first.setChoice->GetStringSelection(), "norns");
    first.AddExpression({"Mine", "outv 5"});
    save(first, "norns"); // its own

    // The second window is refused once, then takes the set over: 3 expressions become 2. From
    // then on the first window has to ask as well, and the last No leaves the 2 in place.
    ModalAnswers answers{wxID_NO, wxID_YES, wxID_NO};
    save(second, "norns");
    EXPECT_EQ(preferences.watchSets.at(1).expressions.size(), 3U);
    save(second, "norns");
    EXPECT_EQ(preferences.watchSets.at(1).expressions.size(), 2U);
    save(first, "norns"); // no longer
    EXPECT_EQ(preferences.watchSets.at(1).expressions.size(), 2U);
}

TEST_F(InspectWatchFrame, TheMouseWheelLoadsNoSet) {
    preferences.watchSets = {{"a", {{"A", "outv 1"}}}, {"b", {{"B", "outv 2"}}}};
    WatchFrame& window = Open();
    // SetSelection sends no event, so the list keeps its two rows. Had the wheel worked, a set
    // with a single row would be loaded.
    window.setChoice->SetSelection(0);
    Settle();
    const wxRect place = window.setChoice->GetScreenRect();
    wxUIActionSimulator().MouseMove(place.GetPosition() + place.GetSize() / 2);
    Settle();
    // Under X11 button 5 is the wheel turned down, for which wxUIActionSimulator has no call.
    // wxEXEC_BLOCK waits until the three clicks are sent.
    wxExecute("xdotool click --repeat 3 --delay 50 5", wxEXEC_BLOCK);
    Settle();
    EXPECT_EQ(window.setChoice->GetSelection(), 0);
    EXPECT_EQ(window.list->GetItemCount(), 2);
}

TEST_F(InspectWatchFrame, TheMenuFitsTheTarget) {
    const auto has = [](WatchFrame& window, const char* label) {
        return window.BuildContextMenu()->FindItem(label) != wxNOT_FOUND;
    };
    WatchFrame& world = Open(-1);
    EXPECT_EQ(world.GetTitle(), "Watch - Global");
    EXPECT_FALSE(has(world, "Show Source View"));
    EXPECT_FALSE(has(world, "Watch Next Agent of This Type"));
    Choose(CommandId::DebugCloseAllWatches);
    // A closed top-level window is destroyed later and may still be among the children, so the
    // test looks for one that is shown.
    EXPECT_FALSE(Find<WatchFrame>(frame->GetChildren(), [](const auto& window) { return window.IsShown(); }));

    WatchFrame& agent = Open();
    EXPECT_TRUE(has(agent, "Follow Agent's Code"));
    EXPECT_TRUE(has(agent, "Track Agent"));
    engine.AnswerStarting("doif agnt 34", {"35"});
    Choose(*agent.BuildContextMenu(), "Watch Next Agent of This Type");
    EXPECT_EQ(agent.GetTitle(), "Watch - <2,15,1000> [targ agnt 35]");
}

TEST_F(InspectWatchFrame, ItsKeysWorkAtOnce) {
    engine.AnswerStarting("doif agnt 34", {"35"});
    WatchFrame& window = Open();
    // Simulated keys go to the window that has the focus, so it must be active first.
    ASSERT_TRUE(WaitUntil([&] { return window.IsActive(); }));
    wxUIActionSimulator().Char('Y');
    EXPECT_TRUE(WaitUntil([&] { return window.GetTitle().EndsWith("[targ agnt 35]"); })) << window.GetTitle();

    // Text that was meant for another window.
    engine.AnswerStarting("doif agnt 35", {"36"});
    const int rows = window.list->GetItemCount();
    // Taken as single keys, the y would step on to agent 36 and Backspace could remove a row; as
    // part of typed text neither may happen.
    wxUIActionSimulator().Text("posy");
    wxUIActionSimulator().Char(WXK_BACK);
    Wait(300);
    EXPECT_TRUE(window.GetTitle().EndsWith("[targ agnt 35]")) << window.GetTitle();
    EXPECT_EQ(window.list->GetItemCount(), rows);
}
