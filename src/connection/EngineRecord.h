#pragma once

#include <string>

#include "GameVersion.h"

// One running engine, as a connection has met it. Hand it to other connections (GameConnection::Connect), and
// they reach this engine or none. With nothing but a version it stands for any engine of that game.
struct EngineRecord {
    GameVersion version = GameVersion::None;
    // C3-era games only.
    std::string gameName{};
    std::string directory{}; // where it runs
    int processId = 0;
    int port = 0; // 0 unless it is reached over TCP

    bool operator==(const EngineRecord&) const = default;
};
