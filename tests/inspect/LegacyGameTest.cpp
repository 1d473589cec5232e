/*
 * Runs the inspection windows against a fake Creatures 2, whose replies carry a | at the end or on
 * both sides that must not reach the display. The engine has to exist before the command that
 * connects to it, and its replies are set before the windows open.
 */
#include <wx/listctrl.h>
#include <wx/treectrl.h>

#include "app/CommandIds.h"
#include "connection/SfcProtocol.h"
#include "inspect/AgentInspectorPanel.h"
#include "inspect/AgentList.h"
#include "inspect/DebugMonitorPanel.h"
#include "inspect/WatchFrame.h"
#include "inspect/WatchSourceView.h"
#include "support/MainWindowTest.h"
#include "window/CodeText.h"

// Not based on InspectedGameTest, because that connects to an engine of another game in its
// constructor.
class InspectLegacyGame : public MainWindowTest {
protected:
    template <typename Panel>
    Panel& FindPanel() {
        return *Find<Panel>(frame->GetChildren(), [](const auto&) { return true; });
    }
};

// Creatures 2 has words of its own and puts marks into its replies.
TEST_F(InspectLegacyGame, AllWindowsUnderstandIt) {
    FakeEngine engine(
        {.transport = FakeEngine::Transport::SfcCaos, .port = CreatureConnection::firstEnginePort});
    engine.Answer("dbg: poll", "[2 15 1000 9 12] bounce\n|");
    engine.Answer(BuildAgentListQuery(GameVersion::C2), "|2 15 1000 42 2 15 1000 43 |");
    engine.AnswerStarting("inst\ntarg agnt 42", {"X: 1~!WD!~42|"});
    // After the leading 1 come the script, 2 15 1000 9, and the offset 12 in it.
    engine.AnswerStarting("targ agnt 42 doif targ eq null", {"|1 2 15 1000 9 12 |"});
    // Unlike the reply to a sorc request, this one has no length in front.
    engine.Answer("dde: scrp 2 15 1000 9", "|setv va00 1,stop|");
    Choose(CommandId::FileGameC2);
    ASSERT_EQ(Status(ConnectionField), "Connected: Creatures 2");

    frame->ShowDebugMonitor();
    frame->ShowAgentInspector();
    frame->CreateWatchWindow(2, 15, 1000, 42);
    const WatchFrame& watch = FindPanel<WatchFrame>();
    EXPECT_TRUE(WaitUntil([&] { return watch.list->GetItemText(1, 1) == "42"; }));
    EXPECT_TRUE(WaitUntil([&] { return watch.source->GetBody() == "setv va00 1,stop"; }))
        << watch.source->GetBody();
    const std::string lines = GetCodeBytes(*FindPanel<DebugMonitorPanel>().output);
    EXPECT_TRUE(lines.starts_with("bounce")) << lines;
    const wxTreeCtrl& tree = *FindPanel<AgentInspectorPanel>().tree;
    // One family, one genus, one type and two agents make 5.
    EXPECT_TRUE(WaitUntil([&] { return tree.GetCount() == 5; })) << tree.GetCount();
}

TEST_F(InspectLegacyGame, NothingUnderThePointerHasNoScript) {
    FakeEngine engine(
        {.transport = FakeEngine::Transport::SfcCaos, .port = CreatureConnection::firstEnginePort});
    engine.AnswerStarting("doif hots eq null stop", {"|"});
    Choose(CommandId::FileGameC2);
    frame->CreateWatchWindow(0, 0, 0, hotspotWatch);
    // An empty view proves nothing until the request has gone out and its reply has been handled,
    // hence the wait and the Settle.
    EXPECT_TRUE(WaitUntil([&] { return engine.Requests().back().starts_with("doif hots eq null stop"); }));
    Settle();
    EXPECT_EQ(GetCodeBytes(*FindPanel<WatchFrame>().source), "");
}
