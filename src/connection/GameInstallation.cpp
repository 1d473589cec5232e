/*
 * Derives a game's identity from one installed copy, compares copies, and lists the folders that a
 * machine.cfg names.
 */
#include "connection/GameInstallation.h"

#include "connection/MachineConfig.h"

NamedGame GameOf(const GameInstallation& copy) {
    return {GameVersionFromGameName(copy.gameName), copy.gameName};
}

bool IsSameCopy(const GameInstallation& one, const GameInstallation& other) {
    // Process and port do not count, so a copy stays the same after a restart.
    return one.gameName == other.gameName && one.directory == other.directory;
}

std::vector<std::string> GameInstallation::Directories(const std::string& key, const std::string& path) {
    MachineConfigValues values;
    if (!ReadMachineConfig(values, path)) return {};
    return MachineConfigFolders(values, key, std::filesystem::path(path).parent_path().string());
}
