#pragma once

#include <string>
#include <vector>

#include "GameVersion.h"

// One copy of a C3-era game. Texts and paths are UTF-8, folders have no closing separator.
struct GameInstallation {
    std::string gameName;  // also the name of the engine's shared-memory objects
    std::string directory; // where the engine runs and machine.cfg lies
    std::string machineConfigPath;
    std::string mainDirectory; // the game's "Main Directory"; may be empty
    int processId = 0;         // 0 when it does not run
    int port = 0;              // 0 unless the engine is reached over TCP
    bool connectable = true;
    std::string statusMessage; // why it is not connectable

    // The existing folders that a machine.cfg names by a key and its auxiliary keys.
    static std::vector<std::string> Directories(const std::string& key, const std::string& machineConfigPath);
};

NamedGame GameOf(const GameInstallation& copy);

bool IsSameCopy(const GameInstallation& one, const GameInstallation& other);
