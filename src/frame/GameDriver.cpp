#include "frame/GameDriver.h"

#include "connection/AsyncGameExecutor.h"
#include "connection/EngineDiscovery.h"
#include "connection/GameConnection.h"
#include "frame/AppController.h"
#include "frame/CurrentGame.h"
#include "frame/DebuggerTexts.h"
#include "frame/WatchWindows.h"
#include "inspect/WatchedGame.h"
#include "window/IAppFrame.h"

namespace {

constexpr int stepMilliseconds = 250;
constexpr int fastStepMilliseconds = 50;
constexpr int repeatMilliseconds = 1000;

constexpr char playText[] = "dbg: play";
constexpr char pauseText[] = "dbg: paws";
constexpr char untrackText[] = "dbg: tack null";

bool Answers(GameConnection& connection, const std::string& text) {
    std::string reply;
    int resultCode = 0;
    return connection.Execute(text, reply, resultCode);
}

} // namespace

GameDriver::GameDriver(AppController& controller, IAppFrame& appFrame)
    : controller(controller), appFrame(appFrame) {
    timer.Bind(wxEVT_TIMER, [this](wxTimerEvent&) { OnTimer(); });
    runTimer.Bind(wxEVT_TIMER, [this](wxTimerEvent&) { OnRunTimer(); });
    farewellTimer.Bind(wxEVT_TIMER, [this](wxTimerEvent&) { SendFarewell(); });
}

bool GameDriver::IsReady() {
    return controller.Game().EnsureChosenGame("Nothing was sent.");
}

// The first text of a command: when the game gives no answer, the user learns why.
bool GameDriver::Tell(const std::string& text) {
    GameConnection& connection = appFrame.GetGameConnection();
    if (Answers(connection, text)) return true;
    controller.Game().ReportSilence(connection.FailureReason());
    return false;
}

void GameDriver::TogglePause() {
    if (!IsReady()) return;
    if (isDriving) {
        isOnHold = !isOnHold;
        return ScheduleStep();
    }
    const GameVersion game = appFrame.GetGameVersion();
    ++pauseQuestion;
    const std::string pause = TakeBackFarewell() ? pauseText : TogglePauseText(game);
    // "Resume" never pauses, as when the game has loaded another world meanwhile.
    if (!Tell(isPaused ? playText : pause)) return CheckPauseState(); // a busy game may still do it
    const auto state = AskGame(appFrame, PauseStateQuery(game));
    state ? SetPaused(ReadPauseState(game, *state), appFrame.GetEngine()) : CheckPauseState();
}

void GameDriver::Step() {
    if (IsReady() && IsPaused() && !isStepping) StartCycle(true);
}

void GameDriver::FlushInput() {
    if (IsReady()) Tell("dbg: flsh");
}

void GameDriver::ToggleDriving() {
    if (IsReady()) isDriving ? StopDriving() : StartDriving();
}

void GameDriver::ToggleFastDrive() {
    isFast = !isFast;
    ScheduleStep();
}

// After a drive the game may not have heard yet how it is to go on. Its own state then tells nothing.
bool GameDriver::TakeBackFarewell() {
    return std::erase(farewell, playText) + std::erase(farewell, pauseText) > 0;
}

std::optional<bool> GameDriver::AskWhetherPaused() {
    const GameVersion game = appFrame.GetGameVersion();
    const auto state = AskGame(appFrame, PauseStateQuery(game));
    if (!state) return {};
    return TakeBackFarewell() ? isPaused : ReadPauseState(game, *state);
}

void GameDriver::StartDriving() {
    drivenGame = appFrame.GetEngine();
    const auto paused = AskWhetherPaused();
    wasPausedBefore = paused.value_or(isPaused);
    if (!Tell(pauseText)) {
        // It has answered before, and can pause later.
        if (paused && !wasPausedBefore) farewell.push_back(playText);
        return SendFarewell();
    }
    BeginDrive(wasPausedBefore);
    CancelCycle();
    ScheduleStep();
}

void GameDriver::BeginDrive(bool onHold) {
    isDriving = true;
    isOnHold = onHold;
    drivenGame = appFrame.GetEngine();
    ++pauseQuestion;
    runTimer.Start(repeatMilliseconds);
}

void GameDriver::StopDriving() {
    EndDrive();
    GameConnection& connection = appFrame.GetGameConnection();
    if (connection.IsAnswering())
        while (!farewell.empty() && Answers(connection, farewell.front()))
            farewell.pop_front();
    SendFarewell(); // the user does not wait for a game that is busy or hangs
}

