#pragma once

#include <vector>

#include "GameVersion.h"

// The process of a running game: of the later ones the copy that ChooseEngine gives or, when none is
// selected, one that cannot be connected to. 0 when none runs.
int FindGameProcess(const NamedGame& game);

// Also when it does not answer.
bool IsGameRunning(const NamedGame& game);

// The games that run, busy or not, each copy of them, the later games first.
std::vector<NamedGame> FindRunningGames();

// Also one that is busy, has yet to start or cannot be connected to.
bool IsAnyCopyRunning(const NamedGame& game);
