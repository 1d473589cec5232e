#pragma once

#include "GameVersion.h"

class IAppFrame;

// Before the user turns the program to another game: asks when COBs for other games are open. False: the game
// must stay.
bool ConfirmGameChange(IAppFrame& frame, GameVersion version);
