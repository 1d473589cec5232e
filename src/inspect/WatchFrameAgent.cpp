/*
 * Leads from the watched agent to others by questions whose replies are awaited on the spot: the
 * target takes the number of the next agent of its type, and a number in the value column opens a
 * further window.
 */
#include "inspect/WatchFrame.h"

#include <wx/listctrl.h>

#include "app/AsciiText.h"
#include "connection/ScriptQueries.h"
#include "inspect/AgentCommands.h"
#include "inspect/IAgentFollower.h"
#include "inspect/WatchSourceView.h"
#include "inspect/WatchedGame.h"
#include "window/IAppFrame.h"

void WatchFrame::WatchNextAgentOfType() {
    if (!HasAgent()) return;
    const GameVersion game = appFrame.GetGameVersion();
    const auto reply = AskGame(appFrame, BuildNextOfTypeQuery(game, target));
    const std::vector<int> numbers = reply ? ParseIntegers(PlainReply(game, *reply)) : std::vector<int>();
    // A missing reply, a negative number or the agent's own number leaves the target as it is.
    if (numbers.empty() || numbers.front() < 0 || numbers.front() == target.unid) return;
    target.unid = numbers.front();
    UpdateTitle();
}

void WatchFrame::ToggleFollowing() {
    if (HasAgent()) follower.ToggleFollowing(target.unid);
}

// A value can be the number of another agent.
void WatchFrame::OnValueActivated(wxListEvent& event) {
    // Column 1 is the text shown to the user, so messages such as "(no response)" arrive here too.
    const auto unid = ParseInteger(list->GetItemText(event.GetIndex(), 1).utf8_string());
    if (!unid || *unid < 0) return;
    const GameVersion game = appFrame.GetGameVersion();
    const auto reply = AskGame(appFrame, BuildClassifierQuery(game, *unid));
    const auto type = reply ? ReadClassifier(game, *reply) : std::nullopt;
    if (type) appFrame.CreateWatchWindow(type->family, type->genus, type->species, *unid);
}
