#include "connection/EngineChoice.h"

#include <algorithm>
#include <map>
#include <mutex>
#include <ranges>
#include <tuple>

#include "GameVersion.h"
#include "connection/EngineDiscovery.h"
#include "connection/MachineConfig.h"
#include "connection/SharedMemoryConnection.h"
#include "connection/SocketConnection.h"

using CreatureConnection::DefaultSocketPort;
using CreatureConnection::KnownGameNames;

namespace {

std::mutex selectionMutex;
std::optional<GameInstallation> selection;

const GameInstallation* FindCopy(const std::vector<GameInstallation>& list, const GameInstallation& copy) {
    const auto found =
        std::ranges::find_if(list, [&](const GameInstallation& entry) { return IsSameCopy(entry, copy); });
    return found == list.end() ? nullptr : &*found;
}

std::mutex usedMutex;
std::map<GameVersion, EngineRecord> usedEngines;

std::optional<EngineRecord> FindLastUsedEngine(GameVersion version) {
    const auto engine = LastUsedEngine(version);
    return engine ? FindEngineAgain(*engine) : std::nullopt;
}

const char* UsualGameName(GameVersion version) {
    if (version == GameVersion::CV) return "Creatures Village";
    if (version == GameVersion::SM) return "Sea-Monkeys";
    return "Docking Station";
}

int PlaceAmongKnownNames(const std::string& gameName) {
    const auto& names = KnownGameNames();
    return static_cast<int>(std::ranges::find(names, gameName) - names.begin());
}

// Whether one runs that could be taken for the copy that has ended. One without a version may be any game.
bool HasOtherCopy(const std::vector<EngineRecord>& engines, const EngineRecord& ended) {
    return std::ranges::any_of(engines, [&](const EngineRecord& engine) {
        const bool isOfThatGame = engine.version == ended.version || engine.version == GameVersion::None;
        return isOfThatGame && engine.directory != ended.directory;
    });
}

EngineRecord ClosestTo(GameVersion version, const std::vector<EngineRecord>& engines) {
    const auto closeness = [&, announcedPort = DefaultSocketPort()](const EngineRecord& engine) {
        const bool isUsualCopy = engine.gameName == UsualGameName(version);
        return std::tuple(engine.version == version, isUsualCopy, engine.port == 0,
                          engine.port == announcedPort, -PlaceAmongKnownNames(engine.gameName));
    };
    EngineRecord closest = *std::ranges::max_element(engines, {}, closeness);
    if (closest.version == GameVersion::None) closest.version = version; // it has yet to say what it is
    return closest;
}

} // namespace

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

void RememberEngine(const EngineRecord& engine) {
    const std::lock_guard hold(usedMutex);
    usedEngines[engine.version] = engine;
}

void ForgetEngines() {
    const std::lock_guard hold(usedMutex);
    usedEngines.clear();
}

void RecallEngines(const std::vector<std::string>& folders) {
    if (folders.empty()) return;
    const std::vector<EngineRecord> running = ReachableEngines();
    for (const std::string& folder : std::views::reverse(folders))
        for (const EngineRecord& engine : running)
            if (engine.directory == folder) RememberEngine(engine);
}

std::optional<EngineRecord> LastUsedEngine(GameVersion version) {
    const std::lock_guard hold(usedMutex);
    const auto engine = usedEngines.find(version);
    return engine == usedEngines.end() ? std::nullopt : std::optional(engine->second);
}

bool IsMeantCopyRunning(GameVersion version) {
    const auto selected = SelectedGameInstallation();
    if (selected && GameVersionFromGameName(selected->gameName) == version) return SelectedCopyIsRunning();
    return FindLastUsedEngine(version).has_value();
}

std::optional<EngineRecord> ChooseEngine(GameVersion version, Copies copies) {
    const auto selected = SelectedGameInstallation();
    const bool isOtherGame = selected && GameVersionFromGameName(selected->gameName) != version;
    const auto lastUsed = !selected || isOtherGame ? LastUsedEngine(version) : std::nullopt;
    if (lastUsed)
        if (const auto run = FindEngineAgain(*lastUsed)) return run;

    auto engines = ReachableEngines();
    if (lastUsed && copies == Copies::Meant && HasOtherCopy(engines, *lastUsed)) return std::nullopt;
    const bool givesWay = isOtherGame && std::ranges::count(engines, version, &EngineRecord::version) > 0;
    if (selected && !givesWay) {
        std::erase_if(engines, [&](const EngineRecord& engine) { return !IsSameCopy(engine, *selected); });
        if (engines.empty()) return std::nullopt;
    }
    if (engines.empty()) return EngineRecord{.version = version, .port = DefaultSocketPort()};

    const EngineRecord closest = ClosestTo(version, engines);
    if (closest.version == version || selected) return closest;
    return FindLastUsedEngine(closest.version).value_or(closest);
}

std::string NameOfGame(const EngineRecord& engine) {
    return engine.gameName.empty() ? GameDisplayName(engine.version) : engine.gameName;
}

std::string NameWithFolder(const EngineRecord& copy) {
    const std::string name = NameOfGame(copy);
    return copy.directory.empty() ? name : name + " in " + copy.directory;
}

std::string WhyNobodyIsChosen(GameVersion version) {
    if (!IsC3Era(version) || ChooseEngine(version)) return {};
    const auto lastUsed = LastUsedEngine(version);
    if (!lastUsed || !ChooseEngine(version, Copies::Any)) return "The selected game is not running";
    return NameWithFolder(*lastUsed) + " is not running. F5 connects to another copy.";
}