void GameDriver::EndDrive() {
    CancelCycle();
    // The user may have set it going while following an agent.
    const bool standsAgain = wasPausedBefore && (isOnHold || !isForFollowing);
    const bool isTracked = trackedUnid >= 0 || std::erase(farewell, untrackText) > 0;
    farewell.clear();
    if (isTracked) farewell.push_back(untrackText);
    if (!standsAgain)
        farewell.push_back(playText);
    else if (isTracked || isForFollowing)
        farewell.push_back(pauseText); // it has played, up to the agent's code
    ++pauseQuestion;
    SetPaused(standsAgain, drivenGame);
    isDriving = isOnHold = isForFollowing = false;
    trackedUnid = -1;
}

// A game that was started again runs by itself.
void GameDriver::DropDriveOfEndedRun() {
    wasPausedBefore = false;
    EndDrive();
    farewell.clear();
}

// What is left of the farewell, again and again until the game has answered.
void GameDriver::SendFarewell() {
    if (!StillRuns(drivenGame)) farewell.clear(); // one that was started again runs by itself
    if (farewell.empty()) return;
    const auto complete = [this, text = farewell.front()](bool answered, const std::string&, int) {
        if (!answered) {
            farewellTimer.StartOnce(repeatMilliseconds);
            return;
        }
        if (std::erase(farewell, text) == 0) return TellShownState(); // the user has gone on since
        farewell.empty() ? CheckPauseState() : SendFarewell();
    };
    appFrame.GetAsyncExecutor().Post(farewell.front(), lifetime.Guard(complete));
}

// For a game that may have heard late what held before.
void GameDriver::TellShownState() {
    if (trackedUnid >= 0) {
        farewell = {StepText(trackedUnid)};
    } else {
        farewell = {isDriving || isPaused ? pauseText : playText};
        if (CanInspectGame(appFrame)) farewell.push_front(untrackText); // Creatures 1 follows nobody
    }
    SendFarewell();
}

void GameDriver::ReleaseGame() {
    // A step that still waits would halt the game after its farewell.
    if (isStepping) appFrame.GetAsyncExecutor().ConfigureForGame(appFrame.GetEngine());
    if (isDriving) EndDrive();
    std::string text;
    for (const std::string& part : farewell)
        text += (text.empty() ? "" : " ") + part;
    farewell.clear();
    if (!text.empty()) appFrame.GetGameConnection().SayLastWord(text);
}

void GameDriver::Forget() {
    ReleaseGame();
    CancelCycle();
    SetPaused(false, {});
}

void GameDriver::SetPaused(bool paused, const EngineRecord& game) {
    isPaused = paused;
    pausedGame = game;
    if (paused)
        runTimer.Start(repeatMilliseconds);
    else
        runTimer.Stop();
}

// A game that was started again runs, whatever the user had done with the one before.
void GameDriver::OnRunTimer() {
    if (isDriving) {
        if (!StillRuns(drivenGame)) DropDriveOfEndedRun();
        return;
    }
    if (appFrame.GetEngine() != pausedGame) AskForPauseState();
}

void GameDriver::AskForPauseState() {
    if (isDriving) return;
    SetPaused(false, {});
    CheckPauseState();
}

// It runs by itself, whatever the user had done with the last one, and another agent may have the number of
// the one that was followed.
void GameDriver::FollowOtherWorld() {
    wasPausedBefore = false;
    if (trackedUnid >= 0) StopFollowing();
    CheckPauseState();
}

void GameDriver::CheckPauseState() {
    if (isDriving || !CanInspectGame(appFrame)) return;
    pausedGame = {}; // until it has answered
    const GameVersion game = appFrame.GetGameVersion();
    const auto complete = [this, asked = ++pauseQuestion, game](bool answered, const std::string& reply,
                                                                int resultCode) {
        if (asked != pauseQuestion) return;
        if (!answered) return void(runTimer.StartOnce(repeatMilliseconds)); // it may only be busy
        if (resultCode != 0) return;
        SetPaused(ReadPauseState(game, reply), appFrame.GetEngine());
        appFrame.GetFrameWindow()->UpdateWindowUI(); // the menu may be open, and "Resume" would pause
    };
    appFrame.GetAsyncExecutor().Post(PauseStateQuery(game), lifetime.Guard(complete));
}

