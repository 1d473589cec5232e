#include "frame/GameDriver.h"

#include "connection/AsyncGameExecutor.h"
#include "connection/GameConnection.h"
#include "frame/AppController.h"
#include "frame/DebuggerTexts.h"
#include "frame/WatchWindows.h"
#include "inspect/WatchedGame.h"
#include "window/IAppFrame.h"

namespace {

constexpr int stepMilliseconds = 250;
constexpr int fastStepMilliseconds = 50;

} // namespace

GameDriver::GameDriver(AppController& controller, IAppFrame& appFrame)
    : controller(controller), appFrame(appFrame) {
    timer.Bind(wxEVT_TIMER, [this](wxTimerEvent&) { OnTimer(); });
}

GameDriver::~GameDriver() {
    *alive = false;
}

void GameDriver::TogglePause() {
    if (!controller.EnsureConnected(true)) return;
    if (isDriving) {
        isOnHold = !isOnHold;
        return ScheduleStep();
    }
    const GameVersion game = appFrame.GetGameVersion();
    if (!AskGame(appFrame, TogglePauseText(game))) return;
    const auto state = AskGame(appFrame, PauseStateQuery(game));
    if (state) isPaused = ReadPauseState(game, *state);
}

void GameDriver::Step() {
    if (controller.EnsureConnected(true) && IsPaused() && !isStepping) StartCycle();
}

void GameDriver::FlushInput() {
    if (controller.EnsureConnected(true)) AskGame(appFrame, "dbg: flsh");
}

void GameDriver::ToggleDriving() {
    if (controller.EnsureConnected(true)) isDriving ? StopDriving() : StartDriving();
}

void GameDriver::ToggleFastDrive() {
    isFast = !isFast;
    ScheduleStep();
}

void GameDriver::StartDriving() {
    const GameVersion game = appFrame.GetGameVersion();
    const auto state = AskGame(appFrame, PauseStateQuery(game));
    wasPausedBefore = isOnHold = state && ReadPauseState(game, *state);
    AskGame(appFrame, "dbg: paws");
    isDriving = true;
    CancelCycle();
    ScheduleStep();
}

void GameDriver::StopDriving() {
    if (!isDriving) return;
    const bool isTracking = trackedUnid >= 0;
    const bool staysPaused = wasPausedBefore;
    Forget();
    isPaused = staysPaused;
    const bool isAnswering = appFrame.GetGameConnection().IsAnswering();
    const auto tell = [&](const char* text) {
        if (isAnswering)
            AskGame(appFrame, text);
        else // the user does not wait for a game that is busy or hangs
            appFrame.GetAsyncExecutor().Post(text, {});
    };
    if (isTracking) tell("dbg: tack null");
    if (!staysPaused) tell("dbg: play");
}

void GameDriver::Forget() {
    CancelCycle();
    isPaused = isDriving = isOnHold = false;
    trackedUnid = -1;
}

void GameDriver::AskForPauseState() {
    isPaused = false;
    if (!CanInspectGame(appFrame)) return;
    const GameVersion game = appFrame.GetGameVersion();
    const auto complete = [this, alive = alive, game](bool answered, const std::string& reply,
                                                      int resultCode) {
        if (*alive && answered && resultCode == 0) isPaused = ReadPauseState(game, reply);
    };
    appFrame.GetAsyncExecutor().Post(PauseStateQuery(game), complete);
}

void GameDriver::OnTimer() {
    if (!isDriving || isOnHold || isStepping) return;
    appFrame.GetGameConnection().IsOpen() ? StartCycle() : Forget();
}

void GameDriver::StartCycle() {
    isStepping = true;
    const auto complete = [this, alive = alive, started = ++cycle,
                           isTracking = trackedUnid >= 0](bool answered, const std::string&, int) {
        if (!*alive) return;
        if (started == cycle) return answered ? ReadTrackedAgentOfCycle() : CancelCycle();
        if (answered && isTracking && !isDriving) UndoLateStep();
    };
    appFrame.GetAsyncExecutor().Post(StepText(trackedUnid), complete);
}

// Requests that wait can hold a step back until the drive has ended. It then halts the game once more.
void GameDriver::UndoLateStep() {
    appFrame.GetAsyncExecutor().Post("dbg: tack null", {});
    if (!isPaused) appFrame.GetAsyncExecutor().Post("dbg: play", {});
}

void GameDriver::ReadTrackedAgentOfCycle() {
    if (!CanInspectGame(appFrame)) return RefreshWatches();
    const GameVersion game = appFrame.GetGameVersion();
    const auto complete = [this, alive = alive, started = cycle,
                           game](bool answered, const std::string& reply, int resultCode) {
        if (!*alive || started != cycle) return;
        SetTrackedAgent(answered && resultCode == 0 ? ReadTrackedAgent(game, reply) : -1);
        RefreshWatches();
    };
    appFrame.GetAsyncExecutor().Post(TrackedAgentQuery(game), complete);
}

void GameDriver::RefreshWatches() {
    controller.Watches().RefreshAll([this, alive = alive, started = cycle] {
        if (*alive && started == cycle) EndCycle();
    });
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

void GameDriver::SetTrackedAgent(int unid) {
    trackedUnid = unid;
    if (unid < 0 || isDriving) return;
    // Its code runs only in steps.
    wasPausedBefore = isPaused;
    isDriving = isOnHold = true;
}

void GameDriver::ToggleFollowing(int unid) {
    if (!CanInspectGame(appFrame)) return;
    const std::string agent = std::to_string(unid);
    AskGame(appFrame,
            unid == trackedUnid ? "dbg: tack null" : "dbg: play targ agnt " + agent + " dbg: tack targ");
    const GameVersion game = appFrame.GetGameVersion();
    const auto reply = AskGame(appFrame, TrackedAgentQuery(game));
    SetTrackedAgent(reply ? ReadTrackedAgent(game, *reply) : -1);
    controller.Watches().RefreshAll([] {});
}
