#pragma once

#include <functional>
#include <optional>

#include <wx/timer.h>

#include "app/Lifetime.h"
#include "connection/AsyncGameExecutor.h"
#include "connection/EngineRecord.h"
#include "connection/LoadedWorld.h"

class IAppFrame;
class wxActivateEvent;

// Finds out in the background whether the game has loaded another world, as far as it can tell: Creatures 1
// and 2 cannot.
class WorldFollower {
public:
    WorldFollower(IAppFrame& frame, std::function<void()> onOtherWorld);
    ~WorldFollower();
    WorldFollower(const WorldFollower&) = delete;
    WorldFollower& operator=(const WorldFollower&) = delete;

    void BeginAnew(); // all scripts are read anew, from whichever world it has
    void Look(const std::function<void()>& whenFound = {});

private:
    void OnActivate(wxActivateEvent& event);

    IAppFrame& frame;
    const std::function<void()> onOtherWorld;
    std::optional<LoadedWorld> known;
    EngineRecord engine; // that has it
    bool isAsking = false;
    wxTimer loadingTimer;
    Lifetime lifetime;
    AsyncGameExecutor executor; // of its own: commands do not wait behind a question to a loading game
};
