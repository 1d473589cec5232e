#pragma once

#include <vector>

#include "GameVersion.h"

// The process of a running game: of the later ones the copy that ChooseEngine gives or, when none is
// selected, one that cannot be connected to. 0 when none runs.
int FindGameProcess(const NamedGame& game);

// Also when it does not answer.
bool IsGameRunning(const NamedGame& game);

// A game that runs, busy or not; None when none is known.
NamedGame FindRunningGame();

// Creatures 1 and 2, if they run. One that has never answered may be neither.
std::vector<NamedGame> FindLegacyGames();

// Also one that is busy, is still starting or cannot be connected to.
bool IsAnyCopyRunning(const NamedGame& game);
