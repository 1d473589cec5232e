/*
 * Drives a fake game engine through GameDriver and judges the driver by the debugger commands that
 * reach the engine, and by their order. A drive sends tock steps, or tack agnt steps while an
 * agent is followed, and its end leaves the game with play or paws. The canned replies steer the
 * driver: outv paws says whether the game is paused, the tracked agent query which agent is
 * followed. A reply has to be set before the call that makes the driver ask for it.
 */
#include <chrono>
#include <csignal>

#include "connection/AsyncGameExecutor.h"
#include "connection/EngineChoice.h"
#include "connection/LoadedWorld.h"
#include "frame/DebuggerTexts.h"
#include "frame/GameDriver.h"
#include "frame/WatchWindows.h"
#include "inspect/InspectedGameTest.h"

class FrameGameDriver : public InspectedGameTest {
protected:
    // The debugger's commands so far.
    std::string Sent() {
        std::string sent;
        // The prefix is 13 characters long: "execute", a line break and "dbg: ". So a request for
        // "dbg: play" adds "play;".
        for (const std::string& request : engine.Requests())
            if (request.starts_with("execute\ndbg: ")) sent += request.substr(13) + ";";
        return sent;
    }
    // The reply -1 means that no agent is tracked. A later call replaces the reply.
    void Track(const char* reply) { engine.Answer(TrackedAgentQuery(GameVersion::C3), reply); }

    // Bound while the fixture is constructed, before SetUp runs, so the base class must have made
    // the frame in its constructor.
    GameDriver& driver = frame->Controller().Driver();
};

TEST_F(FrameGameDriver, DrivesStepByStep) {
    for (int unid = 1; unid <= 3; ++unid)
        frame->CreateWatchWindow(1, 1, 1, unid);
    Track("-1");
    driver.ToggleFastDrive();
    driver.ToggleDriving();
    EXPECT_TRUE(WaitUntil([&] { return CountRequests("dbg: tock") >= 3; }));
    driver.TogglePause();
    EXPECT_TRUE(driver.IsPaused());
    // A step that was under way at the pause can still arrive; only then is the count below final.
    Wait(300);

    const auto steps = CountRequests("dbg: tock");
    // The reply 42 is read after the next step, so that one still goes out as tock and only the
    // step after it as tack agnt 42.
    Track("42");
    driver.Step();
    driver.Step(); // the first one is still under way
    EXPECT_TRUE(WaitUntil([&] { return driver.FollowedUnid() == 42; }));
    Wait(300);
    EXPECT_EQ(CountRequests("dbg: tock"), steps + 1);
    driver.Step();
    EXPECT_TRUE(WaitUntil([&] { return WasAsked("dbg: tack agnt 42"); }));
    driver.ToggleDriving();
    EXPECT_TRUE(Sent().ends_with("tack agnt 42;tack null;play;")) << Sent();
    Wait(300); // what was under way starts nothing anew
    EXPECT_FALSE(driver.IsDriving());
}

TEST_F(FrameGameDriver, ADriveForFollowingEndsWithIt) {
    const auto watch = [&](int unid) {
        frame->CreateWatchWindow(1, 1, 1, unid);
        // The window just made is the last child of the frame.
        return dynamic_cast<WatchFrame*>(frame->GetChildren().back());
    };
    const std::function<void()> endings[] = {
        [&] { driver.ToggleFollowing(42); },
        [&] {
            const WatchFrame* other = watch(7);
            // Two windows watch agent 42. Closing the first leaves the drive going, closing the
            // second ends it, and the open window for agent 7 does not keep it alive.
            WatchFrame* windows[] = {watch(42), watch(42)};
            windows[0]->Close();
            EXPECT_TRUE(driver.IsDriving() && other->IsShown());
            windows[1]->Close();
        },
        [&] {
            Track("-1"); // the agent has died
            driver.Step();
        },
    };
    for (const bool wasPaused : {false, true}) {
        Wait(300); // the last ending asks once more whether the game stands
        engine.Answer("outv paws", wasPaused ? "1" : "0");
        // The driver believes the reply and not the press: with "0" it stays unpaused although the
        // user asked for a pause.
        driver.TogglePause();
        ASSERT_EQ(driver.IsPaused(), wasPaused);
        for (const auto& end : endings) {
            Track("42");
            driver.ToggleFollowing(42);
            EXPECT_EQ(driver.FollowedUnid(), 42);
            EXPECT_TRUE(driver.IsDriving());
            end();
            EXPECT_TRUE(WaitUntil([&] { return !driver.IsDriving(); }));
            EXPECT_TRUE(WaitUntil([&] { return Sent().ends_with(wasPaused ? "paws;" : "play;"); })) << Sent();
            EXPECT_EQ(driver.IsPaused(), wasPaused);
        }
    }
}

