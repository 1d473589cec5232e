/*
 * Gives the names of a game from its number, and the number from an engine's name. The names come
 * from one table with the number as index, whose first row also serves numbers outside it.
 */
#include "GameVersion.h"

#include <array>

namespace {

struct GameNames {
    const char* display;
    const char* folder;
    const char* brief;
};

// The rows must keep the order of GameVersion: C3 is 3 and finds the row with index 3.
constexpr std::array<GameNames, 6> names{{
    {"Unknown", "c1", "?"},
    {"Creatures 1", "c1", "C1"},
    {"Creatures 2", "c2", "C2"},
    {"Creatures 3 / Docking Station", "c3", "C3/DS"},
    {"Creatures Village", "cv", "CV"},
    {"Sea-Monkeys", "sm", "SM"},
}};

const GameNames& NamesOf(GameVersion version) {
    // As unsigned, -1 becomes a huge number, so one comparison catches values on both sides.
    const auto number = static_cast<unsigned>(version);
    return number < names.size() ? names[number] : names[0];
}

bool Contains(const std::string& text, const char* part) {
    return text.find(part) != std::string::npos;
}

} // namespace

const char* GameDisplayName(GameVersion version) {
    return NamesOf(version).display;
}

const char* GameShortName(GameVersion version) {
    return NamesOf(version).brief;
}

const char* GameFolderName(GameVersion version) {
    return NamesOf(version).folder;
}

GameVersion GameVersionFromGameName(const std::string& gameName) {
    if (Contains(gameName, "Village")) return GameVersion::CV;
    if (Contains(gameName, "Sea-Monkeys") || Contains(gameName, "Sea Monkeys")) return GameVersion::SM;
    return GameVersion::C3;
}

bool NamedGame::IsSameAs(const NamedGame& other) const {
    // A nameless C3 matches both "Creatures 3" and "Docking Station", though these two do not
    // match each other.
    return version == other.version && (name.empty() || other.name.empty() || name == other.name);
}

std::string NameOfGame(const NamedGame& game) {
    return game.name.empty() ? GameDisplayName(game.version) : game.name;
}
