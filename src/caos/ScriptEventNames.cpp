/*
 * Looks up the name of a script event in tables that depend on the game. Games of the C3 era have
 * one table to themselves. The older games share a table, and Creatures 2 falls back to a second
 * one for numbers that the shared table lacks. The names are string literals, so callers may keep
 * the pointer and must not free it.
 */
#include "caos/ScriptEventNames.h"

#include <algorithm>
#include <span>

namespace {

// One row of a table. The name must not be null, because the lookup reads its first character to
// see whether it is empty.
struct EventName {
    int event;
    const char* name;
};

// Numbers 16 to 29 and 32 to 45 name the same actions in the same order, on agents and on
// creatures, so the partner of an event is 16 away: 17 is "Activate 1 on Agents" and 33 is
// "Activate 1 on Creatures". Numbers left out, such as 11, 15 or 71, have no name. The list can't
// be merged with the older ones, since the same number can mean something else: 7 is "Bump" here
// and "Enter Scope" there.
constexpr EventName c3EraEvents[] = {
    {0, "Deactivate"},
    {1, "Activate 1"},
    {2, "Activate 2"},
    {3, "Hit"},
    {4, "Pickup"},
    {5, "Drop"},
    {6, "Collision"},
    {7, "Bump"},
    {8, "Impact"},
    {9, "Timer"},
    {10, "Constructor"},
    {12, "Eat"},
    {13, "Start Hold Hands"},
    {14, "Stop Hold Hands"},
    {16, "Quiescent on Agents"},
    {17, "Activate 1 on Agents"},
    {18, "Activate 2 on Agents"},
    {19, "Deactivate on Agents"},
    {20, "Approach on Agents"},
    {21, "Retreat on Agents"},
    {22, "Pickup on Agents"},
    {23, "Drop on Agents"},
    {24, "Need on Agents"},
    {25, "Rest on Agents"},
    {26, "West on Agents"},
    {27, "East on Agents"},
    {28, "Eat on Agents"},
    {29, "Hit on Agents"},
    {32, "Quiescent on Creatures"},
    {33, "Activate 1 on Creatures"},
    {34, "Activate 2 on Creatures"},
    {35, "Deactivate on Creatures"},
    {36, "Approach on Creatures"},
    {37, "Retreat on Creatures"},
    {38, "Pickup on Creatures"},
    {39, "Drop on Creatures"},
    {40, "Need on Creatures"},
    {41, "Rest on Creatures"},
    {42, "West on Creatures"},
    {43, "East on Creatures"},
    {44, "Eat on Creatures"},
    {45, "Hit on Creatures"},
    {64, "Flinch"},
    {65, "Lay Egg"},
    {66, "Sneeze"},
    {67, "Cough"},
    {68, "Shiver"},
    {69, "Sleep"},
    {70, "Fainting"},
    {72, "Die"},
    {73, "Raw Key Down"},
    {74, "Raw Key Up"},
    {75, "Raw Mouse Move"},
    {76, "Raw Mouse Down"},
    {77, "Raw Mouse Up"},
    {78, "Raw Mouse Wheel"},
    {79, "Raw Translated Char"},
    {92, "UI Mouse Down"},
    {101, "Pointer Activate 1"},
    {102, "Pointer Activate 2"},
    {103, "Pointer Deactivate"},
    {104, "Pointer Pickup"},
    {105, "Pointer Drop"},
    {110, "Pointer Port Select"},
    {111, "Pointer Port Connect"},
    {112, "Pointer Port Disconnect"},
    {113, "Pointer Port Cancel"},
    {114, "Pointer Port Error"},
    {116, "Pointer Clicked Background"},
    {117, "Pointer Action Dispatch"},
    {118, "Connection Break"},
    {120, "Selected Creature Changed"},
    {121, "Vehicle Pickup"},
    {122, "Vehicle Drop"},
    {123, "Window Resized"},
    {124, "Got Carried Agent"},
    {125, "Lost Carried Agent"},
    {126, "Make Speech Bubble"},
    {127, "Life Event"},
    {128, "World Loaded"},
    {129, "Metaroom Changed"},
    {135, "Net Online"},
    {136, "Net Offline"},
    {137, "User Online"},
    {138, "User Offline"},
    {150, "Navigation Valid IT"},
    {151, "Navigation Outside Room"},
    {152, "Navigation Neighbour"},
    {153, "Navigation Link"},
    {154, "Navigation Current Best"},
    {160, "Ageing Callback"},
    {200, "Mate"},
    {255, "Agent Exception"},
};

// Creatures 1 has these, Creatures 2 has both lists.
constexpr EventName classicEvents[] = {
    {0, "Deactivate"},       {1, "Activate 1"},
    {2, "Activate 2"},       {3, "Hit"},
    {4, "Pickup"},           {5, "Drop"},
    {6, "Collision"},        {7, "Enter Scope"},
    {8, "Leave Scope"},      {9, "Timer"},
    {16, "Quiescent"},       {17, "Extra Act1"},
    {18, "Extra Act2"},      {19, "Extra Deac"},
    {20, "Extra Seek"},      {21, "Extra Avoid"},
    {22, "Extra Pickup"},    {23, "Extra Drop"},
    {24, "Extra Need"},      {25, "Extra Rest"},
    {26, "Extra West"},      {27, "Extra East"},
    {32, "Intro Quiescent"}, {33, "Intro Act1"},
    {34, "Intro Act2"},      {35, "Intro Deac"},
    {36, "Intro Seek"},      {37, "Intro Avoid"},
    {38, "Intro Pickup"},    {39, "Intro Drop"},
    {40, "Intro Need"},      {41, "Intro Rest"},
    {42, "Intro West"},      {43, "Intro East"},
    {50, "Pointer Act1"},    {51, "Pointer Act2"},
    {52, "Pointer Deac"},    {53, "Pointer Pickup"},
    {54, "Pointer Drop"},    {64, "Involuntary 0"},
    {65, "Involuntary 1"},   {66, "Involuntary 2"},
    {67, "Involuntary 3"},   {68, "Involuntary 4"},
    {69, "Involuntary 5"},   {70, "Involuntary 6"},
    {71, "Involuntary 7"},   {72, "Die"},
};

// None of these numbers is in the shared list. One that was would never be reached here, because
// the shared list is asked first.
constexpr EventName creatures2Events[] = {
    {10, "Push Left"},         {11, "Push Right"},         {12, "Eat"},
    {55, "Pointer Slap Left"}, {56, "Pointer Slap Right"}, {57, "Pointer Start Wait"},
    {58, "Pointer End Wait"},  {200, "Donate Sperm"},      {255, "Exception"},
};

// Goes through the rows one by one, so a table need not be sorted; of two rows with the same
// number the first would win. An unknown number gives an empty string and not a null pointer.
const char* NameIn(std::span<const EventName> events, int event) {
    const auto found = std::ranges::find(events, event, &EventName::event);
    return found == events.end() ? "" : found->name;
}

} // namespace

const char* ScriptEventName(GameVersion version, int event) {
    // Returns at once, so an event without a name in this era does not get one from the older
    // games.
    if (IsC3Era(version)) return NameIn(c3EraEvents, event);
    const char* name = NameIn(classicEvents, event);
    // Relies on the order of the `GameVersion` values, in which Creatures 1 must come before `C2`.
    // Event 12 is not in the shared list: for Creatures 1 the result stays empty, for Creatures 2
    // it is "Eat". Event 9 is found in the shared list and gives "Timer" for both.
    return *name || version < GameVersion::C2 ? name : NameIn(creatures2Events, event);
}
