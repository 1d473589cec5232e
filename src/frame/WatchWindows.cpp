/*
 * Opens watch windows, holds weak references to them and passes changes in the program on to those
 * still open. Each way of opening one ends in Open, and its closing comes back through OnClose,
 * which ends the following of an agent that no other window shows. Calls to all windows run over a
 * fresh copy of the list, so a window that closes meanwhile does not upset the loop.
 */
#include "frame/WatchWindows.h"

#include <algorithm>
#include <memory>

#include <wx/frame.h>
#include <wx/textdlg.h>

#include "app/AsciiText.h"
#include "frame/AppController.h"
#include "frame/GameDriver.h"
#include "inspect/AgentCommands.h"
#include "inspect/WatchedGame.h"
#include "window/IAppFrame.h"

void WatchWindows::Open(const AgentKey& target) {
    // A list element keeps its address while others are added or erased, so the reference handed
    // over here stays good.
    WatchFrame& opened = controller.OpenPopup(
        windows.emplace_back(), [&] { return new WatchFrame(appFrame, controller.Driver(), target); });
    opened.Bind(wxEVT_CLOSE_WINDOW, [this, &opened](wxCloseEvent& event) {
        // Passes the event on to the handlers behind this one, without which the frame would not
        // go away.
        event.Skip();
        OnClose(opened);
    });
    // The click that opens it can bring the main window forward once more.
    opened.CallAfter([&opened] { opened.Raise(); });
}

// Nobody sees any more that the game follows an agent, and that it stands still for that.
void WatchWindows::OnClose(const WatchFrame& closed) {
    // The closing frame still exists here. Its entry has to go first, or the search below would
    // find it and the following would go on.
    std::erase_if(windows, [&](const auto& window) { return !window || window == &closed; });
    const int followed = controller.Driver().FollowedUnid();
    const auto shows = [&](const WatchFrame* window) { return window->WatchedUnid() == followed; };
    // With two windows on the followed agent 812, closing one changes nothing; closing the second
    // stops the following.
    if (followed >= 0 && std::ranges::none_of(Windows(), shows)) controller.Driver().StopFollowing();
}

void WatchWindows::OpenHotspot() {
    if (controller.EnsureConnected(true)) Open({0, 0, 0, hotspotWatch});
}

void WatchWindows::AskForAgent() {
    if (!controller.EnsureConnected(true)) return;
    wxTextEntryDialog dialog(appFrame.GetFrameWindow(),
                             "Enter agent UNID (or -1 for global):", "New Watch Window", "-1");
    if (dialog.ShowModal() != wxID_OK) return;
    const auto unid = ParseInteger(dialog.GetValue().utf8_string());
    if (!unid) return;
    // No type is asked for a negative number, so the -1 that the dialog offers opens with type 0 0
    // 0.
    if (*unid < 0) return Open({0, 0, 0, *unid});
    const GameVersion game = appFrame.GetGameVersion();
    const auto reply = AskGame(appFrame, BuildClassifierQuery(game, *unid));
    // Without an answer, or with fewer than three numbers in it, the window still opens, with a
    // default type.
    const SpeciesKey type = (reply ? ReadClassifier(game, *reply) : std::nullopt).value_or(SpeciesKey{});
    Open({type.family, type.genus, type.species, *unid});
}

void WatchWindows::CloseAll() {
    for (WatchFrame* window : Windows())
        window->Close();
}

void WatchWindows::GameChanged() {
    for (WatchFrame* window : Windows())
        window->GameChanged();
}

void WatchWindows::ScriptsChanged() {
    for (WatchFrame* window : Windows())
        window->ScriptsChanged();
}

bool WatchWindows::HasAny() const {
    return !Windows().empty();
}

// The pointer in the token is null, yet its owners are counted and its deleter runs when the last
// one goes. With no window open that is the local one, so whenDone runs before this returns.
void WatchWindows::RefreshAll(const std::function<void()>& whenDone) {
    // The last window that lets go of it calls whenDone.
    const std::shared_ptr<void> token(nullptr, [whenDone](void*) { whenDone(); });
    for (WatchFrame* window : Windows())
        window->RefreshFromGame([token] {});
}

// A frame that has been closed is destroyed a little later, and until then its weak reference is
// not null; hence the second test.
std::vector<WatchFrame*> WatchWindows::Windows() const {
    std::vector<WatchFrame*> open;
    for (const auto& window : windows)
        if (window && !window->IsBeingDeleted()) open.push_back(window);
    return open;
}
