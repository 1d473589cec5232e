#pragma once

#include <vector>

#include "GameVersion.h"
#include "reference/FlagTable.h"

// The arguments of "attr" and of "bhvr", as each generation of the games reads them.
FlagTable AttrFlags(GameVersion version);
FlagTable BhvrPermissions(GameVersion version);

// What a click does in Creatures 1 and 2; a row's position is its value.
FlagTable ClickModes();

struct NamedFlagTable {
    const char* name;
    FlagTable rows;
};

// "ATTR", then "BHVR Permissions".
std::vector<NamedFlagTable> FlagTablesForGame(GameVersion version);
