/*
 * Splits the reply to worldQuery, ticks before name, into a LoadedWorld.
 */
#include "connection/LoadedWorld.h"

#include <sstream>

const char worldQuery[] = "outv wtik\nouts \" \"\nouts wnam";

std::optional<LoadedWorld> ParseWorld(const std::string& reply) {
    LoadedWorld world;
    std::istringstream words(reply);
    // Reading the whole line keeps spaces in a name; an empty name fails.
    if (!(words >> world.ticks >> std::ws) || !std::getline(words, world.name)) return std::nullopt;
    return world;
}
