/*
 * Runs a PatchCheck against a FakeEngine that plays a Creatures 2 game and checks its states, the
 * scripts it reads and the texts shown for them. Start parses a patch and begins the check with a
 * callback that counts calls; WaitFor then handles pending events until enough calls have come.
 * PatchCheckTexts turns the check into rows and previews.
 */
#include "patch/PatchCheck.h"

#include <chrono>
#include <thread>

#include <wx/app.h>

#include "caos/CAOSSyntax.h"
#include "caos/ClassifierNames.h"
#include "connection/AsyncGameExecutor.h"
#include "connection/C1C2SocketConnection.h"
#include "patch/PatchCheckTexts.h"
#include "patch/PatchParser.h"
#include "support/FakeEngine.h"

using namespace std::chrono_literals;
using GameState = PatchCheck::GameState;

namespace {

class PatchGameCheck : public testing::Test {
protected:
    // The parsed patch is kept in the fixture because Texts needs the same one later. A second
    // call replaces it, so rows should be asked for the latest check.
    std::shared_ptr<PatchCheck> Start(const std::string& text, GameVersion game = GameVersion::C2) {
        patch = WorldPatch::Parse(text);
        return PatchCheck::Start(patch, game, executor, [this] { ++calls; });
    }

    // The answers arrive as pending events, which nobody else handles here. When the time is up it
    // returns without failing, so the tests check the outcome themselves.
    void WaitFor(int expectedCalls, std::chrono::milliseconds time = 10s) {
        const auto end = std::chrono::steady_clock::now() + time;
        while (calls < expectedCalls && std::chrono::steady_clock::now() < end) {
            wxTheApp->ProcessPendingEvents();
            std::this_thread::sleep_for(1ms);
        }
    }

    PatchCheckTexts Texts(const PatchCheck& check) { return {patch, check, names, syntax}; }

    std::string Statuses(const PatchCheck& check) {
        std::string statuses;
        for (const PatchRow& row : Texts(check).ListRows())
            statuses +=
                (row.script + "|" + row.object + "|" + row.kind + "|" + row.status + "\n").utf8_string();
        return statuses;
    }

    AsyncGameExecutor executor;
    WorldPatch::PatchFile patch;
    ClassifierNames names;
    CAOSSyntax syntax;
    int calls = 0;
};

const FakeEngine::Setup creatures2{.transport = FakeEngine::Transport::SfcCaos,
                                   .port = CreatureConnection::firstEnginePort};
// One operation needs a script that is there and the other a place without one.
const std::string twoEdits = "edit 2 3 4 9\n- wait 1\n+ wait 2\nadd 2 3 4 10\ninst\nendm\n";

} // namespace

TEST_F(PatchGameCheck, ReadsTheScriptsOfTheRunningGame) {
    FakeEngine engine(creatures2);
    engine.Answer("dde: scrp 2 3 4 9", "|inst,wait 1|"); // without its end, and between marks
    executor.ConfigureForGame({GameVersion::C2});
    names.speciesNames[{2, 3, 4}] = "Egg";
    const auto check = Start(twoEdits);
    // The answers can't have been taken in yet, as no events have been handled since the start.
    EXPECT_EQ(check->gameState, GameState::Reading);
    EXPECT_EQ(Statuses(*check), "2 3 4 9|Egg [Timer]|Edit|Checking...\n2 3 4 10|Egg|Add|Checking...\n");
    WaitFor(1);
    ASSERT_EQ(check->gameState, GameState::Checked);
    EXPECT_EQ(Statuses(*check), "2 3 4 9|Egg [Timer]|Edit|Would apply\n2 3 4 10|Egg|Add|Would apply\n");
    EXPECT_EQ(Texts(*check).Summarise(), "Checked against Creatures 2.");
    // The marks are gone and the missing endm has been added before the edit was applied.
    EXPECT_EQ(check->statuses[0].after, "inst,wait 2,endm");

    const auto versions = Texts(*check).PreviewRow(1).versions;
    ASSERT_TRUE(versions);
    EXPECT_EQ(versions->first.title, "The game's script (no script)");
    EXPECT_EQ(versions->second.title, "After this patch");
    // The game has no script for the added one, so there is no text from before to open.
    EXPECT_FALSE(Texts(*check).FindScript(1, true));
    const auto before = Texts(*check).FindScript(0, true);
    ASSERT_TRUE(before);
    EXPECT_EQ(before->title, "2 3 4 9 (before)");
    EXPECT_TRUE(before->text.StartsWith("scrp 2 3 4 9\n"));
}

