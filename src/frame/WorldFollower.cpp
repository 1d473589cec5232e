/*
 * Asks the game which world it has and calls onOtherWorld when the reply shows one loaded since
 * the last one known. Look does the asking: after a change of game, when the program becomes
 * active, and again after a pause if an engine gave no answer but still runs. Replies arrive later
 * through a callback, which updates the known world and the engine it belongs to.
 */
#include "frame/WorldFollower.h"

#include <utility>

#include <wx/app.h>

#include "connection/EngineDiscovery.h"
#include "connection/GameConnection.h"
#include "window/IAppFrame.h"

namespace {

constexpr int loadingPause = 2000; // milliseconds until a game that may be loading a world is asked again

} // namespace

WorldFollower::WorldFollower(IAppFrame& frame, std::function<void()> onOtherWorld)
    : frame(frame), onOtherWorld(std::move(onOtherWorld)) {
    wxTheApp->Bind(wxEVT_ACTIVATE_APP, &WorldFollower::OnActivate, this);
    loadingTimer.Bind(wxEVT_TIMER, [this](wxTimerEvent&) { Look(); });
}

// The application object can outlive this one and would go on calling it.
WorldFollower::~WorldFollower() {
    wxTheApp->Unbind(wxEVT_ACTIVATE_APP, &WorldFollower::OnActivate, this);
}

// Whoever comes back from the game may have loaded one there.
void WorldFollower::OnActivate(wxActivateEvent& event) {
    event.Skip();
    if (event.GetActive() && !isAsking) Look();
}

void WorldFollower::BeginAnew() {
    // With nothing known, the next reply is just remembered and does not count as another world.
    known.reset();
    executor.ConfigureForGame(frame.GetEngine());
    Look();
}

void WorldFollower::Look(const std::function<void()>& whenFound) {
    if (!IsC3Era(frame.GetGameVersion()) || !frame.GetGameConnection().IsOpen()) return;
    // Keeps the engine that was asked, so that a reply is dropped if another has been chosen
    // meanwhile, and a copy of whenFound, as the caller's own may be gone by then.
    const auto take = [=, this, asked = frame.GetEngine()](bool answered, const std::string& reply,
                                                           int resultCode) {
        isAsking = false;
        const bool isCancelled = !answered && resultCode == -1;
        if (isCancelled || asked != frame.GetEngine()) return;
        if (!answered) {
            frame.GetGameConnection().NoticeEnd(); // title and status line follow
            if (StillRuns(asked)) loadingTimer.StartOnce(loadingPause);
            return;
        }
        const auto world = resultCode == 0 ? ParseWorld(reply) : std::nullopt;
        if (!world) return;
        // Has to be worked out before the two lines below overwrite what it compares with.
        const bool isOther = known && engine == asked && world->WasLoadedSince(*known);
        known = world;
        engine = asked;
        if (!isOther) return;
        onOtherWorld();
        if (whenFound) whenFound();
    };
    // Set before posting, because the callback clears it.
    isAsking = true;
    executor.Post(worldQuery, lifetime.Guard(take));
}
