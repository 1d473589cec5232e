/*
 * Drives the debug monitor in the real main window with a fake engine that hands out the same
 * reply at each poll until a test changes it. Polled lines go into the output control; the context
 * of a line, a script and an offset, leads through the context menu to that script's source in an
 * editor. Since the same lines can arrive again, checks often wait for a state or compare only the
 * start of the text.
 */
#include <wx/menu.h>
#include <wx/textctrl.h>
#include <wx/timer.h>
#include <wx/uiaction.h>

#include "inspect/DebugMonitorPanel.h"
#include "inspect/InspectedGameTest.h"
#include "window/CodeText.h"

class InspectDebugMonitor : public InspectedGameTest, public testing::WithParamInterface<Layout> {
protected:
    InspectDebugMonitor() : InspectedGameTest(GetParam()) {}

    std::string Lines() { return GetCodeText(*FindPanel<DebugMonitorPanel>().output).utf8_string(); }
};
// Each test runs twice, once with child windows and once docked.
INSTANTIATE_TEST_SUITE_P(Inspect, InspectDebugMonitor, testing::Values(ChildWindows, Docked));

TEST_P(InspectDebugMonitor, AsksTheEngineOnlyWhileItIsShown) {
    EXPECT_FALSE(WasAsked("dbg: poll"));
    engine.Answer("dbg: poll", "hello\nbye\n");
    frame->ShowDebugMonitor();
    EXPECT_TRUE(WaitUntil([&] { return Lines() == "hello\nbye"; }));
    EXPECT_EQ(CountRequests("dbg: ctag 1"), 1);

    frame->ToggleDebugMonitor();
    EXPECT_TRUE(WaitUntil([&] { return CountRequests("dbg: ctag 0") == 1; }));
    // Counted only after ctag 0 has arrived, so that a poll sent before it is not taken for a late
    // one.
    const auto polls = CountRequests("dbg: poll");
    Wait(1300);
    EXPECT_EQ(CountRequests("dbg: poll"), polls);

    frame->ToggleDebugMonitor(); // the same lines are still there
    // A new poll may already have added the same lines once more, so only the first nine
    // characters count.
    EXPECT_EQ(Lines().substr(0, 9), "hello\nbye");
    EXPECT_TRUE(WaitUntil([&] { return CountRequests("dbg: ctag 1") == 2; }));
    frame->Close();
    EXPECT_TRUE(WaitUntil([&] { return CountRequests("dbg: ctag 0") == 2; }));
}

TEST_P(InspectDebugMonitor, AnotherEngineIsAskedForContextToo) {
    FakeEngine village({.gameName = "Creatures Village"});
    village.Answer("outv eame \"engine_orvane_edition\"", "7");
    Choose(CommandId::FileGameCV);
    frame->ShowDebugMonitor();
    ASSERT_TRUE(WaitUntil([&] { return village.Requests().back() == "execute\ndbg: poll"; }));
    Settle(); // no request is under way that would fail
    // WasAsked looks at the fixture's engine only. The setting belongs to an engine, so the new
    // one gets ctag 1 and the one left behind gets ctag 0 as its last request.
    Choose(CommandId::FileConnectAuto);
    EXPECT_TRUE(WaitUntil([&] { return WasAsked("dbg: ctag 1"); }));
    EXPECT_EQ(village.Requests().back(), "execute\ndbg: ctag 0");
}

TEST_P(InspectDebugMonitor, ALineLeadsToTheStatementThatWroteIt) {
    const std::string source = "setv va00 1,dbg: outs \"kicked\",stop";
    // Offset 12 is the d of dbg:, right after the eleven characters of the first statement and its
    // comma.
    engine.Answer("dbg: poll", "[2 15 1000 9 12] kicked\nplain");
    // The reply to a sorc request is the length of the source, a blank and the source itself.
    engine.AnswerStarting("sets va00 sorc 2 15 1000 9", {std::to_string(source.size()) + " " + source});
    frame->ShowDebugMonitor();
    ASSERT_TRUE(WaitUntil([&] { return Lines().starts_with("kicked\nplain"); }));
    auto& monitor = FindPanel<DebugMonitorPanel>();
    EXPECT_FALSE(monitor.BuildContextMenu(1)->IsEnabled(CommandId::DebugMonitorOpenScript));
    EXPECT_FALSE(monitor.BuildContextMenu(-1)->IsEnabled(CommandId::DebugMonitorOpenScript));

    Choose(*monitor.BuildContextMenu(0), "Open Script");
    ASSERT_TRUE(WaitUntil([&] { return frame->GetCaosEditorCount() == 1; }));
    CaosEditorPanel& editor = *frame->GetCaosEditor(0);
    const auto line = [&] { return GetCodeLine(*editor.control, editor.control->GetCurrentLine()); };
    EXPECT_NE(line().find("dbg: outs \"kicked\""), std::string::npos) << line();
    // Moves the caret away, so that the second opening has to find the line again in the same
    // editor.
    editor.control->GotoPos(0);
    Choose(*monitor.BuildContextMenu(0), "Open Script");
    EXPECT_TRUE(WaitUntil([&] { return line().find("kicked") != std::string::npos; }));
    EXPECT_EQ(frame->GetCaosEditorCount(), 1);
}