TEST_F(PatchGameCheck, OneFailedReplyFailsTheCheck) {
    FakeEngine engine(creatures2);
    engine.Answer("dde: scrp 2 3 4 9", "no", 1);
    executor.ConfigureForGame({GameVersion::C2});
    const auto check = Start(twoEdits);
    WaitFor(1);
    EXPECT_EQ(check->gameState, GameState::Failed);
    // A check that fails halfway keeps no scripts, so no row is compared with half of the game.
    EXPECT_TRUE(check->scripts.empty());
    EXPECT_EQ(Texts(*check).PreviewRow(0).message,
              "Couldn't read the game's scripts, so there's nothing to compare.");
}

TEST_F(PatchGameCheck, ADroppedCheckIsSilent) {
    FakeEngine engine(creatures2);
    engine.AnswerWith("dde: scrp 2 3 4 9", {.text = "inst,endm", .delayMs = 50});
    executor.ConfigureForGame({GameVersion::C2});
    // The answer takes 50 ms, so the first check is still waiting for it when the next line drops
    // its last owner.
    auto check = Start(twoEdits);
    check = Start("edit 2 3 4 9\n- inst\n+ wait 1\n");
    // Waits for a second call that must not come; the half second leaves the late answer ample
    // time to cause one.
    WaitFor(2, 500ms);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(Statuses(*check), "2 3 4 9|Timer|Edit|Would apply\n");
}

TEST_F(PatchGameCheck, OutdatedChecksAskNothingMore) {
    FakeEngine engine(creatures2);
    // At 5 ms for each answer, a check of the 50 scripts takes at least a quarter of a second.
    engine.AnswerStarting("dde: scrp", {.text = "inst,wait 1,endm", .delayMs = 5});
    executor.ConfigureForGame({GameVersion::C2});
    std::string edits;
    for (int event = 100; event < 150; ++event)
        edits += "edit 2 3 4 " + std::to_string(event) + "\n- wait 1\n+ wait 2\n";
    const auto countRequests = [&] {
        const std::vector<std::string> requests = engine.Requests();
        return std::ranges::count_if(requests,
                                     [](const std::string& text) { return text.starts_with("dde: scrp"); });
    };
    auto check = Start(edits);
    check = Start(edits); // at once, as several merged operations do
    // Lets the second check ask for some of its scripts before the third replaces it.
    WaitFor(1, 50ms);
    check = Start(edits);
    WaitFor(1);
    EXPECT_EQ(check->gameState, GameState::Checked);
    // The last check needs 50 requests itself, so the two outdated ones together may add fewer
    // than 25. Three full checks would make 150.
    EXPECT_LT(countRequests(), 75);
}

TEST_F(PatchGameCheck, NothingIsAskedWithoutNeed) {
    const std::string cob = "cob remove Egg\n- a\n+ b\n";
    // A check for another game ends in its final state at once, without a request.
    EXPECT_EQ(Start(twoEdits + cob, GameVersion::C3)->gameState, GameState::OtherGame);
    const auto check = Start(cob, GameVersion::C1);
    EXPECT_EQ(check->gameState, GameState::Checked);
    EXPECT_EQ(Statuses(*check),
              "Remove script|Egg|Edit|Not checked: only the Creatures 2 launcher applies cob lines\n");
    // No engine runs in this test. The states were final when Start returned, so the callback had
    // nothing to report.
    EXPECT_EQ(calls, 0);

    const auto inCreatures2 = Start(cob);
    EXPECT_EQ(inCreatures2->cobState, PatchCheck::CobState::NoFolder);
    EXPECT_EQ(Texts(*inCreatures2).PreviewRow(0).details,
              "Couldn't read the game's Objects folder: Creatures 2's install key isn't in the registry.");
    // Without operations there is no row to select, which is why the index is -1.
    EXPECT_EQ(Texts(*Start("")).PreviewRow(-1).message, "This file has no edit, add, remove or cob lines.");
}
