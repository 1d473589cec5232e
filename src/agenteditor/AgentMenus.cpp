/*
 * Puts together the rows of the agent editor's menus from the state of the document; nothing is
 * changed here. AgentItemMenu serves a clicked item, AgentTreeMenu the tree as a whole, and
 * AgentAddMenu offers what can be added at the current row. They share small builders that return
 * rows for one agent or one kind of item. A row is left out when its command makes no sense at the
 * moment, such as adding a second remove script.
 */
#include "agenteditor/AgentMenus.h"

#include "agenteditor/AgentDocumentEdits.h"
#include "agenteditor/AgentNodes.h"
#include "app/CreaturesText.h"

namespace {

// A row without command and label stands for the line between groups.
const MenuRow separator;

// The type is coded into the command's number, so the numbers from AddAgent up to AddAgent plus
// the largest type must not be used for other commands.
MenuRow AddAgentRow(AgentType type, const char* label) {
    return {AgentCommand::AddAgent + static_cast<int>(type), label};
}

void Append(MenuRows& rows, std::initializer_list<MenuRow> more) {
    rows.insert(rows.end(), more);
}

MenuRows AddAgentRows(const AgentDocument& document) {
    // Such a document gets its own four types and none of the others.
    if (IsSeaMonkeysDocument(document))
        return {AddAgentRow(AgentType::LIVE, "Add Sea-Monkeys Creature (LIVE)"),
                AddAgentRow(AgentType::MACH, "Add Sea-Monkeys Machine (MACH)"),
                AddAgentRow(AgentType::MONK, "Add Sea-Monkeys Monkey (MONK)"),
                AddAgentRow(AgentType::HAND, "Add Sea-Monkeys Hand (HAND)")};
    return {AddAgentRow(AgentType::DSAG, "Add Docking Station Agent (DSAG)"),
            AddAgentRow(AgentType::AGNT, "Add Creatures 3 Agent (AGNT)"),
            AddAgentRow(AgentType::CVAG, "Add Creatures Village Agent (CVAG)"),
            AddAgentRow(AgentType::EGGS, "Add Egg Agent (EGGS)")};
}

// Both Duplicate rows send the same command. Only the label names the target, which is the other
// one of AGNT and DSAG, so the code that handles it has to go by the agent's type.
MenuRows AgentRows(const AgentDocument& document, const AgentBlock& agent) {
    MenuRows rows = AddAgentRows(document);
    if (agent.type == AgentType::AGNT)
        Append(rows,
               {separator, {AgentCommand::DuplicateAgent, "Duplicate as Docking Station Agent (DSAG)"}});
    if (agent.type == AgentType::DSAG)
        Append(rows, {separator, {AgentCommand::DuplicateAgent, "Duplicate as Creatures 3 Agent (AGNT)"}});
    // The last agent can't be removed from this menu.
    if (document.agents.size() > 1)
        Append(rows, {separator, {AgentCommand::RemoveAgent, "Remove This Agent"}});
    return rows;
}

MenuRows ScriptsRows(const AgentBlock& agent) {
    MenuRows rows{{AgentCommand::NewInstallScript, "New Install Script"},
                  {AgentCommand::AddInstallScripts, "Add Install Script..."}};
    if (!agent.hasRemoveScript) rows.push_back({AgentCommand::AddRemoveScript, "Add Remove Script"});
    return rows;
}

// Commands carry no item of their own: the handler has to know which row was clicked. Kinds
// without a case get no rows.
MenuRows RowsInAgent(const AgentDocument& document, const AgentBlock& agent, int kind) {
    switch (kind) {
    case AgentNode::Agent:
        return AgentRows(document, agent);
    case AgentNode::Descriptions:
        return {{AgentCommand::AddDescription, "Add Description Language"}};
    case AgentNode::Description:
        return {{AgentCommand::RemoveDescription, "Remove Description"}};
    case AgentNode::Dependencies:
        return {{AgentCommand::AddDependency, "Add Dependency..."}};
    case AgentNode::Dependency:
        return {{AgentCommand::RemoveDependency, "Remove Dependency"}};
    case AgentNode::Scripts:
        return ScriptsRows(agent);
    case AgentNode::InstallScript:
        return {{AgentCommand::OpenScript, "Open Script"},
                {AgentCommand::RemoveInstallScript, "Remove Install Script"}};
    case AgentNode::RemoveScript:
        return {{AgentCommand::OpenScript, "Open Script"},
                {AgentCommand::DeleteRemoveScript, "Delete Remove Script"}};
    case AgentNode::OtherTags:
        return {{AgentCommand::AddStringTag, "Add String Tag..."},
                {AgentCommand::AddIntTag, "Add Integer Tag..."}};
    // One command serves both kinds of tag, so its handler has to tell them apart by the key.
    case AgentNode::IntTag:
    case AgentNode::StringTag:
        return {{AgentCommand::RemoveTag, "Remove Tag"}};
    default:
        return {};
    }
}

// What can be added to one agent. Egg layers have neither descriptions nor scripts.
MenuRows AddToAgentRows(const AgentBlock& agent) {
    // The name says which agent gets the addition, as this menu isn't opened on the agent itself:
    // with "Ball" a row reads "Dependency to Ball...".
    const wxString to =
        " to " + (agent.chunkName.empty() ? wxString("this agent") : DecodeCreaturesText(agent.chunkName));
    const bool isEgg = agent.type == AgentType::EGGS;
    MenuRows rows;
    if (!isEgg) rows.push_back({AgentCommand::AddDescription, "Description Language" + to});
    rows.push_back({AgentCommand::AddDependency, "Dependency" + to + "..."});
    if (!isEgg) {
        rows.push_back({AgentCommand::NewInstallScript, "New Install Script" + to});
        rows.push_back({AgentCommand::AddInstallScripts, "Add Install Script" + to + "..."});
        if (!agent.hasRemoveScript) rows.push_back({AgentCommand::AddRemoveScript, "Remove Script" + to});
    }
    // Ends with a separator because AgentAddMenu puts more rows behind these in every case.
    Append(rows, {{AgentCommand::AddStringTag, "String Tag" + to + "..."},
                  {AgentCommand::AddIntTag, "Integer Tag" + to + "..."},
                  separator});
    return rows;
}

} // namespace

