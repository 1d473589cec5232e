/*
 * Finds and reads the machine.cfg of a game copy and derives from it a game folder or the game's
 * name, giving an empty text or unknownGame when the file can't be read.
 */
#include "connection/MachineConfig.h"

#include "platform/FileLookup.h"

namespace {

struct FolderHint {
    const char* part;
    const char* gameName;
};

// The first part found wins, so the order matters: "Creatures 3/Docking Station" gives Docking
// Station because that entry stands before Creatures 3.
constexpr FolderHint folderHints[] = {
    {"Docking Station", "Docking Station"},
    {"Creatures 3", "Creatures 3"},
    {"Creatures Village", "Creatures Village"},
    {"Creatures Adventures", "Creatures Village"},
    {"Sea-Monkeys", "Sea-Monkeys"},
    {"Sea Monkeys", "Sea-Monkeys"},
};

} // namespace

std::string MachineConfigPath(const std::string& folder) {
    if (folder.empty()) return {};
    const wxString existing = FindPathIgnoringCase(wxString::FromUTF8(folder), "machine.cfg");
    // Without an existing file in any spelling, the path gets the lower-case name.
    return existing.empty() ? folder + "/machine.cfg" : existing.utf8_string();
}

bool ReadMachineConfig(MachineConfigValues& values, const std::string& path) {
    return !path.empty() && ReadMachineConfigFile(path, values);
}

std::string ResolveGameDirectory(const std::string& key, const std::string& path) {
    MachineConfigValues values;
    if (!ReadMachineConfig(values, path)) return {};
    return MachineConfigFolder(values[key], std::filesystem::path(path).parent_path().string());
}

std::string IdentifyGameFromMachineConfig(const std::string& path) {
    MachineConfigValues values;
    if (!ReadMachineConfig(values, path)) return unknownGame;
    // A stated name beats a guess from the folders. Of those, "Main Directory" is tried against
    // all hints before "Game Directory".
    if (const std::string name = values["Game Name"]; !name.empty()) return name;
    for (const char* key : {"Main Directory", "Game Directory"}) {
        for (const auto& hint : folderHints)
            if (values[key].find(hint.part) != std::string::npos) return hint.gameName;
    }
    return unknownGame;
}
