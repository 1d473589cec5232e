/*
 * Builds the context menu of a row and carries out its commands. The commands hold a copy of the
 * row's key and not the tree item, because a refresh can delete the item while a menu or a
 * question is open. Both kill commands ask the user first and then check that the engine and the
 * target are still there before they send a text to the game.
 */
#include "inspect/AgentInspectorPanel.h"

#include <wx/msgdlg.h>
#include <wx/treectrl.h>

#include "app/CommandIds.h"
#include "inspect/AgentCommands.h"
#include "inspect/WatchedGame.h"
#include "window/IAppFrame.h"
#include "window/MenuItems.h"

std::unique_ptr<wxMenu> AgentInspectorPanel::BuildContextMenu(const wxTreeItemId& item) {
    const AgentKey agent = KeyOf(item);
    // Families, genera and species are rows that the tree adds for order; unless the engine listed
    // such a key itself, it gets no menu.
    if (!IsListed(agent)) return nullptr;
    auto menu = std::make_unique<wxMenu>();
    if (agent.IsAgent()) {
        AppendItem(*menu, CommandId::AgentWatch, "Watch Agent", [this, agent] {
            appFrame->CreateWatchWindow(agent.family, agent.genus, agent.species, agent.unid);
        });
        menu->AppendSeparator();
        AppendItem(*menu, CommandId::AgentKill, "Kill Agent", [this, agent] { Kill(agent); });
    }
    AppendItem(*menu, CommandId::AgentKillAllOfType, "Kill All of Type",
               [this, agent] { KillAllOfType(agent); });
    // The two camera texts are written for Creatures 3 and later games.
    if (agent.IsAgent() && IsC3Era(appFrame->GetGameVersion())) {
        menu->AppendSeparator();
        AppendItem(*menu, CommandId::AgentCenterCamera, "Center Camera on Agent",
                   [this, agent] { AskGame(*appFrame, BuildCentreCamera(agent.unid)); });
        AppendItem(*menu, CommandId::AgentTrack, "Track Agent",
                   [this, agent] { AskGame(*appFrame, BuildTrackAgent(agent.unid)); });
    }
    return menu;
}

// While a question stands the player can load another world, where the number is another agent's, and a file
// that opens can turn the window to another game.
bool AgentInspectorPanel::Confirm(const wxString& question, const wxString& caption) {
    // A copy, because refreshes go on behind the message box and can replace shownRun.
    const EngineRecord asked = shownRun;
    return wxMessageBox(question, caption, wxYES_NO | wxICON_QUESTION, this) == wxYES &&
           appFrame->GetEngine() == asked;
}

void AgentInspectorPanel::Kill(const AgentKey& agent) {
    // The rows move as agents come and go, and a click can meet the neighbour.
    const wxString question = wxString::Format("Kill agent %d of type %d %d %d?", agent.unid, agent.family,
                                               agent.genus, agent.species);
    // The list is searched after the question, not before, since the agent may have gone while it
    // stood.
    if (Confirm(question, "Confirm Kill") && IsListed(agent))
        AskGame(*appFrame, BuildKillAgent(appFrame->GetGameVersion(), agent));
}

void AgentInspectorPanel::KillAllOfType(const AgentKey& agent) {
    // Agent 812 of type 2 13 4 becomes the key 2 13 4 -1, that of its species row. This row stays
    // while any agent of the type is listed, so the command still works when the clicked agent has
    // gone.
    const AgentKey type{agent.family, agent.genus, agent.species, -1};
    const wxString question =
        wxString::Format("Kill all agents of type %d %d %d?", type.family, type.genus, type.species);
    if (Confirm(question, "Confirm Kill All") && nodes.contains(type))
        AskGame(*appFrame, BuildKillAllOfType(appFrame->GetGameVersion(), type));
}
