#pragma once

#include <string>
#include <vector>

#include "caos/ScriptDefinitions.h"

// The sections of a CAOS text, as the first word of each line tells them. Lines count from 0.
struct ScriptOutline {
    struct Subroutine {
        std::string name; // as written
        int line = 0;
        bool operator==(const Subroutine&) const = default;
    };
    struct EventScript {
        ScriptTuple script;
        int line = 0;
        std::vector<Subroutine> subroutines;
        bool operator==(const EventScript&) const = default;
    };

    bool operator==(const ScriptOutline&) const = default;

    ScriptDefinitions names;
    std::vector<int> installScripts;
    std::vector<int> removalScripts;
    std::vector<EventScript> eventScripts; // in the order of the text
};

ScriptOutline ReadScriptOutline(std::string_view text);
