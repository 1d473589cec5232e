#include "connection/GameInstallation.h"

#include "connection/EngineDiscovery.h"
#include "connection/MachineConfig.h"

namespace {

std::mutex selectionMutex;
std::optional<GameInstallation> selection;

const GameInstallation* FindCopy(const std::vector<GameInstallation>& list, const GameInstallation& copy) {
    const auto found =
        std::ranges::find_if(list, [&](const GameInstallation& entry) { return IsSameCopy(entry, copy); });
    return found == list.end() ? nullptr : &*found;
}

} // namespace

bool IsSameCopy(const GameInstallation& one, const GameInstallation& other) {
    return one.gameName == other.gameName && one.directory == other.directory;
}

void SelectGameInstallation(const GameInstallation& installation) {
    std::lock_guard lock(selectionMutex);
    selection = installation;
}

void ClearGameInstallation() {
    std::lock_guard lock(selectionMutex);
    selection.reset();
}

std::optional<GameInstallation> SelectedGameInstallation() {
    std::lock_guard lock(selectionMutex);
    return selection;
}

bool SelectedCopyIsRunning() {
    const auto copy = SelectedGameInstallation();
    if (!copy) return false;
    const auto running = EnumerateRunningEngines();
    const auto* entry = FindCopy(running, *copy);
    return entry && entry->connectable;
}

std::string SelectedMachineConfigPath() {
    return SelectedGameInstallation().value_or(GameInstallation{}).machineConfigPath;
}

void RefreshSelectedInstallation(const std::vector<GameInstallation>& running) {
    const auto copy = SelectedGameInstallation();
    if (!copy) return;
    if (const auto* entry = FindCopy(running, *copy)) return SelectGameInstallation(*entry);

    GameInstallation stopped;
    stopped.gameName = copy->gameName;
    stopped.directory = copy->directory;
    if (!copy->directory.empty()) stopped.machineConfigPath = MachineConfigPath(copy->directory);
    stopped.connectable = false;
    stopped.statusMessage = "This copy is not running.";
    SelectGameInstallation(stopped);
}

std::vector<std::string> GameInstallation::Directories(const std::string& key, const std::string& path) {
    MachineConfigValues values;
    if (!ReadMachineConfig(values, path)) return {};
    return MachineConfigFolders(values, key, std::filesystem::path(path).parent_path().string());
}
