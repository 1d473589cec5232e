#pragma once

#include <compare>
#include <string>

// The classifier of one event script.
struct ScriptTuple {
    int family = 0;
    int genus = 0;
    int species = 0;
    int event = 0;

    auto operator<=>(const ScriptTuple&) const = default;
};

// A kind of agent; its scripts stand next to each other in a sorted list.
struct SpeciesKey {
    int family = 0;
    int genus = 0;
    int species = 0;

    auto operator<=>(const SpeciesKey&) const = default;
};

inline SpeciesKey SpeciesOf(const ScriptTuple& script) {
    return {script.family, script.genus, script.species};
}

// The numbers as scripts write them, such as "2 21 30000 9".
inline std::string ClassifierText(const ScriptTuple& script) {
    return std::to_string(script.family) + ' ' + std::to_string(script.genus) + ' ' +
           std::to_string(script.species) + ' ' + std::to_string(script.event);
}
