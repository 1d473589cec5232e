/*
 * Holds the names of attribute bits, permission bits and click modes as constant tables, and picks
 * the one that fits a game. The functions return views of these arrays, which live as long as the
 * program, so a caller may keep a view. The tables are separate for each generation because the
 * same bit can have another meaning in another game.
 */
#include "reference/ObjectFlagTables.h"

namespace {

// A value is the sum of its rows: 200 is 128 + 64 + 8, here Groundbound, Wallbound and Container.
constexpr FlagRow attrFlagsC1[] = {
    {1, "Carryable", "Creature can pick up object"},
    {2, "Mouseable", "Mouse can pick up object"},
    {4, "Activateable", "Mouse can activate object"},
    {8, "Container", "Can carry other objects (vehicles only)"},
    {16, "Invisible", "Creatures don't see it"},
    {32, "Floatable", "Floats relative to screen, not world"},
    {64, "Wallbound", "Limited by room walls"},
    {128, "Groundbound", "Limited by ground surface"},
};

// The bits up to 32 read as in Creatures 1; 64 and 128 have names of their own.
constexpr FlagRow attrFlagsC2[] = {
    {1, "Carryable", "Creature can pick up object"},
    {2, "Mouseable", "Mouse can pick up object"},
    {4, "Activateable", "Mouse can activate object"},
    {8, "Container", "Can carry other objects (vehicles only)"},
    {16, "Invisible", "Creatures don't see it"},
    {32, "Floatable", "Floats relative to screen, not world"},
    {64, "Has Boundaries", "Collision detection active"},
    {128, "Suffers Gravity", "Falls when dropped"},
};

// Here 200 reads as Suffer Physics, Suffer Collisions and Greedy Cabin. The bits from 256 on are
// named in this table only.
constexpr FlagRow attrFlagsC3Era[] = {
    {1, "Carryable", "Creature can pick up agent"},
    {2, "Mouseable", "Mouse can pick up agent"},
    {4, "Activateable", "Mouse can activate agent"},
    {8, "Greedy Cabin", "Grabs nearby agents when picked up"},
    {16, "Invisible", "Creatures don't see it"},
    {32, "Floatable", "Floats relative to camera"},
    {64, "Suffer Collisions", "Collides with room boundaries"},
    {128, "Suffer Physics", "Subject to gravity"},
    {256, "Camera Shy", "Not rendered on camera"},
    {512, "Open Air Cabin", "Vehicle cabin has no walls"},
    {1024, "Rotatable", "Can be rotated"},
    {2048, "Presence", "Has presence in the world"},
    {4096, "Restricted Cabin", "Creature it carries holds still instead of walking about [OE only]"},
    {8192, "Click Through", "Pointer never picks it; clicks reach agents behind [OE only]"},
};

constexpr FlagRow bhvrPermissionsC1[] = {
    {1, "Can Activate 1", "Creature can activate 1"},
    {2, "Can Activate 2", "Creature can activate 2"},
    {4, "Can Deactivate", "Creature can deactivate"},
};

// Has no names for 16 and 32, so the rows are not a run of successive bits, and a row's position
// does not give its bit.
constexpr FlagRow bhvrPermissionsC2[] = {
    {1, "Can Activate 1", "Creature can activate 1"},
    {2, "Can Activate 2", "Creature can activate 2"},
    {4, "Can Deactivate", "Creature can deactivate"},
    {8, "Can Hit", "Creature can hit"},
    {64, "Can Eat", "Creature can eat"},
};

// Eating is 16 here but 64 in the Creatures 2 table, so a value read with the wrong table loses or
// changes this permission.
constexpr FlagRow bhvrPermissionsC3Era[] = {
    {1, "Can Activate 1", "Creature can activate 1"},
    {2, "Can Activate 2", "Creature can activate 2"},
    {4, "Can Deactivate", "Creature can deactivate"},
    {8, "Can Hit", "Creature can hit"},
    {16, "Can Eat", "Creature can eat"},
    {32, "Can Pick Up", "Creature can pick up"},
};

// These are whole values, not bits: 3 is Toggle, not Monostable with Retrig. mono. The rows must
// stay without gaps and in order from 0.
constexpr FlagRow clickModes[] = {
    {0, "No effect", "Clicks have no effect"},
    {1, "Monostable", "Clicks activate; further clicks have no effect until object is inactive again"},
    {2, "Retrig. mono.", "Clicks activate even if already active"},
    {3, "Toggle", "First click activates, second deactivates"},
    {4, "Cycle", "Clicks cycle through Activate 1, Activate 2, and Deactivate."},
};

// A game of an unknown number counts as Creatures 1.
FlagTable Choose(GameVersion version, FlagTable c1, FlagTable c2, FlagTable c3Era) {
    // Asked first, so that only the older games and unknown numbers are left for the comparison
    // with C2.
    if (IsC3Era(version)) return c3Era;
    return version == GameVersion::C2 ? c2 : c1;
}

} // namespace

FlagTable AttrFlags(GameVersion version) {
    return Choose(version, attrFlagsC1, attrFlagsC2, attrFlagsC3Era);
}

FlagTable BhvrPermissions(GameVersion version) {
    return Choose(version, bhvrPermissionsC1, bhvrPermissionsC2, bhvrPermissionsC3Era);
}

FlagTable ClickModes() {
    return clickModes;
}

// The vector is new at each call, but its names and rows point to constant data and outlive it.
// The click modes are not among them, as they are not flags.
std::vector<NamedFlagTable> FlagTablesForGame(GameVersion version) {
    return {{"ATTR", AttrFlags(version)}, {"BHVR Permissions", BhvrPermissions(version)}};
}
