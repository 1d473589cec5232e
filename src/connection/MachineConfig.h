#pragma once

#include <string>

#include "app/MachineConfigFile.h"

// The machine.cfg of a game copy. An empty path names no file. All paths are UTF-8.

// The machine.cfg in a folder; empty when there is no folder.
std::string MachineConfigPath(const std::string& folder);

// False, with `values` unchanged, when there is no such file.
bool ReadMachineConfig(MachineConfigValues& values, const std::string& path);

// The folder that a key such as "Main Directory" names, or an empty text. It need not exist.
std::string ResolveGameDirectory(const std::string& key, const std::string& path);

// The game's name when its machine.cfg does not tell.
inline const std::string unknownGame = "Creatures Evolution Engine";

std::string IdentifyGameFromMachineConfig(const std::string& path);
