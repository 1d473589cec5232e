/*
 * Decides which commands the menus of the COB editor offer, from the game of the document and the
 * row concerned. CobItemMenu goes by the kind of the clicked row, CobAddMenu by the agent around
 * the current row. Both only build rows of command ids and texts; nothing here changes the
 * document.
 */
#include "cobeditor/CobMenus.h"

#include "app/CreaturesText.h"
#include "cobeditor/CobNodes.h"

MenuRows CobItemMenu(const CobDocument& document, const NodeKey& clicked) {
    const bool isCreatures1 = document.game == CobGame::Creatures1;
    const MenuRow open{CobCommand::OpenScript, "Open in Editor"};
    switch (clicked.kind) {
    case CobNode::Agent: {
        MenuRows rows{{CobCommand::AddEventScript, "Add Event Script"}};
        if (isCreatures1) rows.push_back({CobCommand::AddInstallScript, "Add Install Script"});
        if (CanRemoveCobItem(document, clicked)) rows.push_back({CobCommand::RemoveAgent, "Remove Agent"});
        return rows;
    }
    case CobNode::InstallScript:
        if (!isCreatures1) return {open};
        return {open, {CobCommand::RemoveInstallScript, "Remove Install Script"}};
    case CobNode::RemoveScript:
        // The empty row parts the command for the script itself from the two that deal with RCB
        // files.
        return {open,
                {},
                {CobCommand::ExportRemover, "Export Remover as RCB..."},
                {CobCommand::ImportRemover, "Import Remover from RCB..."}};
    case CobNode::EventScripts:
        return {{CobCommand::AddEventScript, "Add Event Script"}};
    case CobNode::EventScript:
        return {open, {CobCommand::RemoveEventScript, "Remove Event Script"}};
    case CobNode::RequiredFiles:
        return {{CobCommand::AddRequiredFile, "Add Required File"}};
    case CobNode::RequiredFile:
        return {{CobCommand::RemoveRequiredFile, "Remove Required File"}};
    case CobNode::EmbeddedFiles:
        return {{CobCommand::AddEmbeddedFile, "Add Embedded File"}};
    case CobNode::EmbeddedFile:
        return {{CobCommand::RemoveEmbeddedFile, "Remove Embedded File"}};
    default:
        return {};
    }
}

MenuRows CobAddMenu(const CobDocument& document, const std::optional<NodeKey>& current) {
    const bool isCreatures1 = document.game == CobGame::Creatures1;
    // Rows outside the agents, such as embedded files, carry agent 0 as well. Without this test
    // they would offer to add things to the first agent.
    const bool isInAgent = current && IsInsideCobAgent(current->kind);
    MenuRows rows;
    if (const CobAgent* agent = isInAgent ? ItemAt(document.agents, current->agent) : nullptr) {
        const wxString to =
            " to " + (agent->name.empty() ? wxString("this agent") : DecodeCreaturesText(agent->name));
        rows.push_back({CobCommand::AddEventScript, "Event Script" + to});
        if (isCreatures1)
            rows.push_back({CobCommand::AddInstallScript, "Install Script" + to});
        else
            rows.push_back({CobCommand::AddRequiredFile, "Required File" + to});
    }
    // A Creatures 1 document is offered no further agents or embedded files, so its menu is empty
    // when the current row is in no agent.
    if (isCreatures1) return rows;
    // The empty row is a divider, needed only when rows for an agent stand above it.
    if (!rows.empty()) rows.push_back({});
    rows.push_back({CobCommand::AddAgent, "New Agent"});
    rows.push_back({CobCommand::AddEmbeddedFile, "New Embedded File..."});
    return rows;
}
