#pragma once

#include <optional>
#include <string>

#include "GameVersion.h"
#include "ScriptTuple.h"
#include "inspect/AgentList.h"

// The texts that act on one agent or ask about it.

std::string BuildKillAgent(GameVersion game, const AgentKey& agent);
std::string BuildKillAllOfType(GameVersion game, const AgentKey& agent);
std::string BuildCentreCamera(int unid); // of Creatures 3 and later games, as the next one
std::string BuildTrackAgent(int unid);   // the camera follows it

std::string BuildClassifierQuery(GameVersion game, int unid);
std::optional<SpeciesKey> ReadClassifier(GameVersion game, const std::string& reply);

// Asks for the agent behind this one among those of its type; after the last comes the first, and for an
// agent that has gone any of them.
std::string BuildNextOfTypeQuery(GameVersion game, const AgentKey& agent);
