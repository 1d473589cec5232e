#include "connection/MachineConfig.h"

#include "connection/EngineDiscovery.h"
#include "platform/FileLookup.h"

namespace {

const std::string unknownGame = "Creatures Evolution Engine";

struct FolderHint {
    const char* part;
    const char* gameName;
};

constexpr FolderHint folderHints[] = {
    {"Docking Station", "Docking Station"},
    {"Creatures 3", "Creatures 3"},
    {"Creatures Village", "Creatures Village"},
    {"Creatures Adventures", "Creatures Village"},
    {"Sea-Monkeys", "Sea-Monkeys"},
    {"Sea Monkeys", "Sea-Monkeys"},
};

std::string OrOfRunningEngine(const std::string& path) {
    return path.empty() ? MachineConfigPath("") : path;
}

} // namespace

std::string MachineConfigPath(const std::string& folder) {
    const std::string place = folder.empty() ? FindRunningEngineDirectory() : folder;
    if (place.empty()) return {};
    const wxString existing = FindPathIgnoringCase(wxString::FromUTF8(place), "machine.cfg");
    return existing.empty() ? place + "/machine.cfg" : existing.utf8_string();
}

bool ReadMachineConfig(MachineConfigValues& values, const std::string& path) {
    const std::string file = OrOfRunningEngine(path);
    return !file.empty() && ReadMachineConfigFile(file, values);
}

std::string ResolveGameDirectory(const std::string& key, const std::string& path) {
    const std::string file = OrOfRunningEngine(path);
    MachineConfigValues values;
    if (!ReadMachineConfig(values, file)) return {};
    return MachineConfigFolder(values[key], std::filesystem::path(file).parent_path().string());
}

std::string IdentifyGameFromMachineConfig(const std::string& path) {
    MachineConfigValues values;
    if (!ReadMachineConfig(values, path)) return unknownGame;
    if (const std::string name = values["Game Name"]; !name.empty()) return name;
    for (const char* key : {"Main Directory", "Game Directory"}) {
        for (const auto& hint : folderHints)
            if (values[key].find(hint.part) != std::string::npos) return hint.gameName;
    }
    return unknownGame;
}