TEST_P(InspectDebugMonitor, OfEqualStatementsTheOneThatWroteTheLine) {
    const std::string source = "dbg: outs \"a\",inst,dbg: outs \"a\",stop";
    // The offset is 19, the second of two equal statements; a search by text would stop at the
    // first.
    engine.Answer("dbg: poll", "[2 15 1000 9 " + std::to_string(source.rfind("dbg:")) + "] a");
    engine.AnswerStarting("sets va00 sorc 2 15 1000 9", {std::to_string(source.size()) + " " + source});
    frame->ShowDebugMonitor();
    ASSERT_TRUE(WaitUntil([&] { return Lines().starts_with("a"); }));
    Choose(*FindPanel<DebugMonitorPanel>().BuildContextMenu(0), "Open Script");
    ASSERT_TRUE(WaitUntil([&] { return frame->GetCaosEditorCount() == 1; }));
    EXPECT_EQ(frame->GetCaosEditor(0)->control->GetCurrentLine(), 3);
}

TEST_P(InspectDebugMonitor, NoTipCoversTheMenuOfALine) {
    engine.Answer("dbg: poll", "[2 15 1000 9 12] kicked");
    frame->ShowDebugMonitor();
    ASSERT_TRUE(WaitUntil([&] { return Lines().starts_with("kicked"); }));
    engine.Answer("dbg: poll", ""); // a new line would close the tip
    Wait(1100);
    wxStyledTextCtrl& output = *FindPanel<DebugMonitorPanel>().output;
    wxUIActionSimulator user;
    user.MouseMove(output.ClientToScreen(output.PointFromPosition(2) + wxPoint(2, 5)));
    Wait(50); // the mouse rests there only when the menu is open

    int looks = 0;
    wxTimer timer;
    // The open menu holds up the test's own code, so the checks run from a timer: eight looks 100
    // ms apart, and the last one sends Escape to close the menu.
    timer.Bind(wxEVT_TIMER, [&](wxTimerEvent&) {
        EXPECT_FALSE(output.CallTipActive());
        if (++looks == 8) user.Char(WXK_ESCAPE);
    });
    frame->Bind(wxEVT_MENU_OPEN, [&](wxMenuEvent&) { timer.Start(100); });
    user.MouseClick(wxMOUSE_BTN_RIGHT);
    EXPECT_TRUE(WaitUntil([&] { return looks >= 8; }));
    timer.Stop();
    Settle();
}

TEST_P(InspectDebugMonitor, ReadersKeepTheirPlaceWhenOldLinesGo) {
    std::string lines;
    for (std::size_t i = 10; i < DebugLog::mostLines; ++i)
        lines += "line " + std::to_string(i) + "\n";
    engine.Answer("dbg: poll", lines);
    frame->ShowDebugMonitor();
    auto& monitor = FindPanel<DebugMonitorPanel>();
    wxStyledTextCtrl& output = *monitor.output;
    ASSERT_TRUE(WaitUntil([&] { return output.GetLineCount() > 9000; }));
    // Without this the next poll would add all the lines again.
    engine.Answer("dbg: poll", "");
    output.SetFocus();
    wxUIActionSimulator().Char(WXK_HOME, wxMOD_CONTROL); // who reads does not follow the end
    ASSERT_TRUE(WaitUntil([&] { return monitor.scrollButton->IsShown(); }));
    // Selecting can scroll the view, so the first visible line is set afterwards.
    output.SetSelection(output.PositionFromLine(9890), output.GetLineEndPosition(9890));
    output.SetFirstVisibleLine(9889);
    Settle();

    std::string more;
    for (int i = 0; i < 20; ++i)
        more += "more\n";
    engine.Answer("dbg: poll", more);
    // Fewer than 9000 lines means that the trim has happened; selection and top line must have
    // moved up with their text.
    ASSERT_TRUE(WaitUntil([&] { return output.GetLineCount() < 9000; }));
    Settle();
    EXPECT_EQ(output.GetSelectedText(), "line 9900");
    EXPECT_EQ(GetCodeLine(output, output.GetFirstVisibleLine()), "line 9899");
}

