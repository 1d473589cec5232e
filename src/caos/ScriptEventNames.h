#pragma once

#include "GameVersion.h"

// The name of a script event in a game, such as "Timer" for 9; empty when it has none.
const char* ScriptEventName(GameVersion version, int event);
