#pragma once

#include <compare>
#include <string>
#include <vector>

#include "GameVersion.h"

// An agent of the running world, or a group of agents: parts that a group does not have are -1.
struct AgentKey {
    int family = -1;
    int genus = -1;
    int species = -1;
    int unid = -1;

    auto operator<=>(const AgentKey&) const = default;
    bool IsAgent() const { return unid >= 0; }
    AgentKey Group() const; // the next larger one; that of a family holds all agents
};

// The numbers of its type as scripts write them, such as "2 13 7".
std::string TypeText(const AgentKey& agent);
// Conditions on the agent that the engine is turned to.
std::string HasTypeOf(const AgentKey& agent);
std::string HasOtherTypeThan(const AgentKey& agent);
// Writes the type of the agent that the engine is turned to, in lines of their own.
std::string BuildTypeOutput(GameVersion game);

// Asks for all agents of the world. The game is Creatures 2 or a later one.
std::string BuildAgentListQuery(GameVersion game);
// Ascending, each once.
std::vector<AgentKey> ReadAgentList(GameVersion game, const std::string& reply);

// What makes one list from another; both ascend.
struct AgentListChange {
    std::vector<AgentKey> removed;
    std::vector<AgentKey> added;
};
AgentListChange CompareAgentLists(const std::vector<AgentKey>& before, const std::vector<AgentKey>& now);
