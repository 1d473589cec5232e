#pragma once

#include <string>
#include <utility>

// The number of a game, as settings, files and engines carry it. It may hold values outside the list.
enum class GameVersion : int { None = 0, C1 = 1, C2 = 2, C3 = 3, CV = 4, SM = 5 };

// Creatures 3 and its successors: shared memory, machine.cfg and the engine's own command dictionary.
constexpr bool IsC3Era(GameVersion version) {
    return version >= GameVersion::C3 && version <= GameVersion::SM;
}

// Every game but Creatures 1 takes install, event and remove scripts apart, and lets its agents be watched.
constexpr bool HasScriptKinds(GameVersion game) {
    return game == GameVersion::C2 || IsC3Era(game);
}

// "Creatures 1" and so on; "Unknown" for None and for any other value.
const char* GameDisplayName(GameVersion version);

// "C1", "C2", "C3/DS", "CV", "SM"; "?" for any other value.
const char* GameShortName(GameVersion version);

// Names the game's files and its folder below data/: "c1", "c2", "c3", "cv", "sm"; "c1" for any other value.
const char* GameFolderName(GameVersion version);

// The game that an engine's own name stands for, such as "Creatures Village"; C3 for any unknown name.
GameVersion GameVersionFromGameName(const std::string& gameName);

// A game as its players tell it from others. Creatures 3 and Docking Station are one version with one
// language, but a script can do harm in the wrong one.
struct NamedGame {
    NamedGame(GameVersion version = GameVersion::None, std::string name = {})
        : version(version), name(std::move(name)) {}

    GameVersion version;
    std::string name; // as the engine has it; empty: any game of the version

    bool IsSameAs(const NamedGame& other) const;
};

// "Docking Station"; without a name that of the version.
std::string NameOfGame(const NamedGame& game);
