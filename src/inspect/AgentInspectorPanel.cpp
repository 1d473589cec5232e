/*
 * Sets up the tree and keeps it fresh while the panel is shown. A one-shot timer leads to Refresh,
 * which posts the question for the agent list; the reply updates the tree and starts the timer
 * again. A slow game is thus asked less often, as the pause begins only with its reply. OnShown
 * starts and stops this chain.
 */
#include "inspect/AgentInspectorPanel.h"

#include <utility>

#include <wx/sizer.h>
#include <wx/treectrl.h>

#include "app/ThemeColors.h"
#include "connection/AsyncGameExecutor.h"
#include "inspect/WatchedGame.h"
#include "window/IAppFrame.h"
#include "window/ListColours.h"
#include "window/TreeMenu.h"

namespace {

constexpr int refreshMilliseconds = 3000;

} // namespace

AgentInspectorPanel::AgentInspectorPanel(wxWindow* parent, IAppFrame* appFrame)
    : ToolPanel(parent), tree(new wxTreeCtrl(this, wxID_ANY, wxDefaultPosition, wxDefaultSize,
                                             wxTR_HAS_BUTTONS | wxTR_LINES_AT_ROOT | wxTR_HIDE_ROOT)),
      appFrame(appFrame) {
    auto* sizer = new wxBoxSizer(wxVERTICAL);
    sizer->Add(tree, wxSizerFlags(1).Expand());
    SetSizer(sizer);
    tree->Bind(wxEVT_TREE_ITEM_ACTIVATED, &AgentInspectorPanel::OnItemActivated, this);
    ShowRowMenus(*tree, [this](const wxTreeItemId& row) { return BuildContextMenu(row); });
    Bind(wxEVT_TIMER, [this](wxTimerEvent&) { Refresh(); });
    // Also adds the hidden root, under which EnsureNode hangs the families.
    Clear();
    // Named with its class because a virtual call in a constructor does not reach the override of
    // a derived class.
    AgentInspectorPanel::ApplyTheme(CurrentThemeColors());
}

void AgentInspectorPanel::ApplyTheme(const ThemeColors& colours) {
    ApplyListColours(*this, colours);
    ApplyListColours(*tree, colours);
}

void AgentInspectorPanel::OnShown(bool shown) {
    // A reply that arrives after the panel was hidden finds this false and leaves the timer alone.
    isRefreshing = shown;
    if (!shown)
        refreshTimer.Stop();
    else if (!refreshTimer.IsRunning())
        refreshTimer.StartOnce(refreshMilliseconds);
}

void AgentInspectorPanel::Refresh() {
    if (!isRefreshing) return;
    if (!CanInspectGame(*appFrame)) {
        // Keeps the chain alive without a question, so that a game which becomes available later
        // is picked up.
        refreshTimer.StartOnce(refreshMilliseconds);
        return;
    }
    const GameVersion game = appFrame->GetGameVersion();
    const auto complete = [this, game](bool answered, const std::string& reply, int resultCode) {
        // Another game may have been chosen meanwhile, whose agents have other names.
        if (answered && resultCode == 0 && game == appFrame->GetGameVersion()) {
            // Remembers the engine that answered and hands back the one before. For the same
            // engine just the differences are applied; for another the tree is rebuilt, since
            // equal numbers there mean other agents.
            const EngineRecord before = std::exchange(shownRun, appFrame->GetEngine());
            std::vector<AgentKey> now = ReadAgentList(game, reply);
            before == shownRun ? ShowAgents(std::move(now)) : ShowAnew(std::move(now));
        }
        // Runs after a failed or outdated reply too, or a single failure would end the refreshing.
        if (isRefreshing) refreshTimer.StartOnce(refreshMilliseconds);
    };
    appFrame->GetAsyncExecutor().Post(BuildAgentListQuery(game), lifetime.Guard(complete));
}

void AgentInspectorPanel::OnItemActivated(wxTreeEvent& event) {
    const AgentKey agent = KeyOf(event.GetItem());
    if (agent.IsAgent())
        appFrame->CreateWatchWindow(agent.family, agent.genus, agent.species, agent.unid);
    else
        tree->Toggle(event.GetItem());
}