void GameDriver::OnTimer() {
    if (!isDriving || isOnHold || isStepping) return;
    if (!appFrame.GetGameConnection().IsOpen()) return Forget();
    StillRuns(drivenGame) ? StartCycle(false) : DropDriveOfEndedRun();
}

void GameDriver::StartCycle(bool userWaits) {
    isStepping = true;
    ++pauseQuestion;
    const auto complete = [this, userWaits, started = ++cycle,
                           isTracking = trackedUnid >= 0](bool answered, const std::string&, int resultCode) {
        if (started != cycle) {
            // Held back by requests until the drive had ended, it has halted the game once more.
            if (answered && isTracking && !isDriving) TellShownState();
            return;
        }
        if (answered) return ReadTrackedAgentOfCycle();
        CancelCycle();
        if (userWaits && resultCode != -1) ReportFailedStep();
        TryAgainLater();
    };
    appFrame.GetAsyncExecutor().Post(StepText(trackedUnid), lifetime.Guard(complete));
}

void GameDriver::ReportFailedStep() {
    controller.Game().ReportSilence(appFrame.GetAsyncExecutor().FailureReason());
    appFrame.GetGameConnection().IsAnswering(); // the status line tells what it has learnt
}

void GameDriver::ReadTrackedAgentOfCycle() {
    if (!CanInspectGame(appFrame)) return RefreshWatches();
    const GameVersion game = appFrame.GetGameVersion();
    const auto complete = [this, started = cycle, game](bool answered, const std::string& reply,
                                                        int resultCode) {
        if (started != cycle) return;
        // A game that is busy has not lost its agent.
        if (answered) SetTrackedAgent(resultCode == 0 ? ReadTrackedAgent(game, reply) : -1);
        RefreshWatches();
    };
    appFrame.GetAsyncExecutor().Post(TrackedAgentQuery(game), lifetime.Guard(complete));
}

void GameDriver::RefreshWatches() {
    controller.Watches().RefreshAll(lifetime.Guard([this, started = cycle] {
        if (started == cycle) EndCycle();
    }));
}

void GameDriver::EndCycle() {
    isStepping = false;
    ScheduleStep();
}

void GameDriver::CancelCycle() {
    ++cycle;
    isStepping = false;
    timer.Stop();
}

void GameDriver::ScheduleStep() {
    if (isDriving && !isOnHold && !isStepping)
        timer.StartOnce(isFast ? fastStepMilliseconds : stepMilliseconds);
}

// The game may be busy for long, as when it saves a big world.
void GameDriver::TryAgainLater() {
    if (isDriving && !isOnHold) timer.StartOnce(repeatMilliseconds);
}

void GameDriver::SetTrackedAgent(int unid) {
    trackedUnid = unid;
    if (unid < 0 && isForFollowing) {
        EndDrive();
        return SendFarewell();
    }
    if (unid < 0 || isDriving) return;
    // Its code runs only in steps.
    wasPausedBefore = isPaused;
    BeginDrive(true);
    isForFollowing = true;
}

void GameDriver::ToggleFollowing(int unid) {
    if (!CanInspectGame(appFrame)) return;
    unid == trackedUnid ? StopFollowing() : StartFollowing(unid);
    controller.Watches().RefreshAll([] {});
}

void GameDriver::StartFollowing(int unid) {
    CancelCycle(); // what it is about to read is about the time before
    if (!isDriving) {
        drivenGame = appFrame.GetEngine();
        const auto paused = AskWhetherPaused();
        if (!paused) return;
        SetPaused(*paused, drivenGame);
    }
    farewell.clear();
    ++pauseQuestion;
    AskGame(appFrame, "dbg: play targ agnt " + std::to_string(unid) + " dbg: tack targ");
    const GameVersion game = appFrame.GetGameVersion();
    const auto reply = AskGame(appFrame, TrackedAgentQuery(game));
    const int followed = reply ? ReadTrackedAgent(game, *reply) : -1;
    if (followed < 0 && !isDriving) {
        // The game plays for nobody, or is busy and would halt at the agent's code later.
        TellShownState();
    } else if (reply) {
        SetTrackedAgent(followed);
    }
    ScheduleStep();
}

void GameDriver::StopFollowing() {
    if (isForFollowing) return StopDriving();
    CancelCycle();
    trackedUnid = -1;
    farewell.push_back(untrackText); // behind a step that may still wait
    SendFarewell();
    ScheduleStep();
}
