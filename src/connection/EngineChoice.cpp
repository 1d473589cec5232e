/*
 * Decides which running engine a request for a game should go to. Two pieces of state steer this,
 * each behind its own mutex: the copy the user selected, and the list of engines used before.
 * ChooseEngine weighs them against the engines that can be reached now and lets ClosestTo rank
 * what is left. Readers get copies of the state, so no lock is held during a search for engines.
 */
#include "connection/EngineChoice.h"

#include <algorithm>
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
    // Points into `list`, so the caller must keep that vector alive and unchanged while it uses
    // the result.
    return found == list.end() ? nullptr : &*found;
}

std::mutex usedMutex;
std::vector<EngineRecord> usedEngines; // one for each game, the last one first

std::optional<EngineRecord> FindLastUsedEngine(const NamedGame& game) {
    const auto engine = LastUsedEngine(game);
    // The stored record may be out of date, so the engine is looked up anew. Empty if none was
    // used or it cannot be found again.
    return engine ? FindEngineAgain(*engine) : std::nullopt;
}

const char* UsualGameName(GameVersion version) {
    if (version == GameVersion::CV) return "Creatures Village";
    if (version == GameVersion::SM) return "Sea-Monkeys";
    return "Docking Station";
}

int PlaceAmongKnownNames(const std::string& gameName) {
    const auto& names = KnownGameNames();
    // An unknown name gets the size of the list, which places it behind all known ones.
    return static_cast<int>(std::ranges::find(names, gameName) - names.begin());
}

// Whether one runs that could be taken for the copy that has ended. One without a version may be any game.
bool HasOtherCopy(const std::vector<EngineRecord>& engines, const EngineRecord& ended) {
    return std::ranges::any_of(engines, [&](const EngineRecord& engine) {
        const bool isOfThatGame =
            engine.GetGame().IsSameAs(ended.GetGame()) || engine.version == GameVersion::None;
        // The folder tells copies apart: an engine in the folder of the ended one does not count
        // as another copy.
        return isOfThatGame && engine.directory != ended.directory;
    });
}

