#pragma once

#include <string>

#include "GameVersion.h"

// The texts that stop the clock of a game, move it by single steps and follow one agent.

std::string PauseStateQuery(GameVersion game);
bool ReadPauseState(GameVersion game, const std::string& reply);
std::string TogglePauseText(GameVersion game);

std::string StepText(int trackedUnid); // of the tracked agent; -1: of the whole game

std::string TrackedAgentQuery(GameVersion game);
int ReadTrackedAgent(GameVersion game, const std::string& reply); // -1: none