TEST_F(FrameGameDriver, AfterFollowingAPausedGameStandsOnlyIfItStoodUntilThen) {
    // One press during the following lets a paused game run on afterwards, and a second one brings
    // the pause back. A game that ran at first runs again after either number of presses. So only
    // {true, 2, true} ends in paws.
    const struct {
        bool wasPaused;
        int presses; // of "Pause" and "Resume" by turns
        bool isPaused;
    } cases[] = {{true, 1, false}, {true, 2, true}, {false, 1, false}, {false, 2, false}};
    for (const auto& [wasPaused, presses, isPaused] : cases) {
        engine.Answer("outv paws", wasPaused ? "1" : "0");
        Track("42");
        driver.ToggleFollowing(42);
        for (int i = 0; i < presses; ++i)
            driver.TogglePause();
        driver.ToggleFollowing(42);
        EXPECT_TRUE(Sent().ends_with(isPaused ? "tack null;paws;" : "tack null;play;")) << Sent();
        EXPECT_EQ(driver.IsPaused(), isPaused);
    }
}

TEST_F(FrameGameDriver, AGameThatPausesLateIsKnownToStand) {
    engine.AnswerWith(TogglePauseText(GameVersion::C3), {.delayMs = 5500}); // longer than anybody waits
    engine.Answer("outv paws", "1");
    driver.TogglePause();
    // The answer takes 5.5 seconds, so the pause becomes known only after the press has been given
    // up; 10 seconds leave room for that.
    EXPECT_TRUE(WaitUntil([&] { return driver.IsPaused(); }, 10000));
}

TEST_F(FrameGameDriver, WhatTheGameHearsLateDoesNotSetItGoing) {
    Track("42");
    driver.ToggleFollowing(42);
    Track("-1"); // the agent has died
    engine.AnswerWith("slow", {.delayMs = 500});
    driver.Step();
    // Behind the step and the question for the agent, and before "play".
    frame->GetAsyncExecutor().Post("", [this](bool, const std::string&, int) {
        // Together these take 1.5 seconds, during which the play that ends the following waits in
        // the queue and the user presses "Pause".
        for (int i = 0; i < 3; ++i)
            frame->GetAsyncExecutor().Post("slow", {});
    });
    ASSERT_TRUE(WaitUntil([&] { return !driver.IsDriving(); }));
    engine.Answer("outv paws", "1");
    driver.TogglePause();
    // The waiting play reaches the game after the press, so another paws has to follow it for the
    // game to stand.
    EXPECT_TRUE(WaitUntil([&] { return Sent().ends_with("paws;play;tack null;paws;"); })) << Sent();
    EXPECT_TRUE(driver.IsPaused());
}

TEST_F(FrameGameDriver, AnotherWorldHasOtherAgents) {
    engine.Answer(worldQuery, "500 First World");
    frame->RefreshConnection();
    // The first world has to be known before the following starts, or the second reply would not
    // count as a change.
    EXPECT_TRUE(WaitUntil([&] { return WasAsked(worldQuery); }));
    Track("42");
    engine.Answer("outv paws", "1");
    driver.TogglePause();
    driver.ToggleFollowing(42);
    ASSERT_EQ(driver.FollowedUnid(), 42);
    engine.Answer("outv paws", "0"); // the new world runs
    engine.Answer(worldQuery, "1 Lagoon");
    frame->LookForOtherWorld({});
    EXPECT_TRUE(WaitUntil([&] { return driver.FollowedUnid() < 0; }));
    // The pause belonged to the first world. The new one replies 0, so the following ends in play.
    EXPECT_TRUE(Sent().ends_with("tack null;play;")) << Sent();
}