EngineRecord ClosestTo(const NamedGame& game, const std::vector<EngineRecord>& engines) {
    const auto closeness = [&, announcedPort = DefaultSocketPort()](const EngineRecord& engine) {
        const bool isUsualCopy = engine.gameName == UsualGameName(game.version);
        // Tuples compare from the left, so a later entry matters only when all earlier ones are
        // equal. Between two engines alike in version, game and name, one with port 0 beats one on
        // the announced port, and that one beats any other port. The place is negated because
        // max_element seeks the largest value while earlier names are preferred.
        return std::tuple(engine.version == game.version, engine.GetGame().IsSameAs(game), isUsualCopy,
                          engine.port == 0, engine.port == announcedPort,
                          -PlaceAmongKnownNames(engine.gameName));
    };
    // `engines` must not be empty, or this would read past its end. ChooseEngine returns before
    // that can happen.
    EngineRecord closest = *std::ranges::max_element(engines, {}, closeness);
    if (closest.version == GameVersion::None) closest.version = game.version; // it has yet to say what it is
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

bool NamesSelectedCopy(const EngineRecord& engine) {
    const auto copy = SelectedGameInstallation();
    // Holds only while the selection itself lacks a known game name.
    return copy && copy->gameName == unknownGame && IsSameCopy(engine, *copy);
}

std::string SelectedMachineConfigPath() {
    return SelectedGameInstallation().value_or(GameInstallation{}).machineConfigPath;
}

void RefreshSelectedInstallation(const std::vector<GameInstallation>& running) {
    const auto copy = SelectedGameInstallation();
    if (!copy) return;
    if (const auto* entry = FindCopy(running, *copy)) return SelectGameInstallation(*entry);

    // Starts from a fresh record and carries over just the name and folder, so that no other
    // details of the ended run linger.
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
    // Removing the old entry first keeps one per version and name and moves a reused one to the
    // front: remembering B turns A, B into B, A. A copy in another folder replaces the earlier one
    // of the same game.
    std::erase_if(usedEngines, [&](const EngineRecord& used) {
        return used.version == engine.version && used.gameName == engine.gameName;
    });
    usedEngines.insert(usedEngines.begin(), engine);
}

void ForgetEngines() {
    const std::lock_guard hold(usedMutex);
    usedEngines.clear();
}

void RecallEngines(const std::vector<std::string>& folders) {
    if (folders.empty()) return;
    const std::vector<EngineRecord> running = ReachableEngines();
    // RememberEngine inserts at the front, so going backwards leaves the engine of the first
    // folder foremost: for X, Y it remembers Y and then X. Folders without a reachable engine add
    // nothing.
    for (const std::string& folder : std::views::reverse(folders))
        for (const EngineRecord& engine : running)
            if (engine.directory == folder) RememberEngine(engine);
}

std::optional<EngineRecord> LastUsedEngine(const NamedGame& game) {
    const std::lock_guard hold(usedMutex);
    const auto engine = std::ranges::find_if(
        usedEngines, [&](const EngineRecord& used) { return used.GetGame().IsSameAs(game); });
    return engine == usedEngines.end() ? std::nullopt : std::optional(*engine);
}

bool IsMeantCopyRunning(const NamedGame& game) {
    const auto selected = SelectedGameInstallation();
    // A selection of this game decides alone, even if the last used copy is running.
    if (selected && GameOf(*selected).IsSameAs(game)) return SelectedCopyIsRunning();
    return FindLastUsedEngine(game).has_value();
}

std::optional<EngineRecord> ChooseEngine(const NamedGame& game, Copies copies) {
    const auto selected = SelectedGameInstallation();
    const bool isOtherGame = selected && !GameOf(*selected).IsSameAs(game);
    // A selected copy of the wanted game outranks the last used one, which is then not looked up
    // at all.
    const auto lastUsed = !selected || isOtherGame ? LastUsedEngine(game) : std::nullopt;
    if (lastUsed)
        if (const auto run = FindEngineAgain(*lastUsed)) return run;

    auto engines = ReachableEngines();
    // The last used copy has ended but another could be mistaken for it. Under Copies::Meant the
    // answer is nobody, rather than a silent move to that other copy.
    if (lastUsed && copies == Copies::Meant && HasOtherCopy(engines, *lastUsed)) return std::nullopt;
    const auto isWanted = [&](const EngineRecord& engine) { return engine.GetGame().IsSameAs(game); };
    // A selection of another game gives way only if the wanted game can be reached. With A
    // selected and B asked for, a running B is chosen from all engines; without one, only the
    // selected copy of A remains.
    const bool givesWay = isOtherGame && std::ranges::any_of(engines, isWanted);
    if (selected && !givesWay) {
        std::erase_if(engines, [&](const EngineRecord& engine) { return !IsSameCopy(engine, *selected); });
        if (engines.empty()) return std::nullopt;
    }
    // Reached only without a selection. The result is then a record for the wanted game on the
    // default port, although no engine was found there.
    if (engines.empty()) return EngineRecord{.version = game.version, .port = DefaultSocketPort()};

    const EngineRecord closest = ClosestTo(game, engines);
    if (isWanted(closest) || selected) return closest;
    // The closest engine belongs to another game, so the copy of that game used last is preferred
    // if it can be found again.
    return FindLastUsedEngine(closest.GetGame()).value_or(closest);
}

std::string NameWithFolder(const EngineRecord& copy) {
    const std::string name = NameOfGame(copy.GetGame());
    return copy.directory.empty() ? name : name + " in " + copy.directory;
}

std::string WhyNobodyIsChosen(const NamedGame& game) {
    if (!IsC3Era(game.version) || ChooseEngine(game)) return {};
    const auto lastUsed = LastUsedEngine(game);
    // With Copies::Any, ChooseEngine returns nothing only when a selection applies and its copy
    // cannot be reached. If it does find an engine here, what held back the first call was another
    // copy of the last used game.
    if (!lastUsed || !ChooseEngine(game, Copies::Any)) return "The selected game is not running";
    return NameWithFolder(*lastUsed) + " is not running. F5 connects to another copy.";
}
