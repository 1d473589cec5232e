#include "frame/WorldFollower.h"

#include <utility>

#include <wx/app.h>

#include "connection/AsyncGameExecutor.h"
#include "connection/GameConnection.h"
#include "window/IAppFrame.h"

WorldFollower::WorldFollower(IAppFrame& frame, std::function<void()> onOtherWorld)
    : frame(frame), onOtherWorld(std::move(onOtherWorld)) {
    wxTheApp->Bind(wxEVT_ACTIVATE_APP, &WorldFollower::OnActivate, this);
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
    if (!IsC3Era(frame.GetGameVersion()) || !frame.GetGameConnection().HasAnswered()) return;
    const auto take = [=, this, asked = frame.GetEngine()](bool answered, const std::string& reply,
                                                           int resultCode) {
        const auto world = answered && resultCode == 0 ? ParseWorld(reply) : std::nullopt;
        if (!world || asked != frame.GetEngine()) return;
        const bool isOther = known && engine == asked && world->WasLoadedSince(*known);
        known = world;
        engine = asked;
        if (!isOther) return;
        onOtherWorld();
        if (whenFound) whenFound();
    };
    frame.GetAsyncExecutor().Post(worldQuery, lifetime.Guard(take));
}