TEST_F(FrameGameDriver, ResumeNeverPauses) {
    engine.Answer("outv paws", "1");
    driver.TogglePause();
    ASSERT_TRUE(driver.IsPaused());
    engine.Answer("outv paws", "0"); // it has gone on by itself
    driver.TogglePause();
    // The first press adds nothing here, because that pause does not go out as a request starting
    // with "dbg: ". The second adds play alone.
    EXPECT_EQ(Sent(), "play;");
    EXPECT_FALSE(driver.IsPaused());
}

TEST_F(FrameGameDriver, TheUsersDriveGoesOnWithoutFollowing) {
    // This drive was begun before the following, so it outlives it: after tack null comes the next
    // tock, with no play between them.
    driver.ToggleDriving();
    Track("42");
    driver.ToggleFollowing(42);
    EXPECT_TRUE(WaitUntil([&] { return WasAsked("dbg: tack agnt 42"); }));
    // With 42 still as the reply, the next step would take up the following again.
    Track("-1");
    driver.ToggleFollowing(42);
    EXPECT_TRUE(WaitUntil([&] { return Sent().ends_with("tack null;tock;"); })) << Sent();
    EXPECT_TRUE(driver.IsDriving());
}

TEST_F(FrameGameDriver, ABusyGameHasNotLostItsAgent) {
    Track("42");
    driver.ToggleFollowing(42);
    engine.AnswerWith(TrackedAgentQuery(GameVersion::C3), {.text = "42", .delayMs = 5500});
    driver.Step();
    // Outlasts the delay of 5.5 seconds, so the checks come after both the missed answer and the
    // late one.
    Wait(6000);
    EXPECT_EQ(driver.FollowedUnid(), 42);
    EXPECT_TRUE(driver.IsDriving());
}

TEST_F(FrameGameDriver, AGameThatIsTooBusyToFollowAnAgentRunsOn) {
    engine.AnswerWith(TrackedAgentQuery(GameVersion::C3), {.text = "42", .delayMs = 5500});
    driver.ToggleFollowing(42);
    EXPECT_FALSE(driver.IsDriving());
    // The agent was targeted before its query went unanswered, so tack null has to undo that
    // before the game runs on.
    EXPECT_TRUE(WaitUntil([&] { return Sent().ends_with("tack targ;tack null;play;"); })) << Sent();
}

TEST_F(FrameGameDriver, AnAgentThatHasDiedSetsNoPausedGameGoing) {
    engine.Answer("outv paws", "1");
    driver.TogglePause();
    Track("-1");
    driver.ToggleFollowing(42);
    // The same undoing as for a busy game, but it ends in paws because the game stood before.
    EXPECT_TRUE(WaitUntil([&] { return Sent().ends_with("tack targ;tack null;paws;"); })) << Sent();
    EXPECT_TRUE(driver.IsPaused());
}

TEST_F(FrameGameDriver, AStepThatComesLateDoesNotHaltTheGame) {
    Track("42");
    driver.ToggleFollowing(42);
    ASSERT_TRUE(driver.IsDriving());
    engine.AnswerWith("slow", {.delayMs = 300});
    // These hold the step back for 900 ms, so the drive ends while the step is still in the queue.
    for (int i = 0; i < 3; ++i)
        frame->GetAsyncExecutor().Post("slow", {});
    driver.Step();
    driver.ToggleDriving();
    EXPECT_TRUE(WaitUntil([&] { return WasAsked("dbg: tack agnt 42"); }));
    Settle();
    // The late step does reach the game and would leave it halted, so play has to come after it.
    EXPECT_TRUE(Sent().ends_with("tack null;play;")) << Sent();
}

TEST_F(FrameGameDriver, LeavesTheGameAsItWas) {
    Choose(CommandId::DebugDriveGame);
    // The commands are read right after this call, so play must have gone out before Close
    // returns.
    frame->Close();
    EXPECT_TRUE(Sent().ends_with("play;")) << Sent();
}

