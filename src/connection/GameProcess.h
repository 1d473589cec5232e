#pragma once

#include "GameVersion.h"

// The process of a running game: the selected copy or, when none is selected, an engine of this game before
// any other. 0 when none runs.
int FindGameProcess(GameVersion game);

// Also when it does not answer.
bool IsGameRunning(GameVersion game);
