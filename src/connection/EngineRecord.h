#pragma once

#include <cstdint>
#include <string>

#include "GameVersion.h"

// One run of an engine, as a connection has met it. Hand it to other connections (GameConnection::Connect),
// and they reach this engine or none. With nothing but a version and perhaps a name it stands for any
// engine of that game.
struct EngineRecord {
    GameVersion version = GameVersion::None;
    // C3-era games only.
    std::string gameName{};
    std::string directory{}; // where it runs
    int processId = 0;
    int port = 0; // 0 unless it is reached over TCP
    // With a port: the socket on which it listens, another one after each start (platform::ListeningSocket).
    std::uint64_t listener = 0;

    bool operator==(const EngineRecord&) const = default;
    NamedGame GetGame() const { return {version, gameName}; }
    bool NamesOnlyGame() const { return *this == EngineRecord{.version = version, .gameName = gameName}; }
    // Also when it was started again since. Nothing tells copies of Creatures 1 and 2 apart.
    bool IsSameCopyAs(const EngineRecord& other) const {
        return version == other.version && gameName == other.gameName && directory == other.directory;
    }
};

// Which copies of a game will do: the one that the user means by it, or any that runs.
enum class Copies { Meant, Any };