MenuRows AgentItemMenu(const AgentDocument& document, const NodeKey& clicked,
                       const std::vector<NodeKey>& removable) {
    // A selection of several items goes before the clicked one, whatever its kind: with three of
    // them the only row is "Remove 3 Selected Items".
    if (removable.size() > 1)
        return {
            {AgentCommand::RemoveSelection, wxString::Format("Remove %zu Selected Items", removable.size())}};
    // These kinds belong to the document and not to an agent. They are settled before
    // clicked.agent is looked up, which says nothing for them.
    switch (clicked.kind) {
    case AgentNode::Root:
    case AgentNode::Files:
        return AgentTreeMenu(document);
    // The braces limit `rows` to this case; without them the jump to the next label would cross
    // its initialization and not compile.
    case AgentNode::File: {
        MenuRows rows;
        if (IsFileMissingFromDependencies(document, clicked.item))
            rows.push_back({AgentCommand::AddToDependencies, "Add to Dependencies"});
        rows.push_back({AgentCommand::RemoveFile, "Remove File Chunk"});
        return rows;
    }
    case AgentNode::OtherChunk:
        return {{AgentCommand::RemoveChunk, "Remove Chunk"}};
    }
    // A key whose agent is gone gives an empty menu.
    const AgentBlock* agent = ItemAt(document.agents, clicked.agent);
    return agent ? RowsInAgent(document, *agent, clicked.kind) : MenuRows();
}

MenuRows AgentTreeMenu(const AgentDocument& document) {
    MenuRows rows = AddAgentRows(document);
    Append(rows, {separator, {AgentCommand::AddFiles, "Add File or Script..."}});
    return rows;
}

MenuRows AgentAddMenu(const AgentDocument& document, const std::optional<NodeKey>& current) {
    MenuRows rows;
    const bool isInAgent = current && IsInsideAgent(current->kind);
    // Null both when the current row is in no agent and when its agent can't be found; either way
    // the menu starts with the rows below.
    if (const AgentBlock* agent = isInAgent ? ItemAt(document.agents, current->agent) : nullptr)
        rows = AddToAgentRows(*agent);
    // For a stored file the menu starts with this row, but only while some dependency on it is
    // missing.
    if (current && current->kind == AgentNode::File && IsFileMissingFromDependencies(document, current->item))
        Append(rows, {{AgentCommand::AddToDependencies, "Add to Dependencies"}, separator});
    // These rows send the same commands as those of AddAgentRows and differ only in their wording,
    // so a type is added in the same way from either menu.
    Append(rows, {AddAgentRow(AgentType::DSAG, "New Docking Station Agent (DSAG)"),
                  AddAgentRow(AgentType::AGNT, "New Creatures 3 Agent (AGNT)"),
                  AddAgentRow(AgentType::CVAG, "New Creatures Village Agent (CVAG)"),
                  AddAgentRow(AgentType::EGGS, "New Egg Agent (EGGS)"),
                  separator,
                  {AgentCommand::AddFiles, "File or Script..."}});
    return rows;
}