TEST_F(FrameGameDriver, ABusyGameRunsOnWhenTheProgramEnds) {
    Choose(CommandId::DebugDriveGame);
    engine.AnswerWith("outs \"c3ds\"", {.text = "c3ds", .delayMs = 1500});
    engine.AnswerStarting("dbg: ", {.delayMs = 1500});
    frame->Close();
    EXPECT_TRUE(engine.WaitForRequest("execute\ndbg: play")) << Sent();
}

TEST_F(FrameGameDriver, AStepThatWaitsDoesNotHaltTheGameWhenTheProgramEnds) {
    Track("42");
    driver.ToggleFollowing(42);
    engine.AnswerWith("slow", {.delayMs = 300});
    engine.AnswerWith("dbg: play", {.delayMs = 900});
    for (int i = 0; i < 3; ++i)
        frame->GetAsyncExecutor().Post("slow", {});
    driver.Step();
    driver.ReleaseGame(); // as the window does when it closes
    Wait(1000);
    // On release the waiting step is dropped altogether, unlike when the user ends the drive,
    // where it is sent and then made good.
    EXPECT_EQ(CountRequests("dbg: tack agnt 42"), 0);
    // Both commands travel in one request, so Sent() shows them as one entry and keeps the second
    // "dbg: ".
    EXPECT_TRUE(Sent().ends_with("tack null dbg: play;")) << Sent();
}

TEST_F(FrameGameDriver, ABusyGameRunsOnOnceItAnswersAgain) {
    driver.ToggleDriving();
    engine.AnswerWith("outs \"c3ds\"", {.text = "c3ds", .delayMs = 1500});
    engine.AnswerWith("dbg: play", {.delayMs = 5500}); // longer than anybody waits
    driver.ToggleDriving();
    EXPECT_TRUE(engine.WaitForRequest("execute\ndbg: play"));
    // The first play got no answer in time. From here on the engine replies at once, and the
    // driver has to send play again by itself.
    engine.Answer("dbg: play", "");
    engine.Answer("outs \"c3ds\"", "c3ds");
    EXPECT_TRUE(WaitUntil([&] { return CountRequests("dbg: play") >= 2; }, 15000));
}

TEST_F(FrameGameDriver, LookingForTheSameGameAgainChangesNothing) {
    Choose(CommandId::DebugDriveGame);
    for (const int command : {0, int{CommandId::FileConnectAuto}, int{CommandId::FirstEngine}}) {
        command == 0 ? frame->StartGameDetection() : Choose(command);
        EXPECT_TRUE(WaitUntil([&] { return Status(ConnectionField).starts_with("Connected"); }));
        const auto steps = CountRequests("dbg: tock");
        // One step may have been under way when the count was taken, so it takes two more to show
        // that the drive goes on.
        EXPECT_TRUE(WaitUntil([&] { return CountRequests("dbg: tock") > steps + 1; }));
    }
    ClearGameInstallation();
    frame->SetGameVersion(GameVersion::C2); // leaves it, so it has to run by itself
    EXPECT_TRUE(Sent().ends_with("play;")) << Sent();
}

TEST_F(FrameGameDriver, AGameThatHasEndedIsNotDriven) {
    engine.Kill();
    driver.ToggleDriving();
    EXPECT_FALSE(driver.IsDriving());
    EXPECT_TRUE(ErrorOutput().starts_with("Cannot connect to game engine.\nReason: ")) << ErrorOutput();
    EXPECT_EQ(Status(ConnectionField), "Disconnected");
}

TEST_F(FrameGameDriver, NobodyWaitsForAGameThatHangs) {
    engine.AnswerWith("dbg: tock", {.fault = FakeEngine::Fault::Stall});
    driver.ToggleDriving();
    ASSERT_TRUE(WaitUntil([&] { return WasAsked("dbg: tock"); }));
    const auto start = std::chrono::steady_clock::now();
    // The step under way never gets its answer, and ending the drive must not sit out that wait.
    driver.ToggleDriving();
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(3));
}

