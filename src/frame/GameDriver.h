#pragma once

#include <functional>
#include <memory>
#include <string>

#include <wx/timer.h>

#include "inspect/IAgentFollower.h"

class AppController;
class IAppFrame;

// The clock of the running game: it can be paused, moved on by single steps, or driven step by step so that
// the watch windows keep up. The engine's debugger can track one agent; steps are then those of its code.
class GameDriver : public IAgentFollower {
public:
    GameDriver(AppController& controller, IAppFrame& appFrame);
    ~GameDriver() override;

    // The commands of the Debug menu.
    void TogglePause();
    void Step();
    void FlushInput();
    void ToggleDriving();
    void ToggleFastDrive();

    bool IsPaused() const { return isDriving ? isOnHold : isPaused; }
    bool IsDriving() const { return isDriving; }
    bool IsFastDrive() const { return isFast; }

    int FollowedUnid() const override { return trackedUnid; }
    void ToggleFollowing(int unid) override;

    void StopDriving();      // connects to no game
    void AskForPauseState(); // of a game that has just been met
    void Forget();           // the connection ends; tells the engine nothing

private:
    void StartDriving();
    void OnTimer();
    void StartCycle();
    void UndoLateStep();
    void ReadTrackedAgentOfCycle();
    void RefreshWatches();
    void EndCycle();
    void CancelCycle();
    void ScheduleStep();
    void SetTrackedAgent(int unid);

    AppController& controller;
    IAppFrame& appFrame;
    bool isPaused = false; // when the game was last asked
    bool isDriving = false;
    bool isOnHold = false; // while driving
    bool isFast = false;
    bool wasPausedBefore = false; // the drive began
    int trackedUnid = -1;

    // A cycle is a step with all that is read after it. The end of one that was cancelled counts no more.
    unsigned cycle = 0;
    bool isStepping = false;
    wxTimer timer;
    // Shared with requests under way; false once the driver is being destroyed.
    const std::shared_ptr<bool> alive = std::make_shared<bool>(true);
};
