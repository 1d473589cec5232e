/*
 * Keeps the tree in step with the list of agents. ShowAgents compares the new list with the shown
 * one and touches just the rows that differ, while ShowAnew rebuilds the tree and restores open
 * branches and the selection. The map of nodes holds a row for each agent and each group above it,
 * but the list of agents holds only what the engine named; both have to change together with the
 * tree.
 */
#include "inspect/AgentInspectorPanel.h"

#include <algorithm>

#include <wx/treectrl.h>
#include <wx/wupdlock.h>

#include "caos/ClassifierNames.h"
#include "window/IAppFrame.h"

namespace {

// Ties a row to its key. The tree owns the object and deletes it with the row.
struct NodeData : wxTreeItemData {
    explicit NodeData(const AgentKey& agent) : agent(agent) {}
    const AgentKey agent;
};

} // namespace

void AgentInspectorPanel::Clear() {
    agents.clear();
    nodes.clear();
    tree->DeleteAllItems();
    tree->AddRoot("Agents");
}

void AgentInspectorPanel::ShowAgents(std::vector<AgentKey> now) {
    const AgentListChange change = CompareAgentLists(agents, now);
    // If none of the shown agents is left, the world is taken for another one. ShowAnew empties
    // the list before it calls back here, so this is false the second time and the two do not call
    // each other forever.
    const bool isOtherWorld = !agents.empty() && change.removed.size() == agents.size();
    if (isOtherWorld) return ShowAnew(std::move(now));
    // Has to come before the rows change, as RemoveNode looks keys up in the new list.
    agents = std::move(now);
    if (change.removed.empty() && change.added.empty()) return;
    const wxWindowUpdateLocker atOnce(tree);
    // The new ones first: a group stays open in its place though others have followed all its agents.
    for (const AgentKey& agent : change.added)
        EnsureNode(agent);
    for (const AgentKey& agent : change.removed)
        RemoveNode(agent);
}

void AgentInspectorPanel::ShowAnew(std::vector<AgentKey> now) {
    const wxWindowUpdateLocker atOnce(tree);
    // Keys are kept, not items, because Clear makes all item ids useless. Without a selection this
    // is the empty key, which is not among the nodes.
    const AgentKey selected = KeyOf(tree->GetSelection());
    std::vector<AgentKey> open;
    for (const auto& [agent, item] : nodes)
        if (tree->IsExpanded(item)) open.push_back(agent);
    Clear();
    ShowAgents(std::move(now));
    for (const AgentKey& agent : open)
        if (const auto node = nodes.find(agent); node != nodes.end()) tree->Expand(node->second);
    if (const auto node = nodes.find(selected); node != nodes.end()) tree->SelectItem(node->second);
}

void AgentInspectorPanel::RemoveNode(const AgentKey& agent) {
    // Climbs from 2 13 4 812 to 2 13 4, 2 13 and 2, and stops at the first group that still has a
    // row below it or is listed itself.
    for (AgentKey key = agent; key != AgentKey(); key = key.Group()) {
        const auto node = nodes.find(key);
        if (node == nodes.end() || IsListed(key) || tree->GetChildrenCount(node->second, false) > 0) return;
        tree->Delete(node->second);
        nodes.erase(node);
    }
}

// Makes missing groups first: for 2 13 4 812 the rows of 2, 2 13 and 2 13 4. The empty key ends
// the recursion at the root. New rows go to the end of their group.
wxTreeItemId AgentInspectorPanel::EnsureNode(const AgentKey& agent) {
    if (agent == AgentKey()) return tree->GetRootItem();
    if (const auto node = nodes.find(agent); node != nodes.end()) return node->second;
    const wxTreeItemId group = EnsureNode(agent.Group());
    return nodes[agent] = tree->AppendItem(group, LabelOf(agent), -1, -1, new NodeData(agent));
}

wxString AgentInspectorPanel::LabelOf(const AgentKey& agent) const {
    const ClassifierNames& names = appFrame->GetClassifierNames();
    // Genus 13 of family 2 reads "2 13 - " and its name if it has one, otherwise "Genus 13".
    const auto withName = [](const wxString& numbers, const std::string& name, const wxString& otherwise) {
        return name.empty() ? otherwise : numbers + " - " + wxString::FromUTF8(name);
    };
    if (agent.IsAgent()) return wxString::Format("Agent %d", agent.unid);
    const wxString family = std::to_string(agent.family);
    if (agent.genus < 0) return withName(family, names.FamilyName(agent.family), "Family " + family);
    const wxString genus = std::to_string(agent.genus);
    if (agent.species < 0)
        return withName(family + " " + genus, names.GenusName(agent.family, agent.genus), "Genus " + genus);
    const wxString species = family + " " + genus + " " + std::to_string(agent.species);
    return withName(species, names.SpeciesName(agent.family, agent.genus, agent.species), species);
}

// The root carries no data, so it gives the empty key, as an invalid item does.
AgentKey AgentInspectorPanel::KeyOf(const wxTreeItemId& item) const {
    const auto* data = item.IsOk() ? dynamic_cast<NodeData*>(tree->GetItemData(item)) : nullptr;
    return data ? data->agent : AgentKey();
}

// The search needs the list ascending, as ReadAgentList returns it.
bool AgentInspectorPanel::IsListed(const AgentKey& agent) const {
    return std::ranges::binary_search(agents, agent);
}