TEST_F(FrameGameDriver, KnowsWhetherTheGameIsPaused) {
    engine.Answer("outv paws", "1");
    driver.TogglePause();
    EXPECT_TRUE(driver.IsPaused());
    driver.ToggleDriving();
    EXPECT_TRUE(driver.IsPaused());
    driver.ToggleDriving();
    EXPECT_TRUE(driver.IsPaused());
    // No tock goes out while the game is paused, and the end of the drive restores the pause with
    // a single paws.
    EXPECT_EQ(Sent(), "paws;");
    // Drops what is known without asking the game, which would still reply 1.
    driver.Forget();
    EXPECT_FALSE(driver.IsPaused());
}

TEST_F(FrameGameDriver, ADriveGoesOnAfterTheGameWasBusy) {
    engine.AnswerWith("dbg: tock", {.delayMs = 5500}); // longer than anybody waits
    driver.ToggleDriving();
    ASSERT_TRUE(WaitUntil([&] { return WasAsked("dbg: tock"); }));
    engine.Answer("dbg: tock", "");
    // The first tock went unanswered in time; two more show that the drive has recovered.
    EXPECT_TRUE(WaitUntil([&] { return CountRequests("dbg: tock") >= 3; }, 10000));
    EXPECT_TRUE(driver.IsDriving());
}

TEST_F(FrameGameDriver, AGameThatWasStartedAgainIsNotDriven) {
    const TestFolder folder;
    folder.Write("machine.cfg", "\"Game Name\" \"Creatures Village\"\n");
    const FakeEngine::Setup game{.gameName = "Creatures Village", .folder = folder.path};
    for (const bool onHold : {false, true}) {
        FakeEngine village(game);
        frame->SetGameVersion(GameVersion::CV);
        driver.ToggleDriving();
        if (onHold) driver.TogglePause();
        ASSERT_TRUE(driver.IsDriving());
        village.Kill();
        // Has the same name and folder as the one before, so the driver has to notice by other
        // means that this is a new run.
        const FakeEngine again(game);
        EXPECT_TRUE(WaitUntil([&] { return !driver.IsDriving(); }));
        Wait(1500);
        for (const std::string& request : again.Requests())
            EXPECT_EQ(request.find("dbg: "), std::string::npos) << request;
        // Back to C3, so that the second turn changes to CV anew.
        frame->SetGameVersion(GameVersion::C3);
    }
}

TEST_F(FrameGameDriver, AGameThatWasStartedAgainDoesNotHearHowTheLastOneWasToGoOn) {
    const TestFolder folder;
    folder.Write("machine.cfg", "\"Game Name\" \"Creatures Village\"\n");
    const FakeEngine::Setup game{.gameName = "Creatures Village", .folder = folder.path};
    FakeEngine village(game);
    village.Answer("outv paws", "1");
    village.Answer(TrackedAgentQuery(GameVersion::CV), "42");
    frame->SetGameVersion(GameVersion::CV);
    ASSERT_TRUE(frame->EnsureConnected());
    driver.ToggleFollowing(42);
    ASSERT_TRUE(driver.IsDriving());
    // A halted process keeps its connection but answers nothing, so the driver cannot learn
    // whether its closing commands were heard. What it still owes this run must not go to the next
    // one.
    kill(village.ProcessId(), SIGSTOP);
    driver.ToggleFollowing(42);
    EXPECT_FALSE(driver.IsDriving());
    village.Kill();
    WaitForAnswers(); // else the first words, which are under way, would reach the next run
    const FakeEngine again(game);
    Wait(3000);
    for (const std::string& request : again.Requests())
        EXPECT_EQ(request.find("dbg: "), std::string::npos) << request;
}

TEST_F(FrameGameDriver, AGameThatHangsHoldsUpNobodyForLongerThanOneTimeOut) {
    driver.ToggleDriving();
    ASSERT_TRUE(WaitUntil([&] { return WasAsked("dbg: tock"); }));
    Wait(100);                         // it has answered, and the next step is yet to come
    kill(engine.ProcessId(), SIGSTOP); // as a game that saves its world
    Wait(300);
    const auto start = std::chrono::steady_clock::now();
    driver.ReleaseGame();
    // Leaves room for one time-out but not for two in a row.
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(5500));
    kill(engine.ProcessId(), SIGCONT);
    // The engine can read again only after SIGCONT, so this shows that play gets through although
    // nobody waited for its answer.
    EXPECT_TRUE(engine.WaitForRequest("execute\ndbg: play")) << Sent();
}