TEST_P(InspectDebugMonitor, TheViewFollowsItsEndUntilTheUserScrollsUp) {
    std::string lines = std::string(500, 'x') + "\n"; // brings a scroll bar that hides the last line
    for (int i = 0; i < 100; ++i)
        lines += "line " + std::to_string(i) + "\n";
    engine.Answer("dbg: poll", lines);
    frame->ShowDebugMonitor();
    auto& monitor = FindPanel<DebugMonitorPanel>();
    wxStyledTextCtrl& output = *monitor.output;
    // One reply has 101 lines, so 200 means that a second one has been added and followed.
    ASSERT_TRUE(WaitUntil([&] { return output.GetLineCount() >= 200; }));
    Wait(200);
    EXPECT_EQ(output.GetFirstVisibleLine() + output.LinesOnScreen(), output.GetLineCount());
    EXPECT_FALSE(monitor.scrollButton->IsShown());

    output.SetFocus();
    wxUIActionSimulator().Char(WXK_HOME, wxMOD_CONTROL);
    EXPECT_TRUE(WaitUntil([&] { return monitor.scrollButton->IsShown(); }));
    const int known = output.GetLineCount();
    // New lines keep coming, but the top line stays where the reader put it.
    EXPECT_TRUE(WaitUntil([&] { return output.GetLineCount() > known; }));
    EXPECT_EQ(output.GetFirstVisibleLine(), 0);
    monitor.filter->SetValue("LINE 42");
    EXPECT_EQ(GetCodeLine(output, 0), "line 42");
    monitor.filter->SetValue("");
    monitor.Clear();
    EXPECT_FALSE(monitor.scrollButton->IsShown());
}

TEST_P(InspectDebugMonitor, AnOpenScriptShowsWhatTheGameHasByNow) {
    const auto install = [&](const std::string& source) {
        engine.AnswerStarting("sets va00 sorc 2 15 1000 9", {std::to_string(source.size()) + " " + source});
    };
    install("inst,dbg: outs \"old\",stop");
    // In the second source below, dbg: stands at 22, so 24 lies in it; in the first one 24 falls
    // into stop.
    engine.Answer("dbg: poll", "[2 15 1000 9 24] new");
    frame->ShowDebugMonitor();
    ASSERT_TRUE(WaitUntil([&] { return Lines().starts_with("new"); }));
    auto& monitor = FindPanel<DebugMonitorPanel>();
    const auto open = [&] { Choose(*monitor.BuildContextMenu(0), "Open Script"); };
    open();
    ASSERT_TRUE(WaitUntil([&] { return frame->GetCaosEditorCount() == 1; }));
    CaosEditorPanel& editor = *frame->GetCaosEditor(0);
    const auto line = [&] { return GetCodeLine(*editor.control, editor.control->GetCurrentLine()); };

    install("setv va00 1,inst,inst,dbg: outs \"new\",stop");
    open();
    EXPECT_TRUE(WaitUntil([&] { return line().find("new") != std::string::npos; })) << line();
    EXPECT_FALSE(editor.IsModified());

    // What the user has written stays, and he is told once.
    Modify(editor);
    const std::string mine = GetCodeBytes(*editor.control);
    install("slow,dbg: outs \"new\",stop");
    open();
    EXPECT_TRUE(WaitUntil([&] { return ErrorOutput().starts_with("Kept your edits to "); }));
    frame->ClearErrorOutput();
    // Opens the same source a second time; with the output cleared, a repeated message would show.
    open();
    Settle();
    EXPECT_EQ(ErrorOutput(), "");
    EXPECT_EQ(GetCodeBytes(*editor.control), mine);

    // Apart from the scrp and endm lines and the comment this is the game's code, so there is
    // nothing to report as kept.
    SetCodeText(*editor.control, "scrp 2 15 1000 9\nwait 1 * mine\nendm\n");
    install("wait 1");
    open();
    Settle();
    EXPECT_EQ(ErrorOutput(), "") << "the game has just this";
    editor.SetModified(false);
}
