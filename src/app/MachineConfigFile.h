#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

// machine.cfg, the file in which a C3-era engine keeps the game's name and folders. Texts and paths are
// UTF-8.
using MachineConfigValues = std::map<std::string, std::string>;

MachineConfigValues ParseMachineConfig(std::string_view text);

// False, with `values` unchanged, when the file cannot be read.
bool ReadMachineConfigFile(const std::string& path, MachineConfigValues& values);

// The folder that a value names, seen from the folder that holds machine.cfg. It need not exist; an empty
// value names none.
std::string MachineConfigFolder(const std::string& value, const std::string& baseFolder);

// The existing folders of a key such as "Catalogue Directory" and of its numbered auxiliary keys, in that
// order.
std::vector<std::string> MachineConfigFolders(const MachineConfigValues& values, const std::string& key,
                                              const std::string& baseFolder);
