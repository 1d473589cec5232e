#pragma once

#include <optional>
#include <string>

// Each world of a game has scripts of its own, and a game tells nobody when it loads another one.
struct LoadedWorld {
    std::string name;
    long ticks = 0; // that it has lived

    // The same one also counts when it was loaded again as it was saved before.
    bool WasLoadedSince(const LoadedWorld& earlier) const {
        return name != earlier.name || ticks < earlier.ticks;
    }
};

// Only C3-era games know the question.
extern const char worldQuery[];
std::optional<LoadedWorld> ParseWorld(const std::string& reply);
