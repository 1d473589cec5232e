#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include <wx/timer.h>
#include <wx/treebase.h>

#include "app/Lifetime.h"
#include "connection/EngineRecord.h"
#include "inspect/AgentList.h"
#include "window/ToolPanel.h"

class IAppFrame;
class wxMenu;
class wxTreeCtrl;
class wxTreeEvent;

// The Agent Inspector: all agents of the running world by their type. While it is shown it asks the engine
// every three seconds.
class AgentInspectorPanel : public ToolPanel {
public:
    AgentInspectorPanel(wxWindow* parent, IAppFrame* appFrame);

    void Clear();
    void ApplyTheme(const ThemeColors& colours) override;
    // Null for a row that no command works on.
    std::unique_ptr<wxMenu> BuildContextMenu(const wxTreeItemId& item);

    wxTreeCtrl* const tree;

private:
    void OnShown(bool shown) override;
    void Refresh();
    void OnItemActivated(wxTreeEvent& event);

    // AgentInspectorPanelTree.cpp
    void ShowAgents(std::vector<AgentKey> now);
    void ShowAnew(std::vector<AgentKey> now); // with the same branches open
    void RemoveNode(const AgentKey& agent);   // and the groups that it leaves empty
    wxTreeItemId EnsureNode(const AgentKey& agent);
    wxString LabelOf(const AgentKey& agent) const;
    AgentKey KeyOf(const wxTreeItemId& item) const;
    // Whether the engine has named the agent, or the species as a whole.
    bool IsListed(const AgentKey& agent) const;

    // AgentInspectorPanelMenu.cpp
    bool Confirm(const wxString& question, const wxString& caption); // for the game that is shown
    void Kill(const AgentKey& agent);
    void KillAllOfType(const AgentKey& agent);

    IAppFrame* const appFrame;
    std::vector<AgentKey> agents; // that the tree shows, ascending
    EngineRecord shownRun;        // of the game in which they live
    std::map<AgentKey, wxTreeItemId> nodes;
    wxTimer refreshTimer{this};
    bool isRefreshing = false;
    const Lifetime lifetime;
};
