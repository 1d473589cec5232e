#include "frame/WorldFollower.h"

#include <utility>

#include <wx/app.h>

#include "connection/AsyncGameExecutor.h"
#include "connection/EngineDiscovery.h"
#include "connection/GameConnection.h"
#include "window/IAppFrame.h"

namespace {

constexpr int loadingPause = 2000; // milliseconds until a game that may be loading a world is asked again

} // namespace

WorldFollower::WorldFollower(IAppFrame& frame, std::function<void()> onOtherWorld)
    : frame(frame), onOtherWorld(std::move(onOtherWorld)) {
    wxTheApp->Bind(wxEVT_ACTIVATE_APP, &WorldFollower::OnActivate, this);
    loadingTimer.Bind(wxEVT_TIMER, [this](wxTimerEvent&) { Ask({}); });
}

WorldFollower::~WorldFollower() {
    wxTheApp->Unbind(wxEVT_ACTIVATE_APP, &WorldFollower::OnActivate, this);
}

// Whoever comes back from the game may have loaded one there.
void WorldFollower::OnActivate(wxActivateEvent& event) {
    event.Skip();
    if (event.GetActive()) Look();
}

void WorldFollower::BeginAnew() {
    known.reset();
    Look();
}

void WorldFollower::Look(const std::function<void()>& whenFound) {
    // Whoever has a command for a game that hangs shall not wait for this question, too.
    if (frame.GetGameConnection().HasAnswered()) Ask(whenFound);
}

void WorldFollower::Ask(const std::function<void()>& whenFound) {
    if (!IsC3Era(frame.GetGameVersion())) return;
    const auto take = [=, this, asked = frame.GetEngine()](bool answered, const std::string& reply,
                                                           int resultCode) {
        const bool isCancelled = !answered && resultCode == -1;
        if (isCancelled || asked != frame.GetEngine()) return;
        if (!answered) return FollowSilence(asked);
        const auto world = resultCode == 0 ? ParseWorld(reply) : std::nullopt;
        if (!world) return;
        const bool isOther = known && engine == asked && world->WasLoadedSince(*known);
        known = world;
        engine = asked;
        if (!isOther) return;
        onOtherWorld();
        if (whenFound) whenFound();
    };
    frame.GetAsyncExecutor().Post(worldQuery, lifetime.Guard(take));
}

void WorldFollower::FollowSilence(const EngineRecord& asked) {
    if (StillRuns(asked))
        loadingTimer.StartOnce(loadingPause);
    else
        frame.GetGameConnection().NoticeEnd(); // title and status line follow
}
