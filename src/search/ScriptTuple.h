#pragma once

#include <compare>

// The classifier of one event script.
struct ScriptTuple {
    int family = 0;
    int genus = 0;
    int species = 0;
    int event = 0;

    auto operator<=>(const ScriptTuple&) const = default;
};
