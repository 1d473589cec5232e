#pragma once

#include <deque>
#include <optional>
#include <string>

#include <wx/timer.h>

#include "app/Lifetime.h"
#include "connection/EngineRecord.h"
#include "inspect/IAgentFollower.h"

class AppController;
class IAppFrame;

// The clock of the running game: it can be paused, moved on by single steps, or driven step by step so that
// the watch windows keep up. The engine's debugger can track one agent; steps are then those of its code.
// Tracking and following are the same here; "Track Agent" in the Agent Inspector moves the game's camera.
class GameDriver : public IAgentFollower {
public:
    GameDriver(AppController& controller, IAppFrame& appFrame);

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
    void StopFollowing();

    void AskForPauseState(); // of a game that has just been met; one that is driven is known
    void FollowOtherWorld(); // the game has loaded one
    // Ends a drive before the program or the connection ends, so that the game does not stand still for good.
    // Waits for a game that is busy, but for no more than one time-out; it then goes on later.
    void ReleaseGame();
    void Forget(); // the connection ends: releases the game, and knows nothing of it any more

private:
    bool IsReady();
    bool Tell(const std::string& text);

    std::optional<bool> AskWhetherPaused(); // nothing when the game does not answer
    void StartDriving();
    void StopDriving();
    void EndDrive();
    void DropDriveOfEndedRun();
    void SendFarewell();
    bool TakeBackFarewell();
    void TellShownState();

    void BeginDrive(bool onHold);
    void SetPaused(bool paused, const EngineRecord& game);
    void CheckPauseState(); // what is shown stays for a moment: the game may answer at once
    void OnRunTimer();

    void OnTimer();
    void StartCycle(bool userWaits);
    void ReportFailedStep();
    void ReadTrackedAgentOfCycle();
    void RefreshWatches();
    void EndCycle();
    void CancelCycle();
    void ScheduleStep();
    void TryAgainLater();
    void SetTrackedAgent(int unid);
    void StartFollowing(int unid);

    AppController& controller;
    IAppFrame& appFrame;

    bool isPaused = false; // when the game was last asked
    EngineRecord pausedGame;
    wxTimer runTimer;           // looks whether it is still that game, or the driven one
    unsigned pauseQuestion = 0; // its answer counts only when nothing has changed the state since

    bool isDriving = false;
    bool isOnHold = false; // while driving
    bool isFast = false;
    bool wasPausedBefore = false; // the drive began
    bool isForFollowing = false;  // the drive: it ends with the following that has started it
    EngineRecord drivenGame;
    int trackedUnid = -1;
    // What the game has still to be told after a drive. Until then it stands still.
    std::deque<std::string> farewell;
    wxTimer farewellTimer;

    // A cycle is a step with all that is read after it. The end of one that was cancelled counts no more.
    unsigned cycle = 0;
    bool isStepping = false;
    wxTimer timer;
    Lifetime lifetime;
};
