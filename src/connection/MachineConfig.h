#pragma once

#include <string>

#include "app/MachineConfigFile.h"

// The machine.cfg of a game copy. An empty path stands for that of the running engine. All paths are UTF-8.

// The machine.cfg in a folder; an empty folder stands for that of the running engine.
std::string MachineConfigPath(const std::string& folder);

// False, with `values` unchanged, when there is no such file.
bool ReadMachineConfig(MachineConfigValues& values, const std::string& path);

// The folder that a key such as "Main Directory" names, or an empty text. It need not exist.
std::string ResolveGameDirectory(const std::string& key, const std::string& path);

// "Creatures Evolution Engine" when the file does not tell.
std::string IdentifyGameFromMachineConfig(const std::string& path);
